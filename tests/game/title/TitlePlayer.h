/// The start of the game as a player goes through it, against a patch server that may behave badly.
#pragma once

#include "SampleContent.h"
#include "WebServer.h"

#include "tests/support/game/Player.h"
#include "tests/support/server/ScriptedServer.h"

#include <functional>
#include <string>

/// A file of the patch tree that the build has made.
std::string ReadMade(const std::string& path);

/// What stays when the game ends: the server, the player's settings, and what has been downloaded.
struct Surroundings
{
	Surroundings();
	void PutServer(const std::string& json) { server.Put(kServerFile, json); }
	/// With all labels that the patch asks for.
	void PutCatalog(CatalogWriter catalog);
	/// Language and terms are settled.
	void HasPlayedBefore();
	static constexpr const char* kServerFile = "/live/server.json"; // the game joins it with a second "/"

	WebServer server;
	mutable std::optional<ScriptedServer> gameServers; // made anew for each start: a link serves one game
	TempFolder folder;
	double silence = 60; // real seconds after which a quiet server counts as gone
	Device device;
	std::map<std::string, std::string> bundles; // path on the server by label
	int64_t bytes = 0;                          // of all bundles
};

/// A new player of a game that patches from the server of his surroundings.
struct TitlePlayer : Player
{
	explicit TitlePlayer(const Surroundings& around, const std::function<void(Config&)>& configure = {});

	/// Until the message on top begins so. A copy, for the texts may be loaded anew meanwhile.
	void WaitForMessage(std::string text, Line line = Line::current());
	/// As one does who wants to play: says yes, and touches the screen, until nothing is left to do.
	void Continue(Line line = Line::current());
	static bool IsReady();
	void Restart();

private:
	const Surroundings& _around;
};
