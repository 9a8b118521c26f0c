/// A one-shot effect made of tweens: a burst of light (Widget/Flash), or a word that pops up. It hides itself at the end.
#pragma once

#include "engine/widget/Widget.h"
#include "game/screens/FUnit.h"

class UIFlashUnit : public FUnit
{
	FIELDS(UIFlashUnit, kTinted)

public:
	/// From the start. Returns its duration in seconds.
	float Play();
	void SetColor(const Color& color);

private:
	Task HideAfter(float seconds);

	std::vector<Widget*> kTinted;
	TaskSlot _hide;
};
