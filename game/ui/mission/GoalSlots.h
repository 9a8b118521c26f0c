/// Rows that show the progress towards a goal and its reward: quests, missions, and the missions of passes and events.
#pragma once

#include "game/state/AchieveData.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/slots/UIItemListSlot.h"

/// Reached, and not yet rewarded.
bool IsClaimable(const AchieveGroupData& mission);
/// The first `most` that can be claimed. None if one of their rewards does not fit; the player has been told.
std::vector<int> GetClaimableIds(const GameInfo& info, std::span<const AchieveGroupData> missions, size_t most = SIZE_MAX);
/// Claims Achieve rows, lets new units introduce themselves and shows the rewards. Nothing for no ids.
Task ClaimAchieves(std::vector<int> ids);
/// Claims Achieve rows and adds what they give to the rewards, which are shown together in the end. False if it failed.
TaskOf<bool> CollectAchieves(std::vector<int> ids, std::vector<RewardData>& rewards);
/// After an answer that has filled GameInfo::RewardList: the same without the claim. `descKey` is a line for the reward popup.
Task ShowClaimedRewards(std::string descKey = {});
/// "3/5", with the bar.
void ShowProgress(UIGaugeUnit& gauge, int current, int goal);

/// Template: Slot/GoalSlot, 784 x 104.
class GoalSlot : public FSlot
{
	FIELDS(GoalSlot, kDescLabel, kGaugeUnit, kRewardGrid, kRewardList, kGetBtn, kMoveBtn, kCompleteObj)
	OPERATIONS(GoalSlot, OnClick_GetBtn, OnClick_Move)

public:
	/// Gets the row whose reward is asked for. The owner claims it.
	using Callback = std::function<void(const AchieveRow&)>;

	void UpdateSlot(const AchieveGroupData& mission, Callback callBack);

protected:
	void ShowGoal(const AchieveRow& row, int current, bool isRewarded, Callback callBack);

	UIGaugeUnit* kGaugeUnit = nullptr;
	Button *kGetBtn = nullptr, *kMoveBtn = nullptr;
	Grid* kRewardGrid = nullptr;

private:
	void OnClick_GetBtn() { Notify(_callBack, *_tableData); }
	void OnClick_Move();

	Label* kDescLabel = nullptr;
	std::vector<UIItemListSlot*> kRewardList;
	Object* kCompleteObj = nullptr;
	const AchieveRow* _tableData = nullptr;
	Callback _callBack;
};

class UIEventMissionListSlot : public GoalSlot
{
	COMPONENT(UIEventMissionListSlot)
};

class UIQuestListSlot : public GoalSlot
{
	FIELDS(UIQuestListSlot, kNameLabel)

public:
	void UpdateSlot(const AchieveGroupData& quest, Callback callBack);

private:
	Label* kNameLabel = nullptr;
};

/// Shows the pass experience that it gives in place of rewards.
class UIPassMissionListSlot : public GoalSlot
{
	FIELDS(UIPassMissionListSlot, kExpLabel, kTimeLabel)

public:
	void UpdateSlot(const AchieveGroupData& mission, Callback callBack);
	void UpdateTime(std::string_view text) { kTimeLabel->SetText(text); }

private:
	Label *kExpLabel = nullptr, *kTimeLabel = nullptr;
};

/// One step of the guided missions.
class UIMissionListSlot : public GoalSlot
{
	FIELDS(UIMissionListSlot, kNumberLabel, kNowObj, kArrowObj, kLockObj)

public:
	void UpdateSlot(const AchieveRow& row, bool isLast, Callback callBack);

private:
	Label* kNumberLabel = nullptr;
	Object *kNowObj = nullptr, *kArrowObj = nullptr, *kLockObj = nullptr;
};
