// A summon of ten pupils in 1280 x 720. Needs a display: tools/draw build/release/bench/ui/bench_ui --benchmark_filter=Summon
//
// The show may begin 0.5 s after the answer, and none of its frames may take more than 100 ms. Loads that run inline here have
// threads in the game.
#include "engine/widget/UIEvents.h"
#include "game/ui/summon/UIPortalPopup.h"
#include "tests/support/game/Player.h"

#include <benchmark/benchmark.h>

#include <chrono>

template <class Work>
static double Milliseconds(Work work)
{
	const auto start = std::chrono::steady_clock::now();
	work();
	return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

static void SummonShow(benchmark::State& state)
{
	for (auto _ : state)
	{
		Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
		player.Open<UIPortalPopup>([](UIPortalPopup& popup) { popup.SetData(4); }); // whose pity reward is not due
		player.DrawEveryFrame();
		player.Wait(0.2f);
		UIEvents& events = player.GetWorld().Get<UIEvents>();
		const auto step = [&] { return Milliseconds([&] { player.Step(); }); };

		double begins = Milliseconds([&] { events.Press("SummonTen/kPortalButtonUnit"); });
		do
			begins += std::max<double>(step(), Player::kFrame * 1000);
		while (!player.Sees("TransitionUnit"));

		double longest = 0, sum = 0;
		int frames = 0;
		for (; !player.Sees("PortalSummonResultPopup"); frames++)
		{
			const double frame = step();
			longest = std::max(longest, frame);
			sum += frame;
			if (player.CanTap("kTouchBGBtn"))
				events.Press("kTouchBGBtn");
		}
		state.SetIterationTime(sum / frames / 1000);
		state.counters["begins_ms"] = begins;
		state.counters["longest_frame_ms"] = longest;
	}
}
BENCHMARK(SummonShow)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
