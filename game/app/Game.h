/// The running game: everything that must be there before the first scene opens, in the order in which it is needed.
#pragma once

#include "engine/core/Settings.h"
#include "engine/device/Window.h"
#include "engine/scene/World.h"
#include "game/app/Options.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/localserver/NetLocalSvr.h"
#include "game/requests/GameConnection.h"
#include "game/services/ContentPorts.h"
#include "game/state/GameInfo.h"
#include "game/state/GameSession.h"
#include "game/ui/common/RequestScreens.h"
#include "game/ui/common/ScreenPorts.h"

#include <filesystem>
#include <string>

class Game
{
public:
	/// `content` is what the packer made, `data` is where this player's settings and downloads are kept.
	Game(const std::filesystem::path& content, const std::filesystem::path& data);

	/// Until the player ends it, or as the options say.
	void Run(const Options& options);

private:
	void OpenScene(const std::string& name);
	static bool HasReached(const std::string& moment);

	Window _window;
	Settings _settings;
	FSaveData _saved;
	FLocalizeString _texts;
	ContentTexts _textSource;
	ContentScenes _scenes;
	ScreenPorts _ports; // before the state, whose rules speak through them
	RequestScreens _requestScreens;
	GameConnection _connection;
	GameInfo _info;
	NetLocalSvr _localServer;
	GameSession _session;
	World _world; // last, so first destroyed: its objects use all of the above
};
