/// The team with which a run of repeated battles began. Waiting units take places in the saved deck, too, so the run's end
/// brings the player's own team back.
#pragma once

#include "game/state/DeckData.h"

void RememberTeam(const DeckData& team);
/// Once for each run.
void BringTeamBack();
