/// A department's page with its work slots, the work time of all slots, and the overview of the cheering decks.
#pragma once

#include "engine/widget/Slider.h"
#include "game/screens/FComponent.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/common/widgets/StatUnits.h"
#include "game/ui/school/departments/DepartmentSlots.h"

// The page of a single department: its level, its boost, what the next level brings, and its work
// slots.
class UISchoolDepartmentPopup : public FComponent
{
	FIELDS(UISchoolDepartmentPopup, kBGTex, kBuildingTex, kIconSpr, kNameLabel, kLevelLabel, kDepartmentGauge, kBoostObj,
		kBoostSpr, kBoostOnObj, kBoostOffObj, kBoostTimeLabel, kBoostSponsorLabel, kNextLevelObj, kLevelInfoUnit,
		kMaxSlotInfoUnit, kMaxTimeInfoUnit, kDescLabel, kScrollView, kGrid, kSlotList)
	OPERATIONS(UISchoolDepartmentPopup, OnClick_Boost)

public:
	// Has to come before the redraw, since the type decides the pictures, the slots and the boost
	// that are shown.
	void SetData(eDepartmentType type) { _type = type; }

	void InitComponent() override { _isRefreshScroll = true; }
	void ReEnable() override;
	void Renewal() override;

protected:
	// Ends the refresh task, which would otherwise loop on.
	void OnDeactivated() override { _timer.Cancel(); }

private:
	void ShowBoost();
	// The slots are only read during the call and are not kept.
	void ShowGrowth(const DepartmentData& department, std::span<const SchoolDepartmentSlotRow* const> slots);
	Task RefreshEverySecond();
	void OnClick_Boost();

	Picture *kBGTex = nullptr, *kBuildingTex = nullptr;
	Sprite *kIconSpr = nullptr, *kBoostSpr = nullptr;
	Label *kNameLabel = nullptr, *kLevelLabel = nullptr, *kBoostTimeLabel = nullptr, *kBoostSponsorLabel = nullptr,
		  *kDescLabel = nullptr;
	UIGaugeUnit* kDepartmentGauge = nullptr;
	Object *kBoostObj = nullptr, *kBoostOnObj = nullptr, *kBoostOffObj = nullptr, *kNextLevelObj = nullptr;
	UITwoLabelUnit *kLevelInfoUnit = nullptr, *kMaxSlotInfoUnit = nullptr, *kMaxTimeInfoUnit = nullptr;
	ScrollView* kScrollView = nullptr;
	Grid* kGrid = nullptr;
	std::vector<UISchoolDepartmentSlot*> kSlotList;
	eDepartmentType _type = eDepartmentType::Physical;
	// Set on opening, so that only the first redraw resets the scroll position.
	bool _isRefreshScroll = false;
	// Holds the one task that refreshes the rows' timers.
	TaskSlot _timer;
};

// Picks a work level, shows the time that goes with it, and applies it to idle slots on
// confirmation.
class UISchoolDepartmentTimeSetPopup : public FComponent
{
	FIELDS(UISchoolDepartmentTimeSetPopup, kTimeLabel, kLevelSlider, kMinusBtn, kPlusBtn, kMinBtn, kMaxBtn)
	OPERATIONS(
		UISchoolDepartmentTimeSetPopup, OnCallBack_Slide, OnClick_Minus, OnClick_Plus, OnClick_Min, OnClick_Max, OnClick_TimeSet)

public:
	void InitComponent() override;
	void Renewal() override;

private:
	// Takes levels outside the range, because the redraw clamps them: plus at a maximum of 5 asks
	// for 6 and ends at 5.
	void Select(int level) { _selLevel = level, Renewal(); }
	void OnCallBack_Slide();
	void OnClick_Minus() { Select(_selLevel - 1); }
	void OnClick_Plus() { Select(_selLevel + 1); }
	void OnClick_Min() { Select(1); }
	void OnClick_Max() { Select(_maxLevel); }
	void OnClick_TimeSet();

	Label* kTimeLabel = nullptr;
	Slider* kLevelSlider = nullptr;
	Button *kMinusBtn = nullptr, *kPlusBtn = nullptr, *kMinBtn = nullptr, *kMaxBtn = nullptr;
	// After a redraw, 1 <= _selLevel <= _maxLevel holds. The maximum is set on opening and stays
	// fixed while the popup is used.
	int _selLevel = 1, _maxLevel = 1;
};

// Shows the levels of three departments, the total of the department levels, and each deck's bonus
// against its maximum.
class UISchoolPlanningPopup : public FComponent
{
	FIELDS(UISchoolPlanningPopup, kPhysicalLevelLabel, kResearchLevelLabel, kCheeringLevelLabel, kPlanningLevelLabel,
		kStatsGaugeList, kStatsLabelList, kPlanningSlotList)

public:
	void Renewal() override;

private:
	Label *kPhysicalLevelLabel = nullptr, *kResearchLevelLabel = nullptr, *kCheeringLevelLabel = nullptr;
	Label* kPlanningLevelLabel = nullptr;
	// This list and the two below run in parallel: the same index means the same deck.
	std::vector<UIGaugeUnit*> kStatsGaugeList;
	std::vector<Label*> kStatsLabelList;
	std::vector<UISchoolPlanningSlot*> kPlanningSlotList;
};
