/*
 * Sends each message of the protocol over real sockets, without a game, to see that it arrives
 * unchanged. Client joins the link to the scripted servers and collects what the link dispatches,
 * while the servers log what they receive. The test connects to one server after another, sends
 * the requests it speaks, and then has it push messages, including some that belong to other
 * servers.
 */
#include "SocketServers.h"

#include "game/protocol/MessageInfo.h"
#include "tests/support/model/NullPorts.h"

#include <gtest/gtest.h>

#include <set>

namespace
{
/// The client's end, without a game: it keeps every message as it came.
struct Client : ServerEvents, RmiStub
{
	TaskLoop loop;
	NullPorts ports;
	SocketServers servers;
	NetMgrOnline link{ [] { return true; } };
	std::vector<ServerScript::Bytes> messages;

	Client()
	{
		servers.Configure(ports.app.ConfigData);
		link.Listen(*this);
		link.Attach(*this);
		servers.Serve(link);
	}
	void Pass()
	{
		for (int frame = 0; frame < 3; frame++)
		{
			loop.BeginFrame(0.1, 0.1);
			loop.RunTasks();
		}
	}
	// Joining must succeed, and leaving or a broken message fails the test, so trouble on the line
	// cannot pass unseen.
	void DoOnJoinServerComplete(eServerType, eJoinEnd end) override { EXPECT_EQ(end, eJoinEnd::Joined); }
	void DoOnLeaveServer() override { ADD_FAILURE(); }
	void DoOnBrokenMessage(uint16_t id) override { ADD_FAILURE() << id; }
	bool Dispatch(uint16_t, MessageBuffer& message, const CallContext&) override
	{
		// Copied, so that the comparison does not depend on the buffer after this call.
		messages.emplace_back(message.Bytes().begin(), message.Bytes().end());
		return true;
	}
};
} // namespace

TEST(Sockets, CarryEveryMessageToAndFromTheServersThatSpeakIt)
{
	using enum eServerType;
	const std::map<std::string_view, eServerType> homes{ { "Gate", GATE }, { "Login", LOGIN }, { "Lobby", LOBBY },
		{ "Battle", BATTLE } };
	Client client;
	std::set<uint16_t> crossed;
	for (const auto& [service, server] : homes)
	{
		client.link.Connect(server, client.servers.AddressOf(server));
		client.Pass();
		// Requests come first: pushes go through the server that was spoken to last, so this
		// server has to be spoken to before it can push.
		for (const bool isRequest : { true, false })
			for (const MessageInfo& kind : AllMessages())
			{
				// A service without a server of its own is spoken by all four.
				const bool isSpoken = kind.service == service || !homes.contains(kind.service);
				// Requests are left out where they are not spoken. Pushes are tried all the same,
				// to see that the client does not let them through.
				if (kind.request != isRequest || (isRequest && !isSpoken))
					continue;
				SCOPED_TRACE(kind.name);
				const ServerScript::Bytes bytes = ServerScript::Encode(kind.id, "");
				// Keeps the script from adding an answer to what is compared below. Requests with
				// odd ids then go out as kReliable and even ones as kZipped, so both ways are
				// used.
				client.servers.Ignore(kind.id);
				if (isRequest)
					client.link.Send({}, kind.id % 2 ? kReliable : kZipped, MessageBuffer(bytes));
				else
					client.servers.PushBytes(bytes);
				client.Pass();
				// Taking the list also empties it, so each message is judged by itself.
				const std::vector<ServerScript::Received> received = std::exchange(client.servers.received, {});
				const bool hasCrossed = isRequest ? received.size() == 1 && received[0].id == kind.id
												  : std::exchange(client.messages, {}) == std::vector(1, bytes);
				EXPECT_EQ(hasCrossed, isSpoken);
				if (hasCrossed)
					crossed.insert(kind.id);
			}
	}
	// A set counts a shared message once, however many servers carried it. Equal sizes mean that
	// each message got across somewhere.
	EXPECT_EQ(crossed.size(), AllMessages().size());
	EXPECT_EQ(client.servers[GATE].Comments(), std::vector<uint8_t>{ 111 });
}
