/*
 * Shows the account code for copying and sets the password that goes with it. A typed password is
 * trimmed and checked here before it is sent, and the local copies change only after the server
 * has agreed: first the one kept for the running game, then the saved sign-in.
 */
#include "game/ui/account/UIContinueCodePopup.h"

#include "engine/core/Codecs.h"
#include "engine/core/Text.h"
#include "game/base/AutoLogin.h"
#include "game/core/Host.h"
#include "game/requests/AccountRequests.h"
#include "game/screens/Screen.h"
#include "game/ui/account/AccountTexts.h"
#include "game/ui/common/Messages.h"

void UIContinueCodePopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	kAccountLabel->SetText(info.UserData.AccountCode);
	kPasswordDescLabel->SetText(
		Text("ManageAccount_PasswardDesc", info.GameConfig.AccountKeepPWLenMin, info.GameConfig.AccountKeepPWLenMax));
	kPasswordInput->placeholder->SetText(info.UserData.PasswordSet ? Text("MainOption_Complete") : std::string());
}

void UIContinueCodePopup::OnClick_YesBtn()
{
	const GameInfo& info = GameInfo::Instance();
	const std::string password(Trim(kPasswordInput->Value()));
	// The user data holds the current password as an MD5 digest, so the typed one is hashed to
	// compare them.
	const std::string fault =
		Md5(password) == info.UserData.AccountPassword ? Text("Msg_Continue_SamePassward") : PasswordFault(password);
	if (!fault.empty())
		return ShowToast(fault);
	Send_ReqAccountSetPassword(password).Then(*this, [this, password](const Reply& reply) {
		if (reply)
			OnAck_AccountSetPassword(password);
	});
}

void UIContinueCodePopup::OnAck_AccountSetPassword(const std::string& password)
{
	KeepAccountPassword(password);
	// Only a saved sign-in of type DEFAULT takes the new password. One that goes through a
	// provider stays untouched.
	if (std::optional<AccountLink> saved = Load_AutoLoginData(); saved && saved->type == eAccountType::DEFAULT)
	{
		saved->password = password;
		Save_AutoLoginData(*saved, true);
	}
	ShowToast(Text("Msg_MainOption_PasswardSave"));
}

void UIContinueCodePopup::OnClick_CopyBtn()
{
	const GameInfo& info = GameInfo::Instance();
	GetWorld().Get<Host>().SetClipboard(info.UserData.AccountCode);
	ShowToast(Text("Option_ClipboardCopyDone"));
}
