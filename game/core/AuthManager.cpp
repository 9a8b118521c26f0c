/*
 * Starts a sign-in with one provider at a time and keeps what is learned about the player by
 * account type. ManualSignIn stores the callback, takes a new request number and hands over to the
 * provider. Its answer comes back to OnAnswer, which saves the user first and then runs the
 * callback, or shows a failure message. The getters read the same saved users, so the callback can
 * already ask for the new id.
 */
#include "game/core/AuthManager.h"

#include "engine/task/Fault.h"
#include "game/base/DeviceId.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/core/Host.h"
#include "game/ports/ScreenPort.h"

using enum eAccountType;

static constexpr struct
{
	eAccountType type;
	const char* name;
	const char* textKey; // what the player reads when it fails; Google Play speaks for itself
} kProviders[] = {
	{ GOOGLE_PLAY, "play", nullptr },
	{ GOOGLE, "google", "ManageAccount_Google" },
	{ FACEBOOK, "facebook", "ManageAccount_Facebook" },
	{ APPLE, "apple", "ManageAccount_Apple" },
};

void AuthManager::Init()
{
	if (std::exchange(_isInit, true))
		return;
	KeepAcrossScenes();
	// What was linked through a stand-in of an older version must be found again.
	const std::string old = OldDeviceId(FSaveData::Instance().Store());
	const std::string device = old.empty() ? GetWorld().Get<Host>().GetDevice().uniqueId : old;
	for (const auto& provider : kProviders)
		if (!_providers[provider.type])
			SetProvider(provider.type,
				std::make_unique<LocalSignIn>(GetWorld().Tasks(), std::string(provider.name) + "-" + device, "Player"));
}

void AuthManager::ManualSignIn(std::function<void()> callBack, eAccountType type)
{
	_callBack = std::move(callBack);
	// Counted up even if no provider is found below. If request 1 still runs when this becomes 2,
	// the answer to 1 no longer matches and is dropped.
	const int request = ++_request;
	const auto found = _providers.find(type);
	if (found == _providers.end() || !found->second)
		return;

	SignInProvider& provider = *found->second;
	if (type == GOOGLE_PLAY && provider.IsAuthenticated())
	{
		if (_callBack)
			_callBack();
		return;
	}
	if (type != GOOGLE_PLAY)
		provider.SignOut(); // or the player could not choose another account
	provider.SignIn([self = Ref<AuthManager>(this), request, type](const SignInAnswer& answer) {
		if (self && self->_request == request)
			self->OnAnswer(type, answer);
	});
}

void AuthManager::OnAnswer(eAccountType type, const SignInAnswer& answer)
{
	// A success without a user id counts as a failure, since there is nothing to link.
	const bool isKnown = answer.success && !answer.userId.empty();
	// A failed Google Play sign-in empties the saved user; for the other types a failure leaves
	// the earlier one in place.
	if (isKnown || type == GOOGLE_PLAY)
		_users[type] = isKnown ? answer : SignInAnswer();
	if (!isKnown)
		return ShowUI_ConnectingFailed(type);
	// An error in the callback is logged and shown like a failed sign-in, but the saved user
	// stays.
	try
	{
		if (_callBack)
			_callBack();
	}
	catch (...)
	{
		LogFault("The step after signing in", this, std::current_exception());
		ShowUI_ConnectingFailed(type);
	}
}

void AuthManager::ShowUI_ConnectingFailed(eAccountType type)
{
	for (const auto& provider : kProviders)
	{
		if (provider.type != type || !provider.textKey)
			continue;
		const FLocalizeString& texts = FLocalizeString::Instance();
		Screens().HideBlock();
		Screens().ShowSystemConfirm(texts.GetText(provider.textKey, texts.GetText("ManageAccount_ConnectingFailed")));
	}
}

void AuthManager::Clear()
{
	for (const eAccountType type : { APPLE, FACEBOOK, GOOGLE })
		ClearUserID(type);
}

const SignInAnswer& AuthManager::UserOf(eAccountType type) const
{
	// Static, because a reference to it is returned and the getters pass on references into it.
	static const SignInAnswer nobody;
	const auto found = _users.find(type);
	return found != _users.end() ? found->second : nobody;
}
