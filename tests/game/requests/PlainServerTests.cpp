// A server may count from 0, leave out what has not changed, sum up, or name only what the schema asks for. The player sees
// the right thing all the same.
#include "OnlineGame.h"
#include "SchemaWriter.h"

#include "game/protocol/GateMessages.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/LoginMessages.h"
#include "game/protocol/ProductMessages.h"
#include "game/protocol/SchoolMessages.h"
#include "game/protocol/StageMessages.h"
#include "game/protocol/UnitRecords.h"
#include "game/requests/ArenaRequests.h"
#include "game/requests/ArtifactRequests.h"
#include "game/requests/LobbyChecks.h"
#include "game/requests/PortalRequests.h"
#include "game/requests/ProgressRequests.h"
#include "game/requests/SchoolRequests.h"
#include "game/requests/TowerRequests.h"
#include "game/state/ItemData.h"
#include "game/state/MailData.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"

using PlainServer = OnlineTest;

TEST_F(PlainServer, CountsTheChangesOfASchoolFromZero)
{
	// Empties the school first, so that the name and the member below can come from nowhere but
	// the two answers.
	info.SchoolData->ExitSchool(info);
	info.UserData.SchoolUID = 10;
	// Neither answer carries a count of changes, which makes it 0. The client must still take it
	// as news and not as the state it already has.
	server.Answer(SchoolC2S::ReqGetSchoolClubInfo, "{'clubs_': [{'com_': {'id_': 10, 'name_': {'str_': 'Owls'}}}]}");
	server.Answer(SchoolC2S::ReqGetSchoolClubMemberInfo, "{'mems_': [{'user_': {'base_': {'uuid_': 77}}}]}");
	EXPECT_TRUE(Finish(Send_ReqGetSchoolClubInfo(false)));
	EXPECT_TRUE(Finish(Send_ReqGetSchoolClubMemberInfo(false)));
	EXPECT_EQ(info.SchoolData->SchoolName, "Owls");
	EXPECT_TRUE(info.SchoolData->FindMember(77));
}

TEST_F(PlainServer, NamesNoApplicantsOnceTheLastOneHasJoined)
{
	// The notice has a new member but no list of applicants. A missing list means an empty one
	// here, not an unchanged one.
	server.Push(SchoolS2C::NotiSchoolMemChange, "{'mems_': [{'user_': {'base_': {'uuid_': 79}}}]}");
	Pass();
	EXPECT_TRUE(info.SchoolData->JoinWaitMemberList.empty());

	// Puts an applicant back, so that the empty answer to the request has something to clear.
	info.SchoolData->JoinWaitMemberList = { { .UserUID = 80 } };
	EXPECT_TRUE(Finish(Send_ReqGetSchoolClubJoinTryList()));
	EXPECT_TRUE(info.SchoolData->JoinWaitMemberList.empty());
}

TEST_F(PlainServer, LeavesOutARankingThatHasNotChanged)
{
	server.Answer(StageC2S::ReqGetArenaRankingList, "{'updateTM_': 5, 'infos_': [{}]}");
	EXPECT_TRUE(Finish(Send_ReqGetArenaRankingList()));
	// The same time as before and no entries: the ranking is unchanged, and the one entry must
	// stay. Below, 6 in place of 5 makes the same empty answer mean an empty ranking.
	server.Answer(StageC2S::ReqGetArenaRankingList, "{'updateTM_': 5}");
	EXPECT_TRUE(Finish(Send_ReqGetArenaRankingList()));
	EXPECT_EQ(info.ArenaInfoData->ArenaRankingList.size(), 1u);
	server.Answer(StageC2S::ReqGetArenaRankingList, "{'updateTM_': 6}");
	EXPECT_TRUE(Finish(Send_ReqGetArenaRankingList()));
	EXPECT_TRUE(info.ArenaInfoData->ArenaRankingList.empty()) << "A new season has begun.";

	// Floor 10 comes twice. The first two rounds ask for rankings the client doesn't have, and the
	// third for one that it knows.
	for (const int floor : { 0, 10, 10 })
	{
		const std::string ranking = "'floorGroup_': " + std::to_string(floor) + ", 'updateTM_': 5";
		server.On(StageC2S::ReqGetTowerRankingList, [&] {
			// The client sends the time of the ranking it holds. The server leaves out the entries
			// when it finds 5 there, as in the third round; the time held for floor 0 must not be
			// sent for floor 10. The handler refers to this round's text, so the request has to
			// finish within the round.
			const bool isKnown = server.received.back().arguments.find("\"tm_\":5") != std::string::npos;
			server.Push(StageS2C::AckGetTowerRankingList, "{'ranking_': {" + ranking + (isKnown ? "}}" : ", 'infos_': [{}]}}"));
		});
		EXPECT_TRUE(Finish(Send_ReqTowerRankingList(floor)));
		EXPECT_EQ(info.TowerData->TowerRankingDic[floor].size(), 1u);
	}
}

TEST_F(PlainServer, SumsUpTheBonusOfASummon)
{
	// The server reports the bonus as a single sum of 100, ten times the 10 of this row. It must
	// arrive as mileage and not among the rewards.
	tables->PortalSummons.Add({ .ID = 3, .FixRewardValue = 10 }); // gives no weapons
	server.Answer(ProductC2S::ReqPortalSummon,
		"{'req_': {'summonID_': 3}, 'ack_': {'product_': {'log_': [{'goods_': [{'tp_': 3, 'val_': 100}]}]}}}");
	EXPECT_TRUE(Finish(Send_ReqPortalSummon(3, 10, 1)));
	EXPECT_EQ(info.PortalResultData.FixMileage, 100);
	EXPECT_TRUE(info.PortalResultData.RewardList.empty());
}

TEST_F(PlainServer, NamesOnlyTheArtifactThatIsPutOn)
{
	// The account also has artifact 11. The answer speaks of 12 alone, so the client has to see
	// for itself that 11 is no longer worn.
	info.ArtifactList.Add().SetPktData(info, { .uid_ = 12, .tid_ = 3 });
	server.Answer(ProductC2S::ReqArtifactEquip, "{'ret_': {'infos_': [{'uid_': 12, 'posVal_': 1, 'posTP_': 1}]}}");
	EXPECT_TRUE(Finish(Send_ReqArtifactEquip(1, 12)));
	EXPECT_EQ(info.ArtifactList.Look(12)->EquipUnitUID, 1);
	EXPECT_EQ(info.ArtifactList.Look(11)->EquipUnitUID, 0);
}

TEST_F(PlainServer, NamesOnlyTheMissionsThatItHasRewarded)
{
	// Makes missions 61 and 62, the steps 1 and 2 of group 6.
	for (const int step : { 1, 2 })
		tables->Achieves.Add({ .ID = 60 + step, .GroupID = 6, .ResetType = eAchieveResetType::StepOnce, .AchieveSlot = step });
	info.AddAchieveStepData(6);
	// The answer names the rewarded mission but not the next step. The client has to go from step
	// 1 to step 2 by itself.
	server.Answer(GlobalC2S::ReqAchieveRwdTake, "{'ids_': {'tids_': [61]}, 'userExp_': {'infos_': [{'exp_': {'lv_': 4}}]}}");
	EXPECT_TRUE(Finish(Send_ReqAchieveRwdTake({ 61 })));
	EXPECT_EQ(info.AchieveStepList.Look(6)->Step, 2);
	EXPECT_EQ(info.UserData.Level, 4);

	// Now a notice gives step 3 before the answer arrives. If the answer were counted on top of
	// it, the group would stand at 4.
	server.On(GlobalC2S::ReqAchieveRwdTake, [&] {
		server.Push(GlobalS2C::NotiUpdateAchieve, "{'step_': {'infos_': [{'gid_': 6, 'step_': 3}]}}");
		server.Push(GlobalS2C::AckAchieveRwdTake, "{'ids_': {'tids_': [62]}}");
	});
	EXPECT_TRUE(Finish(Send_ReqAchieveRwdTake({ 62 })));
	EXPECT_EQ(info.AchieveStepList.Look(6)->Step, 3) << "The notice has said so already.";

	PassData& pass = info.PassList.Add();
	pass.TableID = 8;
	// No step is scripted for this answer, so the 3 must come from what was asked for.
	EXPECT_TRUE(Finish(Send_ReqPassRwdTake(pass, 3)));
	EXPECT_EQ(info.PassList.Look(8)->NormalRewardStep, 3);
}

TEST_F(PlainServer, GoesOnCountingAMailThatHasExpired)
{
	info.MailList.clear();
	// Ends after 60 seconds, and the clock moves on by 120, so this mail has expired when
	// MailCheck runs.
	info.MailList.Add({ .MailUID = 21, .RemainTime = GetCurrentServerTime(info).AddMinutes(1) });
	info.MailList.Add({ .MailUID = 22 }); // without an end
	// The total still includes the expired mail. Once that is gone the list holds one of two, and
	// the check must end all the same and keep the other.
	info.MailMaxCount = 2;
	info.GameConfig.PageMaxMailCnt = 50;
	clock.Advance(120);
	TaskScope screen;
	// The lambda captures nothing, so it does no harm that the lambda itself is gone while its
	// coroutine still runs.
	screen.Start([]() -> Task { co_await MailCheck(); }());
	Pass();
	EXPECT_FALSE(info.MailList.Look(21));
	EXPECT_TRUE(info.MailList.Look(22));
}

TEST_F(PlainServer, TellsOfANewMailBeforeItsOlderOnesHaveBeenRead)
{
	info.GameConfig.PageMaxMailCnt = 50;
	// The server may list the oldest or the newest mail first, and the client can't know which.
	for (const std::vector<int>& order : { std::vector{ 11, 12, 13 }, { 13, 12, 11 } })
	{
		info.MailList.clear();
		server.On(LobbyC2S::ReqGetMailList, [&] { // one mail to a page
			// The client names the last mail it has, and 0 asks for the first page. With 11, 12,
			// 13 the answers run 0 to 11, 11 to 12, 12 to 13, and 13 to an empty page.
			const auto last = nlohmann::json::parse(server.received.back().arguments).at("befoerUID_").get<int>();
			const auto next = last ? std::ranges::find(order, last) + 1 : order.begin();
			const std::string mails = next == order.end() ? "" : "{'mailUID_': " + std::to_string(*next) + "}";
			server.Push(LobbyS2C::AckGetMailList, "{'mails_': {'infos_': [" + mails + "]}}");
		});
		// Mail 13 arrives by notice before any page has been read. A client that went on from it
		// would get the empty page in the first order and never see 11 and 12.
		server.Push(GlobalS2C::NotiAddMail, "{'infos_': [{'mailUID_': 13}], 'totalCnt_': {'vals_': [3]}}");
		Pass();
		TaskScope screen;
		// Three visits give the client the chance to fetch page after page; by the end it must
		// hold each mail once, 13 included.
		for (int visit = 0; visit < 3; visit++)
		{
			screen.Start([]() -> Task { co_await MailCheck(); }());
			Pass();
		}
		EXPECT_EQ(info.MailList.size(), 3u) << "beginning with " << order.front();
	}
}

TEST(SignIn, NeedsNoMoreThanTheDocumentsSay)
{
	// The answers below are built from the schema texts alone, so a field that is not given here
	// goes out as 0 or empty.
	const SchemaWriter schema(DRAVIX_SOURCE_DIR "/schema");
	const auto addressOf = [](const std::string& host, int type) {
		return nlohmann::json{ { "addr_", std::vector<uint8_t>(host.begin(), host.end()) }, { "startPort_", 7 },
			{ "svrTP_", type } };
	};
	// 42 letters are 84 bytes in UTF-16. That is above 63, so the length needs a second byte.
	const std::string name = "마흔 글자가 넘는 아주 긴 이름도 한 글자도 잃지 않고 그대로 도착해야 한다";
	OnlineGame game;
	// Encodes the message now and keeps the bytes inside the handler, which therefore doesn't
	// depend on the record passed here.
	const auto answer = [&](uint16_t request, const std::string& message, const nlohmann::json& record) {
		game.server.On(request, [&game, bytes = schema.Message(message, record)] { game.server.PushBytes(bytes); });
	};
	answer(GateC2S::ReqLoginSvrList, "AckLoginSvrList",
		{ { "infos_", { { { "info_", addressOf("login.test", 3) } } } },
			{ "common_", { { "svrTM_", { { "tm_", 20250530120000000 } } } } } });
	const auto account = schema.Message("AckLoginAndUserInfo",
		{ { "user_", { { "uuid_", 1ull << 40 }, { "nick_", name }, { "tutoVal_", 49999 } } },
			{ "pack_", { { "units_", { { "infos_", { { { "uid_", 5 }, { "tid_", 7 }, { "grade_", 2 } } } } } } } },
			{ "goodsAll_", { { "vals_", { 1000000, 20 } } } } });
	game.server.On(LoginC2S::ReqAccountAuthLogin, [&] {
		game.server.PushBytes(account);
		game.server.PushBytes(schema.Message("NotiUserLoginChangeData", {}));
	});
	answer(LoginC2S::ReqMoveToLobby, "NotiMoveUserInSvrToSvr", { { "info_", addressOf("lobby.test", 4) }, { "key_", 99 } });
	answer(GlobalC2S::ReqLogOnCreditKey, "AckLogOnCreditKey", {});
	game.LogIn();
	game.Pass(30);
	// Port 7 comes from startPort_ and the kind of server from svrTP_ 4.
	EXPECT_EQ(game.server.joins.back(), "LOBBY lobby.test:7");
	EXPECT_EQ(game.screens.calls, Texts{ "OnPost_LoginSuccess" });
	EXPECT_EQ(game.info.UserData.NickName, name);
	EXPECT_EQ(game.info.UserData.UUID, 1ll << 40);
	EXPECT_EQ(game.info.UserData.Goods[0], 1000000);
	EXPECT_EQ(game.info.UnitList.Look(5)->Grade, 2);
}
