/*
 * Opens with both long texts empty and fills them when the opening animation has ended. _isOpen
 * keeps the two stages apart, so that a Renewal in between touches the short labels only. Both
 * buttons close the popup first and then hand over to the title, but only agreeing saves anything.
 */
#include "game/title/UILawPopup.h"

#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/screens/Overlays.h"
#include "game/screens/Widgets.h"
#include "game/services/AnalyticsManager.h"
#include "game/title/TitleUIManager.h"

// Silent where there is no title, so opening and closing do not depend on one.
static void PlaySound(eTitleSoundType sound)
{
	if (TitleUIManager* title = TitleUIManager::Instance())
		title->PlaySound(sound);
}

void UILawPopup::InitComponent()
{
	_isOpen = false;
	kTermsofUseLabel->SetText("");
	kPrivacyPolicyLabel->SetText("");
	kTermsArrow->SetActive(false);
	kPrivacyArrow->SetActive(false);
	PlaySound(eTitleSoundType::UI_OPEN);
}

void UILawPopup::Renewal()
{
	kTitleLabel->SetText(Text("Terms_Title"));
	kAgreeLabel->SetText(Text("Terms_Agree"));
	// The key is LANGUAGE_ and the name of the enum value, so a new language needs a text under
	// exactly that name.
	kLanguageLabel->SetText(Text("LANGUAGE_" + std::string(EnumName(FLocalizeString::Instance().Language()))));
	if (!_isOpen)
		return;
	kTermsofUseLabel->SetText(Text("Terms_Txt"));
	kPrivacyPolicyLabel->SetText(Text("Terms_DetailTxt"));
}

void UILawPopup::OnOpenAniEnd()
{
	// Has to be set before Renewal, which would otherwise return before it reaches the long texts.
	_isOpen = true;
	Renewal();
	ShowScrollText(*kTermsofUseLabel, Text("Terms_Txt"), *kTermsofUseScrollView, *kTermsArrow);
	ShowScrollText(*kPrivacyPolicyLabel, Text("Terms_DetailTxt"), *kPrivacyPolicyScrollView, *kPrivacyArrow);
}

void UILawPopup::CloseUI()
{
	FComponent::CloseUI();
	PlaySound(eTitleSoundType::UI_CLOSE);
}

void UILawPopup::OnClick_OKBtn()
{
	CloseUI();
	FSaveData::Instance().SetValue(eSAVETYPE::TERMSOFUSE, true);
	AnalyticsManager::Instance().LogEvent(eAnalyticsLogEvent::INTRO_01_TARM, {}, true);
	// The consent is saved before the title goes on, so the next step already finds it.
	FSaveData::Instance().Save();
	if (TitleUIManager* title = TitleUIManager::Instance())
		title->OnClick_Progress();
}

// Leaves TERMSOFUSE as it was, so the terms are still to be accepted after the language has been
// chosen.
void UILawPopup::OnClick_LanguageBtn()
{
	CloseUI();
	if (TitleUIManager* title = TitleUIManager::Instance())
		title->OnClick_Language();
}
