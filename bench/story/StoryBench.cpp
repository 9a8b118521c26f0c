// Stories in 1280 x 720. Needs a display: tools/draw build/release/bench/story/bench_story
//
// The time is that until the story screen is first seen, which may be 1 s. No frame may take over 100 ms while it plays.
#include "game/ui/story/ScenarioMgr.h"
#include "game/ui/story/UIStoryPopup.h"
#include "tests/support/game/Player.h"

#include <benchmark/benchmark.h>

#include <chrono>

static double SecondsOf(const std::function<void()>& work)
{
	const auto start = std::chrono::steady_clock::now();
	work();
	return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

static void Story(benchmark::State& state, const std::string& id)
{
	for (auto _ : state)
	{
		Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
		player.DrawEveryFrame();
		player.Wait(0.2f);
		const auto frame = [&] { return SecondsOf([&] { player.Step(); }); };
		ScenarioMgr& stories = ScenarioMgr::Instance();
		double untilSeen = SecondsOf([&] { stories.StartTask(stories.PlayStageStory(id)); });
		do
			untilSeen += std::max<double>(Player::kFrame, frame());
		while (!player.Sees("StoryPopup"));
		state.SetIterationTime(untilSeen);

		for (const char* toggle : { "kAutoToggle", "kSpeedToggle" })
			player.Find(toggle)->Find<FToggle>()->SetToggle(FToggle::ON);
		std::vector<double> frames;
		while (player.Screen<UIStoryPopup>() != nullptr)
			frames.push_back(frame());
		frames.pop_back(); // the lobby's
		std::ranges::sort(frames);
		state.counters["median_frame_ms"] = frames[frames.size() / 2] * 1000;
		state.counters["longest_frame_ms"] = frames.back() * 1000;
	}
}

BENCHMARK_CAPTURE(Story, Prologue, "Story_101001")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);
BENCHMARK_CAPTURE(Story, FourFigures, "Story_103006")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);
BENCHMARK_MAIN();
