/*
 * Runs the protocol on one io thread that owns the session, its ledger and its line. Public calls
 * post their work there and block for the result, so that state needs no lock. An accepted line
 * becomes the session's only through a Join, which also replays what the client has not
 * acknowledged. Messages enter the ledger before they are written, so they outlast a cut line.
 */
#include "tests/support/net/LoopbackServer.h"

#include "engine/rmi/TlsLine.h"

#include <asio/post.hpp>
#include <openssl/rand.h>

#include <atomic>
#include <future>
#include <thread>

struct LoopbackServer::State
{
	const Options options;
	asio::io_context io{ 1 };
	asio::ssl::context tls{ asio::ssl::context::tls_server };
	// Port 0 lets the system pick a free one, which the next member reads back; the acceptor must
	// therefore be declared first.
	asio::ip::tcp::acceptor acceptor{ io, { asio::ip::address_v4::loopback(), 0 } };
	const uint16_t port = acceptor.local_endpoint().port();
	std::shared_ptr<TlsLine> line; // of the session
	Guid session{};
	MessageLedger ledger;
	std::vector<std::string> messages;
	std::vector<uint8_t> comments;
	int joins = 0;
	bool isSilent = false;
	std::atomic<bool> hasMessages = false; // spares a look for nothing the trip to the thread
	std::thread thread;

	// Must not be called on the io thread, which would then wait for itself. An exception in the
	// work comes out of get() in the caller.
	template <class Work>
	auto Run(Work work)
	{
		std::packaged_task<decltype(work())()> task(std::move(work));
		auto result = task.get_future();
		asio::post(io, [task = std::move(task)]() mutable { task(); });
		return result.get();
	}

	void Accept()
	{
		// The handlers share ownership until the handshake is over. The frame callback gets a bare
		// pointer, since a shared one would make the line keep itself alive.
		const auto next = std::make_shared<TlsLine>(io.get_executor(), tls);
		acceptor.async_accept(next->Stream().lowest_layer(), [this, next](asio::error_code) {
			next->Stream().async_handshake(asio::ssl::stream_base::server, [this, next](asio::error_code error) {
				if (!error)
					next->Start({ [this, from = next.get()](const Frame& frame) { OnFrame(*from, frame); },
						[](const std::string&, bool) {} });
			});
			// Listens again at once, without waiting for the handshake, so a client can reconnect
			// while an older line is still open.
			Accept();
		});
	}

	void OnFrame(TlsLine& from, const Frame& frame)
	{
		if (isSilent)
			return;
		// Comes before the check of the line, because a joining line is not yet the session's.
		if (frame.kind == eFrame::Join)
			return OnJoin(from, JoinFrame::Read(frame));
		if (frame.kind == eFrame::Leave)
		{
			// Also from a line that a newer session has overtaken.
			comments.push_back(static_cast<uint8_t>(frame.payload.at(0)));
			// Forget clears `line`, so after any Leave the next check closes the sender.
			if (&from == line.get())
				Forget();
		}
		if (&from != line.get())
			return from.Close();
		if (frame.kind == eFrame::Ack)
		{
			// Acks are answered with the server's own count but are not counted as received
			// themselves.
			ledger.Acknowledge(ReadAckFrame(frame));
			return line->Write(WriteAckFrame(ledger.Received()));
		}
		ledger.CountReceived();
		if (options.echoes)
			return Send(WriteFrame(frame.kind, frame.payload));
		messages.push_back(ReadMessageFrame(frame));
		hasMessages = true;
	}

	void OnJoin(TlsLine& from, const JoinFrame& join)
	{
		// A default Guid asks for a new session; any other must match the current one.
		const bool isNew = join.session == Guid();
		if (join.version != options.version || (!isNew && join.session != session))
		{
			from.Write(
				JoinedFrame{ join.version != options.version ? eJoinResult::WrongVersion : eJoinResult::UnknownSession }.Write());
			// Closing only after the write lets the client read why it was refused.
			return from.CloseWhenWritten();
		}
		if (isNew)
		{
			RAND_bytes(session.data(), static_cast<int>(session.size()));
			ledger = {};
			++joins;
		}
		line = from.shared_from_this();
		// Must precede the replay: if five frames were kept and the client reports three received,
		// only the last two go out again.
		ledger.Acknowledge(join.received);
		line->Write(
			JoinedFrame{ eJoinResult::Joined, kServerHost + static_cast<uint32_t>(joins), session, ledger.Received() }.Write());
		for (const std::string& frame : ledger.Unacknowledged())
			line->Write(frame);
	}

	// The frame is kept even when there is no line or the server is silent, and goes out at the
	// next resume.
	void Send(std::string frame) { Write(ledger.Keep(std::move(frame))); }

	void Write(std::string_view bytes)
	{
		if (line && !isSilent)
			line->Write(bytes);
	}

	void Cut()
	{
		if (line)
			std::exchange(line, nullptr)->CloseWhenWritten();
	}

	void Forget()
	{
		session = {};
		Cut();
	}
};

LoopbackServer::LoopbackServer(Options options) : _state(new State{ std::move(options) })
{
	const TestCertificate& certificate = _state->options.certificate;
	_state->tls.use_certificate(asio::buffer(certificate.certificate), asio::ssl::context::pem);
	_state->tls.use_private_key(asio::buffer(certificate.key), asio::ssl::context::pem);
	// Accepting before the thread starts gives the io_context work; run() would otherwise return
	// at once.
	_state->Accept();
	_state->thread = std::thread([this] { _state->io.run(); });
}

LoopbackServer::~LoopbackServer()
{
	// Stopping makes run() return despite the pending accept, so the join can finish before the
	// state is destroyed.
	_state->io.stop();
	_state->thread.join();
}

NetConnectParams LoopbackServer::Params() const
{
	return { "127.0.0.1", _state->port, _state->options.version, { _state->options.certificate.certificate } };
}

std::vector<std::string> LoopbackServer::TakeMessages()
{
	// The flag is cleared before the messages are fetched. One that arrives in between is taken
	// now or leaves the flag set for a later look, so none is lost.
	if (!_state->hasMessages.exchange(false))
		return {};
	return _state->Run([&] { return std::exchange(_state->messages, {}); });
}

std::vector<uint8_t> LoopbackServer::Comments() const
{
	return _state->Run([&] { return _state->comments; });
}

int LoopbackServer::Joins() const
{
	return _state->Run([&] { return _state->joins; });
}

void LoopbackServer::Send(std::string message, bool mayZip)
{
	_state->Run([&] { _state->Send(WriteMessageFrame(message, mayZip)); });
}

void LoopbackServer::Dismiss()
{
	_state->Run([&] {
		// Written without the ledger, so a Leave is not replayed. Forget closes the line only once
		// it is written.
		_state->Write(WriteFrame(eFrame::Leave, std::string(1, '\0')));
		_state->Forget();
	});
}

void LoopbackServer::CutLine()
{
	_state->Run([&] { _state->Cut(); });
}

void LoopbackServer::CutLineInside(std::string message)
{
	_state->Run([&] {
		// The whole frame is kept but only half is written: of 21 bytes 10 go out, and a resumed
		// session gets all 21.
		const std::string_view frame = _state->ledger.Keep(WriteMessageFrame(message, false));
		_state->Write(frame.substr(0, frame.size() / 2));
		_state->Cut();
	});
}

void LoopbackServer::SetSilent(bool isSilent)
{
	_state->Run([&] {
		// A stream has no holes: a line that has swallowed frames cannot go on.
		if (std::exchange(_state->isSilent, isSilent) && !isSilent)
			_state->Cut();
	});
}

void LoopbackServer::ForgetSession()
{
	_state->Run([&] { _state->Forget(); });
}

void LoopbackServer::SendRaw(std::string bytes)
{
	_state->Run([&] { _state->Write(bytes); });
}
