/// Rules of the school: what its departments ask and give, its raid, and the boosts that members pay for.
#pragma once

#include "game/state/DepartmentData.h"
#include "game/state/UnitData.h"
#include "schema/SchoolEnums.h"
#include "schema/UnitEnums.h"

#include <span>
#include <string>
#include <vector>

class GameInfo;
struct SchoolAccountOptionData;
struct SchoolChatData;
struct SchoolCheeringSlotRow;
struct SchoolDepartmentPlayRow;
struct SchoolRaidRwdRow;

// The chat ------------------------------------------------------------------------------------------------------------

/// Whether it is somebody else's news that the player may give a heart to. Whoever has no hearts left may be asked, too.
bool WaitsForHeart(const GameInfo& info, const SchoolChatData& line);

// Units that cheer ----------------------------------------------------------------------------------------------------

/// What they add to a statistic of every unit.
float GetDepartmentDeckOptStats(const GameInfo& info, eArtifactsOptType type);
/// What these units would add.
float GetDepartmentDeckOptStats(const SchoolCheeringSlotRow& row, std::span<const UnitData* const> units);
/// With a whole team of the best.
float GetMaxDepartmentDeckOptStats(const GameInfo& info, eArtifactsOptType type);

// Departments ---------------------------------------------------------------------------------------------------------

std::vector<DepartmentConditionData> GetDepartmentCondiList(const SchoolDepartmentPlayRow& play);
/// A place without a record is locked.
eDepartmentState GetDepartmentState(const GameInfo& info, const DepartmentSlotData* slot);

// The raid ------------------------------------------------------------------------------------------------------------

/// Without any score, the first row; none for less than the first row asks.
const SchoolRaidRwdRow* GetRaidRewardData(const GameInfo& info, float score);
/// In one battle the boss gains levels. From this one on it pays its whole reward, and before that a share by damage.
constexpr int kFullRaidLevel = 6;
/// From so much on, a battle brings the whole reward.
int64_t GetFullRaidDamage(const GameInfo& info);
/// What an amount of a battle's reward comes to.
int GetRaidShare(const GameInfo& info, int amount, float damage);

// Boosts. One purchase lasts 15 days, and a second one can wait behind it. ----------------------------------------------

/// The one that runs, or none.
const SchoolAccountOptionData* GetSchoolAccountOption(const GameInfo& info, int optionId);
/// The boost of a department; that of eDepartmentType::Membership is for the whole school.
int GetSchoolBoostOptionID(const GameInfo& info, eDepartmentType type);
/// What a product of the shop starts; 0 when it is no boost.
int GetSchoolBoostOptionID(const GameInfo& info, int storeId);
/// Who pays for it now, or next; "-" for nobody, and empty when it does not run.
std::string GetSponsorName(const GameInfo& info, const SchoolAccountOptionData* boost, bool isNowSponsor);
/// How often it can still be bought, or how long until then.
std::string GetSchoolBoostRemainString(const GameInfo& info, const SchoolAccountOptionData* boost);

// Sprites of ranks in the tactics analysis, large and small -------------------------------------------------------------

std::string GetTacticsRankBSpr(int rank);
std::string GetTacticsRankSSpr(int rank);
