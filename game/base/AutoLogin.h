/// The linked account through which this device signs in, as the local settings keep it.
#pragma once

#include "schema/AppEnums.h"

#include <optional>
#include <string>

/// An account code with its password, or the user id of an outside provider.
struct AccountLink
{
	eAccountType type = eAccountType::DEFAULT;
	std::string linkId;
	std::string password; // in plain form; it is saved obscured and encrypted
};

/// None while auto-login is off.
std::optional<AccountLink> Load_AutoLoginData();
void Save_AutoLoginData(const AccountLink& link, bool autoLogin);
