/*
 * Checks the services that live beside the scenes: timers, reminders, notifications, signing in
 * and the battery. Time comes from the manual clock of GameWorld, which starts at noon, so fire
 * times can be written down as plain dates. The reminder tests hand facts to LocalPushNotiManager
 * and read the plan back from Notifications. The sign-in tests give AuthManager local providers
 * and step a frame to let their answers arrive.
 */
#include "GameWorld.h"
#include "game/core/AuthManager.h"
#include "game/core/FGlobalTimer.h"
#include "game/core/LocalPushNotiManager.h"
#include "game/core/Notifications.h"
#include "game/tables/GameTable.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

using enum eSAVETYPE;

// Timers -------------------------------------------------------------------------------------------------------------

struct GlobalTimer : testing::Test
{
	std::function<void()> Count(int& counter)
	{
		// The callback holds a reference, so the counter must live for as long as the timer may
		// still fire.
		return [&counter] { counter++; };
	}
	GameWorld game;
	FGlobalTimer& timers = FGlobalTimer::Instance();
};

TEST_F(GlobalTimer, PeriodsTicksAndClocks)
{
	int everyFrame = 0, second = 0, thrice = 0, real = 0;
	EXPECT_EQ(timers.AddTimer(0, Count(everyFrame), false), 1);
	timers.AddTimer(1, Count(second), false);
	// A negative period behaves like zero and fires in each frame. After its three ticks the timer
	// is gone.
	const int counted = timers.AddTimer(-5, 3, Count(thrice), false);
	timers.AddTimer(0, Count(real), true);
	// 62 frames of 0.016 s make 0.992 s, just short of the second. The 63rd makes 1.008 s and
	// fires.
	game.Step(62, 0.016f);
	EXPECT_EQ(second, 0);
	game.Step(1, 0.016f);
	EXPECT_EQ(second, 1);
	// If the surplus of 0.008 s were carried over, these 0.992 s would complete another second.
	// The count starts again from zero instead.
	game.Step(62, 0.016f);
	EXPECT_EQ(second, 1) << "what was too much the last time does not count";
	EXPECT_EQ(everyFrame, 125);
	EXPECT_EQ(thrice, 3);
	EXPECT_FALSE(timers.GetIsLiveTimer(counted));
	// The last argument of AddTimer chooses real time. Such a timer goes on while the game stands
	// still, 125 + 3 = 128, and it survives a change of scene.
	game.world.SetTimeScale(0);
	game.Step(3);
	EXPECT_EQ(real, 128);
	game.world.OpenScene("Next");
	game.Step();
	EXPECT_EQ(real, 129);
}

TEST_F(GlobalTimer, CallbacksMayChangeTheList)
{
	int removed = 0, added = 0;
	int victim = 0;
	// The callback captures the victim's id by reference, because that timer is added afterwards.
	// Removal takes effect with the next frame, so the victim still fires once, while the new
	// timer fires in the same frame. The first timer, though used up, also counts as live until
	// the next frame.
	const int first = timers.AddTimer(
		0, 1,
		[&] {
			timers.RemoveTimer(victim);
			timers.AddTimer(0, Count(added), false);
		},
		false);
	victim = timers.AddTimer(0, Count(removed), false);
	game.Step();
	EXPECT_EQ(removed, 1) << "gone from the next frame on";
	EXPECT_EQ(added, 1) << "counted at once";
	EXPECT_TRUE(timers.GetIsLiveTimer(first));
	game.Step();
	EXPECT_EQ(removed, 1);
	EXPECT_FALSE(timers.GetIsLiveTimer(first));
	timers.AddTimer(
		0, [&] { timers.RemoveAllTimer(); }, false);
	// The removal of everything waits for the next frame as well: the counter goes from 2 to 3 in
	// the first frame and stays there for the other two.
	game.Step(3);
	EXPECT_EQ(added, 3);
}

// Reminders ----------------------------------------------------------------------------------------------------------

TEST(Reminders, WhatIsPlanned)
{
	GameTable tables;
	tables.Goodss.Add({ .ProductType = eREWARDTYPE::TICKET, .ProductIndex = 1, .ChargeValue = 6 });
	tables.Goodss.Add({ .ProductType = eREWARDTYPE::TICKET, .ProductIndex = 3, .ChargeValue = 0 });
	// Ten missing points at 6 minutes each take an hour. Of the three ends, the empty one and the
	// one in the past are left out. The remaining one is 90.5 minutes after the time given in the
	// facts, which is rounded up to 91.
	ReminderFacts facts{ &tables, 10, 2, DateTime(2026, 1, 1),
		{ DateTime(), DateTime(2026, 1, 1, 1, 30, 30), DateTime(2025, 1, 1) } };
	ReminderFacts idle = facts;
	idle.missingEnergy = 0;
	idle.departmentEnds = { DateTime() };

	using Titles = std::vector<std::string>;
	const struct
	{
		const char* name;
		std::vector<eSAVETYPE> off;
		const ReminderFacts& facts;
		Titles expected;
	} cases[] = {
		{ "the arena's tickets do not refill", {}, facts, { "PUSH_ENERGY_TITLE", "PUSH_SCHOOL_TITLE" } },
		{ "all switched off", { PUSH_ENABLE }, facts, {} },
		{ "stamina switched off", { PUSH_ENERGY }, facts, { "PUSH_SCHOOL_TITLE" } },
		{ "school switched off", { PUSH_SCHOOL }, facts, { "PUSH_ENERGY_TITLE" } },
		{ "nothing to wait for", {}, idle, {} },
	};
	for (const auto& c : cases)
	{
		GameWorld game;
		// These settings are stored the other way round: true means switched off.
		for (const eSAVETYPE setting : c.off)
			game.saved.SetValue(setting, true);
		LocalPushNotiManager::Instance().SubscribeLocalPush(c.facts);
		LocalPushNotiManager::Instance().SubscribeLocalPush(c.facts); // replaces the first ones
		Titles titles;
		for (const Notification& notification : game.world.Get<Notifications>().Scheduled())
			titles.push_back(notification.title);
		EXPECT_EQ(titles, c.expected) << c.name;
		if (titles.size() == 2)
		{
			// Both times count from the world's noon and not from the date in the facts: 60
			// minutes give 13:00, 91 give 13:31.
			EXPECT_EQ(game.world.Get<Notifications>().Scheduled()[0].fireTime, DateTime(2026, 3, 1, 13));
			EXPECT_EQ(game.world.Get<Notifications>().Scheduled()[1].fireTime, DateTime(2026, 3, 1, 13, 31));
		}
	}
}

TEST(Reminders, CountFromTheTicketThatIsOnItsWay)
{
	GameWorld game; // at noon
	GameTable tables;
	tables.Goodss.Add({ .ProductType = eREWARDTYPE::TICKET, .ProductIndex = 3, .ChargeValue = 60 });
	ReminderFacts facts{ &tables, 0, 3, DateTime(2026, 3, 1, 12) };
	// Three tickets are missing, at an hour each. If the next one comes at 12:10, two more hours
	// give 14:10. One that is overdue counts as arriving now, which gives 14:00. With no time
	// known, three full hours are needed, until 15:00.
	const std::pair<DateTime, DateTime> cases[] = {
		{ DateTime(2026, 3, 1, 12, 10), DateTime(2026, 3, 1, 14, 10) },
		{ DateTime(2026, 3, 1, 11), DateTime(2026, 3, 1, 14) },
		{ DateTime(), DateTime(2026, 3, 1, 15) },
	};
	for (const auto& [next, full] : cases)
	{
		facts.nextArena = next;
		LocalPushNotiManager::Instance().SubscribeLocalPush(facts);
		EXPECT_EQ(game.world.Get<Notifications>().Scheduled().at(0).fireTime, full);
	}
}

TEST(Reminders, LeaveSleepersAlone)
{
	GameWorld game; // at noon
	LocalPushNotiManager& reminders = LocalPushNotiManager::Instance();
	const DateTime morning(2026, 3, 2, 8, 5);
	EXPECT_EQ(reminders.GetSafeFireTime(690), DateTime(2026, 3, 1, 23, 30));
	// True keeps the night quiet, from 21:00 up to but not including 08:00. 539 minutes after noon
	// is 20:59 and stays, 540 is 21:00 and moves to 08:05. 03:00 moves to 08:05 of the same
	// morning, and 08:00 itself stays.
	game.saved.SetValue(PUSH_NIGHT, true);
	EXPECT_EQ(reminders.GetSafeFireTime(539), DateTime(2026, 3, 1, 20, 59));
	EXPECT_EQ(reminders.GetSafeFireTime(540), morning);
	EXPECT_EQ(reminders.GetSafeFireTime(690), morning);
	EXPECT_EQ(reminders.GetSafeFireTime(15 * 60), morning);
	EXPECT_EQ(reminders.GetSafeFireTime(20 * 60), DateTime(2026, 3, 2, 8));
}

TEST(Notifications, ShowAtTheirTime)
{
	GameWorld game;
	Notifications& notifications = game.world.Get<Notifications>();
	LocalPushNotiManager::Instance().InitLocalPushNotification();
	LocalPushNotiManager::Instance().AddLocalPush("PUSH_SCHOOL_TITLE", "PUSH_SCHOOL_DESC", 2);
	// The delay of 2 is in minutes: after 119 s nothing is shown, after 120 s the notification has
	// moved from the planned ones to the shown ones.
	game.Step(1, 119);
	EXPECT_TRUE(notifications.Shown().empty());
	game.Step(1, 1);
	EXPECT_EQ(notifications.Shown().size(), 1u);
	EXPECT_TRUE(notifications.Scheduled().empty());
	notifications.CancelAll();
	EXPECT_TRUE(notifications.Shown().empty());
}

// Signing in ---------------------------------------------------------------------------------------------------------

struct SignIn : testing::Test
{
	SignIn()
	{
		for (const eAccountType type :
			{ eAccountType::GOOGLE_PLAY, eAccountType::GOOGLE, eAccountType::FACEBOOK, eAccountType::APPLE })
		{
			auto provider = std::make_unique<LocalSignIn>(game.world.Tasks(), "id", "");
			// The pointer is noted before AuthManager takes the provider over, so that a test can
			// still tell it to fail.
			providers[type] = provider.get();
			auth.SetProvider(type, std::move(provider));
		}
		auth.Init();
	}
	GameWorld game;
	AuthManager& auth = AuthManager::Instance();
	std::map<eAccountType, LocalSignIn*> providers;
	int calls = 0;
};

TEST_F(SignIn, SucceedsOrSaysWhyNot)
{
	const struct
	{
		eAccountType type;
		// Points to the getter of the id that belongs to this kind of account.
		const std::string& (AuthManager::*id)() const;
		std::vector<std::string> message;
	} cases[] = {
		{ eAccountType::GOOGLE_PLAY, &AuthManager::GPGSUserID, {} },
		{ eAccountType::GOOGLE, &AuthManager::GoogleUserID, { "ManageAccount_Google: ManageAccount_ConnectingFailed" } },
		{ eAccountType::FACEBOOK, &AuthManager::FacebookID, { "ManageAccount_Facebook: ManageAccount_ConnectingFailed" } },
		{ eAccountType::APPLE, &AuthManager::AppleUserID, { "ManageAccount_Apple: ManageAccount_ConnectingFailed" } },
	};
	for (const auto& c : cases)
	{
		SCOPED_TRACE(EnumName(c.type));
		calls = 0;
		game.ui.messages.clear();
		auth.ManualSignIn([&] { calls++; }, c.type);
		game.Step();
		EXPECT_EQ(calls, 1);
		EXPECT_EQ((auth.*c.id)(), "id");

		// A failure does not call back, so the count stays at 1. Google Play fails without a word,
		// keeps the block and loses its id. The others show a message, lift the block and keep the
		// id they had.
		providers[c.type]->FailWith("cancelled");
		game.ui.covers = { "block" };
		auth.ManualSignIn([&] { calls++; }, c.type);
		game.Step();
		EXPECT_EQ(calls, 1);
		EXPECT_EQ(game.ui.messages, c.message);
		EXPECT_EQ(game.ui.covers.empty(), !c.message.empty());
		EXPECT_EQ((auth.*c.id)(), c.type == eAccountType::GOOGLE_PLAY ? "" : "id");
	}
	// A guest has nothing to sign in to, and the callback is not called: the 1 is left from the
	// last case.
	auth.ManualSignIn([&] { calls++; }, eAccountType::GUEST);
	game.Step();
	EXPECT_EQ(calls, 1);
}

TEST_F(SignIn, AnAnswerNeverReachesTheNextCaller)
{
	std::string linked;
	// Both are asked before a frame has passed, so the second takes the place of the first.
	// Google's answer must neither call back nor store an id, otherwise the text would begin with
	// "google".
	auth.ManualSignIn([&] { linked = "google"; }, eAccountType::GOOGLE);
	auth.ManualSignIn([&] { linked += "apple " + auth.AppleUserID(); }, eAccountType::APPLE);
	game.Step(2);
	EXPECT_EQ(linked, "apple id");
	EXPECT_EQ(auth.GoogleUserID(), "");
}

TEST_F(SignIn, Forgetting)
{
	for (const auto& [type, provider] : providers)
	{
		// An empty callback is allowed.
		auth.ManualSignIn({}, type);
		game.Step();
	}
	// Google Play's id outlives the general clearing and has to be named to be forgotten.
	auth.Clear();
	EXPECT_EQ(auth.GoogleUserID() + auth.FacebookID() + auth.AppleUserID(), "");
	EXPECT_EQ(auth.GPGSUserID(), "id");
	auth.ClearUserID(eAccountType::GOOGLE_PLAY);
	EXPECT_EQ(auth.GPGSUserID(), "");
}

// The machine --------------------------------------------------------------------------------------------------------

TEST(Battery, OfTheMachineOrOfTheRecord)
{
	// The process id keeps runs at the same time out of each other's folders.
	const std::filesystem::path supplies = std::filesystem::temp_directory_path() / ("dravix-power-" + std::to_string(getpid()));
	// Builds a folder per supply with one value in each file, as Linux lays them out.
	const auto add = [&](const char* name, std::initializer_list<std::pair<const char*, const char*>> values) {
		std::filesystem::create_directories(supplies / name);
		for (const auto& [file, value] : values)
			std::ofstream(supplies / name / file) << value << '\n';
	};
	// The folder does not exist yet, so the record's values are used. Mains power and the battery
	// of a mouse do not change that.
	EXPECT_EQ(ReadBattery(supplies, { 0.5f, true }).level, 0.5f);
	add("AC", { { "type", "Mains" } });
	add("mouse", { { "type", "Battery" }, { "scope", "Device" }, { "capacity", "10" } });
	EXPECT_EQ(ReadBattery(supplies, { 0.5f, true }).level, 0.5f);
	// A battery of the machine itself wins over the record for both values: 83 becomes 0.83, and
	// discharging overrules the record's true.
	add("BAT0", { { "type", "Battery" }, { "capacity", "83" }, { "status", "Discharging" } });
	EXPECT_FLOAT_EQ(ReadBattery(supplies, { 0.5f, true }).level, 0.83f);
	EXPECT_FALSE(ReadBattery(supplies, { 0.5f, true }).isCharging);
	std::filesystem::remove_all(supplies);
}
