/// A Player who plays online, against a server in the test's own process such as a ScriptedServer.
#pragma once

#include "game/tables/Config.h"
#include "tests/support/game/Player.h"

/// He stands at the title, and has not signed in. The server outlives him.
inline PlayerSetup OnlineSetup(ServerLink& server, const DateTime& now = PlayerSetup{}.now)
{
	return { .account = Account(),
		.scene = "Title",
		.now = now,
		.servers = { .configure = [](Config& config) { config._network = true; }, .link = &server } };
}

/// From the title, past the day's login bonus.
inline void SignInToLobby(Player& player)
{
	player.Tap("kBtnStart");
	player.WaitFor("MainPopup");
	player.Tap("DailyLoginBonusPopup/CloseBtn");
}
