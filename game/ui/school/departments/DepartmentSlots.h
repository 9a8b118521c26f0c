/// The rows of the department screens: conditions, seats, work slots and cheering decks.
#pragma once

#include "engine/widget/Button.h"
#include "game/state/DepartmentData.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UIItemListSlot.h"

class TweenAlpha;

/// One condition of a work: a weekday, an element or a rarity. Template: Slot/School/Condition.
class UIDepartmentCondiUnit : public FUnit
{
	FIELDS(UIDepartmentCondiUnit, kRoot, kIconSpr, kLabel, kCheck, normalColor, dimdColor)

public:
	/// Other kinds of condition show nothing.
	void UpdateSlot(const DepartmentConditionData& data);
	/// Whether the line-up meets it.
	void SetSelect(bool isSelect);

private:
	Object *kRoot = nullptr, *kCheck = nullptr;
	Sprite* kIconSpr = nullptr;
	Label* kLabel = nullptr;
	Color normalColor, dimdColor;
	eDepartmentCondiType _type = eDepartmentCondiType::NONE;
};

/// A seat of a line-up. Template: Slot/School/Seat, 96 x 96.
class UIDepartmentUnitSlot : public FSlot
{
	FIELDS(UIDepartmentUnitSlot, kCharSlot, kEffectSpr, kLockObj, kLockLabel)

public:
	void UpdateSlot(int index, const UnitRef& unit, UICharListSlot::OnClickSlotCallBack callBack);
	/// A seat of a cheering deck: locked below `reqLevel`, and glowing in the colour of its unit's element.
	void UpdateSlot_Planning(
		int index, int totalLevel, int reqLevel, const UnitRef& unit, UICharListSlot::OnClickSlotCallBack callBack);
	void PlayTween();

private:
	UICharListSlot* kCharSlot = nullptr;
	Sprite* kEffectSpr = nullptr;
	Object* kLockObj = nullptr;
	Label* kLockLabel = nullptr;
};

/// One lamp for each element, lit while a unit of the line-up has it. Template: Slot/School/AttributeLamps.
class UIAttributeLampsUnit : public FUnit
{
	FIELDS(UIAttributeLampsUnit, kAttrEffList, kAttrLockList)

public:
	void UpdateUnit(std::span<const UnitRef> units);

private:
	std::vector<Object*> kAttrEffList, kAttrLockList;
};

/// A work slot, which is opened, set up, cancelled and collected here. Template: Slot/School/DepartmentSlot.
class UISchoolDepartmentSlot : public FSlot
{
	FIELDS(UISchoolDepartmentSlot, kTitleLabel, kCondiUnitList, kCharSlotList, kRewardSlotList, kRewardInfoBtn, kTimeLabel,
		kTimeBtnRoot, kMinusBtn, kPlusBtn, kTeamSetBtn, kCancelBtn, kReciveBtn, kLockObj, kOpenBtn, kReqLevelLabel,
		kOpenGoodsUnit, normalColor, progressColor, completeColor)
	OPERATIONS(UISchoolDepartmentSlot, OnClick_Minus, OnClick_Plus, OnClick_TeamSet, OnClick_RewardInfo, OnClick_OpenBtn,
		OnClick_Cancel, OnClick_Recive)

public:
	/// From the start with the work that was done last; otherwise the player's choice stays while the slot waits.
	void UpdateSlot(int index, const DepartmentData& department, const SchoolDepartmentSlotRow& row, bool isFromStart);
	void RefreshTimer();

private:
	void Refresh();
	void SetRewardSlot();
	void SetState();
	void ShowLock();
	const ItemReqListRow* OpeningCost() const;
	void OnClick_Minus() { _selLevel--, Refresh(); }
	void OnClick_Plus() { _selLevel++, Refresh(); }
	void OnClick_TeamSet();
	void OnClick_RewardInfo();
	void OnClick_OpenBtn();
	void OnClick_Cancel();
	void OnClick_Recive();

	Label *kTitleLabel = nullptr, *kTimeLabel = nullptr, *kReqLevelLabel = nullptr;
	std::vector<UIDepartmentCondiUnit*> kCondiUnitList;
	std::vector<UICharListSlot*> kCharSlotList;
	std::vector<UIItemListSlot*> kRewardSlotList;
	Object *kRewardInfoBtn = nullptr, *kTimeBtnRoot = nullptr, *kLockObj = nullptr, *kOpenBtn = nullptr;
	Object *kTeamSetBtn = nullptr, *kCancelBtn = nullptr, *kReciveBtn = nullptr;
	Button *kMinusBtn = nullptr, *kPlusBtn = nullptr;
	UIGoodsUnit* kOpenGoodsUnit = nullptr;
	Color normalColor, progressColor, completeColor;

	int _index = 0;
	DepartmentData _data;
	const SchoolDepartmentSlotRow* _slotTableData = nullptr;
	const SchoolDepartmentPlayRow *_playTableData = nullptr, *_lastPlay = nullptr;
	DepartmentSlotRef _slotData; // null while it is locked
	eDepartmentState _state = eDepartmentState::Lock;
	int _selLevel = 1;
	TaskSlot _ending;
};

/// One cheering deck. Template: Slot/School/PlanningSlot.
class UISchoolPlanningSlot : public FSlot
{
	FIELDS(UISchoolPlanningSlot, kIconSpr, kNameLabel, kUnitSlotList, kLamps)

public:
	void UpdateSlot(const SchoolCheeringSlotRow& row, int totalLevel);

private:
	Sprite* kIconSpr = nullptr;
	Label* kNameLabel = nullptr;
	std::vector<UIDepartmentUnitSlot*> kUnitSlotList;
	UIAttributeLampsUnit* kLamps = nullptr;
};

/// The stat that a cheering deck raises, by its OptSlot.
const std::string& GetCheeringStatName(int optSlot);
/// Collects or cancels the work of these slots, and shows the experience and then the rewards.
Task EndDepartmentWork(std::vector<DepartmentSlotData> slots);
