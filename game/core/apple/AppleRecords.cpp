#include "game/core/apple/AppleRecords.h"

#include "engine/core/Codecs.h"
#include "engine/core/JsonLimits.h"
#include "engine/core/Log.h"
#include "engine/core/SecureAddress.h"
#include "engine/core/Settings.h"
#include "engine/core/Text.h"

#include <nlohmann/json.hpp>

#include <fstream>

using Json = nlohmann::json;

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(AppleAuthSettings, Id, ClientId, TeamId, PrivateKeyId, PrivateKey,
	CustomUriScheme, AccessScopes, ManualCancellation, OAuthServer, AppleServer, Salt, IV)

std::optional<AppleAuthSettings> AppleAuthSettings::Load(const std::filesystem::path& file)
{
	using std::filesystem::perms;
	std::ifstream in(file);
	if (!in)
		return std::nullopt;
	const auto refuse = [&file](const std::string& why) {
		Log::Error("The Apple sign-in is off: " + file.string() + " " + why);
		return std::nullopt;
	};
	if ((std::filesystem::status(file).permissions() & (perms::group_all | perms::others_all)) != perms::none)
		return refuse("holds a key, so only its owner may read it (chmod 600).");
	try
	{
		auto settings = Json::parse(in).get<AppleAuthSettings>();
		if (settings.ClientId.empty() || settings.PrivateKey.empty() || settings.OAuthServer.empty() || settings.IV.size() != 16)
			return refuse("needs ClientId, PrivateKey, OAuthServer and, if any, an IV of 16 characters.");
		if (!IsSecureAddress(settings.OAuthServer) || !IsSecureAddress(settings.AppleServer))
			return refuse("names a server without https, so codes and tokens would travel in the clear.");
		return settings;
	}
	catch (const Json::exception&) // its text may quote the key
	{
		return refuse("is no JSON of the expected form.");
	}
}

namespace Apple
{

/// Apple sends some flags as text.
static bool FlagOf(const Json& json, const char* name)
{
	const Json flag = json.value(name, Json());
	return flag == true || flag == "true";
}

static Json ParseJson(std::string_view text)
{
	if (const std::string excess = JsonOverLimit(text); !excess.empty())
		throw std::runtime_error("The answer " + excess + ".");
	return Json::parse(text);
}

static TokenResponse TokensOf(const Json& json, const DateTime& expiration)
{
	return { json.value("access_token", ""), json.value("expires_in", 0), json.value("id_token", ""),
		json.value("refresh_token", ""), json.value("scope", ""), json.value("token_type", ""), expiration };
}

static Json JsonOf(const TokenResponse& tokens)
{
	return { { "access_token", tokens.AccessToken }, { "expires_in", tokens.ExpiresIn }, { "id_token", tokens.IdToken },
		{ "refresh_token", tokens.RefreshToken }, { "scope", tokens.Scope }, { "token_type", tokens.TokenType },
		{ "Expiration", tokens.Expiration.Ticks() } };
}

static UserInfo UserOf(const Json& json)
{
	return { json.value("sub", ""), json.value("email", ""), FlagOf(json, "email_verified"), FlagOf(json, "is_private_email"),
		json.value("real_user_status", 0), json.value("Name", ""), json.value("FirstName", ""), json.value("LastName", "") };
}

static Json JsonOf(const UserInfo& user)
{
	return { { "sub", user.Id }, { "email", user.Email }, { "email_verified", user.EmailVerified },
		{ "is_private_email", user.IsPrivateEmail }, { "real_user_status", user.RealUserStatus }, { "Name", user.Name },
		{ "FirstName", user.FirstName }, { "LastName", user.LastName } };
}

TokenResponse TokenResponse::Parse(std::string_view json, const DateTime& utcNow)
{
	constexpr double kMargin = 10; // seconds, for the request that uses the token to arrive
	TokenResponse tokens = TokensOf(ParseJson(json), {});
	tokens.Expiration = utcNow + TimeSpan::FromSeconds(tokens.ExpiresIn - kMargin);
	return tokens;
}

UserInfo UserInfo::FromIdToken(std::string_view token) { return UserOf(ParseJson(FromBase64Url(Split(token, '.').at(1)))); }

SavedAuthStore::SavedAuthStore(Settings& store, const AppleAuthSettings& settings, std::string_view deviceId)
	: _store(store), _entry(Md5("SavedAuth:" + settings.ClientId)), _key(KeyFromPassword(deviceId, settings.Salt, 1000, 16)),
	  _iv(settings.IV)
{
}

std::optional<SavedAuth> SavedAuthStore::GetInstance() const
{
	if (!_store.Has(_entry))
		return std::nullopt;
	try
	{
		std::string text = DecryptAes(FromBase64(_store.GetText(_entry)), _key, _iv, ePadding::Zeros);
		text.erase(text.find_last_not_of('\0') + 1);
		const Json json = ParseJson(text);
		const Json& tokens = json.at("TokenResponse");
		const DateTime expiration(tokens.at("Expiration").get<int64_t>(), eDateTimeKind::Utc);
		return SavedAuth{ json.at("ClientId").get<std::string>(), TokensOf(tokens, expiration), UserOf(json.at("UserInfo")) };
	}
	catch (const std::exception&) // its text may quote a token
	{
		Log::Warning("The saved Apple sign-in cannot be read on this device.");
		return std::nullopt;
	}
}

void SavedAuthStore::Save(const SavedAuth& auth)
{
	const Json json{ { "ClientId", auth.ClientId }, { "TokenResponse", JsonOf(auth.TokenResponse) },
		{ "UserInfo", JsonOf(auth.UserInfo) } };
	_store.SetText(_entry, Base64(EncryptAes(json.dump(), _key, _iv, ePadding::Zeros)));
	_store.Save();
}

void SavedAuthStore::Delete()
{
	_store.Delete(_entry);
	_store.Save();
}

} // namespace Apple

std::string AppleJWT::CreateClientSecret(const AppleAuthSettings& settings, const DateTime& utcNow)
{
	constexpr int64_t kLifetime = 15'773'400; // just under the six months that Apple allows
	const int64_t now = utcNow.ToUnixSeconds();
	const Json header{ { "alg", "ES256" }, { "kid", settings.PrivateKeyId } };
	const Json payload{ { "iss", settings.TeamId }, { "iat", now }, { "exp", now + kLifetime },
		{ "aud", "https://appleid.apple.com" }, { "sub", settings.ClientId } };
	const std::string signedText = Base64Url(header.dump()) + "." + Base64Url(payload.dump());
	return signedText + "." + Base64Url(SignP256(settings.PrivateKey, signedText));
}
