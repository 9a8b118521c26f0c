/// Base of the tabs of UIOptionPopup that redraw themselves.
#pragma once

#include "game/screens/FUnit.h"

class OptionPage : public FUnit
{
public:
	/// While its tab is open: when it opens, and whenever the popup is redrawn.
	virtual void Renewal() = 0;
};
