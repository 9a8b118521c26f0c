/*
 * Finds numbered texts by trying their keys, and picks or shuffles among the numbers found, so
 * that adding a text needs no change here.
 */
#include "game/rules/MadeUpTexts.h"

#include "engine/core/Format.h"
#include "game/base/FLocalizeString.h"
#include "game/state/GameInfo.h"

#include <numeric>

std::string NumberedKey(std::string_view stem, int number) { return Format("{0}_{1}", stem, number); }

int CountTexts(const GameInfo& info, std::string_view stem)
{
	// Counting stops at the first gap: with texts 1, 2 and 4 the result is 2, and the fourth is
	// not used.
	int count = 0;
	while (!info.Texts.GetText_Label(NumberedKey(stem, count + 1)).empty())
		count++;
	return count;
}

std::vector<int> ShuffleTexts(const GameInfo& info, Random& random, std::string_view stem)
{
	std::vector<int> numbers(static_cast<size_t>(CountTexts(info, stem)));
	std::iota(numbers.begin(), numbers.end(), 1);
	random.Shuffle(numbers);
	return numbers;
}

std::string DrawMadeUpText(const GameInfo& info, Random& random, std::string_view stem)
{
	return info.Texts.GetText(NumberedKey(stem, random.Range(1, CountTexts(info, stem) + 1)));
}
