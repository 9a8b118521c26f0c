/*
 * Derives the player's progress from the stage table and the list of cleared stages, without
 * storing anything. IsOf and IsCleared are the shared tests: the first matches a stage to a mode
 * and chapter, the second looks for a clear. Stage order is read from the rows' LimitStage,
 * NextStage and IDs, not from the time of a clear.
 */
#include "game/rules/StageProgress.h"

#include "game/state/GameInfo.h"
#include "game/state/ProgressData.h"

static constexpr int kAllChapters = -1;

static bool IsOf(const StageRow* stage, eBattleType type, int chapter)
{
	// The null test lets callers pass a lookup's result or a record's TableData unchecked.
	return stage && stage->Type == type && (chapter == kAllChapters || stage->Chapter == chapter);
}

static bool IsCleared(const GameInfo& info, int stageId) { return info.StageClearList.Look(stageId) != nullptr; }

const StageRow* GetFirstStageData(const GameInfo& info, int episode)
{
	// The first row of the episode in table order stands for its beginning, so the chapter table
	// has to list its chapters in order.
	const auto* first =
		info.GameClientTable->FindStageChapter([episode](const StageChapterRow& chapter) { return chapter.Episode == episode; });
	return !first ? nullptr : info.GameTable->FindStage([first](const StageRow& stage) {
		return stage.Section == 1 && IsOf(&stage, eBattleType::QUEST_CAMPAIGN, first->Chapter);
	});
}

bool IsCheckStageOpen(const GameInfo& info, const StageRow& stage)
{
	// A LimitStage below 1 means that nothing has to be cleared first.
	return stage.LimitStage < 1 || IsCleared(info, stage.LimitStage);
}

bool IsStageClear(const GameInfo& info, const StageRow* stage) { return stage && IsCleared(info, stage->ID); }

// Stars ---------------------------------------------------------------------------------------------------------------

int GetStageStarCount(const GameInfo& info, eBattleType type, int chapter)
{
	int stars = 0;
	for (const auto& cleared : info.StageClearList)
		if (IsOf(cleared->TableData, type, chapter))
			stars += cleared->StarCnt;
	return stars;
}

int GetMaxStageStarCount(const GameInfo& info, eBattleType type, int chapter)
{
	const auto stages = info.GameTable->FindAllStage([=](const StageRow& stage) { return IsOf(&stage, type, chapter); });
	// The -1 tells a chapter without stages apart from a real maximum.
	if (stages.empty())
		return -1;
	// The first stage speaks for all of them, so stages that are counted together must share a
	// star type. Ten with yellow stars make 30.
	const int each = stages.front()->StarType == eStarType::PURPLE_STAR ? 9 : 3;
	return static_cast<int>(stages.size()) * each;
}

// Where to go on ------------------------------------------------------------------------------------------------------

const StageRow* GetFocusStageTable(const GameInfo& info, eBattleType type, int stageId, int chapter)
{
	const StageRow* stage = info.GameTable->FindStage(stageId);
	return IsOf(stage, type, chapter) ? stage : nullptr;
}

const StageRow* GetLastClearStageTable(const GameInfo& info, eBattleType type, int chapter)
{
	const StageRow* last = nullptr;
	// The last one is that with the highest ID, not the most recent clear, so replaying an early
	// stage does not move it.
	for (const auto& cleared : info.StageClearList)
		if (IsOf(cleared->TableData, type, chapter) && (!last || cleared->TableID > last->ID))
			last = cleared->TableData;
	return last;
}

const StageRow* GetLastClearFocusStageTable(const GameInfo& info, eBattleType type, int chapter)
{
	const StageRow* last = GetLastClearStageTable(info, type, chapter);
	// The next stage is offered only if it exists and is not cleared yet. Otherwise the last
	// cleared one stays in focus, and without any clear the result is null.
	const StageRow* next =
		last && last->NextStage > 0 && !IsCleared(info, last->NextStage) ? info.GameTable->FindStage(last->NextStage) : nullptr;
	return next ? next : last;
}

int GetLastClearChapter(const GameInfo& info)
{
	int reached = 0;
	// This finds the highest chapter that can be entered, even if nothing in it is cleared. If
	// chapter 3 begins behind the last stage of chapter 2, clearing that stage already gives 3.
	for (const StageRow& stage : info.GameTable->Stages)
		if (stage.Section == 1 && IsOf(&stage, eBattleType::QUEST_CAMPAIGN, kAllChapters) &&
			(stage.LimitStage == 0 || IsCleared(info, stage.LimitStage)))
			reached = std::max(reached, stage.Chapter);
	return reached;
}
