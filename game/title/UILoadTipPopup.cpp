/*
 * Shows the portrait whose place in the list equals _charid, and lets the arrows move that number
 * round in a ring.
 */
#include "game/title/UILoadTipPopup.h"

void UILoadTipPopup::Renewal()
{
	int id = 0;
	// The id is raised before it is compared, so the first portrait is number 1.
	for (Object* portrait : kPortraitList)
		portrait->SetActive(++id == _charid);
	for (Label* label : { kNameLabel, kCvLabel, kIllustLabel, kTalkLabel, kTextList })
		label->SetText("");
}

void UILoadTipPopup::Step(int step)
{
	const auto count = static_cast<int>(kPortraitList.size());
	// Adding count keeps the remainder from going negative. With three portraits, a step of -1
	// from 1 gives (0 - 1 + 3) % 3 + 1 = 3, and a step of 1 from 3 gives (2 + 1 + 3) % 3 + 1 = 1.
	// The list must not be empty, since count is the divisor.
	_charid = (_charid - 1 + step + count) % count + 1;
	Renewal();
}
