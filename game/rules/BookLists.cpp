/*
 * Builds the contents of the collection book from the game tables and the account's lists: units,
 * weapons, relations, rewards, the stat bonus and story scenes. Units, weapons and relations must
 * pass IsEnableBookIndex to be listed. Stories are built in two steps: GetStageStories splits a
 * stage into scenes, and GetChapterStories gathers them by chapter. Scenes and chapters point to
 * table rows instead of copying them, so the tables must outlive the results.
 */
#include "game/rules/BookLists.h"

#include "game/rules/ByIndex.h"
#include "game/rules/Filters.h"
#include "game/rules/StageProgress.h"
#include "game/rules/UnitLists.h"
#include "game/state/BookData.h"
#include "game/state/Cells.h"

template <class Row>
static std::vector<const Row*> InBookOrder(std::vector<const Row*> rows)
{
	// The two sides are swapped for rarity and page, which sorts those downwards, while ID runs
	// upwards. On equal rarity and page, ID 5 comes before ID 7.
	std::ranges::sort(rows, [](const Row* a, const Row* b) {
		return std::tie(b->Rarity, b->BookIdx, a->ID) < std::tie(a->Rarity, a->BookIdx, b->ID);
	});
	return rows;
}

static bool IsOf(const UnitRow* unit, eUnitDispositionType disposition)
{
	// NONE lets even a null unit through, so a weapon whose owner isn't found is listed under NONE
	// but under no other disposition.
	return disposition == eUnitDispositionType::NONE || (unit && unit->Disposition == disposition);
}

std::vector<const UnitRow*> GetBookUnits(const GameInfo& info, eUnitDispositionType disposition)
{
	const auto released = info.GameTable->FindAllUnit(
		[&](const UnitRow& row) { return info.IsEnableBookIndex(row.BookIdx) && IsOf(&row, disposition); });
	return InBookOrder(FilterUnitList(released, info.BookUnitFilter));
}

std::vector<const UnitWeaponRow*> GetBookWeapons(const GameInfo& info, eUnitDispositionType disposition)
{
	return InBookOrder(info.GameTable->FindAllUnitWeapon([&](const UnitWeaponRow& row) {
		return info.IsEnableBookIndex(row.BookIdx) && IsOf(info.GameTable->FindUnit(row.UnitID), disposition) &&
			PassesFilter(info.BookWeaponFilter.Rarity(), static_cast<int>(row.Rarity));
	}));
}

std::vector<RelationRef> GetBookRelations(const GameInfo& info)
{
	std::vector<RelationRef> relations;
	for (const RelationRef& relation : info.RelationList)
		if (relation->TableData && info.IsEnableBookIndex(relation->TableData->Order))
			relations.push_back(relation);
	// False sorts before true, hence the negation: the key (false, 0, 9) comes before (true, 0,
	// 2).
	std::ranges::sort(
		relations, {}, [](const RelationRef& each) { return std::tuple(!each->IsCanGetReward(), each->Flag, each->Id); });
	return relations;
}

// The pointer belongs to UnitMaxLvList and is valid only while its entry lives.
const UnitMaxLvData* FindMaxLevelReward(const GameInfo& info, int unitId)
{
	for (const auto& reward : info.UnitMaxLvList)
		if (reward->TableData && reward->TableData->TargetUnitID == unitId)
			return reward.get();
	return nullptr;
}

UnitMaxLvData::eState GetMaxLevelState(const GameInfo& info, int unitId)
{
	const UnitMaxLvData* reward = FindMaxLevelReward(info, unitId);
	return reward ? reward->State(info) : UnitMaxLvData::NotYet;
}

UnitRef FindMaxLevelUnit(const GameInfo& info, int unitId)
{
	// Clamped, because an index past the end would otherwise give 0, and then a copy of any level
	// would count as fully raised.
	const int highest = ClampedValueAt(info.GameConfig.UnitMaxLevelByGrade, info.GameConfig.UnitMaxGrade);
	for (const UnitRef& unit : info.UnitList)
		if (unit->TableID == unitId && unit->Level >= highest)
			return unit;
	return nullptr;
}

BookBonus GetBookBonus(const GameInfo& info)
{
	// Odd levels favour hp: a band value of 2 at level 5 gives hp 20 + 3 and atk 20 + 2.
	const int band = ValueAt(info.GameConfig.BookProgressStat, info.GetBookProgressIndex()) * 10;
	const int level = info.GetBookLevel();
	return { .hp = band + (level + 1) / 2, .atk = band + level / 2 };
}

std::vector<ArtifactOptData> ReadOptions(std::string_view types, std::string_view values)
{
	std::vector<ArtifactOptData> options;
	// The pair arrives type first, but the struct takes the value first: "10/11" with "20/30"
	// gives {20, 10} and {30, 11}.
	ForEachPair(types, values, [&options](int type, int value) {
		options.push_back({ value, static_cast<eArtifactsOptType>(type) });
	});
	return options;
}

std::vector<StageStory> GetStageStories(const StageRow& stage)
{
	std::vector<StageStory> stories;
	if (!stage.StoryStartID.empty())
		stories.push_back({ &stage });
	if (!stage.StoryEndID.empty())
		stories.push_back({ &stage, true });
	return stories;
}

bool IsStoryOpen(const GameInfo& info, const StageStory& story)
{
	return story.isAfter ? IsStageClear(info, story.stage) : IsCheckStageOpen(info, *story.stage);
}

std::vector<ChapterStories> GetChapterStories(const GameInfo& info)
{
	std::vector<ChapterStories> chapters;
	for (const StageChapterRow& chapter : info.GameClientTable->StageChapters)
	{
		if (chapter.Type != eBattleType::QUEST_CAMPAIGN)
			continue;
		const auto firstWith = [&](auto StageRow::*story) {
			return info.GameTable->FindStage([&](const StageRow& stage) {
				return stage.Type == chapter.Type && stage.Chapter == chapter.Chapter && !std::string_view(stage.*story).empty();
			});
		};
		// The arguments follow the order of the struct's fields. A chapter without scenes stays in
		// the list. The reference must not be used past this round, as the next emplace_back may
		// move the elements.
		ChapterStories& stories = chapters.emplace_back(
			&chapter, std::vector<StageStory>(), firstWith(&StageRow::StoryStartID), firstWith(&StageRow::StoryEndID));
		for (const StageRow& stage : info.GameTable->Stages)
			if (stage.Type == chapter.Type && stage.Chapter == chapter.Chapter)
				std::ranges::copy(GetStageStories(stage), std::back_inserter(stories.stories));
	}
	return chapters;
}
