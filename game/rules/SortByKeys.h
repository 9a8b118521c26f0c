/// Sorting of the player's records for lists: by one key, where that is equal by the next, and so on.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

using SortKeys = std::array<int64_t, 7>;

/// The largest first, or with `isAscending` exactly the other way round. Records without any difference keep their order.
template <class Record, class KeysOf>
void SortByKeys(std::vector<std::shared_ptr<Record>>& list, bool isAscending, const KeysOf& keysOf)
{
	// Keys are worked out once for each record, not for each comparison.
	std::vector<std::pair<SortKeys, size_t>> order;
	order.reserve(list.size());
	for (const auto& record : list)
		order.emplace_back(keysOf(*record), order.size());
	std::sort(order.begin(), order.end(), [isAscending](const auto& a, const auto& b) {
		if (a.first == b.first)
			return a.second < b.second;
		return isAscending ? a.first < b.first : b.first < a.first;
	});

	std::vector<std::shared_ptr<Record>> sorted;
	sorted.reserve(list.size());
	for (const auto& [keys, place] : order)
		sorted.push_back(std::move(list[place]));
	list = std::move(sorted);
}
