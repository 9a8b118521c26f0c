/// The widgets of disposition research: a road of steps, and the panel that explains and buys one step.
#pragma once

#include "game/screens/Screen.h"
#include "game/ui/common/widgets/PriceUnits.h"
#include "game/ui/common/widgets/StatUnits.h"
#include "game/ui/common/widgets/UIFlashUnit.h"
#include "game/ui/slots/UIItemListSlot.h"

#include <optional>

/// A step's button, with the piece of road that leads to it.
class UIDispositionStepUnit : public FUnit
{
	FIELDS(UIDispositionStepUnit, kLevelLabel, kNextSpr, kCompSpr, kSelSpr, kRoadCompSpr, kEffect)
	OPERATIONS(UIDispositionStepUnit, OnClick_Slot)

public:
	void UpdateSlot(int level, int reached, bool isSelect, std::function<void()> callback);
	Task PlayLVUpEffect();

private:
	void OnClick_Slot() { Notify(_callback); }

	Label* kLevelLabel = nullptr;
	Object *kNextSpr = nullptr, *kCompSpr = nullptr, *kSelSpr = nullptr, *kRoadCompSpr = nullptr;
	UIFlashUnit* kEffect = nullptr;

	std::function<void()> _callback;
};

/// As many steps as the table has. Template: Widget/DispositionRoad.
class UIDispositionRoadUnit : public FUnit
{
	FIELDS(UIDispositionRoadUnit, kBtnObjArr, spacing)

public:
	using Callback = std::function<void(eDispositionOptSlot road, int level)>;

	void Init(eUnitDispositionType type, eDispositionOptSlot optType, Callback btnCallback);
	/// -1 selects nothing.
	void Refresh(int selLevel);
	Task PlayLVUpEffect(int level);
	float GetRoadBtnPosX(int level) const { return static_cast<float>(level) * spacing; }

private:
	std::vector<UIDispositionStepUnit*> kBtnObjArr;
	float spacing = 112;

	eUnitDispositionType _type = eUnitDispositionType::NONE;
	eDispositionOptSlot _optType = eDispositionOptSlot::NONE;
	Callback _btnCallback;
};

/// What a road has given so far. Template: Widget/DispositionTotal.
class UIDispositionTotalUnit : public FUnit
{
	FIELDS(UIDispositionTotalUnit, kLevelLabel, kStatList, kNoneObj)

public:
	void SetUnit(eUnitDispositionType type, eDispositionOptSlot optType);

private:
	Label* kLevelLabel = nullptr;
	std::vector<UITwoLabelUnit*> kStatList;
	Object* kNoneObj = nullptr;
};

/// One step's bonuses and costs. It sends the request itself.
class UIDispositionDetailUnit : public FUnit
{
	FIELDS(UIDispositionDetailUnit, kOptSlotSpr, kNameLabel, kApplyEffectList, kMaterialObj, kMaterialItemList, kMaxUpLabel,
		kUpgradeBtn, kPriceUnit)
	OPERATIONS(UIDispositionDetailUnit, OnClick_LevelUp)

public:
	/// The callback runs when the step has been bought.
	/// The callback learns how many steps were taken.
	void SetUnit(eUnitDispositionType type, eDispositionOptSlot optType, int selLevel, std::function<void(int)> levelUpCallBack);

private:
	Task OnClick_LevelUp();

	Sprite* kOptSlotSpr = nullptr;
	Label* kNameLabel = nullptr;
	std::vector<UITwoLabelUnit*> kApplyEffectList;
	Object *kMaterialObj = nullptr, *kMaxUpLabel = nullptr;
	std::vector<UIItemListSlot*> kMaterialItemList;
	Button* kUpgradeBtn = nullptr;
	UIPriceUnit* kPriceUnit = nullptr;

	const UnitDispositionStatRow* _tableData = nullptr;
	std::optional<ItemReqListRow> _wayCost; // up to the selected step
	std::function<void(int)> _levelUpCallBack;
};
