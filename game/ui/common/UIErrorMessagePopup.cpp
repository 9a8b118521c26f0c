/*
 * Stores text and callback in SetData; InitComponent then writes the text, so SetData must come
 * first.
 */
#include "game/ui/common/UIErrorMessagePopup.h"

#include "game/screens/Overlays.h"

void UIErrorMessagePopup::SetData(const std::string& text, std::function<void()> ok)
{
	_text = text;
	_ok = std::move(ok);
	_minDepth = 8000; // depths are spread anew whenever a screen closes
	SetPanelDepth(GetRootPanelDepth());
}

void UIErrorMessagePopup::InitComponent() { ShowScrollText(*kTextLabel, _text, *kScrollView, *kScrollArrow); }

void UIErrorMessagePopup::OnClickOK()
{
	// The popup closes before the callback runs.
	CloseUI();
	if (_ok)
		_ok();
}
