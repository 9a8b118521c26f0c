// Every screen is first seen within 100 ms. Needs a display: tools/draw build/release/bench/screens/bench_screens
//
// Each is opened for the first time in its game. The time runs to the end of the first frame that draws it, and holds the
// loads that have threads of their own in the program.
#include "../../tests/game/sweep/Sweep.h"

#include "engine/core/Text.h"

#include <benchmark/benchmark.h>

#include <chrono>

static void FirstSight(benchmark::State& state, const ScreenVisit& visit)
{
	const std::string name = Replace(visit.type->Name(), "UI", "");
	for (auto _ : state)
	{
		Player player({ .account = Account::Seasoned(), .scene = visit.scene });
		if (visit.prepare)
			visit.prepare(player);
		player.DrawEveryFrame();
		player.Wait(0.1f);
		const auto start = std::chrono::steady_clock::now();
		if (!player.Sees(name))
			visit.show();
		player.WaitFor(name);
		player.Step();
		state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
	}
}

int main(int count, char** words)
{
	const ClassInfo* last = nullptr;
	for (const ScreenVisit& visit : AllVisits())
		if (std::exchange(last, visit.type) != visit.type)
			benchmark::RegisterBenchmark(NameOf(visit).c_str(), FirstSight, visit)
				->Unit(benchmark::kMillisecond)
				->UseManualTime()
				->Iterations(1);
	benchmark::Initialize(&count, words);
	benchmark::RunSpecifiedBenchmarks();
}
