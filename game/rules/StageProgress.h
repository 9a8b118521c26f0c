/// How far the player has come: stages that are open or cleared, stars, and where a list of stages should begin.
///
/// A chapter of -1 stands for all chapters of that kind of stage.
#pragma once

#include "schema/StageEnums.h"

class GameInfo;
struct StageRow;

/// None for an episode without stages.
const StageRow* GetFirstStageData(const GameInfo& info, int episode);

bool IsCheckStageOpen(const GameInfo& info, const StageRow& stage);
/// A stage that does not exist is not cleared.
bool IsStageClear(const GameInfo& info, const StageRow* stage);

int GetStageStarCount(const GameInfo& info, eBattleType type, int chapter);
/// All that can be won there; -1 where there are no stages.
int GetMaxStageStarCount(const GameInfo& info, eBattleType type, int chapter);

const StageRow* GetFocusStageTable(const GameInfo& info, eBattleType type, int stageId, int chapter);
/// None before the first victory.
const StageRow* GetLastClearStageTable(const GameInfo& info, eBattleType type, int chapter);
/// The one to play next, or else the last one that was cleared.
const StageRow* GetLastClearFocusStageTable(const GameInfo& info, eBattleType type, int chapter);
/// The highest chapter of the campaign that has begun.
int GetLastClearChapter(const GameInfo& info);
