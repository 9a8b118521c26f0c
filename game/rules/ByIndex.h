/// Settings that list a value for each grade, rarity or level.
#pragma once

#include <cstddef>
#include <vector>

/// An empty value where the list has none.
template <class T>
T ValueAt(const std::vector<T>& list, int index)
{
	const auto place = static_cast<size_t>(index);
	return place < list.size() ? list[place] : T();
}
