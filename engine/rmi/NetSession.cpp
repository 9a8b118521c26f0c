/*
 * Keeps one session with a server alive across several TLS lines. Start looks the address up, then
 * Dial, ShakeHands and Join lead to OnJoined, which sets the state to Up; a lost line leads back
 * to Dial with the same ledger and session id. Tick drives what depends on time: deadlines,
 * silence, redials and keep-alive acks. The session's own state has no lock, so calls must come
 * through the executor or hold its mutex. Fail and Leave both end in Stop, but only Fail reports
 * an event.
 */
#include "engine/rmi/NetSession.h"

#include <asio/connect.hpp>
#include <asio/post.hpp>

#include <thread>

/// How much may pile up in either direction, before a server that floods or never listens has filled the memory.
static constexpr size_t kLargestBacklog = 4 * kLongestFrame;

/// A name lookup cannot be cancelled, so it runs on a thread that nobody waits for, and finds here whether it is still wanted.
struct NetSession::Lookup
{
	// Held while onFound is called or cleared, so once Stop has returned the lookup thread touches
	// neither the session nor its executor.
	std::mutex mutex;
	std::function<void(Endpoints)> onFound;
};

NetSession::NetSession(asio::any_io_executor io, NetConnectParams params, std::shared_ptr<NetInbox> inbox)
	: _io(io), _params(std::move(params)), _inbox(std::move(inbox)), _ticker(io)
{
}

// Not part of the constructor, because Tick and Dial call shared_from_this, which needs an owning
// shared_ptr.
void NetSession::Start()
{
	try
	{
		Trust();
	}
	catch (const asio::system_error& error)
	{
		return Fail({ eNetError::Certificate, std::string("A trusted certificate cannot be read: ") + error.what() });
	}
	_deadline = Clock::now() + _params.timings.join;
	Tick();
	LookUp();
}

void NetSession::Trust()
{
	SSL_CTX_set_min_proto_version(_tls.native_handle(), TLS1_2_VERSION);
	_tls.set_default_verify_paths();
	for (const std::string& certificate : _params.trusted)
		_tls.add_certificate_authority(asio::buffer(certificate));
	_tls.set_verify_mode(asio::ssl::verify_peer);

	// Lines made from _tls inherit these settings, so they must be in place before the first Dial.
	X509_VERIFY_PARAM* expected = SSL_CTX_get0_param(_tls.native_handle());
	X509_VERIFY_PARAM_set_hostflags(expected, X509_CHECK_FLAG_NO_PARTIAL_WILDCARDS);
	const std::string& name = _params.address;
	// An address is compared with the certificate's IP entries, all else with its host names. A
	// failed attempt at an IP leaves an entry in OpenSSL's error queue, which is cleared below
	// lest a later TLS call takes it for its own.
	if (X509_VERIFY_PARAM_set1_ip_asc(expected, name.c_str()) != 1 &&
		X509_VERIFY_PARAM_set1_host(expected, name.data(), name.size()) != 1)
		throw asio::system_error(asio::error::invalid_argument, "the server's name");
	ERR_clear_error();
}

void NetSession::LookUp()
{
	asio::error_code isName;
	if (const asio::ip::address number = asio::ip::make_address(_params.address, isName); !isName)
	{
		// _lookup stays null, by which ShakeHands knows that there is no name to send.
		_endpoints = { { number, _params.port } };
		return Dial();
	}
	_lookup = std::make_shared<Lookup>();
	_lookup->onFound = [this, weak = weak_from_this()](Endpoints found) {
		asio::post(_io, [weak, found = std::move(found)] {
			const auto self = weak.lock();
			if (!self || self->_state == eState::Over)
				return;
			self->_endpoints = found;
			found.empty() ? self->Fail({ eNetError::Unreachable, "There is no such host" }) : self->Dial();
		});
	};
	std::thread([lookup = _lookup, name = _params.address, port = std::to_string(_params.port)] {
		asio::io_context own;
		asio::error_code ignored;
		// An error leaves the results empty, which is reported as an unknown host.
		const auto results = asio::ip::tcp::resolver(own).resolve(name, port, asio::ip::tcp::resolver::numeric_service, ignored);
		const std::lock_guard lock(lookup->mutex);
		if (lookup->onFound)
			lookup->onFound(Endpoints(results.begin(), results.end()));
	}).detach();
}

void NetSession::Dial()
{
	const Line line = _line = std::make_shared<TlsLine>(_io, _tls);
	asio::async_connect(line->Stream().lowest_layer(), _endpoints,
		[this, self = shared_from_this(), line](asio::error_code error, const asio::ip::tcp::endpoint&) {
			// A closed line has been given up by Tick or Stop, and its late result must not touch
			// the present one.
			if (line->IsOpen())
				error ? OnLineLost({ eNetError::Unreachable, error.message() }) : ShakeHands(line);
		});
}

void NetSession::ShakeHands(const Line& line)
{
	if (_lookup) // a server with several names chooses its certificate by this
		SSL_set_tlsext_host_name(line->Stream().native_handle(), _params.address.c_str());
	line->Stream().async_handshake(
		asio::ssl::stream_base::client, [this, self = shared_from_this(), line](asio::error_code error) {
			if (!line->IsOpen())
				return;
			// Asked before the error, since a rejected certificate also fails the handshake;
			// otherwise a recovery would go on redialling instead of ending.
			if (const long verdict = SSL_get_verify_result(line->Stream().native_handle()); verdict != X509_V_OK)
				Fail({ eNetError::Certificate, X509_verify_cert_error_string(verdict) });
			else if (error)
				OnLineLost({ eNetError::Unreachable, error.message() });
			else
				Join(line);
		});
}

void NetSession::Join(const Line& line)
{
	// Stop closes the line before this object goes, and a closed line calls no handler.
	line->Start({ .onFrame = [this](const Frame& frame) { OnFrame(frame); },
		.onLost =
			[this](const std::string& why, bool isGarbled) {
				isGarbled ? Fail({ eNetError::Garbled, why }) : OnLineLost({ eNetError::Lost, why });
			} });
	line->Write(JoinFrame{ _params.version, _session, _ledger.Received() }.Write());
}

void NetSession::OnFrame(const Frame& frame)
{
	if (_state != eState::Up)
		return OnJoined(JoinedFrame::Read(frame));
	switch (frame.kind)
	{
	case eFrame::Message:
	case eFrame::ZippedMessage:
		// Errors thrown here are caught in TlsLine::Read and come back through onLost as Garbled,
		// which ends the session without a recovery.
		if (_inbox->Bytes() > kLargestBacklog)
			throw FrameError("The server sends far more than the game can take");
		_ledger.CountReceived();
		return _inbox->Push(
			{ frame.kind == eFrame::Message ? NetEvent::Message : NetEvent::ZippedMessage, ReadMessageFrame(frame) });
	case eFrame::Ack:
		_ledger.Acknowledge(ReadAckFrame(frame));
		// With a keep-alive ack still out, the one from WhenQuiet makes two; the first answer
		// leaves 1, and only the second, which follows all that was sent before, reaches 0.
		if (_unansweredAcks > 0 && --_unansweredAcks == 0)
			TellQuiet();
		return;
	case eFrame::Leave:
		return Fail({ eNetError::ClosedByServer, "The server has ended the session" });
	case eFrame::Join:
	case eFrame::Joined:
		break;
	}
	throw FrameError("The server joins a second time");
}

void NetSession::OnJoined(const JoinedFrame& joined)
{
	if (joined.result == eJoinResult::WrongVersion)
		return Fail({ eNetError::WrongVersion, "The server speaks another version of the protocol" });
	if (joined.result != eJoinResult::Joined && _state == eState::Recovering)
		return Fail({ eNetError::Lost, "The server has forgotten the session" });
	if (joined.result != eJoinResult::Joined)
		return Fail({ eNetError::Refused, "The server refuses to be joined" });
	if (joined.session == Guid() || (_state == eState::Recovering && joined.session != _session))
		throw FrameError("The server names a wrong session");
	// If 8 messages were sent and the server counts 6, the last two are written again, ahead of
	// anything newer, since Send only stores while the state is Recovering.
	_ledger.Acknowledge(joined.received);
	for (const std::string& frame : _ledger.Unacknowledged())
		_line->Write(frame);
	_inbox->Push({ _state == eState::Joining ? NetEvent::Join : NetEvent::Online, joined.reply });
	_session = joined.session;
	_state = eState::Up;
	// Answers to acks of the old line will never come. A promise that waited through the outage
	// gets its round trip now.
	_unansweredAcks = 0;
	if (_quiet)
		SendAck();
}

void NetSession::OnLineLost(NetError error)
{
	CloseLine();
	if (_state == eState::Joining || _params.timings.recovery.count() == 0)
		return Fail(std::move(error));
	// The first loss dials at once; later ones wait for Tick. With the default redial, an attempt
	// that fails after 10 ms is followed by the next no earlier than 510 ms after the loss, and
	// _deadline is not extended.
	_nextDial = Clock::now() + _params.timings.redial;
	if (_state == eState::Recovering)
		return;
	_state = eState::Recovering;
	_deadline = Clock::now() + _params.timings.recovery;
	_inbox->Push({ NetEvent::Offline, {}, std::move(error) });
	Dial();
}

void NetSession::Tick()
{
	const NetTimings& timings = _params.timings;
	const Clock::time_point now = Clock::now();
	if (_state != eState::Up && now >= _deadline)
		Fail({ _state == eState::Joining ? eNetError::TimedOut : eNetError::Lost, "The server does not answer" });
	else if (_state != eState::Joining && _line && now - _line->LastHeard() > timings.silence)
		OnLineLost({ eNetError::Lost, "The line has fallen silent" });
	else if (_state == eState::Recovering && !_line && now >= _nextDial)
		Dial();
	else if (_state == eState::Up && now >= _nextAck)
		SendAck();
	if (_state == eState::Over)
		return;
	// With the defaults, min(2000, 500) / 2 gives a tick every 250 ms, which is how late a
	// deadline or redial may be noticed.
	_ticker.expires_after(std::min(timings.keepAlive, timings.redial) / 2);
	_ticker.async_wait([this, self = shared_from_this()](asio::error_code) {
		if (_state != eState::Over)
			Tick();
	});
}

void NetSession::SendAck()
{
	_line->Write(WriteAckFrame(_ledger.Received()));
	_nextAck = Clock::now() + _params.timings.keepAlive;
	++_unansweredAcks;
}

void NetSession::WhenQuiet(std::promise<void> quiet)
{
	_quiet = std::move(quiet);
	if (_state == eState::Over)
		TellQuiet();
	else if (_state == eState::Up)
		SendAck();
}

void NetSession::TellQuiet()
{
	if (_quiet)
		std::exchange(_quiet, std::nullopt)->set_value();
}

void NetSession::Send(std::string frame)
{
	if (_state == eState::Over)
		return;
	const std::string& kept = _ledger.Keep(std::move(frame));
	if (_ledger.UnacknowledgedBytes() > kLargestBacklog)
		Fail({ eNetError::Lost, "The server takes no messages any more" });
	else if (_state == eState::Up)
		_line->Write(kept);
}

void NetSession::Leave(uint8_t comment)
{
	if (_state == eState::Up)
	{
		_line->Write(WriteFrame(eFrame::Leave, std::string(1, static_cast<char>(comment))));
		// Taken out of _line, else Stop would close it before the frame is written.
		std::exchange(_line, nullptr)->CloseWhenWritten();
	}
	Stop();
}

void NetSession::CloseLine()
{
	if (_line)
		std::exchange(_line, nullptr)->Close();
}

void NetSession::Stop()
{
	_state = eState::Over;
	CloseLine();
	_ticker.cancel();
	TellQuiet();
	if (_lookup)
	{
		const std::lock_guard lock(_lookup->mutex);
		_lookup->onFound = nullptr;
	}
}

void NetSession::Fail(NetError error)
{
	// Pushed before Stop, which overwrites the state that chooses the event and also releases
	// FinishTransfers, whose caller expects the event to be there.
	_inbox->Push({ _state == eState::Joining ? NetEvent::Join : NetEvent::Leave, {}, std::move(error) });
	Stop();
}
