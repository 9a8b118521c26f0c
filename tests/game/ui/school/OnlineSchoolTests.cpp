// The school against the scripted server: joining, department work, failures, and notices that come at the worst moment.
#include "../../lobby/LobbyPlayer.h"
#include "tests/support/game/LivelySchool.h"

#include "game/protocol/ChattingMessages.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/ProductMessages.h"
#include "game/protocol/SchoolMessages.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/school/UISchoolPopup.h"
#include "game/ui/school/chat/UISchoolChatPopup.h"
#include "game/ui/school/club/ClubPopups.h"
#include "game/ui/school/departments/UISchoolDepartmentDetailPopup.h"
#include "game/ui/school/members/UISchoolManagementPopup.h"
#include "game/ui/school/raid/RaidPopups.h"
#include "game/ui/unit/UIUnitPopup.h"
#include "tests/support/game/OnlineSetup.h"
#include "tests/support/server/ScriptedServer.h"

// For refusals whose cause does not matter: the tests that use it expect just a message to confirm
// and a screen that recovers.
static constexpr uint64_t kSomeError = 110048;

// Logs in through the title screen and clears the popups away, then writes the level and goods
// straight into the game's state. As the lobby is already open by then, it has to be redrawn to
// match.
struct OnlineSchool : testing::Test
{
	OnlineSchool()
	{
		player.Tap("kBtnStart");
		player.WaitFor<UIMainPopup>();
		DismissPopups(player);
		info.UserData.Level = 24;
		info.UserData.Goods.fill(100'000);
		player.Screen<UIMainPopup>()->Renewal();
	}
	// Puts the school into the state directly, without asking the server, and then walks there by
	// taps. It has to be called from the lobby, where kSchoolObj is.
	void GoToClub(const char* button)
	{
		JoinLivelySchool(info);
		for (const char* path : { "kSchoolObj", "ClubBtn", button })
			player.Tap(path);
	}
	// Counts from the game's own idea of server time, so the result stays right after a test has
	// put the clock forward.
	std::string PackedTime(int minutesAhead) const
	{
		return std::to_string(ConvertDateTime(GetCurrentServerTime(info).AddMinutes(minutesAhead)));
	}
	// Plays a line of another member, with number as its place in the chat. The text is pasted
	// between single quotes as it is, so it must not contain one.
	void PushLine(int number, const std::string& text)
	{
		server.Push(ChattingS2C::NotiChatMessageClub,
			"{'com_': {'infos_': [{'uuid_': 501, 'name_': {'str_': 'Marigold'}, 'pos_': " + std::to_string(number) +
				", 'tm_': {'tm_': " + PackedTime(0) + "}, 'tpStr_': {'str_': '" + text + "'}}]}}");
		player.Wait(0.1f);
	}
	void Confirm() { player.Tap("MessagePopup/kOkBtn"); }
	// Reads the value of the field itself, so a test can tell what is left to be sent.
	std::string Typed() { return player.Find("SchoolChatPopup/kInputField")->Find<InputField>()->Value(); }

	// Declared before the player, who is set up with it. Destruction runs the other way round, so
	// the server is still there while the player goes.
	ScriptedServer server;
	Player player{ OnlineSetup(server) };
	GameInfo& info = player.Info();
};

// Follows one membership from search to expulsion. The player is number 77; Marigold has the
// higher grade, 3, and so must appear as the leader. The expulsion arrives while a line is half
// typed and has to end the typing and close whatever lies above the school's page.
TEST_F(OnlineSchool, JoinsChatsAndIsExpelledInMidSentence)
{
	const std::string club =
		"{'upClub_': 1, 'memCnt_': 2, 'com_': {'id_': 12, 'name_': {'str_': 'Owls'}, 'tag_': {'str_': 'OWL'}, "
		"'expLv_': {'lv_': 2}, 'opt_': {'lang_': 2}}}";
	server.Answer(SchoolC2S::ReqSchoolClubSearch, "{'clubs_': [" + club + "]}");
	server.Answer(SchoolC2S::ReqGetSchoolClubInfo, "{'clubs_': [" + club + "]}");
	server.Answer(SchoolC2S::ReqGetSchoolClubMemberInfo,
		"{'upMem_': 1, 'mems_': [{'com_': {'grade_': 1}, 'user_': {'base_': {'uuid_': 77}}},"
		"{'com_': {'grade_': 3}, 'user_': {'base_': {'uuid_': 501}, 'nick_': {'str_': 'Marigold'}}}]}");
	// The acknowledgement is followed by the notice of changed members, both for the club with id
	// 12 that the search returned.
	server.On(SchoolC2S::ReqSchoolClubJoinTry, [&] {
		server.Push(SchoolS2C::AckSchoolClubJoinTry, "{'clubID_': 12}");
		server.Push(SchoolS2C::NotiSchoolMemChange, "{'clubID_': 12}");
	});
	for (const char* path : { "kSchoolObj", "ClubBtn", "JoinTab", "kJoinNowBtn" })
		player.Tap(path);
	// Opening the tab has already sent a search. Two seconds later the gate is still closed, so
	// the join must be waiting rather than sent or dropped.
	player.Wait(2);
	EXPECT_EQ(server.CountOf(SchoolC2S::ReqSchoolClubJoinTry), 0) << "The search has closed the gate for five seconds.";
	player.WaitForText(Text("School_JoinApproved_Desc"));
	EXPECT_GT(info.SchoolInfoUpdateTime, GetCurrentServerTime(info)) << "Joining closes it again.";
	Confirm();
	DismissPopups(player);
	player.Tap("kSchoolObj");
	player.Tap("ClubBtn");
	EXPECT_EQ(player.Read("kLeaderLabel"), "Marigold");
	player.Tap("ChatBtn");
	player.WaitFor<UISchoolChatPopup>();
	PushLine(1, "We need to talk.");
	player.Type("kInputField", "About wh");
	player.TakePicture("school-online-chat");

	server.Push(SchoolS2C::NotiSchoolClubOut, "77");
	player.WaitForText(Text("Tbl_SchoolChatSystem_Desc_3", "Tester"));
	player.Settle();
	player.TakePicture("school-online-expelled");
	Confirm();
	player.Settle();
	EXPECT_EQ(FManager::Instance().GetLastActiveUI(), player.Screen<UISchoolPopup>());
	EXPECT_TRUE(player.Sees("SchoolPopup/kLock"));
	// A field that kept the focus would go on asking for text after its screen has gone.
	EXPECT_FALSE(player.GetWorld().Get<Input>().WantsText());
}

TEST_F(OnlineSchool, PupilsAreSentToWorkCollectedAndSentAgain)
{
	JoinLivelySchool(info);
	// The ids are fixed by hand because the scripted answers below name these pupils as 1 and 7.
	for (const int id : { 1, 7 })
		info.UnitList.Add(UnitData(info, id)).UnitUID = id;
	const std::string place = "'info_': {'tp_': 1, 'slot_': 1}";
	server.Answer(LobbyC2S::ReqDepartmentSlotOpen, "{'slot_': {" + place + "}}");
	// The thirty minutes count from here, when the text is put together, not from the request. The
	// Sleep below is long enough to use them up.
	server.Answer(LobbyC2S::ReqDepartmentSlotStart,
		"{'slots_': [{" + place + ", 'units_': [1, 7, 0, 0], 'playID_': 1, 'endTM_': " + PackedTime(30) + "}]}");
	// Hands the slot back empty, raises pupil 1 to level 2 and pays 40 of goods type 2, so that
	// both result popups have something to show.
	server.Answer(LobbyC2S::ReqDepartmentSlotEnd,
		"{'slot_': {'slots_': [{" + place + "}]}, 'units_': {'infos_': [{'tgt_': 1, 'exp_': {'lv_': 2}}]}," +
			"'rwd_': {'log_': [{'goods_': [{'tp_': 2, 'val_': 40}]}]}}");
	player.Tap("kSchoolObj");
	player.WaitFor("SchoolPopup");
	player.Settle();
	EXPECT_FALSE(player.CanTap("kAllCompleteBtn") || player.CanTap("kAllRestartBtn")) << "there is no work yet";
	player.TapText(Text("School_PhysicalTitle"));
	player.Tap("kOpenBtn");
	player.Tap("BuyConfirmPopup/OkBtn");
	for (const char* path : { "kTeamSetBtn", "kAutoSetBtn", "SchoolDepartmentDetailPopup/kStartBtn" })
		player.Tap(path);
	player.WaitFor("kCancelBtn");
	player.Settle();
	player.TakePicture("school-online-working");
	player.Tap("kSlotList/kCharSlotList");
	player.WaitFor<UIUnitPopup>();
	player.PressBack();
	player.WaitFor("kCancelBtn");
	// The end has to be noticed on the open page, where the collect button takes the place of the
	// cancel button.
	player.Sleep(TimeSpan::FromMinutes(30));
	player.WaitFor("kReciveBtn");

	player.PressBack();
	player.Tap("kAllCompleteBtn");
	for (const char* result : { "RewardUnitExpPopup/kCloseLabel", "RewardGetPopup/kCloseLabel" })
	{
		player.WaitFor(result);
		player.Settle();
		player.PressBack();
	}
	player.Tap("kAllRestartBtn");
	player.WaitForText(Text("OnAck_School_AllStartSuccess"));
	// One start from the page and one from the restart button. The single end shows that
	// collecting was not asked for twice.
	EXPECT_EQ(server.CountOf(LobbyC2S::ReqDepartmentSlotStart), 2);
	EXPECT_EQ(server.CountOf(LobbyC2S::ReqDepartmentSlotEnd), 1);
}

TEST_F(OnlineSchool, WorkIsCalledBackOnlyAfterAQuestion)
{
	info.UnitList.Add(UnitData(info, 1)).UnitUID = 1;
	// Still running for twenty minutes, so ending it now means calling the pupils back early.
	info.DepartmentSlotList.Add({ eDepartmentType::Physical, 1, { 1 }, GetCurrentServerTime(info).AddMinutes(20), 1, 101 });
	server.Answer(LobbyC2S::ReqDepartmentSlotEnd, "{'slot_': {'slots_': [{'info_': {'tp_': 1, 'slot_': 1}}]}}");
	player.Tap("kSchoolObj");
	player.TapText(Text("School_PhysicalTitle"));
	// Asks twice: No has to leave the work running, and only the second answer ends it. A request
	// sent in spite of No would bring the count to 2.
	for (const char* path : { "kCancelBtn", "MessagePopup/kNoBtn", "kCancelBtn", "MessagePopup/kLossBtn" })
		player.Tap(path);
	player.WaitFor("kTeamSetBtn");
	EXPECT_EQ(server.CountOf(LobbyC2S::ReqDepartmentSlotEnd), 1);
}

// Withdrawing works the first time. The second time the server refuses, because the school has
// already turned the player down. The local list must drop the application all the same, or the
// button would go on offering to withdraw it.
TEST_F(OnlineSchool, AppliesAndLearnsOfTheRefusalWhenWithdrawing)
{
	server.Answer(SchoolC2S::ReqSchoolClubSearch,
		"{'clubs_': [{'memCnt_': 2, 'com_': {'id_': 12, 'name_': {'str_': 'Owls'}, 'expLv_': {'lv_': 2}, 'opt_': {'open_': "
		"1}}}]}");
	server.Answer(SchoolC2S::ReqSchoolClubJoinTry, "{'clubID_': 12}");
	server.Answer(SchoolC2S::ReqSchoolClubJoinCancel, "{'clubID_': 12}");
	for (const char* path : { "kSchoolObj", "ClubBtn", "JoinTab", "kJoinBtn", "kJoinCancelBtn" })
		player.Tap(path);
	player.WaitForText(Text("OnAck_SchoolTestMessage_05"));
	server.Refuse(SchoolC2S::ReqSchoolClubJoinCancel, 111915);
	player.Tap("kJoinBtn");
	player.Tap("kJoinCancelBtn");
	player.WaitForText(Text("OnAck_School_RequestRejected"));
	Confirm();
	player.WaitFor("kJoinBtn");
	EXPECT_TRUE(info.JoinReqSchoolUIDList.empty());
}

TEST_F(OnlineSchool, BoostIsBoughtOnlyByWhoIsStillAnOfficer)
{
	JoinLivelySchool(info);
	info.SchoolData->SchoolAccountOptionList.clear();
	// Answers the purchase and then tells the members about it, naming 77 as a sponsor for 14
	// days, which is 20,160 minutes.
	server.On(ProductC2S::ReqStorePurchase, [&] {
		server.Push(ProductS2C::AckStorePurchase, "{}");
		server.Push(SchoolS2C::NotiSchoolSetActOptChange,
			"{'infos_': [{'tid_': 80100, 'mems_': {'uids_': [77]}, 'endTM_': {'tm_': " + PackedTime(14 * 24 * 60) + "}}]}");
	});
	player.Tap("kSchoolObj");
	player.TapText(Text("School_PhysicalTitle"));
	for (const char* path : { "kBoostObj", "BuyBtn", "ItemBuyPopup/kYesBtn" })
		player.Tap(path);
	EXPECT_EQ(player.Read("kNowSponsorLabel"), "Tester");

	player.Tap("BuyBtn");
	player.WaitFor("ItemBuyPopup/kBoostTex");
	player.Settle();
	player.TakePicture("school-online-boost");
	// The grade is lost while the question is open, so the right to buy has to be checked again
	// after Yes. The count stays at the 1 of the first purchase.
	server.Push(SchoolS2C::NotiSchoolClubMemberGradeSet, "{'infos_': [{'uid_': 77, 'val_': 1}]}");
	player.Wait(0.1f);
	player.Tap("ItemBuyPopup/kYesBtn");
	player.WaitForText(Text("OnAck_SchoolMembershipBuy"));
	EXPECT_EQ(server.CountOf(ProductC2S::ReqStorePurchase), 1);
}

TEST_F(OnlineSchool, BoostIsShownAsBoughtOnceAlsoIfItsNoticeComesFirst)
{
	JoinLivelySchool(info);
	info.SchoolData->SchoolAccountOptionList.clear();
	const auto tellMembers = [&] { server.Push(SchoolS2C::NotiSchoolSetActOptChange, "{'infos_': [{'tid_': 80100}]}"); };
	// Reverses the usual order: the notice comes at once and the acknowledgement half a second
	// later.
	server.On(ProductC2S::ReqStorePurchase, [&] {
		tellMembers();
		server.Push(ProductS2C::AckStorePurchase, "{'products_': {'log_': [{'goods_': [{'val_': 5}]}]}}", 0.5f);
	});
	player.Tap("kSchoolObj");
	player.TapText(Text("School_PhysicalTitle"));
	for (const char* path : { "kBoostObj", "BuyBtn", "ItemBuyPopup/kYesBtn" })
		player.Tap(path);
	player.WaitFor<UIRewardGetPopup>();
	player.Settle();
	player.PressBack();
	player.WaitUntilGone<UIRewardGetPopup>();
	player.Tap("kBoostObj");
	// This notice belongs to no purchase of the player's, so it must not open the reward popup
	// again.
	tellMembers(); // somebody else has bought one
	player.Wait(1);
	EXPECT_FALSE(player.Screen<UIRewardGetPopup>());
}

TEST_F(OnlineSchool, WhoIsExpelledWhileExpellingHearsOfHisOwnFate)
{
	// The request to expel somebody gets no answer of its own, just the news that 77 has been
	// expelled. Waiting for that answer must not hold back the message or the closing of the page.
	server.On(SchoolC2S::ReqSchoolClubOut, [&] { server.Push(SchoolS2C::NotiSchoolClubOut, "77"); });
	GoToClub("ClubManagementBtn");
	player.Tap(*player.Row("kMemberFList", 0).FindChild("ManageBtn"));
	player.Tap("DropdownBtn");
	player.TapText(Text("School_SchoolExile"));
	player.Tap("MessagePopup/kLossBtn");
	player.WaitForText(Text("Tbl_SchoolChatSystem_Desc_3", "Tester"));
	Confirm();
	player.WaitUntilGone<UISchoolManagementPopup>();
	EXPECT_TRUE(player.Sees("SchoolPopup/kLock"));
}

TEST_F(OnlineSchool, LineThatWasNotSentStaysInTheField)
{
	GoToClub("ChatBtn");
	// After a refusal the line must still be in the field, so that it can be sent again without
	// retyping.
	server.Refuse(ChattingC2S::ReqChatMessageClub, kSomeError);
	player.Type("kInputField", "Hello");
	player.Tap("SendBtn");
	player.TapText(Text("Confirm"));
	EXPECT_EQ(Typed(), "Hello");

	server.Answer(ChattingC2S::ReqChatMessageClub, "{}");
	player.Tap("SendBtn");
	player.WaitUntil([&] { return Typed().empty(); }, "the line to go");
	player.Type("kInputField", "Too soon");
	player.Tap("SendBtn");
	player.WaitForText(Text("OnAck_SchoolChatInputDelay"));
	EXPECT_EQ(Typed(), "Too soon");
	// The refused line and the delivered one. The third was stopped by the delay before it reached
	// the server.
	EXPECT_EQ(server.CountOf(ChattingC2S::ReqChatMessageClub), 2);
}

TEST_F(OnlineSchool, ChatFollowsNewLinesUnlessOlderOnesAreBeingRead)
{
	info.GameConfig.SchoolChatNormalMaxCnt = 20;
	GoToClub("ChatBtn");
	player.WaitFor<UISchoolChatPopup>();
	for (int line = 10; line < 35; line++)
		PushLine(line, "Line " + std::to_string(line));
	EXPECT_TRUE(player.SeesText("Line 34"));
	// Called for its effect alone: fetching row 8 scrolls the list away from its end, as somebody
	// reading older lines would.
	player.Row("kChatFListCustom", 8);
	const auto seen = player.ReadAll(*player.Find("kChatFListCustom"));
	for (int line = 35; line < 38; line++)
		PushLine(line, "Line " + std::to_string(line));
	EXPECT_EQ(player.ReadAll(*player.Find("kChatFListCustom")), seen);
}

// The grade changes under an open question and under an open tab. Grade 1 may not expel, so
// confirming sends nothing; going from 3 to 2 closes the settings and leads back to the members.
TEST_F(OnlineSchool, LostGradeSendsNothingMore)
{
	GoToClub("ClubManagementBtn");
	player.Tap(*player.Row("kMemberFList", 0).FindChild("ManageBtn"));
	player.Tap("DropdownBtn");
	player.TapText(Text("School_SchoolExile"));
	server.Push(SchoolS2C::NotiSchoolClubMemberGradeSet, "{'infos_': [{'uid_': 77, 'val_': 1}]}");
	player.Tap("MessagePopup/kLossBtn");
	player.Settle();
	EXPECT_FALSE(player.Sees("kMemberTypeListArrowObj"));
	EXPECT_EQ(server.CountOf(SchoolC2S::ReqSchoolClubOut), 0);

	server.Push(SchoolS2C::NotiSchoolClubMemberGradeSet, "{'infos_': [{'uid_': 77, 'val_': 3}]}");
	player.Tap("SchoolMemberDetailPopup/CloseBtn");
	player.Tap("SettingsTab");
	server.Push(SchoolS2C::NotiSchoolClubMemberGradeSet, "{'infos_': [{'uid_': 77, 'val_': 2}]}");
	player.WaitFor("kMemberRoot");
	player.Wait(0.3f);
	player.Tap("SettingsTab");
	player.WaitForText(Text("OnAck_SchoolOptionNotClick"));
}

TEST_F(OnlineSchool, TheNextRaidIsNotFoughtFromTheLastOnesPage)
{
	// The raid's id is the same both times, so the time of its end alone tells the next raid from
	// the last.
	const auto announce = [&](int minutes) {
		server.Push(GlobalS2C::NotiUpdateSchRaidInfo, "{'tid_': 900001, 'tm_': {'tm_': " + PackedTime(minutes) + "}}");
		player.Wait(0.1f);
	};
	announce(60);
	GoToClub("SchoolClubPopup/BattleBtn");
	player.WaitFor<UISchoolRaidInfoPopup>();
	// The page was opened for the raid that ended within the hour. The new one has a day left, yet
	// starting from the old page must be refused.
	announce(24 * 60);
	player.Tap("SchoolRaidInfoPopup/kStartBtn");
	player.WaitForText(Text("School_BattleTimeOverDesc"));
}

TEST_F(OnlineSchool, DisbandingAndRefusalsLeaveNoScreenStranded)
{
	server.Refuse(SchoolC2S::ReqGetSchoolRaidInfo, kSomeError);
	GoToClub("SchoolClubPopup/BattleBtn");
	// Confirming the error has to close the raid's page by itself; the taps that follow need the
	// club's page on top.
	player.TapText(Text("Confirm"));
	player.WaitUntilGone<UISchoolRaidInfoPopup>();

	for (const char* path : { "ClubManagementBtn", "SettingsTab", "kCustomMarkBtn" })
		player.Tap(path);
	player.Settle();
	// Arrives with the emblem editor open over two other pages. They must all go, and the editor
	// must switch off the multi-touch that it needs.
	server.Push(SchoolS2C::NotiSchoolClubDisband);
	player.WaitForText(Text("OnAck_SchoolTestMessage_12"));
	Confirm();
	player.Settle();
	EXPECT_EQ(FManager::Instance().GetLastActiveUI(), player.Screen<UISchoolPopup>());
	EXPECT_FALSE(player.GetWorld().Get<Input>().HasMultiTouch());
}
