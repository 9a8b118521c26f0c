/*
 * Texts and checks that account screens share. Each function reports through its return value, so
 * that a caller can stop at once: an empty fault means the password will do, and true from
 * RefuseOffline means the player has already been told.
 */
#include "game/ui/account/AccountTexts.h"

#include "engine/core/Text.h"
#include "game/rules/Words.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Screen.h"

// Puts the text of the state into the caption of the provider. A type without a caption, such as
// DEFAULT, gets the text of the state alone.
std::string ProviderText(eAccountType type, std::string_view stateKey)
{
	using enum eAccountType;
	static constexpr std::pair<eAccountType, const char*> kCaptions[] = { { GOOGLE_PLAY, "ManageAccount_GooglePlayGames" },
		{ APPLE, "ManageAccount_Apple" }, { FACEBOOK, "ManageAccount_Facebook" }, { STEAM, "ManageAccount_Steam" },
		{ GOOGLE, "ManageAccount_Google" }, { DMM, "ManageAccount_Dmm" } };
	for (const auto& [provider, key] : kCaptions)
		if (provider == type)
			return Text(key, Text(stateKey));
	return Text(stateKey);
}

std::string PasswordFault(std::string_view password)
{
	const GameConfig& config = GameInfo::Instance().GameConfig;
	// Both bounds are allowed lengths: with 6 and 12, a password of 6 or 12 passes, and one of 5
	// or 13 does not. The length counts UTF-16 units, not bytes, and the message names both
	// bounds.
	if (const int length = Utf16Length(password); length < config.AccountKeepPWLenMin || length > config.AccountKeepPWLenMax)
		return Text("Msg_MainOption_PasswardCharNember", config.AccountKeepPWLenMin, config.AccountKeepPWLenMax);
	// Characters are checked only once the length is right, so the player hears of one fault at a
	// time.
	return CheckRegularExpressions(password) ? std::string() : Text("Msg_MainOption_CanNotPassward");
}

// Callers only have to return when this gives true, as the toast is shown here.
bool RefuseOffline()
{
	if (GameInfo::Instance().NetFlag)
		return false;
	CommonUIManager::Instance().ShowSystemToast(Text("Account_NeedsServer"));
	return true;
}
