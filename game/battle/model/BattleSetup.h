/// Everything that a battle starts from: mode, stage and both teams. With a seed it decides the whole battle.
#pragma once

#include "game/battle/model/Fighter.h"
#include "schema/StageEnums.h"

#include <memory>
#include <span>
#include <vector>

class GameInfo;
class ReplayData;
struct ArenaPvPRow;
struct StageRow;

struct BattleSetup
{
	/// For tables and settings; it must outlive the battle, which reads nothing of the account.
	const GameInfo* info = nullptr;
	eBattleType battleType = eBattleType::QUEST_CAMPAIGN;
	const StageRow* stage = nullptr;    // null in the arena
	const ArenaPvPRow* arena = nullptr; // only in the arena
	std::vector<Fighter> allies;        // by deck slot
	std::vector<Fighter> enemies;       // of all rounds, in table order
	int challengeCount = 0;             // challenge missions that the player selected
	/// Not null: the battle is watched, not fought.
	std::shared_ptr<const ReplayData> replay;

	/// False without its stage or arena row, or without allies: leave for the lobby.
	bool IsPlayable() const { return (stage || arena) && !allies.empty(); }
};

/// The battle that the player has prepared: GameInfo's BattleType, stage, deck, challenge missions, arena opponent,
/// preview team or replay. A `tutorialTeam` (Unit rows) takes the deck's place, and has no relation skills.
/// A unit without its row is left out with a logged error.
BattleSetup MakeBattleSetup(const GameInfo& info, std::span<const int> tutorialTeam = {});

// The team rules, which MakeBattleSetup applies. For those who put a team together by hand.

/// Gives the relation skill to the members of each released relation that the team holds completely.
void CheckRelationSkill(const GameInfo& info, std::span<Fighter> team);
/// Gives the same-attribute options to a team with `maxCnt` units of one attribute other than Balance.
void CheckAttributeUnit(const GameInfo& info, std::span<Fighter> team, int maxCnt);
