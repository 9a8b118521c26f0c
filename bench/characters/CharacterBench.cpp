// Changing the character on a screen's stage, without a renderer.
#include "game/characters/stage/LobbyUnitManager.h"
#include "tests/support/model/FigureWorld.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <ctime>

static constexpr int kPupils[] = { 1, 2, 3, 7, 12, 13, 15, 18, 19, 21, 49, 54 };

static double ThreadMilliseconds()
{
	timespec time{};
	clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
	return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

static double HeapMegabytes() { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6; }

struct Stage : FigureWorld
{
	Stage() { LobbyUnitManager::Instance().Init(controller); }

	/// Gives the longest frame in milliseconds of the main thread's CPU time.
	double Change(int index)
	{
		double start = ThreadMilliseconds(), longest = 0;
		const TaskHandle load = LobbyUnitManager::Instance().InitLobbyUnit(controller, Row(kPupils[index % std::size(kPupils)]));
		do
		{
			world.Step(kFrame);
			longest = std::max(longest, ThreadMilliseconds() - start);
			std::this_thread::sleep_for(std::chrono::microseconds(500));
			start = ThreadMilliseconds();
		} while (load.IsRunning());
		return longest;
	}

	LobbyUnitController& controller = AddController<LobbyUnitController>();
};

/// Each iteration loads a pupil for the first time. Goals: 50 ms in all, and no frame above 10 ms.
static void FirstChange(benchmark::State& state)
{
	Stage stage;
	int index = 0;
	stage.Change(index++); // opens the bundles and checks their digests, which in the game the title has done
	double longest = 0;
	for (auto _ : state)
		longest = std::max(longest, stage.Change(index++));
	state.counters["longest_frame_ms"] = longest;
}
BENCHMARK(FirstChange)->Iterations(std::size(kPupils) - 1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

static void ThousandChanges(benchmark::State& state)
{
	Stage stage;
	int index = 0;
	while (index < 20)
		stage.Change(index++);
	state.counters["MB_after_20"] = HeapMegabytes();
	for (auto _ : state)
		stage.Change(index++);
	state.counters["MB_at_end"] = HeapMegabytes();
}
BENCHMARK(ThousandChanges)->Iterations(1000)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
