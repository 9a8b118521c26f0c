/// A line of text that goes by itself, also while the game stands still. It is as wide as its text, so that it covers few of
/// the buttons at the lower edge.
#pragma once

#include "game/screens/FComponent.h"

class UIMessageToastPopup : public FComponent
{
	FIELDS(UIMessageToastPopup, kTextLabel)

public:
	void SetData(const std::string& text);

	void InitComponent() override { _hide.Start(AutoHide()); }
	void CloseUI() override;

private:
	Task AutoHide();

	Label* kTextLabel = nullptr;
	TaskSlot _hide;
};

/// The same with a look that warns, for battles.
class UIMessageToastWarningPopup : public UIMessageToastPopup
{
	COMPONENT(UIMessageToastWarningPopup)
};
