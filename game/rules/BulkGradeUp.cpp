#include "game/rules/BulkGradeUp.h"

#include "game/rules/ByIndex.h"
#include "game/rules/Goods.h"
#include "game/rules/Missed.h"
#include "game/rules/UnitLists.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"

#include <set>

static std::vector<UnitRef> UnitsOfGrade(const GameInfo& info, int grade, eRarityType ceiling)
{
	std::vector<UnitRef> units;
	for (const UnitRef& unit : info.UnitList)
		if (unit->TableData && unit->Grade == grade && unit->TableData->Rarity <= ceiling)
			units.push_back(unit);
	return units;
}

int ChooseBulkGrade(const GameInfo& info, int preferred)
{
	std::set<int> ready;
	for (const UnitRef& unit : info.UnitList)
		if (unit->TableData && unit->Grade < info.GameConfig.UnitMaxGrade && unit->Level >= GetUnitLevelCap(info, unit->Grade))
			ready.insert(unit->Grade);
	return ready.empty() || ready.contains(preferred) ? preferred : *ready.begin();
}

std::vector<UnitRef> AutoAddUnit(const GameInfo& info, const BulkSettingData& settings)
{
	std::vector<UnitRef> units = UnitsOfGrade(info, settings.SelectGrade, settings.AutoFillUnitRarity);
	std::erase_if(units, [cap = GetUnitLevelCap(info, settings.SelectGrade)](const UnitRef& unit) { return unit->Level < cap; });
	SortUnitList(info, eUnitSortType::Grade, units, true);
	units.resize(std::min(units.size(), kMaxBulkUnits));
	return units;
}

std::vector<MaterialSlotData> AutoAddMaterial(const GameInfo& info, const BulkSettingData& settings)
{
	const int grade = settings.SelectGrade;
	std::vector<MaterialSlotData> materials;
	const auto take = [&materials](const MaterialSlotData& material) {
		for (int piece = 0; piece < material.HaveCount && materials.size() < kMaxBulkMaterials; piece++)
			materials.push_back(material.Clone());
	};
	for (const ItemRef& item : info.ItemList)
		if (const ItemTbLRow* row = item->TableData;
			settings.IsAutoSelectItem && row && row->Type == eITEMTYPE::Grade_Material && row->TypeValue == grade)
			take(MaterialSlotData(item));

	const std::vector<UnitRef> units = UnitsOfGrade(info, grade, settings.AutoFillMaterialRarity);
	for (const UnitRef& unit : OfferUnits(info, units, {}, eUnitUse::Grade).spare)
		take(MaterialSlotData(unit));
	return materials;
}

GrowthPreview PlanWayToCap(const GameInfo& info, const UnitRef& unit, const std::map<int, int>& setAside)
{
	const GrowthStep step{ eGrowth::Level, unit };
	MaterialChoice choice;
	choice.Rebuild(info, step, {}, SIZE_MAX);
	choice.SetAside(setAside);
	GrowthPreview plan = PreviewGrowth(info, step, {});
	while (plan.after.Level < GetUnitLevelCap(info, unit->Grade))
	{
		const bool isFilled = choice.AutoFill(info, true);
		plan = PreviewGrowth(info, step, choice.Chosen());
		const bool takesUnits =
			std::ranges::count(plan.materials, nullptr, &MaterialSlotData::unitData) < std::ssize(plan.materials);
		if (!isFilled || takesUnits)
			return {};
	}
	return plan;
}

BulkTraining PlanBulkTraining(const GameInfo& info, const BulkSettingData& settings)
{
	const int grade = settings.SelectGrade;
	std::vector<UnitRef> spare =
		OfferUnits(info, UnitsOfGrade(info, grade, settings.AutoFillUnitRarity), {}, eUnitUse::Grade).spare;
	const auto each = static_cast<size_t>(PlanBulkGradeUp(info, grade, 0, 0).materialsEach);
	const size_t ready = AutoAddUnit(info, settings).size();
	std::vector<MaterialSlotData> materials = AutoAddMaterial(info, settings);
	// Whoever is trained is no material any more, and may want the others of his kind for himself.
	const auto isLost = [&info](const UnitRef& trained) {
		return [&trained, claims = ClaimsCopiesOnceTrained(info, *trained)](const MaterialSlotData& material) {
			return material.unitData == trained ||
				(claims && material.unitData && material.unitData->TableID == trained->TableID);
		};
	};
	const int64_t gold = GetHaveCount(info, eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD));
	BulkTraining training;
	for (; !spare.empty() && ready + training.units.size() < kMaxBulkUnits; spare.pop_back())
	{
		std::vector<MaterialSlotData> left = materials;
		std::erase_if(left, isLost(spare.back()));
		if (left.size() < (ready + training.units.size() + 1) * each)
			continue;
		const GrowthPreview way = PlanWayToCap(info, spare.back(), training.items);
		if (!way.isReady || training.gold + way.gold > gold)
			break;
		materials = std::move(left);
		training.units.push_back(spare.back());
		training.gold += way.gold;
		for (const MaterialSlotData& item : way.materials)
			training.items[item.TID] += item.SelCount;
	}
	return training;
}

BulkGradeUpPlan PlanBulkGradeUp(const GameInfo& info, int grade, size_t units, size_t materials)
{
	const int each = std::max(ValueAt(info.GameConfig.UnitGradeUpMatCntByGrade, grade), 1);
	const size_t count = std::min(materials / static_cast<size_t>(each), units);
	return { .unitCount = count,
		.materialCount = count * static_cast<size_t>(each),
		.gold = ValueAt(info.GameConfig.UnitGradeUpCostByGrade, grade) * static_cast<int>(count),
		.materialsEach = each };
}
