/// A button whose states are clips of its own player: how it rests, is hovered over, is pressed and is switched off.
#pragma once

#include "engine/widget/Button.h"

#include <string>

class UIButtonAnim : public Button
{
	FIELDS(UIButtonAnim, NormalAnim, HoverAnim, PressAnim, DisableAnim, psOnClick)

protected:
	void OnActivated() override;
	void OnDeactivated() override;
	void OnFrame() override;
	void OnClick(const UITouch& touch) override;

private:
	/// A state without a clip leaves everything as it stands.
	void Show(const std::string& clip);

	std::string NormalAnim, HoverAnim, PressAnim, DisableAnim;
	Optional<Object> psOnClick; // particles of a click
	const std::string* _shown = nullptr;
};
