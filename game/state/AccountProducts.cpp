// What an answer gives to the player or takes away: units, cores, items and goods, and the entries of the book.
#include "game/base/Utility.h"
#include "game/protocol/ShopRecords.h"
#include "game/protocol/UnitRecords.h"
#include "game/protocol/ValueRecords.h"
#include "game/rules/Artifacts.h"
#include "game/state/AppliedList.h"
#include "game/state/BookData.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"

#include <unordered_set>

// Applies the packs first, then goods and tickets, then the log. The log must stay last:
// SetPktUnitList asks CheckBook whether a unit is new, and SetPktLogPack marks book entries as
// owned.
void GameInfo::SetPktMsgProductPack(const PktMsgProductPack& pack, bool bReward)
{
	// Emptied once for the whole answer, so that the rewards of several packs and logs gather in
	// one list.
	if (bReward)
		RewardList.clear();
	for (const PktMsgUserProdPack& products : pack.pack_)
		SetPktProdPack(products, true, bReward);
	for (const PktMsgTotalGoods& goods : pack.totalGoods_)
	{
		SetPktMsgTickets(goods.tickets_);
		SetPktMsgGoods(goods.goods_);
	}
	for (const PktMsgProductPack::LogPack& log : pack.log_)
		SetPktLogPack(log, bReward);
}

/// Whoever owns a pupil has met him, also if the server has not said so of its book.
static void EnterOwned(RecordList<BookData>& book, const PktMsgUnit& units)
{
	std::unordered_set<int> owned;
	for (const PktMsgUnit::Piece& unit : units.infos_)
		owned.insert(static_cast<int>(unit.tid_));
	// Or-ing can set a flag but not clear it, so what the server has already marked stays marked.
	// Entries of other types are left alone, even with the same TableID.
	for (BookData& entry : book.Mutable())
		entry.Flag |= entry.GroupType == eREWARDTYPE::UNIT && owned.contains(entry.TableID);
}

// With bUpdate the pack holds changes to the account; the login passes false, since its pack is
// the whole account.
void GameInfo::SetPktProdPack(const PktMsgUserProdPack& pack, bool bUpdate, bool bReward)
{
	// Cores come before units, which then know what they wear.
	SetPktItemList(pack.items_, bUpdate);
	SetPktPieceList(pack.frags_, bUpdate);
	SetPktArtifactList(pack.atfts_, bUpdate, bReward);
	for (const PktMsgEffect& effects : pack.effs_)
		SetPktMsgEffect(effects, bUpdate, bReward);
	for (const PktMsgUserCollect& collected : pack.cllct_)
	{
		SetPktBookList(collected.books_);
		SetPktRelationList(collected.relate_);
		SetPktMsgUnitMaxLvFlag(collected.unitMaxLv_);
	}
	for (const PktMsgStoreInfoPack& store : pack.store_)
	{
		SetPktStoreList(store.sale_, bUpdate);
		SetPktMsgMonthlyFee(store.monFee_, bUpdate);
	}
	// Called even for a pack without units, because it ends in UpdateEquipArtifacts: a core that
	// merely changed its wearer gets onto the right unit that way.
	SetPktUnitList(pack.units_, bUpdate, bReward);
	// Has to follow SetPktUnitList, which must still find a first unit missing from the book, and
	// SetPktBookList, which assigns flags and could clear the ones set here.
	EnterOwned(BookDataList, pack.units_);
	for (const PktMsgAchieve& missions : pack.achv_)
		SetAchieveData(missions, bUpdate);
	SetPktMailList(pack.mailes_, bUpdate);
	SetPktGuerrillaLogin(pack.grlLogin_, false);
}

// What was given, for the popup ---------------------------------------------------------------------------------------

void GameInfo::MarkNewBookEntry(const BookData& entry, bool bReward)
{
	// Units get no reward entry here, because SetPktUnitList adds one with the unit's UID. The
	// pack has no list of weapons, so their reward comes from the log.
	switch (entry.GroupType)
	{
	case eREWARDTYPE::UNIT:
		AddUnique<int64_t>(NewBookUnitList, entry.TableID);
		if (GameTable->FindUserMark(
				[&entry](const UserMarkRow& row) { return row.GroupID == eREWARDTYPE::UNIT && row.TableID == entry.TableID; }))
			AddUnique<int64_t>(NewBookUserMarkCharList, entry.TableID);
		break;
	case eREWARDTYPE::UNITWEAPON:
		AddUnique<int64_t>(NewBookWeaponList, entry.TableID);
		if (bReward)
			RewardList.emplace_back(eREWARDTYPE::UNITWEAPON, entry.TableID, 1, true);
		break;
	case eREWARDTYPE::USERMARK:
		AddUnique<int64_t>(NewBookUserMarkList, entry.TableID);
		break;
	case eREWARDTYPE::EMOTICON:
		RewardList.emplace_back(eREWARDTYPE::EMOTICON, entry.TableID, 1, true);
		break;
	default:
		break;
	}
}

void GameInfo::SetPktLogPack(const PktMsgProductPack::LogPack& log, bool bReward)
{
	for (const PktMsgProductPack::LogIdx& entry : log.book_)
	{
		BookData* book = BookDataList.Look(BookData::KeyOf(static_cast<eREWARDTYPE>(entry.tp_), entry.idx_));
		if (!book)
			continue;
		// A new user owns the entry all the same; only the marks and rewards of MarkNewBookEntry
		// are left out.
		book->Flag = true;
		if (!IsNewUser)
			MarkNewBookEntry(*book, bReward);
	}
	if (!log.book_.empty())
		RefreshRelations();
	if (!bReward)
		return;

	// The caller gives the type, tp_ the index within it: tp_ 3 with val_ 500 in goods_ becomes a
	// GOODS reward of index 3 and count 500.
	const auto addValues = [this](const std::vector<PktMsgProductPack::LogVal>& values, eREWARDTYPE type) {
		for (const PktMsgProductPack::LogVal& value : values)
			if (value.val_ > 0)
				RewardList.emplace_back(type, value.tp_, value.val_);
	};
	const auto addCounts = [this](const PktMsgAddCnt& counts, eREWARDTYPE type) {
		for (const PktMsgAddCnt::Piece& piece : counts.infos_)
			if (piece.addCnt_ != 0)
				RewardList.emplace_back(type, static_cast<int>(piece.tid_), piece.addCnt_);
	};
	addValues(log.goods_, eREWARDTYPE::GOODS);
	addValues(log.ticket_, eREWARDTYPE::TICKET);
	addCounts(log.item_, eREWARDTYPE::ITEM);
	addCounts(log.frag_, eREWARDTYPE::UNITFRAGMENT);
}

// Things --------------------------------------------------------------------------------------------------------------

static void AddNew(std::vector<int64_t>& marks, const std::vector<int64_t>& uids)
{
	// The set takes in each new mark as well, so repeats within uids are dropped too: marks 5, 7
	// with uids 7, 9, 9 become 5, 7, 9.
	std::unordered_set<int64_t> known(marks.begin(), marks.end());
	for (const int64_t uid : uids)
		if (known.insert(uid).second)
			marks.push_back(uid);
}

void GameInfo::SetPktItemList(const PktMsgItem& items, bool bUpdate)
{
	// Items that the inventory does not list have nothing to be looked at.
	const auto isListed = [this](int item) { return GameClientTable->FindGoods(eREWARDTYPE::ITEM, item); };
	ApplyPieces(
		ItemList, items.infos_, bUpdate, [](const auto& piece) { return piece.tid_; },
		[&](ItemData& item, const PktMsgItem::Piece& piece, bool isNew) {
			if (!isNew)
				return item.UpdatePktData(piece);
			item.SetPktData(*this, piece);
			// At login items are new to the list too, but bUpdate is false then, so they get no
			// marks.
			if (bUpdate && !IsNewUser && isListed(item.TableID))
				AddUnique<int64_t>(NewItemList, item.TableID);
		});
}

// Pieces are set whole, known or not, and get no new marks. Their rewards come from log.frag_ in
// SetPktLogPack.
void GameInfo::SetPktPieceList(const PktMsgFrag& pieces, bool bUpdate)
{
	ApplyPieces(
		UnitPieceList, pieces.infos_, bUpdate, [](const auto& piece) { return piece.tid_; },
		[](UnitPieceData& owned, const PktMsgFrag::Piece& piece, bool) { owned.SetPktData(piece); });
}

void GameInfo::SetPktArtifactList(const PktMsgArtifact& artifacts, bool bUpdate, bool bReward)
{
	std::vector<int64_t> added;
	ApplyPieces(
		ArtifactList, artifacts.infos_, bUpdate, [](const auto& piece) { return piece.uid_; },
		[&](ArtifactData& core, const PktMsgArtifact::Piece& piece, bool isNew) {
			core.SetPktData(*this, piece);
			if (bReward)
				RewardList.emplace_back(core.ArtifactUID, eREWARDTYPE::ARTIFACT, core.TableID, 1, false);
			if (isNew && bUpdate && !IsNewUser)
				added.push_back(core.ArtifactUID);
		});
	AddNew(NewCoreList, added);
}

void GameInfo::SetPktUnitList(const PktMsgUnit& units, bool bUpdate, bool bReward)
{
	std::vector<int64_t> added;
	std::unordered_set<int64_t> rewarded;
	for (const RewardData& reward : RewardList)
		if (reward.Type == eREWARDTYPE::UNIT)
			rewarded.insert(reward.Index);
	// True for the first copy of a unit that the book does not have yet. With two copies of unit
	// 101 in one pack, the first insert succeeds and CheckBook decides; the second insert fails,
	// so that copy is not first. CheckBook alone could not tell them apart, since EnterOwned marks
	// the book only after this list is applied.
	const auto isFirst = [&](int unit) { return rewarded.insert(unit).second && !CheckBook(eREWARDTYPE::UNIT, unit); };
	ApplyPieces(
		UnitList, units.infos_, bUpdate, [](const auto& piece) { return piece.uid_; },
		[&](UnitData& unit, const PktMsgUnit::Piece& piece, bool isNew) {
			unit.SetPktData(*this, piece);
			if (bReward)
				RewardList.emplace_back(unit.UnitUID, eREWARDTYPE::UNIT, unit.TableID, 1, isFirst(unit.TableID));
			if (isNew && bUpdate && !IsNewUser)
				added.push_back(unit.UnitUID);
		});
	AddNew(NewUnitList, added);
	UpdateEquipArtifacts();
}

void GameInfo::UpdateEquipArtifacts()
{
	// The cores say who wears them. Without emptying the units first, a core that moved would stay
	// on its old wearer as well.
	for (UnitData& unit : UnitList.Mutable())
		unit.EquipArtifacts = {};
	for (const ArtifactRef& core : ArtifactList)
		if (UnitData* unit = core->EquipUnitUID == 0 ? nullptr : UnitList.Look(core->EquipUnitUID))
			unit->PutOn(*core);
	// A pass of its own, because the active set depends on all the cores that a unit wears.
	for (UnitData& unit : UnitList.Mutable())
		SetUnitActiveArtifactSet(*this, unit);
}

// The book ------------------------------------------------------------------------------------------------------------

void GameInfo::SetPktBookList(const PktMsgBook& books)
{
	// A piece covers one type, with a bit for each entry: if bits 0 and 2 are on, Index 0 and 2
	// are owned and Index 1 is not. Flags are assigned, so a bit that is off clears; types without
	// a piece keep theirs.
	for (const PktMsgBook::Piece& piece : books.infos_)
		for (BookData& book : BookDataList.Mutable())
			if (book.GroupType == piece.tp_)
				book.Flag = piece.bits_.IsOnBit(book.Index);
}

void GameInfo::SetPktRelationList(const PktMsgUnitRelate& relations)
{
	// An answer that says nothing of relations has no bits on; going on would clear the flags of
	// all of them.
	if (relations.flags_.IsEmpty())
		return;
	for (RelationData& relation : RelationList.Mutable())
		relation.Flag = relations.flags_.IsOnBit(relation.Id);
}

void GameInfo::SetPktMsgUnitMaxLvFlag(const PktMsgUnitMaxLvFlag& flags)
{
	if (flags.flags_.IsEmpty())
		return;
	for (UnitMaxLvData& reward : UnitMaxLvList.Mutable())
		reward.Flag = flags.flags_.IsOnBit(reward.Id);
}

// Growth, and what it uses up -----------------------------------------------------------------------------------------

void GameInfo::ApplyPktMsgMaterItem(const PktMsgDelCnt& materials)
{
	// remainCnt_ is what is left, not what was used: with 3 left Count becomes 3, with 0 the item
	// leaves the list. Items not in the list are skipped.
	for (const PktMsgDelCnt::Piece& piece : materials.infos_)
	{
		ItemData* item = ItemList.Look(piece.tid_);
		if (item && piece.remainCnt_ != 0)
			item->Count = piece.remainCnt_;
		else if (item)
			ItemList.Remove(piece.tid_);
	}
}

void GameInfo::ApplyPktMsgMaterItemGoods(const PktMsgConsume& consumed)
{
	ApplyPktMsgMaterItem(consumed.items_);
	SetPktMsgTickets(consumed.goods_.tickets_);
	SetPktMsgGoods(consumed.goods_.goods_);
}

void GameInfo::SetPktUnitGrow(const PktMsgUnitGrowAck& answer)
{
	const PktMsgProductComGrowAck& growth = answer.comGrow_;
	const std::unordered_set<uint64_t> used(growth.mats_.uids_.begin(), growth.mats_.uids_.end());
	UnitList.RemoveAll([&used](const UnitData& unit) { return used.contains(static_cast<uint64_t>(unit.UnitUID)); });
	ApplyPktMsgMaterItemGoods(growth.consume_);

	// Looked up after the removal, so that the pointer is not taken from a list that still
	// changes. The values copied below are results, not amounts to add.
	UnitData* unit = UnitList.Look(static_cast<int64_t>(growth.tgtUID_));
	if (!unit)
		return;
	unit->Level = growth.expLv_.lv_;
	unit->Exp = static_cast<int>(growth.expLv_.exp_);
	unit->Evolution = answer.evol_;
	for (size_t i = 0; i < unit->SKillList.size(); i++)
		unit->SKillList[i].Level = answer.GetSkillLv(i);
}

PktMsgProductComGrowReq GameInfo::GetPktMsgProductComGrowReq(uint64_t targetUID, std::span<const MaterialSlotData> materials)
{
	PktMsgProductComGrowReq request;
	request.tgtUID_ = targetUID;
	for (const MaterialSlotData& material : materials)
	{
		// A unit is named by its UID, one entry for each, and its SelCount is not looked at. Items
		// are named by table ID, with a single entry for each ID.
		if (material.Type == eREWARDTYPE::UNIT)
		{
			request.maters_.uids_.push_back(static_cast<uint64_t>(material.UID));
			continue;
		}
		if (material.SelCount < 1) // an empty place of a recipe
			continue;
		auto& items = request.materItems_.infos_;
		const auto named = std::find_if(items.begin(), items.end(),
			[&material](const auto& item) { return item.tid_ == static_cast<uint32_t>(material.TID); });
		if (named != items.end())
			named->cnt_++;
		else
		{
			PktMsgItemCnt::Piece& item = items.emplace_back();
			item.tid_ = static_cast<uint32_t>(material.TID);
			item.cnt_ = static_cast<uint16_t>(material.SelCount);
		}
	}
	return request;
}
