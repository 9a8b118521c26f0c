/// What the stage lists work out: their rows, the stage that they open on, drop previews and challenge steps.
#pragma once

#include "game/state/GameInfo.h"

/// In table order.
std::vector<const StageRow*> GetChapterStages(const GameInfo& info, eBattleType type, int chapter);
std::vector<const StageChapterRow*> GetChapters(const GameInfo& info, eBattleType type);
/// 0 for a stage that was never cleared.
int GetStageStars(const GameInfo& info, const StageRow& stage);
/// What has to be cleared before this stage; null if it is open.
const StageRow* FindGate(const GameInfo& info, const StageRow& stage);
/// Null if none of the stage's monsters is a boss.
const BossRow* GetStageBoss(const GameInfo& info, const StageRow* stage);
/// The first enemy of the stage's preview: a boss, or else an ordinary monster. Both are null without any.
struct MainEnemy
{
	const BossRow* boss = nullptr;
	const UnitRow* monster = nullptr;
};
MainEnemy GetMainEnemy(const GameInfo& info, const StageRow* stage);
/// A story chapter opens with its first stage.
bool IsCampaignChapterOpen(const GameInfo& info, int chapter);

/// The stage last played if it is of this mode (or its challenge) and chapter. Otherwise the next one to clear. Chapter -1 is
/// any. Null before the first victory.
const StageRow* GetOpeningStage(const GameInfo& info, eBattleType type, int lastPlayedId, int chapter);

/// Main and secondary drops, each product once.
std::vector<RewardInfoData> GetDungeonDrops(const GameInfo& info, const StageRow& stage);

// Challenge steps count from 1 ---------------------------------------------------------------------------------------------

std::vector<const ChallengeMissionRow*> GetChallengeSteps(const GameInfo& info, const StageRow& stage);
/// The choice after a tap on `step`. Story steps are cumulative, and a second tap takes the last one back; a dungeon's
/// are switched one by one.
std::vector<int> TapChallengeStep(eBattleType type, std::vector<int> chosen, int step);
/// The last step that a slider value from 0 to 1 chooses; never below 1.
int GetSliderStep(float value, int stepCount);

/// The position of the first row that fits, or `otherwise`.
template <class Rows, class Test>
int IndexWhere(const Rows& rows, Test test, int otherwise = 0)
{
	const auto found = std::ranges::find_if(rows, test);
	return found == rows.end() ? otherwise : static_cast<int>(found - rows.begin());
}
