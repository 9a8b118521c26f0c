/*
 * Checks which events and push topics reach the analytics service, and which download sizes are
 * reported as milestones. A recording service takes the place of the real one and is handed to the
 * manager, which then sends everything through it. What was already sent or reached lives in the
 * save data, so restarts and account changes are part of the tests.
 */
#include "game/services/AnalyticsManager.h"

#include "game/base/Application.h"
#include "game/services/AnalyticsService.h"
#include "game/title/DownloadMilestones.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

using enum eSAVETYPE;
using Texts = std::vector<std::string>;

namespace
{
struct RecordingAnalytics : LocalAnalytics
{
	Texts events;
	int requests = 0, failures = 0;

	void Send(const AnalyticsEvent& event) override { events.push_back(event.name); }
	TaskOf<bool> SetSubscribed(std::string topic, bool isSubscribed) override
	{
		requests++;
		co_await NextFrame();
		// Only the topic "noti" uses up failures, as the name is compared first. With 2 set, two
		// calls fail and the third goes through.
		if (topic == "noti" && failures-- > 0)
			co_return false;
		co_return co_await LocalAnalytics::SetSubscribed(topic, isSubscribed);
	}
};

RecordingAnalytics& Start(Player& player)
{
	auto service = std::make_unique<RecordingAnalytics>();
	// Taken before the move, since the manager owns the service afterwards. The reference is good
	// only until the service is replaced.
	RecordingAnalytics& recording = *service;
	AnalyticsManager::Instance().SetService(std::move(service));
	AnalyticsManager::Instance().LogEvent(eAnalyticsLogEvent::SHOP_OPEN, {}, false); // too early
	player.Await(AnalyticsManager::Instance().Initialize());
	return recording;
}
} // namespace

TEST(Analytics, AUniqueEventNeedsItsRowAndIsSentOncePerAccount)
{
	using enum eAnalyticsLogEvent;
	const auto logAll = [] {
		for (int round = 0; round < 2; round++)
		{
			AnalyticsManager::Instance().LogEvent(LOBBY_02_ENTER, {}, true);
			AnalyticsManager::Instance().LogEvent(LOBBY_02_ENTER, "unlisted", true);
		}
		AnalyticsManager::Instance().LogEvent(SHOP_BUY, "7", false);
	};
	Player player({ .account = Account() });
	// A pointer, because the restart brings a new service with its own list.
	const Texts* events = &Start(player).events;
	logAll();
	EXPECT_EQ(*events, (Texts{ "LOBBY_02_ENTER", "SHOP_BUY_7" }));

	player.Restart();
	events = &Start(player).events;
	logAll();
	// A change of account forgets which unique events were sent, so LOBBY_02_ENTER appears once
	// more.
	FSaveData::Instance().ChangeAccount();
	logAll();
	EXPECT_EQ(*events, (Texts{ "SHOP_BUY_7", "LOBBY_02_ENTER", "SHOP_BUY_7" }));
}

TEST(Analytics, PushTopicsFollowTheOptionsAndSurviveTwoFailures)
{
	using Topics = std::set<std::string>;
	Player player({ .account = Account(), .language = eLANGUAGE::JPN, .device = { .utcOffsetMinutes = -210 } });
	FSaveData& saved = FSaveData::Instance();
	AnalyticsManager& analytics = AnalyticsManager::Instance();
	Application::Instance().ServerType = eDravixServerType::LIVE;
	RecordingAnalytics& service = Start(player);
	player.Wait(16);
	EXPECT_EQ(service.topics, (Topics{ "lang_jp", "store_galaxy", "gmt_all" }));
	EXPECT_EQ(service.requests, 39 + 3);
	EXPECT_FALSE(analytics.CheckNeedSubscribeNew());

	saved.SetValue(PUSH_NIGHT, true);
	Application::Instance().ServerType = eDravixServerType::QA;
	// Three failures exhaust the attempts and leave the subscription due; two are made up for by
	// the third attempt.
	for (const int failures : { 3, 2 })
	{
		service.failures = failures;
		analytics.ReSubscribeFCM();
		player.Wait(16);
		EXPECT_EQ(analytics.CheckNeedSubscribeNew(), failures == 3);
	}
	// An offset of -210 minutes is -3.5 hours, cut towards zero to -3.
	EXPECT_EQ(service.topics, (Topics{ "lang_jp", "store_galaxy", "dev", "gmt_-3" }));

	saved.SetValue(PUSH_ANNOUNCE, true);
	analytics.ReSubscribeFCM();
	player.Wait(1);
	EXPECT_EQ(service.topics, Topics());
}

TEST(DownloadMilestones, GoOnAfterARestartAndEndWithTheFirstWholePatch)
{
	constexpr int64_t kMiB = 1 << 20;
	FSaveData saved;
	saved.SetValue(Bundle_CurSize, 600);
	// Starts from the 600 MiB already saved: 149 more make 749 and report nothing, 160 make 760
	// and pass 750, and 170 pass no further mark.
	DownloadMilestones resumed(saved, 900 * kMiB - 1);
	EXPECT_EQ(resumed.Reach(149 * kMiB), std::nullopt);
	EXPECT_EQ(resumed.Reach(160 * kMiB), 750);
	EXPECT_EQ(resumed.Reach(170 * kMiB), std::nullopt);
	DownloadMilestones::Finish(saved);
	EXPECT_EQ(DownloadMilestones(saved, 2000 * kMiB).Reach(1000 * kMiB), std::nullopt);
	// The size saved is the one at the last milestone, 760, and the total of 900 MiB less one byte
	// is kept as 899. The later tracker changes neither.
	EXPECT_EQ(saved.GetValueToInteger(Bundle_CurSize, 0), 760);
	EXPECT_EQ(saved.GetValueToInteger(Bundle_MaxSize, 0), 899);
}
