/// Lists of numbers in table cells, such as "1/10" and "300/50".
///
/// Nothing here throws, unlike SplitTable: a faulty cell stops the packer, but it must not keep a player from logging in.
/// What is no number counts as 0.
#pragma once

#include "engine/core/Text.h"

#include <string_view>
#include <vector>

template <class Use>
void ForEachNumber(std::string_view cell, const Use& use)
{
	if (cell.empty())
		return;
	ForEachPiece(cell, '/', [&](std::string_view piece) {
		int number = 0;
		TryParseInt(piece, number);
		use(number);
	});
}

inline std::vector<int> NumbersIn(std::string_view cell)
{
	std::vector<int> numbers;
	ForEachNumber(cell, [&numbers](int number) { numbers.push_back(number); });
	return numbers;
}

/// The numbers of two cells that belong together by their place. What has no partner is left out.
template <class Use>
void ForEachPair(std::string_view types, std::string_view values, const Use& use)
{
	ForEachNumber(types, [&](int type) {
		if (values.empty())
			return;
		const size_t end = values.find('/');
		int value = 0;
		TryParseInt(values.substr(0, end), value);
		values = end == std::string_view::npos ? std::string_view() : values.substr(end + 1);
		use(type, value);
	});
}
