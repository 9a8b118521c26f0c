#include "game/localserver/LoginAnswers.h"

#include "game/localserver/Ledger.h"
#include "game/localserver/Market.h"
#include "game/localserver/NewAccount.h"
#include "game/localserver/Recharge.h"
#include "game/localserver/Rows.h"
#include "game/rules/Portal.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"

int LoginAnswers::Proc_Login()
{
	if (!_account.Exists())
	{
		_account.QuestResetTime = {};
		Regist(_info, _ledger);
		_account.Create();
	}
	_account.Load();
	Login();
	_info.RefreshBookReleaseTimeNum();
	_info.RefreshRelations();
	return Commit();
}

bool LoginAnswers::Proc_RechargeTickets()
{
	if (!_info.IsLoggedIn() || !RechargeTickets(_info))
		return false;
	Commit();
	return true;
}

void LoginAnswers::Login()
{
	const DateTime now = GetCurrentServerTime(_info);
	ServerData& server = _info.ServerData;
	server.ServerBaseTime = now;
	server.ArenaSeasonEndTime = now.AddDays(1);
	server.ArenaNextSeasonStartTime = server.ArenaSeasonEndTime.AddHours(1);
	server.SchoolRaidEndTime = now.AddDays(1);
	server.SchoolRaidStageTableID = DrawStage(_info, eBattleType::QUEST_SCHOOL_RAID);
	_info.ArenaInfoData->UserEndTime = server.ArenaSeasonEndTime;
	_info.HaveUnitMaxSlot = GetLastSelectCostIndex(_info, _info.GameConfig.UnitSlotSelectGroup);
	_info.HaveArtifactMaxSlot = GetLastSelectCostIndex(_info, _info.GameConfig.ArtifactSlotSelectGroup);
	_info.LoadNewMarks();

	InitRandomMarketStoreList(_info);
	InitQuestList();
	Proc_ReqGetTacticsUserInfo();
}

void LoginAnswers::InitQuestList()
{
	if (_account.QuestResetTime >= GetCurrentServerTime(_info))
		return;
	_account.QuestResetTime = GetTomorrowTime(_info);
	if (const AchieveRow* daily = FindAchieve(_info, eAchieveType::Quest, eAchieveSubType::Quest_Daily))
		_info.AchieveGroupInfoList.FindOrAdd(daily->GroupID).Init(_info, daily->GroupID);
	for (AchieveGroupInfo& group : _info.AchieveGroupInfoList.Mutable()) // of passes and events
		if (const AchieveRow* first = group.AchieveGroupList.empty() ? nullptr : group.AchieveGroupList.front().TableData;
			first && first->ResetType == eAchieveResetType::ResetDaily)
			group.Init(_info, group.GroupID);
}

void LoginAnswers::Proc_ReqGetTacticsUserInfo()
{
	const DateTime now = GetCurrentServerTime(_info);
	ServerData& server = _info.ServerData;
	if (server.TacticsAnalysisEndTime >= now)
		return;
	server.TacticsAnalysisEndTime = now.AddHours(1);
	server.TacticsAnalysisStageTableID =
		DrawStage(_info, eBattleType::QUEST_TACTICS_ANALYSIS, server.TacticsAnalysisStageTableID);
	*_info.TacticsAnalysisData = { .EndTime = server.TacticsAnalysisEndTime, .RwdCnt = 0, .MaxRank = 1, .RwdRank = 1 };
}

int LoginAnswers::Proc_ReqReflashLoginBonus()
{
	UserData& user = _info.UserData;
	const auto rowsOfDay = [&](int day) {
		return _info.GameTable->FindAllLoginReward(
			[&](const LoginRewardRow& row) { return row.LoginGroupID == user.LoginBonusGroupID && row.LoginCnt == day; });
	};
	auto today = rowsOfDay(user.LoginBonusGroupCnt + 1);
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
