/// The client's connection to a game server: TLS, checked certificates, keep-alive, and recovery from a short loss of the line
/// without losing or doubling a message.
///
/// Sockets and name lookups belong to a thread of its own, so no call here waits, and the connection lives on while the game
/// is paused. Events and messages reach the main thread only inside `Process`. One object can connect again and again.
#pragma once

#include "engine/core/EnumNames.h"
#include "engine/rmi/Frames.h"
#include "engine/rmi/Rmi.h"

#include <chrono>
#include <exception>
#include <memory>
#include <string>
#include <vector>

enum class eNetError
{
	None,
	Unreachable, // no such name, nobody listens, or no TLS there
	Certificate, // not trusted, expired, or for another name
	WrongVersion,
	Refused,
	TimedOut,
	Lost,    // and not recovered
	Garbled, // the server sent what is no frame, or far too much
	ClosedByServer,
};
ENUM_NAMES(eNetError, None, Unreachable, Certificate, WrongVersion, Refused, TimedOut, Lost, Garbled, ClosedByServer)

struct NetError
{
	eNetError type = eNetError::None;
	std::string comment;
};

struct NetTimings
{
	using Time = std::chrono::milliseconds;

	Time join{ 15'000 };
	Time keepAlive{ 2'000 };
	Time silence{ 7'000 };   // a line that brings nothing for so long is taken for lost
	Time recovery{ 20'000 }; // how long new lines are tried then; 0: no recovery
	Time redial{ 500 };
};

struct NetConnectParams
{
	std::string address;
	uint16_t port = 0;
	Guid version{};
	/// PEM texts of certificates that are trusted beside the system's.
	std::vector<std::string> trusted;
	NetTimings timings;
};

class NetEvents
{
public:
	/// Once for each Connect, also when it failed.
	virtual void OnJoinServerComplete(const NetError& error, const std::string& reply) = 0;
	/// The session is over. Not after the client's own Disconnect.
	virtual void OnLeaveServer(const NetError& error) = 0;
	/// The line is lost and being recovered; what is sent meanwhile is kept. OnServerOnline or OnLeaveServer follows.
	virtual void OnServerOffline() = 0;
	virtual void OnServerOnline() = 0;
	virtual void OnMessage(MessageBuffer& message, const CallContext& context) = 0;
	/// What one of the others threw.
	virtual void OnException(const std::exception& error) = 0;

protected:
	~NetEvents() = default;
};

class NetClient
{
public:
	explicit NetClient(NetEvents& events);
	/// Gives a last Disconnect a tenth of a second to leave.
	~NetClient();
	NetClient(const NetClient&) = delete;
	NetClient& operator=(const NetClient&) = delete;

	/// False, and no event follows, without an address or while there is a connection already.
	bool Connect(NetConnectParams params);
	/// Tells the server why. Events and messages that were still waiting are dropped.
	void Disconnect(uint8_t comment);
	/// From the join to the leave, as `Process` has told them; also during a recovery.
	bool HasServerConnection() const { return _state == eState::Joined; }

	/// False without a connection, and for a message that no frame can hold. Every message is encrypted, whatever the
	/// context says, and all keep their order.
	bool Send(const SendContext& context, const MessageBuffer& message);
	/// Delivers what has happened. Handlers may connect, disconnect and send, but not destroy this object.
	void Process();
	/// For tests that step a clock: blocks until the server has all that was sent and `Process` has all that it sent before, or
	/// until the session is over.
	void FinishTransfers();

private:
	enum class eState
	{
		Idle,
		Joining,
		Joined,
	};
	class Worker;

	void Dispatch(struct NetEvent& event);

	NetEvents& _events;
	std::unique_ptr<Worker> _worker;        // from the first Connect on
	std::shared_ptr<class NetInbox> _inbox; // of the present session
	eState _state = eState::Idle;
};
