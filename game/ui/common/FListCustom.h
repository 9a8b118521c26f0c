/// A list whose rows differ in height, such as a chat. It costs no more than any other list.
///
///     kChatList->EventGetItemHeight = [this](int index) { return HeightOf(_lines[index]); };
#pragma once

#include "game/screens/FList.h"

#include <functional>
#include <vector>

class FListCustom : public FList
{
	FIELDS(FListCustom, Spacing, smallestHeight)

public:
	std::function<float(int index)> EventGetItemHeight;

protected:
	float StartOf(int line) const override;
	int LineAt(float place) const override;
	float SmallestLine() const override { return smallestHeight + Spacing; }
	void MeasureLines() override;
	int ItemsPerLine(int) const override { return 1; }

private:
	float Spacing = 10;
	float smallestHeight = 60; // decides how many rows are made
	std::vector<float> _ends;  // of all lines, from the start of the list
};
