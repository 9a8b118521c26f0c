/*
 * Holds the parts of message serialization that are more than a plain copy: growing the memory,
 * whole numbers of variable length, and text. Text builds on the numbers, as its length in bytes
 * goes ahead of it in compact form. Writing appends at _size, while reading moves _position
 * separately through the same bytes.
 */
#include "engine/rmi/MessageBuffer.h"

#include "engine/core/Text.h"

#include <algorithm>

void MessageBuffer::Grow(size_t count)
{
	// Doubling keeps many small writes cheap, and the last value covers one large write: 250 bytes
	// used of 256 and 1000 more give 1250.
	const size_t capacity = std::max<size_t>({ 256, _capacity * 2, _size + count });
	auto roomier = std::make_unique_for_overwrite<uint8_t[]>(capacity);
	if (_size != 0)
		std::memcpy(roomier.get(), _bytes.get(), _size);
	_bytes = std::move(roomier);
	_capacity = capacity;
}

void MessageBuffer::WriteCompact(int64_t value)
{
	// The complement makes negative numbers small as well: -1 becomes 0 and is written as the
	// single byte 0x40. 300 becomes 0xAC 0x02.
	uint64_t rest = value < 0 ? ~static_cast<uint64_t>(value) : static_cast<uint64_t>(value);
	for (; rest >= 128; rest >>= 7)
		Write(static_cast<uint8_t>(rest | 0x80));
	// 100, for example, travels as 0xE4 0x00.
	if (rest >= 64) // bit 6 of the last byte is the sign, so the rest needs one byte more
	{
		Write(static_cast<uint8_t>(rest | 0x80));
		rest = 0;
	}
	Write(static_cast<uint8_t>(rest | (value < 0 ? 0x40 : 0)));
}

bool MessageBuffer::ReadCompact(int64_t& value)
{
	value = 0;
	uint64_t read = 0;
	// The position moves only once the last byte is found. Ten bytes that all announce another one
	// are refused like a number cut short.
	for (size_t count = 0; count < 10 && _position + count < _size; ++count)
	{
		const uint8_t byte = _bytes[_position + count];
		const int shift = static_cast<int>(count) * 7;
		if (byte & 0x80)
		{
			read |= static_cast<uint64_t>(byte & 0x7F) << shift;
			continue;
		}
		read |= static_cast<uint64_t>(byte & 0x3F) << shift;
		value = static_cast<int64_t>(byte & 0x40 ? ~read : read);
		_position += count + 1;
		return true;
	}
	return false;
}

void MessageBuffer::WriteText(std::string_view text)
{
	// ASCII needs no conversion, as each letter becomes one unit with a high byte of 0: "hi" is
	// 0x04, then 68 00 69 00. Both paths check the length before they write anything.
	if (std::ranges::all_of(text, [](char c) { return static_cast<signed char>(c) >= 0; }))
	{
		if (static_cast<int64_t>(text.size()) > kLongestText)
			throw MessageError("A text of " + std::to_string(text.size()) + " letters is too long for a message.");
		WriteCompact(static_cast<int64_t>(text.size()) * 2);
		// Makes room once, because the loop writes past _size directly.
		if (_capacity - _size < text.size() * 2)
			Grow(text.size() * 2);
		uint8_t* out = _bytes.get() + _size;
		for (size_t i = 0; i < text.size(); ++i)
		{
			out[i * 2] = static_cast<uint8_t>(text[i]);
			out[i * 2 + 1] = 0;
		}
		_size += text.size() * 2;
		return;
	}
	const std::u16string units = ToUtf16(text);
	if (static_cast<int64_t>(units.size()) > kLongestText)
		throw MessageError("A text of " + std::to_string(units.size()) + " units is too long for a message.");
	WriteCompact(static_cast<int64_t>(units.size()) * 2);
	WriteBytes(units.data(), units.size() * 2);
}

bool MessageBuffer::ReadText(std::string& text)
{
	text.clear();
	int64_t size = 0;
	if (!ReadCompact(size))
		return false;
	if (size < 0 || size > kLongestText)
		throw MessageError("A message holds a text of " + std::to_string(size) + " bytes.");
	if (static_cast<int64_t>(Remaining()) < size)
		return false;

	const uint8_t* in = _bytes.get() + _position;
	const size_t count = static_cast<size_t>(size) / 2;
	_position += static_cast<size_t>(size);
	uint8_t beyondAscii = static_cast<uint8_t>(size & 1); // half a unit at the end is left to the careful way
	// Gathers every bit that ASCII would leave at 0, so one test at the end decides for the whole
	// text.
	for (size_t i = 0; i < count; ++i)
		beyondAscii |= static_cast<uint8_t>((in[i * 2] & 0x80) | in[i * 2 + 1]);
	if (beyondAscii == 0)
	{
		text.resize(count);
		for (size_t i = 0; i < count; ++i)
			text[i] = static_cast<char>(in[i * 2]);
		return true;
	}
	std::u16string units(count, u'\0');
	// Copied first, since the text may start at an odd address, where 16-bit units must not be
	// read directly.
	std::memcpy(units.data(), in, count * 2);
	text = ToUtf8(units);
	// The odd last byte shows up as a replacement character.
	if (size & 1)
		AppendCharacter(text, 0xFFFD);
	return true;
}
