/// What it takes to enter a stage.
#pragma once

#include "game/state/ProgressData.h"

#include <span>

class GameInfo;
struct StageRow;

/// Tickets for one entry, after the account's bonuses.
int GetStageCost(const GameInfo& info, const StageRow& stage);
/// Of several limits of one type only the first counts.
StageLimits GetStageLimitCheckDic(const StageRow& stage);

/// Starts the battle in which the book shows the skills of these units. It takes nothing, and gives nothing.
void GoToSkillPreview(const GameInfo& info, std::span<const int> unitTableIds);
