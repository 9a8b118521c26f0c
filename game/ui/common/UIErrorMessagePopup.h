/// A long text above all other screens.
#pragma once

#include "engine/widget/ScrollView.h"
#include "game/screens/FComponent.h"

#include <functional>

// Holds text and callback from SetData until they are needed: the text when the component is set
// up, the callback when the player presses OK. An empty callback just closes it.
class UIErrorMessagePopup : public FComponent
{
	FIELDS(UIErrorMessagePopup, kTextLabel, kScrollView, kScrollArrow)
	OPERATIONS(UIErrorMessagePopup, OnClickOK)

public:
	void SetData(const std::string& text, std::function<void()> ok = {});
	void InitComponent() override;

private:
	void OnClickOK();

	Label* kTextLabel = nullptr;
	ScrollView* kScrollView = nullptr;
	Object* kScrollArrow = nullptr;
	std::string _text;
	std::function<void()> _ok;
};
