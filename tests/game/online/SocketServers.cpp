/*
 * Runs the scripted servers on real sockets and ties their traffic to the game's frames. Run takes
 * what has arrived, hands it to the script and waits for transfers to finish, so that answers are
 * there before the game goes on. Put creates a server, Mend returns to a working state, and
 * Configure must follow whenever the gate is replaced.
 */
#include "SocketServers.h"

#include "game/tables/Config.h"

using enum eServerType;

SocketServers::SocketServers()
{
	// The gate is missing here because Mend puts it up, along with the sign-in answers.
	for (const eServerType type : { LOGIN, LOBBY, BATTLE })
		Put(type);
	Mend();
}

void SocketServers::Put(eServerType type, const std::function<void(LoopbackServer::Options&)>& change)
{
	LoopbackServer::Options options{ ProtocolVersionOf(type), _certificate };
	if (change)
		change(options);
	// The new server is made before the old one is destroyed, so both exist for a moment and
	// cannot share a port.
	_servers[type] = std::make_unique<LoopbackServer>(std::move(options));
}

void SocketServers::ReplaceGate(const std::function<void(LoopbackServer::Options&)>& change) { Put(GATE, change); }

void SocketServers::Mend()
{
	if (_silent != NONE)
		SetSilent(_silent, false);
	Put(GATE);
	LetSignIn(AddressOf(LOGIN), AddressOf(LOBBY));
}

void SocketServers::Configure(Config& config) const
{
	const auto custom = static_cast<size_t>(eServerSelectType::Custom);
	const NetConnectParams gate = _servers.at(GATE)->Params();
	config._network = true;
	config._serverSelectType = eServerSelectType::Custom;
	config.ServerAddr.at(custom) = gate.address;
	config.ServerPort.at(custom) = gate.port;
	// A replaced gate may have a certificate of its own, while the other servers keep the common
	// one, so both are trusted.
	config._trustedCertificates = { gate.trusted.at(0), _certificate.certificate };
}

void SocketServers::SetSilent(eServerType type, bool isSilent)
{
	_servers.at(type)->SetSilent(isSilent);
	// Only one silent server is remembered, so a second would make the game wait for the first
	// again.
	_silent = isSilent ? type : NONE;
}

Task SocketServers::Run(NetMgrOnline& link)
{
	const auto finishTransfers = [&] {
		// A silent server would keep the game waiting here, and its own time limits would not be
		// reached.
		if (link.GetActiveSvrType() != _silent)
			link.FinishTransfers();
	};
	while (true)
	{
		co_await NextFrame();
		finishTransfers();
		for (const auto& [type, server] : _servers)
			for (const std::string& message : server->TakeMessages())
			{
				// Set before the script runs, since its answers go out through the server noted
				// here.
				_spokenTo = type;
				Receive(Bytes(message.begin(), message.end()), {});
				finishTransfers();
			}
	}
}

void SocketServers::PushBytes(Bytes message, float delay)
{
	if (delay > 0)
		_delayed.Start(PushLater(std::move(message), delay));
	else
		_servers.at(_spokenTo)->Send({ message.begin(), message.end() }, true);
}

Task SocketServers::PushLater(Bytes message, float delay)
{
	co_await RealSeconds(delay);
	// Without a delay this sends at once, through the server spoken to last by then, which may
	// differ from the one when it was scheduled.
	PushBytes(std::move(message));
}
