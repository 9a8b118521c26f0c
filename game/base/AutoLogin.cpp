/*
 * Keeps the linked account in the local settings and gives it back at the next start. Both
 * functions use the same four saved values, and Obscure serves for both directions.
 */
#include "game/base/AutoLogin.h"

#include "engine/core/Text.h"
#include "game/base/FSaveData.h"

/// XOR with the key, which is its own inverse. No protection in itself: the settings store encrypts the result.
static std::string Obscure(std::string_view text)
{
	constexpr std::string_view key = DRAVIX_PASSWORD_KEY;
	std::u16string units = ToUtf16(text);
	// Works on UTF-16 units, not on bytes; the key starts over when it is used up.
	for (size_t i = 0; i < units.size() && !key.empty(); ++i)
		units[i] ^= static_cast<char16_t>(key[i % key.size()]);
	return ToUtf8(units);
}

std::optional<AccountLink> Load_AutoLoginData()
{
	FSaveData& saved = FSaveData::Instance();
	if (!saved.GetValueToBoolean(eSAVETYPE::User_AccountAutoLogin, false))
		return std::nullopt;
	AccountLink link;
	link.type = static_cast<eAccountType>(saved.GetValueToInteger(eSAVETYPE::User_AccountType, 0));
	link.linkId = saved.GetValueToString(eSAVETYPE::User_AccountLinkID);
	// Other account types sign in through a provider and have no password to restore.
	if (link.type == eAccountType::DEFAULT)
		link.password = Obscure(saved.GetValueToString(eSAVETYPE::User_AccountPW));
	return link;
}

void Save_AutoLoginData(const AccountLink& link, bool autoLogin)
{
	FSaveData& saved = FSaveData::Instance();
	saved.SetValue(eSAVETYPE::User_AccountType, static_cast<int>(link.type));
	saved.SetValue(eSAVETYPE::User_AccountLinkID, link.linkId);
	saved.SetValue(eSAVETYPE::User_AccountPW, Obscure(link.password));
	// When this is off, the account is still written, but Load_AutoLoginData gives none.
	saved.SetValue(eSAVETYPE::User_AccountAutoLogin, autoLogin);
	saved.Save();
}
