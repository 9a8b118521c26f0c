/*
 * Turns messages and handshakes into length-prefixed frames and back, and remembers which sent
 * ones may have to go out again. Writers pack their fields as raw bytes and wrap them with
 * WriteFrame(). On the way in, FrameReader collects bytes and cuts out frames, whose payloads the
 * matching read functions then unpack. Malformed input ends in a FrameError.
 */
#include "engine/rmi/Frames.h"

#include "engine/core/Codecs.h"

#include <bit>
#include <cstring>

static_assert(std::endian::native == std::endian::little, "Numbers are copied as they lie in memory.");

// Appends the fields in the order given, without padding, so their types and order are the format.
// Text must not be passed, as only the string object's own memory would be copied; JoinedFrame
// adds its reply separately.
template <class... Fields>
static std::string Pack(const Fields&... fields)
{
	std::string bytes;
	(bytes.append(reinterpret_cast<const char*>(&fields), sizeof(fields)), ...);
	return bytes;
}

/// Gives what lies behind the fields.
template <class... Fields>
static std::string_view Unpack(const Frame& frame, eFrame expected, Fields&... fields)
{
	std::string_view bytes = frame.payload;
	if (frame.kind != expected || bytes.size() < (sizeof(fields) + ...))
		throw FrameError("A frame of kind " + std::to_string(static_cast<int>(frame.kind)) + " is too short or out of place");
	((std::memcpy(&fields, bytes.data(), sizeof(fields)), bytes.remove_prefix(sizeof(fields))), ...);
	return bytes;
}

std::string WriteFrame(eFrame kind, std::string_view payload)
{
	// The length covers the kind and the payload, but not itself: a payload of 5 bytes gives a
	// length of 6 and 10 bytes in all.
	return Pack(static_cast<uint32_t>(payload.size() + 1), kind).append(payload);
}

std::string WriteMessageFrame(std::string_view message, bool mayZip)
{
	// The second test of mayZip is needed, since the empty string would otherwise count as the
	// shorter form.
	if (const std::string zipped = mayZip ? Deflate(message) : std::string(); mayZip && zipped.size() < message.size())
		return WriteFrame(eFrame::ZippedMessage, zipped);
	return WriteFrame(eFrame::Message, message);
}

std::string ReadMessageFrame(const Frame& frame)
{
	// Every other kind is taken for a compressed message, so the caller must sort out the rest
	// beforehand.
	if (frame.kind == eFrame::Message)
		return std::string(frame.payload);
	try
	{
		return Inflate(frame.payload, kLongestFrame);
	}
	catch (const std::runtime_error& error)
	{
		throw FrameError(std::string("A compressed message cannot be read: ") + error.what());
	}
}

std::string WriteAckFrame(uint64_t received) { return WriteFrame(eFrame::Ack, Pack(received)); }

uint64_t ReadAckFrame(const Frame& frame)
{
	uint64_t received = 0;
	Unpack(frame, eFrame::Ack, received);
	return received;
}

std::string JoinFrame::Write() const { return WriteFrame(eFrame::Join, Pack(version, session, received)); }

JoinFrame JoinFrame::Read(const Frame& frame)
{
	JoinFrame join;
	Unpack(frame, eFrame::Join, join.version, join.session, join.received);
	return join;
}

std::string JoinedFrame::Write() const { return WriteFrame(eFrame::Joined, Pack(result, hostId, session, received) + reply); }

JoinedFrame JoinedFrame::Read(const Frame& frame)
{
	JoinedFrame joined;
	joined.reply = Unpack(frame, eFrame::Joined, joined.result, joined.hostId, joined.session, joined.received);
	return joined;
}

void FrameReader::Append(std::string_view bytes)
{
	// Consumed bytes go only now, not in Next(), so that several frames can be taken and used
	// together. This ends the validity of their payloads.
	_bytes.erase(0, _position);
	_position = 0;
	_bytes.append(bytes);
}

std::optional<Frame> FrameReader::Next()
{
	const std::string_view rest = std::string_view(_bytes).substr(_position);
	uint32_t length = 0;
	// Needs the four length bytes and the kind. Both are checked before the body is there, so
	// nobody waits for a frame that is bound to be refused.
	if (rest.size() <= sizeof(length))
		return std::nullopt;
	std::memcpy(&length, rest.data(), sizeof(length));
	const auto kind = static_cast<eFrame>(rest[sizeof(length)]);
	if (length == 0 || length > kLongestFrame)
		throw FrameError("A frame claims to be " + std::to_string(length) + " bytes long");
	if (kind < eFrame::Join || kind > eFrame::Leave)
		throw FrameError("There is no frame of kind " + std::to_string(static_cast<int>(kind)));
	// The position has not moved, so the next call starts at the same header.
	if (rest.size() - sizeof(length) < length)
		return std::nullopt;
	_position += sizeof(length) + length;
	return Frame{ kind, rest.substr(sizeof(length) + 1, length - 1) };
}

const std::string& MessageLedger::Keep(std::string frame)
{
	_bytes += frame.size();
	// The reference holds until Acknowledge() drops the frame; a deque does not move its elements
	// when others are added behind.
	return _frames.emplace_back(std::move(frame));
}

void MessageLedger::Acknowledge(uint64_t count)
{
	// The count is a total, not a step. With 5 acknowledged and 3 kept, 5 to 8 are accepted. The
	// first test also keeps the subtraction from wrapping.
	if (count < _acknowledged || count - _acknowledged > _frames.size())
		throw FrameError("The other end acknowledges " + std::to_string(count) + " messages, which cannot be true");
	for (; _acknowledged < count; ++_acknowledged)
	{
		_bytes -= _frames.front().size();
		_frames.pop_front();
	}
}
