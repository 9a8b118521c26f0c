// A round trip through the kit beside a bare TLS echo (at most 1.5 times), and a process step with nothing to do (under 5 µs).
#include "engine/rmi/NetClient.h"
#include "tests/support/net/LoopbackServer.h"

#include <asio/ip/tcp.hpp>
#include <asio/read.hpp>
#include <asio/ssl.hpp>
#include <asio/write.hpp>
#include <benchmark/benchmark.h>

#include <thread>

using Payload = std::array<uint8_t, 256>;

static void BareTlsEcho(benchmark::State& state)
{
	const TestCertificate certificate = TestCertificate::Make();
	asio::io_context io;
	asio::ssl::context tls(asio::ssl::context::tls);
	tls.use_certificate(asio::buffer(certificate.certificate), asio::ssl::context::pem);
	tls.use_private_key(asio::buffer(certificate.key), asio::ssl::context::pem);
	// Both ends live in this process and share one context, whose certificate the server end
	// presents.
	asio::ssl::stream<asio::ip::tcp::socket> client(io, tls), server(io, tls);
	asio::ip::tcp::acceptor acceptor(io, { asio::ip::address_v4::loopback(), 0 });
	// Connecting works before accept is called because the acceptor already listens and the system
	// queues the connection. Port 0 let the system pick a free one.
	client.lowest_layer().connect(acceptor.local_endpoint());
	acceptor.accept(server.lowest_layer());
	for (auto* end : { &client, &server })
		end->lowest_layer().set_option(asio::ip::tcp::no_delay(true));
	// The server end needs a thread of its own: each handshake blocks until the other side
	// answers, so one thread could not do both.
	const std::jthread echo([&] {
		server.handshake(asio::ssl::stream_base::server);
		Payload bytes;
		for (asio::error_code closed; asio::read(server, asio::buffer(bytes), closed) > 0;)
			asio::write(server, asio::buffer(bytes));
	});
	client.handshake(asio::ssl::stream_base::client);
	Payload bytes{};
	for (auto _ : state)
	{
		asio::write(client, asio::buffer(bytes));
		asio::read(client, asio::buffer(bytes));
	}
	// Ends the read in the echo thread, which leaves its loop; otherwise the jthread would wait
	// forever when it joins on return.
	client.lowest_layer().close();
}
BENCHMARK(BareTlsEcho)->UseRealTime()->Unit(benchmark::kMicrosecond);

// A client that has already joined an echoing server once it is constructed, so joining stays out
// of the measured loops. Any event but a successful join or a message aborts the program, so a
// broken connection cannot pass for a result.
struct JoinedClient : NetEvents
{
	LoopbackServer server{ { .echoes = true } };
	NetClient net{ *this };
	bool isAnswered = false;

	JoinedClient()
	{
		net.Connect(server.Params());
		// Polls without a pause or a time limit until the connection stands.
		while (!net.HasServerConnection())
			net.Process();
	}
	void OnJoinServerComplete(const NetError& error, const std::string&) override
	{
		if (error.type != eNetError::None)
			std::abort();
	}
	void OnLeaveServer(const NetError&) override { std::abort(); }
	void OnServerOffline() override { std::abort(); }
	void OnServerOnline() override { std::abort(); }
	void OnException(const std::exception&) override { std::abort(); }
	void OnMessage(MessageBuffer&, const CallContext&) override { isAnswered = true; }
};

static void RoundTrip(benchmark::State& state)
{
	JoinedClient client;
	const MessageBuffer message(Payload{});
	for (auto _ : state)
	{
		client.net.Send(kReliable, message);
		// The previous answer left the flag set, so without clearing it the loop would end before
		// this message is answered.
		for (client.isAnswered = false; !client.isAnswered;)
			client.net.Process();
	}
}
BENCHMARK(RoundTrip)->UseRealTime()->Unit(benchmark::kMicrosecond);

// Nothing is sent after joining, so this times the polling of a quiet connection.
static void IdleProcess(benchmark::State& state)
{
	JoinedClient client;
	for (auto _ : state)
		client.net.Process();
}
BENCHMARK(IdleProcess);
