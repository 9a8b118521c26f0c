/// A player whose game differs from the shipped one only in its configuration: it plays against SocketServers.
#pragma once

#include "SocketServers.h"

#include "game/screens/Widgets.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

struct OnlinePlayer : Player
{
	/// Stands at the title, which has not connected yet. A `link` takes the place of the game's own, and outlives the player.
	explicit OnlinePlayer(SocketServers& servers, NetMgrOnline* link = nullptr);
	/// The same, against the server to which `configure` leads the game. No stepped time passes before that has answered.
	explicit OnlinePlayer(std::function<void(Config&)> configure);

	/// Accepts what has to be accepted, until the title has connected or shows a message.
	void PassChecks(Line line = Line::current());
	/// From the title, until the lobby takes input.
	void SignIn(Line line = Line::current());
	void WaitForLobby(Line line = Line::current());
	/// Waits for a system message, and presses its button.
	void Acknowledge(const std::string& text, Line line = Line::current());
	bool SeesMessage() { return Sees("SystemMessageUnit/kTextLabel"); }
	void WaitForTitle(Line line = Line::current());
	void OpenAccountTab();

private:
	TaskSlot _waiting;
};
