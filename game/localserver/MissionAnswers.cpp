/*
 * Answers requests about missions, passes and events by changing the records in _info, while
 * rewards and payments go through _ledger. An answer that passes its checks ends in Commit and
 * returns its result. Pass experience comes from claimed missions and from purchases, and both
 * ways share the cap in AddPassExp. The steps stored in a pass decide which of its rewards are
 * still to come.
 */
#include "game/localserver/MissionAnswers.h"

#include "game/localserver/Calendar.h"
#include "game/localserver/Ledger.h"
#include "game/localserver/Rows.h"
#include "game/state/AchieveData.h"
#include "game/state/MissionClaims.h"
#include "game/state/ServerTime.h"

void AddPassExp(const GameInfo& info, PassData& pass, int exp)
{
	// The sum is made in 64 bits, so a large gain meets the cap instead of overflowing.
	pass.Exp = static_cast<int>(std::min<int64_t>(int64_t{ pass.Exp } + exp, pass.GetMaxExp(info)));
}

int MissionAnswers::Proc_ReqAchieveRwdTake(std::span<const int> achieveIds)
{
	_info.RewardList.clear();
	for (const int id : achieveIds)
	{
		// An unknown mission, or one that MarkClaimed refuses, is skipped without failing the
		// others in the request.
		const AchieveRow* row = _info.GameTable->FindAchieve(id);
		if (!row || !MarkClaimed(_info, *row))
			continue;
		// Looked up after the claim, so that the step and its row are those which the claim has
		// left behind.
		if (AchieveStepData* chain = _info.AchieveStepList.Look(row->GroupID);
			chain && row->ResetType == eAchieveResetType::StepChange && chain->Step == chain->TableData->AchieveSlot)
			chain->Value = CountEarlierDeeds(_info, *chain->TableData);
		_ledger.AddReward(row->RewardType, row->RewardIndex, row->RewardValue);
		if (row->PassExp >= 1)
		{
			// The pass id is the SubType without its last digit: 12 and 15 both belong to pass 1.
			PassData* pass = _info.PassList.Look(row->SubType / 10);
			if (!pass)
				continue;
			AddPassExp(_info, *pass, row->PassExp);
		}
		_ledger.CheckAchieveClear(eAchieve_CON_TYPE::Ach_RwdCntByGroupID, 1, row->GroupID);
	}
	return Commit();
}

int MissionAnswers::Proc_ResetProgressQuest(int groupId)
{
	_ledger.BeginAgain(groupId, 1);
	return Commit();
}

int MissionAnswers::Proc_ReqPassReset(std::span<const int> passIds)
{
	// All ids are checked before the first pass is begun, so one unknown id changes nothing, and
	// the look-ups below cannot give null.
	if (!std::ranges::all_of(passIds, [this](int id) { return _info.GameTable->FindPass(id) != nullptr; }))
		return LocalResult::kMissing;
	for (const int id : passIds)
		BeginPass(_info, *_info.GameTable->FindPass(id));
	return Commit();
}

int MissionAnswers::Proc_ReqPassExpUp(int passId, int exp)
{
	PassData* pass = _info.PassList.Look(passId);
	if (!pass || exp < 0)
		return LocalResult::kMissing;
	AddPassExp(_info, *pass, exp);
	const GameConfig& config = _info.GameConfig;
	// Only whole levels are charged: with a gap of 100, 250 exp cost two levels. A gap of 0 costs
	// nothing and must not reach the division.
	const int64_t levels = config.PassLvExpGap == 0 ? 0 : exp / config.PassLvExpGap;
	_ledger.SubGoods(eGOODSTYPE::CASH, levels * config.PassLvPurchaseGemValue);
	return Commit();
}

int MissionAnswers::Proc_ReqPassRwdTake(int passId, int baseStep, int premiumStep)
{
	PassData* pass = _info.PassList.Look(passId);
	if (!pass || !pass->TableData)
		return LocalResult::kMissing;
	// A track never steps back: its rewards could be taken again.
	const auto advance = [this](int group, int& taken, int step) {
		// With 2 steps taken, step 5 requested and 4 rows in the track, rows 2 and 3 (counted from
		// 0) are granted and `taken` ends at 4.
		const auto track = _info.GameTable->FindAllRandom(group);
		for (taken = std::max(taken, 0); taken < std::min(step, static_cast<int>(track.size())); taken++)
			_ledger.AddReward(*track[static_cast<size_t>(taken)]);
	};
	_info.RewardList.clear();
	advance(pass->TableData->BaseRewardID, pass->NormalRewardStep, baseStep);
	// While the premium track is closed its step stays put, so its rewards can still be taken once
	// it opens.
	if (pass->IsPremiumOpen)
		advance(pass->TableData->PremiumRewardID, pass->PremiumRewardStep, premiumStep);
	return Commit();
}

int MissionAnswers::Proc_ReqEventReset(std::span<const int> eventIds)
{
	for (const int id : eventIds)
	{
		const EventSetRow* row = _info.GameTable->FindEventSet(id);
		const CheckTimeRow* period = row ? _info.GameTable->FindCheckTime(row->CkTimeID) : nullptr;
		if (!period)
			continue;
		EventData& event = _info.EventList.FindOrAdd(id);
		event.EventID = id;
		event.EndTime = ParseTableTime(period->EndTime, false);
		event.ResetCount = 1;
		event.LoadTable(_info);
		// Slots count from 1. A slot of 0 wraps to a huge index, which the bounds check turns
		// away.
		for (const EventRewardRow* prize : event.RewardTableList)
			if (const auto place = static_cast<size_t>(prize->Slot - 1);
				prize->RewardStep == 1 && place < event.RewardValues.size())
				event.RewardValues[place] = prize->RewardCnt;
		// The event itself is not saved, but what was done in it is.
		if (!_info.AchieveGroupInfoList.Look(row->AchieveID1))
			_info.AchieveGroupInfoList.Add().Init(_info, row->AchieveID1);
	}
	return Commit();
}
