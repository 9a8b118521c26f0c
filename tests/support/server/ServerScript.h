/// What the game servers of a test do with each request: ScriptedServer plays it in the test's own process, SocketServers over
/// TLS.
///
/// Left alone it lets the client sign in, and answers every request with an empty record at once. A test says what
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

class ServerScript
{
public:
	using Bytes = std::vector<uint8_t>;

	struct Received
	{
		uint16_t id;
		SendContext context;   // not known over a socket
		std::string arguments; // as Describe writes them
	};

	static constexpr uint64_t kCreditKey = 4711;

	std::vector<Received> received;
	std::string account = "{'user_': {'uuid_': 77, 'nick_': 'Tester', 'tutoVal_': 49999}}"; // the answer to the login

	void Answer(uint16_t requestId, std::string_view arguments, float delay = 0);
	void Refuse(uint16_t requestId, uint64_t error);
	void Ignore(uint16_t requestId);
	void On(uint16_t requestId, std::function<void()> script) { _scripts[requestId] = std::move(script); }
	int CountOf(uint16_t requestId) const;

	/// Arrives in the next frame at the earliest, in the order of the calls.
	void Push(uint16_t messageId, std::string_view arguments = {}, float delay = 0)
	{
		PushBytes(Encode(messageId, arguments), delay);
	}
	virtual void PushBytes(Bytes message, float delay = 0) = 0;

	/// A whole message, its id first.
	static Bytes Encode(uint16_t messageId, std::string_view arguments);
	/// Its arguments, with every field.
	static std::string Describe(std::span<const uint8_t> message);
	/// A PktMsgServerSimple.
	static std::string ServerEntry(eServerType type, const NetConnectInfo& address);

protected:
	~ServerScript() = default;
	/// Scripts the way from the gate to these two, in place of all that was scripted before.
	void LetSignIn(const NetConnectInfo& login, const NetConnectInfo& lobby);
	void Receive(std::span<const uint8_t> message, const SendContext& context);

private:
	std::map<uint16_t, std::function<void()>> _scripts;
};
