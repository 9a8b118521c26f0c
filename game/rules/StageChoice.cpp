/*
 * Answers the questions of the stage lists by joining the static tables with the player's clear
 * list, and keeps no state of its own. Progress comes from StageProgress, the order of enemies
 * from StageEnemies and the drops from StageDrops, so the lists follow the same rules as those.
 * Stages are handed out as pointers to table rows, while drops and chosen steps come back as new
 * lists.
 */
#include "game/rules/StageChoice.h"

#include "game/rules/StageDrops.h"
#include "game/rules/StageEnemies.h"
#include "game/rules/StageProgress.h"
#include "game/state/ProgressData.h"

#include <numeric>

using enum eBattleType;

static constexpr int kLastMainDropChapter = 4; // later dungeons are visited for their secondary drops

std::vector<const StageRow*> GetChapterStages(const GameInfo& info, eBattleType type, int chapter)
{
	return info.GameTable->FindAllStage([=](const StageRow& row) { return row.Type == type && row.Chapter == chapter; });
}

std::vector<const StageChapterRow*> GetChapters(const GameInfo& info, eBattleType type)
{
	return info.GameClientTable->FindAllStageChapter([type](const StageChapterRow& row) { return row.Type == type; });
}

int GetStageStars(const GameInfo& info, const StageRow& stage)
{
	const auto clear = info.StageClearList.Look(stage.ID);
	return clear ? clear->StarCnt : 0;
}

const StageRow* FindGate(const GameInfo& info, const StageRow& stage)
{
	return IsCheckStageOpen(info, stage) ? nullptr : info.GameTable->FindStage(stage.LimitStage);
}

const BossRow* GetStageBoss(const GameInfo& info, const StageRow* stage)
{
	if (!stage)
		return nullptr;
	const StageMonsterRow* monster = info.GameTable->FindStageMonster(
		[stage](const StageMonsterRow& row) { return row.StageID == stage->ID && row.IsBoss > 0; });
	return monster ? info.GameTable->FindBoss(monster->MonsterID) : nullptr;
}

// The list has bosses in front, so its first row alone decides which pointer is filled; the other
// stays null.
MainEnemy GetMainEnemy(const GameInfo& info, const StageRow* stage)
{
	const auto enemies = stage ? GetStageTopMonsterList(info, *stage) : std::vector<const StageMonsterRow*>();
	if (enemies.empty())
		return {};
	if (enemies.front()->IsBoss > 0)
		return { .boss = info.GameTable->FindBoss(enemies.front()->MonsterID) };
	return { .monster = info.GameTable->FindUnit(enemies.front()->MonsterID) };
}

bool IsCampaignChapterOpen(const GameInfo& info, int chapter)
{
	const StageRow* gate = info.GameTable->FindStage(QUEST_CAMPAIGN, chapter, 1);
	return gate && IsCheckStageOpen(info, *gate);
}

const StageRow* GetOpeningStage(const GameInfo& info, eBattleType type, int lastPlayedId, int chapter)
{
	// A challenge counts for the mode it belongs to: after a battle in QUEST_CHAL_DUN the dungeon
	// list still accepts that stage as the last one. Other types stand for themselves.
	const eBattleType challenge = type == QUEST_CAMPAIGN ? QUEST_CHAL_CAM : type == QUEST_DUNGEON ? QUEST_CHAL_DUN : type;
	const StageRow* last = info.GameTable->FindStage(lastPlayedId);
	// The null test has to come first, because the comparisons and the gate test below read the
	// row.
	const bool isWanted = last && (last->Type == type || last->Type == challenge) && (chapter < 0 || last->Chapter == chapter);
	if (!isWanted || FindGate(info, *last)) // it may have been another account that played it
		return GetLastClearFocusStageTable(info, type, chapter);
	return last;
}

std::vector<RewardInfoData> GetDungeonDrops(const GameInfo& info, const StageRow& stage)
{
	std::vector<RewardInfoData> drops = GetStageDropList(info, stage);
	const std::vector<const RandomRow*> sub = info.GameTable->FindAllRandom(stage.SubDropID);
	// The partition is stable, so both halves keep their order: with B and C secondary, A, B, C
	// becomes B, C, A. A product that is in both groups counts as secondary.
	if (stage.Chapter > kLastMainDropChapter)
		std::ranges::stable_partition(drops, [&sub](const RewardInfoData& drop) {
			return std::ranges::any_of(sub, [&drop](const RandomRow* row) {
				return static_cast<int>(row->ProductType) == drop.Type && row->ProductIndex == drop.Index;
			});
		});
	return drops;
}

std::vector<const ChallengeMissionRow*> GetChallengeSteps(const GameInfo& info, const StageRow& stage)
{
	return info.GameClientTable->FindAllChallengeMission(
		[&stage](const ChallengeMissionRow& row) { return row.Group == stage.StarGroupID; });
}

// For types other than QUEST_CHAL_CAM, erase reports how many entries it removed. None means that
// the step was not chosen yet, so it is added at the end, and the list is in order of taps, not of
// steps.
std::vector<int> TapChallengeStep(eBattleType type, std::vector<int> chosen, int step)
{
	if (type == QUEST_CHAL_CAM)
	{
		// Without the floor of 0, a negative step would turn into a huge size.
		chosen.resize(static_cast<size_t>(std::max(step, 0)));
		std::iota(chosen.begin(), chosen.end(), 1);
	}
	else if (std::erase(chosen, step) == 0)
		chosen.push_back(step);
	return chosen;
}

int GetSliderStep(float value, int stepCount)
{
	// With 5 steps, 0.5 gives 2 + 1 = 3, and 1.0 gives 6, which is cut to 5. The lower bound is
	// applied last, so that a stage without steps still yields 1.
	return std::max(std::min(static_cast<int>(value * static_cast<float>(stepCount)) + 1, stepCount), 1);
}
