/// A text cell of a table row.
///
/// Packed tables are used where they lie in the mapped file, so a cell cannot hold an address: it holds the distance
/// from itself to its text. Copies work that distance out anew, so rows can be copied and put together by hand.
#pragma once

#include <concepts>
#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>

class TableText
{
public:
	TableText() = default;
	/// Keeps its own copy of the text until the program ends: for tests and tools, not for play.
	TableText(std::string_view text);
	TableText(const char* text) : TableText(std::string_view(text)) {}
	TableText(const std::string& text) : TableText(std::string_view(text)) {}
	TableText(const TableText& other) { PointTo(other.Data(), other._size); }
	TableText& operator=(const TableText& other)
	{
		PointTo(other.Data(), other._size);
		return *this;
	}

	operator std::string_view() const { return { Data(), _size }; }
	std::string_view View() const { return { Data(), _size }; }
	std::string Str() const { return std::string(View()); }
	bool empty() const { return _size == 0; }
	size_t size() const { return _size; }

	friend bool operator==(const TableText& a, const std::convertible_to<std::string_view> auto& b)
	{
		return a.View() == std::string_view(b);
	}
	friend std::ostream& operator<<(std::ostream& out, const TableText& text);

private:
	friend class PackedTable; // writes the distances of a file

	const char* Data() const { return reinterpret_cast<const char*>(reinterpret_cast<intptr_t>(this) + _distance); }
	void PointTo(const char* data, uint32_t size)
	{
		_distance = reinterpret_cast<intptr_t>(data) - reinterpret_cast<intptr_t>(this);
		_size = size;
	}

	int64_t _distance = 0;
	uint32_t _size = 0;
	uint32_t _unused = 0; // written out, so that equal tables make equal files
};
