/// The missions of the whole school, which its officers claim, and the player's own track of school point rewards.
#pragma once

#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/state/SchoolData.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/mission/UIProgressRewardListSlot.h"

// A row for one school mission, with its progress and a button to go there or to claim.
class UISchoolMissionListSlot : public FSlot
{
	FIELDS(UISchoolMissionListSlot, kNumberLabel, kDescLabel, kGaugeUnit, kGaugeLabel, kMoveBtn, kGetBtn, kClearObj)
	OPERATIONS(UISchoolMissionListSlot, OnClick_MoveBtn, OnClick_GetBtn)

public:
	void UpdateSlot(int index, const SchoolAchieveGroupData& mission);

private:
	void OnClick_MoveBtn();
	void OnClick_GetBtn();

	Label *kNumberLabel = nullptr, *kDescLabel = nullptr, *kGaugeLabel = nullptr;
	UIGaugeUnit* kGaugeUnit = nullptr;
	Object *kMoveBtn = nullptr, *kGetBtn = nullptr, *kClearObj = nullptr;
	// A copy, so the move button does not depend on the page's list, which is rebuilt on each
	// redraw.
	SchoolAchieveGroupData _data;
};

class UISchoolMissionPopup : public FComponent
{
	FIELDS(UISchoolMissionPopup, kRewardLabel, kRewardList, kGaugeUnit, kMissionFList, kEmptyObj)

public:
	Task WaitShowCheck() override;
	void InitComponent() override { _bInit = true; }
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	// Claims every step that is due, not just the tapped one.
	void OnCallback_GetReward();

	Label* kRewardLabel = nullptr;
	std::vector<UIProgressRewardListSlot*> kRewardList;
	UIGaugeUnit* kGaugeUnit = nullptr;
	FList* kMissionFList = nullptr;
	Object* kEmptyObj = nullptr;
	// The missions left after filtering, in the order the list shows them.
	std::vector<SchoolAchieveGroupData> _achieveDataList;
	// The steps of the player's own track, fetched once on awake.
	std::vector<const AchieveRow*> _personalAchieveList;
	// Set on opening and cleared by the first redraw.
	bool _bInit = false;
};
