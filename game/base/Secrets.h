/// Encrypts what must not lie readable in the settings file, such as a saved password.
///
/// The key is random, belongs to this device alone and lies in a file that only the user can read. Without that file
/// nothing can be opened any more, which costs the player one login.
#pragma once

#include <optional>
#include <string>
#include <string_view>

class Secrets
{
public:
	/// The key file is made on first use. No path: the key lives as long as this object, for tests.
	explicit Secrets(std::string keyFile = {}) : _keyFile(std::move(keyFile)) {}

	std::string Seal(std::string_view plain);
	/// None when it was sealed with another key, or changed since.
	std::optional<std::string> Open(std::string_view sealed);
	static bool IsSealed(std::string_view text);

private:
	const std::string& Key();

	std::string _keyFile;
	std::string _key;
};
