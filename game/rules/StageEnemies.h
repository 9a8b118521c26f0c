/// Whom the player meets in a stage.
#pragma once

#include <span>
#include <vector>

class GameInfo;
struct StageMonsterRow;
struct StageRow;

/// Those that the preview shows, bosses first. Where there are several rounds, it leaves out the weakest and shows nobody
/// twice.
std::vector<const StageMonsterRow*> GetStageTopMonsterList(const GameInfo& info, const StageRow& stage);
/// The sum of those, and in challenges a percentage more for each handicap that is chosen by its SlotIdx.
int GetStageBattlePower(const GameInfo& info, const StageRow& stage, std::span<const int> challenges = {});

// 0 for an enemy whose row is missing
int GetMonsterPower(const GameInfo& info, const StageMonsterRow& monster);
int GetBossPower(const GameInfo& info, int bossId);
