/// A server may change the account at any moment, and every open screen is redrawn then. That must not disturb the player.
#pragma once

#include "tests/support/game/Inspection.h"

class FComponent;
class Player;

/// Chooses, types and scrolls on the screen, lets the account change, and names what that has taken from the player.
Flaws LostByRedraw(Player& player, FComponent& screen);
