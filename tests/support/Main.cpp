/*
 * Runs all tests and turns logged errors into test failures. A log subscription collects error
 * lines from any thread, while tests announce the words they expect or allow. When a test ends, a
 * listener holds the two lists against each other and empties both, so nothing carries over to the
 * next test. One mutex guards both lists.
 */
#include "tests/support/Errors.h"

#include "engine/core/DeviceSeed.h"
#include "engine/core/Log.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <mutex>

namespace
{

struct Announcement
{
	std::string words;
	bool isAwaited;
};

std::mutex mutex; // workers log, too
std::vector<std::string> logged;
std::vector<Announcement> announced;

void Announce(std::string words, bool isAwaited)
{
	const std::lock_guard lock(mutex);
	announced.push_back({ std::move(words), isAwaited });
}

// The caller must hold the mutex. The search goes on after a match, so one error can fulfil
// several announcements.
bool IsAnnounced(const std::string& error)
{
	bool isAnnounced = false;
	for (Announcement& announcement : announced)
		if (error.find(announcement.words) != std::string::npos)
		{
			announcement.isAwaited = false;
			isAnnounced = true;
		}
	return isAnnounced;
}

/// Hears of a test's end after its fixture is destroyed and before its result is printed.
class ErrorJudge : public testing::EmptyTestEventListener
{
	void OnTestEnd(const testing::TestInfo&) override
	{
		// This comes before the lock because it takes the same mutex, and before the loop because
		// it clears isAwaited for errors that did come.
		CheckErrors();
		const std::lock_guard lock(mutex);
		for (const Announcement& announcement : std::exchange(announced, {}))
			if (announcement.isAwaited && !testing::Test::IsSkipped())
				ADD_FAILURE() << "No error with the words \"" << announcement.words << "\" was logged.";
	}
};

/// Every test meets the same chance, whatever ran before it.
class Seeder : public testing::EmptyTestEventListener
{
	void OnTestStart(const testing::TestInfo&) override { SetDeviceSeed(1000); }
};

} // namespace

void ExpectError(std::string words) { Announce(std::move(words), true); }
void AllowErrors(std::string words) { Announce(std::move(words), false); }

bool CheckErrors()
{
	const std::lock_guard lock(mutex);
	std::vector<std::string> errors = std::exchange(logged, {});
	std::erase_if(errors, IsAnnounced);
	std::ranges::sort(errors);
	// Equal errors are neighbours after sorting, so each is reported once.
	errors.erase(std::unique(errors.begin(), errors.end()), errors.end());
	for (const std::string& error : errors)
		ADD_FAILURE() << "Logged without ExpectError: " << error;
	return errors.empty();
}

int main(int count, char** words)
{
	testing::InitGoogleTest(&count, words);
	testing::UnitTest::GetInstance()->listeners().Append(new ErrorJudge);
	testing::UnitTest::GetInstance()->listeners().Append(new Seeder);
	// Must live until the tests have run, so it is kept in a variable.
	const LogSubscription subscription = Log::Subscribe([](const LogLine& line) {
		if (line.level < eLogLevel::Error)
			return;
		const std::lock_guard lock(mutex);
		logged.emplace_back(line.text);
	});
	return RUN_ALL_TESTS();
}
