/*
 * Stores each distinct text once, under a lock, and points cells at that shared copy; an empty
 * text leaves the cell at its defaults.
 */
#include "game/tables/TableText.h"

#include <mutex>
#include <ostream>
#include <unordered_set>

TableText::TableText(std::string_view text)
{
	static std::mutex mutex;
	static auto& texts = *new std::unordered_set<std::string>; // never destroyed: rows in static tables still point here
	if (text.empty())
		return;
	const std::lock_guard lock(mutex);
	// Elements keep their place when the set grows, so older cells stay valid.
	const std::string& kept = *texts.emplace(text).first;
	PointTo(kept.data(), static_cast<uint32_t>(kept.size()));
}

std::ostream& operator<<(std::ostream& out, const TableText& text) { return out << text.View(); }
