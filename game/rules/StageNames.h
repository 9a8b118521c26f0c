/// What stages are called, in the player's language, and how their pages look.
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
/// Behind the pages of a stage: its own place, or the picture of its mode.
std::string GetStageBGTexture(const StageRow& stage);
/// `challengeStep` is how many challenges were chosen.
std::string GetStageName(const GameInfo& info, const StageInfoData& stage, int challengeStep);

/// What each star asks for, in their order. Empty where stars have no missions.
std::vector<std::string> GetStarGoals(const GameInfo& info, const StageRow& stage);
