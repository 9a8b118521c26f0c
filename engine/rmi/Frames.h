/// Framing of the network protocol: what travels inside TLS, for both ends. docs/network.md describes the bytes.
#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

/// A protocol version, or the secret by which a session is resumed.
using Guid = std::array<uint8_t, 16>;

/// Of a frame behind its length field, and of a message after decompression.
inline constexpr size_t kLongestFrame = 16 << 20;

enum class eFrame : uint8_t
{
	Join = 1,
	Joined,
	Message,
	ZippedMessage,
	Ack, // also the keep-alive
	Leave,
};

/// Bytes that no honest peer sends. The connection ends for good.
class FrameError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

/// A view into the reader that it came from, valid until that gets more bytes.
struct Frame
{
	eFrame kind;
	std::string_view payload;
};

std::string WriteFrame(eFrame kind, std::string_view payload);
/// Compresses only where that makes it shorter.
std::string WriteMessageFrame(std::string_view message, bool mayZip);
std::string ReadMessageFrame(const Frame& frame);
std::string WriteAckFrame(uint64_t received);
uint64_t ReadAckFrame(const Frame& frame);

struct JoinFrame
{
	Guid version{};
	Guid session{};        // all 0 for a new one
	uint64_t received = 0; // messages of that session so far

	std::string Write() const;
	static JoinFrame Read(const Frame& frame);
};

enum class eJoinResult : uint8_t
{
	Joined,
	WrongVersion,
	UnknownSession,
	Refused,
};

struct JoinedFrame
{
	eJoinResult result = eJoinResult::Joined;
	uint32_t hostId = 0;
	Guid session{};
	uint64_t received = 0;
	std::string reply;

	std::string Write() const;
	static JoinedFrame Read(const Frame& frame);
};

/// Cuts a byte stream into frames. Its memory grows with the bytes that came, never with a length that was only announced.
class FrameReader
{
public:
	void Append(std::string_view bytes);
	/// Null until a frame is complete. Throws a FrameError.
	std::optional<Frame> Next();

private:
	std::string _bytes;
	size_t _position = 0;
};

/// One end's count of a session's messages, with those that the other end has not acknowledged. After a lost line each end
/// sends these again, so that no message is lost or doubled.
class MessageLedger
{
public:
	const std::string& Keep(std::string frame);
	/// The other end has received this many in all. Throws a FrameError for a count that cannot be true.
	void Acknowledge(uint64_t count);
	const std::deque<std::string>& Unacknowledged() const { return _frames; }
	size_t UnacknowledgedBytes() const { return _bytes; }

	void CountReceived() { ++_received; }
	uint64_t Received() const { return _received; }

private:
	std::deque<std::string> _frames;
	size_t _bytes = 0;
	uint64_t _acknowledged = 0;
	uint64_t _received = 0;
};
