/*
 * Picks a clip each frame from whether the button is pressed, hovered over or at rest, and starts
 * it only when the state changes.
 */
#include "game/ui/common/UIButtonAnim.h"

#include "engine/animation/ClipPlayer.h"
#include "game/screens/UIEffects.h"

void UIButtonAnim::Show(const std::string& clip)
{
	// States are told apart by the address of their string, not its text. An empty clip is
	// remembered too, so going back to the earlier state plays that one's clip again.
	if (std::exchange(_shown, &clip) == &clip || clip.empty())
		return;
	if (ClipPlayer* player = Owner().Find<ClipPlayer>())
		player->Play(clip);
}

void UIButtonAnim::OnActivated()
{
	Button::OnActivated();
	Show(NormalAnim);
}

void UIButtonAnim::OnDeactivated()
{
	Button::OnDeactivated();
	if (Owner().IsActive())
		Show(DisableAnim);
}

void UIButtonAnim::OnFrame()
{
	Button::OnFrame();
	const bool isHovered = GetWorld().Get<UIEvents>().Hovered() == &Owner();
	Show(IsPressed() ? PressAnim : isHovered ? HoverAnim : NormalAnim);
}

void UIButtonAnim::OnClick(const UITouch& touch)
{
	Button::OnClick(touch);
	if (psOnClick && touch.IsMainButton())
		PlayParticle(*psOnClick);
}
