#include "game/localserver/SchoolAnswers.h"

#include "game/localserver/Calendar.h"
#include "game/localserver/Ledger.h"
#include "game/localserver/Rows.h"
#include "game/localserver/TestSchools.h"
#include "game/protocol/ShopRecords.h"
#include "game/rules/Stages.h"
#include "game/state/AchieveData.h"
#include "game/state/ServerTime.h"

int SchoolAnswers::Proc_ReqDepartmentSlotEnd()
{
	_info.RewardList.clear();
	_info.ExpList.clear();
	return LocalResult::kSuccess;
}

// Missions ------------------------------------------------------------------------------------------------------------

int SchoolAnswers::Proc_ReqSchoolAchiveInfo()
{
	constexpr int kGroup = 1;
	auto& missions = _info.SchoolData->SchoolAchieveGroupList;
	missions.clear();
	for (const SchoolAchieveRow& row : _info.GameTable->SchoolAchieves)
		if (const int index = static_cast<int>(missions.size()); row.GroupID == kGroup)
			missions.emplace_back().SetPktData(kGroup, index, row, 0, false);
	return LocalResult::kSuccess;
}

int SchoolAnswers::Proc_ReqSchoolClubAchvRwdTake(const SchoolAchieveGroupData& mission)
{
	auto& missions = _info.SchoolData->SchoolAchieveGroupList;
	const auto claimed = std::ranges::find_if(missions,
		[&mission](const SchoolAchieveGroupData& held) { return held.GID == mission.GID && held.Index == mission.Index; });
	if (claimed != missions.end())
	{
		claimed->bReward = true;
		if (SchoolMemberData* me = _info.SchoolData->MyMemberData(_info))
			me->SchoolAchvPT++;
	}
	if (std::ranges::all_of(missions, &SchoolAchieveGroupData::bReward))
		Proc_ReqSchoolAchiveInfo();
	return Commit();
}

int SchoolAnswers::Proc_ReqSchoolClubMemberAchvRwdTake(std::span<const int> achieveIds)
{
	constexpr int kPointsPerRound = 5;
	const auto rows =
		_info.GameTable->FindAllAchieve(eAchieveType::School, static_cast<int>(eAchieveSubType::School_CooperationRwd));
	const auto find = [&rows](int id) { return std::ranges::find(rows, id, &AchieveRow::ID); };
	if (achieveIds.empty() || std::ranges::any_of(achieveIds, [&](int id) { return find(id) == rows.end(); }))
		return LocalResult::kMissing;

	_info.RewardList.clear();
	int lastSlot = 0;
	for (const int id : achieveIds)
	{
		const AchieveRow& row = **find(id);
		lastSlot = std::max(lastSlot, row.AchieveSlot);
		_ledger.AddReward(row.RewardType, row.RewardIndex, row.RewardValue);
	}
	SchoolMemberData* me = _info.SchoolData->MyMemberData(_info);
	if (me && std::ranges::count(achieveIds, rows.back()->ID) > 0)
		me->SchoolAchvPT = std::max(0, me->SchoolAchvPT - kPointsPerRound);

	PktMsgAchieve update;
	PktMsgAchieve::Step::Piece& step = update.step_.infos_.emplace_back();
	step.gid_ = static_cast<decltype(step.gid_)>(rows.back()->GroupID);
	step.val_ = static_cast<decltype(step.val_)>(rows.back()->ClearValue);
	step.step_ = static_cast<decltype(step.step_)>(lastSlot < std::ssize(rows) ? lastSlot + 1 : 0);
	_info.SetAchieveData(update, true);
	return Commit();
}

// Chat ----------------------------------------------------------------------------------------------------------------

static SchoolChatMemberData PlayerInChat(GameInfo& info)
{
	const SchoolMemberData* me = info.SchoolData->MyMemberData(info);
	return MakeTestSchoolChatMemberData(me ? *me : MakeMySchoolMemberData(info, eSchoolMemberType::None));
}

/// Club events and all other lines have a limit each; the oldest of its own kind makes room.
static void Post(GameInfo& info, eSchoolChatType type, const std::string& text, eChatValueIDType value)
{
	auto& chat = info.SchoolData->SchoolChatList;
	SchoolChatData line;
	line.ChatUID = chat.empty() ? 1 : chat.back().ChatUID + 1;
	line.ChatType = type;
	line.MemberData = PlayerInChat(info);
	line.SendTime = GetCurrentServerTime(info);
	line.Text = text;
	line.ValueID = value;

	const bool isEvent = type == eSchoolChatType::CLUB_EVENT;
	const auto isSameKind = [isEvent](const SchoolChatData& other) {
		return (other.ChatType == eSchoolChatType::CLUB_EVENT) == isEvent;
	};
	const int limit = isEvent ? info.GameConfig.SchoolChatEventMaxCnt : info.GameConfig.SchoolChatNormalMaxCnt;
	if (std::ranges::count_if(chat, isSameKind) >= std::max(limit, 1))
		chat.erase(std::ranges::find_if(chat, isSameKind));
	chat.push_back(std::move(line));
}

int SchoolAnswers::Proc_ReqSendChatData(eSchoolChatType type, const std::string& text, int emoteId)
{
	Post(_info, type, text, static_cast<eChatValueIDType>(emoteId));
	return LocalResult::kSuccess;
}

int SchoolAnswers::Proc_ReqSendEventChatData(eChatValueIDType event)
{
	Post(_info, eSchoolChatType::CLUB_EVENT, {}, event);
	return LocalResult::kSuccess;
}

int SchoolAnswers::Proc_ReqPressHeartBtn(const SchoolChatData& line)
{
	auto& chat = _info.SchoolData->SchoolChatList;
	const auto liked = std::ranges::find(chat, line.ChatUID, &SchoolChatData::ChatUID);
	if (liked == chat.end())
		return LocalResult::kMissing;
	_ledger.SubTicket(eTICKETTYPE::SCHOOL_HEART, 1);
	liked->HeartMemberList.push_back(PlayerInChat(_info));
	if (const AchieveRow* reward = FindAchieve(_info, eAchieveType::School, eAchieveSubType::School_HeartRwd))
	{
		AchieveStepData* hearts = _info.AchieveStepList.Look(reward->GroupID);
		if (!hearts)
			hearts = &_info.AchieveStepList.Add(AchieveStepData(_info, reward->GroupID, 0));
		hearts->Value++;
	}
	return Commit();
}

// Raid ----------------------------------------------------------------------------------------------------------------

int SchoolAnswers::Proc_ReqSendRaidInfoData()
{
	constexpr int kDamagePerRank = 500'000, kTopRank = 10;
	ServerData& server = _info.ServerData;
	if (server.SchoolRaidEndTime >= GetCurrentServerTime(_info))
		return LocalResult::kSuccess;
	BeginSchoolRaid(_info);

	SchoolData& school = *_info.SchoolData;
	school.RaidPrevTotalDmg = school.RaidNowTotalDmg;
	SetSchoolRaidInfo(_info, school, kDamagePerRank);
	_info.RewardList.clear();
	if (const auto* reward =
			_info.GameTable->FindSchoolRaidRwd(std::clamp(school.RaidPrevTotalDmg / kDamagePerRank, 0, kTopRank)))
		_ledger.AddReward(reward->SchoolRwdType, reward->SchoolRwdIdx, reward->SchoolRwdVal);
	return Commit();
}

int SchoolAnswers::Proc_ReqSendRaidGameStart()
{
	// The start button names this price, and the check before it has made sure that the player can pay.
	if (const StageRow* stage = _info.GameTable->FindStage(_info.ServerData.SchoolRaidStageTableID))
		_ledger.SubTicket(stage->CostTicket, GetStageCost(_info, *stage));
	return Commit();
}

int SchoolAnswers::Proc_ReqSendRaidGameEnd(float damage)
{
	SchoolData& school = *_info.SchoolData;
	const SchoolMemberData* me = school.MyMemberData(_info);
	if (!me)
		return LocalResult::kMissing;
	const auto ranked = std::ranges::find(school.RankingList, me->UserUID, &SchoolRaidUserData::UserUID);
	SchoolRaidUserData& entry = ranked == school.RankingList.end() ? school.RankingList.emplace_back(*me) : *ranked;
	const int best = std::max(entry.RaidDmg, TruncateToInt(damage));
	school.RaidNowTotalDmg += best - std::exchange(entry.RaidDmg, best);
	SortRaidRanking(school);

	// Whoever has fought gets what the raid's page names for each battle.
	if (damage >= 1)
	{
		for (const RandomRow* reward : _info.GameTable->FindAllRandom(_info.GameConfig.SchoolRaidUserRwd))
			_ledger.AddReward(*reward);
		school.RaidRewardTime = GetCurrentServerTime(_info);
	}
	_info.RewardList.clear();
	_info.BattleResultData.Init();
	_info.BattleResultData.StageID = _info.BattleOrder.SelectStageTableId;
	return Commit();
}
