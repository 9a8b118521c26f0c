/// Reads values one after another from bytes of a file, and writes them. Numbers lie in little-endian order.
#pragma once

#include <bit>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>

static_assert(std::endian::native == std::endian::little, "Numbers are copied as they lie in memory.");

class ByteReader
{
public:
	explicit ByteReader(std::string_view bytes) : _left(bytes) {}

	bool IsAtEnd() const { return _left.empty(); }

	/// The next number, flag or plain record. Throws when the bytes end before it does.
	template <class T>
	T Read()
	{
		static_assert(std::is_trivially_copyable_v<T>);
		const std::string_view bytes = ReadBytes(sizeof(T));
		if constexpr (std::is_same_v<T, bool>)
			return bytes[0] != 0;
		T value;
		std::memcpy(&value, bytes.data(), sizeof(T));
		return value;
	}
	std::string_view ReadBytes(size_t count)
	{
		if (count > _left.size())
			throw std::out_of_range("The data ends in the middle of a value.");
		const std::string_view bytes = _left.substr(0, count);
		_left.remove_prefix(count);
		return bytes;
	}
	/// A length of 16 bits, then so many bytes of UTF-8.
	std::string ReadString() { return std::string(ReadBytes(Read<uint16_t>())); }

private:
	std::string_view _left;
};

template <class T>
void AppendBytes(std::string& out, const T& value)
{
	static_assert(std::is_trivially_copyable_v<T>);
	out.append(reinterpret_cast<const char*>(&value), sizeof(T));
}
