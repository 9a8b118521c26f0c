/*
 * Lists visits to the account popups, each with its state set up first: a saved login for the
 * title scene, or a secured account in the player's live data.
 */
#include "Sweep.h"

#include "game/base/AutoLogin.h"
#include "game/title/UIAccountCodePopup.h"
#include "game/ui/account/UIContinueCodePopup.h"
#include "game/ui/lobby/options/UIOptionPopup.h"

static void SecureAccount(Player& player)
{
	UserData& user = player.Info().UserData;
	user.AccountCode = "WM4K82QXD";
	user.PasswordSet = true;
	// Assigning replaces the whole list, leaving GOOGLE as the one link.
	user.AccountLinkList = { { eAccountType::GOOGLE, "someone" } };
}

static void SaveCode(Player& player)
{
	Save_AutoLoginData({ eAccountType::DEFAULT, "WM4K82QXD", "opensesame" }, true);
	player.Wait(1); // for the curtain
}

static const Visits visits = {
	Visit<UIAccountCodePopup>().InScene("Title").Given(SaveCode),
	Visit<UIContinueCodePopup>().Given(SecureAccount),
	Visit<UIOptionPopup>([](auto& popup) { popup.SetData(eOptionTabType::Account); }).As("Account").Given(SecureAccount),
};
