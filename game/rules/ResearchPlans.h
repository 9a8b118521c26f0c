/// What the research screens work out: limits, bonuses and progress.
#pragma once

#include "game/state/GameInfo.h"

#include <map>
#include <optional>
#include <span>

inline constexpr int kAttributeSlots = static_cast<int>(eAttributeOptSlot::_MAX_);

/// How high an element's slots may climb now: the first limit that one of them is still below, else the last.
int GetAttributeLevelCap(const GameInfo& info, eUnitAttributeType type);

/// One slot of an element, and its next level.
struct AttributeStep
{
	int level = 0;
	int maxLevel = 0;
	int value = 0;                              // now, in tenths of a percent
	const UnitAttributeStatRow* next = nullptr; // null at the cap and at the end
};

AttributeStep GetAttributeStep(const GameInfo& info, eUnitAttributeType type, eAttributeOptSlot slot);

bool CanPay(const GameInfo& info, const UnitAttributeStatRow& step);
/// All that can be paid for now: the lowest levels of an element's slots first, up to the cap, which all of them have to reach.
struct AttributeTraining
{
	std::vector<const UnitAttributeStatRow*> steps;
	std::map<int, int> items; // what they cost together, by id
};
AttributeTraining PlanEvenTraining(const GameInfo& info, eUnitAttributeType type);
/// Whether the next level of one of the element's slots can be paid for.
bool CanAdvance(const GameInfo& info, eUnitAttributeType type);

struct ResearchProgress
{
	int reached = 0;
	int steps = 0;
};

ResearchProgress GetAttributeProgress(const GameInfo& info, eUnitAttributeType type);
ResearchProgress GetDispositionProgress(const GameInfo& info, eUnitDispositionType type);
/// Null for a step that costs nothing.
const ItemReqListRow* GetRoadCost(const GameInfo& info, const UnitDispositionStatRow& step);
/// The steps that still lead to this one, which is the last. Only itself if it is reached.
std::vector<const UnitDispositionStatRow*> GetWayTo(const GameInfo& info, const UnitDispositionStatRow& step);
/// What they cost together. Nothing if the last is reached, or if they don't all take the same items.
std::optional<ItemReqListRow> GetWayCost(const GameInfo& info, std::span<const UnitDispositionStatRow* const> way);
/// Whether the next step on one of the weekday's roads can be paid for.
bool CanAdvance(const GameInfo& info, eUnitDispositionType type);
/// The number of a road's last step.
int GetRoadLength(const GameInfo& info, eUnitDispositionType type, eDispositionOptSlot road);
