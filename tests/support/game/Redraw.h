/// A server may change the account at any moment, and every open screen is redrawn then. That must not disturb the player.
#pragma once

#include "tests/support/game/Inspection.h"

#include <map>

class FComponent;
class Player;

/// How everything on a screen looks, by the object's path and place among its like: "MailPopup/kRow#2".
using Sight = std::map<std::string, std::string>;

/// Chooses, types and scrolls on the screen, and looks at it then. Empty if that has closed it.
Sight UseAndLook(Player& player, FComponent& screen);
/// What looks otherwise after a redraw.
Flaws Compare(const Sight& before, const Sight& after);

/// Chooses, types and scrolls on the screen, lets the account change, and names what that has taken from the player.
Flaws LostByRedraw(Player& player, FComponent& screen);
