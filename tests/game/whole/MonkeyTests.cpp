// Longer runs: DRAVIX_ACTIONS=25000 DRAVIX_SEED=7 for the monkey, DRAVIX_KILLS=200 for the kills.
#include "Monkey.h"

#include "engine/core/Text.h"

#include <csignal>
#include <ctime>

#include <sys/wait.h>
#include <unistd.h>

static const std::vector<std::string> kNoFaults;

static Account Rich() { return Account::Seasoned().Goods(eGOODSTYPE::GOLD, 50'000'000).Goods(eGOODSTYPE::CASH, 500'000); }

class Monkeys : public testing::TestWithParam<int>
{
};

TEST_P(Monkeys, BreakNothingAndGetBackToTheLobby)
{
	constexpr int kOuting = 100; // actions
	const int seed = Setting("DRAVIX_SEED", 1) * 10 + GetParam();
	Player player({ .account = Rich(), .scene = "Lobby", .seed = static_cast<uint64_t>(seed) });
	Monkey monkey(player, static_cast<uint64_t>(seed));
	for (int action = 1; action <= Setting("DRAVIX_ACTIONS", 2 * kOuting); ++action)
	{
		monkey.Act();
		if (action % kOuting == 0)
		{
			monkey.FindLobby();
			ASSERT_EQ(AccountFaults(player.Info()), kNoFaults) << "after action " << action;
		}
		EXPECT_TRUE(CheckErrors()) << "action " << action << ", after:\n" << monkey.Trail();
	}
	RecordProperty("screens", Join(std::vector(monkey.Seen().begin(), monkey.Seen().end()), " "));
}

INSTANTIATE_TEST_SUITE_P(, Monkeys, testing::Range(0, 3));

/// Plays in a process of its own, which the system kills so long after it has reached the lobby.
[[noreturn]] static void PlayUntilKilled(const std::filesystem::path& data, uint64_t seed, long milliseconds)
{
	try
	{
		Player player({ .seed = seed, .data = data });
		Monkey monkey(player, seed);
		player.Tap("kBtnStart");
		monkey.FindLobby();
		sigevent kill{};
		kill.sigev_notify = SIGEV_SIGNAL;
		kill.sigev_signo = SIGKILL;
		timer_t timer;
		const itimerspec when{ {}, { milliseconds / 1000, milliseconds % 1000 * 1'000'000 } };
		if (timer_create(CLOCK_MONOTONIC, &kill, &timer) == 0 && timer_settime(timer, 0, &when, nullptr) == 0)
			while (true)
				monkey.Act();
	}
	catch (const std::exception& error)
	{
		std::fputs(error.what(), stderr);
	}
	std::_Exit(1);
}

TEST(Kills, LeaveAnAccountThatAddsUp)
{
	const TempFolder data;
	const int level = Player({ .account = Rich(), .data = data.Path() }).Info().UserData.Level;
	Random random(static_cast<uint64_t>(Setting("DRAVIX_SEED", 1)));
	for (int kill = 0; kill < Setting("DRAVIX_KILLS", 2); ++kill)
	{
		const int milliseconds = random.Range(1, 1500);
		const pid_t child = fork();
		if (child == 0)
			PlayUntilKilled(data.Path(), static_cast<uint64_t>(milliseconds), milliseconds);
		int status = 0;
		waitpid(child, &status, 0);
		ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << "It ended by itself, with the seed " << milliseconds;

		Player player({ .data = data.Path() });
		player.Tap("kBtnStart");
		player.WaitFor("MainPopup");
		ASSERT_EQ(AccountFaults(player.Info()), kNoFaults) << "after kill " << kill;
		ASSERT_GE(player.Info().UserData.Level, level) << "a new account has taken its place";
	}
}
