/// The targets and materials of a bulk grade-up. No widgets here, and no change to the account.
#pragma once

#include "game/rules/Growth.h"

#include <map>

inline constexpr size_t kMaxBulkUnits = 10;
inline constexpr size_t kMaxBulkMaterials = 50;

/// The grade to begin with: `preferred` unless nobody of it is ready and somebody of another grade is.
int ChooseBulkGrade(const GameInfo& info, int preferred);
/// Units of the grade at their level cap, the least raised first.
std::vector<UnitRef> AutoAddUnit(const GameInfo& info, const BulkSettingData& settings);
/// One entry for each piece: the grade's items, then units of that grade that the player can spare.
std::vector<MaterialSlotData> AutoAddMaterial(const GameInfo& info, const BulkSettingData& settings);

/// The items that take a unit to its level cap, without those that are meant for others. Not ready if there are too few.
GrowthPreview PlanWayToCap(const GameInfo& info, const UnitRef& unit, const std::map<int, int>& setAside = {});
/// More of them: spare units that items can take to their level cap, while the others feed their grade-up.
struct BulkTraining
{
	std::vector<UnitRef> units;
	int gold = 0;
	std::map<int, int> items; // how many of each it takes
};
BulkTraining PlanBulkTraining(const GameInfo& info, const BulkSettingData& settings);

/// Only as many targets are raised as the materials can feed, each counted from the front of its list.
struct BulkGradeUpPlan
{
	size_t unitCount = 0;
	size_t materialCount = 0;
	int gold = 0;
	int materialsEach = 0;
};
BulkGradeUpPlan PlanBulkGradeUp(const GameInfo& info, int grade, size_t units, size_t materials);
