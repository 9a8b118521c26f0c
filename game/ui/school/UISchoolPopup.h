/// The school map: a campus with a building for each department, and the two bulk operations on their work.
#pragma once

#include "game/screens/FComponent.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/school/emblem/EmblemSlots.h"

struct DepartmentData;
struct DepartmentSlotData;

/// One work slot on the map: locked, to be opened, free, counting down or finished. Template: Slot/School/Activity.
class UISchoolDepartmentActivityUnit : public FUnit
{
	FIELDS(UISchoolDepartmentActivityUnit, kTimeLabel, kFinishSpr, kPlusSpr, kLockSpr, kOpenObj, finishColor)

public:
	/// Null for a slot that has not been opened.
	void UpdateSlot(const DepartmentSlotData* data, bool canOpen);

private:
	Label* kTimeLabel = nullptr;
	Object *kFinishSpr = nullptr, *kPlusSpr = nullptr, *kLockSpr = nullptr, *kOpenObj = nullptr;
	Color finishColor;
};

/// A department's building. Template: Slot/School/MapSlot.
class UISchoolMapSlot : public FSlot
{
	FIELDS(UISchoolMapSlot, kLevelLabel, kNoticeObj, kActivityList, kBoostObj, kBoostLabel)
	OPERATIONS(UISchoolMapSlot, OnClick_Slot)

public:
	void UpdateSlot_Department(const DepartmentData& data);
	void RefreshActivity();

private:
	void OnClick_Slot();

	Label *kLevelLabel = nullptr, *kBoostLabel = nullptr;
	std::vector<UISchoolDepartmentActivityUnit*> kActivityList;
	Object *kNoticeObj = nullptr, *kBoostObj = nullptr;
	eDepartmentType _type = eDepartmentType::NONE;
	std::vector<std::shared_ptr<const DepartmentSlotData>> _slotList;
	size_t _reachedCount = 0; // slots that the department's level allows
};

class UISchoolPopup : public FComponent
{
	FIELDS(UISchoolPopup, kLock, kBGSpr, kRankLabel, kNameLabel, kSchoolGaugeUnit, kSchoolMarkSlot, kSchoolNoticeObj,
		kMapListSlot, kWorkObj, kTimeSetBtn, kAllRestartBtn, kAllCompleteBtn, kFindClubBtn)
	OPERATIONS(UISchoolPopup, OnClick_ClubInfo, OnClick_FindClub, OnClick_Planning, OnClick_TimeSet, OnClick_AllComplete,
		OnClick_AllRestart)

public:
	Task WaitShowCheck() override;
	void InitComponent() override { CheckDropClub(); }
	void ReEnable() override;
	void Renewal() override;

	void OnClick_ClubInfo();
	void OnClick_FindClub();

protected:
	void OnDeactivated() override { _timer.Cancel(); }

private:
	void CheckDropClub();
	Task RefreshEverySecond();
	void ShowWork();
	void OnClick_Planning();
	void OnClick_TimeSet();
	void OnClick_AllComplete();
	void OnClick_AllRestart();

	Object *kLock = nullptr, *kBGSpr = nullptr, *kSchoolNoticeObj = nullptr;
	Object *kWorkObj = nullptr, *kFindClubBtn = nullptr; // the next step with a club, and without
	Button *kTimeSetBtn = nullptr, *kAllRestartBtn = nullptr, *kAllCompleteBtn = nullptr;
	Label *kRankLabel = nullptr, *kNameLabel = nullptr;
	UIGaugeUnit* kSchoolGaugeUnit = nullptr;
	UISchoolMarkListSlot* kSchoolMarkSlot = nullptr;
	std::vector<UISchoolMapSlot*> kMapListSlot; // from eDepartmentType::Physical on
	TaskSlot _timer, _collecting;
};
