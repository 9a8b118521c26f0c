/// The targets and materials of a bulk grade-up. No widgets here, and no change to the account.
#pragma once

#include "game/rules/Growth.h"

inline constexpr size_t kMaxBulkUnits = 10;
inline constexpr size_t kMaxBulkMaterials = 50;

/// Units of the grade at their level cap, the least raised first.
std::vector<UnitRef> AutoAddUnit(const GameInfo& info, const BulkSettingData& settings);
/// One entry for each piece: the grade's items, then units of that grade, the least rare first, but nobody precious.
std::vector<MaterialSlotData> AutoAddMaterial(const GameInfo& info, const BulkSettingData& settings);

/// Only as many targets are raised as the materials can feed, each counted from the front of its list.
struct BulkGradeUpPlan
{
	size_t unitCount = 0;
	size_t materialCount = 0;
	int gold = 0;
	int materialsEach = 0;
};
BulkGradeUpPlan PlanBulkGradeUp(const GameInfo& info, int grade, size_t units, size_t materials);
