/*
 * Checks message passing without a network, through a connection that stores what is sent and
 * feeds raw bytes to the stubs attached to it. Proxies and packet classes write into it, and the
 * tests then compare bytes, recipients and send context, or hand the same bytes back for delivery.
 * A send replaces what the previous one left, so a test has to look before it sends again. What
 * the callbacks note stays until it is overwritten or reset by the test.
 */
#include "game/protocol/AccountRecords.h"
#include "game/protocol/AnyRecord.h"
#include "game/protocol/BattleMessages.h"
#include "game/protocol/ChattingMessages.h"
#include "game/protocol/GateMessages.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/LoginMessages.h"
#include "game/protocol/MessageInfo.h"
#include "game/protocol/ProductMessages.h"
#include "game/protocol/SchoolMessages.h"
#include "game/protocol/StageMessages.h"
#include "game/protocol/ValueRecords.h"

#include <gtest/gtest.h>

#include <sstream>

using Bytes = std::vector<uint8_t>;

/// Keeps what was sent, and can hand it to the stubs of another side.
class TestConnection : public RmiConnection
{
public:
	bool Send(std::span<const HostId> to, const SendContext& context, const MessageBuffer& message) override
	{
		sentTo.assign(to.begin(), to.end());
		sentWith = context;
		sent.assign(message.Bytes().begin(), message.Bytes().end());
		return true;
	}
	// Delivers the bytes as if they came from that host. The result tells whether a stub took the
	// id, not whether the arguments were sound: a broken message also gives true.
	bool Receive(const Bytes& bytes, HostId from = kServerHost)
	{
		MessageBuffer message(bytes);
		const bool taken = Deliver(message, { .remote = from });
		left = message.Remaining();
		return taken;
	}
	void OnMissingSender() override { ++missingSenders; }
	void OnNotHandled(uint16_t id) override { notHandled = id; }
	void OnBrokenMessage(uint16_t id, const std::string&) override { broken = id; }

	std::vector<HostId> sentTo;
	SendContext sentWith;
	Bytes sent;
	size_t left = 0;
	int missingSenders = 0;
	uint16_t notHandled = 0;
	uint16_t broken = 0;
};

template <class... Stubs>
struct AllStubs
{
	explicit AllStubs(RmiConnection& connection)
	{
		// The fold attaches the stubs by reference, in template order. The tuple below owns them,
		// so this object must stay in place while the connection delivers.
		std::apply([&](auto&... stub) { (connection.Attach(stub), ...); }, stubs);
	}
	std::tuple<typename Stubs::Stub...> stubs;
};

TEST(Messages, EachIsReadToItsEndByOneStub)
{
	TestConnection connection;
	AllStubs<GateC2S, GateS2C, LoginC2S, LoginS2C, GlobalC2S, GlobalS2C, LobbyC2S, LobbyS2C, BattleC2S, BattleS2C, ProductC2S,
		ProductS2C, StageC2S, StageS2C, SchoolC2S, SchoolS2C, ChattingC2S, ChattingS2C>
		stubs(connection);

	EXPECT_EQ(AllMessages().size(), 277u);
	for (const MessageInfo& info : AllMessages())
	{
		MessageBuffer message;
		message.Write(info.id);
		std::istringstream arguments{ std::string(info.arguments) };
		// A name such as u32 is a bare number: 32 / 8 gives 4 bytes, here "1234". Eight characters
		// are enough up to u64. Other names are records, written with their default values.
		for (std::string type; arguments >> type;)
			if (type[0] == 'u')
				message.WriteBytes("12345678", static_cast<size_t>(std::stoi(type.substr(1)) / 8));
			else
				AnyRecord(*FindRecordType(type)).Write(message);
		EXPECT_TRUE(connection.Receive(Bytes(message.Bytes().begin(), message.Bytes().end()))) << info.name;
		EXPECT_EQ(connection.left, 0u) << info.name;
		// No handler is set, yet the stub must have read the arguments by the time it reports the
		// id.
		EXPECT_EQ(connection.notHandled, info.id) << info.name;
	}
	// Ids that no stub knows, each followed by one argument byte: 20100 becomes 84 4E 01.
	for (const uint16_t unknown : { 20100, 20103, 20229, 31356, 0 })
		EXPECT_FALSE(connection.Receive(Bytes{ static_cast<uint8_t>(unknown), static_cast<uint8_t>(unknown >> 8), 1 }))
			<< unknown;
	EXPECT_EQ(connection.left, 3u); // the id is still there for another stub
	EXPECT_FALSE(connection.Receive(Bytes{ 1 }));
}

TEST(Messages, WireForms)
{
	TestConnection connection;
	LobbyC2S::Proxy lobby;
	lobby.AttachTo(connection);
	lobby.ReqUnitWeaponCreate(kServerHost, kReliable, 7);
	// 0x4EFE is 20222, low byte first, and the argument follows in four bytes.
	EXPECT_EQ(connection.sent, (Bytes{ 0xFE, 0x4E, 7, 0, 0, 0 }));
	const HostId several[] = { 3, 4 };
	// Two recipients share one message. 513 is 0x0201, so its bytes come as 1, 2, 0, 0.
	lobby.ReqEventRwdReset(std::span<const HostId>(several), kReliable, 513);
	EXPECT_EQ(connection.sent, (Bytes{ 0x04, 0x4F, 1, 2, 0, 0 }));
	EXPECT_EQ(connection.sentTo, (std::vector<HostId>{ 3, 4 }));

	PacketGate gate;
	gate.DoAttach(connection);
	gate.ReqLoginSvrList();
	EXPECT_EQ(connection.sent, (Bytes{ 0xA5, 0x51 }));
	EXPECT_EQ(connection.sentTo, (std::vector<HostId>{ kServerHost }));

	LobbyC2S::Proxy unattached;
	EXPECT_THROW(unattached.ReqMoveToLogin(kServerHost, kReliable), std::logic_error);
}

TEST(Messages, SendersChooseHowAMessageTravels)
{
	TestConnection connection;
	PacketProduct product;
	PacketStage stage;
	PacketSchool school;
	product.DoAttach(connection);
	stage.DoAttach(connection);
	school.DoAttach(connection);

	product.ReqStorePurchaseInApp({});
	EXPECT_EQ(connection.sentWith, kSecureZipped);
	stage.ReqStageEnd({});
	EXPECT_EQ(connection.sentWith, kSecureReliable);
	school.ReqSchoolClubCreate({});
	EXPECT_EQ(connection.sentWith, kZipped);
	school.ReqSchoolRaidStart();
	EXPECT_EQ(connection.sentWith, kFastReliable);
	school.ReqSchoolClubOut(5);
	EXPECT_EQ(connection.sentWith, kReliable);

	// Drops the bytes of the club message above, which the last check would otherwise find.
	connection.sent.clear();
	PacketStageBase offline; // drops everything
	offline.DoAttach(connection);
	offline.ReqStageEnd({});
	EXPECT_TRUE(connection.sent.empty());
}

TEST(Messages, HandlersGetWhatCame)
{
	TestConnection connection;
	GlobalS2C::Proxy server;
	server.AttachTo(connection);
	GlobalS2C::Stub client;
	connection.Attach(client);

	std::string seen;
	client.AckAccountCode = [&](HostId from, const CallContext& context, const PktMsgStr& code, const PktMsgStr& password) {
		seen = std::to_string(from) + " " + std::to_string(context.messageId) + " " + code.str_ + " " + password.str_;
		return true;
	};
	// Host 9 is just the recipient. Receive passes kServerHost as the sender, which the handler
	// sees as 1.
	server.AckAccountCode(9, kReliable, { "code" }, { "secret" });
	EXPECT_TRUE(connection.Receive(connection.sent));
	EXPECT_EQ(seen, "1 30223 code secret");
	EXPECT_EQ(connection.notHandled, 0);

	// An unknown sender is counted, but the handler is still called.
	EXPECT_TRUE(connection.Receive(connection.sent, kNoHost));
	EXPECT_EQ(seen, "0 30223 code secret");
	EXPECT_EQ(connection.missingSenders, 1);

	// Cut short, or with a length that cannot be: the message is dropped before its handler.
	seen.clear();
	// The first keeps the id and 9 bytes: one length byte and the 8 bytes of "code", so the second
	// string is absent. The other is the id 30223 as 0F 76 and then nothing but a length.
	for (const Bytes& bytes :
		{ Bytes(connection.sent.begin(), connection.sent.begin() + 2 + 9), Bytes{ 0x0F, 0x76, 0x80, 0x80, 0x80, 0x80, 0x01 } })
	{
		// Cleared so that the second pass cannot succeed on the id noted by the first.
		connection.broken = 0;
		EXPECT_TRUE(connection.Receive(bytes));
		EXPECT_EQ(seen, "");
		EXPECT_EQ(connection.broken, 30223);
	}
}
