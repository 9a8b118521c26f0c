/*
 * Builds the running game from a GameSetup and opens its scenes. After the members are made, the
 * constructor equips the world and puts the assets and the content into it, then settles the
 * configuration, and last sets up sign-in, the store, the screens' ports and the tutorial.
 * OpenScene leads to the title or, for any other name, to the lobby with that name.
 */
#include "game/app/Game.h"

#include "engine/asset/Assets.h"
#include "engine/core/Http.h"
#include "engine/widget/UIEvents.h"
#include "game/base/Platform.h"
#include "game/core/AppMgr.h"
#include "game/core/AuthManager.h"
#include "game/core/DeepLinks.h"
#include "game/core/apple/AppleAuth.h"
#include "game/screens/CommonUIManager.h"
#include "game/services/AnalyticsService.h"
#include "game/services/AppStore.h"
#include "game/services/GameContent.h"
#include "game/services/SoundManager.h"
#include "game/ui/shop/IAPManager.h"
#include "game/ui/tutorial/Tutorial.h"

// The world is the last member to be built, so the sockets' function, which asks it for the Host,
// must not be called before the world has been equipped in the body.
Game::Game(GameSetup setup)
	: _clock(setup.machine.GetClock()), _random(setup.random), _settings(setup.data / "settings.db"),
	  _saved(_settings, setup.data / "settings.key"),
	  _sockets([this] { return _world.Get<Host>().Reachability() != eReachability::None; }),
	  _connection(setup.servers.link ? setup.servers.link : &_sockets), _info({ *_clock, _random, _saved, _texts }),
	  _localServer(_info), _session(_info)
{
	setup.machine.Equip(_world);
	_world.Put(std::make_unique<Assets>(
		_world, AssetFolders{ setup.content / "packaged", setup.data / "content", setup.servers.patience }));
	_world.Get<Assets>().Initialize();
	_world.Get<GameContent>();
	_world.Get<UIEvents>();

	Config& config = AppMgr::Instance().ConfigData;
	// Without a patch server of its own, the game patches from what was packed beside it.
	if (config._patchServerAddr.empty())
		config._patchServerAddr = Http::AddressOf(setup.content / "patch") + "/";
	// Comes after the default patch address, so that it has the last word on it.
	if (setup.servers.configure)
		setup.servers.configure(config);

	if (std::optional<AppleAuthSettings> apple = AppleAuthSettings::Load(setup.data / "AppleAuthSettings.json"))
	{
		_world.Get<DeepLinks>().Watch(setup.data);
		AuthManager::Instance().SetProvider(
			eAccountType::APPLE, std::make_unique<AppleAuth>(_world, _settings, std::move(*apple)));
		AuthManager::Instance().Init();
	}

	IAPManager::Instance().SetStore(std::make_unique<LocalAppStore>(setup.data));

	// These two implement ports, which are in place from their first use on.
	CommonUIManager::Instance();
	SoundManager::Instance();
	InstallTutorial();
}

// Runs while the members, the world among them, still stand.
Game::~Game() { Platform::Release(); }

void Game::OpenScene(const std::string& name)
{
	AppMgr& app = AppMgr::Instance();
	if (name.empty() || name == app.TitleScene)
		app.LoadScene(eSceneType::Title);
	else
		app.LoadScene(eSceneType::Lobby, name);
}
