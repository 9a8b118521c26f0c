/// The people in the rankings of a game without a server: made-up coaches, and the player himself.
#pragma once

#include "game/state/TowerData.h"

class Random;
struct UnitRow;

/// A name by its number among the made-up ones, and pupils of all kinds.
struct MadeUpCoach
{
	/// His team is drawn from `allowed`.
	MadeUpCoach(Random& random, int person, int level, std::vector<const UnitRow*> allowed);

	UserInfoData GetUser(const GameInfo& info) const;
	/// As strong as it has to be on that floor of the tower.
	std::vector<ArenaUnitInfoData> GetTeamFor(const GameInfo& info, int floor) const;

	int person, level;
	std::vector<const UnitRow*> pupils;
};

/// Everybody but monsters.
std::vector<const UnitRow*> ListAllPupils(const GameInfo& info);
UserInfoData GetOwnUser(const GameInfo& info);
std::vector<ArenaUnitInfoData> GetOwnTeam(const GameInfo& info, int64_t deckId);
