/// Offline login: creates or loads the account, then renews what has expired.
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
	/// Stands in for the server's ticket notice. True if tickets have come back.
	bool Proc_RechargeTickets();

private:
	void Login();
	void InitQuestList();
	void Proc_ReqGetTacticsUserInfo();
};
