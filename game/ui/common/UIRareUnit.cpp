/*
 * Draws a row of stars and remembers both counts, so that effects can later ask where the last
 * star of either kind stands.
 */
#include "game/ui/common/UIRareUnit.h"

#include <algorithm>

void UIRareUnit::SetUI(int rareNum, int evoNum, bool isShowEmpty, bool isSmallStarImg)
{
	const int places = static_cast<int>(kRareSprList.size());
	_rare = std::min(rareNum, places);
	_evo = evoNum;
	const std::string picture = isSmallStarImg ? "Slot_ico_grade" : "ico_grade";
	for (int i = 0; i < places; i++)
	{
		Sprite& star = *kRareSprList[static_cast<size_t>(i)];
		star.Owner().SetActive(i < _rare || isShowEmpty);
		// With six places, rarity 5 and evolution 2, the first two stars get "2", the next three
		// "1" and the sixth "_BG".
		star.SetSprite(picture + (i >= _rare ? "_BG" : i < _evo ? "2" : "1"));
	}
	kGrid->RepositionLater();
}

Vec3 UIRareUnit::PositionOf(int star) const
{
	const int last = static_cast<int>(kRareSprList.size()) - 1;
	// Stars count from 1 here. 0 gives the first star, too high a count the last, and an empty row
	// the unit's own position.
	return last < 0 ? Owner().Position() : kRareSprList[static_cast<size_t>(std::clamp(star - 1, 0, last))]->Owner().Position();
}
