// A real boss battle at 1280 x 720, against the bare reference scene. Needs a display: tools/draw
// build/release/bench/battle/scene/bench_battle_scene
#include "../../engine/render/Scenes.h"

#include "engine/device/Window.h"
#include "tests/support/game/BattlePlayer.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <chrono>
#include <fstream>

static constexpr int kBossStage = 101006;

// Wall-clock time, not the CPU time of one thread, so waiting for the driver or the GPU counts as
// well.
template <class Work>
static double Milliseconds(const Work& work)
{
	const auto start = std::chrono::steady_clock::now();
	work();
	return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// Takes its own copy, because sorting would lose the caller's order. The index rounds down: of 500
// times, 50 gives index 249, 99 gives 494 and 100 the longest. An empty list makes at() throw.
static double Percentile(std::vector<double> times, size_t percent)
{
	std::ranges::sort(times);
	return times.at((times.size() - 1) * percent / 100);
}

// The second number in statm is the resident size in pages, hence the factor of the page size. A
// megabyte is 1e6 bytes here.
static double ResidentMegabytes()
{
	double size = 0, resident = 0;
	std::ifstream("/proc/self/statm") >> size >> resident;
	return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

static std::vector<double> BareFrames()
{
	// Declared before the scene, so it is destroyed after it, and both are gone before BossBattle
	// makes its player.
	Window window({ .waitsForScreen = false });
	const std::unique_ptr<BenchScene> scene = MakeBareScene(window.Width(), window.Height());
	std::vector<double> frames;
	for (int frame = 0; frame < 500; frame++)
		frames.push_back(Milliseconds([&] {
			// The time comes from the frame's number, so each run draws the same poses however
			// fast it goes.
			scene->Frame(static_cast<float>(frame) / 60);
			window.Show();
		}));
	return frames;
}

/// Goals: median_ratio 1.5, p99_ratio 3, longest_ms 100, load_ms 1500, MB 620. Where `bare_longest_ms` is as long, the machine
/// was busy with something else.
static void BossBattle(benchmark::State& state)
{
	if (!Player::Draws())
		return state.SkipWithError("It needs a display: run it with tools/draw.");
	const std::vector<double> bareFrames = BareFrames();
	const double bare = Percentile(bareFrames, 50);
	BattlePlayer player;
	player.Prepare(kBossStage, { .level = 20 });
	player.DrawEveryFrame();
	state.counters["load_ms"] = Milliseconds([&] { player.Enter(); });
	std::vector<double> frames;
	// One iteration fights the battle to its end. A second one would find it over and add no
	// frames, hence Iterations(1).
	for (auto _ : state)
		while (!player.Battle().IsGameEnded())
			frames.push_back(Milliseconds([&] { player.Step(); }));
	state.counters["bare_ms"] = bare;
	state.counters["bare_longest_ms"] = Percentile(bareFrames, 100);
	state.counters["median_ratio"] = Percentile(frames, 50) / bare;
	state.counters["p99_ratio"] = Percentile(frames, 99) / bare;
	state.counters["longest_ms"] = Percentile(frames, 100);
	state.counters["MB"] = ResidentMegabytes();
}
BENCHMARK(BossBattle)->Iterations(1)->Unit(benchmark::kSecond);

/// Goal: no more than 5 % of growth.
static void HundredBattles(benchmark::State& state)
{
	// One player lives through all the battles, so whatever a battle leaves behind adds up in the
	// memory figures.
	BattlePlayer player;
	int fought = 0;
	for (auto _ : state)
	{
		player.Info().UserData.Ticket.fill(100);
		player.Start(101001, { .level = 50, .skipsCutScenes = true });
		player.WaitUntil([&] { return player.Battle().IsGameEnded(); }, "the battle's end");
		player.TakePicture("bench-battle");
		// The baseline is taken after ten battles, when what is loaded once is already in memory.
		// The name MB_after_100 below holds because the benchmark is registered with 100
		// iterations.
		if (++fought == 10)
			state.counters["MB_after_10"] = ResidentMegabytes();
	}
	state.counters["MB_after_100"] = ResidentMegabytes();
}
BENCHMARK(HundredBattles)->Iterations(100)->Unit(benchmark::kSecond);
