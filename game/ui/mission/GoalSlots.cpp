/*
 * Fills the rows that show a goal with its count and reward, and sends the claims for achievement
 * ids. A row does not claim anything itself: its button reports through the callback, and the
 * popup that owns the row starts the claim. ClaimAchieves sends the ids and shows the rewards
 * right after, while CollectAchieves moves the rewards of one answer into the caller's list, so
 * that several claims can end in one popup. Both ways meet in GameInfo's RewardList, which a
 * collecting caller has to fill again before it calls ShowClaimedRewards.
 */
#include "game/ui/mission/GoalSlots.h"

#include "game/base/Formats.h"
#include "game/base/Utility.h"
#include "game/requests/ProgressRequests.h"
#include "game/rules/Achievements.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/mission/UIProgressRewardListSlot.h"
#include "game/ui/shop/ShopSlots.h"
#include "game/ui/shop/Shopping.h"

bool IsClaimable(const AchieveGroupData& mission)
{
	return !mission.bReward && mission.CurrentValue >= mission.TableData->ClearValue;
}

std::vector<int> GetClaimableIds(const GameInfo& info, std::span<const AchieveGroupData> missions, size_t most)
{
	std::vector<int> ids;
	for (const AchieveGroupData& mission : missions)
	{
		if (!IsClaimable(mission))
			continue;
		const AchieveRow& row = *mission.TableData;
		// Checked for claimable missions beyond `most` as well: with room for one and two waiting,
		// a second reward that does not fit still empties the whole answer.
		if (!IsCheckLimit(info, row.RewardType, row.RewardIndex, row.RewardValue, true))
			return {};
		if (ids.size() < most)
			ids.push_back(row.ID);
	}
	return ids;
}

Task ClaimAchieves(std::vector<int> ids)
{
	if (ids.empty())
		co_return;
	const Reply reply = co_await Send_ReqAchieveRwdTake(ids);
	if (reply)
		co_await ShowClaimedRewards();
}

TaskOf<bool> CollectAchieves(std::vector<int> ids, std::vector<RewardData>& rewards)
{
	const Reply reply = co_await Send_ReqAchieveRwdTake(ids);
	if (!reply)
		co_return false;
	// The exchange empties the shared list, so these rewards cannot be added a second time after
	// the next claim.
	const std::vector<RewardData> next = std::exchange(GameInfo::Notes().RewardList, {});
	rewards.insert(rewards.end(), next.begin(), next.end());
	co_return true;
}

Task ShowClaimedRewards(std::string descKey)
{
	co_await ItemPurchaseAsyncTask();
	FManager& manager = FManager::Instance();
	if (!GameInfo::Instance().RewardList.empty())
		manager.ShowUI<UIRewardGetPopup>([descKey](UIRewardGetPopup& popup) { popup.SetDesc(descKey); });
}

void ShowProgress(UIGaugeUnit& gauge, int current, int goal)
{
	// The inner max keeps the upper bound from falling below 0, which std::clamp does not allow. A
	// count of 7 for a goal of 5 is shown as 5 of 5.
	const int done = std::clamp(current, 0, std::max(goal, 0));
	gauge.InitGaugeUnit(
		Division(static_cast<float>(done), static_cast<float>(goal)), GetCurrentMaxString(GameInfo::Instance(), done, goal));
}

void GoalSlot::UpdateSlot(const AchieveGroupData& mission, Callback callBack)
{
	ShowGoal(*mission.TableData, mission.CurrentValue, mission.bReward, std::move(callBack));
}

void GoalSlot::ShowGoal(const AchieveRow& row, int current, bool isRewarded, Callback callBack)
{
	const GameInfo& info = GameInfo::Instance();
	// Kept as a pointer for both buttons, so the row has to outlive its display here.
	_tableData = &row;
	_callBack = std::move(callBack);
	kDescLabel->SetText(GetAchieveDesc(info, row));
	ShowProgress(*kGaugeUnit, current, row.ClearValue);
	ShowRewards(kRewardList, GetContents(info, RewardData(row.RewardType, row.RewardIndex, row.RewardValue)));
	kRewardGrid->Reposition();
	// Exactly one of the three shows: 3 of 5 gives the move button, 5 of 5 the get button, and a
	// rewarded goal the mark, whatever its count.
	kCompleteObj->SetActive(isRewarded);
	::SetActive(kGetBtn, !isRewarded && current >= row.ClearValue);
	::SetActive(kMoveBtn, !isRewarded && current < row.ClearValue);
}

void GoalSlot::OnClick_Move()
{
	if (LobbyUIManager* lobby = LobbyUIManager::Instance())
		lobby->DirectMoveUI(_tableData->AcquisitionID);
}

void UIQuestListSlot::UpdateSlot(const AchieveGroupData& quest, Callback callBack)
{
	GoalSlot::UpdateSlot(quest, std::move(callBack));
	SetLabel_IsNullOrEmpty(kNameLabel, quest.TableData->Name);
}

void UIPassMissionListSlot::UpdateSlot(const AchieveGroupData& mission, Callback callBack)
{
	GoalSlot::UpdateSlot(mission, std::move(callBack));
	kExpLabel->SetText(ToCount(mission.TableData->PassExp));
}

void UIMissionListSlot::UpdateSlot(const AchieveRow& row, bool isLast, Callback callBack)
{
	using enum AchieveClearData::eStatus;
	const AchieveClearData state(GameInfo::Instance(), row);
	// GetReward counts as already rewarded, while CanGetReward still waits for the claim.
	ShowGoal(row, state.CurrentValue, state.Status == GetReward, std::move(callBack));
	kNumberLabel->SetText(Format("{0:D2}", row.AchieveSlot));
	kNowObj->SetActive(state.Status == CurrentStep || state.Status == CanGetReward);
	kArrowObj->SetActive(!isLast);
	kLockObj->SetActive(state.Status == Lock);
	// Has to follow ShowGoal, which picks a button from the count alone and knows nothing of
	// locks.
	if (state.Status == Lock)
		Hide(kGetBtn, kMoveBtn);
}

void UIProgressRewardListSlot::UpdateSlot(const AchieveRow& row, Callback callBack)
{
	const GameInfo& info = GameInfo::Instance();
	AchiveData = &row;
	// Step is the first slot not yet rewarded: at Step 3, slot 2 is rewarded and slot 3 is not.
	IsRewarded = row.AchieveSlot < info.GetAchieveStepData(row.GroupID).Step;
	const bool isWaiting = !IsRewarded && IsClearAchieve(info, row);
	kItemListSlot->UpdateSlot(0, row.RewardType, row.RewardIndex, row.RewardValue);
	kNeedLabel->SetText(ToCount(row.ClearValue));
	kCheckObj->SetActive(IsRewarded);
	kEffectObj->SetActive(isWaiting);
	if (isWaiting)
		kItemListSlot->SetCallBack([this, callBack](UIItemListSlot&) { Notify(callBack, *this); });
}
