/*
 * Carries messages between a client and the script inside one process. What the client sends is
 * handled at once within Send, while answers and joins run as tasks in _underWay and reach the
 * client later. Release cancels those tasks, so nothing from an old connection arrives after a new
 * one has begun.
 */
#include "tests/support/server/ScriptedServer.h"

bool ScriptedServer::Send(std::span<const HostId>, const SendContext& context, const MessageBuffer& message)
{
	Receive(message.Bytes(), context);
	return true;
}

void ScriptedServer::PushBytes(Bytes message, float delay) { _underWay.Start(DeliverLater(std::move(message), delay)); }

Task ScriptedServer::DeliverLater(Bytes bytes, float delay)
{
	co_await Seconds(delay);
	MessageBuffer message(bytes);
	Deliver(message, { .remote = kServerHost });
}

void ScriptedServer::Connect(eServerType server, const NetConnectInfo& address)
{
	// Must come before the new join is started, for it cancels all tasks under way.
	Release(eConnectKind::DISCONNECT_MOVE_SVR);
	_active = server;
	_address = address;
	joins.push_back(std::string(EnumName(server)) + " " + address.address + ":" + std::to_string(address.port));
	if (onJoin != eJoin::Ignore)
		_underWay.Start(Join(server));
}

Task ScriptedServer::Join(eServerType server)
{
	co_await NextFrame();
	_isUp = onJoin == eJoin::Accept;
	Events().DoOnJoinServerComplete(server, _isUp ? eJoinEnd::Joined : eJoinEnd::Unreachable);
}

void ScriptedServer::Release(eConnectKind)
{
	_isUp = false;
	_underWay.CancelAll();
}

void ScriptedServer::Disconnect()
{
	Release(eConnectKind::DISCONNECT_ERR);
	Events().DoOnLeaveServer();
}
