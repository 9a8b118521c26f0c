// What the player waits for when a screen opens.
//
//	FirstOpening     a screen of 200 widgets that nobody has opened yet, its template read from the content: below 10 ms
//	NextOpening      the same one again: below 1 ms
//	ChangeOfLanguage three open screens of that size in another language, up to the next picture: below 50 ms

#include "engine/widget/UIEvents.h"
#include "engine/widget/UIKit.h"
#include "engine/widget/UIRoot.h"
#include "game/base/Application.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/services/GameContent.h"
#include "game/ui/framework/CommonUIManager.h"
#include "game/ui/framework/FManager.h"

#include <benchmark/benchmark.h>

namespace
{

/// The showcase has about 200 widgets, 80 of them texts.
constexpr const char* kScreen = "UIShowcasePopup";

struct Game
{
	FSaveData saved;
	FLocalizeString texts;
	Application app;
	World world;
	FManager* manager = nullptr;

	Game()
	{
		world.Put(std::make_unique<Assets>(world, AssetFolders{ .packaged = DRAVIX_BUILD_DIR "/game/packaged" }));
		world.Get<Assets>().Initialize();
		world.Get<GameContent>();
		app.SetSceneType(eSceneType::Lobby);
		manager = &UIRoot::Make(world).Owner().AddChild("Manager").Add<FManager>();
		Run(10);
		manager->ShowUI("UIMessagePopup", false);	// atlas and fonts are there before any screen of a scene
		Run(10);
		manager->HideUI(false);
		Run(10);
	}
	void Run(int frames)
	{
		for (int i = 0; i < frames; i++)
			world.Step(0.016f);
	}
};

} // namespace

static void FirstOpening(benchmark::State& state)
{
	for (auto _ : state)
	{
		state.PauseTiming();
		auto game = std::make_unique<Game>();
		state.ResumeTiming();
		game->manager->ShowUI(kScreen, false);
		state.PauseTiming();
		state.counters["widgets"] = static_cast<double>(game->world.FindFirst<FComponent>()->Owner().FindAllInTree<Widget>().size());
		game.reset();
		state.ResumeTiming();
	}
}
BENCHMARK(FirstOpening)->Unit(benchmark::kMillisecond)->Iterations(10);

static void NextOpening(benchmark::State& state)
{
	Game game;
	game.manager->ShowUI(kScreen, false);
	game.Run(5);
	for (auto _ : state)
	{
		state.PauseTiming();
		game.manager->HideUI(false);
		game.Run(2);
		state.ResumeTiming();
		game.manager->ShowUI(kScreen, false);
	}
}
BENCHMARK(NextOpening)->Unit(benchmark::kMillisecond)->Iterations(100);

static void ChangeOfLanguage(benchmark::State& state)
{
	Game game;
	for (const char* screen : { kScreen, "UIMessagePopup", "UIInputFieldPopup" })
	{
		game.manager->ShowUI(screen, false);
		game.Run(5);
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
BENCHMARK(ChangeOfLanguage)->Unit(benchmark::kMillisecond)->Iterations(50);
