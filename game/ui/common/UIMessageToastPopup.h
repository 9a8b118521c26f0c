/// A line of text that goes by itself, also while the game stands still.
#pragma once

#include "game/ui/framework/FComponent.h"

class UIMessageToastPopup : public FComponent
{
	FIELDS(UIMessageToastPopup, kTextLabel)

public:
	void SetData(const std::string& text) { kTextLabel->SetText(text); }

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
