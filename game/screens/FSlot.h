/// Base of every row of a list. The list makes a few and fills them again and again while the player scrolls, so a row shows
/// only what it was last filled with.
#pragma once

#include "game/screens/FUnit.h"

class FSlot : public FUnit
{
	FIELDS(FSlot, BaseDepth)

public:
	/// The screen that owns the list.
	Object* ParentGO = nullptr;

	/// The widgets below the row's own one get depths in the order of the tree.
	void SetAutoDepth();

private:
	int BaseDepth = 5;
};
