/*
 * Plays the server's part in school life: department work, club missions, chat and the school
 * raid, all worked out on the player's own GameInfo. Requests that can be refused answer kMissing
 * before anything has changed; after that, costs and rewards go through _ledger. Where RewardList
 * is emptied first, it afterwards holds the rewards of that one request. A department slot goes
 * from opening to start to end, and a set EndTime marks it as being at work. Raid battles enter
 * the ranking while the period lasts, and Proc_ReqSendRaidInfoData closes the period and opens the
 * next.
 */
#include "game/localserver/SchoolAnswers.h"

#include "game/localserver/Calendar.h"
#include "game/localserver/ClubLife.h"
#include "game/localserver/Ledger.h"
#include "game/localserver/MadeUpClubs.h"
#include "game/localserver/Rows.h"
#include "game/protocol/ShopRecords.h"
#include "game/rules/DepartmentLineUp.h"
#include "game/rules/Levels.h"
#include "game/rules/School.h"
#include "game/rules/Stages.h"
#include "game/state/AchieveData.h"
#include "game/state/ServerTime.h"

// Departments ---------------------------------------------------------------------------------------------------------

int SchoolAnswers::Proc_ReqDepartmentSlotOpen(const SchoolDepartmentSlotRow& row)
{
	const auto type = static_cast<eDepartmentType>(row.Type);
	const ItemReqListRow* cost =
		_info.GameTable->FindItemReqList([&row](const ItemReqListRow& each) { return each.Group == row.ItemReqID; });
	// Refused without a cost row, when the slot is already held, or below the required department
	// level: a slot that asks for level 5 stays shut at 4 and opens at 5.
	if (!cost || _info.DepartmentSlotList.Look(row.ID) || GetDepartment(_info, type).Level < row.ReqDepartmentLv)
		return LocalResult::kMissing;
	_ledger.SubCost(*cost, 1);
	_info.DepartmentSlotList.Add(
		{ .DepartmentType = type, .SlotNum = GameInfo::GetServerDepartmentSlotID(type, row.ID), .TableID = row.ID });
	return Commit();
}

// Judges one work without changing anything, so that a whole batch can be tried first. The state
// comes from the slot that the player holds, found by the key of the request, and not from what
// the request says about it.
static bool CanGo(const GameInfo& info, const DepartmentSlotData& work)
{
	const SchoolDepartmentPlayRow* play = info.GameTable->FindSchoolDepartmentPlay(work.DepartmentPlayID);
	const std::vector<UnitRef> units = GetOwnedUnits(info, work.UIDList);
	return play && GetDepartmentState(info, info.DepartmentSlotList.Look(work.Key())) == eDepartmentState::Wait &&
		CanStartWork(*play, units) &&
		std::ranges::none_of(units, [&info](const UnitRef& unit) { return unit->IsDepartmentEquipUnit(info); });
}

int SchoolAnswers::Proc_ReqDepartmentStart(std::span<const DepartmentSlotData> works)
{
	// One bad entry refuses the whole batch, with no slot touched. The loop below dereferences the
	// slot and the play row without a test of its own, so it depends on CanGo having turned down
	// works that lack either.
	if (!std::ranges::all_of(works, [this](const DepartmentSlotData& work) { return CanGo(_info, work); }))
		return LocalResult::kMissing;
	for (const DepartmentSlotData& work : works)
	{
		DepartmentSlotData& slot = *_info.DepartmentSlotList.Look(work.Key());
		// Asked while the slot still holds its previous work. The assignment below copies the
		// entire request, IsLongest and EndTime included, so both can only be set after it.
		const bool isLongest = IsLongestWork(_info, slot, work.DepartmentPlayID);
		slot = work;
		slot.IsLongest = isLongest;
		slot.EndTime =
			GetCurrentServerTime(_info).AddMinutes(_info.GameTable->FindSchoolDepartmentPlay(work.DepartmentPlayID)->Time);
		FreeFromOtherSlots(_info, slot);
	}
	return Commit();
}

// Level is derived again from the capped Exp instead of being counted up, so the two cannot drift
// apart. With a maximum of 1000, a department at 950 that earns 100 ends at 1000, and the other 50
// are lost.
static void AddDepartmentExp(GameInfo& info, DepartmentData& department, int exp)
{
	// The level curve comes from the table row; without one there is nothing to measure Exp
	// against.
	if (!department.TableData)
		return;
	const int curve = department.TableData->LevelUpGroup;
	department.Exp = std::min(department.Exp + exp, GetMaxExp(info, curve));
	department.Level = GetCurrentLevel(info, curve, department.Exp);
}

int SchoolAnswers::Proc_ReqDepartmentSlotEnd(std::span<const DepartmentSlotData> works)
{
	// A set EndTime is the only sign of work in progress. Since the loop below clears it, asking
	// again for a slot that has been emptied is refused here.
	const auto isAtWork = [this](const DepartmentSlotData& work) {
		const DepartmentSlotData* slot = _info.DepartmentSlotList.Look(work.Key());
		return slot && slot->EndTime.IsSet();
	};
	if (!std::ranges::all_of(works, isAtWork))
		return LocalResult::kMissing;
	_info.RewardList.clear();
	_info.ExpList.clear();
	for (const DepartmentSlotData& work : works)
	{
		DepartmentSlotData& slot = *_info.DepartmentSlotList.Look(work.Key());
		// Has to be read before EndTime is cleared, as the state of a finished work can no longer
		// be told from the slot afterwards.
		const bool isComplete = GetDepartmentState(_info, &slot) == eDepartmentState::Complete;
		slot.EndTime = {};
		const SchoolDepartmentPlayRow* play = _info.GameTable->FindSchoolDepartmentPlay(slot.DepartmentPlayID);
		// The slot is free by now in either case, so work broken off early, or work whose row is
		// gone, ends here without exp or reward.
		if (!isComplete || !play)
			continue;
		const int exp = GetDepartmentUnitExp(_info, *play);
		// Each unit gets the full exp, not a share of it. Units that the player no longer owns are
		// passed over.
		for (const int64_t uid : slot.UIDList)
			if (UnitData* unit = _info.UnitList.Look(uid))
			{
				// AddUnitExp changes the unit in place, so the old figures are saved first for the
				// before and after of ExpList.
				const int level = unit->Level, before = unit->Exp;
				_ledger.AddUnitExp(*unit, exp);
				_info.ExpList.push_back({ eEXPType::UNIT, uid, level, before, unit->Level, unit->Exp });
			}
		_ledger.AddReward(play->RewardType, play->RewardIndex, play->RewardValue);
		if (DepartmentData* department = _info.DepartmentList.Look(static_cast<int64_t>(slot.DepartmentType)))
			AddDepartmentExp(_info, *department, play->DepartmentExp);
	}
	// Once for the batch, after all exp is in. SetSchoolDtmt adds up the levels in the member list
	// and would otherwise count the old ones.
	FollowDepartmentLevels(_info);
	if (_info.SchoolData->MyMemberData(_info)) // which now has the new levels
		SetSchoolDtmt(*_info.SchoolData);
	return Commit();
}

// Missions ------------------------------------------------------------------------------------------------------------

int SchoolAnswers::Proc_ReqSchoolAchiveInfo()
{
	AddClubMissions(_info);
	return LocalResult::kSuccess;
}

int SchoolAnswers::Proc_ReqSchoolClubAchvRwdTake(const SchoolAchieveGroupData& mission)
{
	// The argument only names the mission. Its progress and whether it was claimed are read from
	// the entry held in the list, where a CurrentValue equal to ClearValue is already enough.
	const auto claimed =
		std::ranges::find_if(_info.SchoolData->SchoolAchieveGroupList, [&mission](const SchoolAchieveGroupData& held) {
			return held.GID == mission.GID && held.Index == mission.Index && !held.bReward && held.TableData &&
				held.CurrentValue >= held.TableData->ClearValue;
		});
	if (claimed == _info.SchoolData->SchoolAchieveGroupList.end())
		return LocalResult::kMissing;
	ClaimClubMission(_info, *claimed);
	return Commit();
}

int SchoolAnswers::Proc_ReqSchoolClubMemberAchvRwdTake(std::span<const int> achieveIds)
{
	const auto rows =
		_info.GameTable->FindAllAchieve(eAchieveType::School, static_cast<int>(eAchieveSubType::School_CooperationRwd));
	const auto find = [&rows](int id) { return std::ranges::find(rows, id, &AchieveRow::ID); };
	// Besides refusing unknown ids, this makes sure that rows is not empty: at least one id was
	// found in it. The calls of rows.back() below depend on that.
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
	// Only a claim that includes the last row ends the round. With a ClearValue of 100 there, 130
	// points become 30; the lower rows take no points away.
	if (me && std::ranges::count(achieveIds, rows.back()->ID) > 0)
		me->SchoolAchvPT = std::max(0, me->SchoolAchvPT - rows.back()->ClearValue); // the next round begins with the rest

	PktMsgAchieve update;
	PktMsgAchieve::Step::Piece& step = update.step_.infos_.emplace_back();
	step.gid_ = static_cast<decltype(step.gid_)>(rows.back()->GroupID);
	step.val_ = static_cast<decltype(step.val_)>(rows.back()->ClearValue);
	// Names the step to be claimed next, counting slots from 1. With five rows, a claim up to slot
	// 2 gives 3, and a claim of slot 5 gives 0, which starts over.
	step.step_ = static_cast<decltype(step.step_)>(lastSlot < std::ssize(rows) ? lastSlot + 1 : 0);
	_info.SetAchieveData(update, true);
	return Commit();
}

// Chat ----------------------------------------------------------------------------------------------------------------

/// Whoever has just left a club may still have its chat open.
static SchoolMemberData Me(GameInfo& info)
{
	const SchoolMemberData* me = info.SchoolData->MyMemberData(info);
	return me ? *me : MakeMySchoolMemberData(info, eSchoolMemberType::None);
}

int SchoolAnswers::Proc_ReqSendChatData(eSchoolChatType type, const std::string& text, int emoteId)
{
	PostClubLine(_info, Me(_info), type, text, static_cast<eChatValueIDType>(emoteId), GetCurrentServerTime(_info));
	return Commit();
}

int SchoolAnswers::Proc_ReqSendEventChatData(eChatValueIDType event)
{
	// Does without a Commit of its own: Proc_ReqSendRaidGameEnd calls this midway and commits at
	// its end.
	PostClubLine(_info, Me(_info), eSchoolChatType::CLUB_EVENT, {}, event, GetCurrentServerTime(_info));
	return LocalResult::kSuccess;
}

int SchoolAnswers::Proc_ReqPressHeartBtn(const SchoolChatData& line)
{
	auto& chat = _info.SchoolData->SchoolChatList;
	const auto liked = std::ranges::find(chat, line.ChatUID, &SchoolChatData::ChatUID);
	// An unknown line and the player's own are turned down before the ticket is taken.
	if (liked == chat.end() || liked->MemberData.UserUID == _info.UserData.UUID)
		return LocalResult::kMissing;
	_ledger.SubTicket(eTICKETTYPE::SCHOOL_HEART, 1);
	liked->HeartMemberList.emplace_back().GetMemberChatData(Me(_info));
	if (const AchieveRow* reward = FindAchieve(_info, eAchieveType::School, eAchieveSubType::School_HeartRwd))
	{
		// The first heart finds no step record yet, so one is added at 0 and then counted up to 1.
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
	_info.RewardList.clear(); // what is in it afterwards is the season's
	// An end time equal to now still belongs to the running period. The caller then finds
	// RewardList empty.
	if (server.SchoolRaidEndTime >= GetCurrentServerTime(_info))
		return LocalResult::kSuccess;
	BeginSchoolRaid(_info);

	SchoolData& school = *_info.SchoolData;
	for (const SchoolMemberData& member : school.MemberList) // by its end everybody has fought, also while the player was away
		if (member.UserUID != _info.UserData.UUID &&
			std::ranges::count(school.RankingList, member.UserUID, &SchoolRaidUserData::UserUID) == 0)
			EnterRaidResult(school, member, DrawRaidDamage(_info.Random, member));
	// Kept before the figures for the new period are set up, because the school's reward below is
	// worked out from this old total.
	school.RaidPrevTotalDmg = school.RaidNowTotalDmg;
	SetSchoolRaidInfo(_info, _info.Random, school);
	// The total picks the row in steps of 500,000: 2,300,000 gives 4, anything below 500,000 gives
	// 0, and 7,000,000 would give 14 but is held at 10.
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
	// Decides about the ranking alone. A battle that ends too late still earns the personal
	// rewards below.
	const bool isInTime = _info.ServerData.SchoolRaidEndTime >= GetCurrentServerTime(_info); // as the start button has warned
	if (isInTime && EnterRaidResult(school, *me, TruncateToInt(damage)))
		Proc_ReqSendEventChatData(eChatValueIDType::ChatType_2);

	// Whoever starts only to leave earns next to nothing. The result screen shows what it was.
	_info.RewardList.clear();
	// Each row's ProductValue is scaled by the damage, and shares that come to 0 are left out, so
	// an empty RewardList means that nothing was earned. RaidRewardTime then stays as it was.
	for (const RandomRow* reward : _info.GameTable->FindAllRandom(_info.GameConfig.SchoolRaidUserRwd))
		if (const int earned = GetRaidShare(_info, reward->ProductValue, damage); earned > 0)
			_ledger.AddReward(reward->ProductType, reward->ProductIndex, earned);
	if (!_info.RewardList.empty())
		school.RaidRewardTime = GetCurrentServerTime(_info);
	_info.BattleResultData.Init();
	_info.BattleResultData.StageID = _info.BattleOrder.SelectStageTableId;
	return Commit();
}
