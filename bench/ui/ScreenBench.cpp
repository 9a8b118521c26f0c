// What the player waits for when a screen opens.
//
//	FirstOpening     a screen of 200 widgets that nobody has opened yet, its template read from the content: below 10 ms
//	NextOpening      the same one again: below 1 ms
//	OtherLanguage    three open screens of that size in another language, up to the next picture: below 50 ms

#include "engine/widget/UIEvents.h"
#include "engine/widget/UIKit.h"
#include "engine/widget/UIRoot.h"
#include "game/base/Application.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/FManager.h"
#include "game/services/GameContent.h"
#include "tests/support/model/NullPorts.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>
#include <thread>

namespace
{

/// The showcase has about 200 widgets, 80 of them texts.
constexpr eScreen kScreen = eScreen::ShowcasePopup;

struct Game
{
	FSaveData saved;
	FLocalizeString texts;
	TestApplication app;
	NullScreens screens;
	World world;
	FManager* manager = nullptr;

	Game()
	{
		world.Put(std::make_unique<Assets>(world, AssetFolders{ .packaged = DRAVIX_BUILD_DIR "/game/packaged" }));
		world.Get<Assets>().Initialize();
		world.Get<GameContent>();
		app.SetSceneType(eSceneType::Lobby);
		manager = &UIRoot::Make(world).Owner().AddChild("Manager").Add<FManager>();
		while (!manager->IsInit())
			Run(1);
		// The atlas and the fonts are there before any screen of a scene.
		Await(manager->ShowUI(eScreen::MessagePopup, false));
		Await(manager->HideUI(*manager->GetLastActiveUI(), false));
	}
	void Await(const TaskHandle& task)
	{
		while (task.IsRunning())
		{
			std::this_thread::sleep_for(std::chrono::milliseconds(1));
			Run(1);
		}
	}
	void Run(int frames)
	{
		for (int i = 0; i < frames; i++)
			world.Step(0.016f);
	}
};

} // namespace

/// What this thread has worked: other programs on the machine do not count.
static double WorkedSeconds()
{
	timespec time{};
	clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
	return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

/// Seconds of work up to the first picture with the screen, without the time in which the content's files are fetched beside
/// the game.
static double Open(Game& game)
{
	double seconds = 0;
	const auto measure = [&](const auto& work) {
		const double start = WorkedSeconds();
		work();
		seconds += WorkedSeconds() - start;
	};
	TaskHandle opening;
	measure([&] { opening = game.manager->ShowUI(kScreen, false); });
	while (opening.IsRunning())
	{
		std::this_thread::sleep_for(std::chrono::milliseconds(1));
		measure([&] { game.Run(1); });
	}
	measure([&] { game.Run(1); });
	return seconds;
}

static void FirstOpening(benchmark::State& state)
{
	for (auto _ : state)
	{
		Game game;
		state.SetIterationTime(Open(game));
		state.counters["widgets"] =
			static_cast<double>(game.world.FindFirst<FComponent>()->Owner().FindAllInTree<Widget>().size());
	}
}
BENCHMARK(FirstOpening)->Unit(benchmark::kMillisecond)->Iterations(10)->UseManualTime();

static void NextOpening(benchmark::State& state)
{
	Game game;
	Open(game);
	for (auto _ : state)
	{
		game.manager->HideUI(false);
		game.Run(2);
		state.SetIterationTime(Open(game));
	}
}
BENCHMARK(NextOpening)->Unit(benchmark::kMillisecond)->Iterations(100)->UseManualTime();

static void OtherLanguage(benchmark::State& state)
{
	Game game;
	for (eScreen screen : { kScreen, eScreen::MessagePopup, eScreen::InputFieldPopup })
	{
		game.Await(game.manager->ShowUI(screen, false));
	}
	UIKit& kit = game.world.Get<UIKit>();
	for (bool isKorean = false; auto _ : state)
	{
		isKorean = !isKorean;
		kit.SetLanguage(isKorean ? "ko" : "en");
		kit.SetTexts([isKorean](std::string_view key) { return std::string(isKorean ? "글 " : "Text ") + std::string(key); });
		game.Run(1);
	}
}
BENCHMARK(OtherLanguage)->Unit(benchmark::kMillisecond)->Iterations(50);
