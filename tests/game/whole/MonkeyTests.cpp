// Longer runs: DRAVIX_ACTIONS=25000 DRAVIX_SEED=7 for the monkey, DRAVIX_KILLS=200 for the kills.
#include "Kill.h"
#include "Monkey.h"
#include "game/state/ItemData.h"
#include "game/state/MailData.h"

#include "engine/core/Text.h"
#include "tests/support/game/LivelySchool.h"
#include "tests/support/model/NullPorts.h"
#include "tests/support/model/OfflineGame.h"

#include <iostream>

static const std::vector<std::string> kNoFaults;

static Account Rich() { return Account::Seasoned().Goods(eGOODSTYPE::GOLD, 50'000'000).Goods(eGOODSTYPE::CASH, 500'000); }

/// Each meets other screens: one can buy anything, one has opened everything and leads a school, one is short of all.
static Account AccountOf(int monkey)
{
	// The test's parameter is the index here, so this list and the Range(0, 3) below must grow
	// together; a larger index would read past the end.
	const Account accounts[] = { Rich(),
		Rich().Level(60).ClearedChapters(99).Tickets(eTICKETTYPE::AP, 900).With(JoinLivelySchool),
		Account().Level(12).ClearedChapters(1) };
	return accounts[monkey];
}

class Monkeys : public testing::TestWithParam<int>
{
};

TEST_P(Monkeys, BreakNothingAndGetBackToTheLobby)
{
	constexpr int kOuting = 100; // actions
	// Times ten keeps the monkeys of neighbouring seeds apart: DRAVIX_SEED=7 gives 70, 71 and 72,
	// and 8 begins at 80.
	const int seed = Setting("DRAVIX_SEED", 1) * 10 + GetParam();
	Player player({ .account = AccountOf(GetParam()), .scene = "Lobby", .seed = static_cast<uint64_t>(seed) });
	Monkey monkey(player, static_cast<uint64_t>(seed));
	// The usual 200 actions make two outings, with the account checked after 100 and 200. Choose
	// multiples of 100, or the last actions go without that check.
	for (int action = 1; action <= Setting("DRAVIX_ACTIONS", 2 * kOuting); ++action)
	{
		monkey.Act();
		if (action % kOuting == 0)
		{
			monkey.FindLobby();
			// A broken account ends the test, while an error found below is only noted and the
			// play goes on.
			ASSERT_EQ(AccountFaults(player.Info()), kNoFaults) << "after action " << action;
			player.Sleep(TimeSpan::FromHours(1));
		}
		EXPECT_TRUE(CheckErrors()) << "action " << action << ", after:\n" << monkey.Trail();
	}
	RecordProperty("results", monkey.Results());
	RecordProperty("screens", Join(std::vector(monkey.Seen().begin(), monkey.Seen().end()), " "));
}

INSTANTIATE_TEST_SUITE_P(, Monkeys, testing::Range(0, 3));

TEST(Kills, LeaveAnAccountThatAddsUp)
{
	const TempFolder data;
	// This player is gone at the end of the line and leaves his account in the folder. Those below
	// name no account and take up what they find there, so his level is the least that they may
	// have.
	const int level = Player({ .account = Rich(), .data = data.Path() }).Info().UserData.Level;
	Random random(static_cast<uint64_t>(Setting("DRAVIX_SEED", 1)));
	for (int kill = 0; kill < Setting("DRAVIX_KILLS", 2); ++kill)
	{
		// One number is both the moment of the kill and the seed of the play, so the failure
		// message needs only this one.
		const int milliseconds = random.Range(1, 1500);
		const auto play = [&] {
			const auto seed = static_cast<uint64_t>(milliseconds);
			Player player({ .seed = seed, .data = data.Path() });
			Monkey monkey(player, seed);
			player.Tap("kBtnStart");
			monkey.FindLobby();
			// The countdown starts in the lobby, so that the time goes to play and not to the
			// start of the game.
			KillIn(milliseconds);
			while (true)
				monkey.Act();
		};
		ASSERT_TRUE(IsKilled(play)) << "It ended by itself, with the seed " << milliseconds;

		Player player({ .data = data.Path() });
		player.Tap("kBtnStart");
		player.WaitFor("MainPopup");
		ASSERT_EQ(AccountFaults(player.Info()), kNoFaults) << "after kill " << kill;
		ASSERT_GE(player.Info().UserData.Level, level) << "a new account has taken its place";
	}
}

// tools/random_kills kills the real program, and calls these two with its data folder. They run at today's date, as it does.
class KilledProgram : public testing::Test
{
protected:
	void SetUp() override
	{
		const char* folder = std::getenv("DRAVIX_KILLED_DATA");
		// Skipping in SetUp keeps the test's body from running, so a body can rely on the folder
		// being set.
		if (folder == nullptr)
			GTEST_SKIP() << "only for tools/random_kills";
		data = folder;
	}

	std::filesystem::path data;
	const Clock clock;
};

TEST_F(KilledProgram, GetsAnAccount)
{
	// In the lobby he has seen the day's greetings, which a blind mouse would be slow to close.
	Player player({ .account = Rich(), .scene = "Lobby", .now = clock.UtcNow(), .data = data });
	for (const eSAVETYPE level : { eSAVETYPE::GRAPHIC_QUALITY_LEVEL, eSAVETYPE::GRAPHIC_FRAME_RATE_LEVEL,
			 eSAVETYPE::GRAPHIC_MOBILE_SCREEN_RESOLUTION_LEVEL, eSAVETYPE::GRAPHIC_LIGHT_EFFECT_LEVEL })
		FSaveData::Instance().SetValue(level, 0);
	for (const eSAVETYPE luxury :
		{ eSAVETYPE::GRAPHIC_ANTI_ALIANCING, eSAVETYPE::GRAPHIC_LIGHT_EFFECT, eSAVETYPE::GRAPHIC_CHAR_QUALITY_LEVEL })
		FSaveData::Instance().SetValue(luxury, false);

	NetLocalSvr& server = NetLocalSvr::Instance();
	player.Info().UserData.MaxUnitSlot = 300;
	// Sixty letters with 1 to 60 gold, 1830 in all. As the amounts differ, one that is lost or
	// paid twice shows in the sum by its own size.
	for (int gold = 1; gold <= 60; ++gold)
		server.GetLedger().AddMailData(eMailType::Login, 1, eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD), gold);
	// Has to stay last: the changes above are made in memory, and this request writes them down.
	// The step it sends is the one he is already at.
	server.Proc_ReqSetTutorialVal(player.Info().UserData.TutorialStep); // which saves all the rest, too
}

TEST_F(KilledProgram, HasLeftAnAccountThatAddsUp)
{
	NullPorts ports;
	Random random(1);
	OfflineGame game(data, clock, random);
	ASSERT_EQ(game.server.Proc_Login(), LocalResult::kSuccess);
	const GameInfo& info = game.info;
	EXPECT_EQ(AccountFaults(info), kNoFaults);
	// The account was made in an earlier run, so its level can't be kept in a variable as in
	// Kills. The number has to follow when the seasoned account changes.
	EXPECT_GE(info.UserData.Level, 24) << "a new account has taken its place";

	// These sums are only printed, not checked.
	int64_t goods = 0, items = 0, experience = 0;
	for (const int64_t amount : info.UserData.Goods)
		goods += amount;
	for (const auto& item : info.ItemList)
		items += item->Count;
	for (const auto& unit : info.UnitList)
		experience += unit->Exp;
	std::cout << "account: goods " << goods << ", items " << items << ", units " << info.UnitList.size() << ", experience "
			  << experience << ", artifacts " << info.ArtifactList.size() << ", mail " << info.MailList.size() << "\n";
}
