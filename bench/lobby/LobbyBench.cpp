// The lobby in 1280 x 720. Needs a display: tools/draw build/release/bench/lobby/bench_lobby
//
// From the touch to a lobby that takes input may take 1 s, from a tap to its screen 100 ms, and a frame with four figures 1.5
// times as long as one of the bare scene. The way from the touch is timed twice: in stepped frames without threads, which errs on
// the slow side, and live. Both include the opening of the day's login bonus.
#include "../engine/render/Scenes.h"
#include "engine/device/Window.h"
#include "engine/widget/UIEvents.h"
#include "game/core/AppMgr.h"
#include "game/screens/CommonUIManager.h"
#include "game/title/TitleUIManager.h"
#include "tests/support/game/Player.h"
#include "tests/support/game/Sight.h"
#include "tests/support/game/TestMachine.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

using Timer = std::chrono::steady_clock;

static double SecondsSince(Timer::time_point start) { return std::chrono::duration<double>(Timer::now() - start).count(); }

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

/// The game without a Player: real time, worker threads, and at most 60 frames a second, as in the program.
class LiveGame
{
public:
	explicit LiveGame(const std::filesystem::path& data)
		: _machine(Device(), PlayerSetup().now, true), _game({ _machine, DRAVIX_BUILD_DIR "/game", data, Random(1), {} })
	{
		_machine.isFrameWanted = true;
		AppMgr::Instance().ConfigData.TutorialFlag = false;
		_game.OpenScene();
	}
	~LiveGame() { _game.GetWorld().Quit(); }

	/// Gives the seconds until the frame in which it happened has been shown.
	double RunUntil(const std::function<bool()>& happened)
	{
		const Timer::time_point start = Timer::now();
		while (!happened())
		{
			std::this_thread::sleep_until(_frameStart + std::chrono::microseconds(1'000'000 / 60));
			const auto seconds = static_cast<float>(SecondsSince(std::exchange(_frameStart, Timer::now())));
			_machine.clock->Advance(seconds);
			_game.GetWorld().Step(seconds);
			_machine.Show();
		}
		return SecondsSince(start);
	}

private:
	TestMachine _machine;
	Game _game;
	Timer::time_point _frameStart = Timer::now();
};

static bool TakesInput()
{
	World& world = World::Current();
	return !FindObjects(world, "MainPopup").empty() && FindObjects(world, "SceneChangeUnit").empty() &&
		!CommonUIManager::Instance().IsBlocked();
}

/// By the wall clock, for a player who touches the title as soon as it lets him.
static void LiveTouchToLobby(benchmark::State& state)
{
	for (auto _ : state)
	{
		const TempFolder data;
		Player({ .account = Account::Seasoned(), .scene = "Title", .data = data.Path() }); // has played before
		LiveGame game(data.Path());
		game.RunUntil([] { return TitleUIManager::Instance() && TitleUIManager::Instance()->IsWaitingForTouch(); });
		World::Current().Tasks().Post([] { World::Current().Get<UIEvents>().Press("kBtnStart"); }); // within a frame
		state.SetIterationTime(game.RunUntil(TakesInput));
	}
}

/// A frame lasts its stepped time, or as long as its work takes. Loads that run inline here have threads in the game.
static double SecondsUntil(Player& player, const std::function<bool()>& happened)
{
	double seconds = 0;
	while (!happened())
	{
		const Timer::time_point start = Timer::now();
		player.Step();
		seconds += std::max<double>(Player::kFrame, SecondsSince(start));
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
		const Timer::time_point start = Timer::now();
		player.GetWorld().Get<UIEvents>().Press(button);
		const double click = SecondsSince(start);
		state.SetIterationTime(click + SecondsUntil(player, [&] { return isThere(player); }));
	}
}

static void TouchToLobby(benchmark::State& state)
{
	Waits(state, "Title", "kBtnStart", [](Player&) { return TakesInput(); });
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
BENCHMARK(LiveTouchToLobby)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);
BENCHMARK(TapToScreen)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);
BENCHMARK_MAIN();
