/*
 * Works out how far research has come, what comes next and what it costs, for attributes with
 * their slots and for dispositions with their roads. One table row is one step, and nothing here
 * changes the account. For attributes, PlanEvenTraining plays through the purchases against the
 * items owned, and CanAdvance asks whether that plan has any step. For dispositions, GetWayTo
 * collects the steps up to a goal, and GetWayCost adds up the prices that GetRoadCost finds for
 * them.
 */
#include "game/rules/ResearchPlans.h"

#include "game/rules/Goods.h"

#include <algorithm>
#include <climits>
#include <tuple>

int GetAttributeLevelCap(const GameInfo& info, eUnitAttributeType type)
{
	int lowest = INT_MAX;
	for (int slot = 0; slot < kAttributeSlots; slot++)
		lowest = std::min(lowest, info.GetAttrLevel(type, static_cast<eAttributeOptSlot>(slot)));
	const std::vector<int>& limits = info.GameConfig.AttributeLevelUpLimitList;
	// The slot that is furthest behind sets the cap for all: with limits 10, 20 and 30 and the
	// lowest slot at 10, the others may go up to 20. The limits must be in ascending order,
	// because the first one above the lowest level is taken. Once all slots have passed the last
	// limit, that one stays the cap.
	for (const int limit : limits)
		if (lowest < limit)
			return limit;
	return limits.empty() ? 0 : limits.back();
}

AttributeStep GetAttributeStep(const GameInfo& info, eUnitAttributeType type, eAttributeOptSlot slot)
{
	AttributeStep step{ .level = info.GetAttrLevel(type, slot) };
	const bool mayClimb = step.level < GetAttributeLevelCap(info, type);
	for (const UnitAttributeStatRow& row : info.GameTable->UnitAttributeStats)
	{
		if (row.AttributeType != type || row.GreatHallOptSlot != slot)
			continue;
		// Each matching row overwrites the one before, so the slot's rows must stand in ascending
		// order of level.
		step.maxLevel = row.OptLevel;
		if (row.OptLevel == step.level)
			step.value = row.OptValue;
		// `next` stays null at the cap as well as after the last row, so a caller needs no test of
		// its own for either.
		if (mayClimb && row.OptLevel == step.level + 1)
			step.next = &row;
	}
	return step;
}

bool CanPay(const GameInfo& info, const UnitAttributeStatRow& step)
{
	// An item id below 1 means that this half of the price is not used.
	const auto has = [&info](int item, int count) { return item < 1 || GetHaveCount(info, eREWARDTYPE::ITEM, item) >= count; };
	return has(step.ItemIndex, step.ItemValue) && has(step.ItemIndex2, step.ItemValue2);
}

bool CanAdvance(const GameInfo& info, eUnitAttributeType type) { return !PlanEvenTraining(info, type).steps.empty(); }

AttributeTraining PlanEvenTraining(const GameInfo& info, eUnitAttributeType type)
{
	const int cap = GetAttributeLevelCap(info, type);
	std::array<int, kAttributeSlots> levels;
	for (int slot = 0; slot < kAttributeSlots; slot++)
		levels[static_cast<size_t>(slot)] = info.GetAttrLevel(type, static_cast<eAttributeOptSlot>(slot));
	AttributeTraining training;
	const auto canPay = [&](int item, int count) {
		// Earlier steps of the plan have already claimed their items, so a step must be affordable
		// on top of them. With 10 owned and two steps of 4 planned, a third would need 12 and is
		// refused.
		return item < 1 || GetHaveCount(info, eREWARDTYPE::ITEM, item) >= training.items[item] + count;
	};
	// Levels form the outer loop, so slots that lag behind catch up before the others climb
	// further. A slot whose step could not be paid stays out of all higher levels, since it no
	// longer stands just below them.
	for (int level = 1; level <= cap; level++)
		for (const UnitAttributeStatRow& row : info.GameTable->UnitAttributeStats)
		{
			if (row.AttributeType != type || row.OptLevel != level || row.GreatHallOptSlot >= eAttributeOptSlot::_MAX_)
				continue;
			int& reached = levels[static_cast<size_t>(row.GreatHallOptSlot)];
			if (reached != level - 1 || !canPay(row.ItemIndex, row.ItemValue) || !canPay(row.ItemIndex2, row.ItemValue2))
				continue;
			reached = level;
			training.steps.push_back(&row);
			training.items[row.ItemIndex] += row.ItemValue;
			training.items[row.ItemIndex2] += row.ItemValue2;
		}
	// Unused halves of prices leave entries with ids below 1, and the lookup in `canPay` leaves
	// entries with a count of 0.
	std::erase_if(training.items, [](const auto& item) { return item.first < 1 || item.second < 1; });
	return training;
}

ResearchProgress GetAttributeProgress(const GameInfo& info, eUnitAttributeType type)
{
	ResearchProgress progress{ .reached = info.GetAttrLevel(type, eAttributeOptSlot::_MAX_) };
	for (const UnitAttributeStatRow& row : info.GameTable->UnitAttributeStats)
		progress.steps += row.AttributeType == type;
	return progress;
}

ResearchProgress GetDispositionProgress(const GameInfo& info, eUnitDispositionType type)
{
	ResearchProgress progress;
	for (int road = 0; road < static_cast<int>(eDispositionOptSlot::_MAX_); road++)
		progress.reached += info.GetDispLevel(type, static_cast<eDispositionOptSlot>(road));
	for (const UnitDispositionStatRow& row : info.GameTable->UnitDispositionStats)
		progress.steps += row.Disposition == type;
	return progress;
}

const ItemReqListRow* GetRoadCost(const GameInfo& info, const UnitDispositionStatRow& step)
{
	// A price is filed under the level that the step starts from: the step to SlotLevel 3 is paid
	// by the row with Level 2.
	return info.GameTable->FindItemReqList(
		[&step](const ItemReqListRow& row) { return row.Group == step.ItemReqID && row.Level + 1 == step.SlotLevel; });
}

std::vector<const UnitDispositionStatRow*> GetWayTo(const GameInfo& info, const UnitDispositionStatRow& step)
{
	const int reached = info.GetDispLevel(step.Disposition, step.DispositionSlot);
	// A step that is already reached stands alone, so that it can still be shown. GetWayCost gives
	// no price for it.
	if (step.SlotLevel <= reached)
		return { &step };
	auto way = info.GameTable->FindAllUnitDispositionStat([&](const UnitDispositionStatRow& row) {
		return row.Disposition == step.Disposition && row.DispositionSlot == step.DispositionSlot && row.SlotLevel > reached &&
			row.SlotLevel <= step.SlotLevel;
	});
	// GetWayCost takes the last entry for the highest step, so the order matters beyond display.
	std::ranges::sort(way, {}, &UnitDispositionStatRow::SlotLevel);
	return way;
}

std::optional<ItemReqListRow> GetWayCost(const GameInfo& info, std::span<const UnitDispositionStatRow* const> way)
{
	const auto kinds = [](const ItemReqListRow& row) {
		return std::tuple(row.ItemID1, row.ItemID2, row.ItemID3, row.ItemID4, row.CostType);
	};
	if (way.empty() || way.back()->SlotLevel <= info.GetDispLevel(way.back()->Disposition, way.back()->DispositionSlot))
		return {};
	std::optional<ItemReqListRow> sum;
	for (const UnitDispositionStatRow* step : way)
	{
		const ItemReqListRow* cost = GetRoadCost(info, *step);
		// Counts are added column by column, which makes sense only if all steps ask for the same
		// items and the same currency in the same columns. One step that differs, or has no price,
		// leaves the whole way without a sum.
		if (!cost || (sum && kinds(*sum) != kinds(*cost)))
			return {};
		if (!sum)
		{
			// The first price is copied whole, so Group and Level of the sum are those of the
			// first step.
			sum = *cost;
			continue;
		}
		sum->Count1 += cost->Count1;
		sum->Count2 += cost->Count2;
		sum->Count3 += cost->Count3;
		sum->Count4 += cost->Count4;
		sum->CostValue += cost->CostValue;
	}
	return sum;
}

bool CanAdvance(const GameInfo& info, eUnitDispositionType type)
{
	return std::ranges::any_of(info.GameTable->UnitDispositionStats, [&](const UnitDispositionStatRow& step) {
		// On each road only the step right above the reached level is tested, and one affordable
		// step on any road is enough. A step without a price row does not count.
		const bool isNext = step.Disposition == type && step.SlotLevel == info.GetDispLevel(type, step.DispositionSlot) + 1;
		const ItemReqListRow* cost = isNext ? GetRoadCost(info, step) : nullptr;
		return cost && IsCheckReqItem(info, *cost, 1, false);
	});
}

int GetRoadLength(const GameInfo& info, eUnitDispositionType type, eDispositionOptSlot road)
{
	int last = 0;
	// Takes the highest level whatever the order of the rows; a road without rows has length 0.
	for (const UnitDispositionStatRow& row : info.GameTable->UnitDispositionStats)
		if (row.Disposition == type && row.DispositionSlot == road)
			last = std::max(last, row.SlotLevel);
	return last;
}
