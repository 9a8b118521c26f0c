/// The data of the Apple sign-in: its settings, OAuth tokens, the saved sign-in, and the client secret (a JWT).
#pragma once

#include "engine/core/DateTime.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Settings;

struct AppleAuthSettings
{
	std::string Id = "Default";
	std::string ClientId;
	std::string TeamId;
	std::string PrivateKeyId;
	std::string PrivateKey; // PEM, on the curve P-256
	std::string CustomUriScheme = "dravix";
	std::vector<std::string> AccessScopes{ "name", "email" };
	bool ManualCancellation = false; // else coming back to the game without a result cancels
	std::string OAuthServer;         // the base address of the game's own, to which Apple posts the result
	std::string AppleServer = "https://appleid.apple.com";
	std::string Salt = "DravixSignInSalt"; // of the saved sign-in; 16 characters each
	std::string IV = "DravixSignInInit";

	/// From JSON with the names above. Null without the file; also, with a logged error, if it is incomplete or if others
	/// than its owner may read the key in it.
	static std::optional<AppleAuthSettings> Load(const std::filesystem::path& file);
};

namespace Apple
{

struct TokenResponse
{
	std::string AccessToken;
	int ExpiresIn = 0; // seconds
	std::string IdToken;
	std::string RefreshToken;
	std::string Scope;
	std::string TokenType;
	DateTime Expiration; // UTC

	/// Throws if it is no such JSON.
	static TokenResponse Parse(std::string_view json, const DateTime& utcNow);
	bool Expired(const DateTime& utcNow) const { return Expiration < utcNow; }
	bool operator==(const TokenResponse&) const = default;
};

struct UserInfo
{
	std::string Id;
	std::string Email;
	bool EmailVerified = false;
	bool IsPrivateEmail = false;
	int RealUserStatus = 0;
	std::string Name, FirstName, LastName; // Apple tells them at the first consent only

	/// Throws if it is no JWT. The signature is not checked: the token has come straight from Apple, over TLS.
	static UserInfo FromIdToken(std::string_view token);
	bool operator==(const UserInfo&) const = default;
};

struct SavedAuth
{
	std::string ClientId;
	Apple::TokenResponse TokenResponse;
	Apple::UserInfo UserInfo;

	bool operator==(const SavedAuth&) const = default;
};

/// Keeps one client's SavedAuth in the settings, encrypted with a key that comes from the device's id.
class SavedAuthStore
{
public:
	SavedAuthStore(Settings& store, const AppleAuthSettings& settings, std::string_view deviceId);

	/// Null if there is none, or if it is damaged or from another device.
	std::optional<SavedAuth> GetInstance() const;
	void Save(const SavedAuth& auth);
	void Delete();

private:
	Settings& _store;
	std::string _entry, _key, _iv;
};

} // namespace Apple

namespace AppleJWT
{
/// Signed with ES256. Throws a CodecError if the key is unusable.
std::string CreateClientSecret(const AppleAuthSettings& settings, const DateTime& utcNow);
} // namespace AppleJWT
