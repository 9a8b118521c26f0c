/// The ServerLink of the real game: a TLS connection to the active server, which is the gate, a login, a lobby or a battle
/// server.
///
/// Events and messages are delivered by a pump that runs in game time, so a paused battle hears nothing until it goes on. The
/// connection itself lives on meanwhile, on the kit's thread.
#pragma once

#include "engine/rmi/NetClient.h"
#include "engine/task/Task.h"
#include "game/requests/ServerLink.h"

#include <functional>

class NetMgrOnline : public ServerLink, private NetEvents
{
public:
	/// `hasNetwork` asks the device.
	explicit NetMgrOnline(std::function<bool()> hasNetwork, const NetTimings& timings = {});
	/// Leaves the active server as a log-out does.
	~NetMgrOnline() override;

	void Connect(eServerType server, const NetConnectInfo& address) override;
	void Reconnect() override;
	void Release(eConnectKind reason) override;
	bool IsUp() const override { return _client.HasServerConnection(); }
	bool IsReachable() const override;
	bool Send(std::span<const HostId> to, const SendContext& context, const MessageBuffer& message) override;

	/// NONE after a release.
	eServerType GetActiveSvrType() const { return _active; }
	/// For tests: see NetClient.
	void FinishTransfers() { _client.FinishTransfers(); }

private:
	void DoConnectByActiveNet();
	void Disconnect(eConnectKind reason) { _client.Disconnect(static_cast<uint8_t>(reason)); }
	Task Pump();

	void OnJoinServerComplete(const NetError& error, const std::string& reply) override;
	void OnLeaveServer(const NetError&) override { Events().DoOnLeaveServer(); }
	void OnServerOffline() override { Events().DoOnLeaveServer(); }
	/// A recovered line brings the answer that is still owed. The next request joins anew all the same, and proves who asks.
	void OnServerOnline() override {}
	void OnMessage(MessageBuffer& message, const CallContext& context) override;
	void OnException(const std::exception& error) override;

	std::function<bool()> _hasNetwork;
	NetTimings _timings;
	NetClient _client{ *this };
	eServerType _active = eServerType::NONE;
	NetConnectInfo _address;
	TaskSlot _pump;
};

/// What the client and a server of this type must agree on when it is joined.
Guid ProtocolVersionOf(eServerType server);
