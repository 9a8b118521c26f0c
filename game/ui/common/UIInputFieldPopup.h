/// Asks for one line of text, which may have its price. It stays open until whoever asked has accepted the text.
#pragma once

#include "engine/widget/Button.h"
#include "engine/widget/InputField.h"
#include "game/screens/FComponent.h"
#include "game/state/RewardData.h"
#include "game/ui/common/widgets/PriceUnits.h"

#include <functional>
#include <optional>

class UIInputFieldPopup : public FComponent
{
	FIELDS(UIInputFieldPopup, kDescLabel, kExtraLabel, kInput, kConfirmBtn, kLossBtn, kPriceBtn, kPrice)
	OPERATIONS(UIInputFieldPopup, OnClick_Confirm, InputFieldChangeValue)

public:
	struct Question
	{
		std::string title;
		std::string desc;
		std::string placeholder;
		std::string showText;           // something to copy down; mostly nothing
		int maxLength = 0;              // in 16-bit units; some more may be typed, so that the answer can name the limit
		std::optional<RewardData> cost; // asked for each answer
		bool isLoss = false;            // with a red button, for what cannot be undone
	};
	void SetData(Question question, std::function<void(const std::string& text)> answered);

protected:
	void OnAwake() override;

private:
	void OnClick_Confirm();
	void InputFieldChangeValue();

	Label* kDescLabel = nullptr;
	Label* kExtraLabel = nullptr;
	InputField* kInput = nullptr;
	Button* kConfirmBtn = nullptr;
	Button* kLossBtn = nullptr;
	Button* kPriceBtn = nullptr;
	UIPriceUnit* kPrice = nullptr;
	Question _question;
	std::function<void(const std::string&)> _answered;
};
