/// Widgets that show a growth step: a material slot, changed stats and stars, and the sliding experience gauge.
#pragma once

#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/common/widgets/StatUnits.h"
#include "game/ui/slots/UIItemListSlot.h"

class Button;

/// A place for a material, or a row of the material list. Template: Slot/UnitMaterialSlot, 96 x 96.
class UIUnitMaterialSlot : public FSlot
{
	FIELDS(UIUnitMaterialSlot, kItemListSlot, kButton, kAddObj, kNoneObj, kMinusObj, kCheckSpr)
	OPERATIONS(UIUnitMaterialSlot, OnClick_Center, OnClick_Minus)

public:
	using Callback = std::function<void(const MaterialSlotData&)>;

	/// Clears the callbacks.
	void UpdateSlot(eMaterialSlotType type, int index, const MaterialSlotData& data = {});
	void SetCallBack(Callback center, Callback minus = {});
	void SetWarning(bool isOn);
	void PlayTween();
	void OnClick_Center() { Notify(_centerCallBack, MaterialSlotData(_selMatData)); }
	void OnClick_Minus() { Notify(_minusCallBack, MaterialSlotData(_selMatData)); }

private:
	void ShowMaterial(eMaterialSlotType type, int index);

	UIItemListSlot* kItemListSlot = nullptr;
	Button* kButton = nullptr;
	Object *kAddObj = nullptr, *kNoneObj = nullptr, *kMinusObj = nullptr, *kCheckSpr = nullptr;
	MaterialSlotData _selMatData;
	Callback _centerCallBack, _minusCallBack;
};

/// Rows of old value, arrow and new value. Template: UI/Growth/StatChanges.
class UIStatChangesUnit : public FUnit
{
	FIELDS(UIStatChangesUnit, kStatUnitList, kStatUpDownList, showsLevel)

public:
	/// Leads with the level, except for an evolution. A grade-up also shows the level cap.
	void Show(const UnitData& before, const UnitData& after);

private:
	std::vector<UIStatsUnit*> kStatUnitList;
	std::vector<UIUpDownLabelUnit*> kStatUpDownList; // one inside each row
	bool showsLevel = true;                          // false where it stands large beside the rows
};

/// A unit's stars before and after, with a highlight on the new one. Template: UI/Growth/StarChange.
class UIStarChangeUnit : public FUnit
{
	FIELDS(UIStarChangeUnit, kBeforeRareUnit, kAfterRareUnit, kEffectSpr)

public:
	void Show(const UnitData& before, const UnitData& after);

private:
	UIRareUnit *kBeforeRareUnit = nullptr, *kAfterRareUnit = nullptr;
	Object* kEffectSpr = nullptr;
};

/// The unit's progress within its level; full at the level cap.
void ShowUnitExp(UIGaugeUnit& gauge, const UnitData& unit);

/// Slides the UIGaugeUnit on its object across level boundaries.
class UIExpSlideUnit : public FUnit
{
	COMPONENT(UIExpSlideUnit)

public:
	/// From where it stands to the experience that the chosen materials would give.
	void Preview(const UnitData& unit, int targetExp) { _slide.Start(SlidePreview(unit, targetExp)); }
	/// From the experience before a level-up to that after it.
	TaskHandle PlayLevelUp(const UnitData& before, const UnitData& after) { return _slide.Start(SlideLevelUp(before, after)); }
	void Stop() { _slide.Cancel(); }
	/// The next preview starts at the unit's own experience.
	void Forget() { _shownUID = 0; }

private:
	void OnDeactivated() override { Stop(); }
	Task SlidePreview(UnitData unit, int targetExp);
	Task SlideLevelUp(UnitData before, UnitData after);
	UIGaugeUnit& Gauge() const { return *Owner().Find<UIGaugeUnit>(); }

	int64_t _shownUID = 0;
	float _cashedGaugeExpValue = 0;
	TaskSlot _slide;
};
