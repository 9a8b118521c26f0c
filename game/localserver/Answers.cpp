#include "game/localserver/Answers.h"

#include "game/localserver/Calendar.h"
#include "game/localserver/LocalAccount.h"
#include "game/state/AccountChanges.h"
#include "game/state/GameInfo.h"

int Answers::Commit()
{
	if (_info.IsLoggedIn())
		RenewWhatIsDue(_info, _account, _ledger); // a ticket that was just spent starts its timer in the same transaction
	_account.Commit();
	++accountChanges;
	return LocalResult::kSuccess;
}
