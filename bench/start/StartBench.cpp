// How long a player waits: from the start of the process to the first picture, and to the moment when the title wants a
// touch. Needs a display, such as that of xvfb-run, and takes the program as it was built.
#include "engine/core/Settings.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>
#include <string>

#include <unistd.h>

/// Each run ends by itself as soon as it has got that far. Its end is part of the time.
static void Start(benchmark::State& state, const std::string& until)
{
	const std::filesystem::path data = std::filesystem::temp_directory_path() / ("dravix-start-" + std::to_string(::getpid()));
	std::filesystem::create_directories(data);
	{
		Settings settings(data / "settings.db"); // of somebody who has played before
		settings.SetInt("LANGUAGE", 2);
		settings.SetInt("TERMSOFUSE", 1);
	}
	const std::string command = "DRAVIX_DATA=" + data.string() + " " DRAVIX_BUILD_DIR "/dravix " + until + " >/dev/null";
	for (auto _ : state)
		if (std::system(command.c_str()) != 0)
			state.SkipWithError("The game did not start. Is there a display?");
	std::filesystem::remove_all(data);
}

static void FirstPicture(benchmark::State& state) { Start(state, "--until picture"); }
static void TouchToStart(benchmark::State& state) { Start(state, "--until touch"); }
BENCHMARK(FirstPicture)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(10);
BENCHMARK(TouchToStart)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(10);
