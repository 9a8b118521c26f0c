/// Signs the player in with an account that he has elsewhere, and learns who he is there.
#pragma once

#include "engine/scene/World.h"

#include <functional>
#include <string>

struct SignInAnswer
{
	bool success = false;
	std::string error;
	std::string userId;
	std::string userName;
};

class SignInProvider
{
public:
	using Done = std::function<void(const SignInAnswer&)>;

	virtual ~SignInProvider() = default;

	/// Whether the device has signed the player in already.
	virtual bool IsAuthenticated() const { return false; }
	virtual void SignOut() = 0;
	/// Asks the player anew. Calls back on the main thread, on success as on failure.
	virtual void SignIn(Done done) = 0;
};

/// Stands in where a device offers no such service: the same player has the same account each time.
class LocalSignIn : public SignInProvider
{
public:
	LocalSignIn(TaskLoop& loop, std::string userId, std::string userName)
		: _loop(loop), _user{ true, {}, std::move(userId), std::move(userName) }
	{
	}

	/// From now on every try ends with this error; an empty one lets them succeed again.
	void FailWith(std::string error) { _error = std::move(error); }

	void SignOut() override {}
	void SignIn(Done done) override
	{
		_loop.Post(
			[done = std::move(done), answer = _error.empty() ? _user : SignInAnswer{ false, _error, {}, {} }] { done(answer); });
	}

private:
	TaskLoop& _loop;
	SignInAnswer _user;
	std::string _error;
};
