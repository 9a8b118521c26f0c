/// The start of the game as a player goes through it, without a window, against a patch server that may behave badly.
#pragma once

#include "SampleContent.h"
#include "WebServer.h"

#include "engine/widget/UIEvents.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/core/AppMgr.h"
#include "game/services/ContentPorts.h"
#include "game/services/GameContent.h"
#include "game/state/GameSession.h"
#include "game/title/TitleUIManager.h"
#include "tests/support/model/NullPorts.h"

#include <functional>
#include <string>

/// What stays when the game ends: the server, the player's settings, and what has been downloaded.
struct Surroundings
{
	Surroundings();
	void PutServer(const std::string& json) { server.Put(kServerFile, json); }
	/// With all labels that the patch asks for.
	void PutCatalog(CatalogWriter catalog);
	static constexpr const char* kServerFile = "/live/server.json"; // the game joins it with a second "/"

	WebServer server;
	TestFolder folder;
	FSaveData saved;
	Device device;
	std::map<std::string, std::string> bundles; // path on the server by label
	int64_t bytes = 0;                          // of all bundles
};

struct TitleGame
{
	explicit TitleGame(Surroundings& around, const std::function<void(Config&)>& configure = {});

	/// False when it has not happened within half a minute.
	bool RunUntil(const std::function<bool()>& happened);
	/// As soon as nothing covers it.
	bool Press(const std::string& path);
	/// What the message on top says; empty without one.
	std::string Message();
	/// As a player does who wants to play: says yes, and touches the screen, until nothing is left to do.
	bool Continue();
	bool IsReady() { return Title().TitleStateType() == eTitleStateType::DravixReady && Title().IsWaitingForTouch(); }
	TitleUIManager& Title() { return *TitleUIManager::Instance(); }

	FLocalizeString texts;
	ContentTexts textSource;
	ContentScenes scenes;
	NullRulePorts ports;
	NullConnection connection;
	GameInfo info;
	GameSession session{ info };
	World world;
};
