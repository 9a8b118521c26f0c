/// Offline login: creates or loads the account, and brings it up to date.
#pragma once

#include "game/localserver/Answers.h"

class LoginAnswers : protected Answers
{
public:
	explicit LoginAnswers(const Answers& shared) : Answers(shared) {}

	int Proc_Gate() { return LocalResult::kSuccess; }
	int Proc_Login();
	/// Posts the mails of the next day of the login calendar.
	int Proc_ReqReflashLoginBonus();
	/// Stands in for the notices by which a server tells that time has passed. True if that has changed anything.
	bool Proc_PassTime();

private:
	void Login();
};
