/*
 * Turns what the server says about missions, passes, events and login bonuses into records, and
 * carries missions and passes through a SaveForm. Table rows are held as bare pointers and are not
 * saved, so on loading the Keep methods read the IDs first and then search the rows again. For
 * missions, the amount done is the amount asked less what the server reports as missing.
 * AchieveClearData goes the other way and works out from the step in progress how one row is
 * shown.
 */
#include "game/state/AchieveData.h"

#include "game/protocol/ShopRecords.h"
#include "game/protocol/ValueRecords.h"
#include "game/rules/Achievements.h"
#include "game/state/GameInfo.h"
#include "game/state/MissionClaims.h"
#include "game/state/SaveForm.h"
#include "game/state/ServerTime.h"

#include <algorithm>

// The order of the rows matters to callers: LoadTable falls back to the last one, and
// AchieveGroupInfo pairs them with server values by index.
static std::vector<const AchieveRow*> RowsOfGroup(const GameInfo& info, int groupId)
{
	return info.GameTable->FindAllAchieve([groupId](const AchieveRow& row) { return row.GroupID == groupId; });
}

// One after the other -------------------------------------------------------------------------------------------------

AchieveStepData::AchieveStepData(const GameInfo& info, int groupId, int step) : GroupID(groupId), Step(step) { LoadTable(info); }

void AchieveStepData::LoadTable(const GameInfo& info)
{
	const auto rows = RowsOfGroup(info, GroupID);
	// Step may lie past the last slot: with slots 1, 2 and 3, a Step of 4 finds nothing and falls
	// back to the third row. A group without rows leaves TableData null, which ClearValueOf
	// checks.
	const auto current =
		std::find_if(rows.begin(), rows.end(), [this](const AchieveRow* row) { return row->AchieveSlot == Step; });
	TableData = rows.empty() ? nullptr : current == rows.end() ? rows.back() : *current;
}

/// How much a group asks for, from which the server subtracts what is done.
static int ClearValueOf(const GameInfo& info, const AchieveStepData& step)
{
	int most = 0;
	if (!step.TableData)
	{
		// A group without table rows may be a hot time mission, whose target comes with the server
		// data. Without a match the result is 0.
		for (const HotTimeData& mission : info.ServerData.HotTimeList)
			if (mission.GroupID == step.GroupID)
				most = std::max(most, mission.ClearValue);
		return most;
	}
	// With StepChange the current row counts alone; otherwise the group shares one count up to its
	// highest target. For targets 10, 30 and 50, the second row current and 20 missing, Value
	// becomes 10 in the first case and 30 in the second.
	if (step.TableData->ResetType == eAchieveResetType::StepChange)
		return step.TableData->ClearValue;
	for (const AchieveRow* row : RowsOfGroup(info, step.GroupID))
		most = std::max(most, row->ClearValue);
	return most;
}

void AchieveStepData::SetPktData(const GameInfo& info, const PktMsgAchieve::Step::Piece& step)
{
	GroupID = step.gid_;
	Step = step.step_;
	// The row has to be there before the value is worked out, because ClearValueOf reads
	// TableData.
	LoadTable(info);
	Value = static_cast<int>(static_cast<uint32_t>(ClearValueOf(info, *this)) - step.val_);
}

void AchieveStepData::Keep(SaveForm& form, int index)
{
	form.Number(Format("AchieveStepData_GroupID_{0}", index), GroupID);
	form.Number(Format("AchieveStepData_Step_{0}", index), Step);
	form.Number(Format("AchieveStepData_Value_{0}", index), Value);
	if (form.IsLoading())
		LoadTable(form.Info);
}

// Side by side --------------------------------------------------------------------------------------------------------

AchieveGroupData::AchieveGroupData(const GameInfo& info, int tableId)
	: TableID(tableId), TableData(info.GameTable->FindAchieve(tableId))
{
}

void AchieveGroupData::SetPktData(const AchieveRow& row, int missing, bool taken)
{
	static constexpr int kNotOffered = 0xFFFF;
	TableData = &row;
	TableID = row.ID;
	// The marker must be caught before the subtraction, or it would pass for a huge missing
	// amount. Otherwise a target of 5 with 2 missing gives 3 done.
	CurrentValue = missing == kNotOffered ? kClosed : row.ClearValue - missing;
	bReward = taken;
}

void AchieveGroupData::Keep(SaveForm& form, int groupId, int index)
{
	form.Number(Format("AchieveGroupData_TableID_{0}_{1}", groupId, index), TableID);
	form.Number(Format("AchieveGroupData_CurrentValue_{0}_{1}", groupId, index), CurrentValue);
	form.AnyFlag(Format("AchieveGroupData_bReward_{0}_{1}", groupId, index), bReward);
	if (form.IsLoading())
		TableData = form.Info.GameTable->FindAchieve(TableID);
}

void AchieveGroupInfo::Init(const GameInfo& info, int groupId)
{
	GroupID = groupId;
	AchieveGroupList.clear();
	for (const AchieveRow* row : RowsOfGroup(info, groupId))
	{
		AchieveGroupData mission(info, row->ID);
		// For slots 1, 1 and 2 the second mission starts closed and the other two open, so the
		// outcome depends on the order of the rows.
		const bool isTaken = std::any_of(AchieveGroupList.begin(), AchieveGroupList.end(),
			[row](const AchieveGroupData& other) { return other.TableData && other.TableData->AchieveSlot == row->AchieveSlot; });
		if (isTaken)
			mission.CurrentValue = AchieveGroupData::kClosed;
		AchieveGroupList.push_back(mission);
	}
}

void AchieveGroupInfo::SetPktData(const GameInfo& info, const PktMsgAchieve::Group::Piece& group)
{
	GroupID = group.gid_;
	const auto rows = RowsOfGroup(info, GroupID);
	if (rows.empty())
		return;
	// One record carries so many missions; the server can say nothing about more.
	AchieveGroupList.assign(std::min(rows.size(), group.vals_.size()), {});
	// Row, value and reward flag belong together by index alone, so the table must list the
	// missions in the server's order.
	for (size_t i = 0; i < AchieveGroupList.size(); i++)
		AchieveGroupList[i].SetPktData(*rows[i], group.vals_[i], group.IsOnRwd(static_cast<int>(i)));
}

void AchieveGroupInfo::Keep(SaveForm& form, int index)
{
	// GroupID goes first because the keys of the missions contain it, and the count goes before
	// the loop over the list.
	form.Number(Format("AchieveGroupInfo_GroupID_{0}", index), GroupID);
	form.Count(Format("AchieveGroupList_Count_{0}", index), AchieveGroupList);
	for (size_t i = 0; i < AchieveGroupList.size(); i++)
		AchieveGroupList[i].Keep(form, GroupID, static_cast<int>(i));
}

AchieveClearData::AchieveClearData(const GameInfo& info, const AchieveRow& row) : ClearValue(row.ClearValue)
{
	const int step = info.GetAchieveStepData(row.GroupID).Step;
	CurrentValue = std::max(0, std::min(GetAchieveCurrentValue(info, row, false), ClearValue));
	Clear = CurrentValue >= ClearValue;
	// Slots before the step in progress are shown full and taken, whatever the counter says. Later
	// slots stay at Lock; earlier deeds can raise their value, but not past the target.
	if (row.AchieveSlot < step)
	{
		Clear = true;
		Status = eStatus::GetReward;
		CurrentValue = ClearValue;
	}
	else if (row.AchieveSlot == step)
		Status = Clear ? eStatus::CanGetReward : eStatus::CurrentStep;
	else
		CurrentValue = std::clamp(CountEarlierDeeds(info, row), CurrentValue, ClearValue);
}

// Passes --------------------------------------------------------------------------------------------------------------

PassData::PassData(const GameInfo& info, int tableId, const DateTime& seasonEnd)
	: SeasonEndTime(seasonEnd), TableID(tableId), TableData(info.GameTable->FindPass(tableId))
{
}

void PassData::SetPktData(const GameInfo& info, const PktMsgAchieve::Pass::Piece& pass)
{
	SeasonEndTime = TimeParse(pass.endTM_);
	TableID = static_cast<int>(pass.tid_);
	NormalRewardStep = pass.GetRwdBaseLv();
	PremiumRewardStep = pass.GetRwdPremiumLv();
	Exp = pass.exp_;
	IsPremiumOpen = pass.IsOnEx(PktMsgAchieve::Pass::Piece::PREMIUM);
	TableData = info.GameTable->FindPass(TableID);
}

int PassData::GetPassLevel(const GameInfo& info) const
{
	// Only whole levels count: 250 Exp with a gap of 100 is level 2. A gap of 0 gives level 0
	// instead of a division by zero.
	const int gap = info.GameConfig.PassLvExpGap;
	return gap == 0 ? 0 : Exp / gap;
}

int PassData::GetMaxExp(const GameInfo& info) const
{
	int most = 0;
	// A later row overwrites an earlier one, so the Value of the last row is returned, and 0
	// without a pass row.
	if (TableData)
		for (const RandomRow* step : info.GameTable->FindAllRandom(TableData->BaseRewardID))
			most = step->Value;
	return most;
}

void PassData::Keep(SaveForm& form, int index)
{
	form.Time(Format("PassData_SeasonEndTime_{0}", index), SeasonEndTime);
	form.Number(Format("PassData_TableID_{0}", index), TableID);
	form.Number(Format("PassData_NormalRewardStep_{0}", index), NormalRewardStep);
	form.Number(Format("PassData_PremiumRewardStep_{0}", index), PremiumRewardStep);
	form.Number(Format("PassData_Exp_{0}", index), Exp);
	form.Flag(Format("PassData_IsPremiumOpen_{0}", index), IsPremiumOpen);
	if (form.IsLoading())
		TableData = form.Info.GameTable->FindPass(TableID);
}

// Events and campaigns ------------------------------------------------------------------------------------------------

void EventData::SetPktMsgEventRewardPiece(const GameInfo& info, const PktMsgEventRwd::Piece& event)
{
	EventID = static_cast<int>(event.tid_);
	EndTime = TimeParse(event.endTM_.tm_);
	ResetCount = event.rwdCnt_;
	std::copy(event.rwdVals_.begin(), event.rwdVals_.end(), RewardValues.begin());
	LoadTable(info);
}

void EventData::LoadTable(const GameInfo& info)
{
	TableData = info.GameTable->FindEventSet(EventID);
	StoryTableData = info.GameClientTable->FindEventStory(EventID);
	RewardTableList = info.GameTable->FindAllEventReward([this](const EventRewardRow& row) { return row.EventID == EventID; });
	// Starts again from 0 so that no maximum of an earlier EventID survives. CurrentStep caps
	// ResetCount at it.
	MaxStep = 0;
	for (const EventRewardRow* row : RewardTableList)
		MaxStep = std::max(MaxStep, row->RewardStep);
}

int EventData::GetRemainCount() const
{
	int sum = 0;
	for (const int count : RewardValues)
		sum += count;
	return sum;
}

void GuerrillaLoginData::SetPktGuerrillaLoginData(const GameInfo& info, const PktMsgTIDVals::Piece& login)
{
	GroupID = static_cast<int>(login.tid_);
	GroupCnt = static_cast<int>(login.val_);
	TableData = info.GameTable->FindGuerrillaLogin(GroupID);
}
