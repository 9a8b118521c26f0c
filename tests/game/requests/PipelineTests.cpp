/*
 * Sets the game's requests against a scripted server and checks what goes out, how each request
 * ends and what the player is told. The tests on the Queue and Reconnect fixtures use the
 * fixture's own game, while the others make a fresh OnlineGame, often one for each case of a loop.
 * A test first tells the server how to behave, then starts requests, then lets time run with Pass
 * or Finish. What it checks afterwards is shared state: the names of the sent requests, the
 * server's joins, the screens' messages and the account.
 */
#include "OnlineGame.h"

#include "game/protocol/AccountRecords.h"
#include "game/protocol/GateMessages.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/LoginMessages.h"
#include "game/protocol/StageMessages.h"
#include "game/requests/AccountRequests.h"
#include "game/requests/StageRequests.h"
#include "game/requests/UserRequests.h"

#include <nlohmann/json.hpp>

using Queue = OnlineTest;
using Reconnect = OnlineTest;

static constexpr uint16_t kSetNick = LobbyC2S::ReqUserSetNick;
static Request Rename() { return Send_ReqUserSetNick("Mina", 0); }

// Puts the reply into `out` when the request has ended, so an empty optional means that the
// coroutine is still waiting. `out` is a reference kept across the wait. It must outlive the task,
// and so the tests declare the optional before the TaskScope that runs the coroutine.
static Task Await(Request request, std::optional<Reply>& out) { out = co_await request; }

TEST_F(Queue, SendsOneAtATimeAndDropsDoubles)
{
	// The answer takes 10 seconds. After Pass(9) the first request is therefore still under way,
	// and the second must not have been sent.
	server.Answer(kSetNick, "{'nick_': {'str_': 'Mina'}}", 10);
	const Request first = Rename();
	const Request second = Send_ReqUserSetMark(1, 1);
	// The double is turned down on the spot: it has its outcome before any time has passed, and
	// TakeSent below shows a single rename.
	EXPECT_EQ(Rename().Outcome()->end, eRequestEnd::Duplicate);
	Pass(9);
	EXPECT_EQ(TakeSent(), Texts{ "ReqUserSetNick" });
	EXPECT_TRUE(screens.isWaiting);

	// The second request can't go out before the first is answered, so finishing it also finishes
	// the first, whose outcome is then there to read.
	EXPECT_TRUE(Finish(second));
	EXPECT_EQ(TakeSent(), Texts{ "ReqUserSetMark" });
	EXPECT_EQ(first.Outcome()->Record<PktMsgUserNickAck>()->nick_.str_, "Mina");
	EXPECT_FALSE(screens.isWaiting);
	// Long enough for the time-out of either request to strike, had it been left running:
	// ASilentServerEndsEveryWaitAndLeadsToTheTitle puts it between 14.5 and 15.5 seconds.
	Pass(20);
	EXPECT_EQ(screens.messages, Texts()) << "A time-out outlived its request.";
}

TEST_F(Queue, ACallbackGoesWithItsOwnerAndMayAskAgain)
{
	struct Owner : Referable
	{
	};
	server.Refuse(kSetNick, 110002);
	const Request request = Rename();
	// Keeps the request that the callback makes, since the callback itself has returned by the
	// time the test wants to finish it.
	std::optional<Request> again;
	Owner staying;
	{
		// Dies at the end of this block, while the request is still unanswered. Its callback must
		// die with it, or ADD_FAILURE would run.
		Owner gone;
		request.Then(gone, [](const Reply&) { ADD_FAILURE(); });
	}
	// Asks again from inside the callback, while the queue is still busy ending the first request.
	// The new one must be neither lost nor taken for a double.
	request.Then(staying, [&](const Reply&) { again = Send_ReqUserSetMark(1, 1); });
	Finish(request);
	// value() throws if the callback has never run, so this line checks that too.
	EXPECT_TRUE(Finish(again.value()));
}

TEST_F(Queue, ASilentServerEndsEveryWaitAndLeadsToTheTitle)
{
	server.Ignore(kSetNick);
	std::optional<Reply> head, behind;
	TaskScope screen;
	screen.Start(Await(Rename(), head));
	// This one stands behind the head and is never sent, yet it has to end together with the head.
	screen.Start(Await(Send_ReqUserSetMark(1, 1), behind));
	// Together with the next Pass this brackets the time-out: nothing has ended at 14.5 seconds,
	// and both have at 15.5.
	Pass(14.5f);
	EXPECT_FALSE(head);
	Pass(1);
	EXPECT_EQ(head.value().end, eRequestEnd::TimedOut);
	EXPECT_EQ(behind.value().end, eRequestEnd::TimedOut) << "Else its screen would add a message of its own.";
	EXPECT_EQ(screens.messages, Texts{ "Msg_Network_Unstable" });
	EXPECT_FALSE(screens.isWaiting);
	// Presses the button of the message. That handler, not the time-out itself, is what brings the
	// title scene.
	screens.yes();
	EXPECT_EQ(ports.app.SceneType, eSceneType::Title);
	EXPECT_FALSE(server.IsUp());
}

TEST_F(Queue, PingsEveryFiveMinutesUnlessBusy)
{
	// Five minutes without a request bring exactly one ping.
	Pass(300);
	EXPECT_EQ(TakeSent(), Texts{ "ReqPing" });
	const Request request = Rename();
	// With a rename under way the connection is plainly in use, so this ping is left out: below,
	// the rename is the one request sent.
	Send_ReqPing();
	EXPECT_TRUE(Finish(request));
	EXPECT_EQ(TakeSent(), Texts{ "ReqUserSetNick" });
}

TEST_F(Queue, TacticsBelowTheFirstRankEndWithoutTheServer)
{
	// A reward left from before. The request has to clear it although no answer comes that could
	// replace it, or a screen would show it as the reward of this stage.
	info.RewardList.emplace_back(eREWARDTYPE::GOODS, 0, 1);
	EXPECT_TRUE(Finish(Send_ReqTacticsStageEnd(1)));
	EXPECT_TRUE(info.RewardList.empty());
	EXPECT_EQ(TakeSent(), Texts());
}

TEST_F(Reconnect, SignsInAgainBeforeTheNextRequest)
{
	// Lost in the very frame of an answer, with another request waiting.
	Rename().Then(connection, [&](const Reply&) { server.Disconnect(); });
	// This request is already in the queue when the callback of the first cuts the connection. It
	// must wait until the reconnect has been answered and then go out without being asked for
	// again.
	EXPECT_TRUE(Finish(Send_ReqUserSetMark(1, 1)));
	// The order is the point: the sign-in stands between the two requests, since the new
	// connection does not know the player before it.
	EXPECT_EQ(TakeSent(), (Texts{ "ReqUserSetNick", "ReqReConnectUserInfo", "ReqUserSetMark" }));
	EXPECT_EQ(server.joins.back(), "LOBBY lobby.test:4");
}

TEST_F(Reconnect, NeverResendsWhatWasInFlight)
{
	const Request request = Rename();
	// The rename has been sent but not answered. Nobody can tell whether the server has carried it
	// out, so sending it again might do it twice; it ends as TimedOut instead.
	server.Disconnect();
	EXPECT_EQ(Finish(request).end, eRequestEnd::TimedOut);
	EXPECT_EQ(TakeSent(), Texts{ "ReqUserSetNick" });
}

TEST_F(Reconnect, GivesUpWhenTheServerStaysAway)
{
	// The server neither accepts nor refuses a join, so the reconnect has to end by its own time
	// limit. The rename waits for that connection and ends with it.
	server.onJoin = ScriptedServer::eJoin::Ignore;
	server.Disconnect();
	EXPECT_EQ(Finish(Rename()).end, eRequestEnd::TimedOut);
	EXPECT_EQ(screens.messages, Texts{ "Msg_Network_Unstable_Delay" });
	EXPECT_FALSE(screens.isWaiting);
}

TEST(Refusal, OfTheReconnectLeadsToTheTitle)
{
	// Just 110048 has a message of its own here; the other three, even the unknown 424242, share
	// that of 110014. As answers to an ordinary request the same numbers fare differently, as
	// ServerError below shows: 110050 ends without a message there, and 424242 gets the default
	// one.
	for (const int error : { 110014, 110050, 110048, 424242 })
	{
		SCOPED_TRACE(error);
		OnlineGame game;
		game.SignIn();
		game.server.Refuse(GlobalC2S::ReqReConnectUserInfo, error);
		game.server.Disconnect();
		// The refusal answers the reconnect and not the rename. The rename, which has been waiting
		// for it, therefore ends as TimedOut and not as Refused.
		EXPECT_EQ(game.Finish(Rename()).end, eRequestEnd::TimedOut);
		EXPECT_EQ(game.screens.messages, Texts{ error == 110048 ? "Sys_Msg_110048" : "Sys_Msg_110014" });
		game.screens.yes();
		EXPECT_EQ(game.ports.app.SceneType, eSceneType::Title);
	}
}

TEST_F(Reconnect, WaitsTwoMinutesForTheNetwork)
{
	// The network is gone but the connection is not closed. After 110 seconds, within the two
	// minutes, the request is still held back unsent, and it goes out as soon as the network
	// returns.
	server.isReachable = false;
	const Request patient = Rename();
	Pass(110);
	EXPECT_EQ(TakeSent(), Texts());
	server.isReachable = true;
	EXPECT_TRUE(Finish(patient));
	EXPECT_EQ(TakeSent(), Texts{ "ReqUserSetNick" }) << "The connection has survived.";

	// Now the connection itself is lost, so the second half waits for the network before it can
	// join again.
	server.Disconnect();
	const Request vain = Rename();
	Pass();
	server.isReachable = false; // again, during the pause before the reconnect
	// 121 seconds also cover the pause before the reconnect. The two minutes of waiting have begun
	// later than this Pass, so the request has no outcome yet, and Finish runs on until it has.
	Pass(121);
	EXPECT_FALSE(vain.Outcome());
	EXPECT_FALSE(Finish(vain));
	// A whole sign-in makes three joins, as WalksFromTheGateToTheLobby shows. No fourth means that
	// none was tried while the network was away.
	EXPECT_EQ(server.joins.size(), 3u);
	EXPECT_EQ(screens.messages, Texts{ "Msg_Network_TimeOut" });
}

TEST_F(Reconnect, CanBeAskedForWithoutARequest)
{
	EXPECT_TRUE(connection.CheckConnect());
	server.Disconnect();
	EXPECT_FALSE(connection.CheckConnect());
	// False says that no new reconnect has been started. The single ReqReConnectUserInfo below
	// confirms that the two calls have not led to two.
	EXPECT_FALSE(connection.ReSvrConnect()) << "One is under way.";
	Pass();
	EXPECT_EQ(TakeSent(), Texts{ "ReqReConnectUserInfo" });
}

TEST(SignIn, WalksFromTheGateToTheLobby)
{
	OnlineGame game;
	game.settings.SetValue(eSAVETYPE::User_AccountUUID, "77");
	game.LogIn();
	// Runs past the time-out of a request, so that a forgotten timer would show up among the
	// messages.
	game.Pass(30);

	EXPECT_EQ(game.server.joins, (Texts{ "GATE gate.test:2", "LOGIN login.test:3", "LOBBY lobby.test:4" }));
	// The second request is the account login and must carry the stored id as a number. The fourth
	// goes to the lobby and hands in the id with the key.
	EXPECT_NE(game.server.received.at(1).arguments.find(R"("uuid_":77)"), std::string::npos);
	EXPECT_EQ(game.server.received.at(3).arguments, R"({"uuid_":77,"key_":4711})");
	EXPECT_EQ(game.info.UserData.NickName, "Tester");
	EXPECT_EQ(game.screens.calls, Texts{ "OnPost_LoginSuccess" });
	EXPECT_EQ(game.screens.messages, Texts());
}

TEST(SignIn, AnAccountOfAnOlderVersionShowsTheIdThatItKnows)
{
	// The old id belongs to one account. It is sent when Device_OldAccount equals the stored
	// account, as with 77 and 77, and not with 78 and 77.
	for (const char* oldAccount : { "77", "78" })
	{
		OnlineGame game;
		game.settings.SetValue(eSAVETYPE::User_AccountUUID, "77");
		game.settings.Store().SetText("Device_OldID", "id of the machine");
		game.settings.Store().SetText("Device_OldAccount", oldAccount);
		game.LogIn();
		game.Pass(30);
		const bool isOld = game.server.received.at(1).arguments.find("id of the machine") != std::string::npos;
		EXPECT_EQ(isOld, std::string_view(oldAccount) == "77");
	}
}

/// The server binds a new account to the id that asked for it.
TEST(SignIn, ANewAccountBesideAnOldOneAnswersToTheSameIdEverAfter)
{
	OnlineGame game;
	// The stored account and the old account agree, so an ordinary login would send the old id.
	// The login for a new account must not, or the new account would be bound to an id that later
	// logins don't use.
	game.settings.SetValue(eSAVETYPE::User_AccountUUID, "76");
	game.settings.Store().SetText("Device_OldID", "id of the machine");
	game.settings.Store().SetText("Device_OldAccount", "76");
	Texts ids;
	// The server has already noted the request when this handler runs, so received.back() is the
	// login being answered.
	game.server.On(LoginC2S::ReqAccountAuthLogin, [&] {
		ids.push_back(nlohmann::json::parse(game.server.received.back().arguments).at("accountID_").dump());
		game.server.Push(LoginS2C::AckLoginAndUserInfo, game.server.account);
	});
	// These three steps are LogIn's way as far as the account, taken one by one because the last
	// needs `true` to ask for a new account. Each step needs the connection made by the one
	// before.
	EXPECT_TRUE(game.Finish(SvrConnect_Gate()));
	EXPECT_TRUE(game.Finish(SvrConnect_Login()));
	EXPECT_TRUE(game.Finish(Send_ReqAccountAuthLogin(true)));
	game.LogIn();
	// An ASSERT, since the lines below would read past the end if a login were missing.
	ASSERT_EQ(ids.size(), 2u);
	EXPECT_EQ(ids[0], ids[1]);
	EXPECT_EQ(ids[0].find("machine"), std::string::npos);
}

TEST(SignIn, EveryFailureAtTheGateEndsTheWait)
{
	// Each case pairs a fault with the one message it must show: a refused join, a join without
	// answer, a request without answer, an empty server list and an error number.
	const std::pair<void (*)(ScriptedServer&), const char*> cases[] = {
		{ [](ScriptedServer& server) { server.onJoin = ScriptedServer::eJoin::Refuse; }, "Msg_Network_ServerConnectionFailed" },
		{ [](ScriptedServer& server) { server.onJoin = ScriptedServer::eJoin::Ignore; }, "Msg_Network_Unstable_Delay" },
		{ [](ScriptedServer& server) { server.Ignore(GateC2S::ReqLoginSvrList); }, "Msg_Network_Unstable_Delay" },
		{ [](ScriptedServer& server) { server.Answer(GateC2S::ReqLoginSvrList, "{}"); }, "Msg_Network_TimeOut" },
		{ [](ScriptedServer& server) { server.Refuse(GateC2S::ReqLoginSvrList, 200006); }, "Sys_Msg_200006" },
	};
	for (const auto& [script, message] : cases)
	{
		OnlineGame game;
		script(game.server);
		EXPECT_FALSE(game.Finish(SvrConnect_Gate()));
		// The time-out must not add a second message to a failure that has been told already.
		game.Pass(20);
		EXPECT_EQ(game.screens.messages, Texts{ message });
	}
}

TEST(SignIn, ARefusedCreditKeyIsFetchedAnewOnce)
{
	// The server says so in its answer, or by an error notice.
	for (const auto& [refusals, error] : { std::pair{ 1, 0 }, { 2, 0 }, { 1, 110050 }, { 2, 110050 }, { 2, 110048 } })
	{
		OnlineGame game;
		game.server.On(GlobalC2S::ReqLogOnCreditKey, [&, refusals = refusals, error = error] {
			// CountOf includes the request being answered. With one refusal the first gives 1 <= 1
			// and is refused, the second 2 <= 1 and is accepted.
			const bool isRefused = game.server.CountOf(GlobalC2S::ReqLogOnCreditKey) <= refusals;
			if (isRefused && error != 0)
				game.server.Push(GlobalS2C::NotiCommonErr, std::to_string(error));
			else
				game.server.Push(GlobalS2C::AckLogOnCreditKey, isRefused ? "{'err_': 10000}" : "{}");
		});
		game.LogIn();
		game.Pass(30);
		// Two logins in each case: a new key is fetched by logging in again, and a second refusal
		// does not bring a third login.
		EXPECT_EQ(game.server.CountOf(LoginC2S::ReqAccountAuthLogin), 2);
		EXPECT_EQ(game.screens.calls, refusals == 1 ? Texts{ "OnPost_LoginSuccess" } : Texts());
		EXPECT_EQ(game.screens.messages, refusals == 1 ? Texts() : Texts{ "Msg_InvalidUser_Account" });
	}
}

TEST(SignIn, AnAccountThatIsNotWholeIsNotPlayedAndReplacesNone)
{
	// The answer names account 78 while 77 is stored, so a cut answer that was believed too early
	// would show as a changed id.
	const ServerScript::Bytes whole = ServerScript::Encode(LoginS2C::AckLoginAndUserInfo, "{'user_': {'uuid_': 78}}");
	// The first answer is complete in its bytes but names no account. The others are cut short at
	// various places, the last by a single byte.
	std::vector<ServerScript::Bytes> answers{ ServerScript::Encode(LoginS2C::AckLoginAndUserInfo, "{}") };
	for (const size_t size : { size_t{ 2 }, size_t{ 46 }, whole.size() / 2, whole.size() - 20, whole.size() - 1 })
		answers.emplace_back(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(size));
	for (const ServerScript::Bytes& answer : answers)
	{
		SCOPED_TRACE(answer.size());
		OnlineGame game;
		game.settings.SetValue(eSAVETYPE::User_AccountUUID, "77");
		game.server.On(LoginC2S::ReqAccountAuthLogin, [&] {
			game.server.PushBytes(answer);
			// This notice normally follows the account. Coming after a broken one, it must not
			// carry the login through.
			game.server.Push(LoginS2C::NotiUserLoginChangeData);
		});
		EXPECT_TRUE(game.Finish(SvrConnect_Gate()));
		EXPECT_TRUE(game.Finish(SvrConnect_Login()));
		EXPECT_FALSE(game.Finish(Send_ReqAccountAuthLogin()));
		game.Pass(30);
		EXPECT_EQ(game.screens.messages, Texts{ "Msg_Network_BrokenAnswer" });
		EXPECT_EQ(game.screens.calls, Texts());
		EXPECT_EQ(game.settings.GetValueToString(eSAVETYPE::User_AccountUUID), "77");
	}
}

TEST(SignIn, ARefusedMoveToTheLobbyEndsItAtOnce)
{
	// Three refusals come as a general error notice, the last one inside the answer to the move
	// itself.
	const std::pair<uint16_t, const char*> refusals[] = { { GlobalS2C::NotiCommonErr, "110048" },
		{ GlobalS2C::NotiCommonErr, "100008" }, { GlobalS2C::NotiCommonErr, "110050" },
		{ GlobalS2C::NotiMoveUserInSvrToSvr, "{'err_': 110048}" } };
	for (const auto& [notice, arguments] : refusals)
	{
		SCOPED_TRACE(arguments);
		OnlineGame game;
		game.server.On(
			LoginC2S::ReqMoveToLobby, [&, notice = notice, arguments = arguments] { game.server.Push(notice, arguments); });
		game.LogIn();
		// Checked straight after LogIn, without a Pass: the refusal must end the sign-in and not
		// wait for a time-out.
		EXPECT_EQ(game.screens.messages.size(), 1u);
		EXPECT_TRUE(game.screens.yes) << "The button leads to the title.";
		// Far beyond the time-outs, which must stay silent once the refusal has been told.
		game.Pass(70);
		EXPECT_EQ(game.screens.messages.size(), 1u);
	}
}

TEST(SignIn, WhoMayNotEnterIsToldWhy)
{
	// Either notice comes in place of the account, and the login must end on it. The second names
	// just the main version, so the missing part counts as 0 and the text says 2.0.
	const std::tuple<uint16_t, const char*, const char*> cases[] = {
		{ LoginS2C::AckErrLoginUserBlock, "{'tm_': 20260101000000000}", "Msg_Network_AccountBlock" },
		{ GlobalS2C::NotiCheckVersionErr, "{'verMain_': 2}", "quit: OnAck_VersionErrToApp 2.0" },
	};
	for (const auto& [notice, arguments, message] : cases)
	{
		OnlineGame game;
		game.server.On(
			LoginC2S::ReqAccountAuthLogin, [&, notice = notice, arguments = arguments] { game.server.Push(notice, arguments); });
		EXPECT_TRUE(game.Finish(SvrConnect_Gate()));
		EXPECT_TRUE(game.Finish(SvrConnect_Login()));
		EXPECT_FALSE(game.Finish(Send_ReqAccountAuthLogin()));
		game.Pass(30);
		EXPECT_EQ(game.screens.messages, Texts{ message });
	}
}

TEST(SignIn, ATimeOutWhileTheAccountIsReadIsToldOnceAndGoesNoFurther)
{
	OnlineGame game;
	game.server.Ignore(StageC2S::ReqGetStageInfo);
	game.LogIn();
	// Several time-outs fit into 60 seconds. One message shows that the sign-in stopped at the
	// first and sent no further requests that would time out in turn.
	game.Pass(60);
	EXPECT_EQ(game.screens.messages, Texts{ "Msg_Network_Unstable" });
	EXPECT_EQ(game.screens.calls, Texts());
}

TEST_F(Queue, FollowsAMoveOnlyToAnotherKindOfGameServer)
{
	// 4 is the lobby, where the game already is, and 5 is the battle server. 5 has to come last,
	// because following it changes the server that the next move is measured against.
	for (const int type : { 0, 1, 4, 6, 9, 200, 5 })
	{
		server.Push(GlobalS2C::NotiMoveUserInSvrToSvr,
			"{'key_': 8, 'info_': " + server.ServerEntry(static_cast<eServerType>(type), { "other.test", 5 }) + "}");
		Pass();
	}
	// A move with an error is not followed, even though it names an address.
	server.Push(GlobalS2C::NotiMoveUserInSvrToSvr,
		"{'err_': 10000, 'info_': " + server.ServerEntry(eServerType::LOGIN, { "refused.test", 5 }) + "}");
	Pass();
	// The sign-in accounts for three joins and the battle server for the fourth, so none of the
	// other moves was followed.
	EXPECT_EQ(server.joins.size(), 4u);
	EXPECT_EQ(server.joins.back(), "BATTLE other.test:5");
	EXPECT_EQ(server.received.at(0).arguments, R"({"uuid_":77,"key_":8})");
}

TEST(ServerError, EachNumberHasItsActionAndEveryWaitEnds)
{
	using enum eRequestEnd;
	constexpr eSceneType kTitle = eSceneType::Title;
	// Each row is an error number, how the refused request ends and which messages appear. The
	// rest is the setting: the scene, whether a coroutine awaits the reply, and how many
	// deliveries the store must report. 100008 and 110017 stand twice because their outcome
	// depends on that setting: 100008 ends the game's connection in the lobby but is a plain
	// refusal at the title.
	const struct
	{
		int error;
		eRequestEnd end;
		Texts shown;
		eSceneType scene = eSceneType::Lobby;
		bool isAwaited = true;
		int delivered = 0;
	} cases[] = {
		{ 110048, Refused, { "Sys_Msg_110048" } },
		{ 424242, Refused, { "Msg_ServerError_Default 424242" } },
		{ 110002, Refused, {} },
		{ 110050, Dropped, {} },
		{ 1008, Dropped, { "Sys_Msg_1008" } },
		{ 110014, TimedOut, { "Sys_Msg_110014" } },
		{ 200007, TimedOut, { "Sys_Msg_200007" } },
		{ 1002, Refused, {} },
		{ 100008, TimedOut, { "Msg_ServerError_Default 100008" } },
		{ 100008, Refused, {}, kTitle },
		{ 110017, Refused, {} },
		{ 110017, Dropped, { "Sys_Msg_110017" }, kTitle, false },
		{ 111404, Dropped, { "Sys_Msg_111404" } },
		{ 111467, Refused, { "Sys_Msg_111467" } },
		{ 111437, Dropped, {}, kTitle, false, 1 },
		{ 200066, Dropped, { "Msg_Continue_SamePassward" } },
	};
	for (const auto& each : cases)
	{
		SCOPED_TRACE(each.error);
		OnlineGame game;
		game.SignIn();
		game.ports.app.SetSceneType(each.scene);
		game.screens.open = { eScreen::ContinueCodePopup };
		// Blocked from the start, so that the check below can tell whether the error has lifted
		// it.
		game.screens.isBlocked = true;
		game.server.Refuse(kSetNick, each.error);
		const Request refused = Rename();
		const Request behind = Send_ReqUserSetMark(1, 1);
		std::optional<Reply> awaited;
		TaskScope screen;
		if (each.isAwaited)
			screen.Start(Await(refused, awaited));

		const Reply reply = game.Finish(refused);
		EXPECT_EQ(reply.end, each.end);
		EXPECT_EQ(reply.result, each.error);
		EXPECT_EQ(awaited.has_value(), each.isAwaited);
		// An error clears the queue behind it too. The waiting request ends as Dropped while the
		// connection lives on, and as TimedOut when the error has closed it.
		EXPECT_EQ(game.Finish(behind).end, each.end == TimedOut ? TimedOut : Dropped);
		EXPECT_FALSE(game.screens.isWaiting || game.screens.isBlocked);
		game.Pass(20);
		EXPECT_EQ(game.screens.messages, each.shown);
		EXPECT_EQ(game.ports.store.delivered, each.delivered);
		EXPECT_EQ(game.screens.calls, Texts());
		// TimedOut marks the errors that close the connection. With them come the button to the
		// title and a server that is down; with the others neither.
		const bool isOver = each.end == TimedOut;
		EXPECT_EQ(game.screens.yes != nullptr, isOver) << "The button leads to the title.";
		EXPECT_EQ(game.server.IsUp(), !isOver);
		EXPECT_EQ(game.Finish(Send_ReqAccountCode()).end, isOver ? TimedOut : Answered) << "Else the pump starts again.";
	}
}

TEST_F(Queue, AnEmbargoedWordEndsTheRequest)
{
	// The notice stands in place of the answer, so it must end the request itself; otherwise the
	// rename would run into its time-out and show a second message.
	server.On(kSetNick, [&] { server.Push(GlobalS2C::NotiEmbargoWordErr, "{'str_': 'Mina'}"); });
	EXPECT_EQ(Finish(Rename()).end, eRequestEnd::Dropped);
	EXPECT_EQ(screens.messages, Texts{ "Msg_Network_EmbargoWord Mina" });
}
