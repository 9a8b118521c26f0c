/// What happens each time the main screen comes to the top: the account is brought up to date with the server, and then the
/// popups that are due open one after the other.
///
/// The main screen runs it in one task slot, so a new run ends the last. The input block is a guard of the run.
#pragma once

#include "engine/task/Task.h"

#include <functional>
#include <string>

struct LobbyEntrySteps
{
	/// The checks are done: whether a pass runs, and whether an event does.
	std::function<void(bool isShowPass, bool isEvent)> checked;
	std::function<bool()> isScreenAtRest;
	std::function<void()> greet; // may be empty
	std::string reviewAddress;   // the game's page in the app store
};

Task RunLobbyEntry(LobbyEntrySteps steps);
/// The windows of a new day alone: before the guide of the first day sends him somewhere, not on his way there.
Task GreetNewcomer();
/// For the attendance button: the login bonuses, then all banners.
Task ShowAttendance();
