// Whatever happens to the line, the player goes on, or is told and stands at a title from which signing in works.
#include "OnlinePlayer.h"

#include "game/base/Application.h"
#include "game/protocol/GateMessages.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/LoginMessages.h"
#include "game/requests/UserRequests.h"

using enum eServerType;

// Stands in the message column of the tables below. Being null, it also serves as the condition:
// no message, so the player has to get through.
static constexpr const char* kGoesOn = nullptr;
static Config& GetConfig() { return Application::Instance().ConfigData; }

/// Its own limits run in real time. They are out of reach here, so that the game's, in stepped time, always come first.
static NetMgrOnline PatientLink()
{
	constexpr std::chrono::hours kNever(1);
	return NetMgrOnline([] { return true; }, { .join = kNever, .silence = kNever, .recovery = kNever });
}

// Mending puts up a new gate, so the game has to be led to it again. Configure also restores the
// ports and certificates that some cases spoil.
static void Mend(SocketServers& servers)
{
	servers.Mend();
	servers.Configure(GetConfig());
}

// Each case goes back to the title, meets one fault and ends either in the lobby or with its
// message. After a message the servers are mended and the same player has to get in, without a
// restart.
TEST(Faults, OnTheWayToTheLobby)
{
	SocketServers servers;
	// Gives a step to be run when its case comes up, so the change is copied into it. The game is
	// configured again because the new gate has its own port and certificate.
	const auto gateWith = [&](std::function<void(LoopbackServer::Options&)> change) {
		return [&servers, change] {
			servers.ReplaceGate(change);
			servers.Configure(GetConfig());
		};
	};
	// The fault strikes after the request has arrived but before the player is sent on, so the
	// directions to the lobby meet a line that is already disturbed.
	const auto atTheMove = [&](std::function<void()> fault) {
		return [&servers, fault] {
			servers.On(LoginC2S::ReqMoveToLobby, [&servers, fault] {
				fault();
				servers.Push(
					GlobalS2C::NotiMoveUserInSvrToSvr, "{'info_': " + servers.ServerEntry(LOBBY, servers.AddressOf(LOBBY)) + "}");
			});
		};
	};
	const auto blocked = [&] { servers.Push(LoginS2C::AckErrLoginUserBlock, "{'tm_': 20270101000000000}"); };
	const struct
	{
		const char* name;
		std::function<void()> arrange;
		const char* message;
		// Runs between a title that has connected and the touch on the start button. It is not
		// reached if a message is already showing.
		std::function<void()> beforeTouch = [] {};
	} cases[] = {
		{ "nobody listens", [] { GetConfig().ServerPort.fill(1); }, "Msg_Network_ServerConnectionFailed" },
		{ "no address", [] { GetConfig().ServerPort.fill(0); }, "Msg_Network_ServerConnectionFailed" },
		{ "self-signed", [] { GetConfig()._trustedCertificates.clear(); }, "Msg_Network_Untrusted" },
		{ "expired", gateWith([](auto& gate) { gate.certificate = TestCertificate::Make("IP:127.0.0.1", -1); }),
			"Msg_Network_Untrusted" },
		{ "another's certificate", gateWith([](auto& gate) { gate.certificate = TestCertificate::Make("DNS:other.invalid"); }),
			"Msg_Network_Untrusted" },
		{ "another version", gateWith([](auto& gate) { gate.version = { 9 }; }), "Msg_Network_WrongVersion" },
		{ "no login server", [&] { servers.Answer(GateC2S::ReqLoginSvrList, "{}"); }, "Msg_Network_TimeOut" },
		{ "a silent gate", [&] { servers.SetSilent(GATE, true); }, "Msg_Network_Unstable_Delay" },
		{ "blocked", [&] { servers.On(LoginC2S::ReqAccountAuthLogin, blocked); }, "Msg_Network_AccountBlock" },
		{ "a full lobby", [&] { servers.Refuse(LoginC2S::ReqMoveToLobby, 100008); }, "Sys_Msg_100008" },
		{ "forgotten at the title", [] {}, kGoesOn, [&] { servers[LOGIN].ForgetSession(); } },
		{ "cut during the move", atTheMove([&] { servers[LOGIN].CutLine(); }), kGoesOn },
		{ "forgotten during the move", atTheMove([&] { servers[LOGIN].ForgetSession(); }), "Msg_Network_Unstable_Delay" },
		{ "silent after the move", atTheMove([&] { servers.SetSilent(LOBBY, true); }), "Msg_Network_Unstable_Delay" },
	};
	NetMgrOnline link = PatientLink();
	OnlinePlayer player(servers, &link);
	// The first sign-in is undisturbed, so every case starts from a running game that returns to
	// the title.
	player.SignIn();
	for (const auto& each : cases)
	{
		SCOPED_TRACE(each.name);
		// The count of logins below is meant for this case alone.
		servers.received.clear();
		each.arrange();
		player.Info().MoveToTitle();
		player.WaitForTitle();
		player.PassChecks();
		// Some faults already show while the title connects. There is then no start button to
		// press, and the message is handled below.
		if (!player.SeesMessage())
		{
			each.beforeTouch();
			player.Tap("TitlePopup/kBtnStart");
		}
		if (each.name == std::string_view("blocked"))
		{
			player.Wait(20); // no time-out puts its message over this one
			player.WaitForText("2027");
			player.Tap("SystemMessageUnit/kOkBtn"); // another account may enter
		}
		else if (each.message)
			player.Acknowledge(Text(each.message));
		else
			player.WaitForLobby();
		// A login may be missing, if the fault came first, but it must not be sent twice, however
		// often the line is restored.
		EXPECT_LE(servers.CountOf(LoginC2S::ReqAccountAuthLogin), 1);
		Mend(servers);
		// A player who was told something stands at the title again, and proves here that signing
		// in works. The others are in the lobby already.
		if (each.message)
		{
			player.WaitForTitle();
			player.PassChecks();
			player.Tap("TitlePopup/kBtnStart");
			player.WaitUntil([] { return Application::Instance().SceneType == eSceneType::Lobby; }, "the lobby");
			player.WaitUntil([] { return !Application::Instance().IsLoadingScene(); }, "the lobby to open");
		}
	}
}

// Each case disturbs a single rename at a different moment. The request has to end either way, and
// the name shows whether its answer got through.
TEST(Faults, InTheLobby)
{
	constexpr uint16_t kRename = LobbyC2S::ReqUserSetNick;
	SocketServers servers;
	NetMgrOnline link = PatientLink();
	OnlinePlayer player(servers, &link);
	LoopbackServer& lobby = servers[LOBBY];
	// Encoded once, so that the same answer can be sent whole or be cut off in the middle.
	const ServerScript::Bytes renamed = ServerScript::Encode(LobbyS2C::AckUserSetNick, "{'nick_': {'str_': 'Mina'}}");

	using Fault = std::function<void()>;
	const Fault cut = [&] { lobby.CutLine(); };
	const Fault forget = [&] { lobby.ForgetSession(); };
	const Fault silence = [&] { servers.SetSilent(LOBBY, true); };
	// The fault is copied into both inner functions, since the parameter is gone by the time a
	// request sets them off.
	const auto beforeTheAnswer = [&](Fault fault) -> Fault {
		return [&, fault] { servers.On(kRename, [&, fault] { fault(), servers.PushBytes(renamed); }); };
	};
	// The fault falls into a time scale of zero, and the game must not notice for two seconds.
	// Once time runs again, a fifth of a second lets it find out before the rename is sent.
	const auto inAPause = [&](Fault fault) -> Fault {
		return [&, fault] {
			player.GetWorld().SetTimeScale(0);
			fault();
			player.Wait(2);
			EXPECT_TRUE(player.Info().IsConnect) << "A pause hears nothing.";
			player.GetWorld().SetTimeScale(1);
			player.Wait(0.2f);
		};
	};
	const auto inTheReconnect = [&](Fault fault) -> Fault {
		return [&, fault] {
			// A lost session is what makes the client reconnect, and the handler below waits for
			// that.
			forget();
			player.Wait(0.2f);
			servers.On(GlobalC2S::ReqReConnectUserInfo, [&, fault] {
				// Puts a plain answer in place of this handler, so that a second attempt to
				// reconnect does not meet the fault again.
				servers.Answer(GlobalC2S::ReqReConnectUserInfo, "{}");
				fault();
				servers.Push(GlobalS2C::AckReConnectUserInfo);
			});
		};
	};
	const struct
	{
		const char* name;
		Fault arrange;
		const char* message;
		// Runs right after the request was sent, while it is still open.
		Fault meanwhile = [] {};
	} cases[] = {
		{ "cut before the request", cut, kGoesOn },
		{ "forgotten before the request", [&] { forget(), player.Wait(0.2f); }, kGoesOn },
		{ "silent before the request", silence, "Msg_Network_Unstable" },
		{ "silent for a while", silence, kGoesOn, [&] { player.Wait(5), servers.SetSilent(LOBBY, false); } },
		{ "cut before the answer", beforeTheAnswer(cut), kGoesOn },
		{ "forgotten before the answer", beforeTheAnswer(forget), "Msg_Network_Unstable" },
		{ "silent before the answer", beforeTheAnswer(silence), "Msg_Network_Unstable" },
		{ "garbled before the answer", beforeTheAnswer([&] { lobby.SendRaw("HTTP/1.1 400"); }), "Msg_Network_Unstable" },
		{ "cut inside the answer", [&] { servers.On(kRename, [&] {
											 // The answer starts to arrive and breaks off, so the
											 // client holds a part of it that must neither be used
											 // nor lost for good.
											 lobby.CutLineInside({ renamed.begin(), renamed.end() });
										 }); },
			kGoesOn },
		{ "cut in a pause", inAPause(cut), kGoesOn },
		{ "forgotten in a pause", inAPause(forget), kGoesOn },
		{ "cut in the reconnect", inTheReconnect(cut), kGoesOn },
		{ "forgotten in the reconnect", inTheReconnect(forget), "Msg_Network_Unstable" },
		{ "silent at the reconnect", [&] { forget(), player.Wait(0.2f), silence(); }, "Msg_Network_Unstable_Delay" },
	};
	player.SignIn();
	for (const auto& each : cases)
	{
		SCOPED_TRACE(each.name);
		// Comes before `arrange`, which may replace this answer with a disturbed one.
		servers.Answer(kRename, "{'nick_': {'str_': 'Mina'}}");
		servers.received.clear();
		// Otherwise the name from the case before would pass for a success of this one.
		player.Info().UserData.NickName.clear();
		each.arrange();
		const Request request = Send_ReqUserSetNick("Mina", 0);
		each.meanwhile();
		// The outcome is null for as long as the request is open, so this waits for success and
		// failure alike.
		player.WaitUntil([&] { return request.Outcome() != nullptr; }, "the request to end");
		EXPECT_EQ(player.Info().UserData.NickName, each.message ? "" : "Mina");
		if (each.message)
			player.Acknowledge(Text(each.message));
		Mend(servers);
		if (each.message)
		{
			player.WaitForTitle();
			player.SignIn();
		}
		// Checked after the new sign-in, so a rename that was sent again on the fresh line would
		// be counted too.
		EXPECT_LE(servers.CountOf(kRename), 1);
		player.Await([]() -> Task { co_await Send_ReqReflashLoginBonus(); }()); // the next case finds a joined lobby
		EXPECT_FALSE(player.SeesMessage());
	}
}
