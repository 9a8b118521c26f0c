/// Settings that list a value for each grade, rarity or level.
#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

/// An empty value where the list has none.
template <class T>
T ValueAt(const std::vector<T>& list, int index)
{
	const auto place = static_cast<size_t>(index);
	return place < list.size() ? list[place] : T();
}

/// The nearest entry where the list has none: nothing may become worthless because its grade is new.
template <class T>
T ClampedValueAt(const std::vector<T>& list, int index)
{
	return ValueAt(list, std::min(std::max(index, 0), static_cast<int>(list.size()) - 1));
}
