/// Signs the player in with an outside account, so that his game account can be linked to it or taken over through it. It
/// only learns the provider's id of the player; whoever asked sends that to the game server.
#pragma once

#include "engine/scene/Singleton.h"
#include "game/core/SignIn.h"
#include "schema/AppEnums.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

class AuthManager : public MonoSingleton<AuthManager>
{
public:
	/// Makes stand-ins for the providers that nobody has set.
	void Init();
	/// For GOOGLE_PLAY, GOOGLE, FACEBOOK and APPLE.
	void SetProvider(eAccountType type, std::unique_ptr<SignInProvider> provider) { _providers[type] = std::move(provider); }

	/// Calls back after success only, when the id can be read. A new call replaces the one before, whose answer is dropped.
	void ManualSignIn(std::function<void()> callBack, eAccountType type);
	/// Forgets all ids but that of Google Play, which the device keeps signed in.
	void Clear();
	void ClearUserID(eAccountType type) { _users[type].userId.clear(); }

	/// Empty until the player has signed in there.
	const std::string& UserID(eAccountType type) const { return UserOf(type).userId; }
	const std::string& GPGSUserID() const { return UserOf(eAccountType::GOOGLE_PLAY).userId; }
	const std::string& GPGSUserName() const { return UserOf(eAccountType::GOOGLE_PLAY).userName; }
	const std::string& GoogleUserID() const { return UserOf(eAccountType::GOOGLE).userId; }
	const std::string& GoogleUserName() const { return UserOf(eAccountType::GOOGLE).userName; }
	const std::string& FacebookID() const { return UserOf(eAccountType::FACEBOOK).userId; }
	const std::string& FacebookName() const { return UserOf(eAccountType::FACEBOOK).userName; }
	const std::string& AppleUserID() const { return UserOf(eAccountType::APPLE).userId; }
	const std::string& AppleUserName() const { return UserOf(eAccountType::APPLE).userName; }

private:
	const SignInAnswer& UserOf(eAccountType type) const;
	void OnAnswer(eAccountType type, const SignInAnswer& answer);
	void ShowUI_ConnectingFailed(eAccountType type);

	std::map<eAccountType, std::unique_ptr<SignInProvider>> _providers;
	std::map<eAccountType, SignInAnswer> _users;
	std::function<void()> _callBack;
	int _request = 0; // the latest one; answers to others are too late
	bool _isInit = false;
};
