/*
 * Works out what a level-up, grade-up, evolution or skill-up would do to a unit, and manages the
 * materials picked for it. PreviewGrowth applies the step to a copy, so the account's unit stays
 * as it is. MaterialChoice consults that preview before it takes another piece, which keeps the
 * step's limits in one place. CanPay compares a finished preview with what the account owns.
 * Rebuild has to run before pieces can be added, since it sets the step, the slot count and the
 * candidates.
 */
#include "game/rules/Growth.h"

#include "game/rules/ByIndex.h"
#include "game/rules/Goods.h"
#include "game/rules/Levels.h"
#include "game/rules/Precious.h"
#include "game/rules/UnitLists.h"
#include "game/rules/UnitStats.h"
#include "game/rules/UnitValues.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"

#include <algorithm>

int GetUnitLevelCap(const GameInfo& info, int grade) { return ValueAt(info.GameConfig.UnitMaxLevelByGrade, grade); }

int GetUnitLevelGroup(const GameInfo& info, const UnitData& unit)
{
	return ValueAt(info.GameConfig.UnitLevelUpIDByGrade, unit.Grade);
}

// Builds the skill anew from OriginTableID at its present level, so a different TableID in the
// list does not carry over. A place without a positive TableID gives a default skill.
UnitSkillData GetOwnSkill(const GameInfo& info, const UnitData& unit, int skillIndex)
{
	const UnitSkillData skill = ValueAt(unit.SKillList, skillIndex);
	return skill.TableID > 0 ? UnitSkillData(info, skill.OriginTableID, 0, skill.Level) : UnitSkillData();
}

static int CountLevelsLeft(const GameInfo& info, const UnitData& unit, int skillIndex)
{
	const UnitSkillData skill = GetOwnSkill(info, unit, skillIndex);
	// The floor of 0 keeps a skill above its maximum from eating into the others: 3 levels left
	// and -1 add up to 3, not 2. Empty and locked skills count 0.
	return skill.TableData && skill.IsUnlocked(unit.Evolution) ? std::max(skill.MaxLevel - skill.Level, 0) : 0;
}

int CountSkillLevelsLeft(const GameInfo& info, const UnitData& unit)
{
	int left = 0;
	for (int i = 0; i < static_cast<int>(unit.SKillList.size()); i++)
		left += CountLevelsLeft(info, unit, i);
	return left;
}

int GetMaterialCount(std::span<const MaterialSlotData> materials)
{
	int count = 0;
	for (const MaterialSlotData& material : materials)
		count += material.SelCount;
	return count;
}

bool IsLockedMaterial(const GameInfo& info, const MaterialSlotData& material)
{
	return material.unitData && material.unitData->LockState(info) != eUnitLockFlag::None;
}

// Previews -----------------------------------------------------------------------------------------------------------

static void PreviewLevel(const GameInfo& info, GrowthPreview& preview)
{
	const GameConfig& config = info.GameConfig;
	UnitData& unit = preview.after;
	if (unit.Level >= GetUnitLevelCap(info, unit.Grade))
	{
		preview.obstacle = unit.Grade < config.UnitMaxGrade ? "Level_Up_LevelLimit" : "Level_Up_Limit";
		return;
	}
	preview.isOpen = true;
	preview.isReady = !preview.materials.empty();
	// Summed in 64 bits, since many pieces could overflow an int before the cap below brings the
	// total back into range.
	int64_t exp = unit.Exp;
	for (const MaterialSlotData& material : preview.materials)
	{
		exp += GetUnitMaterialExp(info, material, static_cast<int>(unit.TableData->AttributeType));
		// Items have no unit grade and are charged the rate at index 0. The rate is per piece, so
		// 3 pieces at 100 cost 300.
		preview.gold +=
			ValueAt(config.UnitLevelUpCostByGrade, material.unitData ? material.unitData->Grade : 0) * material.SelCount;
	}
	const int group = GetUnitLevelGroup(info, unit);
	unit.Exp = static_cast<int>(std::min<int64_t>(exp, GetMaxExp(info, group)));
	unit.Level = std::max(unit.Level, GetCurrentLevel(info, group, unit.Exp));
}

static void PreviewGrade(const GameInfo& info, GrowthPreview& preview)
{
	const GameConfig& config = info.GameConfig;
	UnitData& unit = preview.after;
	if (unit.Grade >= config.UnitMaxGrade)
	{
		preview.obstacle = "Grade_Up_MaxGrade";
		return;
	}
	preview.isOpen = unit.Level >= GetUnitLevelCap(info, unit.Grade);
	if (preview.isOpen)
	{
		// Costs are read before the grade is raised below, as they are listed under the grade
		// being left.
		preview.gold = ValueAt(config.UnitGradeUpCostByGrade, unit.Grade);
		preview.pieceLimit = ValueAt(config.UnitGradeUpMatCntByGrade, unit.Grade);
		preview.isReady = GetMaterialCount(preview.materials) >= preview.pieceLimit;
	}
	else
		preview.obstacle = "Grade_Up_MaxLv";
	// Also done when the step is closed, so the caller gets the next grade along with the
	// obstacle. Experience restarts at 0 because the level group depends on the grade.
	unit.Grade++;
	unit.Level = 1;
	unit.Exp = 0;
}

static void PreviewEvolution(const GameInfo& info, GrowthPreview& preview)
{
	UnitData& unit = preview.after;
	const UnitRow& row = *unit.TableData;
	// Cleared before the first return, so no chosen material shows up in a preview that takes its
	// items from a recipe.
	preview.materials.clear();
	if (row.EvolStatID < 1 || unit.Evolution >= info.GameConfig.UnitMaxGrade)
	{
		preview.obstacle = row.EvolStatID < 1 ? "Evo_Up_Unable_Unit" : "Evo_Up_EvoLimit";
		return;
	}
	// Keeps the old stage for the tests below while the copy moves on: at evolution 2 and grade 3
	// the recipe of Level 2 is sought and the copy shows 3. At grade 2 the step stays closed, but
	// the copy still shows 3.
	const int evolution = unit.Evolution++;
	if (evolution >= unit.Grade)
	{
		preview.obstacle = "Evo_Up_Limit";
		return;
	}
	preview.recipe = info.GameTable->FindItemReqList(
		[&](const ItemReqListRow& recipe) { return recipe.Group == row.EvolReqID && recipe.Level == evolution; });
	if (!preview.recipe)
	{
		preview.obstacle = "Evo_Up_Unable_Unit";
		return;
	}
	preview.isOpen = preview.isReady = true;
	preview.gold = preview.recipe->CostValue;
	preview.materials.emplace_back(info, preview.recipe->ItemID1, preview.recipe->Count1);
	preview.materials.emplace_back(info, preview.recipe->ItemID2, preview.recipe->Count2);
}

static void PreviewSkill(const GameInfo& info, int skillIndex, GrowthPreview& preview)
{
	UnitData& unit = preview.after;
	const UnitSkillData skill = GetOwnSkill(info, unit, skillIndex);
	preview.isOpen = skill.TableData && skill.Level < skill.MaxLevel && skill.IsUnlocked(unit.Evolution);
	if (!preview.isOpen)
		return;
	const int pieces = GetMaterialCount(preview.materials);
	preview.pieceLimit = skill.MaxLevel - skill.Level;
	preview.isReady = pieces > 0;
	preview.gold = pieces * ValueAt(info.GameConfig.UnitSkillUpCostByRarity, static_cast<int>(unit.TableData->Rarity));
	// One piece is one level: a skill at 3 of 5 has a pieceLimit of 2, and 2 pieces bring it to 5.
	// Callers keep the pieces within that limit, as MaterialChoice does.
	unit.SKillList[static_cast<size_t>(skillIndex)].Level += pieces;
}

GrowthPreview PreviewGrowth(const GameInfo& info, const GrowthStep& step, std::span<const MaterialSlotData> chosen)
{
	GrowthPreview preview;
	preview.after = *step.unit;
	preview.materials.assign(chosen.begin(), chosen.end());
	switch (step.kind)
	{
	case eGrowth::Level:
		PreviewLevel(info, preview);
		break;
	case eGrowth::Grade:
		PreviewGrade(info, preview);
		break;
	case eGrowth::Evolution:
		PreviewEvolution(info, preview);
		break;
	case eGrowth::Skill:
		PreviewSkill(info, step.skillIndex, preview);
		break;
	}
	return preview;
}

bool CanPay(const GameInfo& info, const GrowthPreview& preview)
{
	const auto isThere = [](const MaterialSlotData& material) { return material.SelCount <= material.HaveCount; };
	// isReady is set on open steps alone, so it stands for isOpen as well.
	return preview.isReady && std::ranges::all_of(preview.materials, isThere) &&
		preview.gold <= GetHaveCount(info, eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD));
}

bool CanAwaken(const GameInfo& info, const UnitRef& unit)
{
	const GrowthPreview preview = PreviewGrowth(info, { eGrowth::Evolution, unit }, {});
	return preview.isOpen && CanPay(info, preview);
}

std::vector<StatChange> GetStatChanges(const GameInfo& info, const UnitData& before, const UnitData& after)
{
	std::vector<eBattleStats> stats = { eBattleStats::HP, eBattleStats::ATK, eBattleStats::DEF };
	// An evolution brings its own list of stats, looked up by the stage that it reaches.
	if (after.Evolution > before.Evolution)
		stats = GetEvoUpStats(info, after.TableData->EvolStatID, after.Evolution);
	std::vector<StatChange> changes;
	for (const eBattleStats stat : stats)
		changes.push_back({ stat, before.GetStats(info, stat), after.GetStats(info, stat) });
	return changes;
}

eUnitUse UseFor(eGrowth kind)
{
	return kind == eGrowth::Grade ? eUnitUse::Grade : kind == eGrowth::Skill ? eUnitUse::Skill : eUnitUse::Level;
}

// Items are left out, so places in the result need not match places in materials.
std::vector<UnitRef> UnitsAmong(std::span<const MaterialSlotData> materials)
{
	std::vector<UnitRef> units;
	for (const MaterialSlotData& material : materials)
		if (material.unitData)
			units.push_back(material.unitData);
	return units;
}

/// A book that a rarer unit could use.
static bool IsTooRare(const GrowthStep& step, const MaterialSlotData& material)
{
	return step.kind == eGrowth::Skill && material.itemData &&
		material.itemData->TableData->Rarity > step.unit->TableData->Rarity;
}

std::string_view GetGrowthWarning(const GameInfo& info, const GrowthStep& step, std::span<const MaterialSlotData> chosen)
{
	if (HasPrecious(info, UnitsAmong(chosen), UseFor(step.kind)))
		return "Popup_UnitMaterialUse";
	const bool takesRareBook = std::ranges::any_of(chosen, [&step](const MaterialSlotData& one) { return IsTooRare(step, one); });
	return takesRareBook ? "Popup_Skillbook_ConfirmUse" : "";
}

// Candidates ---------------------------------------------------------------------------------------------------------

static bool IsCandidate(const GrowthStep& step, const ItemTbLRow& item)
{
	switch (step.kind)
	{
	case eGrowth::Level:
		return item.Type == eITEMTYPE::Exp_Material;
	case eGrowth::Grade:
		return item.Type == eITEMTYPE::Grade_Material && item.TypeValue == step.unit->Grade;
	case eGrowth::Skill:
		// A book serves units up to its TypeValue: 4 fits rarity values 4 and 3 but not 5.
		return item.Type == eITEMTYPE::Skill_Material && item.TypeValue >= static_cast<int>(step.unit->TableData->Rarity);
	case eGrowth::Evolution:
		break;
	}
	return false;
}

static bool IsCandidate(const GrowthStep& step, const UnitData& other)
{
	if (other.UnitUID == step.unit->UnitUID || !other.TableData)
		return false;
	return step.kind == eGrowth::Level || (step.kind == eGrowth::Grade && other.Grade == step.unit->Grade) ||
		(step.kind == eGrowth::Skill && other.TableID == step.unit->TableID);
}

/// In the order in which auto-fill spends them: the cheapest first, locked units last.
static std::vector<MaterialSlotData> ListCandidates(const GameInfo& info, const GrowthStep& step)
{
	std::vector<ItemRef> items;
	for (const ItemRef& item : info.ItemList)
		if (item->TableData && item->Count > 0 && IsCandidate(step, *item->TableData))
			items.push_back(item);
	std::ranges::stable_sort(items, {}, [&step](const ItemRef& item) {
		if (step.kind == eGrowth::Skill)
			return static_cast<int>(item->TableData->Rarity);
		// For a grade-up all candidates share one TypeValue, so the stable sort leaves the items
		// in the order of ItemList.
		return item->TableData->TypeValue == static_cast<int>(step.unit->TableData->AttributeType) ? 0 : 1;
	});

	std::vector<UnitRef> units;
	for (const UnitRef& unit : info.UnitList)
		if (IsCandidate(step, *unit))
			units.push_back(unit);
	SortUnitList(info, eUnitSortType::Grade, units, true);
	// Has to follow the sort: being stable, it keeps the sorted order within both the unlocked and
	// the locked units.
	std::ranges::stable_partition(units, [&info](const UnitRef& unit) { return unit->LockState(info) == eUnitLockFlag::None; });

	std::vector<MaterialSlotData> candidates;
	candidates.reserve(items.size() + units.size());
	for (const ItemRef& item : items)
		candidates.emplace_back(item);
	for (const UnitRef& unit : units)
		candidates.emplace_back(unit);
	return candidates;
}

// The choice ---------------------------------------------------------------------------------------------------------

/// Compare alone would take an item for a unit with the same table id.
static auto SameAs(const MaterialSlotData& material)
{
	return [&material](const MaterialSlotData& other) { return other.Type == material.Type && other.Compare(material); };
}

void MaterialChoice::Rebuild(const GameInfo& info, GrowthStep step, const FilterData& filter, size_t slotCount)
{
	_step = std::move(step);
	_maxSlotCount = slotCount;
	_materialList = ListCandidates(info, _step);
	_filteredMaterialList.clear();
	// Items pass unfiltered, and so do the units for a skill, which are copies of the unit itself.
	for (size_t i = 0; i < _materialList.size(); i++)
		if (const UnitRef& unit = _materialList[i].unitData;
			!unit || _step.kind == eGrowth::Skill || CheckUnitFilter(*unit, filter))
			_filteredMaterialList.push_back(i);

	// Emptied first, then refilled piece by piece through the usual checks against the step and
	// candidates set above. A choice that the filter hides can survive, because AddMaterial
	// searches the whole list.
	for (const MaterialSlotData& earlier : std::exchange(_selMaterialList, {}))
		for (int piece = 0; piece < earlier.SelCount; piece++)
			AddMaterial(info, earlier);
}

MaterialSlotData MaterialChoice::Listed(size_t index) const
{
	MaterialSlotData material = _materialList[_filteredMaterialList[index]];
	material.SelCount = ChosenCountOf(material);
	return material;
}

int MaterialChoice::ChosenCountOf(const MaterialSlotData& material) const
{
	// Summed over all entries, because a grade-up may hold the same item in several: three entries
	// of one piece give 3.
	int count = 0;
	for (const MaterialSlotData& chosen : _selMaterialList)
		count += SameAs(material)(chosen) ? chosen.SelCount : 0;
	return count;
}

bool MaterialChoice::WantsMore(const GameInfo& info) const
{
	const GrowthPreview preview = PreviewGrowth(info, _step, _selMaterialList);
	if (!preview.isOpen)
		return false;
	// The preview caps experience at this maximum, so once it is reached another piece would add
	// nothing.
	if (_step.kind == eGrowth::Level)
		return preview.after.Exp < GetMaxExp(info, GetUnitLevelGroup(info, preview.after));
	// An evolution leaves pieceLimit at 0 and so takes no pieces.
	return GetMaterialCount(_selMaterialList) < preview.pieceLimit;
}

std::optional<size_t> MaterialChoice::AddMaterial(const GameInfo& info, const MaterialSlotData& material)
{
	const auto candidate = std::ranges::find_if(_materialList, SameAs(material));
	return candidate != _materialList.end() ? Take(info, *candidate) : std::nullopt;
}

std::optional<size_t> MaterialChoice::Take(const GameInfo& info, const MaterialSlotData& candidate)
{
	// A grade-up shows each piece in a slot of its own.
	const auto stack =
		_step.kind == eGrowth::Grade ? _selMaterialList.end() : std::ranges::find_if(_selMaterialList, SameAs(candidate));
	// For a new entry this is the place just past the end. With 5 slots all used, one more piece
	// for the stack at place 2 can still be taken, while a new material would get place 5 and is
	// refused. Unlike the iterator, the index stays valid after push_back.
	const auto place = static_cast<size_t>(stack - _selMaterialList.begin());
	if (place >= _maxSlotCount || ChosenCountOf(candidate) >= candidate.HaveCount || IsLockedMaterial(info, candidate) ||
		!WantsMore(info))
		return std::nullopt;
	if (stack != _selMaterialList.end())
		stack->AddCount();
	else
		_selMaterialList.push_back(candidate.Clone());
	return place;
}

void MaterialChoice::RemoveMaterial(const MaterialSlotData& material)
{
	const auto chosen = std::ranges::find_if(_selMaterialList, SameAs(material));
	if (chosen == _selMaterialList.end())
		return;
	chosen->SubtractCount();
	// An entry without pieces would still hold a slot, so it goes, and the places after it move up
	// by one.
	if (chosen->SelCount < 1)
		_selMaterialList.erase(chosen);
}

bool MaterialChoice::AutoFill(const GameInfo& info, bool takesItems)
{
	std::vector<MaterialSlotData> listed;
	for (const size_t index : _filteredMaterialList)
		listed.push_back(_materialList[index]);
	const std::vector<UnitRef> spare = ListSpare(info, UnitsAmong(listed), UnitsAmong(_selMaterialList), UseFor(_step.kind));
	const int before = GetMaterialCount(_selMaterialList);
	// The inner loop ends when Take refuses, be it for the owned count, a lock, the slots or the
	// step's limit. Later candidates are still tried, as full slots can leave room on an existing
	// stack.
	for (const MaterialSlotData& candidate : listed)
		if (candidate.unitData ? std::ranges::count(spare, candidate.unitData) > 0 : takesItems)
			while (Take(info, candidate))
				;
	return GetMaterialCount(_selMaterialList) > before;
}
