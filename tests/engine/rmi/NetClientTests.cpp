/*
 * Runs NetClient over real sockets against a LoopbackServer, and once against openssl, and feeds
 * FrameReader with whole and spoiled bytes. Client is the listener: its callbacks append short
 * texts to events and messages, which the tests compare. The tests call Process, mostly through
 * ProcessUntil, before they look at those lists. Await empties the event list, so each expectation
 * starts behind the events already taken.
 */
#include "engine/rmi/NetClient.h"

#include "engine/core/Codecs.h"
#include "engine/core/Files.h"
#include "tests/support/TempFolder.h"
#include "tests/support/net/LoopbackServer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <thread>

using namespace std::chrono_literals;
using Texts = std::vector<std::string>;

namespace
{

/// Writes down what the kit tells it.
struct Client : NetEvents
{
	NetClient net{ *this };
	Texts events, messages;
	std::function<void()> afterMessage;

	void OnJoinServerComplete(const NetError& error, const std::string&) override
	{
		events.push_back("join " + std::string(EnumName(error.type)));
	}
	void OnLeaveServer(const NetError& error) override { events.push_back("leave " + std::string(EnumName(error.type))); }
	void OnServerOffline() override { events.push_back("offline"); }
	void OnServerOnline() override { events.push_back("online"); }
	void OnException(const std::exception& error) override { events.push_back(error.what()); }
	void OnMessage(MessageBuffer& message, const CallContext&) override
	{
		messages.emplace_back(message.Bytes().begin(), message.Bytes().end());
		if (afterMessage)
			afterMessage();
	}

	bool Send(const std::string& text, const SendContext& context = kReliable)
	{
		return net.Send(context, MessageBuffer({ reinterpret_cast<const uint8_t*>(text.data()), text.size() }));
	}

	/// Real sockets take real time. The limit is only reached by a test that fails.
	bool ProcessUntil(const std::function<bool()>& isDone)
	{
		for (const auto limit = std::chrono::steady_clock::now() + 60s; std::chrono::steady_clock::now() < limit;
			 std::this_thread::sleep_for(200us))
		{
			net.Process();
			if (isDone())
				return true;
		}
		return false;
	}

	// Returns all events there are, which may be more than count, or fewer once the time limit is
	// over, and leaves the list empty.
	Texts Await(size_t count)
	{
		ProcessUntil([&] { return events.size() >= count; });
		return std::exchange(events, {});
	}

	// The first event decides. If none comes in time, at() throws, so the test fails instead of
	// going on unconnected.
	std::string Join(NetConnectParams params) { return net.Connect(std::move(params)) ? Await(1).at(0) : "refused"; }
};

// Redials after 10 ms, so a test with many lost lines does not wait long for each recovery.
NetConnectParams Hasty(const LoopbackServer& server)
{
	NetConnectParams params = server.Params();
	params.timings.keepAlive = params.timings.redial = 10ms;
	return params;
}

} // namespace

TEST(NetClient, JoinsOnlyWhomItCanTrust)
{
	struct Case
	{
		const char* name;
		TestCertificate certificate;
		std::function<void(NetConnectParams&)> change;
		const char* expected;
	};
	const TestCertificate good = TestCertificate::Make();
	const auto asItIs = [](NetConnectParams&) {};
	const auto byName = [](NetConnectParams& params) { params.address = "localhost"; };
	const Case cases[] = {
		{ "by number", good, asItIs, "join None" },
		{ "by name", good, byName, "join None" },
		{ "self-signed", good, [](auto& params) { params.trusted.clear(); }, "join Certificate" },
		{ "another is trusted", good, [](auto& params) { params.trusted = { TestCertificate::Make().certificate }; },
			"join Certificate" },
		{ "nonsense is trusted", good, [](auto& params) { params.trusted = { "nonsense" }; }, "join Certificate" },
		{ "expired", TestCertificate::Make("IP:127.0.0.1", -1), asItIs, "join Certificate" },
		{ "for another number", TestCertificate::Make("IP:127.0.0.2,DNS:localhost"), asItIs, "join Certificate" },
		{ "for another name", TestCertificate::Make("IP:127.0.0.1,DNS:other.invalid"), byName, "join Certificate" },
		{ "another version", good, [](auto& params) { params.version = { 2 }; }, "join WrongVersion" },
		{ "nobody listens", good, [](auto& params) { params.port = 1; }, "join Unreachable" },
		{ "no such name", good, [](auto& params) { params.address = "no..where.invalid"; }, "join Unreachable" },
		{ "no address", good, [](auto& params) { params.address.clear(); }, "refused" },
	};
	Client client;
	for (const Case& c : cases)
	{
		// A new server for each case, so Joins() counts this case alone.
		const LoopbackServer server({ .certificate = c.certificate });
		NetConnectParams params = server.Params();
		c.change(params);
		EXPECT_EQ(client.Join(params), c.expected) << c.name;
		EXPECT_EQ(client.net.HasServerConnection(), server.Joins() == 1) << c.name;
		EXPECT_EQ(client.Send("hello"), server.Joins() == 1) << c.name;
		client.net.Disconnect(0);
	}
}

TEST(NetClient, MessagesOfEverySizeComeBackInOrder)
{
	const LoopbackServer server({ .echoes = true });
	Client client;
	ASSERT_EQ(client.Join(server.Params()), "join None");
	Texts sent;
	// Each size goes out plain and compressed. The letter is taken before the text is added, so
	// the ten texts run from a to j and, the two empty ones aside, cannot be mistaken for each
	// other.
	for (const size_t size : { 0, 2, 100, 16'384, 3'000'000 })
		for (const SendContext& context : { kReliable, kZipped })
			EXPECT_TRUE(client.Send(sent.emplace_back(size, static_cast<char>('a' + sent.size())), context));
	// The frame around the text would exceed the limit, so Send refuses. The text is not put in
	// sent, since it must not come back.
	EXPECT_FALSE(client.Send(std::string(kLongestFrame, 'x')));
	client.ProcessUntil([&] { return client.messages.size() >= sent.size(); });
	EXPECT_TRUE(client.messages == sent);
}

TEST(NetClient, ALostLineLosesAndDoublesNothing)
{
	LoopbackServer server;
	Client client;
	ASSERT_EQ(client.Join(Hasty(server)), "join None");
	std::mt19937 random(3);
	Texts sent, arrived;
	for (int i = 0; i < 300; ++i)
	{
		// The number in front makes each text unique, so a lost, doubled or swapped message shows.
		// The reference holds until the next round adds to sent.
		const std::string& text = sent.emplace_back(std::to_string(i) + std::string(random() % 2000, '.'));
		EXPECT_TRUE(client.Send(text));
		// Of twenty fates one cuts the line before the server sends, one silences the server
		// during the send, one cuts the line in the middle of this text, and three wait until all
		// has arrived. The other fourteen go straight on.
		const unsigned fate = random() % 20;
		if (fate == 0)
			server.CutLine();
		if (fate == 1)
			server.SetSilent(true);
		fate == 2 ? server.CutLineInside(text) : server.Send(text);
		server.SetSilent(false);
		if (fate >= 17) // else the next fault meets the recovery from this one
		{
			ASSERT_TRUE(client.ProcessUntil([&] { return client.messages.size() >= sent.size(); }));
		}
	}
	client.ProcessUntil([&] {
		std::ranges::move(server.TakeMessages(), std::back_inserter(arrived));
		return arrived.size() >= sent.size() && client.messages.size() >= sent.size();
	});
	EXPECT_TRUE(arrived == sent);
	EXPECT_TRUE(client.messages == sent);
	// One join means that the session was resumed each time, not begun again; more than five
	// returns show that lines were really lost.
	EXPECT_EQ(server.Joins(), 1);
	EXPECT_GT(std::ranges::count(client.events, "online"), 5);
}

TEST(NetClient, WhatCannotBeRecoveredEndsTheSession)
{
	// Zeros deflate to a small fraction, so the frame itself keeps within the limit and only the
	// unpacked text is one byte too long.
	const std::string bomb = WriteFrame(eFrame::ZippedMessage, Deflate(std::string(kLongestFrame + 1, '\0')));
	const auto raw = [](std::string bytes) { return [bytes](LoopbackServer& server) { server.SendRaw(bytes); }; };
	const std::tuple<const char*, std::function<void(LoopbackServer&)>, Texts> cases[] = {
		{ "dismissed", &LoopbackServer::Dismiss, { "leave ClosedByServer" } },
		{ "restarted", &LoopbackServer::ForgetSession, { "offline", "leave Lost" } },
		{ "too long", raw("\xFF\xFF\xFF\x7F\x03"), { "leave Garbled" } },
		{ "no frame", raw("HTTP/1.1 400 Bad Request"), { "leave Garbled" } },
		{ "a compressed bomb", raw(bomb), { "leave Garbled" } },
		{ "not compressed at all", raw(WriteFrame(eFrame::ZippedMessage, "\xFF\xFF")), { "leave Garbled" } },
		{ "acknowledges what was never sent", raw(WriteAckFrame(5)), { "leave Garbled" } },
		{ "joins twice", raw(JoinedFrame().Write()), { "leave Garbled" } },
	};
	Client client;
	for (const auto& [name, fault, expected] : cases)
	{
		LoopbackServer server;
		ASSERT_EQ(client.Join(Hasty(server)), "join None") << name;
		fault(server);
		EXPECT_EQ(client.Await(expected.size()), expected) << name;
		EXPECT_FALSE(client.net.HasServerConnection()) << name;
	}
}

TEST(NetClient, SilenceIsNoticed)
{
	LoopbackServer server;
	Client client;
	NetConnectParams params = Hasty(server);
	params.timings.silence = params.timings.recovery = 200ms;
	// Not Join, which would take the first event out of the list: the checks below want it there.
	client.net.Connect(params);
	ASSERT_TRUE(client.ProcessUntil([&] { return !client.events.empty(); }));
	server.SetSilent(true);
	client.ProcessUntil([&] { return !client.net.HasServerConnection(); });
	const Texts events = client.Await(3); // a busy machine may lose and regain the line before the server falls silent
	ASSERT_GE(events.size(), 3u);
	EXPECT_EQ(events.front(), "join None");
	EXPECT_EQ(Texts(events.end() - 2, events.end()), (Texts{ "offline", "leave Lost" }));
	params.timings.join = 50ms;
	EXPECT_EQ(client.Join(params), "join TimedOut");
}

TEST(NetClient, HandlersMayThrowAndMoveOn)
{
	LoopbackServer first, second;
	Client client;
	ASSERT_EQ(client.Join(first.Params()), "join None");
	client.afterMessage = [&] {
		if (client.messages.back() == "throw")
			throw std::runtime_error("thrown");
		// Both calls run while the client is still delivering the first server's frames. The third
		// message then belongs to a connection that has been left and must not arrive.
		client.net.Disconnect(111);
		client.net.Connect(second.Params());
	};
	first.SendRaw(WriteMessageFrame("throw", false) + WriteMessageFrame("move", false) + WriteMessageFrame("too late", false));
	// Leaving of one's own accord gives no leave event.
	EXPECT_EQ(client.Await(2), (Texts{ "thrown", "join None" }));
	EXPECT_EQ(client.messages, (Texts{ "throw", "move" }));
	EXPECT_TRUE(client.ProcessUntil([&] { return first.Comments() == std::vector<uint8_t>{ 111 }; }));
}

TEST(NetClient, SpeaksTlsWithAPeerThatIsNotOurs)
{
	const TempFolder folder;
	const TestCertificate certificate = TestCertificate::Make();
	const Files files(folder.Path());
	files.Write("server.pem", certificate.certificate + certificate.key);
	// It passes on what it reads, so it is told the whole answer beforehand.
	const std::string command =
		"cd " + folder.Path().string() + " && exec openssl s_server -accept 127.0.0.1:0 -naccept 1 -cert server.pem >log 2>&1";
	// pclose waits for the process. Locals go in reverse order, so the client hangs up first, then
	// openssl is awaited, and the folder goes last. The 70 seconds outlast the 60 of ProcessUntil
	// and end an openssl that nobody called.
	const std::unique_ptr<FILE, int (*)(FILE*)> server(
		::popen(("exec timeout 70 sh -c '" + command + "'").c_str(), "w"), ::pclose);
	const std::string answer = JoinedFrame{ .session = { 1 } }.Write() + WriteMessageFrame("from openssl", false);
	std::fwrite(answer.data(), 1, answer.size(), server.get());
	// Left in the buffer, the answer would not reach openssl, and the join would wait for it in
	// vain.
	std::fflush(server.get());

	Client client;
	const auto logged = [&](std::string_view word) { return files.Read("log").value_or("").find(word); };
	constexpr std::string_view kListens = "ACCEPT 127.0.0.1:";
	ASSERT_TRUE(client.ProcessUntil([&] { return logged(kListens) != std::string::npos; }));
	// Port 0 lets the system choose, so the number is read from the log; stoi stops behind the
	// digits.
	const auto port = static_cast<uint16_t>(std::stoi(files.Read("log")->substr(logged(kListens) + kListens.size())));
	ASSERT_EQ(client.Join({ "127.0.0.1", port, {}, { certificate.certificate } }), "join None");
	client.Send("from the game");
	EXPECT_TRUE(client.ProcessUntil([&] { return !client.messages.empty() && logged("from the game") != std::string::npos; }));
	EXPECT_EQ(client.messages, Texts{ "from openssl" });
}

TEST(FrameReader, AnyBytesInAnyPiecesGiveFramesOrAFrameError)
{
	const std::string stream = JoinFrame{ { 1 } }.Write() + JoinedFrame{ .reply = "welcome" }.Write() + WriteAckFrame(7) +
		WriteMessageFrame("plain", false) + WriteMessageFrame(std::string(500, 'z'), true);
	std::mt19937 random(11);
	for (int round = 0; round < 20'000; ++round)
	{
		std::string bytes = stream;
		// The first hundred rounds stay whole and must come through exactly. The others get one to
		// four new bytes, about half of them small values from 0 to 7.
		const bool isSpoiled = round >= 100;
		for (unsigned changes = isSpoiled ? 1 + random() % 4 : 0; changes > 0; --changes)
			bytes[random() % bytes.size()] = static_cast<char>(random() % 2 ? random() : random() % 8);
		FrameReader reader;
		std::string again;
		try
		{
			for (size_t at = 0, piece; at < bytes.size(); at += piece)
			{
				// Pieces of 1 to 40 bytes end at any place in a frame, so the reader has to keep a
				// part until the rest comes.
				reader.Append(std::string_view(bytes).substr(at, piece = 1 + random() % 40));
				while (const std::optional<Frame> frame = reader.Next())
				{
					again += WriteFrame(frame->kind, frame->payload);
					if (frame->kind == eFrame::Join)
						JoinFrame::Read(*frame);
					else if (frame->kind == eFrame::Joined)
						JoinedFrame::Read(*frame);
					else if (frame->kind == eFrame::Ack)
						ReadAckFrame(*frame);
					else
						ReadMessageFrame(*frame);
				}
			}
		}
		catch (const FrameError&)
		{
			ASSERT_TRUE(isSpoiled);
		}
		// Frames written again must give the very bytes they were read from. When an error ends
		// the round early, they are the beginning of the stream.
		ASSERT_TRUE(isSpoiled ? bytes.starts_with(again) : bytes == again);
	}
}
