/*
 * Checks that log lines go both to the standard error stream and to subscribers, on one thread and
 * then on several. A subscription lasts as long as its object, so the scopes and the order of
 * declarations decide who hears what.
 */
#include "engine/core/Log.h"
#include "tests/support/Errors.h"

#include <gtest/gtest.h>

#include <atomic>
#include <stdexcept>
#include <thread>
#include <vector>

TEST(Log, PrintsAndTellsSubscribers)
{
	ExpectError("three");
	ExpectError("four");
	ExpectError("five");
	std::vector<std::string> heard;
	std::string trace;
	LogSubscription subscription = Log::Subscribe([&](const LogLine& line) {
		heard.push_back(std::to_string(static_cast<int>(line.level)) + " " + std::string(line.text));
		// Covers exceptions as well, whose level of 3 is above that of errors.
		if (line.level >= eLogLevel::Error)
			trace = line.trace;
		Log::Info("an echo"); // printed, but not handed out: this would never end
	});
	// A listener that throws must disturb neither the caller nor the other listener.
	const LogSubscription broken = Log::Subscribe([](const LogLine&) { throw std::runtime_error("listener down"); });

	testing::internal::CaptureStderr();
	Log::Info("one");
	Log::Warning("two");
	Log::Error("three");
	Log::Exception(std::runtime_error("four"), "While counting");
	// From here on "five" is still printed but no longer heard.
	subscription.Reset();
	Log::Error("five");
	const std::string printed = testing::internal::GetCapturedStderr();

	EXPECT_EQ(heard, (std::vector<std::string>{ "0 one", "1 two", "2 three", "3 While counting: four" }));
	EXPECT_FALSE(trace.empty());
	for (const char* line : { "[info] one\n", "[warning] two\n", "[error] three\n", "[error] While counting: four\n",
			 "[error] five\n", "[info] an echo\n" })
		EXPECT_NE(printed.find(line), std::string::npos) << line;
}

TEST(Log, ManyThreadsAtOnce)
{
	std::atomic<int> heard = 0;
	testing::internal::CaptureStderr();
	{
		const LogSubscription subscription = Log::Subscribe([&](const LogLine&) { heard++; });
		// Declared after the subscription, so the threads are joined before it ends and all 4
		// times 200 lines are heard.
		std::vector<std::jthread> threads;
		for (int i = 0; i < 4; i++)
			threads.emplace_back([] {
				for (int line = 0; line < 200; line++)
				{
					// Subscribing and leaving for each line changes the set of listeners while
					// other threads are logging.
					const LogSubscription passing = Log::Subscribe([](const LogLine&) {});
					Log::Info("a line of some length");
				}
			});
	}
	const std::string printed = testing::internal::GetCapturedStderr();
	EXPECT_EQ(heard, 800);
	EXPECT_EQ(printed.size(), 800 * std::string("[info] a line of some length\n").size());
}
