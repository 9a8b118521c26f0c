/// What the account's level-ups bring: energy, and the gifts that the level table names.
#pragma once

#include <cstdint>
#include <vector>

class GameInfo;
struct RandomRow;

struct RankUpGifts
{
	int64_t energy = 0; // on top of what is left
	std::vector<const RandomRow*> rewards;
};

/// From one level to a later one, which the player has reached.
RankUpGifts GetRankUpGifts(const GameInfo& info, int before, int after);
