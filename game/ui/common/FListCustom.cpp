/*
 * Stores where each line ends, so that a place is found by binary search.
 */
#include "game/ui/common/FListCustom.h"

#include <algorithm>

void FListCustom::MeasureLines()
{
	_ends.clear();
	float end = 0;
	for (int i = 0; i < TotalItemCount(); i++)
		_ends.push_back(end += EventGetItemHeight(i) + Spacing);
}

float FListCustom::StartOf(int line) const
{
	if (line <= 0 || _ends.empty())
		return 0;
	return _ends[std::min(static_cast<size_t>(line), _ends.size()) - 1];
}

int FListCustom::LineAt(float place) const
{
	return static_cast<int>(std::upper_bound(_ends.begin(), _ends.end(), place) - _ends.begin());
}
