// The school without a server: founding, the emblem editor, members, donations, chat and the raid.
#include "tests/support/game/LivelySchool.h"

#include "engine/widget/UIEvents.h"
#include "game/localserver/ClubLife.h"
#include "game/localserver/NetLocalSvr.h"
#include "game/rules/DepartmentLineUp.h"
#include "game/rules/Goods.h"
#include "game/rules/Growth.h"
#include "game/state/AchieveData.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "game/ui/school/UISchoolPopup.h"
#include "game/ui/school/chat/UISchoolChatPopup.h"
#include "game/ui/school/club/ClubPopups.h"
#include "game/ui/school/club/StorePopups.h"
#include "game/ui/school/club/UISchoolMissionPopup.h"
#include "game/ui/school/departments/DepartmentPopups.h"
#include "game/ui/school/departments/UISchoolDepartmentDetailPopup.h"
#include "game/ui/school/emblem/UISchoolMarkCustomPopup.h"
#include "game/ui/school/members/UISchoolClubJoinCreatePopup.h"
#include "game/ui/school/members/UISchoolManagementPopup.h"
#include "game/ui/school/members/UISchoolMemberDetailPopup.h"
#include "game/ui/school/raid/RaidPopups.h"
#include "game/ui/shop/Shopping.h"
#include "game/ui/team/UIBattleDetailPopup.h"
#include "tests/support/game/BattlePlayer.h"
#include "tests/support/game/Inspection.h"
#include "tests/support/game/NastyTexts.h"

#include <gtest/gtest.h>

#include <numbers>

using enum eSchoolChatType;
using enum eSchoolMemberType;

// Settles on both sides of the key press, so a test can call it straight after an action and read
// the screen straight after it. It presses once: where a question lies over a card, callers need
// it twice.
static void Back(Player& player)
{
	player.Settle();
	player.PressBack();
	player.Settle();
}

// Waits for the close label before pressing back, since an earlier press would go to whatever
// screen is still on top. The last wait keeps the caller's next tap from meeting the popup on its
// way out.
static void CloseRewards(Player& player)
{
	player.WaitFor("RewardGetPopup/kCloseLabel");
	Back(player);
	player.WaitUntilGone<UIRewardGetPopup>();
}

TEST(School, IsFoundedAndLivedInByTapsAlone)
{
	BattlePlayer player({ .account = Account::Seasoned(), .scene = "Lobby" });
	// Raised again to 600 further down, where a whole battle has to finish within one wait.
	player.patience = 30;
	// Taken before there is a school to speak of. The later checks read through this reference, so
	// they count on founding filling this same object rather than putting another in its place.
	const SchoolData& school = *player.Info().SchoolData;
	player.Tap("kSchoolObj");
	player.Tap("ClubBtn");
	// The space makes this name unacceptable: Create leaves the form open with a red dot at the
	// name. Without the space, the same name passes.
	player.Type("kClubNameUnit/kInputField", "Tea Drinkers");
	player.Type("kTagNameUnit/kInputField", "SIP");
	player.Tap("CreateBtn");
	player.WaitFor("kClubNameUnit/kRedDot");
	player.Type("kClubNameUnit/kInputField", "TeaDrinkers");
	// The doubled backslash puts a backslash and the letter n into the field, not a line break.
	// The saved notice must have a space in their place.
	player.Type("kNoticeUnit/kInputField", "Tea\\nat four");
	player.Tap("JoinCondiBtn");
	player.TapText(Text("School_StatePublicInv"));
	player.Tap("CreateBtn");
	player.WaitUntilGone<UISchoolClubJoinCreatePopup>();
	EXPECT_EQ(player.Read("HeaderBtn/kNameLabel"), "TeaDrinkers");
	EXPECT_EQ(school.NoticeDesc, "Tea at four");
	EXPECT_EQ(school.JoinType, eJoinCondiType::Invite);
	EXPECT_TRUE(player.Sees("kOpenObj"));
	EXPECT_FALSE(player.CanTap("kTimeSetBtn")) << "All work takes an hour.";

	player.Tap("ClubBtn");
	player.Tap("ClubManagementBtn");
	player.Tap("SettingsTab");
	player.Tap("SwitchMarkBtn");
	player.Tap("kCustomMarkBtn");
	player.Tap("CharacterTab");
	// Rows count from 0, so this is the sixth picture. The check after saving expects it as image
	// 306.
	player.Tap(player.Row("kCharFList", 5));
	// The drag has to survive saving: the emblem's centre is expected at -32 too, give or take 2
	// for the rounding between screen and emblem units.
	player.Drag("kBlockTex", { 0, -32 });
	player.Tap("SaveBtn");
	player.Tap("EditInfoBtn");
	EXPECT_EQ(school.SchoolMark.CustomImageID, 306);
	EXPECT_NEAR(GetEmblemCenter(school.SchoolMark, { 256, 320 }, { 200, 200 }).y, -32, 2);

	// Six seconds outlast the five for which, in the joining test against the scripted server, a
	// request keeps the gate closed.
	player.Sleep(TimeSpan::FromSeconds(6)); // the request gate
	player.Tap("ApplicantsTab");
	const int members = school.NowMember;
	player.Tap("ApplyBtn");
	EXPECT_EQ(school.NowMember, members + 1);
	Back(player);

	player.Tap("ChatBtn");
	player.Type("kInputField", "Welcome!");
	player.Tap("SendBtn");
	EXPECT_EQ(school.SchoolChatList.back().Text, "Welcome!");
	EXPECT_TRUE(player.SeesText("Welcome!"));
	Back(player);

	player.Tap("SchoolClubPopup/BattleBtn");
	player.Tap("SchoolRaidInfoPopup/kStartBtn");
	// Both settings must be in place before the battle starts. It then plays by itself and no tap
	// is needed until its end.
	FSaveData::Instance().SetValue(eSAVETYPE::BATTLE_AUTO, static_cast<int>(eBattleAutoType::FULL));
	FSaveData::Instance().SetValue(eSAVETYPE::BATTLE_CUT_SCENE_SKIP, true);
	const int64_t me = player.Info().UserData.UUID;
	// The wait below takes a ranking line with the player's id as the sign that the raid is over.
	// A line left from before would end that wait at once, so it is removed first.
	std::erase_if(player.Info().SchoolData->RankingList, [me](const SchoolRaidUserData& line) { return line.UserUID == me; });
	player.Tap("kAutoSetBtn");
	// Which of the two start buttons is shown depends on whether this battle costs anything, so
	// the test takes the one it sees.
	player.Tap(player.Sees("kStageStartBtn") ? "kStageStartBtn" : "kNoCostStartBtn");
	player.patience = 600;
	player.WaitUntil(
		[&] { return std::ranges::count(school.RankingList, me, &SchoolRaidUserData::UserUID) > 0; }, "the raid's end");
	player.WaitForWhatFollows();
	player.Tap("BackBtn");
	player.WaitFor<UISchoolRaidInfoPopup>();
}

// Back has two jobs here. With the cursor in a field it ends the typing and keeps the text;
// pressed again, it asks whether to drop the form. No returns to the form with the text intact,
// and kLossBtn gives it up.
TEST(School, BackKeyEndsTheTypingBeforeItClosesTheForm)
{
	Player player({ .account = Account::Seasoned() });
	player.Open<UISchoolClubJoinCreatePopup>();
	player.Type("kNoticeUnit/kInputField", "Tea at four");
	Back(player);
	EXPECT_TRUE(player.SeesText("Tea at four"));
	Back(player);
	player.Tap("MessagePopup/kNoBtn");
	EXPECT_TRUE(player.SeesText("Tea at four"));
	Back(player);
	player.Tap("MessagePopup/kLossBtn");
	player.WaitUntilGone<UISchoolClubJoinCreatePopup>();
}

// Sends raw presses to one spot instead of looking the button up twice. The second tap therefore
// lands on the same pixels even if the first has already put another button there, which is the
// case the callers are after.
static void DoubleTap(Player& player, const char* button)
{
	// Measured once, before the first press changes anything.
	const Rect pixels = player.GetWorld().Get<UIEvents>().PixelsOf(*player.WaitFor(button).Find<Widget>());
	const Vec2 middle(pixels.x + pixels.width / 2, pixels.y + pixels.height / 2);
	// With a tenth of a second down and a tenth up, the second press starts 0.2 seconds after the
	// first.
	for (int taps = 0; taps < 2; taps++)
	{
		player.GetWorld().Get<Input>().Press(0, middle);
		player.Wait(0.1f);
		player.GetWorld().Get<Input>().Release(0, middle);
		player.Wait(0.1f);
	}
	// Gives a second, unwanted action time to show its effect before the caller checks.
	player.Wait(1);
}

// Exact counts give a stray second tap away. Had it withdrawn the application, the list would hold
// 0 entries instead of 1; had it accepted the next applicant as well, the school would have grown
// by 2 instead of 1.
TEST(School, ADoubleTapNeitherWithdrawsAnApplicationNorAcceptsTwoPeople)
{
	Player player({ .account = Account::Seasoned() });
	player.Open<UISchoolClubJoinCreatePopup>();
	player.Tap("JoinTab");
	player.Settle();
	DoubleTap(player, "kJoinBtn");
	EXPECT_EQ(player.Info().JoinReqSchoolUIDList.size(), 1u);
	player.PressBack();

	// The player joins only now, because the first half needs somebody who still applies to
	// schools.
	JoinLivelySchool(player.Info());
	const int members = player.Info().SchoolData->NowMember;
	player.Open<UISchoolManagementPopup>();
	player.Tap("ApplicantsTab");
	player.Settle();
	DoubleTap(player, "ApplyBtn");
	EXPECT_EQ(player.Info().SchoolData->NowMember, members + 1);
}

// Members are initialised in the order of their declaration, so the player has to come first: the
// others are drawn from it. The constructor's body runs last and fills the school that the
// reference already points to, so the reference must stay valid through joining.
struct SchoolMember : testing::Test
{
	SchoolMember() { JoinLivelySchool(info); }

	Player player{ { .account = Account::Seasoned() } };
	GameInfo& info = player.Info();
	SchoolData& school = *info.SchoolData;
	const int64_t me = info.UserData.UUID;
};

// Sets the player's own grade and compares the actions offered for one card. A vice president may
// expel a plain member but do nothing to another vice president, and even a president gets nothing
// for the unknown id 999.
TEST_F(SchoolMember, GradesDecideWhatMayBeDoneToWhom)
{
	using enum eMemberAction;
	const struct
	{
		eSchoolMemberType mine;
		int64_t shown;
		// Compared as a vector, so the order in which the actions are offered counts too.
		std::vector<eMemberAction> actions;
	} cases[] = { { President, me, { SchoolDisband } }, { VicePresident, me, { SchoolQuit } }, { Member, kMember, {} },
		{ VicePresident, kMember, { SchoolExile } }, { VicePresident, kVice, {} }, { President, 999, {} },
		{ President, kVice, { ClassChangePresident, ClassChangeMember, SchoolExile } },
		{ President, kMember, { ClassChangePresident, ClassChangeVicePresident, SchoolExile } } };
	for (const auto& each : cases)
	{
		// Written into the member list anew in each round, so no case depends on the grade left by
		// the one before.
		school.FindMember(me)->MemberType = each.mine;
		EXPECT_EQ(GetMemberActions(info, each.shown), each.actions) << EnumName(each.mine) << " at " << each.shown;
	}
}

// Disbanding is tried three times: with others still in the school, alone but with the wrong
// capitals in the name, and alone with the exact name. Only the last try goes through.
TEST_F(SchoolMember, DisbandsOnlyAloneAndByTheExactName)
{
	player.Open<UISchoolPopup>();
	// The card lies over the school's page, whose lock can then be seen once the school is gone.
	player.Open<UISchoolMemberDetailPopup>([&](auto& card) { card.SetData(*school.FindMember(me)); });
	const auto disband = [&] {
		player.Wait(0.3f);
		player.Tap("DropdownBtn");
		player.TapText(Text("School_SchoolDisband"));
	};
	disband();
	player.WaitForText(Text("OnAck_SchoolTestMessage_09"));
	// The list and the separate head count are cut together; otherwise they would disagree about
	// whether the player is alone.
	school.MemberList.resize(1);
	school.NowMember = 1;
	disband();
	// Differs from BellRingers in its capitals alone. The refusal leaves the question open, so the
	// next name goes into the same field without choosing the action again.
	player.Type("kInput", "bellringers");
	player.Tap("kLossBtn");
	player.WaitForText(Text("OnAck_SchoolTestMessage_10"));
	player.Type("kInput", "BellRingers");
	player.Tap("kLossBtn");
	player.WaitFor("SchoolPopup/kLock");
	EXPECT_FALSE(player.Screen<UISchoolMemberDetailPopup>());
}

// One session runs through the president's powers, and the order matters: the hand-over takes the
// office away, so whatever needs it comes before, and only then can the player quit instead of
// having to disband.
TEST_F(SchoolMember, PresidentRenamesDeclinesExpelsHandsOverAndLeaves)
{
	player.Open<UISchoolPopup>();
	for (const char* path : { "ClubBtn", "ClubManagementBtn", "SettingsTab", "ChangeTagBtn" })
		player.Tap(path);
	player.Type("kInput", "DING");
	player.Tap("kPriceBtn");
	player.WaitForText(Text("OnAck_SchoolTestMessage_19"));
	EXPECT_EQ(player.Read("kManagementRoot/kTagLabel"), "DING");
	// The rename touched the tag; the name must have stayed as it was.
	EXPECT_EQ(school.SchoolName, "BellRingers");

	player.Tap("ApplicantsTab");
	const size_t applicants = school.JoinWaitMemberList.size();
	player.Tap("RefuseBtn");
	EXPECT_EQ(school.JoinWaitMemberList.size(), applicants - 1);

	player.Wait(0.3f);
	player.Tap("MemberTab");
	// Opens the card of the given row, picks the action, confirms it and waits for the toast. It
	// returns once the card is gone, so the next call finds the member list uncovered.
	const auto act = [&](int row, const char* action, const std::string& toast) {
		player.Tap(*player.Row("kMemberFList", row).FindChild("ManageBtn"));
		player.Tap("DropdownBtn");
		player.TapText(Text(action));
		player.Tap("MessagePopup/kLossBtn");
		player.WaitForText(toast);
		player.WaitUntilGone<UISchoolMemberDetailPopup>();
	};
	// Row 0 serves twice: with Tomo expelled, Juniper has moved up into his place.
	act(0, "School_SchoolExile", Text("OnAck_SchoolTestMessage_17", "Tomo"));
	act(0, "School_ClassChangePresident", Text("OnAck_SchoolTestMessage_14", "Juniper"));
	EXPECT_TRUE(player.Sees("kManagementLockObj"));
	// The player's own row. He is no longer president, so his card offers quitting.
	act(3, "School_SchoolQuit", Text("OnAck_SchoolTestMessage_11"));
	EXPECT_TRUE(player.Sees("SchoolPopup/kLock"));
}

// Text that has been typed but not saved must live through a change of tab. It is looked for in
// the field first and in the school's data only after EditInfoBtn, so losing it and failing to
// save it show up as different failures.
TEST_F(SchoolMember, WhatThePresidentWritesOutlivesALookAtTheMembers)
{
	player.Open<UISchoolManagementPopup>();
	player.Tap("SettingsTab");
	player.Type("kIntroUnit/kInputField", "Bells before breakfast");
	player.Tap("MemberTab");
	player.Wait(0.5f);
	player.Tap("SettingsTab");
	EXPECT_TRUE(player.SeesText("Bells before breakfast"));
	player.Tap("EditInfoBtn");
	player.WaitUntil([this] { return school.IntroDesc == "Bells before breakfast"; }, "the introduction to be saved");
	// One press has to be enough now: a question about unsaved text would keep the page open and
	// fail the wait that follows.
	Back(player);
	player.WaitUntilGone<UISchoolManagementPopup>();
}

TEST_F(SchoolMember, BoostIsNeitherOfferedNorPaidForWithoutAServer)
{
	// Without this, a boost that is already running could change what the pages show.
	school.SchoolAccountOptionList.clear();
	// A copy, not a reference, so the comparison at the end can notice a payment.
	const auto goods = info.UserData.Goods;
	player.Open<UISchoolDepartmentPopup>([](UISchoolDepartmentPopup& page) { page.SetData(eDepartmentType::Physical); });
	EXPECT_FALSE(player.Sees("kBoostObj"));
	player.Open<UISchoolMembershipPopup>();
	EXPECT_EQ(player.Read("kBoostSlot/kPriceUnit"), Text("UI_OnlineOnly"));
	EXPECT_FALSE(player.CanTap("kBoostSlot/BuyBtn"));
	const StoreRow& boost = *info.GameTable->FindStore(eStoreMainType::Etc, eStoreSubType::Etc_SchoolMembership);
	// The button cannot be tapped, so the purchase is started directly to show that it refuses by
	// itself as well. The row is passed as a parameter because a capture would live in the
	// temporary lambda, which is gone at the end of this statement, whether or not the coroutine
	// has finished.
	player.Await([](const StoreRow& row) -> Task { co_await BuyProduct_Shop(row, 1, {}); }(boost));
	player.WaitForText(Text("Msg_Offline_NotForSale"));
	EXPECT_EQ(info.UserData.Goods, goods);
}

// Fills the gauge by hand, so that a reward is waiting. The first tap on the heart must then be
// refused, and after the reward has been taken the same tap must count.
TEST_F(SchoolMember, HeartRewardMustBeTakenBeforeTheNextHeart)
{
	const AchieveRow& reward = *info.GameTable->FindAchieve(70270);
	// The step is added only where the account has none yet; the next line then finds one in
	// either case and raises it to the value that earns the reward.
	if (!info.AchieveStepList.Look(reward.GroupID))
		info.AchieveStepList.Add(AchieveStepData(info, reward.GroupID, 0));
	info.AchieveStepList.Look(reward.GroupID)->Value = reward.ClearValue;
	player.Open<UISchoolChatPopup>();
	player.Tap("LikeBtn");
	player.WaitForText(Text("OnAck_SchoolTestMessage_24"));
	player.Tap("HeartGaugeBtn");
	CloseRewards(player);
	EXPECT_FALSE(player.Sees("kRewardOnSpr"));
	player.Tap("LikeBtn");
	EXPECT_EQ(school.SchoolChatList[3].HeartMemberList.size(), 2u);
}

TEST(School, UnfinishedMissionsLeadToTheirScreens)
{
	using enum eScreen;
	Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
	JoinLivelySchool(player.Info());
	// Missions without progress are unfinished, which is when their rows offer the button that
	// leads to a screen.
	for (SchoolAchieveGroupData& mission : player.Info().SchoolData->SchoolAchieveGroupList)
		mission.CurrentValue = 0;
	player.Tap("kSchoolObj");
	player.Tap("ClubBtn");
	// Rows and screens advance together: row 0 must lead to the chat, 1 to the donations, 2 to the
	// raid and 3 to the campaign's stages. Reordering either side alone breaks the test.
	int row = 0;
	for (const eScreen next : { SchoolChatPopup, SchoolDonationPopup, SchoolRaidInfoPopup, CampaignStageListPopup })
	{
		player.Tap("SchoolClubPopup/MissionBtn");
		player.Tap(Format("kMissionFList/{0}/kMoveBtn", row++));
		player.WaitUntil([&] { return player.TopScreen() == next; }, EnumName(next));
		// Returns to the club's page, where the next round looks for the mission button.
		Back(player);
	}
}

TEST_F(SchoolMember, LineUpListIsSortedAndFiltered)
{
	OpenDepartments(info);
	player.Open<UISchoolDepartmentPopup>([](auto& page) { page.SetData(eDepartmentType::Research); });
	player.Tap("kTeamSetBtn");
	// Looks the row up afresh at each call, since sorting and filtering put another pupil into it.
	const auto first = [&] { return player.Row("kUnitFList", 0).Find<UICharListSlot>()->Unit; };
	const UnitRef strongest = first();
	player.Tap("kOrderToggle");
	EXPECT_NE(first(), strongest);
	EXPECT_FALSE(first()->IsDepartmentEquipUnit(info)) << "Busy pupils come last in either order.";
	player.Tap("kFilterToggle");
	player.TapText(Text("UI_SortLevel"));
	player.Tap("SortFilterPopup/ConfirmBtn");
	player.WaitFor("kFilterToggle/On");
	// The order is still reversed from the toggle above, so sorting by level brings the lowest to
	// the top.
	EXPECT_EQ(first()->Level, 1);
}

// Three donations are made with two taps, and the allowance must renew itself while the page stays
// open. The levels are set by hand so that the bonus is known: 25 in the last place makes 20, 40
// and 60 coins into 25, 50 and 75.
TEST_F(SchoolMember, DonatesItsWayThroughTheSeries)
{
	constexpr int kCoins = static_cast<int>(eGOODSTYPE::SCHOOL);
	school.DepartmentTopLevel = { 0, 0, 0, 25 }; // the one that makes donations worth more
	school.DepartmentTotalLevel = {};
	school.SchoolAccountOptionList.clear(); // the membership adds to it
	// Far more than the 30,000 that the three donations cost together.
	info.UserData.Goods[0] = 200'000;
	player.Open<UISchoolClubPopup>();
	player.Tap("DonationBtn");
	const int64_t coins = GetHaveCount(info, eREWARDTYPE::GOODS, kCoins);
	EXPECT_EQ(player.Read("kGoldUnit/kRemainLabel"), Text("School_GoldDonationCnt", 3, 3));
	// The first tap makes the donations of 5,000 and 10,000 in one go, and the second makes the
	// third for 15,000.
	for (const int64_t price : { 5'000 + 10'000, 15'000 }) // the first two are small change for him
	{
		const int64_t gold = GetHaveCount(info, eREWARDTYPE::GOODS, 0);
		player.Tap("kGoldUnit/kDonationBtn");
		player.Settle();
		EXPECT_EQ(gold - GetHaveCount(info, eREWARDTYPE::GOODS, 0), price);
	}
	EXPECT_EQ(GetHaveCount(info, eREWARDTYPE::GOODS, kCoins) - coins, 25 + 50 + 75) << "a quarter more than 20, 40 and 60";
	EXPECT_TRUE(player.Sees("kGoldUnit/kDonationCompleteObj") && !player.Sees("kDonationNoticeObj"));
	// The page is not reopened: it has to notice the new day by itself and go back to 3 of 3.
	player.Sleep(TimeSpan::FromDays(1));
	player.Wait(2);
	EXPECT_EQ(player.Read("kGoldUnit/kRemainLabel"), Text("School_GoldDonationCnt", 3, 3)) << "on the page that has stayed open";
}

TEST_F(SchoolMember, ClaimsEveryReachedStepAtOnceButNoMissionWithoutOffice)
{
	// A plain member may take the rewards of reached steps but not settle a mission for the
	// school.
	school.FindMember(me)->MemberType = Member;
	player.Open<UISchoolMissionPopup>();
	player.Tap("kGetBtn");
	player.WaitForText(Text("OnAck_SchoolMissionGetBtn"));
	EXPECT_FALSE(school.SchoolAchieveGroupList[1].bReward);
	// Read after the refused mission, so the difference holds the step rewards alone: 100 and 200
	// from a single tap.
	const int64_t coins = GetHaveCount(info, eREWARDTYPE::GOODS, 2);
	player.Tap("SchoolMissionPopup/kRewardList");
	player.WaitFor<UIRewardGetPopup>();
	EXPECT_EQ(GetHaveCount(info, eREWARDTYPE::GOODS, 2) - coins, 100 + 200);
}

TEST_F(SchoolMember, GivesAHeartOnceAndBuysAnEmoticon)
{
	// Enough to pay for the emoticon bought further down.
	info.UserData.Goods[2] = 500;
	player.Open<UISchoolChatPopup>();
	player.Tap("kHeartMoveObj");
	player.Tap("LikeBtn");
	EXPECT_FALSE(player.Sees("kHeartMoveObj"));
	player.Tap("LikeBtn");
	player.WaitForText(Text("OnAck_SchoolTestMessage_22"));
	// Still two after the refused second tap, so one person's heart is not entered twice.
	EXPECT_EQ(school.SchoolChatList[3].HeartMemberList.size(), 2u);

	const int last = static_cast<int>(info.GameClientTable->SchoolChatEmoticons.size()) - 1;
	player.Tap("EmoteBtn");
	player.Wait(0.5f);
	player.Tap(player.Row("kEmoteFList", last));
	player.Tap("ItemBuyPopup/kYesBtn");
	CloseRewards(player);
	// The same tap that offered the emoticon for sale now sends it, since it is owned.
	player.Tap(player.Row("kEmoteFList", last));
	EXPECT_EQ(static_cast<int>(school.SchoolChatList.back().ValueID), 100);
	player.WaitUntil([&] { return !player.Sees("kEmoteRoot"); }, "the emoticons to close");
}

// Puts each nasty text into the names, notices and chat lines of a school and opens the screens
// that show them. Markup may appear only as plain characters, and the sign that reverses the
// writing direction must not reach a label at all.
TEST_F(SchoolMember, OtherPeoplesWordsNeitherColourNorBreakAScreen)
{
	// Closes the screen at its end, so the reference handed in must not be used afterwards.
	const auto check = [&](FComponent& screen) {
		// A sponsor's label reads markup, for the grey of one who left: its ellipsis and a "{0}" in a name count as flaws.
		Flaws flaws = Inspect(screen.Owner());
		std::erase_if(flaws, [](const std::string& flaw) { return flaw.find("SponsorLabel") != std::string::npos; });
		EXPECT_EQ(flaws, Flaws());
		for (const Label* label : screen.Owner().FindAllInTree<Label>())
		{
			// A plain label shows the colour tag as it was typed, which is harmless. A label that
			// reads markup must not contain it, or a stranger could colour the screen.
			EXPECT_TRUE(label->IsPlain() || label->Text().find("[FF0000]") == std::string::npos) << label->Owner().Path();
			EXPECT_EQ(label->Text().find("\u202E"), std::string::npos) << label->Owner().Path();
		}
		Back(player);
	};
	// The language and the emblem are given odd values as well, so the screens have to cope with
	// these and the texts at the same time.
	school.Language = static_cast<eLANGUAGE>(77);
	school.SchoolMark = { true, 9999, 9999, 30, -30, 9, -1 };
	for (const auto& [name, text] : NastyTexts())
	{
		SCOPED_TRACE(name);
		school.SchoolName = school.SchoolTag = school.IntroDesc = school.NoticeDesc = text;
		for (SchoolMemberData& member : school.MemberList)
			member.UserName = text;
		// Clears the lines of the previous text, so that a failure belongs to the one named in the
		// trace.
		school.SchoolChatList.clear();
		for (const eSchoolChatType type : { CHAR, SYSTEM, CLUB_EVENT, static_cast<eSchoolChatType>(9) })
			Say(info, kMember, type, text, type == SYSTEM ? 1 : 5);
		check(player.Open<UISchoolChatPopup>());
		check(player.Open<UISchoolClubPopup>());
		check(player.Open<UISchoolManagementPopup>());
		check(player.Open<UISchoolInfoPopup>([&](auto& card) { card.SetData(school); }));
		check(player.Open<UISchoolMembershipPopup>());
		check(player.Open<UISchoolMemberDetailPopup>([&](auto& card) { card.SetData(*school.FindMember(kMember)); }));
	}
}

// Shows the texts in batches of four, so that each one is on screen when the page is inspected.
// Ten texts, for example, would make batches of 4, 4 and 2.
TEST_F(SchoolMember, OtherPeoplesWordsFitIntoListsAndQuestions)
{
	const auto check = [&](Object& shown) {
		EXPECT_EQ(Inspect(shown), Flaws());
		Back(player);
	};
	constexpr size_t kRows = 4; // that show without scrolling
	const auto texts = NastyTexts();
	// A copy taken before the school is altered; the search results are made from it and then get
	// their nasty names.
	const SchoolData club = school;
	for (size_t first = 0; first < texts.size(); first += kRows)
	{
		school.RankingList.clear();
		school.JoinWaitMemberList.clear();
		info.SearchSchoolList.clear();
		for (size_t i = first; i < std::min(first + kRows, texts.size()); i++)
		{
			const auto& [name, text] = texts[i];
			SCOPED_TRACE(name);
			// Built from the text's index, so no two people in the lists share an id.
			const auto uid = static_cast<int64_t>(700 + i);
			school.JoinWaitMemberList.push_back(MakeMember(info, uid, text, eSchoolMemberType::None));
			school.RankingList.emplace_back(school.JoinWaitMemberList.back()).RaidDmg = 100;
			SchoolData& found = info.SearchSchoolList.emplace_back(club);
			found.SchoolName = found.SchoolTag = text;

			school.FindMember(kMember)->UserName = text;
			player.Open<UISchoolMemberDetailPopup>([&](auto& card) { card.SetData(*school.FindMember(kMember)); });
			player.Tap("DropdownBtn");
			player.TapText(Text("School_SchoolExile"));
			player.Settle();
			Flaws flaws = Inspect(*player.Find("MessagePopup"));
			std::erase_if(flaws, [](const std::string& flaw) { return flaw.find("{0}") != std::string::npos; }); // it is his name
			EXPECT_EQ(flaws, Flaws());
			// The first press closes the question, the second the card beneath it.
			Back(player);
			Back(player);
		}
		// Opened after the inner loop, when the lists hold the whole batch.
		check(player.Open<UISchoolRaidInfoPopup>().Owner());
		UISchoolManagementPopup& management = player.Open<UISchoolManagementPopup>();
		player.Tap("ApplicantsTab");
		player.Settle();
		check(management.Owner());
		UISchoolClubJoinCreatePopup& search = player.Open<UISchoolClubJoinCreatePopup>();
		player.Tap("JoinTab");
		player.Settle();
		check(search.Owner());
	}
}

TEST_F(SchoolMember, EmblemFollowsTwoFingersAndTheWheel)
{
	// Filled by the callback when the editor saves, so it has to outlive the editor and means
	// nothing before SaveBtn.
	SchoolMarkData saved;
	player.Open<UISchoolMarkCustomPopup>(
		[&](auto& editor) { editor.SetData(school.SchoolMark, [&](const SchoolMarkData& mark) { saved = mark; }); });
	Input& input = player.GetWorld().Get<Input>();
	const Rect view = player.GetWorld().Get<UIEvents>().PixelsOf(*player.Find("kBlockTex")->Find<Widget>());
	const Vec2 middle(view.x + view.width / 2, view.y + view.height / 2);
	// Finger 0 stays in the middle while finger 1 goes from 50 pixels to the right of it to 150
	// above. The waits let the editor see the start, the move and the end as separate moments.
	input.Press(0, middle);
	input.Press(1, middle + Vec2(50, 0));
	player.Wait(0.1f);
	input.Move(1, middle + Vec2(0, 150)); // a quarter turn against the clock, and 100 pixels wider
	player.Wait(0.1f);
	input.Release(0, middle);
	input.Release(1, middle + Vec2(0, 150));
	player.Wait(0.1f);
	// The wheel acts where the pointer is, so the pointer is brought over the emblem first.
	input.Move(Input::kHover, middle);
	input.Scroll({ 0, 3 });
	player.Wait(0.1f);
	player.TakePicture("school-emblem");
	player.Tap("SaveBtn");
	// Angles grow with the clock and stay within one turn, so a quarter turn against it reads as 2
	// pi - pi / 2 = 1.5 pi.
	EXPECT_NEAR(saved.CustomRot, 1.5 * std::numbers::pi, 0.001);
	// The 100 pixels between the fingers add 0.2, and three notches of the wheel add 0.1 each.
	EXPECT_NEAR(saved.CustomScale, 1 + 0.2 + 0.3, 0.001);
	EXPECT_NEAR(saved.CustomPosX, 0.5 - 100 / (1.5 * 320), 0.001);
	player.WaitUntil([&] { return !input.HasMultiTouch(); }, "multi-touch to end");
}

// Covers turning with a mouse. The drag keeps its distance of 100 pixels from the middle and gives
// 90 degrees; three notches with Shift held give 10 each, so 120 in all. The scale must stay
// exactly 1, as the wheel alone would have changed it.
TEST_F(SchoolMember, EmblemTurnsWithTheRightButtonAndWithShift)
{
	SchoolMarkData saved;
	player.Open<UISchoolMarkCustomPopup>(
		[&](auto& editor) { editor.SetData(school.SchoolMark, [&](const SchoolMarkData& mark) { saved = mark; }); });
	Input& input = player.GetWorld().Get<Input>();
	const Rect view = player.GetWorld().Get<UIEvents>().PixelsOf(*player.Find("kBlockTex")->Find<Widget>());
	const Vec2 middle(view.x + view.width / 2, view.y + view.height / 2);
	input.Press(Input::kRightButton, middle + Vec2(0, 100));
	player.Wait(0.1f);
	input.Move(Input::kRightButton, middle + Vec2(100, 0)); // a quarter turn with the clock
	player.Wait(0.1f);
	input.Release(Input::kRightButton, middle + Vec2(100, 0));
	input.Move(Input::kHover, middle);
	input.KeyDown(eKey::Shift);
	input.Scroll({ 0, 3 });
	player.Wait(0.1f);
	// Released only after the wait, so Shift still counts as held when the scrolling is handled.
	input.KeyUp(eKey::Shift);
	player.Tap("SaveBtn");
	EXPECT_NEAR(ToDegrees(saved.CustomRot), 90 + 30, 1);
	EXPECT_EQ(saved.CustomScale, 1);
}

// Opens three houses, sends pupils to work and lets a day pass before restarting the game. The
// running work therefore has to come back from the save and be found finished.
TEST(School, PupilsWorkInTheHousesOverNightAndARestart)
{
	Player player({ .account = Account::Seasoned().With(JoinLivelySchool), .scene = "Lobby" });
	player.Tap("kSchoolObj");
	player.Tap("ActivityBtn"); // the padlocks below a house
	player.WaitFor("kOpenBtn");
	Back(player);
	for (const char* house : { "School_PhysicalTitle", "School_ResearchTitle", "School_CheeringTitle" })
	{
		player.TapText(Text(house));
		for (const char* path : { "kOpenBtn", "BuyConfirmPopup/OkBtn", "kTeamSetBtn", "kAutoSetBtn" })
			player.Tap(path);
		player.Tap("SchoolDepartmentDetailPopup/kStartBtn");
		// The cancel button is the sign that the work is running.
		player.WaitFor("kCancelBtn");
		player.Settle();
		player.TakePicture(std::string("school-work-") + house);
		Back(player);
	}
	player.TakePicture("school-work-map");
	player.Sleep(TimeSpan::FromDays(1));
	player.Restart();
	player.Tap("kSchoolObj");
	player.WaitFor("kMapListSlot/kNoticeObj");
	player.Tap("kAllCompleteBtn");
	// Two results follow one another, first the experience and then the goods, and each needs its
	// own press of back.
	player.WaitFor("RewardUnitExpPopup/kCloseLabel");
	player.TakePicture("school-work-exp");
	Back(player);
	player.WaitFor("RewardGetPopup/kCloseLabel");
	player.TakePicture("school-work-rewards");
	Back(player);
	EXPECT_FALSE(player.Sees("kMapListSlot/kNoticeObj"));
	player.Tap("kAllRestartBtn");
	player.WaitForText(Text("OnAck_School_AllStartSuccess"));
	for (const auto& slot : player.Info().DepartmentSlotList)
		EXPECT_TRUE(slot->EndTime.IsSet()) << slot->TableID;
	// Without this count, the loop above would also pass on an empty list.
	EXPECT_EQ(player.Info().DepartmentSlotList.size(), 3u);
}

TEST_F(SchoolMember, OnlyWholeAndFreeLineUpsRestart)
{
	OpenDepartments(info);
	// Finds a free pupil of the wanted kind. Because && stops at the first false condition, skip
	// counts down for matching pupils only: 0 gives the first match and 1 the second. Without a
	// match the result is -1.
	const auto pupil = [&](bool isMonday, size_t skip = 0) {
		for (const UnitRef& unit : info.UnitList)
			if (!unit->IsDepartmentEquipUnit(info) && (unit->TableData->Disposition == eUnitDispositionType::Mon) == isMonday &&
				skip-- == 0)
				return unit->UnitUID;
		return int64_t{ -1 };
	};
	const int64_t busy = info.UnitList[0]->UnitUID;
	// The line-ups are built here, before the work is set. A 0 is an empty seat and does no harm
	// in between, while the unknown id 987654 blocks a line-up whose other two pupils would have
	// been enough.
	const struct
	{
		const char* what;
		std::vector<int64_t> units;
		size_t restarts;
	} cases[] = { { "as asked", { pupil(false), 0, pupil(true) }, 1 }, { "too few", { pupil(true) }, 0 },
		{ "condition unmet", { pupil(false), pupil(false, 1) }, 0 }, { "one is busy", { busy, pupil(true) }, 0 },
		{ "one is gone", { 987654, pupil(false), pupil(true) }, 0 } };
	ASSERT_TRUE(SetIdleWorkLevel(info, 1)); // two pupils, one of them of Monday
	for (const auto& each : cases)
	{
		info.DepartmentSlotList.Look(201)->UIDList = each.units;
		EXPECT_EQ(GetRestartableSlots(info).size(), each.restarts) << each.what;
	}
	// Level 9 is more than there is: the slot ends up with work of level 4.
	SetIdleWorkLevel(info, 9);
	EXPECT_EQ(info.GameTable->FindSchoolDepartmentPlay(info.DepartmentSlotList.Look(201)->DepartmentPlayID)->DepartmentLv, 4);
}

// A pupil at the level cap gains nothing from work, so a free one takes that seat on restart. The
// others keep theirs, and the new line-up must still meet the work's condition.
TEST_F(SchoolMember, WhoeverHasLearntAllMakesRoomForOthers)
{
	OpenDepartments(info);
	ASSERT_TRUE(SetIdleWorkLevel(info, 1)); // two pupils, one of them of Monday
	// Relies on the account owning a free pupil of either kind who suits the research house.
	const auto atHome = [&](bool isMonday) {
		return *std::ranges::find_if(info.UnitList, [&](const UnitRef& unit) {
			return !unit->IsDepartmentEquipUnit(info) && SuitsDepartment(*unit, eDepartmentType::Research) &&
				(unit->TableData->Disposition == eUnitDispositionType::Mon) == isMonday;
		});
	};
	const UnitRef monday = atHome(true), other = atHome(false);
	info.DepartmentSlotList.Look(201)->UIDList = { monday->UnitUID, other->UnitUID };
	std::vector<DepartmentSlotData> slots = GetRestartableSlots(info);
	ASSERT_EQ(slots.size(), 1u);
	for (const UnitRef& unit : { monday, other })
		info.UnitList.Look(unit->UnitUID)->Level = 1;
	EXPECT_FALSE(ReplaceTheCapped(info, slots)) << "both learn";

	// Only the first of the two is at the cap now, so seat 0 must change and seat 1 must not.
	info.UnitList.Look(monday->UnitUID)->Level = GetUnitLevelCap(info, monday->Grade);
	ASSERT_TRUE(ReplaceTheCapped(info, slots));
	EXPECT_NE(slots[0].UIDList[0], monday->UnitUID);
	EXPECT_EQ(slots[0].UIDList[1], other->UnitUID);
	EXPECT_TRUE(CanStartWork(
		*info.GameTable->FindSchoolDepartmentPlay(slots[0].DepartmentPlayID), GetOwnedUnits(info, slots[0].UIDList)));
}

TEST_F(SchoolMember, CheeringDeckTakesOnePupilOfEachElementForItsOpenSeats)
{
	OpenDepartments(info); // 12 levels open three seats
	player.Open<UISchoolPlanningPopup>();
	player.Tap("kPlanningSlotList/kCharSlot");
	player.Tap("kAutoSetBtn");
	player.Tap("kStartBtn");
	player.WaitUntilGone<UISchoolDepartmentDetailPopup>();
	std::set<eUnitAttributeType> elements;
	for (const UnitRef& unit : GetOwnedUnits(info, info.GetDeckData(21)->UnitUIDList))
		elements.insert(unit->TableData->AttributeType);
	// A set drops repeats, so three entries mean three pupils of three different elements; two of
	// the same would leave 2.
	EXPECT_EQ(elements.size(), 3u);
	EXPECT_NE(player.Read("kStatsLabelList"), "0.0%");
}

// The page stays open while another member's result comes in and has to show it without being
// reopened. The check beforehand makes sure that the number was not there already.
TEST_F(SchoolMember, RaidsPageFollowsTheBattlesOfAll)
{
	player.Open<UISchoolRaidInfoPopup>();
	EXPECT_FALSE(player.SeesText("900,000"));
	EnterRaidResult(school, *school.FindMember(kMember), 900'000);
	NetLocalSvr::Instance().Proc_ReqSendChatData(CHAR, "Ouch, says the bell.", 0);
	player.WaitForText("900,000");
}

TEST_F(SchoolMember, SeasonEndsInARewardThatMustBeTaken)
{
	player.Open<UISchoolPopup>();
	player.Open<UISchoolRaidInfoPopup>();
	// Moves the clock to five minutes before the season's end, when starting brings a warning but
	// is still possible.
	player.Sleep(info.ServerData.SchoolRaidEndTime.AddMinutes(-5) - GetCurrentServerTime(info));
	player.Tap("kStartBtn");
	player.WaitForText(Text("School_BattleLimitTimeDesc"));
	player.Tap("kYesBtn");
	player.WaitFor<UIBattleDetailPopup>();
	player.Settle();
	Back(player);
	// Five minutes were left, so six put the clock one minute past the end. Starting is now
	// refused and the page closes.
	player.Sleep(TimeSpan::FromMinutes(6));
	player.Tap("kStartBtn");
	player.Tap("kOkBtn");
	player.WaitUntilGone<UISchoolRaidInfoPopup>();

	player.Open<UISchoolRaidInfoPopup>();
	player.WaitFor<UISchoolRaidNewSeasonPopup>();
	Back(player);
	// A reference into the server data: assigning to it moves the end of the season itself, and
	// the game sees that at once.
	DateTime& end = info.ServerData.SchoolRaidEndTime;
	end = end.AddDays(6); // who stays longer than a day is announced
	player.Tap("GetRewardBtn");
	player.Wait(0.3f);
	const std::string boss = player.Read("SchoolRaidNewSeasonPopup/kBossName");
	player.Tap("StartSeasonBtn");
	player.WaitUntilGone<UISchoolRaidNewSeasonPopup>();
	EXPECT_EQ(player.Read("SchoolRaidInfoPopup/kBossName"), boss);
	EXPECT_TRUE(player.CanTap("kStartBtn"));
	const int seen = info.ServerData.SchoolRaidStageTableID;
	// Takes back the six days added above, so that one day of sleep is enough to end this season
	// too.
	end = end.AddDays(-6);

	Back(player);
	player.Sleep(TimeSpan::FromDays(1));
	player.Open<UISchoolRaidInfoPopup>();
	EXPECT_NE(player.Read("SchoolRaidInfoPopup/kBossName"), boss);
	end = end.AddDays(6);
	// With the boss already seen put back, taking the reward has to close the popup directly,
	// without the announcement and its start button.
	info.ServerData.SchoolRaidStageTableID = seen; // a server may let one stay: he is no news
	player.Tap("GetRewardBtn");
	player.WaitUntilGone<UISchoolRaidNewSeasonPopup>();
}
