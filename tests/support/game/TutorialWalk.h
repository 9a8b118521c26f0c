/// Plays the tutorial as a newcomer does who taps only where the game points.
///
///     Player player;
///     PlayFirstTutorial(player); // from the language question to the free lobby
#pragma once

#include "schema/ProgressEnums.h"
#include "tests/support/game/Player.h"

/// The step whose guide is waiting for a tap.
std::optional<eTutorialStep> ShownTutorialStep(Player& player);

/// Taps the hole, or anywhere if the guide has none. Where no guide shows he does the one thing that the screen offers: answers
/// the title's questions, skips a story, attacks, closes a celebration, keeps the summon. `onGuide` sees each guide before its
/// tap; `isDone` is asked before every move.
void FollowTutorial(Player& player, const std::function<bool()>& isDone, const std::function<void(eTutorialStep)>& onGuide = {},
	Player::Line line = Player::Line::current());
/// Stops in front of that step's guide.
void FollowTutorialTo(Player& player, eTutorialStep step, Player::Line line = Player::Line::current());
/// Until the last guide is gone, and with it the popups of the first day.
void PlayFirstTutorial(
	Player& player, const std::function<void(eTutorialStep)>& onGuide = {}, Player::Line line = Player::Line::current());
