/// The running game: everything that must be there before the first scene opens, in the order in which it is needed. The
/// program and the tests build the same one, and differ only in the GameSetup.
#pragma once

#include "engine/asset/BundleStore.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Settings.h"
#include "engine/scene/World.h"
#include "game/app/ScreenPorts.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/localserver/NetLocalSvr.h"
#include "game/net/NetMgrOnline.h"
#include "game/requests/GameConnection.h"
#include "game/services/ContentPorts.h"
#include "game/state/GameInfo.h"
#include "game/state/GameSession.h"
#include "game/tables/Config.h"

#include <filesystem>
#include <functional>
#include <string>

/// What the game runs on: a Desktop in the program, a stand-in in tests.
class Machine
{
public:
	virtual const std::shared_ptr<const Clock>& GetClock() const = 0;
	/// Puts the Renderer, the Host, the Notifications and the audio output into an empty world.
	virtual void Equip(World& world) = 0;

protected:
	~Machine() = default;
};

/// The way to the servers, where it is not the one that the content's configuration names.
struct ServerRoute
{
	/// Changes the configuration after it has been read: addresses, and whether to play online.
	std::function<void(Config&)> configure;
	DownloadPatience patience;
	/// In place of the game's own sockets. Outlives the game.
	ServerLink* link = nullptr;
};

struct GameSetup
{
	Machine& machine;              // outlives the game
	std::filesystem::path content; // what the packer made
	std::filesystem::path data;    // this player's settings and downloads
	Random random;
	ServerRoute servers;
};

class Game
{
public:
	explicit Game(GameSetup setup);
	~Game();

	/// The title, or by its name a scene for developers.
	void OpenScene(const std::string& name = {});
	World& GetWorld() { return _world; }

private:
	std::shared_ptr<const Clock> _clock;
	Random _random;
	Settings _settings;
	FSaveData _saved;
	FLocalizeString _texts;
	ContentTexts _textSource;
	ContentScenes _scenes;
	ScreenPorts _ports; // before the state, whose rules speak through them
	NetMgrOnline _sockets;
	GameConnection _connection;
	GameInfo _info;
	NetLocalSvr _localServer;
	GameSession _session;
	World _world; // last, so first destroyed: its objects use all of the above
};
