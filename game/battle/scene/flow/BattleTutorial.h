/// The port through which the tutorial takes part in a battle. Making one installs it for as long as it lives; without
/// one a battle runs by itself.
#pragma once

#include "game/base/Port.h"

#include <vector>

/// Where one of these answers true, the battle waits until the tutorial calls SetQuestState or EVENT_QuestAction.
class BattleTutorial : public Port<BattleTutorial>
{
public:
	/// Unit rows that take the deck's place; empty for the deck.
	virtual std::vector<int> Team() const = 0;
	/// After the auras, in place of the first round's start.
	virtual bool TakesBattleStart() = 0;
	/// Before the next unit is chosen.
	virtual bool TakesTurnStart() = 0;
	/// In place of the player's, the automatic or the enemy's choice.
	virtual bool TakesChoice() = 0;

protected:
	BattleTutorial() { Install(); }
	~BattleTutorial() = default;
};
