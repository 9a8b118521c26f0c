/// All game servers in the test's own process, at the other end of a GameConnection.
///
/// Left alone it lets the client sign in, and answers every request with an empty record in the next frame. A test says what
/// else happens to a request:
///
///	server.Answer(LobbyC2S::ReqUserSetNick, "{'nick_': {'str_': 'Mina'}}");
///	server.Answer(StageC2S::ReqStageEnd, "{}", 20);      // late, in seconds of game time
///	server.Ignore(StageC2S::ReqStageStart);
///	server.Refuse(ProductC2S::ReqItemUse, 110048);
///	server.Push(GlobalS2C::NotiCloseServTime, "90");
///
/// Arguments are JSON, with ' for " and | between two arguments. Fields that are left out are 0 or empty.
#pragma once

#include "game/requests/ServerLink.h"

#include <functional>
#include <map>
#include <string_view>
#include <vector>

class ScriptedServer : public ServerLink
{
public:
	using Bytes = std::vector<uint8_t>;

	struct Received
	{
		uint16_t id;
		SendContext context;
		std::string arguments; // as Describe writes them
	};

	static constexpr uint64_t kCreditKey = 4711;

	std::vector<Received> received;
	std::vector<std::string> joins; // "LOGIN login.test:2"
	enum class eJoin
	{
		Accept,
		Refuse,
		Ignore
	} onJoin = eJoin::Accept;

	ScriptedServer();

	void Answer(uint16_t requestId, std::string_view arguments, float delay = 0);
	void Refuse(uint16_t requestId, uint64_t error);
	void Ignore(uint16_t requestId);
	void On(uint16_t requestId, std::function<void()> script) { _scripts[requestId] = std::move(script); }

	/// Arrives in the next frame at the earliest, in the order of the calls.
	void Push(uint16_t messageId, std::string_view arguments = {}, float delay = 0)
	{
		PushBytes(Encode(messageId, arguments), delay);
	}
	void PushBytes(Bytes message, float delay = 0);
	/// Loses the connection, with all that was on its way.
	void Disconnect();

	/// A whole message, its id first.
	static Bytes Encode(uint16_t messageId, std::string_view arguments);
	/// Its arguments, with every field.
	static std::string Describe(std::span<const uint8_t> message);

	bool Send(std::span<const HostId> to, const SendContext& context, const MessageBuffer& message) override;
	void Connect(eServerType server, const NetConnectInfo& address) override;
	Task Reconnect(eServerType server) override;
	void Release(eConnectKind reason) override;
	bool IsUp() const override { return _isUp; }

private:
	Task Join(eServerType server);
	Task DeliverLater(Bytes message, float delay);

	std::map<uint16_t, std::function<void()>> _scripts;
	std::map<eServerType, NetConnectInfo> _addresses;
	bool _isUp = false;
	TaskScope _underWay;
};
