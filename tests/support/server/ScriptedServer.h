/// All game servers in the test's own process, at the other end of a GameConnection. ServerScript says what they answer.
#pragma once

#include "engine/task/Task.h"
#include "tests/support/server/ServerScript.h"

class ScriptedServer : public ServerLink, public ServerScript
{
public:
	std::vector<std::string> joins; // "LOGIN login.test:3"
	enum class eJoin
	{
		Accept,
		Refuse,
		Ignore
	} onJoin = eJoin::Accept;
	bool isReachable = true;

	ScriptedServer() { LetSignIn({ "login.test", 3 }, { "lobby.test", 4 }); }

	void PushBytes(Bytes message, float delay = 0) override;
	/// Loses the connection, with all that was on its way.
	void Disconnect();

	bool Send(std::span<const HostId> to, const SendContext& context, const MessageBuffer& message) override;
	void Connect(eServerType server, const NetConnectInfo& address) override;
	void Reconnect() override { Connect(_active, _address); }
	void Release(eConnectKind reason) override;
	bool IsUp() const override { return _isUp; }
	bool IsReachable() const override { return isReachable; }

private:
	Task Join(eServerType server);
	Task DeliverLater(Bytes message, float delay);

	eServerType _active = eServerType::NONE;
	NetConnectInfo _address;
	bool _isUp = false;
	TaskScope _underWay;
};
