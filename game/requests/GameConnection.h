/// The game's connection to its servers: the request queue, the message handlers, and the chain of joins from the gate over a
/// login server to the lobby. Offline it has nothing to do but to save and to let tickets regenerate.
///
/// The application owns one. Screens never touch it: they call the senders (`UnitRequests.h` and its siblings).
#pragma once

#include "game/requests/RequestQueue.h"
#include "game/requests/ServerLink.h"
#include "game/state/Connection.h"

#include <memory>
#include <optional>

class MessageStubs;
struct PktMsgServerSimple;

class GameConnection : public Connection, public Referable, private ServerEvents, private RequestQueue::Line
{
public:
	/// Without a link only the offline server can be reached, and every join fails. The link must outlive the connection.
	explicit GameConnection(ServerLink* link = nullptr);
	~GameConnection() override;
	/// The Connection in place, which has to be one of these.
	static GameConnection& Current();

	void Start() override;
	bool IsUp() const override { return _link && _link->IsUp(); }
	void DropRequests() override;
	void LogOut() override;
	void SaveLocalData() override;

	ServerLink* Link() const { return _link; }
	RequestQueue& Queue() { return _queue; }
	/// True also while a lost connection is being restored. After a log-out or a time-out only a new sign-in helps.
	bool HasSession() const { return _activeServer != eServerType::NONE; }
	/// Outside the queue: no time-out and no Request. Lost once the session has ended.
	void Send(const OutgoingMessage& message) override;

	// The chain of joins, for the login senders and handlers

	/// Ends when the gate has named a login server.
	Request JoinGate();
	/// Null for a gate that knows none.
	void SetLoginServer(const PktMsgServerSimple* server);
	Request JoinLogin();
	/// Asks the active server for a move to another, which it grants with a notice.
	void AskToMove(const OutgoingMessage& request);
	void MoveTo(const PktMsgServerSimple& server, uint64_t creditKey);
	/// Gives up if a move has been asked for. False if none has.
	bool RefuseMove(uint64_t error);
	/// Whether a server has yet to accept the player. The connection deals with its refusal itself.
	bool AwaitsAdmission() const;
	/// Ends the request that waits for a message which cannot be used, and tells the player.
	void DoOnBrokenMessage(uint16_t messageId) override;
	/// Leaves the server, ends whatever waits, tells the player why and leads back to the title.
	void GiveUp(const std::string& text, int error = 0);

	// Reconnecting without a request. A request that finds the line down sees to it by itself.

	/// Joins the active server anew, at once. False if the connection is up, or if there never was one.
	bool ReSvrConnect();
	/// Whether the connection is up, or not needed. If not, it reconnects.
	bool CheckConnect();

private:
	void DoOnJoinServerComplete(eServerType server, eJoinEnd end) override;
	void DoOnLeaveServer() override;
	void DoOnJoinServerComplete_Login();
	void DoOnJoinServerComplete_Lobby();
	void LogOnWithCreditKey();
	void OnCreditKeyAnswer(const Reply& reply);
	Task ReServerConnect();

	bool IsUsable() const override;
	Task Restore() override;
	void OnSendTimeOut() override;
	float TimeOutSeconds() const override;

	Request Join(eServerType server, const NetConnectInfo& address);
	void Connect(eServerType server, const NetConnectInfo& address);
	void EndJoin(eRequestEnd end);
	void StartTimeOutConnect();
	Task TimeoutCheckConnect();
	void GiveUpFor(std::string_view textKey);

	ServerLink* _link;
	std::unique_ptr<MessageStubs> _stubs;
	RequestQueue _queue{ *this };
	std::optional<Request> _joining;
	NetConnectInfo _loginServer;
	eServerType _activeServer = eServerType::NONE; // joined, or being joined
	eServerType _servertype = eServerType::NONE;   // the lobby counts only once it has accepted the credit key
	uint64_t _creditKey = 0;
	bool _asksToMove = false;
	bool _reconnect = false;
	bool _wasKeyRefused = false; // the account is being signed in once more
	bool _wasReachable = false;  // at the last send
	TaskSlot _connectTimeOut;
	TaskSlot _ping;
	TaskSlot _clock;
	TaskSlot _afterLogin;
};
