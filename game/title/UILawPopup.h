/// Asks the player to accept the terms of use and the privacy policy, once on each device.
#pragma once

#include "engine/widget/ScrollView.h"
#include "game/screens/FComponent.h"

class UILawPopup : public FComponent
{
	FIELDS(UILawPopup, kAgreeLabel, kTermsofUseScrollView, kTermsofUseLabel, kPrivacyPolicyScrollView, kPrivacyPolicyLabel,
		kTermsArrow, kPrivacyArrow)
	OPERATIONS(UILawPopup, OnClick_OKBtn)

public:
	void InitComponent() override;
	void Renewal() override;
	/// Long texts come last, or they would make the window stutter as it opens.
	void OnOpenAniEnd() override;
	bool IsBackButton() override { return false; }
	/// Nothing is decided: the next touch asks again.
	void CloseUI() override;

private:
	void OnClick_OKBtn();

	Label* kAgreeLabel = nullptr;
	ScrollView* kTermsofUseScrollView = nullptr;
	Label* kTermsofUseLabel = nullptr;
	ScrollView* kPrivacyPolicyScrollView = nullptr;
	Label* kPrivacyPolicyLabel = nullptr;
	Object *kTermsArrow = nullptr, *kPrivacyArrow = nullptr;
	bool _isOpen = false; // completely
};
