/// Modes that share a team go on sharing it: once the player has found a better one in one of them, the others greet him with
/// it, wherever it may fight and is worth more. A team of other pupils was made for its mode, and stays. Only a small one for a
/// star was made for its lesson: after that the full one comes back.
///
/// Nothing is sent for this. A mode saves its team with its next battle, and until then this device keeps a note.
#pragma once

#include "game/rules/BattlePlan.h"

/// The setting that holds the notes.
inline constexpr std::string_view kSharedTeams = "SharedTeams";

/// The saved one, or the better one that has come after it.
DeckData GetNewestTeam(const GameInfo& info, int deckId);
/// Lets the newest team in if it is worth it. A small one stays where a star wants it, unless that can wait.
void TakeSharedTeam(const GameInfo& info, BattlePlan& plan, bool winsStarLater = false);
/// The notes to keep when the player goes into battle with this plan.
std::string ShareTeam(const GameInfo& info, const BattlePlan& plan);
