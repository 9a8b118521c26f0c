/// What the collection book lists and counts, on the pages that are out.
#pragma once

#include "game/state/BookData.h"
#include "game/state/GameInfo.h"

// The rarest first, then the newest page. The disposition NONE lists all.
std::vector<const UnitRow*> GetBookUnits(const GameInfo& info, eUnitDispositionType disposition = eUnitDispositionType::NONE);
/// By the disposition of their owners. Of the filter only the rarity counts.
std::vector<const UnitWeaponRow*> GetBookWeapons(const GameInfo& info, eUnitDispositionType disposition);

using RelationRef = std::shared_ptr<const RelationData>;
/// First those whose reward waits, last those whose reward was taken.
std::vector<RelationRef> GetBookRelations(const GameInfo& info);

/// Null if the unit has no such reward.
const UnitMaxLvData* FindMaxLevelReward(const GameInfo& info, int unitId);
UnitMaxLvData::eState GetMaxLevelState(const GameInfo& info, int unitId);
/// The first owned copy at the highest level of the highest grade; null if there is none.
UnitRef FindMaxLevelUnit(const GameInfo& info, int unitId);

/// What the collection adds to every unit, in tenths of a percent.
struct BookBonus
{
	int hp = 0;
	int atk = 0;
};

BookBonus GetBookBonus(const GameInfo& info);

/// The stat options of two table cells such as "10/11" and "20/30".
std::vector<ArtifactOptData> ReadOptions(std::string_view types, std::string_view values);

/// A scene that plays before or after a stage.
struct StageStory
{
	const StageRow* stage = nullptr;
	bool isAfter = false;

	std::string Id() const { return (isAfter ? stage->StoryEndID : stage->StoryStartID).Str(); }
};

/// In the order in which they play.
std::vector<StageStory> GetStageStories(const StageRow& stage);
/// Whether the player may read it again: one before a stage opens with it, one after it when it has been cleared.
bool IsStoryOpen(const GameInfo& info, const StageStory& story);

/// A chapter of the story with all its scenes, and the first stages that have a prologue and an epilogue. Either may be null.
struct ChapterStories
{
	const StageChapterRow* chapter = nullptr;
	std::vector<StageStory> stories;
	const StageRow* prologue = nullptr;
	const StageRow* epilogue = nullptr;

	bool IsPrologue(const StageStory& story) const { return !story.isAfter && story.stage == prologue; }
	bool IsEpilogue(const StageStory& story) const { return story.isAfter && story.stage == epilogue; }
};

std::vector<ChapterStories> GetChapterStories(const GameInfo& info);
