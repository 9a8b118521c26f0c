// From battle to battle. Needs a display: tools/draw build/release/bench/ui/bench_ui --benchmark_filter=BattleLoop
//
// From "next stage" to the next battle's first picture may take 2 s. A run of 100 repeated battles must end within 5 % of the
// memory that it had after 10.
#include "engine/widget/UIEvents.h"
#include "tests/support/game/TeamPlayer.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <malloc.h>

static constexpr int kLesson = 101002;

static double HeapMegabytes() { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6; }

/// A frame lasts its stepped time, or as long as its work takes.
static void BattleLoop_NextStage(benchmark::State& state)
{
	for (auto _ : state)
	{
		TeamPlayer player;
		player.Prepare(kLesson);
		player.Tap("kAutoSetBtn");
		player.Tap("kStageStartBtn");
		player.Decide(true);
		player.WaitFor("kNextBtn");
		player.DrawEveryFrame();
		player.GetWorld().Get<UIEvents>().Press("kNextBtn");
		double seconds = 0;
		int frames = 0;
		for (; Application::Instance().IsLoadingScene(); frames++)
		{
			const auto start = std::chrono::steady_clock::now();
			player.Step();
			const std::chrono::duration<double> work = std::chrono::steady_clock::now() - start;
			seconds += std::max<double>(Player::kFrame, work.count());
		}
		state.SetIterationTime(seconds);
		state.counters["frames"] = frames;
	}
}
BENCHMARK(BattleLoop_NextStage)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);

static void BattleLoop_Memory(benchmark::State& state)
{
	const auto battles = static_cast<int>(state.range(0));
	for (auto _ : state)
	{
		TeamPlayer player({ .account = Account::Seasoned().Tickets(eTICKETTYPE::AP, 9000).Tickets(eTICKETTYPE::AUTO_BATTLE, 0) });
		player.Info().UserData.MaxUnitSlot = player.Info().UserData.MaxArtifactSlot = 1000;
		player.Prepare(kLesson);
		player.Tap("kAutoSetBtn");
		player.Tap("kAutoBattleBtn");
		player.Tap("MaxBtn");
		player.Tap("AutoBattleDetailPopup/StartBtn");
		double early = 0;
		for (int fought = 1; fought <= battles; fought++)
		{
			player.WaitForResult();
			if (fought == 10)
				early = HeapMegabytes();
		}
		const double late = HeapMegabytes();
		state.counters["MB after 10"] = early;
		state.counters["MB at the end"] = late;
		if (late > early * 1.05)
			state.SkipWithError(Format("The heap has grown from {0} to {1} MB.", early, late).c_str());
	}
}
BENCHMARK(BattleLoop_Memory)->Arg(100)->Iterations(1)->Unit(benchmark::kSecond);
