/*
 * Picks targets and materials for a bulk grade-up and works out how far the materials reach. Both
 * pickers start from the settings' grade and narrow units by their own rarity ceiling.
 * PlanBulkGradeUp takes only counts, so it serves hand-picked lists as well.
 */
#include "game/rules/BulkGradeUp.h"

#include "game/rules/ByIndex.h"
#include "game/rules/Precious.h"
#include "game/rules/UnitLists.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"

static std::vector<UnitRef> UnitsOfGrade(const GameInfo& info, int grade, eRarityType ceiling)
{
	std::vector<UnitRef> units;
	for (const UnitRef& unit : info.UnitList)
		if (unit->TableData && unit->Grade == grade && unit->TableData->Rarity <= ceiling)
			units.push_back(unit);
	return units;
}

std::vector<UnitRef> AutoAddUnit(const GameInfo& info, const BulkSettingData& settings)
{
	std::vector<UnitRef> units = UnitsOfGrade(info, settings.SelectGrade, settings.AutoFillUnitRarity);
	// The cap depends only on the grade, so it is read once. Units below it are dropped before the
	// cut to kMaxBulkUnits, or they would take places from units that are ready.
	std::erase_if(units, [cap = GetUnitLevelCap(info, settings.SelectGrade)](const UnitRef& unit) { return unit->Level < cap; });
	SortUnitList(info, eUnitSortType::Grade, units, true);
	units.resize(std::min(units.size(), kMaxBulkUnits));
	return units;
}

std::vector<MaterialSlotData> AutoAddMaterial(const GameInfo& info, const BulkSettingData& settings)
{
	const int grade = settings.SelectGrade;
	std::vector<MaterialSlotData> materials;
	// A stack of 60 yields 50 entries, and units added later then find no room.
	const auto take = [&materials](const MaterialSlotData& material) {
		for (int piece = 0; piece < material.HaveCount && materials.size() < kMaxBulkMaterials; piece++)
			materials.push_back(material.Clone());
	};
	// IsAutoSelectItem switches off the items only; units are still added below.
	for (const ItemRef& item : info.ItemList)
		if (const ItemTbLRow* row = item->TableData;
			settings.IsAutoSelectItem && row && row->Type == eITEMTYPE::Grade_Material && row->TypeValue == grade)
			take(MaterialSlotData(item));

	std::vector<UnitRef> units = UnitsOfGrade(info, grade, settings.AutoFillMaterialRarity);
	SortUnitList(info, eUnitSortType::Rarity, units, true);
	for (const UnitRef& unit : ListSpare(info, units, {}, eUnitUse::Grade))
		take(MaterialSlotData(unit));
	return materials;
}

BulkGradeUpPlan PlanBulkGradeUp(const GameInfo& info, int grade, size_t units, size_t materials)
{
	// At least 1, so that a grade missing from the settings can't cause a division by zero. With 3
	// each, 10 materials and 5 units, 3 units are raised and 9 materials used.
	const int each = std::max(ValueAt(info.GameConfig.UnitGradeUpMatCntByGrade, grade), 1);
	const size_t count = std::min(materials / static_cast<size_t>(each), units);
	return { .unitCount = count,
		.materialCount = count * static_cast<size_t>(each),
		.gold = ValueAt(info.GameConfig.UnitGradeUpCostByGrade, grade) * static_cast<int>(count),
		.materialsEach = each };
}
