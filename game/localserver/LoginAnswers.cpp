/*
 * Logs the offline player in, renews what time has made due and posts the mails of the login
 * calendar. Proc_Login makes sure that an account is stored, loads it, adapts it and only then
 * renews; Proc_PassTime repeats the renewal later and commits only if something changed.
 */
#include "game/localserver/LoginAnswers.h"

#include "game/localserver/Calendar.h"
#include "game/localserver/Ledger.h"
#include "game/localserver/MadeUpClubs.h"
#include "game/localserver/Market.h"
#include "game/localserver/NewAccount.h"
#include "game/localserver/NewRows.h"
#include "game/rules/Portal.h"
#include "game/state/ServerTime.h"

int LoginAnswers::Proc_Login()
{
	_account.LastRenewal = {};
	_account.ClubLanguage.reset();
	if (!_account.Exists())
	{
		// Create stores this time too, so one left from another account must go first.
		_account.QuestResetTime = {};
		Regist(_info, _ledger);
		_account.Create();
	}
	// A new account is loaded as well, since LocalAccount::Commit writes nothing before a load.
	_account.Load();
	AddNewRows(_info);
	NameOldClub(_info);
	Login();
	_info.RefreshBookReleaseTimeNum();
	_info.RefreshRelations();
	return Commit();
}

bool LoginAnswers::Proc_PassTime()
{
	if (!_info.IsLoggedIn() || !RenewWhatIsDue(_info, _account, _ledger))
		return false;
	Commit();
	return true;
}

void LoginAnswers::Login()
{
	_info.ServerData.ServerBaseTime = GetCurrentServerTime(_info);
	_info.HaveUnitMaxSlot = GetLastSelectCostIndex(_info, _info.GameConfig.UnitSlotSelectGroup);
	_info.HaveArtifactMaxSlot = GetLastSelectCostIndex(_info, _info.GameConfig.ArtifactSlotSelectGroup);
	_info.LoadNewMarks();
	RenewWhatIsDue(_info, _account, _ledger);
	InitRandomMarketStoreList(_info);
}

int LoginAnswers::Proc_ReqReflashLoginBonus()
{
	UserData& user = _info.UserData;
	const auto rowsOfDay = [&](int day) {
		return _info.GameTable->FindAllLoginReward(
			[&](const LoginRewardRow& row) { return row.LoginGroupID == user.LoginBonusGroupID && row.LoginCnt == day; });
	};
	auto today = rowsOfDay(user.LoginBonusGroupCnt + 1);
	// After day 6 this looks for day 7. Without such a row, day 1 of the next group follows;
	// without a next group no mail is posted, but the date still advances.
	if (!today.empty())
		user.LoginBonusGroupCnt++;
	else if (const auto last = rowsOfDay(user.LoginBonusGroupCnt); !last.empty() && last.back()->NextGroupID >= 1)
	{
		user.LoginBonusGroupID = last.back()->NextGroupID;
		user.LoginBonusGroupCnt = 1;
		today = rowsOfDay(1);
	}
	for (const LoginRewardRow* row : today)
		_ledger.AddMailData(eMailType::Login, user.LoginBonusGroupCnt, row->RewardType, row->RewardIndex, row->RewardValue);
	user.LoginBonusRecentDate = GetCurrentServerTime(_info);
	return Commit();
}
