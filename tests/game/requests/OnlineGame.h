/// A game without screens or content that plays against the scripted server.
#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/base/Platform.h"
#include "game/localserver/NetLocalSvr.h"
#include "game/requests/GameConnection.h"
#include "game/requests/LoginRequests.h"
#include "game/state/GameInfo.h"
#include "game/tables/StringTable.h"
#include "tests/support/model/NullPorts.h"
#include "tests/support/server/ScriptedServer.h"

#include <gtest/gtest.h>

using Texts = std::vector<std::string>;

/// Every text is its own key, followed by its value where it takes one.
struct KeyTexts : FLocalizeString
{
	StringTable table;

	KeyTexts();

private:
	std::deque<std::string> _keys;
};

/// Tells the kinds of message boxes apart.
struct OnlineScreens : RecordingScreens
{
	void ShowSystemQuit(const std::string& text) override { messages.push_back("quit: " + text); }
};

struct OnlineGame
{
	TaskLoop loop;
	NullPorts ports;
	OnlineScreens screens;
	ManualClock clock{ DateTime(2025, 5, 30, 12) };
	Random random{ 7 };
	FSaveData settings;
	KeyTexts texts;
	GameInfo info{ { clock, random, settings, texts } };
	std::shared_ptr<GameTable> tables = std::make_shared<GameTable>();
	NetLocalSvr local{ info };
	ScriptedServer server;
	GameConnection connection{ &server };

	OnlineGame();

	/// Frames of a tenth of a second.
	void Pass(float seconds = 1);
	/// Runs until it has ended, and the pump with it. A request that never ends fails the test.
	Reply Finish(const Request& request);
	/// Up to the answer of the login server.
	void LogIn();
	/// From the gate to the lobby, where the player then owns units 1 and 2, artifact 11 (worn by unit 1), ten of the items
	/// 5 and 6 (a pity material), 100 gold and mail 21, and is in school 9 with member 78 and applicant 79.
	void SignIn();
	/// The names of the messages that the server got since the last look.
	Texts TakeSent();
};

struct OnlineTest : testing::Test, OnlineGame
{
	OnlineTest() { SignIn(); }
};
