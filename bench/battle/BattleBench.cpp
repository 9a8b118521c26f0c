// A battle of three rounds, four against four, from the sample game. The whole of it must take less than 1 ms and no step
// more than 0.5 ms; a run that misses a limit fails. Beside it the bare reference: copying the records that it makes.
#include "game/battle/model/BattleDriver.h"
#include "tests/support/model/BattleGame.h"

#include <benchmark/benchmark.h>

#include <ctime>

constexpr double kBattleLimit = 1e-3; // seconds
constexpr double kStepLimit = 0.5e-3;
constexpr uint64_t kSeeds = 50;

struct ThreeRounds : BattleGame
{
	ThreeRounds()
	{
		LoadSample();
		PrepareStage(103004, { { 7, 40 }, { 3, 40, 4 }, { 13, 40 }, { 2, 40, 4 } });
	}
};

/// Of this thread, so that a busy machine does not count.
static double CpuSeconds()
{
	timespec now;
	clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
	return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

static void CopyRecords(benchmark::State& state)
{
	const ThreeRounds game;
	BattleModel model(MakeBattleSetup(game.info), 0);
	FightBattle(model);
	for (auto _ : state)
		for (const auto& answer : model.BattleReplayData().listBattleActionData)
			benchmark::DoNotOptimize(BattleActionData(*answer));
}
BENCHMARK(CopyRecords)->Unit(benchmark::kMicrosecond);

/// With its set-up and its recording.
static void WholeBattle(benchmark::State& state)
{
	const ThreeRounds game;
	uint64_t battles = 0;
	int turns = 0;
	const double start = CpuSeconds();
	for (auto _ : state)
	{
		BattleModel model(MakeBattleSetup(game.info), battles++ % kSeeds);
		FightBattle(model);
		turns += model.Field().BattleTurn;
	}
	state.counters["turns"] = benchmark::Counter(turns, benchmark::Counter::kAvgIterations);
	if (battles >= kSeeds && (CpuSeconds() - start) / static_cast<double>(battles) > kBattleLimit)
		state.SkipWithError("A battle takes more than 1 ms.");
}
BENCHMARK(WholeBattle)->Unit(benchmark::kMicrosecond);

/// Each step counts with the best of its runs, which leaves page faults and interrupts out.
static void SlowestStep(benchmark::State& state)
{
	const ThreeRounds game;
	const BattleSetup setup = MakeBattleSetup(game.info);
	std::vector<double> best;
	for (auto _ : state)
		for (size_t step = 0, seed = 0; seed < kSeeds; seed++)
		{
			BattleModel model(setup, seed);
			double start = CpuSeconds();
			FightBattle(model, { .onStep = [&](eBOCheckTimingType, const BattleStep&) {
				const double took = CpuSeconds() - start;
				best.resize(std::max(best.size(), step + 1), took);
				best[step] = std::min(best[step], took);
				step++;
				start = CpuSeconds();
			} });
		}
	const double slowest = std::ranges::max(best);
	state.counters["slowest_us"] = slowest * 1e6;
	if (slowest > kStepLimit)
		state.SkipWithError("A step takes more than 0.5 ms.");
}
BENCHMARK(SlowestStep)->Unit(benchmark::kMillisecond)->Iterations(5);
