/*
 * Feeds the client wrong, damaged and random server messages and checks that its state holds and
 * that no request stays open. A scripted server pushes the bytes, the game processes them, and the
 * tests look at how the request ended, at the player's data, at the log and at the screen. The
 * random part fills records through a visitor and sends them both as answers to a request in
 * flight and unprompted.
 */
#include "OnlineGame.h"

#include "engine/core/Log.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/FieldVisitor.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/MessageInfo.h"
#include "game/protocol/StageMessages.h"
#include "game/requests/TowerRequests.h"
#include "game/requests/UnitRequests.h"
#include "game/requests/UserRequests.h"
#include "game/state/ReplayData.h"

#include <random>
#include <sstream>

struct BadInput : OnlineTest
{
	// Declared before the subscription, so it exists when the first line arrives and is destroyed
	// after it.
	Texts warnings;
	LogSubscription log = Log::Subscribe([this](const LogLine& line) { warnings.emplace_back(line.text); });
};

TEST_F(BadInput, AnUnaskedAnswerChangesNothingAndEndsNoOtherRequest)
{
	// The dispose answer arrives first, while just the nickname request is open. It must neither
	// remove units 1 and 2 nor be taken for the awaited answer.
	server.On(LobbyC2S::ReqUserSetNick, [&] {
		server.Push(LobbyS2C::AckUnitDispose, "{'dels_': {'uids_': [1, 2]}}");
		server.Push(LobbyS2C::AckUserSetNick, "{'nick_': {'str_': 'Mina'}}", 2);
	});
	EXPECT_TRUE(Finish(Send_ReqUserSetNick("Mina", 0)).Record<PktMsgUserNickAck>());
	EXPECT_EQ(info.UnitList.size(), 2u);
	EXPECT_EQ(warnings, Texts{ "AckUnitDispose was dropped: no request waits for it." });
}

TEST_F(BadInput, AMessageCutAnywhereChangesNothingAndEndsItsRequest)
{
	const ScriptedServer::Bytes whole = ScriptedServer::Encode(LobbyS2C::AckUnitDispose, "{'dels_': {'uids_': [1, 2]}}");
	// Starts behind the two id bytes, so the client can still tell which message it is. The whole
	// message is left out, as it would succeed.
	for (auto end = whole.begin() + 2; end != whole.end(); ++end)
	{
		server.On(LobbyC2S::ReqUnitDispose, [&] { server.PushBytes({ whole.begin(), end }); });
		EXPECT_EQ(Finish(Send_ReqUnitSell({ info.GetUnitData(2) })).end, eRequestEnd::Broken);
		// Takes the warnings out, so each length is checked against its own line. On failure the
		// number of bytes kept is printed.
		EXPECT_EQ(std::exchange(warnings, {}), Texts{ "AckUnitDispose was dropped: it is cut short." }) << end - whole.begin();
		// Stops the test at once, because the next pass needs unit 2 again.
		ASSERT_EQ(info.UnitList.size(), 2u);
	}
}

TEST_F(BadInput, ADamagedReplayEndsTheRequestWithAToast)
{
	// The message itself is well formed. It is the replay inside that cannot be unpacked, so the
	// request ends as Broken, the player is told and no replay is stored.
	server.Answer(StageC2S::ReqGetTowerReplayInfo, "{'replayData_': {'bits_': [31, 139, 8, 0, 1]}}");
	EXPECT_EQ(Finish(Send_ReqGetTowerReplayInfo({}, 10)).end, eRequestEnd::Broken);
	EXPECT_FALSE(info.TowerReplayData);
	EXPECT_EQ(screens.messages, Texts{ "Msg_Network_BrokenAnswer" });
}

namespace
{
/// Small numbers meet what the player owns; the others are the extremes and noise.
struct RandomFields : FieldVisitor
{
	// One generator serves the whole run, so a message depends on those made before it.
	std::mt19937_64 random{ 1 };

	int64_t Next()
	{
		constexpr int64_t kMeaningful[] = { 0, 1, 2, 3, 5, 7, 9, 11, 13, 21, 40, 77, 78, -1, INT32_MAX, INT32_MIN,
			20250601120000000 };
		// About one value in five is 64 random bits. The rest come from the list, so that ids
		// often match.
		return random() % 5 == 0 ? static_cast<int64_t>(random()) : kMeaningful[random() % std::size(kMeaningful)];
	}
	void Number(std::string_view, NumberField value) override { value.Set(value.IsFlag() ? Next() & 1 : Next()); }
	void Text(std::string_view, std::string& value) override { value.assign(random() % 4, '{'); }
	void BeginRecord(std::string_view) override {}
	void EndRecord() override {}
	// Ignores whether the list is fixed, so the size asked for may not fit it.
	size_t BeginList(std::string_view, size_t, bool) override { return random() % 4; }
	void EndList() override {}

	ScriptedServer::Bytes Message(const MessageInfo& kind)
	{
		MessageBuffer message;
		message.Write(kind.id);
		std::istringstream types{ std::string(kind.arguments) };
		for (std::string type; types >> type;)
		{
			if (const RecordType* recordType = FindRecordType(type))
			{
				AnyRecord record(*recordType);
				record.Visit(*this);
				// Whatever the visitor left in the record goes out as well-formed bytes, so the
				// handlers meet odd values and not broken messages.
				record.Write(message);
			}
			else
				message.Write(Next());
		}
		return { message.Bytes().begin(), message.Bytes().end() };
	}
};
} // namespace

/// Puts a request in flight that this message answers, if there is any such.
static std::optional<Request> AskFor(OnlineGame& game, const MessageInfo& answer)
{
	for (const MessageInfo& request : AllMessages())
		if (request.request && AnswerOf(request.id) == answer.id)
		{
			// The server must stay silent, since the random message is to be the answer.
			game.server.Ignore(request.id);
			// Goes straight into the queue with default arguments, past the functions that would
			// check the player's state first.
			return game.connection.Queue().AddProtocolData(
				{ request.id, kReliable, MessageBuffer(ScriptedServer::Encode(request.id, "")) });
		}
	// No request has this answer, so the caller sends the message unprompted.
	return std::nullopt;
}

TEST(RandomRecords, CrashNoHandlerAndLeaveNoRequestWaiting)
{
	RandomFields fields;
	for (const MessageInfo& kind : AllMessages())
	{
		if (kind.request)
			continue;
		SCOPED_TRACE(kind.name);
		OnlineGame game;
		game.SignIn();
		// The rounds share one game, so later messages meet the state that earlier ones left.
		for (int round = 0; round < 25; round++)
		{
			const std::optional<Request> request = AskFor(game, kind);
			game.server.PushBytes(fields.Message(kind));
			// The cast gives both branches the type void. Finish waits for the request to end,
			// while an unprompted message just needs a pass.
			request ? void(game.Finish(*request)) : game.Pass();
		}
		game.Pass(20);
		EXPECT_FALSE(game.screens.isWaiting);
	}
}
