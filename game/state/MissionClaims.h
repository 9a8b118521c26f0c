/// What taking a reward changes in the mission that it belongs to.
#pragma once

class GameInfo;
struct AchieveRow;

/// Ticks the mission off, or goes on to the next one of a chain. False if the player does not hold it, or has the reward.
bool MarkClaimed(GameInfo& info, const AchieveRow& row);
/// What was done for a guided mission before its turn, most of all in the tutorial. 0 online, where the server keeps that.
int CountEarlierDeeds(const GameInfo& info, const AchieveRow& row);
