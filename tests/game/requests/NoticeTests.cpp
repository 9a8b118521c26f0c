/*
 * Pushes server notices into a signed-in game and checks the state they change, the screen calls
 * and the texts they show. One table covers single notices, each in a fresh game with a request
 * left waiting, since a notice must not be taken for an answer. The remaining tests cover notices
 * that do bear on a request or on each other: leaving or being expelled, being accepted, and
 * member changes that end only the matching request.
 */
#include "OnlineGame.h"

#include "game/protocol/ChattingMessages.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/SchoolMessages.h"
#include "game/protocol/StageMessages.h"
#include "game/requests/SchoolRequests.h"
#include "game/requests/UserRequests.h"
#include "game/state/AccountChanges.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/state/MailData.h"
#include "game/state/ShopData.h"

// The lambda captures nothing, so it converts to the plain function pointer in the table. The
// parameter may go unused because some cases pass just true. A comma outside parentheses would
// split the condition into two macro arguments.
#define THEN(condition) []([[maybe_unused]] const GameInfo& info) -> bool { return condition; }

using SchoolNotice = OnlineTest;

TEST(Notice, ChangesTheStateRedrawsWhatIsOpenAndEndsNoRequest)
{
	using enum eScreen;
	// Several rows rely on what SignIn sets up. The member change starts from 77 and 78: 78
	// leaves, 99 is unknown, 77 is already there and 79 is new, which makes two members. The chat
	// row sends position 8 twice and must keep one line.
	const struct
	{
		uint16_t id;
		const char* notice;
		bool (*effect)(const GameInfo& info);
		// The one screen that counts as open when the notice arrives. It can decide the result:
		// the table-data notice shows its message over MainPopup and leaves IsChangeTable unset,
		// but over ArenaPopup it sets the flag and shows nothing.
		eScreen open = MainPopup;
		Texts calls = {};
		Texts shown = {};
	} cases[] = {
		{ GlobalS2C::NotiCloseServTime, "90", THEN(true), MainPopup, {}, { "Msg_Network_DisconnectRemainTime" } },
		{ GlobalS2C::NotiCloseServTime, "4294967295", THEN(true), MainPopup, {}, { "Msg_Network_Disconnect" } },
		{ GlobalS2C::NotiCheckVersionErr, "{'verMain_': 2, 'verSub_': 5}", THEN(true), MainPopup, {},
			{ "quit: OnAck_VersionErrToApp 2.5" } },
		{ GlobalS2C::NotiChangeTableData, "", THEN(!info.IsChangeTable), MainPopup, {}, { "Msg_Data_Update_Required" } },
		{ GlobalS2C::NotiChangeTableData, "", THEN(info.IsChangeTable), ArenaPopup },
		{ GlobalS2C::NotiChangeSvrTableData, "{'hotMission_': {'infos_': [{}]}}",
			THEN(info.IsServerTableChange && info.ServerData.HotTimeList.size() == 1) },
		{
			GlobalS2C::NotiUpdateTicket,
			"{'infos_': [{'base_': {'idx_': 1, 'cnt_': 40}}]}",
			THEN(info.UserData.Ticket[1] == 40),
		},
		{ GlobalS2C::NotiAddMail, "{'infos_': [{'mailUID_': 22}]}", THEN(info.MailList.size() == 2) },
		{ GlobalS2C::NotiUpdateAchieve, "{'step_': {'infos_': [{'gid_': 4}]}}", THEN(info.AchieveStepList.Look(4)) },
		{ GlobalS2C::NotiUpdateMonthlyFeeRwdCnt, "{'infos_': [{'tid_': 4}]}", THEN(info.MonthlyFeeList.empty()) },
		{ GlobalS2C::NotiUpdateSchRaidInfo, "{'tid_': 40}", THEN(info.ServerData.SchoolRaidStageTableID == 40) },
		{ GlobalS2C::NotiUpdateTacticsInfo, "{'tid_': 40}", THEN(info.ServerData.TacticsAnalysisStageTableID == 40) },
		{ StageS2C::NotiArenaScore, "{'score_': 1200}", THEN(info.ArenaInfoData->Score == 1200) },
		{ SchoolS2C::NotiSchoolClubNameChange, "{'upClub_': 4, 'tag_': {'str_': 'OW'}}",
			THEN(info.SchoolData->SchoolTag == "OW" && !info.IsRefreshSchoolData) },
		{ SchoolS2C::NotiSchoolProdChange, "{'upClub_': 6, 'mems_': [{'uuid_': 78, 'pt_': 5}]}",
			THEN(info.SchoolData->FindMember(78)->SchoolExp == 5 && info.IsRefreshSchoolData &&
				info.SchoolData->RefreshCount == 3) },
		{ SchoolS2C::NotiSchoolMemChange,
			"{'outs_': {'uids_': [78, 99]}, 'mems_': [{'user_': {'base_': {'uuid_': 77}}}, {'user_': {'base_': {'uuid_': 79}}}]}",
			THEN(info.SchoolData->MemberList.size() == 2 && info.SchoolData->FindMember(79)) },
		{ SchoolS2C::NotiSchoolAchvRwd, "{'infos_': [{'uuid_': 78, 'achvPT_': 5}]}",
			THEN(info.SchoolData->FindMember(78)->SchoolAchvPT == 5) },
		{ SchoolS2C::NotiSchoolSetActOptChange, "{'upActOpt_': 1}", THEN(info.SchoolData->RefreshActOptCount == 1),
			SchoolMembershipPopup },
		{ SchoolS2C::NotiSchoolClubDisband, "", THEN(!info.UserData.IsJoin() && !info.IsDropClup) },
		{ SchoolS2C::NotiSchoolClubOut, "77", THEN(!info.UserData.IsJoin() && info.IsDropClup) },
		{ SchoolS2C::NotiSchoolClubOut, "77", THEN(!info.IsDropClup), SchoolPopup, { "HideAll SchoolPopup" },
			{ "Tbl_SchoolChatSystem_Desc_3 Tester" } },
		{ ChattingS2C::NotiChatMessageClub, "{'com_': {'infos_': [{'pos_': 8}, {'pos_': 8}]}}",
			THEN(info.SchoolData->SchoolChatList.size() == 1) },
	};
	for (const auto& each : cases)
	{
		SCOPED_TRACE(MessageName(each.id));
		OnlineGame game;
		game.SignIn();
		game.screens.open = { each.open };
		// Leaves the request unanswered, so that it is still pending when the notice arrives.
		game.server.Ignore(LobbyC2S::ReqUserSetMark);
		const Request waiting = Send_ReqUserSetMark(1, 1);
		// Read after the request is sent and before the push, so that the increase checked below
		// is not the sending's.
		const uint64_t changes = accountChanges;
		game.server.Push(each.id, each.notice);
		game.Pass();
		EXPECT_TRUE(each.effect(game.info));
		// Holds for every row, including those whose condition is just true.
		EXPECT_GT(accountChanges, changes) << "Open screens would stay as they were.";
		EXPECT_EQ(game.screens.calls, each.calls);
		EXPECT_EQ(game.screens.messages, each.shown);
		EXPECT_FALSE(waiting.Outcome());
	}
}

TEST_F(SchoolNotice, LeavingByChoiceIsNoExpulsionAndAnAcceptedApplicantJoins)
{
	screens.open = { eScreen::SchoolPopup };
	// The notice is the only reply the server gives, so it has to end the request successfully as
	// well as take the player out of the school.
	server.On(SchoolC2S::ReqSchoolClubOut, [&] { server.Push(SchoolS2C::NotiSchoolClubOut); });
	EXPECT_TRUE(Finish(Send_ReqSchoolClubOut(77)));
	EXPECT_FALSE(info.UserData.IsJoin() || info.IsDropClup);

	// Two applications are open and school 12 accepts. The player joins 12, and the application to
	// 13 must go too.
	info.JoinReqSchoolUIDList = { 12, 13 };
	server.Push(SchoolS2C::NotiSchoolMemChange, "{'clubID_': 12}");
	Pass();
	EXPECT_EQ(info.UserData.SchoolUID, 12);
	EXPECT_TRUE(info.JoinReqSchoolUIDList.empty() && info.IsRefreshSchoolData);
	// Comparing the whole list also shows that the departure above put up no expulsion text.
	EXPECT_EQ(screens.messages, Texts{ "School_JoinApproved_Desc" });
}

/// A server may tell the leaver, the whole school, or both, in either order.
TEST(Notice, WhoeverLeavesASchoolHearsOfItOnce)
{
	// 77 is the player's own uid and 9 the school that SignIn puts them in, so both notices tell
	// of the same departure.
	const std::pair<uint16_t, const char*> own{ SchoolS2C::NotiSchoolClubOut, "77" };
	const std::pair<uint16_t, const char*> everybodys{ SchoolS2C::NotiSchoolMemChange,
		"{'clubID_': 9, 'outs_': {'uids_': [77]}}" };
	// Two ways of leaving times four sets of notices give eight games.
	for (const bool isChosen : { true, false })
		for (const auto& notices : { std::vector{ own }, { everybodys }, { own, everybodys }, { everybodys, own } })
		{
			OnlineGame game;
			game.SignIn();
			game.screens.open = { eScreen::SchoolPopup };
			const auto tell = [&] {
				for (const auto& [id, arguments] : notices)
					game.server.Push(id, arguments);
			};
			// Takes effect only when the player asks to leave; for an expulsion the same notices
			// are pushed without any request.
			game.server.On(SchoolC2S::ReqSchoolClubOut, tell);
			if (isChosen)
			{
				EXPECT_TRUE(game.Finish(Send_ReqSchoolClubOut(77)));
			}
			else
				tell();
			game.Pass();
			EXPECT_FALSE(game.info.UserData.IsJoin());
			// An expelled player sees the text exactly once even when both notices arrive, and one
			// who chose to leave sees none.
			EXPECT_EQ(game.screens.messages, isChosen ? Texts() : Texts{ "Tbl_SchoolChatSystem_Desc_3 Tester" });
		}
}

TEST_F(SchoolNotice, ClaimedMissionsAreCountedWithinTheirGroup)
{
	auto& missions = info.SchoolData->SchoolAchieveGroupList;
	// A reward number of 2 for group 9 means its second mission, the last entry here. Counted from
	// the start of the list it would land in group 4.
	missions = { { .GID = 4, .Index = 0 }, { .GID = 4, .Index = 1 }, { .GID = 9, .Index = 0 }, { .GID = 9, .Index = 1 } };
	server.Push(SchoolS2C::NotiSchoolAchvRwd, "{'gid_': 9, 'rwd_': 2}");
	Pass();
	EXPECT_EQ(std::ranges::count(missions, true, &SchoolAchieveGroupData::bReward), 1);
	EXPECT_TRUE(missions.back().bReward);
}

TEST(Notice, AMemberChangeEndsOnlyTheRequestAboutThatMember)
{
	// Uid 5 stands first, so a match has to search the whole list and not just its first entry.
	const auto left = [](int64_t uid) { return "{'outs_': {'uids_': [5, " + std::to_string(uid) + "]}}"; };
	const auto joined = [](int64_t uid) { return "{'mems_': [{'user_': {'base_': {'uuid_': " + std::to_string(uid) + "}}}]}"; };
	const struct
	{
		const char* name;
		Request (*send)(int64_t);
		int64_t target;
		// The direction that ends the request: a member joining for an acceptance, one going for
		// the other two.
		bool joins;
	} cases[] = {
		{ "leaving", Send_ReqSchoolClubOut, 77, false },
		{ "expelling", Send_ReqSchoolClubOut, 78, false },
		{ "accepting", Send_ReqSchoolClubJoinAccept, 79, true },
	};
	for (const auto& each : cases)
	{
		SCOPED_TRACE(each.name);
		OnlineGame game;
		game.SignIn();
		game.server.Ignore(each.joins ? SchoolC2S::ReqSchoolClubJoinAccept : SchoolC2S::ReqSchoolClubOut);
		const Request request = each.send(each.target);
		// None of these may end the request: a stranger leaves, a stranger joins, or the target
		// itself moves the opposite way. For the acceptance of 79, that last one is 79 leaving.
		for (const std::string& other : { left(90), joined(91), each.joins ? left(each.target) : joined(each.target) })
		{
			game.server.Push(SchoolS2C::NotiSchoolMemChange, other);
			game.Pass();
			EXPECT_FALSE(request.Outcome()) << other;
		}
		game.server.Push(SchoolS2C::NotiSchoolMemChange, each.joins ? joined(each.target) : left(each.target));
		EXPECT_TRUE(game.Finish(request));
	}
}
