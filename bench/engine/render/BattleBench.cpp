#include "Scenes.h"

#include "engine/device/Window.h"

#include <benchmark/benchmark.h>

#include <cstdlib>

// A moment of a battle in 1280 x 720: ours against the same scene drawn by OGRE alone. Ours may take 1.25 times as long.
// Needs a display: xvfb-run -a -s "-screen 0 1280x720x24" bench_engine_render

template <class Make>
static void Run(benchmark::State& state, const Make& make)
{
	Window window({ .waitsForScreen = false });
	const std::unique_ptr<BenchScene> scene = make(window.Width(), window.Height());
	float time = 0;
	for (int i = 0; i < 5; ++i) // programs are made when they are first needed
		scene->Frame(time += 1 / 60.0f);
	for (auto _ : state)
	{
		scene->Frame(time += 1 / 60.0f);
		window.Show();
	}
}

static void BattleBareOgre(benchmark::State& state)
{
	Run(state, [](int width, int height) { return MakeBareScene(width, height); });
}

static void BattleOurs(benchmark::State& state)
{
	Run(state, [](int width, int height) { return MakeOwnScene(width, height, false); });
}

static void BattleOursWithGlow(benchmark::State& state)
{
	Run(state, [](int width, int height) { return MakeOwnScene(width, height, true); });
}

BENCHMARK(BattleBareOgre)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK(BattleOurs)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK(BattleOursWithGlow)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
