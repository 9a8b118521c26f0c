#include "game/app/program/Desktop.h"

#include "engine/audio/Audio.h"
#include "engine/core/Log.h"
#include "engine/render/OgreRenderer.h"
#include "game/characters/rendering/DynamicResolution.h"
#include "game/core/AppMgr.h"
#include "game/core/Host.h"
#include "game/core/Notifications.h"
#include "game/title/TitleUIManager.h"

#include <iostream>

namespace
{
/// Draws nothing that nobody can see.
class WindowRenderer : public OgreRenderer
{
public:
	/// Draws one of so many frames.
	WindowRenderer(World& world, const Window& window, int drawnOf)
		: OgreRenderer(world, window.Width(), window.Height()), _window(window), _drawnOf(drawnOf)
	{
	}

private:
	void DrawFrame() override
	{
		if (!_window.IsMinimized() && ++_frame % _drawnOf == 0)
			OgreRenderer::DrawFrame();
	}

	const Window& _window;
	int _drawnOf, _frame = 0;
};
} // namespace

Desktop::Desktop(const Device& device, const Options& options) : _options(options), _window({}), _device(device)
{
	if (options.sound.empty())
		return;
	_recorder = std::make_unique<SoundRecorder>(options.sound);
	_window.SetSteady(true);
}

void Desktop::Equip(World& world)
{
	constexpr int kDrawnOfRecording = 10; // enough to play by; the time goes into the sound
	world.Put<Renderer>(std::make_unique<WindowRenderer>(world, _window, _recorder ? kDrawnOfRecording : 1));
	world.Put<Host>(std::make_unique<WindowHost>(world, _window, _device, _clock));
	world.Put<Notifications>(std::make_unique<DesktopNotifications>(world));
	world.Get<Audio>().Open();
}

static bool HasReached(const std::string& moment)
{
	if (moment == "battle")
		return FManager::Find() && FManager::Find()->IsActiveUI(eScreen::DravixPlayPopup) && !AppMgr::Instance().IsLoadingScene();
	const TitleUIManager* title = TitleUIManager::Instance();
	if (moment.empty() || title == nullptr || title->TitlePopup() == nullptr)
		return false;
	// A new player is asked for his language and the terms first.
	return moment == "picture" || title->IsWaitingForTouch() || title->IsActiveUI(eScreen::LanguageSelectPopup) ||
		title->IsActiveUI(eScreen::LawPopup);
}

void Desktop::Run(Game& game)
{
	const Options& options = _options;
	const std::unique_ptr<SoundRecorder> recorder = std::move(_recorder); // ends before the sound card, which waits for it
	World& world = game.GetWorld();
	if (options.shot.empty()) // pictures are taken at full resolution
		world.Get<ResolutionScaler>().Enable();
	game.OpenScene(options.scene);
	if (options.shortcut.IsSet())
		AppMgr::Instance().StartTask(TakeShortcut(options.shortcut));
	int frame = 0;
	// The first scene takes a few frames to open, and nothing moves in them: they need not wait for their beat.
	constexpr int kOpeningFrameRate = 1000;
	_window.SetFrameRate(kOpeningFrameRate);
	bool isOpening = true;
	_window.Run(world, [&] {
		frame++;
		if (recorder)
			recorder->Take(world.RealFrameTime());
		if (isOpening && !AppMgr::Instance().IsLoadingScene())
		{
			isOpening = false;
			_window.SetFrameRate(world.Get<Host>().FrameRate());
		}
		if (frame != options.frames && !HasReached(options.until))
			return;
		if (HasReached(options.until))
			std::cout << "Reached: " << options.until << std::endl; // at once, for whoever times the start
		if (!options.shot.empty() && !world.Get<Renderer>().SaveScreenshot(options.shot))
			Log::Error("The picture " + options.shot + " could not be written.");
		world.Quit();
	});
}
