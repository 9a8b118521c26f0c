/// The state machine of one Connect, on the network thread: dials, joins, keeps alive, and resumes on a new line.
#pragma once

#include "engine/rmi/NetInbox.h"
#include "engine/rmi/TlsLine.h"

#include <asio/steady_timer.hpp>

#include <future>

class NetSession : public std::enable_shared_from_this<NetSession>
{
public:
	NetSession(asio::any_io_executor io, NetConnectParams params, std::shared_ptr<NetInbox> inbox);

	void Start();
	void Send(std::string frame);
	void Leave(uint8_t comment);
	/// Fulfilled after a round trip that starts now, or when the session is over.
	void WhenQuiet(std::promise<void> quiet);

private:
	using Clock = TlsLine::Clock;
	using Line = std::shared_ptr<TlsLine>;
	using Endpoints = std::vector<asio::ip::tcp::endpoint>;
	enum class eState
	{
		Joining,
		Up,
		Recovering,
		Over,
	};
	struct Lookup;

	void Trust();
	void LookUp();
	void Dial();
	void ShakeHands(const Line& line);
	void Join(const Line& line);
	void OnFrame(const Frame& frame);
	void OnJoined(const JoinedFrame& joined);
	void OnLineLost(NetError error);
	void Tick();
	void SendAck();
	void TellQuiet();
	void CloseLine();
	void Stop();
	void Fail(NetError error);

	const asio::any_io_executor _io;
	const NetConnectParams _params;
	const std::shared_ptr<NetInbox> _inbox;
	asio::ssl::context _tls{ asio::ssl::context::tls_client };
	asio::steady_timer _ticker;
	std::shared_ptr<Lookup> _lookup;
	Endpoints _endpoints;
	Line _line;
	MessageLedger _ledger;
	Guid _session{};
	eState _state = eState::Joining;
	Clock::time_point _deadline; // of joining or recovering
	Clock::time_point _nextDial, _nextAck;
	int _unansweredAcks = 0; // on this line
	std::optional<std::promise<void>> _quiet;
};
