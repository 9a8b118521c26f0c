// The lobby in 1280 x 720. Needs a display: tools/draw build/release/bench/lobby/bench_lobby
//
// From the touch to a lobby that takes input may take 1 s, from a tap to its screen 100 ms, and a frame with four figures 1.5
// times as long as one of the bare scene.
#include "../engine/render/Scenes.h"
#include "engine/device/Window.h"
#include "engine/widget/UIEvents.h"
#include "game/ui/framework/CommonUIManager.h"
#include "tests/support/game/Player.h"

#include <benchmark/benchmark.h>

#include <chrono>

static void BareFrame(benchmark::State& state)
{
	Window window({ .waitsForScreen = false });
	const std::unique_ptr<BenchScene> scene = MakeBareScene(window.Width(), window.Height());
	float time = 0;
	scene->Frame(time);
	for (auto _ : state)
	{
		scene->Frame(time += 1 / 60.0f);
		window.Show();
	}
}

static void Frames(benchmark::State& state, bool isCovered)
{
	Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
	if (isCovered)
		FManager::Instance().DeactiveAll();
	player.DrawEveryFrame();
	player.Wait(0.2f);
	for (auto _ : state)
		player.Step();
}

/// A frame lasts its stepped time, or as long as its work takes. Loads that run inline here have threads in the game.
static double SecondsUntil(Player& player, const std::function<bool()>& happened)
{
	double seconds = 0;
	while (!happened())
	{
		const auto start = std::chrono::steady_clock::now();
		player.Step();
		seconds +=
			std::max<double>(Player::kFrame, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
	}
	return seconds;
}

static void Waits(benchmark::State& state, const std::string& scene, const char* button, bool (*isThere)(Player&))
{
	for (auto _ : state)
	{
		Player player({ .account = Account::Seasoned(), .scene = scene });
		player.DrawEveryFrame();
		player.Wait(1);
		const auto start = std::chrono::steady_clock::now();
		player.GetWorld().Get<UIEvents>().Press(button);
		const std::chrono::duration<double> click = std::chrono::steady_clock::now() - start;
		state.SetIterationTime(click.count() + SecondsUntil(player, [&] { return isThere(player); }));
	}
}

static void TouchToLobby(benchmark::State& state)
{
	Waits(state, "Title", "kBtnStart", [](Player& player) {
		return player.Sees("MainPopup") && !player.Sees("SceneChangeUnit") && !CommonUIManager::Instance().IsBlocked();
	});
}

static void TapToScreen(benchmark::State& state)
{
	Waits(state, "Lobby", "BGChangeBtn", [](Player& player) { return player.Sees("LobbyEditPopup"); });
}

BENCHMARK(BareFrame)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK_CAPTURE(Frames, FourFigures, false)
	->Unit(benchmark::kMillisecond)
	->MeasureProcessCPUTime()
	->UseRealTime()
	->Iterations(30);
BENCHMARK_CAPTURE(Frames, Covered, true)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime()->Iterations(30);
BENCHMARK(TouchToLobby)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);
BENCHMARK(TapToScreen)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);
BENCHMARK_MAIN();
