/*
 * Swaps the button's sprite and recolours the captions on its children; with `isReady` false they
 * turn white. The button's enabled state is untouched.
 */
#include "game/ui/common/widgets/ReadyButton.h"

#include "engine/widget/Button.h"
#include "engine/widget/Label.h"
#include "engine/widget/UIKit.h"

void ShowReady(const Button& button, bool isReady)
{
	Object& plate = button.Owner();
	plate.Find<Sprite>()->SetSprite(isReady ? "button_primary" : "button_secondary");
	for (const Object* part : plate.Children())
		if (Label* caption = part->Find<Label>())
			caption->SetColor(isReady ? plate.GetWorld().Get<UIKit>().ThemeColor("onAccent") : Color(1, 1, 1, 1));
}
