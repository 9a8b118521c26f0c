/*
 * Finds enumeration members by name or by value without moving the table itself: the constructor
 * sorts two lists of positions into it, and the look-ups search those lists by halves. Parse tries
 * the name first and falls back to a decimal number. The index only refers to the entries, so they
 * must outlive it.
 */
#include "engine/core/EnumNames.h"

#include <algorithm>
#include <charconv>
#include <numeric>

EnumIndex::EnumIndex(std::span<const EnumEntry> entries) : _entries(entries), _byName(entries.size()), _byValue(entries.size())
{
	std::iota(_byName.begin(), _byName.end(), uint16_t(0));
	std::iota(_byValue.begin(), _byValue.end(), uint16_t(0));
	std::stable_sort(_byName.begin(), _byName.end(), [&](int a, int b) { return entries[a].name < entries[b].name; });
	// Stable, so that of two members sharing a value the one declared first comes first, which is
	// the one FindValue returns.
	std::stable_sort(_byValue.begin(), _byValue.end(), [&](int a, int b) { return entries[a].value < entries[b].value; });
	_dense = true;
	// Values 0, 1, 2 are dense in whatever order they are declared; a gap, a duplicate or a
	// negative value ends that.
	for (size_t i = 0; i < entries.size(); i++)
		_dense = _dense && entries[_byValue[i]].value == static_cast<int64_t>(i);
}

EnumIndex::~EnumIndex() = default;

const EnumEntry* EnumIndex::FindName(std::string_view name) const
{
	const auto found = std::lower_bound(
		_byName.begin(), _byName.end(), name, [&](uint16_t i, std::string_view text) { return _entries[i].name < text; });
	return found != _byName.end() && _entries[*found].name == name ? &_entries[*found] : nullptr;
}

const EnumEntry* EnumIndex::FindValue(int64_t value) const
{
	if (_dense)
		return value >= 0 && value < static_cast<int64_t>(_byValue.size()) ? &_entries[_byValue[value]] : nullptr;
	const auto found = std::lower_bound(
		_byValue.begin(), _byValue.end(), value, [&](uint16_t i, int64_t wanted) { return _entries[i].value < wanted; });
	return found != _byValue.end() && _entries[*found].value == value ? &_entries[*found] : nullptr;
}

int64_t EnumIndex::Parse(std::string_view text) const
{
	if (const EnumEntry* entry = FindName(text))
		return entry->value;
	int64_t number = 0;
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	// The number must fill the whole text: "12x" stops at the "x" and goes on to the error.
	if (error == std::errc() && end == text.data() + text.size())
		return number;

	std::string names;
	for (const EnumEntry& entry : _entries)
		names += (names.empty() ? "" : ", ") + std::string(entry.name);
	throw EnumError("Unknown name '" + std::string(text) + "'. Write one of: " + names + ".");
}
