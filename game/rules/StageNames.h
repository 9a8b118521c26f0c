/// What stages are called, in the player's language.
#pragma once

#include <string>
#include <vector>

class GameInfo;
struct StageInfoData;
struct StageRow;

/// The name with its difficulty. Empty for a dungeon that does not exist.
std::string GetDungeonName(const GameInfo& info, int chapter, int section);
std::string GetDungeonName(const GameInfo& info, const StageRow& stage);
std::string GetDungeonDifficultyString(const GameInfo& info, int section);
/// The sprite of a challenge, by its place.
std::string GetChallengeIcon(int slot);
/// What a lesson of the story is about. Its number is its GetStageName.
std::string GetLessonName(const GameInfo& info, const StageRow& lesson);
/// `challengeStep` is how many challenges were chosen.
std::string GetStageName(const GameInfo& info, const StageInfoData& stage, int challengeStep);

/// What each star asks for, in their order. Empty where stars have no missions.
std::vector<std::string> GetStarGoals(const GameInfo& info, const StageRow& stage);
