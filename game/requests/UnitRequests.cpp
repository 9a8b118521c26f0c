/*
 * Requests the growth, research, rewards, weapons, locks and sale of units, and applies the
 * answers to the unit list and the goods. Offline, a local procedure does the work and the request
 * ends with its result. Online, nothing is changed in advance: units, materials and goods change
 * when the answer comes, so a refused request needs no undoing. Units are found again by their id
 * at that point, and ones that have gone are skipped where the answer is applied here.
 */
#include "game/requests/UnitRequests.h"

#include "game/protocol/LobbyMessages.h"
#include "game/protocol/RewardRecords.h"
#include "game/requests/Sending.h"
#include "game/rules/Rewards.h"
#include "game/rules/UnitStats.h"

// Used for units spent as material and for units sold; in both cases the ids come from the
// server's answer, not from the request.
static void RemoveUnits(GameInfo& info, const PktMsgUIDList& uids)
{
	for (const uint64_t uid : uids.uids_)
		info.UnitList.Remove(uid);
}

// Growth --------------------------------------------------------------------------------------------------------------

Request Send_ReqUnitGrowExpLv(int64_t targetUID, const std::vector<MaterialSlotData>& matlist, int useGold)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqUnitGrowExpLv(targetUID, matlist, useGold));
	// The gold is not part of the message. `useGold` serves the local procedure alone, here and in
	// the other growth requests.
	return Enqueue(&PacketLobby::ReqUnitGrowExpLv, GameInfo::GetPktMsgProductComGrowReq(targetUID, matlist));
}

Request Send_ReqUnitEvoUp(int64_t targetUID, const std::vector<MaterialSlotData>& matlist, int useGold)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqUnitEvoUp(targetUID, matlist, useGold));
	return Enqueue(&PacketLobby::ReqUnitGrowEvol, GameInfo::GetPktMsgProductComGrowReq(targetUID, matlist));
}

Request Send_ReqUnitSkillUp(int64_t targetUID, int skillIndex, const std::vector<MaterialSlotData>& matlist, int useGold)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqUnitSkillUp(targetUID, skillIndex, matlist, useGold));
	// Adds up the selected pieces over all materials, not the number of entries: selections of 2
	// and 3 give a count of 5.
	uint32_t count = 0;
	for (const MaterialSlotData& material : matlist)
		count += material.SelCount;
	PktMsgUnitSklGrowReq growth;
	growth.req_ = GameInfo::GetPktMsgProductComGrowReq(targetUID, matlist);
	growth.tgtSkl_.infos_.push_back({ static_cast<uint32_t>(skillIndex), count });
	return Enqueue(&PacketLobby::ReqUnitGrowSklLv, growth);
}

// The three growth answers have the same form, so one function applies them all.
void RecvAckUnitGrowExpLv(const PktMsgUnitGrowAck& pkt) { Info().SetPktUnitGrow(pkt); }
void RecvAckUnitGrowEvol(const PktMsgUnitGrowAck& pkt) { Info().SetPktUnitGrow(pkt); }
void RecvAckUnitGrowSklLv(const PktMsgUnitGrowAck& pkt) { Info().SetPktUnitGrow(pkt); }

Request Send_ReqUnitGradeUp(const std::vector<int64_t>& uidList, const std::vector<MaterialSlotData>& matlist, int useGold)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqUnitGradeUp(uidList, matlist, useGold));
	// Several units can be raised at once, and they travel in a list of their own. The target is
	// therefore 0 here, and just the two material lists are taken from this record.
	const PktMsgProductComGrowReq materials = GameInfo::GetPktMsgProductComGrowReq(0, matlist);
	return Enqueue(&PacketLobby::ReqUnitGrowGrade,
		{ .tgtUIDs_ = UIDsOf(uidList), .maters_ = materials.maters_, .materItems_ = materials.materItems_ });
}

void RecvAckUnitGrowGrade(const PktMsgUnitGrowGradeAck& pkt)
{
	GameInfo& info = Info();
	RemoveUnits(info, pkt.maters_);
	info.ApplyPktMsgMaterItemGoods(pkt.consume_);
	// Level, experience and grade are the new totals and overwrite the old values, so nothing is
	// added up here.
	for (const PktMsgUnitGrowGrade::Piece& grown : pkt.info_.info_)
		if (UnitData* unit = info.UnitList.Look(grown.tgtUID_))
		{
			unit->Level = grown.expLv_.lv_;
			unit->Exp = static_cast<int>(grown.expLv_.exp_);
			unit->Grade = grown.grade_;
		}
}

// Research and the collection book ------------------------------------------------------------------------------------

Request Send_ReqUnitAttrStatLv(int attriType, int statsType, int nextLv)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqUnitAttrStatLv(
			static_cast<eUnitAttributeType>(attriType), static_cast<eAttributeOptSlot>(statsType)));
	PktMsgUnitAttrStatLvReq research;
	research.attrTP_ = attriType;
	// The server expects an option type, so the slot number is converted for it. The local
	// procedure takes the slot number as it is.
	research.optTP_ = static_cast<uint8_t>(GetConvertUnitAttriOptType(statsType));
	// The level to reach is sent to the server, while the local procedure is not given it.
	research.applyLv_ = nextLv;
	return Enqueue(&PacketLobby::ReqUnitAttrStatLv, research);
}

void RecvAckUnitAttrStatLv(const PktMsgUnitAttrStatLvAck& pkt)
{
	Info().SetPktAttrStat(pkt.info_);
	Info().ApplyPktMsgMaterItem(pkt.consume_);
}

Request Send_ReqUnitDispoStatLv(int type, int optType, int nextLv)
{
	if (IsOffline())
		return Request::Ended(
			Local().Proc_ReqUnitDispoStatLv(static_cast<eUnitDispositionType>(type), static_cast<eDispositionOptSlot>(optType)));
	PktMsgUnitDispoStatLvReq research;
	research.dispoTP_ = type;
	// Unlike in attribute research, the slot number is sent without conversion.
	research.slot_ = optType;
	research.applyLv_ = nextLv;
	return Enqueue(&PacketLobby::ReqUnitDispoStatLv, research);
}

void RecvAckUnitDispoStatLv(const PktMsgUnitDispoStatLvAck& pkt)
{
	Info().SetPktDispoStat(pkt.info_);
	Info().ApplyPktMsgMaterItemGoods(pkt.consume_);
}

Request Send_GetRelationReward(int tableID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_GetRelationReward(tableID));
	// The message takes a list of ids, so the single one is wrapped. The answer is read as a list
	// as well.
	return Enqueue(&PacketLobby::ReqUnitRelationRwd, { .ids_ = TIDsOf({ tableID }) });
}

void RecvAckUnitRelationRwd(const PktMsgRelationRwd& pkt)
{
	GameInfo& info = Info();
	// Has to be emptied first, because the copy below appends, and earlier rewards would otherwise
	// be shown again.
	info.RewardList.clear();
	info.SetPktRelationList(pkt.relate_);
	info.SetPktMsgGoods(pkt.rwd_);
	// The answer carries totals, so what was gained is read from the table.
	for (const uint32_t id : pkt.ids_.tids_)
		if (const UnitRelationRow* relation = info.GameTable->FindUnitRelation(static_cast<int>(id)))
			std::ranges::copy(GetRelationRewards(*relation), std::back_inserter(info.RewardList));
}

Request Send_ReqUnitMaxLvRwd(const std::vector<int64_t>& unitUIDList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqUnitMaxLvRwd(unitUIDList));
	return Enqueue(&PacketLobby::ReqUnitMaxLvRwd, { .ids_ = UIDsOf(unitUIDList) });
}

void RecvAckUnitMaxLvRwd(const PktMsgUnitMaxLvRwdAck& pkt)
{
	Info().SetPktMsgProductPack(pkt.rwd_, true);
	Info().SetPktMsgUnitMaxLvFlag(pkt.unitMaxLv_);
}

// Weapons, locks and sale ---------------------------------------------------------------------------------------------

Request Send_ReqUnitWeaponCreate(int weaponID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqUnitWeaponCreate(weaponID));
	return Enqueue(&PacketLobby::ReqUnitWeaponCreate, weaponID);
}

void RecvAckUnitWeaponCreate(const PktMsgItemProductAck& pkt)
{
	Info().ApplyPktMsgMaterItemGoods(pkt.consume_);
	Info().SetPktMsgProductPack(pkt.product_, true);
}

Request Send_ReqUnitWeaponEquip(int64_t unitID, int tableId)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqUnitWeaponEquip(unitID, tableId));
	PktMsgUIDVals weapons;
	// The pair is the unit's id and the weapon's table id: unit 7001 with weapon 12 is sent as
	// 7001 and 12. The answer is read in the same layout.
	weapons.infos_.push_back({ static_cast<uint64_t>(unitID), static_cast<uint64_t>(tableId) });
	return Enqueue(&PacketLobby::ReqUnitWeaponEquip, weapons);
}

void RecvAckUnitWeaponEquip(const PktMsgUIDVals& pkt)
{
	GameInfo& info = Info();
	for (const PktMsgUIDVals::Piece& weapon : pkt.infos_)
		if (UnitData* unit = info.UnitList.Look(weapon.uid_))
		{
			// Set before the loop, which builds each skill for the weapon that is now equipped.
			unit->EquipWeaponTID = static_cast<int>(weapon.val_);
			// A weapon may replace a skill.
			for (UnitSkillData& skill : unit->SKillList)
				skill = UnitSkillData(info, skill.OriginTableID, unit->EquipWeaponTID, skill.Level);
		}
}

Request Send_ReqUnitSetState(const std::vector<UnitRef>& unitDataList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqUnitSetState(unitDataList));
	// The locks are changed by the answer, through ApplyLocks.
	return Enqueue(&PacketLobby::ReqUnitSetState, ToggledLocks(unitDataList));
}

void RecvAckUnitSetState(const PktMsgUIDVals& pkt) { ApplyLocks(Info().UnitList, pkt); }

Request Send_ReqUnitSell(const std::vector<UnitRef>& sellList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqUnitSell(sellList));
	return Enqueue(&PacketLobby::ReqUnitDispose, UIDsOf(sellList));
}

void RecvAckUnitDispose(const PktMsgDisposeAck& pkt)
{
	Info().SetPktMsgProductPack(pkt.product_, true);
	// Removes the units that the server lists as deleted, which need not be the list that was
	// asked for.
	RemoveUnits(Info(), pkt.dels_);
}
