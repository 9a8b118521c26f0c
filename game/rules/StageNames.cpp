/*
 * Builds the names of stages and their goals from text keys, many of which are put together from a
 * chapter, section or ID. GetStageName chooses the pattern by battle type and leaves dungeons to
 * GetDungeonName, which the dungeon challenges share. Changing how a key is put together here
 * means changing the text table with it.
 */
#include "game/rules/StageNames.h"

#include "game/base/FLocalizeString.h"
#include "game/state/GameInfo.h"
#include "game/state/ProgressData.h"

std::string GetDungeonName(const GameInfo& info, int chapter, int section)
{
	const auto* dungeon = info.GameClientTable->FindStageChapter(eBattleType::QUEST_DUNGEON, chapter);
	if (!dungeon)
		return {};
	return info.Texts.GetText(dungeon->Name) + " " + info.Texts.GetText("DungeonChall_Diff_" + std::to_string(section));
}

std::string GetDungeonName(const GameInfo& info, const StageRow& stage)
{
	return GetDungeonName(info, stage.Chapter, stage.Section);
}

std::string GetDungeonDifficultyString(const GameInfo& info, int section)
{
	// There are texts for 1 to 3 only; other sections give an empty string without a lookup.
	return 1 <= section && section <= 3 ? info.Texts.GetText("DungeonDifficulty" + std::to_string(section)) : std::string();
}

// The zero is part of the fixed name, so only places of one digit keep the two-digit form: 3 gives
// ico_BattleChallenge_03.
std::string GetChallengeIcon(int slot) { return "ico_BattleChallenge_0" + std::to_string(slot); }

std::string GetLessonName(const GameInfo& info, const StageRow& lesson)
{
	return info.Texts.GetText("CTbl_Stage_Name_" + std::to_string(lesson.ID));
}

std::string GetStageName(const GameInfo& info, const StageInfoData& data, int challengeStep)
{
	if (!data.stageTable)
		return {};
	const StageRow& stage = *data.stageTable;
	const FLocalizeString& texts = info.Texts;
	switch (stage.Type)
	{
	case eBattleType::QUEST_CAMPAIGN:
		return texts.GetText("CampaignStageName_Tag", stage.Chapter, stage.Section);
	case eBattleType::QUEST_DUNGEON:
		return GetDungeonName(info, stage);
	case eBattleType::QUEST_DISPOSITION:
		// The chapter is appended to the 30 as text, not added: chapter 2 reads
		// CTbl_StageChapter_Name_302.
		return texts.GetText("CTbl_StageChapter_Name_30" + std::to_string(stage.Chapter)) + " " + std::to_string(stage.Section);
	case eBattleType::QUEST_ARENA_TOWER:
		return texts.GetText("TowerName_Tag", stage.Section);
	case eBattleType::QUEST_CHAL_CAM:
	{
		const std::string chapter = texts.GetText("ChapterName_Tag", stage.Chapter);
		// Before a step is chosen, the title for the selection stands in for the step.
		return challengeStep > 0 ? chapter + " · " + texts.GetText("Challenge_Step", challengeStep)
								 : texts.GetText("Challenge_Select_Title", chapter);
	}
	case eBattleType::QUEST_CHAL_DUN:
		return texts.GetText("Challenge_Select_Title", GetDungeonName(info, stage));
	default:
		return {};
	}
}

std::vector<std::string> GetStarGoals(const GameInfo& info, const StageRow& stage)
{
	std::vector<std::string> goals;
	if (stage.StarType != eStarType::YELLOW_STAR)
		return goals;
	// The lambda sees the growing list, so each goal added moves the search on to the next
	// SlotIdx. This gives the order of the stars whatever the order of the table.
	const auto isNext = [&](const StageMissionRow& row) {
		return row.Group == stage.StarGroupID && row.SlotIdx == std::ssize(goals) + 1;
	};
	// The search ends at the first gap: of the places 1, 2 and 4, only the first two are returned.
	while (const StageMissionRow* goal = info.GameClientTable->FindStageMission(isNext))
		goals.push_back(info.Texts.GetText(goal->Desc, goal->CondiValue));
	return goals;
}
