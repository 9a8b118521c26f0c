// How long a player waits: from the start of the process to the first picture, and to the moment when the title wants a
// touch. Needs a display, such as that of xvfb-run, and takes the program as it was built.
#include "engine/core/Settings.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <string>

#include <unistd.h>

/// Seconds until the program says that it has shown the frame that `--until` names. Empty if it fails, also later on.
static std::optional<double> TimeRun(const std::string& command)
{
	const auto start = std::chrono::steady_clock::now();
	FILE* output = ::popen(command.c_str(), "r");
	if (output == nullptr)
		return std::nullopt;
	std::optional<double> seconds;
	for (char line[256]; std::fgets(line, sizeof(line), output) != nullptr;)
		if (std::string_view(line).starts_with("Reached: "))
			seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
	return ::pclose(output) == 0 ? seconds : std::nullopt;
}

static void Start(benchmark::State& state, const std::string& until)
{
	const std::filesystem::path data = std::filesystem::temp_directory_path() / ("dravix-start-" + std::to_string(::getpid()));
	std::filesystem::create_directories(data);
	{
		Settings settings(data / "settings.db"); // of somebody who has played before
		settings.SetInt("LANGUAGE", 2);
		settings.SetInt("TERMSOFUSE", 1);
	}
	const std::string command = "DRAVIX_DATA=" + data.string() + " '" DRAVIX_BUILD_DIR "/dravix' " + until;
	TimeRun(command); // the first start after an installation also checks all bundles
	for (auto _ : state)
	{
		if (const std::optional<double> seconds = TimeRun(command))
			state.SetIterationTime(*seconds);
		else
			state.SkipWithError("The game did not start. Is there a display?");
	}
	std::filesystem::remove_all(data);
}

static void FirstPicture(benchmark::State& state) { Start(state, "--until picture"); }
static void TouchToStart(benchmark::State& state) { Start(state, "--until touch"); }
BENCHMARK(FirstPicture)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);
BENCHMARK(TouchToStart)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);
