/// The team with which a run of repeated battles began. Waiting units take places in the saved deck, too, so the run's end
/// brings the player's own team back. So does the lobby, after a run that ended with the game or by an error.
#pragma once

#include "game/state/DeckData.h"

void RememberTeam(const DeckData& team);
/// Once for each run.
void BringTeamBack();
