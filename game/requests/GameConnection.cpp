/*
 * Leads the player from the gate over a login server to the lobby and keeps that line alive.
 * `Join` and `MoveTo` both lead to `Connect`, the link reports back to `DoOnJoinServerComplete`,
 * and lobby and battle servers then have to accept a credit key. `_activeServer` is the server
 * being joined or used, while `_servertype` is the one that counts as reached, and comparing them
 * tells a reconnect from a first join. `_connectTimeOut` watches over the steps that run outside
 * the queue. Failures that cannot be mended end in `GiveUp`, which logs out and returns to the
 * title.
 */
#include "game/requests/GameConnection.h"

#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/ports/ScreenPort.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/GateMessages.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LoginMessages.h"
#include "game/requests/LobbyChecks.h"
#include "game/requests/LoginRequests.h"
#include "game/requests/MessageStubs.h"
#include "game/requests/SchoolRequests.h"
#include "game/requests/Sending.h"
#include "game/requests/ServerErrors.h"
#include "game/state/AccountChanges.h"
#include "game/state/ServerTime.h"

static constexpr float kPingSeconds = 300;
static constexpr float kNetworkPatience = 120; // seconds that a request waits for the device to have a network again
static constexpr float kReconnectPause = 3;    // seconds for a network that has just come back to settle

static NetConnectInfo AddressOf(const PktMsgServerSimple& server)
{
	std::string address = server.GetAddr();
	// NUL characters are removed wherever they stand, since a `std::string` would keep them as
	// part of the host name: "host\0\0" becomes "host".
	std::erase(address, '\0');
	return { std::move(address), server.startPort_ };
}

static Task KeepAlive()
{
	while (true)
	{
		// The wait comes first, so the first ping goes out five minutes after the lobby was
		// joined. The loop has no end of its own; `LogOut` cancels it.
		co_await Seconds(kPingSeconds);
		Send_ReqPing();
	}
}

/// Offline no server tells that time has passed. And the time that a page shows goes on without any answer, as does what it
/// offers by the hour or the day, so open screens are drawn anew each minute.
static Task WatchClock()
{
	// Whole minutes of server time, rounded down: 119 seconds give 1, and 120 give 2.
	const auto minute = [] { return GetCurrentServerTime(Info()).Ticks() / (TimeSpan::kTicksPerSecond * 60); };
	int64_t drawn = minute();
	while (true)
	{
		co_await RealSeconds(1);
		// Membership is read before `Proc_PassTime` runs, because that call can change it. The
		// notice goes out just for the step from not joined to joined.
		if (const bool wasAlone = !Info().UserData.IsJoin(); IsOffline() && Local().Proc_PassTime())
			if (wasAlone && Info().UserData.IsJoin())
				TellOfMembership();
		if (std::exchange(drawn, minute()) != drawn)
			++accountChanges;
	}
}

GameConnection::GameConnection(ServerLink* link) : _link(link)
{
	if (!link)
		return;
	link->Listen(*this);
	// Made in the body because the stubs refer to `_queue`, which is declared after `_stubs` and
	// therefore constructed later.
	_stubs = std::make_unique<MessageStubs>(*link, _queue);
}

// Defined here, where `MessageStubs` is complete; the header only declares it, and `unique_ptr`
// needs the full type to delete it.
GameConnection::~GameConnection() = default;

// The cast to a reference throws `std::bad_cast` if another kind of connection is in place.
GameConnection& GameConnection::Current() { return dynamic_cast<GameConnection&>(Instance()); }

void GameConnection::Start()
{
	DropRequests();
	_clock.Start(WatchClock());
	_reconnect = false;
}

void GameConnection::DropRequests()
{
	// Without this the timer of an abandoned join would still run out and send the player back to
	// the title.
	_connectTimeOut.Cancel();
	_queue.ClearProtocolData();
	EndJoin(eRequestEnd::Dropped);
}

void GameConnection::LogOut()
{
	// The tasks that send by themselves stop first, so they cannot queue anything new behind the
	// clean-up. `_clock` runs on, and `_loginServer` is kept. With `_activeServer` at `NONE`,
	// `ReSvrConnect` refuses to act until somebody signs in again.
	_afterLogin.Cancel();
	_ping.Cancel();
	DropRequests();
	_servertype = _activeServer = eServerType::NONE;
	_creditKey = 0;
	_asksToMove = _reconnect = _wasKeyRefused = Info().IsConnect = false;
	if (_link)
		_link->Release(eConnectKind::DISCONNECT_LOGOUT);
}

void GameConnection::SaveLocalData() { Local().SaveLocalData(); }

// Joins ---------------------------------------------------------------------------------------------------------------

Request GameConnection::JoinGate()
{
	// This also ends a join that is still pending, so the new one cannot be turned away as a
	// duplicate.
	DropRequests();
	const Application& app = Application::Instance();
	return Join(eServerType::GATE, { app.GetServerAddr(), static_cast<uint16_t>(app.GetServerPort()) });
}

void GameConnection::SetLoginServer(const PktMsgServerSimple* server)
{
	// A list that arrives after the gate has been left must not end a join that belongs to another
	// server.
	if (_servertype != eServerType::GATE)
		return;
	if (!server)
		return GiveUpFor("Msg_Network_TimeOut");
	_connectTimeOut.Cancel();
	_loginServer = AddressOf(*server);
	EndJoin(eRequestEnd::Answered);
}

Request GameConnection::JoinLogin() { return Join(eServerType::LOGIN, _loginServer); }

Request GameConnection::Join(eServerType server, const NetConnectInfo& address)
{
	// A second join gets its own request, ended at once, and the first goes on undisturbed.
	if (_joining)
		return Request::Ended(eRequestEnd::Duplicate);
	// Stored before `Connect`, which can give up at once if there is no link. `GiveUp` then finds
	// the request and ends it, and the caller still holds his copy.
	const Request request = _joining.emplace();
	Connect(server, address);
	return request;
}

void GameConnection::EndJoin(eRequestEnd end)
{
	// The member is emptied before `End` runs, so a callback that starts the next join does not
	// meet the old one.
	if (const std::optional<Request> joining = std::exchange(_joining, std::nullopt))
		joining->End({ .end = end });
}

void GameConnection::AskToMove(const OutgoingMessage& request)
{
	// The move is granted by a notice, not by an answer in the queue, so the join timer has to
	// cover the wait. `Connect` clears `_asksToMove` when the move begins.
	StartTimeOutConnect();
	_asksToMove = true;
	Send(request);
}

bool GameConnection::RefuseMove(uint64_t error)
{
	if (!_asksToMove)
		return false;
	GiveUp(GetServerErrorText(error), static_cast<int>(error));
	return true;
}

void GameConnection::MoveTo(const PktMsgServerSimple& server, uint64_t creditKey)
{
	// Stored before connecting, because `LogOnWithCreditKey` sends it as soon as the new server is
	// joined.
	_creditKey = creditKey;
	const auto type = static_cast<eServerType>(server.svrTP_);
	if (type < eServerType::GATE || type > eServerType::BATTLE)
		Log::Warning("A move to a server of type " + std::to_string(server.svrTP_) + " was ignored.");
	else if (type == _activeServer)
		Log::Warning("A move to another server of the same type was ignored.");
	else
		Connect(type, AddressOf(server));
}

void GameConnection::Connect(eServerType server, const NetConnectInfo& address)
{
	_asksToMove = Info().IsConnect = false;
	if (!_link)
	{
		Log::Error("The game is set to play online, but has no link to the servers.");
		return GiveUpFor("Msg_Network_TimeOut");
	}
	// The server is recorded and the timer started before the link is told to connect, so a result
	// that comes at once finds the right server and a timer to cancel.
	_activeServer = server;
	StartTimeOutConnect();
	_link->Connect(server, address);
}

static std::string_view JoinProblem(eJoinEnd end)
{
	switch (end)
	{
	case eJoinEnd::Untrusted:
		return "Msg_Network_Untrusted";
	case eJoinEnd::WrongVersion:
		return "Msg_Network_WrongVersion";
	case eJoinEnd::TimedOut:
		return "Msg_Network_TimeOut";
	case eJoinEnd::Joined:
	case eJoinEnd::Unreachable:
		break;
	}
	return "Msg_Network_ServerConnectionFailed";
}

void GameConnection::DoOnJoinServerComplete(eServerType server, eJoinEnd end)
{
	_connectTimeOut.Cancel();
	if (end != eJoinEnd::Joined)
		return GiveUpFor(JoinProblem(end));
	Info().IsConnect = true;
	// Returning here leaves `_servertype` as it was. If the line breaks before the lobby has
	// accepted the key, `ReSvrConnect` therefore does not take it for a session to resume.
	if (server == eServerType::LOBBY)
		return DoOnJoinServerComplete_Lobby();
	_servertype = server;
	if (server == eServerType::GATE)
	{
		StartTimeOutConnect(); // the list is asked for outside the queue, and the title waits for it
		Send(Serialize(&PacketGate::ReqLoginSvrList));
	}
	else if (server == eServerType::LOGIN)
		DoOnJoinServerComplete_Login();
	else
		LogOnWithCreditKey();
}

void GameConnection::DoOnLeaveServer() { Info().IsConnect = false; }

void GameConnection::DoOnBrokenMessage(uint16_t messageId)
{
	// Whatever is missing on the way to the lobby, the server would go on, and the player without his account.
	if (_servertype == eServerType::GATE || _servertype == eServerType::LOGIN)
		return GiveUpFor("Msg_Network_BrokenAnswer");
	// A broken message that no request waits for is passed over without a word.
	if (!_queue.IsAwaited(messageId))
		return;
	Screens().ShowSystemToast(Info().Texts.GetText("Msg_Network_BrokenAnswer"));
	_queue.RecvProtocolData(messageId, { .end = eRequestEnd::Broken });
}

void GameConnection::DoOnJoinServerComplete_Login()
{
	// This completes the request of `JoinLogin`. On the ordinary way its requester goes on with
	// the sign-in; after a refused key the lines below do so instead.
	EndJoin(eRequestEnd::Answered);
	if (!_wasKeyRefused)
		return;
	// Nobody else would ask: the player has touched the title long ago, and waits.
	Send_ReqAccountAuthLogin().Then(*this, [this](const Reply& reply) {
		if (reply.end == eRequestEnd::Refused)
			GiveUpFor("Msg_InvalidUser_Account");
	});
}

void GameConnection::DoOnJoinServerComplete_Lobby()
{
	Info().IsRefreshSchoolData = true;
	_ping.Start(KeepAlive());
	// The exchange uses the flag up, so the next join counts as a first one unless `ReSvrConnect`
	// sets it again.
	if (std::exchange(_reconnect, false))
	{
		// On this line the server does not know the player: everything else would be refused, too.
		Send_ReqReConnectUserInfo().Then(*this, [this](const Reply& reply) {
			if (reply.end == eRequestEnd::Refused)
				GiveUp(GetServerErrorText(static_cast<uint64_t>(reply.result), "Sys_Msg_110014"));
		});
		return;
	}
	LogOnWithCreditKey();
}

void GameConnection::LogOnWithCreditKey()
{
	const PktMsgUserServerMoveReq key{ .uuid_ = static_cast<uint64_t>(Info().UserData.UUID), .key_ = _creditKey };
	// It goes in front of the requests already waiting, which the server would refuse before it
	// knows the player.
	_queue.AddFirst(Serialize(&PacketGlobal::ReqLogOnCreditKey, key)).Then(*this, [this](const Reply& reply) {
		OnCreditKeyAnswer(reply);
	});
}

void GameConnection::OnCreditKeyAnswer(const Reply& reply)
{
	// The key serves for one attempt, so it is cleared whatever the outcome.
	_creditKey = 0;
	const auto* answer = reply.Record<PktMsgUserServerMoveAck>();
	if (answer && answer->err_ == eZAVErr::SUCCESS_OK)
	{
		_servertype = _activeServer;
		_wasKeyRefused = false;
		if (_servertype == eServerType::LOBBY)
			_afterLogin.Start(CheckRecvNotiUserLoginChangeData());
	}
	else if (answer || reply.end == eRequestEnd::Refused)
	{
		// The first refusal finds the flag false, sets it and goes back to the login server, where
		// `DoOnJoinServerComplete_Login` signs in again and a new key follows. A second refusal
		// finds it true and gives up, which prevents an endless round. Acceptance clears it. A
		// request that was dropped or timed out comes to neither branch.
		if (std::exchange(_wasKeyRefused, true))
			return GiveUpFor("Msg_InvalidUser_Account");
		DropRequests(); // the login server would get them
		Connect(eServerType::LOGIN, _loginServer);
	}
}

bool GameConnection::AwaitsAdmission() const
{
	// The answer to a sign-in counts just during the repeated one, since the first is in the hands
	// of its requester.
	return _queue.IsAwaited(GlobalS2C::AckReConnectUserInfo) || _queue.IsAwaited(GlobalS2C::AckLogOnCreditKey) ||
		(_wasKeyRefused && _queue.IsAwaited(LoginS2C::AckLoginAndUserInfo));
}

// The line under the queue --------------------------------------------------------------------------------------------

bool GameConnection::IsUsable() const
{
	// A device that never had a network may still reach a server of its own.
	return Info().IsConnect && _link && _link->IsUp() && (!_wasReachable || _link->IsReachable());
}

void GameConnection::Send(const OutgoingMessage& message)
{
	if (!_link || !_link->IsUp())
		return;
	// Remembered at the moment of sending, so `IsUsable` asks for a network only if there was one
	// the last time something was sent.
	_wasReachable = _link->IsReachable();
	_link->Send({ &kServerHost, 1 }, message.context, message.bytes);
}

Task GameConnection::Restore()
{
	// While a join is under way, the request only has to wait for it.
	if (!_connectTimeOut.IsRunning())
		co_await ReServerConnect();
	// Ends in one of two ways: the join succeeds, or the timer is no longer running because the
	// attempt was given up.
	co_await Until([this] { return Info().IsConnect || !_connectTimeOut.IsRunning(); });
}

Task GameConnection::ReServerConnect()
{
	if (_activeServer == eServerType::NONE)
		co_return StartTimeOutConnect(); // only a sign-in can help
	// `_link` cannot be null here: `_activeServer` leaves `NONE` in `Connect` alone, after the
	// link has been tested.
	const auto isReachable = [this] { return _link->IsReachable(); };
	do
	{
		// `First` yields the index of the wait that finished: 0 for the network, 1 when 120
		// seconds have passed without one.
		const size_t first = co_await First(Until(isReachable), Seconds(kNetworkPatience));
		if (first != 0)
			co_return GiveUpFor("Msg_Network_TimeOut");
		if (IsUsable())
			co_return;
		// `ReSvrConnect` does nothing while this is set. If the network vanishes again during the
		// pause, the loop starts over with its full patience.
		Info().IsConnect = false;
		co_await Seconds(kReconnectPause);
	} while (!isReachable());
	ReSvrConnect();
}

bool GameConnection::ReSvrConnect()
{
	if (Info().IsConnect || _activeServer == eServerType::NONE || _connectTimeOut.IsRunning())
		return false;
	// A session is resumed only if the lobby had accepted the player. Otherwise the join goes
	// through the credit key once more.
	_reconnect = _activeServer == eServerType::LOBBY && _servertype == eServerType::LOBBY;
	StartTimeOutConnect();
	_link->Reconnect();
	return true;
}

bool GameConnection::CheckConnect()
{
	if (IsOffline() || Info().IsConnect || (_link && _link->IsUp()))
		return true;
	// The result is false even when the reconnect succeeds later, so the caller has to ask again.
	ReSvrConnect();
	return false;
}

float GameConnection::TimeOutSeconds() const { return Info().GameConfig.NetTimeOutSend; }

void GameConnection::OnSendTimeOut() { GiveUpFor("Msg_Network_Unstable"); }

// One timer serves joins, moves and the gate's list. While it runs, `Restore` and `ReSvrConnect`
// take a join to be under way and start no other.
void GameConnection::StartTimeOutConnect() { _connectTimeOut.Start(TimeoutCheckConnect()); }

Task GameConnection::TimeoutCheckConnect()
{
	co_await Seconds(TimeOutSeconds());
	GiveUpFor("Msg_Network_Unstable_Delay");
}

void GameConnection::GiveUpFor(std::string_view textKey) { GiveUp(Info().Texts.GetText(textKey)); }

void GameConnection::GiveUp(const std::string& text, int error)
{
	// The waiting requests are taken out before `LogOut`, which would otherwise end them as
	// dropped, without the error number. The join goes to the front and so hears of the failure
	// first.
	std::vector<Request> waiting = _queue.TakeAll();
	if (const std::optional<Request> joining = std::exchange(_joining, std::nullopt))
		waiting.insert(waiting.begin(), *joining);
	// Or a late join, or the next step of the sign-in, would go on behind the message and bring a second one.
	LogOut();
	ConfirmAndMoveToTitle(text);
	// Ended last, when the connection is reset and the message is on its way, so callbacks find
	// the logged-out state. They get `TimedOut` whatever the cause, with the server's error number
	// if there was one.
	for (const Request& request : waiting)
		request.End({ .end = eRequestEnd::TimedOut, .result = error });
}
