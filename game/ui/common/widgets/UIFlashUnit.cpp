/*
 * Plays the owner's tweens and starts a wait of the same length, after which the unit turns itself
 * off.
 */
#include "game/ui/common/widgets/UIFlashUnit.h"

#include "game/screens/UIEffects.h"

float UIFlashUnit::Play()
{
	const float seconds = TweenerPlay(Owner());
	_hide.Start(HideAfter(seconds));
	return seconds;
}

void UIFlashUnit::SetColor(const Color& color)
{
	for (Widget* part : kTinted)
		part->SetColor(color);
}

Task UIFlashUnit::HideAfter(float seconds)
{
	co_await Seconds(seconds);
	SetActive(false);
}
