/*
 * Reads frames from one TLS stream and writes bytes to it, with at most one read and one write
 * under way. The handler of either holds a shared_ptr to the line, which thus outlives them. Once
 * _isOpen is false, no more frames or losses are reported to the owner.
 */
#include "engine/rmi/TlsLine.h"

#include <asio/steady_timer.hpp>
#include <asio/write.hpp>

void TlsLine::Start(Handlers handlers)
{
	_handlers = std::move(handlers);
	asio::error_code ignored;
	_stream.lowest_layer().set_option(asio::ip::tcp::no_delay(true), ignored);
	Read();
}

void TlsLine::Read()
{
	_stream.async_read_some(asio::buffer(_chunk), [this, self = shared_from_this()](asio::error_code error, size_t count) {
		if (error || !_isOpen)
			return Lose(error.message(), false);
		_lastHeard = Clock::now();
		try
		{
			_reader.Append({ _chunk.data(), count });
			// A frame's handler may close the line; the frames behind it are then dropped.
			for (std::optional<Frame> frame; _isOpen && (frame = _reader.Next());)
				_handlers.onFrame(*frame);
		}
		catch (const FrameError& garbled)
		{
			Lose(garbled.what(), true);
		}
		if (_isOpen)
			Read();
	});
}

void TlsLine::Write(std::string_view bytes)
{
	if (!_isOpen)
		return;
	// _writing must not change until its write ends, so new bytes wait here: A goes out alone, B
	// and C then together.
	_queued.append(bytes);
	if (_writing.empty())
		Flush();
}

void TlsLine::Flush()
{
	_writing.swap(_queued);
	asio::async_write(_stream, asio::buffer(_writing), [this, self = shared_from_this()](asio::error_code error, size_t) {
		_writing.clear();
		if (error)
			Lose(error.message(), false);
		else if (!_queued.empty())
			Flush();
		else if (!_isOpen)
			Close();
	});
}

void TlsLine::Close()
{
	_isOpen = false;
	asio::error_code ignored;
	_stream.lowest_layer().close(ignored);
}

void TlsLine::CloseWhenWritten()
{
	if (_writing.empty())
		return Close();
	// Refuses new bytes and silences the handlers, while Flush still sends what is queued and then
	// closes the socket.
	_isOpen = false;
	// For a peer that has stopped reading.
	const auto patience = std::make_shared<asio::steady_timer>(_stream.get_executor(), std::chrono::seconds(1));
	patience->async_wait([patience, self = weak_from_this()](asio::error_code) {
		if (const auto line = self.lock())
			line->Close();
	});
}

void TlsLine::Lose(const std::string& why, bool isGarbled)
{
	if (!_isOpen)
		return;
	Close();
	_handlers.onLost(why, isGarbled);
}
