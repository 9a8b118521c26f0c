/*
 * Picks the sound of a click: that of the clicked object's FSound, else a default for buttons,
 * toggles and drop-downs.
 */
#include "game/screens/FSound.h"

#include "engine/scene/World.h"
#include "engine/widget/Button.h"
#include "engine/widget/DropDown.h"
#include "engine/widget/Toggle.h"
#include "game/base/UISounds.h"
#include "game/screens/FTab.h"

void FSound::PlayAt(eSOUNDTRIGGER trigger) const
{
	if (kTrigger == trigger && !GetWorld().IsQuitting())
		UISounds::Instance().PlayUISnd(kKey);
}

/// Clicks on something that is switched off are silent.
void FSound::PlayClickOn(const Object& clicked)
{
	const Component* control = clicked.Find<Button>();
	if (!control)
		control = clicked.Find<Toggle>();
	if (!control)
		control = clicked.Find<DropDown>();
	if (control && !control->IsEnabled())
		return;
	// An FSound with another trigger also ends the search here, so such a control makes no click.
	if (const FSound* sound = clicked.Find<FSound>())
		sound->PlayAt(eSOUNDTRIGGER::OnClick);
	else if (control)
		UISounds::Instance().PlayUISnd(clicked.Find<FToggle>() ? kToggleClick : kUsualClick);
}
