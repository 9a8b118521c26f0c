/*
 * Shows a question with an input field and hands the text to whoever asked. SetData stores the
 * question and sets up the labels, the limit and the buttons; a confirm checks the price, if there
 * is one, and then calls the stored callback without closing the popup.
 */
#include "game/ui/common/UIInputFieldPopup.h"

#include "engine/core/Text.h"
#include "game/rules/Goods.h"
#include "game/screens/Widgets.h"
#include "game/state/GameInfo.h"

/// Names and words have one line, also when they were pasted.
void UIInputFieldPopup::OnAwake()
{
	kInput->filter = [](const std::string&, size_t, char32_t typed) { return typed == '\n' ? U' ' : typed; };
}

void UIInputFieldPopup::SetData(Question question, std::function<void(const std::string&)> answered)
{
	_question = std::move(question);
	_answered = std::move(answered);
	kTitleLabel->SetText(_question.title);
	kDescLabel->SetText(_question.desc);
	kExtraLabel->SetText(_question.showText);
	kInput->DropFocus();
	kInput->limit = _question.maxLength + GameInfo::Instance().GameConfig.AddInputLength;
	kInput->SetValue({}, true);
	kInput->placeholder->SetText(_question.placeholder);

	const std::optional<RewardData>& cost = _question.cost;
	// Exactly one of the three buttons shows. A price comes before `isLoss`, so a question with
	// both gets the price button.
	SetActive(kConfirmBtn, !cost && !_question.isLoss);
	SetActive(kLossBtn, !cost && _question.isLoss);
	SetActive(kPriceBtn, cost.has_value());
	if (cost)
		kPrice->UpdateSlot_RewardData(*cost);
}

void UIInputFieldPopup::OnClick_Confirm()
{
	const std::optional<RewardData>& cost = _question.cost;
	// The cost is checked anew at each press, because the popup stays open and the player's goods
	// may have changed since.
	if ((!cost || IsCheckCost(GameInfo::Instance(), *cost, true)) && _answered)
		_answered(kInput->Value());
}

/// Nor may they get a second line by the marks that stand for one in tables.
void UIInputFieldPopup::InputFieldChangeValue()
{
	std::string text = kInput->Value();
	// These are the typed characters, backslash and letter, not real line breaks. The long mark
	// goes first, so that the pair becomes one space; replacing the short ones first would leave
	// two.
	for (const char* mark : { "\\r\\n", "\\n", "\\r" })
		text = Replace(text, mark, " ");
	kInput->SetValue(text, true);
}
