/// What the account screens of the title and of the lobby say alike.
#pragma once

#include "schema/AppEnums.h"

#include <string>
#include <string_view>

/// The provider's name with a state, "Google Linked". The state alone for an account code.
std::string ProviderText(eAccountType type, std::string_view stateKey);
/// Why the server would not take this password; empty if it would.
std::string PasswordFault(std::string_view password);
/// True, after a toast, if the game plays offline: the offline server would agree to everything and keep nothing.
bool RefuseOffline();
