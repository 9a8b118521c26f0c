/*
 * Plays the goals a player works towards: daily quests, missions, the pass, events and login
 * calendars. The tests write progress straight into the account's data, call Renewal() so that
 * open screens take it up, and then claim through the buttons. Currencies, items and reward steps
 * are compared with values noted before the claim. Where an answer has to come from a server, a
 * ScriptedServer is given the reply before the tap that asks for it.
 */
#include "ShopPlayer.h"

#include "game/rules/Notices.h"
#include "game/state/ItemData.h"
#include "game/state/ServerTime.h"
#include "game/ui/event/GuerrillaPopups.h"
#include "game/ui/event/UIEventPopup.h"
#include "game/ui/lobby/bonus/EventSlots.h"
#include "game/ui/mission/UIQuestPopup.h"
#include "game/ui/shop/UIPassPopup.h"
#include "tests/support/game/Inspection.h"

TEST(Quests, SpareStampsAreWorthAFreshCard)
{
	Shopper player;
	GameInfo& info = player.Info();
	// Takes finished quests back to zero but leaves negative values as they are, so the notice
	// below can come from the stamp card alone.
	for (AchieveGroupData& quest : info.AchieveGroupInfoList.Look(10)->AchieveGroupList)
		quest.CurrentValue = std::min(quest.CurrentValue, 0); // nothing else waits
	AchieveStepData& track = info.AddAchieveStepData(11);
	track.Step = 4; // all three rewards have been taken
	// Six stamps fill a card, and three more have been collected since. Claiming must start a new
	// card that keeps these 3, and pays for its first two stamps at once.
	track.Value = 6 + 3;
	const int64_t gems = player.Gems();
	EXPECT_TRUE(IsShowQuestNotice(info));
	player.Tap("MainPopup/QuestBtn");
	player.Tap("kAllGetBtn");
	player.TakeRewards();
	EXPECT_EQ(player.Gems(), gems + 10) << "for the first two stamps of the new card";
	EXPECT_EQ(info.GetAchieveStepData(11).Value, 3);
	EXPECT_FALSE(IsShowQuestNotice(info));
}

TEST(Quests, FillTheTrackAsFarAsItHasRoomAndThenNeedAFreshOne)
{
	Shopper player;
	GameInfo& info = player.Info();
	// Completes the quests that are open. Those marked kClosed keep their mark, as overwriting it
	// would make them claimable.
	for (AchieveGroupData& quest : info.AchieveGroupInfoList.Look(10)->AchieveGroupList)
		if (quest.CurrentValue != AchieveGroupData::kClosed)
			quest.CurrentValue = quest.TableData->ClearValue;
	info.AddAchieveStepData(11).Value = 3;
	const int64_t gold = player.Gold(), gems = player.Gems();
	player.Tap("MainPopup/QuestBtn");
	// The card is not finished yet, so the tap on the greyed-out reset is answered with a message.
	player.Tap("kResetOffObj");
	player.WaitForText(Text("OnAck_QuestResetFail"));
	// The second half of the double tap must not claim another quest: gold may rise by 2000 once.
	// The claim also brings the card from 3 stamps to 4, which makes its second reward due.
	player.DoubleTap("kDailyFList/0/kGetBtn");
	player.TakeRewards();
	EXPECT_EQ(player.Gold(), gold + 2000);
	player.TapIn(player.Row("kProgressFList", 0), "kItemListSlot");
	player.TakeRewards();
	EXPECT_EQ(player.Gems(), gems + 10 + 20) << "for both that have been reached";
	// Six quests add six stamps to the first three, which makes 9. Six fill the card and complete
	// its 10 + 20 + 30 gems. The other three go onto a new card, where the first two stamps bring
	// 10 more.
	player.Tap("kAllGetBtn");
	player.TakeRewards();
	EXPECT_EQ(player.Gold(), gold + 2000 + 4000 + 6000 + 8000 + 10'000 + 12'000) << "a full card makes room for the others";
	EXPECT_EQ(player.Gems(), gems + 60 + 10) << "for the stamps";
	EXPECT_FALSE(player.CanTap("kAllGetBtn"));
	player.TakePicture("homework-done");
	player.Tap("kEventBtn");
	player.WaitFor<UIEventPopup>();
	EXPECT_TRUE(player.Sees("kMissionFList"));
	player.PressBack();
	player.WaitUntilGone<UIEventPopup>();

	// A full card whose rewards have been taken can be exchanged. The dialog has two ways out:
	// kYesBtn, which is followed by rewards and leaves the card without stamps, and ResetBtn,
	// which is followed by none and sets the step back to 1.
	info.AddAchieveStepData(11).Step = 4;
	info.AddAchieveStepData(11).Value = 6;
	FManager::Instance().Renewal();
	player.TakePicture("homework-card-full");
	player.Tap("kResetOnObj");
	player.Tap("QuestProgressResetPopup/kYesBtn");
	player.TakeRewards();
	EXPECT_EQ(info.GetAchieveStepData(11).Value, 0);

	info.AddAchieveStepData(11).Step = 4;
	FManager::Instance().Renewal();
	player.Tap("kResetOnObj");
	player.Tap("QuestProgressResetPopup/ResetBtn");
	player.WaitUntilGone<UIQuestProgressResetPopup>();
	EXPECT_EQ(info.GetAchieveStepData(11).Step, 1);
}

TEST(Missions, LeadFromTabToTab)
{
	Shopper player;
	player.Tap("MainPopup/MissionBtn");
	player.Tap("kMoveBtn");
	player.WaitUntil([] { return Stage().IsActiveUI(eScreen::CampaignStageListPopup); }, "the lessons");
	player.Settle();
	player.PressBack();
	// Finishes the missions in the slots up to 5 and puts the later ones at zero, so the next tab,
	// opened further down, has nothing done.
	for (AchieveGroupData& mission : player.Info().AchieveGroupInfoList.Look(20)->AchieveGroupList)
		mission.CurrentValue = mission.TableData->AchieveSlot <= 5 ? mission.TableData->ClearValue : 0;
	player.Info().AddAchieveStepData(20).Value = 1;
	FManager::Instance().Renewal();
	const int64_t invitations = player.Items(117001);
	player.DoubleTap("kGetBtn"); // one for all five, and for the box beside them
	player.TakeRewards();
	EXPECT_FALSE(player.Sees("kClaimBtn"));
	EXPECT_EQ(player.Items(117001), invitations + 2 + 5);
	player.TapText(Text("Ach_Name_2_2"));
	// The other tab keeps its own count: what was claimed on the first must not show up here,
	// neither in the row's gauge nor in the total.
	EXPECT_EQ(player.Read("kMissionFList/0/kGaugeUnit"), "0/1");
	EXPECT_EQ(player.Read("kProgressValueLabel"), Text("Mission_Done", 0, 5));
}

TEST(Pass, GivesLevelsForMissionsAndGemsAndRewardsForLevels)
{
	Shopper player(Account::Seasoned().Goods(eGOODSTYPE::TCOIN, 900));
	const PassData& pass = *player.Info().PassList.Look(1);
	player.Tap("MainPopup/kPassBtn");
	player.Tap("MissionTab");
	player.Tap("SeasonTab");
	const int64_t gold = player.Gold();
	AchieveGroupData& mission = player.Info().AchieveGroupInfoList.Look(602)->AchieveGroupList[0];
	// This mission's experience lifts the pass to level 2, the starting point for the purchase
	// below.
	mission.CurrentValue = mission.TableData->ClearValue;
	FManager::Instance().Renewal();
	player.Tap("kMissionFList/0/kGetBtn");
	player.TakeRewards();
	EXPECT_EQ(player.Gold(), gold + 5000);
	EXPECT_EQ(player.Read("kLevelLabel"), "02");

	const int64_t gems = player.Gems();
	player.Tap("kLevelUpBtn");
	// The slider is pulled to both ends to test its limits. The upper one is level 20, the lower
	// one is the next level, 3. One tap on plus then makes it 4, so the 500 gems pay for two
	// levels.
	player.Drag("kSlider", { 400, 0 });
	EXPECT_EQ(player.Read("kAfterLevelLabel"), "20");
	player.Drag("kSlider", { -400, 0 });
	player.Tap("PassLevelUpPopup/PlusBtn");
	EXPECT_EQ(player.Read("PassLevelUpPopup/BuyBtn/kTextLabel"), "500");
	// A purchase must go through once even if the button is hit twice, hence the exact check of
	// the gems.
	player.DoubleTap("PassLevelUpPopup/BuyBtn");
	player.WaitUntilGone<UIPassLevelUpPopup>();
	EXPECT_EQ(player.Gems(), gems - 500);

	player.Tap("PassTab");
	// A tap on the second row takes the normal rewards up to that level, so the step goes to 2.
	// The premium step stays at 0 until the upgrade, which then pays both rows up to level 4
	// without a further tap.
	player.TapIn(player.Row("kPassFList", 1), "kNormalSlot");
	player.TakeRewards();
	EXPECT_EQ(std::pair(pass.NormalRewardStep, pass.PremiumRewardStep), std::pair(2, 0));
	player.Tap("kPassUpgradeObj");
	player.Tap("PassUpgradePopup/kYesBtn");
	player.TakeRewards(); // at once
	EXPECT_EQ(std::pair(pass.NormalRewardStep, pass.PremiumRewardStep), std::pair(4, 4));
	EXPECT_FALSE(player.CanTap("kAllGetBtn"));

	// Ends the season while the page is still open. The level button has to notice this when it is
	// tapped and answer with a message in place of the purchase popup.
	player.Info().PassList.Look(1)->SeasonEndTime = GetCurrentServerTime(player.Info());
	player.Tap("kLevelUpBtn");
	player.WaitForText(Text("OnAck_TimeRefreshDesc"));
}

TEST(Pass, ClaimsAllInOneGo)
{
	Shopper player;
	for (const int group : { 601, 602 })
	{
		AchieveGroupData& mission = player.Info().AchieveGroupInfoList.Look(group)->AchieveGroupList[0];
		mission.CurrentValue = mission.TableData->ClearValue;
	}
	FManager::Instance().Renewal();
	const int64_t gold = player.Gold();
	player.Tap("MainPopup/kPassBtn");
	player.Tap("kAllGetBtn");
	player.TakeRewards();
	// A lower bound, because the pass rewards taken in the same go may contain gold as well.
	EXPECT_GE(player.Gold(), gold + 1000 + 5000) << "for a mission of the day and one of the season";
	// The order matters within the one tap: missions have to be claimed first, since their
	// experience is what makes the rewards up to level 2 available.
	EXPECT_EQ(player.Info().PassList.Look(1)->NormalRewardStep, 2) << "which their experience has reached";
	EXPECT_FALSE(player.CanTap("kAllGetBtn"));
}

TEST(Pass, RedDotsLeadToAMissionThatCanBeClaimed)
{
	Shopper player;
	EXPECT_FALSE(player.Sees("MainPopup/kPassNoticeObj"));
	AchieveGroupData& mission = player.Info().AchieveGroupInfoList.Look(602)->AchieveGroupList[0];
	mission.CurrentValue = mission.TableData->ClearValue;
	FManager::Instance().Renewal();
	player.Step();
	EXPECT_TRUE(player.Sees("MainPopup/kPassNoticeObj"));
	player.Tap("MainPopup/kPassBtn");
	player.Settle();
	player.TakePicture("pass-dots");
	// No level has been gained yet, so the dot belongs on the mission tab and not on the pass tab.
	// Claiming the mission turns this round: its own dot goes out and the one for the pass lights
	// up.
	EXPECT_FALSE(player.Sees("PassPopup/kPassNoticeObj"));
	EXPECT_TRUE(player.Sees("kMissionNoticeObj"));
	player.Tap("MissionTab");
	EXPECT_FALSE(player.Sees("kDailyNoticeObj"));
	player.Tap("SeasonTab");
	player.Tap("kMissionFList/0/kGetBtn");
	player.TakeRewards();
	EXPECT_FALSE(player.Sees("kSeasonNoticeObj"));
	EXPECT_TRUE(player.Sees("PassPopup/kPassNoticeObj")) << "it has brought a level";
}

TEST(Pass, TurnsThroughSeveralAndLeadsToAMissionsScreen)
{
	ScriptedServer server;
	Shopper player(server);
	GameInfo& info = player.Info();
	// Two passes with the same table row differ in experience alone. A level takes 100, so 700
	// shows as 07 and proves that the arrow has turned to the second one.
	for (const int exp : { 100, 700 })
	{
		PassData& pass = info.PassList.Add();
		pass.TableID = 1;
		pass.TableData = info.GameTable->FindPass(1);
		pass.SeasonEndTime = GetCurrentServerTime(info).AddDays(9);
		pass.Exp = exp;
	}
	AchieveGroupInfo& missions = info.AchieveGroupInfoList.Add();
	missions.GroupID = 602;
	// A mission without progress offers the way to its screen where a finished one would offer the
	// claim.
	missions.AchieveGroupList.emplace_back(info, 60258);
	player.Open<UIPassPopup>();
	player.Tap("kNextArrow");
	EXPECT_EQ(player.Read("kLevelLabel"), "07");
	// There is no third pass to turn to. The level-up effect must stay away too, because a higher
	// level on another page is not a level gained.
	EXPECT_FALSE(player.Sees("kNextArrow") || player.Sees("kLVUPEff"));
	player.Settle();
	player.TakePicture("pass-second");
	player.Tap("MissionTab");
	player.Tap("SeasonTab");
	player.TapText(Text("UI_GoThere"));
	player.WaitUntil([] { return Stage().IsActiveUI(eScreen::CampaignStageListPopup); }, "the stages");
}

TEST(Pass, StaysTrueWhileItsPageIsOpen)
{
	Shopper player(Account().Level(1).Goods(eGOODSTYPE::CASH, 1500)); // nothing recharges, so only the clock moves
	GameInfo& info = player.Info();
	info.PassList.Look(1)->Exp = 1500;
	player.Tap("MainPopup/kPassBtn");
	player.Tap("MissionTab");
	const auto timeLeft = [&] { return player.Read("kMissionFList/0/kTimeLabel"); };
	const std::string before = timeLeft();
	// Moves the clock ten minutes on. The wait afterwards gives the open page time to redraw its
	// label by itself, as nothing is tapped.
	player.Sleep(TimeSpan::FromSeconds(600));
	player.Wait(2);
	EXPECT_NE(timeLeft(), before);

	player.Tap("kLevelUpBtn");
	// At 100 experience per level, 1500 is level 15, and the popup proposes one more.
	EXPECT_EQ(player.Read("kAfterLevelLabel"), "16");
	// After 31 days the season is over. The open popup must drop the old 15 levels, or it would
	// promise level 16 for gems that raise the new season from its beginning.
	player.Sleep(TimeSpan::FromSeconds(31 * 86400));
	player.Wait(2);
	EXPECT_EQ(player.Read("kAfterLevelLabel"), "1") << "of the new season, which is what the gems buy";
}

TEST(Campaigns, OfTheSampleRunOnAnyDay)
{
	// The two years lie far apart, so a period in the sample that begins late or ends early is
	// found by one of them.
	for (const int year : { 2021, 2090 })
	{
		Player player({ .account = Account(), .now = DateTime(year, 1, 1) });
		const GameInfo& info = player.Info();
		for (const CheckTimeRow& period : info.GameTable->CheckTimes)
			EXPECT_TRUE(IsServerTimeInRange(info, period.ID)) << period.ID << " in " << year;
	}
}

TEST(Event, RunsOfflineButForItsBoxAndEndsWithANotice)
{
	Shopper player;
	Stage().DirectMoveUI(*player.Info().GameClientTable->FindBanner(2)); // the festival's
	player.WaitFor<UIEventPopup>();
	EXPECT_FALSE(player.Sees("kGachaTabObj"));

	const int64_t coins = player.Items(118001);
	// Five steps of progress make the mission claimable. It brings 20 coins and the purchase costs
	// 40, so the account has to own some beforehand.
	player.Info().AchieveGroupInfoList.Look(1101)->AchieveGroupList[0].CurrentValue = 5;
	FManager::Instance().Renewal();
	player.Tap("kAllGetBtn");
	player.TakeRewards();
	player.Tap("ShopTab");
	player.TapIn(player.Row("kShopFList", 2), "BuyBtn");
	player.Tap("ItemBuyPopup/kYesBtn");
	player.TakeRewards();
	EXPECT_EQ(player.Items(118001), coins + 20 - 40);

	const int64_t gems = player.Gems();
	// Enough for the first two rewards of the track. Tapping the second one pays both, 50 + 100.
	player.Info().AddAchieveStepData(1102).Value = 300;
	player.Tap("UseTab");
	player.Tap("kUseFList/1/kItemListSlot"); // takes the one before it, too
	player.TakeRewards();
	EXPECT_EQ(player.Gems(), gems + 50 + 100);

	// Puts the end one second into the past. The popup finds out at the next change of tab, and
	// closes once its notice has been confirmed.
	player.Info().EventList.Look(1)->EndTime = GetCurrentServerTime(player.Info()).AddSeconds(-1);
	player.Tap("StoryTab");
	player.Tap("MessagePopup/kOkBtn");
	player.WaitUntilGone<UIEventPopup>();
}

TEST(Event, ComesBackFromItsStory)
{
	Shopper player;
	player.Tap("MainPopup/kEventBtn");
	player.Tap("StoryTab");
	EXPECT_FALSE(player.Sees("kStoryFirstReadObj"));
	player.Tap("StoryFirstBtn");
	player.Tap("SkipBtn");
	player.Tap("StorySkipPopup/ConfirmBtn");
	player.WaitFor<UIEventPopup>();
	// Skipping counts as reading: the first part is marked as read and the second can be opened,
	// but it carries no mark of its own yet.
	EXPECT_TRUE(player.CanTap("StorySecondBtn"));
	EXPECT_TRUE(player.Sees("kStoryFirstReadObj"));
	EXPECT_FALSE(player.Sees("kStorySecondReadObj"));
	player.TakePicture("event_read");
}

// Writes the server's record of one event box. The stock is filled up with zeros to 20 slots: "1,
// 0" has one comma and gets 18 more. Doubled braces are how the format string spells a literal
// one.
static std::string Box(int number, std::string stock)
{
	while (std::ranges::count(stock, ',') < 19) // a record has 20 slots
		stock += ", 0";
	return Format(
		"'infos_': [{{'tid_': 1, 'endTM_': {{'tm_': 20990101000000000}}, 'rwdCnt_': {0}, 'rwdVals_': [{1}]}}]", number, stock);
}

// Wraps a reward of 5000 and the stock of box 1 after the draw into the reply to a draw.
static std::string Drawn(const std::string& stock)
{
	return "{'ack_': {'product_': {'log_': [{'goods_': [{'val_': 5000}]}]}}, 'rwd_': {" + Box(1, stock) + "}}";
}

TEST(Event, ABoxIsEmptiedAndTheNextOneOpened)
{
	ScriptedServer server;
	server.Answer(LobbyC2S::ReqEventReset, "{'event_': {" + Box(1, "1, 0, 1, 5, 5") + "}}");
	Shopper player(server);
	player.Info().ItemList.Add(ItemData(player.Info(), 118001)).Count = 30;
	player.Tap("MainPopup/kEventBtn");
	EXPECT_EQ(player.Read("kGachaFList/1/kRateLabel"), "0.0%");
	EXPECT_EQ(player.Read("kGachaFList/0/kRateLabel"), "1.8%"); // 1 of the 57 that are in stock
	// The first slot still holds its 1, so changing to the next box is refused. The draw below
	// answers with a 0 there, which brings up the stop message and makes the other, active change
	// button appear.
	player.Tap("kGachaSkipOffObj");
	player.WaitForText(Text("OnAck_EventGacha_ChangeError"));

	server.Answer(LobbyC2S::ReqEventRwdTake, Drawn("0, 0, 1, 5, 5"), 0.5f);
	player.DoubleTap("kGachaBtn");
	player.WaitForText(Text("OnAck_EventGachaStop"));
	player.TakeRewards();
	// The double tap may send only one draw; a second request would spend coins again.
	EXPECT_EQ(server.CountOf(LobbyC2S::ReqEventRwdTake), 1);
	player.Tap("kGachaSkipOnObj");
	player.Tap("MessagePopup/kNoBtn");

	// From here on the box is empty, so the second tap on the draw button must end in a message
	// and not in rewards.
	server.Answer(LobbyC2S::ReqEventRwdTake, Drawn("0"));
	player.Tap("kPlusBtn");
	player.Tap("kPlusTenBtn");
	EXPECT_EQ(player.Read("kMultiCurCntLabel"), "11");
	player.Tap("kGachaBtn");
	player.TakeRewards();
	player.Tap("kGachaBtn");
	player.WaitForText(Text("OnAck_EventGacha_GachaError"));
	// The stock of box 2 adds up to 1 + 3 + 6 + 20 + 30 = 60, the number that the progress text
	// shows as still complete.
	server.Answer(LobbyC2S::ReqEventRwdReset, "{" + Box(2, "1, 3, 6, 20, 30") + "}");
	player.Tap("kGachaSkipOnObj");
	player.WaitForText(Text("Event_Gacha_Progress", 2, 60, 60));
}

TEST(Event, AStoryPartOpensAtItsTimeOrOnItsConditions)
{
	Player player({ .account = Account().Level(5) });
	// A part opens when its time has come or when its conditions are met. At level 5, a rank of 10
	// opens with the past date but not with the later one, and a rank of 5 opens regardless.
	// Conditions joined by a slash must hold together: 5/6 fails on the 6.
	const std::tuple<const char*, const char*, const char*, bool> parts[] = { { "UnLock_Rank", "10", "2020010100", true },
		{ "UnLock_Rank", "10", "2027010100", false }, { "UnLock_Rank/UnLock_Rank", "5/6", "2027010100", false },
		{ "UnLock_Rank", "5", "2027010100", true }, { "", "", "2027010100", true } };
	// GetStoryLock() returns the reason for the lock, so an empty text means that the part is
	// open.
	for (const auto& [types, values, time, isOpen] : parts)
		EXPECT_EQ(GetStoryLock(player.Info(), types, values, time).empty(), isOpen) << values << " " << time;
	const std::string lock = GetStoryLock(player.Info(), "UnLock_Rank", "10", "2027010100");
	EXPECT_TRUE(lock.starts_with(Text("UnLock_Rank_Msg", 10))) << lock << ": ten of what?";
}

TEST(HotTime, ListsOneMissionOfAGroupAndClaimsIt)
{
	ScriptedServer server;
	Shopper player(server);
	GameInfo& info = player.Info();
	const DateTime now = GetCurrentServerTime(info);
	// Two missions of one group, with goals of 3 and 6. The list may show one at a time: first
	// that of slot 1, and after the claim that of slot 2 in the same row, which is why the gauge
	// then counts up to 6.
	for (const int slot : { 1, 2 })
		info.ServerData.HotTimeList.push_back(
			{ 9001, now.AddHours(-1), now.AddHours(5), 1, 3 * slot, slot, eREWARDTYPE::GOODS, 1, 50 });
	server.Answer(GlobalC2S::ReqGetAchieveInfo, "{'step_': {'infos_': [{'gid_': 9001, 'step_': 1, 'val_': 2}]}}");
	server.Answer(GlobalC2S::ReqAchieveRwdTake,
		"{'product_': {'log_': [{'goods_': [{'tp_': 1, 'val_': 50}]}],"
		"'pack_': [{'achv_': [{'step_': {'infos_': [{'gid_': 9001, 'step_': 2, 'val_': 2}]}}]}]}}");
	player.Tap("MainPopup/HotTimeBtn");
	player.Tap("MissionTab");
	EXPECT_FALSE(player.Sees("kMissionFList/1"));
	EXPECT_EQ(Inspect(player.Screen<UIGuerrillaEventPopup>()->Owner()), Flaws());
	player.TakePicture("hot-time-missions");
	player.Tap("kMissionFList/0/kGetBtn");
	player.TakeRewards();
	EXPECT_EQ(player.Read("kMissionFList/0/kGaugeUnit"), Text("Common_Count", 4, 6));

	// A server may ask for any deed.
	auto& row = *player.Row("kMissionFList", 0).FindInTree<UIHotTimeMissionListSlot>();
	// Maps each description to the first action that produced it. try_emplace leaves an existing
	// entry alone, so on a repeat same still points to the earlier action and the message can name
	// both.
	std::map<std::string, int> deeds;
	for (const CheckActionRow& action : info.GameTable->CheckActions)
	{
		row.UpdateSlot({ .CkActionID = action.ID, .ClearValue = 2, .RewardType = eREWARDTYPE::GOODS, .RewardIndex = 1 });
		const auto [same, isNew] = deeds.try_emplace(player.Read("kMissionFList/0/kDescLabel"), action.ID);
		EXPECT_TRUE(isNew) << action.ID << " reads like " << same->second << ": " << same->first;
	}
}

TEST(LoginCampaign, StampsTodayBeforeTheNextCalendarFollows)
{
	Shopper player;
	// The calendars are added with 2 before 1, and the order in which they open further down has
	// to follow the list and not the IDs.
	for (const int id : { 2, 1 })
		player.Info().GuerrillaLoginList.Add({ id, 4, player.Info().GameTable->FindGuerrillaLogin(id) });
	const auto stamps = [&] { return player.Sees("GuerrillaLoginPopup/kStampObj"); };
	player.Open<UIGuerrillaLoginPopup>([&](auto& popup) { popup.SetData(*player.Info().GuerrillaLoginList[0], true); });
	player.WaitUntil(stamps, "the stamp");
	// Back comes just as the stamp appears and must not close the calendar: its own close button
	// is still tapped after the wait.
	player.PressBack();
	player.Wait(1.5f);
	player.Tap("GuerrillaLoginPopup/CloseBtn");

	player.Tap("MainPopup/AttendanceBtn");
	for (const char* title : { "GuerrillaLogin_2", "GuerrillaLogin_1" })
	{
		player.WaitForText(Text(title));
		player.Tap("GuerrillaLoginPopup/CloseBtn");
	}
	// The daily bonus has its turn only after the last calendar of the list has been closed.
	player.WaitFor<UIDailyLoginBonusPopup>();
}
