/// The guided missions: one sequence, done one at a time and cut into tabs, each of which ends with a reward of its own.
#pragma once

#include "game/screens/FComponent.h"
#include "game/screens/FList.h"

#include <map>

class UIProgressRewardListSlot;
struct AchieveRow;

class UIMissionPopup : public FComponent
{
	FIELDS(UIMissionPopup, kMissionTabFList, kMissionFList, kRewardOpacity, kProgressRewardListSlot, kProgressNameLabel,
		kProgressValueLabel, kClaimBtn)
	OPERATIONS(UIMissionPopup, OnClick_Completion)

public:
	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnAwake() override;

private:
	using Missions = std::vector<const AchieveRow*>;

	/// Turns to the tab of the current mission, or to the last one when all are done.
	void FollowStep();
	const Missions& Shown() { return _missionDic[_nowSelectType]; }
	void ShowCompletion();
	void OnCallBack_Tab(int subType);
	const AchieveRow* FindDone();
	Task ClaimAllDone();
	void OnClick_Completion();

	FList *kMissionTabFList = nullptr, *kMissionFList = nullptr;
	Widget* kRewardOpacity = nullptr;
	UIProgressRewardListSlot* kProgressRewardListSlot = nullptr;
	Label *kProgressNameLabel = nullptr, *kProgressValueLabel = nullptr;
	Object* kClaimBtn = nullptr; // beside the slot: the whole box asks to be tapped

	std::map<int, Missions> _missionDic; // by sub type, which is the tab
	int _step = 0;                       // that the screen has followed last
	int _currentPlayType = 0;
	int _nowSelectType = 0;
};
