#include "tests/support/server/ScriptedServer.h"

#include "game/protocol/GateMessages.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LoginMessages.h"
#include "game/protocol/MessageInfo.h"
#include "game/protocol/RecordJson.h"
#include "game/requests/RequestQueue.h"

#include <algorithm>
#include <iterator>
#include <sstream>

static void VisitAny(void* record, FieldVisitor& visitor) { static_cast<AnyRecord*>(record)->Visit(visitor); }

static std::vector<std::string> ArgumentTypes(uint16_t messageId)
{
	std::istringstream words{ std::string(FindMessage(messageId)->arguments) };
	return { std::istream_iterator<std::string>(words), {} };
}

/// Of "u8", "u32" and "u64".
static size_t SizeOf(const std::string& number) { return std::stoul(number.substr(1)) / 8; }

static std::string ServerEntry(std::string_view address, eServerType type)
{
	PktMsgServerSimple server;
	std::ranges::copy(address, server.addr_.begin());
	server.startPort_ = server.svrTP_ = static_cast<uint8_t>(type);
	return ToJson(server);
}

ScriptedServer::Bytes ScriptedServer::Encode(uint16_t messageId, std::string_view arguments)
{
	std::string json(arguments);
	std::ranges::replace(json, '\'', '"');
	std::istringstream values(json);
	MessageBuffer message;
	message.Write(messageId);
	for (const std::string& type : ArgumentTypes(messageId))
	{
		std::string value;
		std::getline(values, value, '|');
		if (const RecordType* recordType = FindRecordType(type))
		{
			AnyRecord record(*recordType);
			ReadJson(value.empty() ? "{}" : value, &record, VisitAny);
			record.Write(message);
		}
		else
		{
			const uint64_t number = value.empty() ? 0 : std::stoull(value);
			message.WriteBytes(&number, SizeOf(type));
		}
	}
	return { message.Bytes().begin(), message.Bytes().end() };
}

std::string ScriptedServer::Describe(std::span<const uint8_t> bytes)
{
	MessageBuffer message(bytes);
	uint16_t id = 0;
	message.Read(id);
	std::string text;
	for (const std::string& type : ArgumentTypes(id))
	{
		text += text.empty() ? "" : "|";
		if (const RecordType* recordType = FindRecordType(type))
		{
			AnyRecord record(*recordType);
			record.Read(message);
			text += WriteJson(&record, VisitAny, false);
		}
		else
		{
			uint64_t number = 0;
			message.ReadBytes(&number, SizeOf(type));
			text += std::to_string(number);
		}
	}
	return text;
}

ScriptedServer::ScriptedServer()
{
	Answer(GateC2S::ReqLoginSvrList, "{'infos_': [{'info_': " + ServerEntry("login.test", eServerType::LOGIN) + "}]}");
	On(LoginC2S::ReqAccountAuthLogin, [this] {
		Push(LoginS2C::AckLoginAndUserInfo, "{'user_': {'uuid_': 77, 'nick_': 'Tester'}}");
		Push(LoginS2C::NotiUserLoginChangeData);
	});
	On(LoginC2S::ReqMoveToLobby, [this] {
		Push(GlobalS2C::NotiMoveUserInSvrToSvr,
			"{'key_': " + std::to_string(kCreditKey) + ", 'info_': " + ServerEntry("lobby.test", eServerType::LOBBY) + "}");
	});
}

void ScriptedServer::Answer(uint16_t requestId, std::string_view arguments, float delay)
{
	On(requestId, [this, answer = Encode(AnswerOf(requestId), arguments), delay] { PushBytes(answer, delay); });
}

void ScriptedServer::Refuse(uint16_t requestId, uint64_t error)
{
	On(requestId, [this, error] { Push(GlobalS2C::NotiCommonErr, std::to_string(error)); });
}

void ScriptedServer::Ignore(uint16_t requestId)
{
	On(requestId, [] {});
}

bool ScriptedServer::Send(std::span<const HostId>, const SendContext& context, const MessageBuffer& message)
{
	uint16_t id = 0;
	MessageBuffer(message.Bytes()).Read(id);
	received.push_back({ id, context, Describe(message.Bytes()) });
	if (const auto script = _scripts.find(id); script != _scripts.end())
		script->second();
	else if (const uint16_t answerId = AnswerOf(id))
		Push(answerId);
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
	Release(eConnectKind::DISCONNECT_MOVE_SVR);
	_addresses[server] = address;
	joins.push_back(std::string(EnumName(server)) + " " + address.address + ":" + std::to_string(address.port));
	if (onJoin != eJoin::Ignore)
		_underWay.Start(Join(server));
}

Task ScriptedServer::Join(eServerType server)
{
	co_await NextFrame();
	_isUp = onJoin == eJoin::Accept;
	Events().DoOnJoinServerComplete(server, _isUp);
}

Task ScriptedServer::Reconnect(eServerType server)
{
	Connect(server, _addresses[server]);
	co_return;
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
