#include "game/app/Game.h"

#include "engine/audio/Audio.h"
#include "engine/core/Http.h"
#include "engine/core/Log.h"
#include "engine/render/OgreRenderer.h"
#include "engine/widget/UIEvents.h"
#include "game/core/AppMgr.h"
#include "game/core/Host.h"
#include "game/services/GameContent.h"
#include "game/services/SoundManager.h"
#include "game/title/TitleUIManager.h"
#include "game/ui/framework/CommonUIManager.h"

/// Where the processor draws, smooth edges would cost half of all frames. The player may still want them.
static void SpareProcessor(const OgreRenderer& renderer, FSaveData& saved)
{
	const bool isSoftware = renderer.GpuName().find("llvmpipe") != std::string::npos;
	if (isSoftware && !saved.HasKey(eSAVETYPE::GRAPHIC_ANTI_ALIANCING))
		saved.SetValue(eSAVETYPE::GRAPHIC_ANTI_ALIANCING, false);
}

Game::Game(const std::filesystem::path& content, const std::filesystem::path& data)
	: _window({}), _settings(data / "settings.db"), _saved(_settings, data / "settings.key"), _session(_info)
{
	auto renderer = std::make_unique<OgreRenderer>(_world, _window.Width(), _window.Height());
	SpareProcessor(*renderer, _saved);
	_world.Put<Renderer>(std::move(renderer));
	_world.Put<Host>(std::make_unique<WindowHost>(_world, _window, Device::FromHost()));
	_world.Put(std::make_unique<Assets>(_world, AssetFolders{ .packaged = content / "packaged", .cache = data / "content" }));
	_world.Get<Assets>().Initialize();
	_world.Get<GameContent>();
	_world.Get<UIEvents>();
	_world.Get<Audio>().Open();

	Config& config = AppMgr::Instance().ConfigData;
	CommonUIManager::Instance(); // these two are ports, and in place from their first use on
	SoundManager::Instance();
	// Without a patch server of its own, the game patches from what was packed beside it.
	if (config._patchServerAddr.empty())
		config._patchServerAddr = Http::AddressOf(content / "patch") + "/";
}

void Game::OpenScene(const std::string& name)
{
	AppMgr& app = AppMgr::Instance();
	if (name.empty() || name == app.TitleScene)
		app.LoadScene(eSceneType::Title);
	else
		app.LoadScene(eSceneType::Lobby, name);
}

bool Game::HasReached(const std::string& moment)
{
	const TitleUIManager* title = TitleUIManager::Instance();
	if (moment.empty() || title == nullptr || title->TitlePopup() == nullptr)
		return false;
	return moment == "picture" || title->IsWaitingForTouch();
}

void Game::Run(const Options& options)
{
	OpenScene(options.scene);
	int frame = 0;
	_window.Run(_world, [&] {
		frame++;
		if (frame != options.frames && !HasReached(options.until))
			return;
		if (!options.shot.empty() && !_world.Get<Renderer>().SaveScreenshot(options.shot))
			Log::Error("The picture " + options.shot + " could not be written.");
		_world.Quit();
	});
}
