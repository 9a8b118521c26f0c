/// A row of stars: how rare something is, and how many of them it has evolved.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/Image.h"
#include "game/screens/FUnit.h"

#include <vector>

class UIRareUnit : public FUnit
{
	FIELDS(UIRareUnit, kGrid, kRareSprList)

public:
	/// With `isShowEmpty` the missing stars show as empty places.
	void UpdateSlot(int rareNum, int evoNum, bool isShowEmpty) { SetUI(rareNum, evoNum, isShowEmpty, false); }
	/// For rows of lists.
	void UpdateSlot_Small(int rareNum, int evoNum, bool isShowEmpty) { SetUI(rareNum, evoNum, isShowEmpty, true); }

	/// In the world, for effects.
	Vec3 GetLastRarePos() const { return PositionOf(_rare); }
	Vec3 GetLastEvoPos() const { return PositionOf(_evo); }

private:
	void SetUI(int rareNum, int evoNum, bool isShowEmpty, bool isSmallStarImg);
	Vec3 PositionOf(int star) const;

	Grid* kGrid = nullptr;
	std::vector<Sprite*> kRareSprList;
	int _rare = 0;
	int _evo = 0;
};
