/// Shows the account code and sets its password: with the two, the player carries his account to another device.
#pragma once

#include "engine/widget/InputField.h"
#include "game/screens/FComponent.h"

class UIContinueCodePopup : public FComponent
{
	FIELDS(UIContinueCodePopup, kAccountLabel, kPasswordInput, kPasswordDescLabel)
	OPERATIONS(UIContinueCodePopup, OnClick_YesBtn, OnClick_CopyBtn)

public:
	void InitComponent() override { kPasswordInput->SetValue({}, true); }
	void Renewal() override;

private:
	void OnClick_YesBtn();
	void OnClick_CopyBtn();
	void OnAck_AccountSetPassword(const std::string& password);

	Label* kAccountLabel = nullptr;
	InputField* kPasswordInput = nullptr;
	Label* kPasswordDescLabel = nullptr;
};
