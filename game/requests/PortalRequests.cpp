/*
 * Sends the requests for portal summons, piece exchange and pity choices, and applies their
 * answers. A summon's answer is first turned into a list for the result screen and only then
 * booked into the account, since the list marks what the player did not have before. The list
 * grows across several answers, so earlier draws count when a new one is judged.
 */
#include "game/requests/PortalRequests.h"

#include "game/protocol/ProductMessages.h"
#include "game/protocol/ShopRecords.h"
#include "game/requests/Sending.h"
#include "game/rules/Portal.h"
#include "game/state/PortalData.h"

#include <algorithm>
#include <set>

Request Send_ReqPortalSummon(int portalID, int cnt, int selectCostIndex)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqPortalSummon(portalID, cnt, selectCostIndex));
	PktMsgPortalSummonReq summon;
	summon.summonID_ = portalID;
	summon.cnt_ = cnt;
	summon.selCost_ = selectCostIndex;
	return Enqueue(&PacketProduct::ReqPortalSummon, summon);
}

/// Lists what was drawn for the result screen. Must run before the pack is applied, which enters it all in the book.
static void AddDrawn(
	const GameInfo& info, const PktMsgProductPack& product, const PortalSummonRow* portal, PortalResultData& result)
{
	// Starts with what earlier answers put into the list, so a repeated draw is not shown as new a
	// second time.
	std::set<std::pair<eREWARDTYPE, int>> drawn;
	for (const RewardData& reward : result.RewardList)
		drawn.emplace(reward.Type, reward.Index);
	const auto add = [&](uint64_t uid, eREWARDTYPE type, uint32_t tid) {
		const int id = static_cast<int>(tid);
		// Inserting comes first and happens for every draw. If unit 7 is drawn twice and is not in
		// the book, the first is new and the second is not.
		const bool isNew = drawn.emplace(type, id).second && !info.CheckBook(type, id);
		result.RewardList.emplace_back(static_cast<int64_t>(uid), type, id, 1, isNew);
	};
	const bool givesWeapons = portal && !GetPortalUnitWeaponList(info, portal->ID, 0).empty();
	for (const PktMsgProductPack::LogPack& log : product.log_)
	{
		// Weapons are read from the book entries of the log and have no uid of their own here, so
		// 0 is passed.
		for (const PktMsgProductPack::LogIdx& entry : log.book_)
			if (static_cast<eREWARDTYPE>(entry.tp_) == eREWARDTYPE::UNITWEAPON)
				add(0, eREWARDTYPE::UNITWEAPON, entry.val_);
		for (const PktMsgProductPack::LogVal& goods : log.goods_)
		{
			// Take a FixRewardValue of 10: from a portal with weapons, an amount of 10 adds to
			// FixMileage and one of 50 becomes a row of its own. Without weapons both add to
			// FixMileage. If the portal is not in the table, every amount becomes a row.
			if (static_cast<eGOODSTYPE>(goods.tp_) != eGOODSTYPE::MILEAGE)
				continue;
			// The bonus of each draw, or of all together. From a portal with weapons, any other amount stands for one that the
			// player owns already.
			if (portal && (!givesWeapons || goods.val_ == portal->FixRewardValue))
				result.FixMileage += goods.val_;
			else
				result.RewardList.emplace_back(eREWARDTYPE::GOODS, goods.tp_, goods.val_);
		}
	}
	// Units come from the packs and not from the log, and so follow the weapons and goods in the
	// list.
	for (const PktMsgUserProdPack& pack : product.pack_)
		for (const PktMsgUnit::Piece& unit : pack.units_.infos_)
			add(unit.uid_, eREWARDTYPE::UNIT, unit.tid_);
}

void RecvAckPortalSummon(const PktMsgPortalSummonAck& pkt)
{
	GameInfo& info = Info();
	PortalResultData& result = info.PortalResultData;
	const int portalId = static_cast<int>(pkt.req_.summonID_);
	// A portal missing from the table is passed on as null, which AddDrawn allows for.
	AddDrawn(info, pkt.ack_.product_, info.GameTable->FindPortalSummon(portalId), result);
	info.ApplyPktMsgMaterItem(pkt.ack_.consume_);
	info.SetPktMsgProductPack(pkt.ack_.product_, true);
	// Needs the finished list, so it follows AddDrawn.
	result.SetRandomWeaponRewardList(info, portalId);
	LogSummon(info, portalId);
}

Request Send_ReqPortalDefrag(int pieceID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqPortalDefrag(pieceID));
	return Enqueue(&PacketProduct::ReqPortalDefrag, { .mats_ = TIDsOf({ pieceID }) });
}

void RecvAckPortalDefrag(const PktMsgPortalDefragAck& pkt)
{
	GameInfo& info = Info();
	// The answer brings the pieces as a list of their own, beside the consumed items and the
	// products.
	info.SetPktPieceList(pkt.frags_, true);
	info.ApplyPktMsgMaterItem(pkt.ack_.consume_);
	info.SetPktMsgProductPack(pkt.ack_.product_, true);
}

Request Send_ReqGetPityUnitList()
{
	if (IsOffline())
		return Request::Ended(Local().Proc_Send_ReqGetPityUnitList());
	return Enqueue(&PacketProduct::ReqGetPityUnitList);
}

Request Send_ReqSetPityUnitList(int portalID, const std::vector<int>& pickUpIDArr)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_Send_ReqSetPityUnitList(portalID, pickUpIDArr));
	PktMsgPityUnitList::Piece choice;
	choice.id_ = portalID;
	// Copies no more ids than the message has places for. Further ones are left out, and with
	// fewer the remaining places keep their initial value.
	std::copy_n(pickUpIDArr.begin(), std::min(pickUpIDArr.size(), choice.units_.size()), choice.units_.begin());
	return Enqueue(&PacketProduct::ReqSetPityUnitList, { .infos_ = { choice } });
}

void RecvAckSetPityUnitList(const PktMsgPityUnitList& pkt)
{
	RecordList<PortalPityData>& choices = Info().PortalPityList;
	// The answer replaces all choices: a portal that it does not name has none afterwards.
	choices.clear();
	for (const PktMsgPityUnitList::Piece& choice : pkt.infos_)
		choices.FindOrAdd(static_cast<int>(choice.id_)).SetPktPity(choice);
}

Request Send_ReqPityRwdTake(int pityItemTID, int count, int selTID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_Send_ReqPityRwdTake(pityItemTID, selTID));
	// Travels as an item use with the selected id in the last place. RecvAckItemUseProduct
	// recognises the claim by the type of the consumed item.
	return Enqueue(&PacketProduct::ReqItemUse, ItemRequest(pityItemTID, count, selTID));
}
