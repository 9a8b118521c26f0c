/// Takes over an account on this device, by its code and password or through an outside sign-in, or starts a new one.
#pragma once

#include "engine/widget/InputField.h"
#include "engine/widget/Toggle.h"
#include "game/base/AutoLogin.h"
#include "game/screens/FComponent.h"

struct Reply;

class UIAccountCodePopup : public FComponent
{
	FIELDS(UIAccountCodePopup, kAccountInput, kPasswordInput, kAutoLoginBtn, kGoogleSprObj, kAppleSprObj)
	OPERATIONS(UIAccountCodePopup, OnClick_ApplyBtn, OnClick_Social_GoogleBtn, OnClick_Social_AppleBtn, OnClick_NewUser)

public:
	void InitComponent() override;
	void CloseUI() override;

private:
	void OnClick_ApplyBtn();
	void OnClick_Social_GoogleBtn() { SignInWith(eAccountType::GOOGLE); }
	void OnClick_Social_AppleBtn() { SignInWith(eAccountType::APPLE); }
	void OnClick_NewUser();
	void SignInWith(eAccountType provider);
	/// Asks first if the account of this device would be lost.
	void Leave(std::function<void()> leave);
	void FindAccount(const AccountLink& link);
	void OnAck_NetGetUserInfoFromAccountLink(const Reply& reply, const AccountLink& link);

	InputField* kAccountInput = nullptr;
	InputField* kPasswordInput = nullptr;
	Toggle* kAutoLoginBtn = nullptr;
	Object* kGoogleSprObj = nullptr; // these two mark the provider that signs in by itself
	Object* kAppleSprObj = nullptr;
};
