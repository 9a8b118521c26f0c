/// Serializes messages. The bytes of one message: written at the end, read from a position that moves on.
///
/// A read that finds too few bytes gives false and zero, and leaves the position where it was. Numbers are little-endian.
#pragma once

#include <bit>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

static_assert(std::endian::native == std::endian::little, "Numbers are copied as they lie in memory.");

/// A message that is cut short, or holds a length that no honest sender writes. Whoever reads it catches this and drops it.
class MessageError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

class MessageBuffer
{
public:
	/// The longest text: as many 16-bit units when written, as many bytes when read.
	static constexpr int64_t kLongestText = 1'048'576;

	MessageBuffer() = default;
	explicit MessageBuffer(std::span<const uint8_t> bytes) { WriteBytes(bytes.data(), bytes.size()); }
	MessageBuffer(MessageBuffer&&) = default;
	MessageBuffer& operator=(MessageBuffer&&) = default;

	std::span<const uint8_t> Bytes() const { return { _bytes.get(), _size }; }
	/// Keeps the memory for the next message.
	void Clear() { _size = _position = 0; }

	template <std::integral T>
	void Write(T value)
	{
		Write(&value, sizeof(T));
	}
	void WriteBytes(const void* bytes, size_t count)
	{
		if (count != 0)
			Write(bytes, count);
	}
	/// A whole number in one to ten bytes: seven bits in each, and the sign in the last.
	void WriteCompact(int64_t value);
	/// Takes UTF-8; travels as UTF-16 behind its length in bytes.
	void WriteText(std::string_view text);

	size_t Position() const { return _position; }
	void SetPosition(size_t position) { _position = position < _size ? position : _size; }
	size_t Remaining() const { return _size - _position; }
	/// How many numbers were missing so far. A record hides it when that number was the count of its last list.
	size_t ShortReads() const { return _shortReads; }

	template <std::integral T>
	bool Read(T& value)
	{
		if (Remaining() < sizeof(T))
		{
			value = 0;
			_shortReads++;
			return false;
		}
		if constexpr (std::same_as<T, bool>) // any byte but 0 is true; a bool must never hold another bit pattern
			value = _bytes[_position] != 0;
		else
			std::memcpy(&value, _bytes.get() + _position, sizeof(T));
		_position += sizeof(T);
		return true;
	}
	/// The caller has checked that they are there.
	void ReadBytes(void* bytes, size_t count)
	{
		std::memcpy(bytes, _bytes.get() + _position, count);
		_position += count;
	}
	bool ReadCompact(int64_t& value);
	/// When bytes are missing, the position stays behind the length. Throws a MessageError for a length out of bounds.
	bool ReadText(std::string& text);

private:
	void Write(const void* bytes, size_t count)
	{
		if (_capacity - _size < count)
			Grow(count);
		std::memcpy(_bytes.get() + _size, bytes, count);
		_size += count;
	}
	void Grow(size_t count);

	std::unique_ptr<uint8_t[]> _bytes;
	size_t _capacity = 0;
	size_t _size = 0;
	size_t _position = 0;
	size_t _shortReads = 0;
};
