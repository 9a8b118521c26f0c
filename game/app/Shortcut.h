/// Straight to one thing, for whoever makes it: a story, a lesson, a screen. The account is rich, has cleared what comes
/// before, and is meant for a data folder that is thrown away.
#pragma once

#include "engine/task/Task.h"

#include <string>

class GameInfo;
class UnitData;

struct Shortcut
{
	std::string story;  // its script's name
	int stage = 0;      // the newest pupils fight it
	std::string screen; // as in eScreen; after a colon what it opens with, "PortalPopup:5"

	bool IsSet() const { return stage != 0 || !story.empty() || !screen.empty(); }
};

/// From the first frame on: answers what the title asks, and goes there as soon as everything has been loaded. What does not
/// exist is a logged error.
Task TakeShortcut(Shortcut to);

/// Every pupil, some of every item, and modules. The tables must be loaded, and somebody logged in.
void GiveSomeOfAll(GameInfo& info);

/// Of the player or of a pupil, with the experience that it takes: the next victory would count the level anew without it.
void SetLevel(GameInfo& info, int level);
void SetLevel(const GameInfo& info, UnitData& unit, int level);
