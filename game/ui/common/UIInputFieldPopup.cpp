#include "game/ui/common/UIInputFieldPopup.h"

#include "engine/core/Text.h"
#include "game/rules/Goods.h"
#include "game/state/GameInfo.h"
#include "game/ui/framework/Widgets.h"

void UIInputFieldPopup::SetData(Question question, std::function<void(const std::string&)> answered)
{
	_question = std::move(question);
	_answered = std::move(answered);
	kTitleLabel->SetText(_question.title);
	kDescLabel->SetText(_question.desc);
	kExtraLabel->SetText(_question.showText);
	kInput->DropFocus();
	kInput->SetValue({}, true);
	kInput->placeholder->SetText(_question.placeholder);

	const std::optional<RewardData>& cost = _question.cost;
	SetActive(kConfirmBtn, !cost);
	SetActive(kPriceBtn, cost.has_value());
	if (cost)
		kPrice->InitUnit(static_cast<int>(cost->Type), cost->Index, cost->Value, true);
}

void UIInputFieldPopup::OnClick_Confirm()
{
	const std::optional<RewardData>& cost = _question.cost;
	if ((!cost || IsCheckCost(GameInfo::Instance(), *cost, true)) && _answered)
		_answered(kInput->Value());
}

/// Names and words have one line, also when they were pasted, or written with the marks for a new one.
void UIInputFieldPopup::InputFieldChangeValue()
{
	std::string text = kInput->Value();
	for (const char* lineBreak : { "\r\n", "\r", "\n", "\\r\\n", "\\n", "\\r" })
		text = Replace(text, lineBreak, " ");
	kInput->SetValue(CutToUtf16(text, _question.maxLength + GameInfo::Instance().GameConfig.AddInputLength), true);
}
