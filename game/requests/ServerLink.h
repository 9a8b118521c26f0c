/// The transport to the game servers: one connection at a time, to the gate, a login, a lobby or a battle server.
///
/// It knows sockets and nothing of the game. GameConnection decides where to go, sends through it and attaches the stubs;
/// the link reports joins and losses, and hands what arrives to `Deliver`. All of it on the main thread.
#pragma once

#include "engine/rmi/Rmi.h"
#include "schema/AppEnums.h"

#include <cstdint>
#include <string>

struct NetConnectInfo
{
	std::string address;
	uint16_t port = 0;
};

enum class eJoinEnd
{
	Joined,
	TimedOut,
	Unreachable, // or it refuses
	Untrusted,   // its certificate is wrong
	WrongVersion,
};

class ServerEvents
{
public:
	/// Once for every Connect and Reconnect, also when it failed.
	virtual void DoOnJoinServerComplete(eServerType server, eJoinEnd end) = 0;
	/// The active connection was lost, for good or while it is being recovered. Not for one that the client left itself.
	virtual void DoOnLeaveServer() = 0;
	/// A message could not be read to its end, and was dropped.
	virtual void DoOnBrokenMessage(uint16_t messageId) = 0;

protected:
	~ServerEvents() = default;
};

class ServerLink : public RmiConnection
{
public:
	void Listen(ServerEvents& events) { _events = &events; }

	/// Leaves the active server, if any, and starts to join this one.
	virtual void Connect(eServerType server, const NetConnectInfo& address) = 0;
	/// Leaves the active server and starts to join it anew.
	virtual void Reconnect() = 0;
	virtual void Release(eConnectKind reason) = 0;
	/// Whether the active server has been joined, and the session has not ended since.
	virtual bool IsUp() const = 0;
	/// Whether the device has a network that may lead to the active server.
	virtual bool IsReachable() const = 0;

	void OnNotHandled(uint16_t messageId) override;
	void OnBrokenMessage(uint16_t messageId, const std::string& problem) override;

protected:
	ServerEvents& Events() const { return *_events; }

private:
	ServerEvents* _events = nullptr;
};

/// For logs: "AckStageEnd", or the number of an unknown message.
std::string MessageName(uint16_t messageId);
