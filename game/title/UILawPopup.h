/// Asks the player to accept the terms of use and the privacy policy, once on each device.
#pragma once

#include "engine/widget/ScrollView.h"
#include "game/screens/FComponent.h"

class UILawPopup : public FComponent
{
	FIELDS(UILawPopup, kAgreeLabel, kLanguageLabel, kTermsofUseScrollView, kTermsofUseLabel, kPrivacyPolicyScrollView,
		kPrivacyPolicyLabel, kTermsArrow, kPrivacyArrow)
	OPERATIONS(UILawPopup, OnClick_OKBtn, OnClick_LanguageBtn)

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
	/// For whoever cannot read the terms, because his choice slipped.
	void OnClick_LanguageBtn();

	Label* kAgreeLabel = nullptr;
	Label* kLanguageLabel = nullptr;
	ScrollView* kTermsofUseScrollView = nullptr;
	Label* kTermsofUseLabel = nullptr;
	ScrollView* kPrivacyPolicyScrollView = nullptr;
	Label* kPrivacyPolicyLabel = nullptr;
	Object *kTermsArrow = nullptr, *kPrivacyArrow = nullptr;
	bool _isOpen = false; // completely
};
