/// Sign in with Apple: the OAuth authorization-code flow through the system browser.
///
/// The client registers a random state with the game's OAuth server and opens Apple's page. Apple posts the result to that
/// server, which hands the code back through a deep link; the client exchanges it for tokens, and reads the user from the ID
/// token. One authorization at a time: a new one replaces the callbacks of the last. Nothing here is ever logged.
#pragma once

#include "engine/core/Http.h"
#include "game/core/SignIn.h"
#include "game/core/apple/AppleRecords.h"

#include <map>

class AppleAuth : public SignInProvider, public Referable
{
public:
	/// The record is null on failure, and `error` says why.
	using UserCallback = std::function<void(const Apple::UserInfo* user, const std::string& error)>;
	using TokenCallback = std::function<void(const Apple::TokenResponse* tokens, const std::string& error)>;

	AppleAuth(World& world, Settings& store, AppleAuthSettings settings);

	// For the AuthManager, which lets the player choose his account each time
	void SignOut() override { SignOut(false); }
	void SignIn(Done done) override;

	/// Without a nonce a saved sign-in will do: with `caching` as it is, else once its token is known to be valid.
	void SignIn(UserCallback callback, bool caching, const std::string& nonce = {});
	void GetTokenResponse(TokenCallback callback, const std::string& nonce = {});
	/// These two throw the error text.
	TaskOf<Apple::UserInfo> SignInAsync(bool caching, std::string nonce);
	TaskOf<Apple::TokenResponse> GetTokenResponseAsync(std::string nonce);
	/// Throws without a saved sign-in.
	void RefreshAccessToken(TokenCallback callback);
	void SignOut(bool revokeAccessToken);
	/// No callback runs.
	void Cancel();
	/// Goes on with the authorization of an earlier run, if its deep link has started this one.
	void TryResume(UserCallback onUser, TokenCallback onTokens);

	const std::optional<Apple::SavedAuth>& SavedAuth() const { return _savedAuth; }

private:
	using Form = std::vector<std::pair<std::string, std::string>>;

	void Begin(UserCallback onUser, TokenCallback onTokens);
	void Authorize(std::string nonce);
	Task Register(std::string authorizationUrl);
	Task WatchForCancel();
	void OnDeepLinkActivated(std::string link);
	Task PerformCodeExchange(std::string code);
	Task Refresh(TokenCallback callback);
	Task Revoke(std::string accessToken);
	void EndAuthorization();
	void Succeed();
	void Fail(const std::string& error);

	/// These two give the body, and throw the error text.
	TaskOf<std::string> Post(std::string url, Form form);
	TaskOf<std::string> PostToApple(std::string path, Form form);
	std::string RedirectUri() const { return _settings.CustomUriScheme + ":/oauth2/apple"; }
	std::string ServerRedirect() const { return _settings.OAuthServer + "/api/oauth/apple_redirect"; }
	DateTime UtcNow() const;

	World& _world;
	Settings& _store;
	const AppleAuthSettings _settings;
	Apple::SavedAuthStore _savedStore;
	std::optional<Apple::SavedAuth> _savedAuth;
	std::string _state; // of the pending authorization; empty if there is none
	UserCallback _callbackU;
	TokenCallback _callbackT;
	Http _http;
	TaskSlot _step; // the request that the callbacks wait for
	TaskSlot _cancelWatch;
	TaskScope _others;
};

/// Every name=value of an address, unescaped.
std::map<std::string, std::string> ParseQueryString(std::string_view url);
