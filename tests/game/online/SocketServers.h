/// The scripted game servers on loopback sockets: a gate, a login, a lobby and a battle server, with a certificate made on the
/// spot. ServerScript says what they answer, and each LoopbackServer how its line fails.
///
/// In every frame the game waits until nothing is on the wire, so stepped time never races a socket.
#pragma once

#include "game/net/NetMgrOnline.h"
#include "tests/support/net/LoopbackServer.h"
#include "tests/support/server/ServerScript.h"

struct Config;

class SocketServers : public ServerScript
{
public:
	SocketServers();

	/// Runs the script in every frame from now on, for the client behind this link.
	void Serve(NetMgrOnline& link) { _serving.Start(Run(link)); }
	/// Leads a game to the gate, and has it trust the servers.
	void Configure(Config& config) const;
	NetConnectInfo AddressOf(eServerType type) const { return { "127.0.0.1", _servers.at(type)->Params().port }; }

	LoopbackServer& operator[](eServerType type) { return *_servers.at(type); }
	/// Puts a gate that differs in place of the present one.
	void ReplaceGate(const std::function<void(LoopbackServer::Options&)>& change);
	/// Not through the LoopbackServer: the game must not wait for a silent one.
	void SetSilent(eServerType type, bool isSilent);
	/// All servers behave again, and only let the client sign in.
	void Mend();

	/// Through the server that was spoken to last.
	void PushBytes(Bytes message, float delay = 0) override;

private:
	void Put(eServerType type, const std::function<void(LoopbackServer::Options&)>& change = {});
	Task Run(NetMgrOnline& link);
	Task PushLater(Bytes message, float delay);

	const TestCertificate _certificate = TestCertificate::Make();
	std::map<eServerType, std::unique_ptr<LoopbackServer>> _servers;
	eServerType _spokenTo = eServerType::GATE;
	eServerType _silent = eServerType::NONE;
	TaskSlot _serving;
	TaskScope _delayed;
};
