/*
 * Holds the link to one game server at a time and passes messages to and from it. `Connect` and
 * `Reconnect` drop the old link, and `DoConnectByActiveNet` opens one to `_active` at `_address`.
 * `Pump` then lets the client work at short intervals until `Release` sets `_active` to `NONE`.
 * Incoming messages are delivered only if the active server may speak their service.
 */
#include "game/net/NetMgrOnline.h"

#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/protocol/MessageInfo.h"
#include "game/protocol/WireDigest.h"

#include <algorithm>

// Pause between two rounds of `Pump`, so at most 20 a second.
static constexpr float kPumpSeconds = 0.05f;

/// A server of another generation refuses the client. Without it, each would misread what the other sends.
static constexpr uint8_t kGeneration = 1;
static_assert(kWireDigest == 1829365548,
	"Records, messages or their enumerations have changed. Raise kGeneration, here and in docs/network.md, and put the new "
	"kWireDigest (see game/protocol/WireDigest.h) into this line. Where only a name is new, the digest alone will do.");

// The last byte tells the kinds of server apart, so a lobby and a battle server differ in version
// even within one generation.
Guid ProtocolVersionOf(eServerType server) { return { 'D', 'r', 'a', 'v', 'i', 'x', kGeneration, static_cast<uint8_t>(server) }; }

/// Four services have a server of their own. Any server may speak the other five.
static bool Speaks(eServerType server, std::string_view service)
{
	static constexpr std::pair<std::string_view, eServerType> kOwnServices[] = { { "Gate", eServerType::GATE },
		{ "Login", eServerType::LOGIN }, { "Lobby", eServerType::LOBBY }, { "Battle", eServerType::BATTLE } };
	return std::ranges::none_of(kOwnServices, [&](const auto& own) { return own.first == service && own.second != server; });
}

NetMgrOnline::NetMgrOnline(std::function<bool()> hasNetwork, const NetTimings& timings)
	: _hasNetwork(std::move(hasNetwork)), _timings(timings)
{
}

NetMgrOnline::~NetMgrOnline() { Disconnect(eConnectKind::DISCONNECT_LOGOUT); }

void NetMgrOnline::Connect(eServerType server, const NetConnectInfo& address)
{
	// The old link is dropped while `_active` and `_address` still describe it.
	Disconnect(eConnectKind::DISCONNECT_MOVE_SVR);
	_active = server;
	_address = address;
	DoConnectByActiveNet();
}

void NetMgrOnline::Reconnect()
{
	// Keeps the server and address of the last `Connect`; after `Release` there is none to go back
	// to.
	Disconnect(eConnectKind::DISCONNECT_LOGOUT);
	DoConnectByActiveNet();
}

void NetMgrOnline::DoConnectByActiveNet()
{
	// One pump serves all links, so a change of server leaves it running. `_active` has to be set
	// by now, or its loop would end at once.
	if (!_pump.IsRunning())
		_pump.Start(Pump());
	const std::vector<std::string>& trusted = Application::Instance().ConfigData._trustedCertificates;
	// If this fails, the join is reported as unreachable right here, so that whoever waits for it
	// gets an answer.
	if (_client.Connect({ _address.address, _address.port, ProtocolVersionOf(_active), trusted, _timings }))
		return;
	Log::Warning("There is no address for the server " + EnumText(_active) + ".");
	Events().DoOnJoinServerComplete(_active, eJoinEnd::Unreachable);
}

void NetMgrOnline::Release(eConnectKind reason)
{
	Disconnect(reason);
	// Ends the loop of `Pump`, though one that is waiting still calls `Process` once more.
	_active = eServerType::NONE;
	_address = {};
}

bool NetMgrOnline::IsReachable() const
{
	const std::string& host = _address.address;
	// Loopback hosts are on this device and need no network.
	return host == "localhost" || host == "127.0.0.1" || host == "::1" || _hasNetwork();
}

// The list of hosts is ignored, as the client has just the one link.
bool NetMgrOnline::Send(std::span<const HostId>, const SendContext& context, const MessageBuffer& message)
{
	return _client.Send(context, message);
}

Task NetMgrOnline::Pump()
{
	while (_active != eServerType::NONE)
	{
		co_await Seconds(kPumpSeconds);
		_client.Process();
	}
}

static eJoinEnd JoinEndOf(eNetError error)
{
	// There is no `default`, so a compiler can warn when a new error is not listed.
	switch (error)
	{
	case eNetError::None:
		return eJoinEnd::Joined;
	case eNetError::Certificate:
		return eJoinEnd::Untrusted;
	case eNetError::WrongVersion:
		return eJoinEnd::WrongVersion;
	case eNetError::TimedOut:
		return eJoinEnd::TimedOut;
	case eNetError::Unreachable:
	case eNetError::Refused:
	case eNetError::Lost:
	case eNetError::Garbled:
	case eNetError::ClosedByServer:
		break;
	}
	return eJoinEnd::Unreachable;
}

void NetMgrOnline::OnJoinServerComplete(const NetError& error, const std::string&)
{
	Events().DoOnJoinServerComplete(_active, JoinEndOf(error.type));
}

void NetMgrOnline::OnMessage(MessageBuffer& message, const CallContext& context)
{
	uint16_t id = 0;
	// Only a look at the id; the position goes back so that `Deliver` gets the message from its
	// start.
	message.Read(id);
	message.SetPosition(0);
	const MessageInfo* known = FindMessage(id);
	// An unknown id is not dropped here: it goes to `Deliver`, and to `OnNotHandled` if nothing
	// takes it.
	if (known && !Speaks(_active, known->service))
		Log::Warning(MessageName(id) + " was dropped: it is no message of the server " + EnumText(_active) + ".");
	else if (!Deliver(message, context))
		OnNotHandled(id);
}

void NetMgrOnline::OnException(const std::exception& error) { Log::Exception(error, "Handling a server's message"); }
