/// One TLS connection that carries frames, for either end. A session outlives its lines. Only for one thread at a time, as
/// its executor sees to; only sources include this, since Asio is slow to compile.
#pragma once

#include "engine/rmi/Frames.h"

#include <asio/ip/tcp.hpp>
#include <asio/ssl.hpp>

#include <chrono>
#include <functional>
#include <memory>

class TlsLine : public std::enable_shared_from_this<TlsLine>
{
public:
	using Clock = std::chrono::steady_clock;

	struct Handlers
	{
		/// May throw a FrameError.
		std::function<void(const Frame& frame)> onFrame;
		/// The line is closed by then. `isGarbled`: by a FrameError.
		std::function<void(const std::string& why, bool isGarbled)> onLost;
	};

	TlsLine(const asio::any_io_executor& io, asio::ssl::context& tls) : _stream(io, tls) {}

	/// For connecting and the handshake.
	asio::ssl::stream<asio::ip::tcp::socket>& Stream() { return _stream; }
	/// After the handshake: reads until the line is closed or lost.
	void Start(Handlers handlers);
	void Write(std::string_view bytes);
	/// No handler runs afterwards.
	void Close();
	/// The same, but what was written gets a moment to leave.
	void CloseWhenWritten();

	bool IsOpen() const { return _isOpen; }
	/// When the last byte came, or the line was made.
	Clock::time_point LastHeard() const { return _lastHeard; }

private:
	void Read();
	void Flush();
	void Lose(const std::string& why, bool isGarbled);

	asio::ssl::stream<asio::ip::tcp::socket> _stream;
	Handlers _handlers;
	FrameReader _reader;
	std::array<char, 16 << 10> _chunk;
	std::string _queued, _writing;
	Clock::time_point _lastHeard = Clock::now();
	bool _isOpen = true;
};
