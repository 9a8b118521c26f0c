/*
 * Applies unit growth, sales, weapons and research to the player's state, with costs and rewards
 * going through `_ledger`. Growth requests share one path: `FindTarget` checks the unit and its
 * materials, the unit is changed, and `Pay` takes materials and gold and commits. Checks have to
 * come before the first change, since a request that fails returns without undoing anything.
 * Research does likewise with `FindLevel` and `RaiseLevel`, between which the cost is paid.
 */
#include "game/localserver/UnitAnswers.h"

#include "game/localserver/Ledger.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Goods.h"
#include "game/rules/Rewards.h"
#include "game/rules/UnitValues.h"
#include "game/state/BookData.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"
#include "game/state/ProgressData.h"

using enum eAchieve_CON_TYPE;

/// Null unless the unit and all materials are still owned, and the unit is not its own material.
static UnitData* FindTarget(GameInfo& info, int64_t uid, std::span<const MaterialSlotData> materials)
{
	// A unit that was its own material would be raised and then removed by `Pay`. An item with a
	// count of 0 passes even if it is not owned, and a negative count never does.
	const auto isOwned = [&](const MaterialSlotData& material) {
		if (material.Type == eREWARDTYPE::UNIT)
			return material.UID != uid && info.UnitList.Look(material.UID);
		return material.SelCount == 0 || (material.SelCount > 0 && info.ItemList.Look(material.TID));
	};
	UnitData* unit = info.UnitList.Look(uid);
	// `TableData` is part of the check because `Proc_ReqUnitGrowExpLv` reads it without asking
	// again.
	return unit && unit->TableData && std::ranges::all_of(materials, isOwned) ? unit : nullptr;
}

// Unit materials go by their UID, the others by `TID` and count. Callers are done with the target
// by now, as removing units changes the list that it lies in.
int UnitAnswers::Pay(std::span<const MaterialSlotData> materials, int64_t gold)
{
	for (const MaterialSlotData& material : materials)
	{
		if (material.Type == eREWARDTYPE::UNIT)
			_ledger.RemoveUnit(material.UID);
		else
			_ledger.RemoveItem(material.TID, material.SelCount);
	}
	_ledger.SubGoods(eGOODSTYPE::GOLD, gold);
	return Commit();
}

int UnitAnswers::Proc_ReqUnitSetState(std::span<const UnitRef> units)
{
	// Empty references and units no longer owned are skipped. A unit listed twice ends as it
	// began.
	for (const UnitRef& listed : units)
		if (UnitData* unit = listed ? _info.UnitList.Look(listed->UnitUID) : nullptr)
			unit->IsLock = !unit->IsLock;
	return Commit();
}

int UnitAnswers::Proc_ReqUnitGrowExpLv(int64_t unitUID, std::span<const MaterialSlotData> materials, int64_t gold)
{
	UnitData* unit = FindTarget(_info, unitUID, materials);
	if (!unit)
		return LocalResult::kMissing;
	// Summed up while the materials are still owned, for `Pay` removes them below.
	int exp = 0;
	for (const MaterialSlotData& material : materials)
		exp += GetUnitMaterialExp(_info, material, static_cast<int>(unit->TableData->AttributeType));
	_ledger.AddUnitExp(*unit, exp);
	return Pay(materials, gold);
}

int UnitAnswers::Proc_ReqUnitGradeUp(std::span<const int64_t> unitUIDs, std::span<const MaterialSlotData> materials, int64_t gold)
{
	// All units are checked before the first one changes, so a single missing unit turns down the
	// whole batch. Each is held against the full list of materials, so none of the batch can be
	// used up for another.
	if (unitUIDs.empty() ||
		!std::ranges::all_of(unitUIDs, [&](int64_t uid) { return FindTarget(_info, uid, materials) != nullptr; }))
		return LocalResult::kMissing;
	for (const int64_t uid : unitUIDs)
	{
		UnitData& unit = *_info.UnitList.Look(uid);
		// Reports the grade that the unit leaves: 3 when it goes from 3 to 4. `Proc_ReqUnitEvoUp`
		// reports the new value instead.
		_ledger.CheckAchieveClear(Ach_UnitGradeUpByGradeValue, 1, unit.Grade);
		_ledger.CheckAchieveClear(Ach_UnitGradeUpByMinRarity, 1, unit.Rarity);
		unit.Grade++;
		unit.Level = 1;
		unit.Exp = 0;
	}
	// Once, after the loop: materials and gold are those of the whole batch.
	return Pay(materials, gold);
}

int UnitAnswers::Proc_ReqUnitSkillUp(int64_t unitUID, int skillIndex, std::span<const MaterialSlotData> materials, int64_t gold)
{
	UnitData* unit = FindTarget(_info, unitUID, materials);
	// The cast makes a negative index huge, so one comparison covers both ends.
	if (!unit || static_cast<size_t>(skillIndex) >= unit->SKillList.size())
		return LocalResult::kMissing;
	int levels = 0;
	// Each piece of material is worth one level: two entries with a count of 1 and one with 3
	// raise the skill by 5.
	for (const MaterialSlotData& material : materials)
		levels += material.SelCount;
	unit->SKillList[static_cast<size_t>(skillIndex)].Level += levels;
	_ledger.CheckAchieveClear(Ach_UnitSkillUpByMinRarity, levels, unit->Rarity);
	return Pay(materials, gold);
}

int UnitAnswers::Proc_ReqUnitEvoUp(int64_t unitUID, std::span<const MaterialSlotData> materials, int64_t gold)
{
	UnitData* unit = FindTarget(_info, unitUID, materials);
	if (!unit)
		return LocalResult::kMissing;
	unit->Evolution++;
	_ledger.CheckAchieveClear(Ach_UnitEvolUpByEvolValue, 1, unit->Evolution);
	return Pay(materials, gold);
}

int UnitAnswers::Proc_ReqUnitSell(std::span<const UnitRef> units)
{
	int gold = 0, medals = 0;
	// A copy: the span may be the very list that shrinks.
	for (const UnitRef& listed : std::vector(units.begin(), units.end()))
		if (const UnitRef unit = listed ? _info.GetUnitData(listed->UnitUID) : nullptr)
		{
			// Both prices are read before the unit goes. As each entry is looked up anew, a unit
			// listed twice is gone by the second time and is not paid for again.
			gold += GetUnitSellPrice(_info, *unit);
			medals += GetUnitSellHonor(_info, *unit);
			_ledger.RemoveUnit(unit->UnitUID);
		}
	// Cleared so that the list holds just the proceeds of this sale. A sum of 0 adds no entry.
	_info.RewardList.clear();
	if (gold > 0)
		_ledger.AddReward(eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD), gold);
	if (medals > 0)
		_ledger.AddReward(eREWARDTYPE::ITEM, _info.GameConfig.UnitSellGetItemID, medals);
	return Commit();
}

// Weapons -------------------------------------------------------------------------------------------------------------

int UnitAnswers::Proc_ReqUnitWeaponEquip(int64_t unitUID, int weaponId)
{
	UnitData* unit = _info.UnitList.Look(unitUID);
	if (!unit)
		return LocalResult::kMissing;
	// The skills are then rebuilt from `OriginTableID`, so a replacement by the former weapon does
	// not carry over. Their levels stay.
	unit->EquipWeaponTID = weaponId;
	// A weapon may replace a skill.
	for (UnitSkillData& skill : unit->SKillList)
		skill = UnitSkillData(_info, skill.OriginTableID, weaponId, skill.Level);
	return Commit();
}

int UnitAnswers::Proc_ReqUnitWeaponCreate(int weaponId)
{
	const UnitWeaponRow* weapon = _info.GameTable->FindUnitWeapon(weaponId);
	// An unknown weapon and one without a recipe both end here, before anything is paid.
	const ItemReqListRow* recipe = weapon ? _info.GameTable->FindItemReqList(weapon->ItemReqID) : nullptr;
	if (!recipe)
		return LocalResult::kMissing;
	_ledger.SubCost(*recipe, 1);
	// Takes no more pieces than there are, so the count cannot fall below 0: of 30 with 50 needed,
	// 30 go.
	if (UnitPieceData* pieces = _info.UnitPieceList.Look(weapon->UnitID))
		pieces->Count -= std::min(pieces->Count, weapon->NeedFrag);
	_info.RewardList.clear();
	_ledger.AddReward(eREWARDTYPE::UNITWEAPON, weaponId, 1, true);
	return Commit();
}

// Research and collection rewards -------------------------------------------------------------------------------------

/// The level of one slot of a research tree, 0 before its first step. Nothing for a slot that trees do not have.
template <class Tree, class Type, class Slot>
static std::optional<int> FindLevel(const RecordList<Tree>& trees, Type type, Slot slot)
{
	const Tree* tree = trees.Look(static_cast<int>(type));
	// A default tree is made just to ask for the size of its array, because the slot must be
	// checked even while the player has no such tree. Negative slots fail as well.
	if (static_cast<size_t>(slot) >= Tree().LevelArr.size())
		return std::nullopt;
	return tree ? tree->LevelArr[static_cast<size_t>(slot)] : 0;
}

// The slot is not checked here, so `FindLevel` has to have accepted it. The first step in a tree
// also creates its record.
template <class Tree, class Type, class Slot>
static void RaiseLevel(RecordList<Tree>& trees, Type type, Slot slot)
{
	Tree& tree = trees.FindOrAdd(static_cast<int>(type));
	tree.Type = static_cast<int>(type);
	++tree.LevelArr[static_cast<size_t>(slot)];
}

int UnitAnswers::Proc_ReqUnitAttrStatLv(eUnitAttributeType type, eAttributeOptSlot slot)
{
	const std::optional<int> level = FindLevel(_info.AttributeLevelList, type, slot);
	if (!level)
		return LocalResult::kMissing;
	if (const auto* next = _info.GameTable->FindUnitAttributeStat([&](const UnitAttributeStatRow& row) {
			return row.AttributeType == type && row.GreatHallOptSlot == slot && row.OptLevel == *level + 1;
		}))
	{
		const std::pair<int, int> costs[] = { { next->ItemIndex, next->ItemValue }, { next->ItemIndex2, next->ItemValue2 } };
		// Both items are checked before either is taken, so a shortage of the second does not cost
		// him the first.
		for (const auto& [item, count] : costs)
			if (item >= 1 && GetHaveCount(_info, eREWARDTYPE::ITEM, item) < count)
				return LocalResult::kMissing;
		for (const auto& [item, count] : costs)
			_ledger.RemoveItem(item, count);
	}
	RaiseLevel(_info.AttributeLevelList, type, slot);
	return Commit();
}

int UnitAnswers::Proc_ReqUnitDispoStatLv(eUnitDispositionType type, eDispositionOptSlot slot)
{
	const std::optional<int> level = FindLevel(_info.DispositionLevelList, type, slot);
	// Without a level no row matches, and `level` is tested before it is read. The recipe search
	// treats a missing row the same way, so all failures meet in the one check of `recipe`.
	const auto* next = _info.GameTable->FindUnitDispositionStat([&](const UnitDispositionStatRow& row) {
		return level && row.Disposition == type && row.DispositionSlot == slot && row.SlotLevel == *level + 1;
	});
	// Recipes are filed under the level that is left, rows under the one that is reached: from 2
	// to 3 takes the row with `SlotLevel` 3 and the recipe with `Level` 2.
	const ItemReqListRow* recipe = _info.GameTable->FindItemReqList(
		[&](const ItemReqListRow& row) { return next && row.Group == next->ItemReqID && row.Level == *level; });
	if (!recipe)
		return LocalResult::kMissing;
	_ledger.SubCost(*recipe, 1);
	RaiseLevel(_info.DispositionLevelList, type, slot);
	return Commit();
}

int UnitAnswers::Proc_GetRelationReward(int relationId)
{
	RelationData* relation = _info.RelationList.Look(relationId);
	if (!relation || !relation->TableData)
		return LocalResult::kMissing;
	_ledger.AddReward(eREWARDTYPE::GOODS, static_cast<int>(relation->TableData->RewardType), relation->TableData->RewardValue);
	// Assigned after the grant, so the list holds exactly what `GetRelationRewards` gives.
	_info.RewardList = GetRelationRewards(*relation->TableData);
	relation->Flag = true;
	return Commit();
}

int UnitAnswers::Proc_ReqUnitMaxLvRwd(std::span<const int64_t> unitUIDs)
{
	_info.RewardList.clear();
	// The limit of the highest grade; a unit at a lower limit of its own grade does not qualify.
	const int topLevel = ValueAt(_info.GameConfig.UnitMaxLevelByGrade, _info.GameConfig.UnitMaxGrade);
	for (const int64_t uid : unitUIDs)
	{
		const UnitRef unit = _info.GetUnitData(uid);
		if (!unit || unit->Level < topLevel)
			continue;
		// The reward belongs to the kind of unit, not to one copy, so two copies at the top level
		// are paid for once.
		for (UnitMaxLvData& reward : _info.UnitMaxLvList.Mutable())
			if (const UnitMaxLvRewardRow* row = reward.TableData; row && row->TargetUnitID == unit->TableID)
			{
				// `exchange` sets the flag and tells whether it was set before.
				if (!std::exchange(reward.Flag, true))
					_ledger.AddReward(row->RewardType, row->RewardIndex, row->RewardValue);
				break;
			}
	}
	return Commit();
}
