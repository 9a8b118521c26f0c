/*
 * Sorts the Mission rows of the achievement table into tabs by sub type and lets the player's
 * current step decide which tab is shown. FollowStep picks the tab and remembers the step; Renewal
 * calls it again once the step has moved on, then redraws the completion reward and both lists.
 * The get button of a row starts ClaimAllDone, which claims one step after another, then the
 * completion rewards of the tabs, and shows all of it together. OnAwake has to fill _missionDic
 * first, as everything else reads it.
 */
#include "game/ui/mission/UIMissionPopup.h"

#include "game/requests/ProgressRequests.h"
#include "game/rules/Achievements.h"
#include "game/rules/Goods.h"
#include "game/rules/Notices.h"
#include "game/ui/mission/GoalSlots.h"
#include "game/ui/mission/UIProgressRewardListSlot.h"
#include "game/ui/slots/UITabListSlot.h"

static int CurrentStep()
{
	return GameInfo::Instance().GetAchieveStepData(eAchieveType::Mission, eAchieveSubType::Mission_Step).Step;
}

void UIMissionPopup::OnAwake()
{
	for (const AchieveRow& row : GameInfo::Instance().GameTable->Achieves)
		if (row.MainType == eAchieveType::Mission)
			_missionDic[row.SubType].push_back(&row);
	for (auto& [subType, rows] : _missionDic)
		std::ranges::stable_sort(rows, {}, &AchieveRow::AchieveSlot); // as they are numbered, and follow one another
	kMissionTabFList->Connect([this] { return _missionDic.size(); },
		[this](UITabListSlot& slot, int index) {
			const auto& [subType, rows] = *std::next(_missionDic.begin(), index);
			slot.UpdateSlot_Achieve(static_cast<int>(eAchieveType::Mission), rows, subType == _nowSelectType,
				subType == _currentPlayType, [this](UITabListSlot& tab) { OnCallBack_Tab(tab.SubType); });
			slot.SetNotice(IsShowMissionNotice(GameInfo::Instance(), subType));
		});
	// Shown looks up with operator[], which would insert an empty tab into an empty map, so
	// emptiness is tested first.
	kMissionFList->Connect([this] { return _missionDic.empty() ? 0 : Shown().size(); },
		[this](UIMissionListSlot& slot, int index) {
			slot.UpdateSlot(*Shown()[static_cast<size_t>(index)], index + 1 == std::ssize(Shown()),
				[this](const AchieveRow&) { StartTask(ClaimAllDone()); });
		});
}

void UIMissionPopup::FollowStep()
{
	_step = CurrentStep();
	for (const auto& [subType, rows] : _missionDic)
	{
		// Assigned before the test, so that a search without a match ends on the last tab: with
		// slots 1 to 5 and 6 to 10, step 11 stays on the second.
		_nowSelectType = _currentPlayType = subType;
		if (std::ranges::count(rows, _step, &AchieveRow::AchieveSlot) > 0)
			break;
	}
	// A tab with a waiting reward takes over the display, but _currentPlayType goes on marking the
	// tab of the current step.
	const auto isWaiting = [](const auto& page) { return IsShowMissionNotice(GameInfo::Instance(), page.first); };
	if (const auto page = std::ranges::find_if(_missionDic, isWaiting); page != _missionDic.end())
		_nowSelectType = page->first; // its last reward before the next page
}

void UIMissionPopup::InitComponent() { FollowStep(); }

void UIMissionPopup::ReEnable()
{
	FComponent::ReEnable();
	FollowStep();
	Renewal();
}

void UIMissionPopup::Renewal()
{
	if (_step != CurrentStep())
		FollowStep();
	ShowCompletion();
	if (_missionDic.empty())
		return;
	kMissionTabFList->RefreshNotMoveAllItem();
	kMissionFList->RefreshNotMoveAllItem();
	const auto current = std::ranges::find(Shown(), _step, &AchieveRow::AchieveSlot);
	// An ordinary refresh leaves the scroll position alone. From the start, the list turns to the
	// current step, or to its first row if this tab does not hold that step.
	if (!IsFromStart())
		return;
	if (current != Shown().end())
		kMissionFList->SpringSetFocus(static_cast<int>(current - Shown().begin()), 0.5f);
	else
		kMissionFList->SpringSetFocus(0, 0.5f);
}

void UIMissionPopup::ShowCompletion()
{
	const GameInfo& info = GameInfo::Instance();
	const AchieveRow* row = info.GameTable->FindAchieve(eAchieveType::Mission_Progress, _nowSelectType);
	SetActive(kRewardOpacity, row != nullptr);
	if (!row)
		return;
	kProgressRewardListSlot->UpdateSlot(*row, [this](UIProgressRewardListSlot&) { OnClick_Completion(); });
	kProgressNameLabel->SetText(
		Text("Ach_CompletionReward", Text(Format("Ach_Name_{0}_{1}", static_cast<int>(eAchieveType::Mission), _nowSelectType))));
	const int before = _missionDic.empty() ? 0 : Shown().front()->AchieveSlot - 1; // of other tabs, which it counts, too
	// Capped at the goal, so that the test for equality below also holds for a count that has gone
	// past it.
	const int done = std::min(GetAchieveCurrentValue(info, *row, true), row->ClearValue);
	kClaimBtn->SetActive(done == row->ClearValue && !kProgressRewardListSlot->IsRewarded);
	// For a tab that begins at slot 6, `before` is 5: a count of 8 towards 10 is shown as 3 and 5.
	// The max keeps a tab that is still ahead from showing a negative count.
	kProgressValueLabel->SetText(Text("Mission_Done", std::max(done - before, 0), row->ClearValue - before));
	// The last row of the last tab ends the sequence. If its slot is 20, all is done from step 21
	// on, and the box then keeps its full opacity although its reward is taken.
	const bool isAllDone = !_missionDic.empty() && _missionDic.rbegin()->second.back()->AchieveSlot < CurrentStep();
	if (isAllDone && kProgressRewardListSlot->IsRewarded)
		kProgressNameLabel->SetText(Text("Mission_AllDone"));
	kRewardOpacity->SetAlpha(kProgressRewardListSlot->IsRewarded && !isAllDone ? 0.5f : 1);
}

void UIMissionPopup::OnCallBack_Tab(int subType)
{
	// The exchange hands back the tab shown before, so a tap on the same tab ends here and keeps
	// the scroll position.
	if (std::exchange(_nowSelectType, subType) == subType)
		return;
	RenewalFromStart();
}

/// The current mission if it waits to be claimed, else null.
const AchieveRow* UIMissionPopup::FindDone()
{
	const GameInfo& info = GameInfo::Instance();
	for (const auto& [subType, rows] : _missionDic)
		for (const AchieveRow* row : rows)
			if (AchieveClearData(info, *row).Status == AchieveClearData::eStatus::CanGetReward)
				return row;
	return nullptr;
}

/// Each begins when the one before it is claimed, and may have been done long ago. The reward for all of a page comes with them.
Task UIMissionPopup::ClaimAllDone()
{
	std::vector<RewardData> rewards;
	int claimed = 0;
	while (const AchieveRow* row = FindDone())
	{
		// Each round has to find a higher slot than the one just claimed. Without this stop, a
		// step that does not advance would be claimed again without end.
		if (row->AchieveSlot <= claimed || // the server has not gone on
			!IsCheckLimit(GameInfo::Instance(), row->RewardType, row->RewardIndex, row->RewardValue, true))
			break;
		claimed = row->AchieveSlot;
		const bool isPaid = co_await CollectAchieves(std::vector(1, row->ID), rewards);
		if (!isPaid)
			break;
	}
	// Reached even if a claim above failed or did not fit, and a failure here ends just this loop:
	// whatever was collected is still shown below.
	for (const auto& [subType, missions] : _missionDic)
		if (const AchieveRow* page = GameInfo::Instance().GameTable->FindAchieve(eAchieveType::Mission_Progress, subType))
			if (const std::vector<int> ids = GetAchieveRewardIdList(GameInfo::Instance(), page->GroupID); !ids.empty())
			{
				const bool isPaid = co_await CollectAchieves(ids, rewards);
				if (!isPaid)
					break;
			}
	// ShowClaimedRewards reads this list, which CollectAchieves has emptied after each claim.
	GameInfo::Notes().RewardList = std::move(rewards);
	co_await ShowClaimedRewards();
}

void UIMissionPopup::OnClick_Completion()
{
	StartTask(ClaimAchieves(GetAchieveRewardIdList(GameInfo::Instance(), kProgressRewardListSlot->AchiveData->GroupID)));
}
