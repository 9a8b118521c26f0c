/*
 * Plays the servers' part of the protocol and turns messages into text and back. Receive writes
 * down each request, then runs the script set for its id or, without one, pushes an empty answer.
 * Encode and Describe both walk the argument types that FindMessage gives for an id, so Describe
 * can read what Encode writes. The id must be one that FindMessage knows.
 */
#include "tests/support/server/ServerScript.h"

#include "game/protocol/AccountRecords.h"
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

std::string ServerScript::ServerEntry(eServerType type, const NetConnectInfo& address)
{
	PktMsgServerSimple server;
	std::ranges::copy(address.address, server.addr_.begin());
	server.startPort_ = address.port;
	server.svrTP_ = static_cast<uint8_t>(type);
	return ToJson(server);
}

ServerScript::Bytes ServerScript::Encode(uint16_t messageId, std::string_view arguments)
{
	std::string json(arguments);
	// A text in the arguments can therefore hold no apostrophe, and as the values are split at |
	// below, no | either.
	std::ranges::replace(json, '\'', '"');
	std::istringstream values(json);
	MessageBuffer message;
	message.Write(messageId);
	for (const std::string& type : ArgumentTypes(messageId))
	{
		std::string value;
		// Once the values have run out, value stays empty and stands for {} or 0, so trailing
		// arguments may be left out.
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
			// Takes the low bytes first, as a little-endian machine stores them: 90 as u32 becomes
			// 5A 00 00 00.
			message.WriteBytes(&number, SizeOf(type));
		}
	}
	return { message.Bytes().begin(), message.Bytes().end() };
}

std::string ServerScript::Describe(std::span<const uint8_t> bytes)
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
			// Must start at 0, since a u8 or u32 fills just the first bytes.
			uint64_t number = 0;
			message.ReadBytes(&number, SizeOf(type));
			text += std::to_string(number);
		}
	}
	return text;
}

void ServerScript::LetSignIn(const NetConnectInfo& login, const NetConnectInfo& lobby)
{
	_scripts.clear();
	Answer(GateC2S::ReqLoginSvrList, "{'infos_': [{'info_': " + ServerEntry(eServerType::LOGIN, login) + "}]}");
	On(LoginC2S::ReqAccountAuthLogin, [this] {
		Push(LoginS2C::AckLoginAndUserInfo, account);
		Push(LoginS2C::NotiUserLoginChangeData);
	});
	On(LoginC2S::ReqMoveToLobby, [this, lobby] {
		Push(GlobalS2C::NotiMoveUserInSvrToSvr,
			"{'key_': " + std::to_string(kCreditKey) + ", 'info_': " + ServerEntry(eServerType::LOBBY, lobby) + "}");
	});
}

void ServerScript::Answer(uint16_t requestId, std::string_view arguments, float delay)
{
	// Encoded now, not when the request comes, so repeated requests get the same bytes without the
	// JSON being read again.
	On(requestId, [this, answer = Encode(AnswerOf(requestId), arguments), delay] { PushBytes(answer, delay); });
}

void ServerScript::Refuse(uint16_t requestId, uint64_t error)
{
	On(requestId, [this, error] { Push(GlobalS2C::NotiCommonErr, std::to_string(error)); });
}

void ServerScript::Ignore(uint16_t requestId)
{
	// An empty script and not a missing one, for without a script Receive would send the empty
	// answer.
	On(requestId, [] {});
}

int ServerScript::CountOf(uint16_t requestId) const
{
	return static_cast<int>(std::ranges::count(received, requestId, &Received::id));
}

void ServerScript::Receive(std::span<const uint8_t> message, const SendContext& context)
{
	uint16_t id = 0;
	MessageBuffer(message).Read(id);
	// Noted before the script runs, so a script can already find its own request at the end of
	// received.
	received.push_back({ id, context, Describe(message) });
	if (const auto script = _scripts.find(id); script != _scripts.end())
		std::function(script->second)(); // a copy, for it may replace itself
	else if (const uint16_t answerId = AnswerOf(id))
		Push(answerId);
}
