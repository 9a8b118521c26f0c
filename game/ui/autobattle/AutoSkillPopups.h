/// How a deck fights by itself: which skills each unit prefers or spares, and which enemies the team goes for.
#pragma once

#include "game/rules/RepeatRules.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UISkillSlot.h"

/// One skill with its three switches. Each list holds the looks off, on and locked.
class UIAutoBattleSkillSlot : public FSlot
{
	FIELDS(UIAutoBattleSkillSlot, kSkillSlot, kRoundStartObjList, kFirstObjList, kNotUseObjList)
	OPERATIONS(UIAutoBattleSkillSlot, OnClick_RoundStart, OnClick_First, OnClick_NotUse)

public:
	/// The switches edit `settings` in place, which must outlive the fill.
	void UpdateSlot(int index, UnitRef unit, UnitAutoSkillData& settings, std::function<void()> callBack);

private:
	void Toggle(eIconType which);
	void OnClick_RoundStart() { Toggle(eIconType::RoundStart); }
	void OnClick_First() { Toggle(eIconType::First); }
	void OnClick_NotUse() { Toggle(eIconType::NotUse); }

	UISkillSlot* kSkillSlot = nullptr;
	std::vector<Object*> kRoundStartObjList, kFirstObjList, kNotUseObjList;
	int _index = 0;
	UnitRef _unitData;
	UnitAutoSkillData* _autoSkillData = nullptr;
	std::function<void()> _callBack;
};

class UIAutoBattleSetupSlot : public FSlot
{
	FIELDS(UIAutoBattleSetupSlot, kNoneObj, kActiveObj, kCharSlot, kSpdLabel, kSkillSettingList)

public:
	/// A null unit shows an empty place.
	void UpdateSlot(int index, UnitRef unit, UnitAutoSkillData& settings, eBattleType battleType);

private:
	void RefreshSkill();

	Object *kNoneObj = nullptr, *kActiveObj = nullptr;
	UICharListSlot* kCharSlot = nullptr;
	Label* kSpdLabel = nullptr;
	std::vector<UIAutoBattleSkillSlot*> kSkillSettingList;
	UnitRef _unitData;
	UnitAutoSkillData* _unitAutoSkillData = nullptr;
};

/// The captions of the two priorities. Template: Widget/AutoTargets.
class AutoTargetCaptions : public FUnit
{
	FIELDS(AutoTargetCaptions, kFirstTargetLabel, kSecondTargetLabel, DefaultColor, NormalColor)

public:
	void Show(eAutoBattleTargetType first, eAutoBattleTargetType second);

private:
	Label *kFirstTargetLabel = nullptr, *kSecondTargetLabel = nullptr;
	Color DefaultColor, NormalColor;
};

/// Edits a copy of the deck; the plan gets it once the server has saved it.
class UIAutoBattleSetupPopup : public FComponent
{
	FIELDS(UIAutoBattleSetupPopup, kUnitSlotList, kTargets, kIconTab, kIconDescLabel)
	OPERATIONS(UIAutoBattleSetupPopup, OnClick_TargetSetting, OnClick_Save)

public:
	void SetData(PlanRef plan);
	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	void OnClick_TargetSetting();
	void OnClick_Save();

	std::vector<UIAutoBattleSetupSlot*> kUnitSlotList;
	AutoTargetCaptions* kTargets = nullptr;
	FTab* kIconTab = nullptr;
	Label* kIconDescLabel = nullptr;
	PlanRef _plan;
	DeckData _editDeckData;
	eIconType _iconDescType = eIconType::RoundStart;
};

class UIAutoBattleTargetSlot : public FSlot
{
	FIELDS(UIAutoBattleTargetSlot, kBGSpr, kNameLabel, kNumSpr, kNumLabel)
	OPERATIONS(UIAutoBattleTargetSlot, OnClick_Target)

public:
	void UpdateSlot(
		eAutoBattleTargetType type, eAutoBattleTargetType first, eAutoBattleTargetType second, std::function<void()> callBack);

private:
	void OnClick_Target() { Notify(_callBack); }

	Sprite *kBGSpr = nullptr, *kNumSpr = nullptr;
	Label *kNameLabel = nullptr, *kNumLabel = nullptr;
	std::function<void()> _callBack;
};

class UIAutoBattleTargetPopup : public FComponent
{
	FIELDS(UIAutoBattleTargetPopup, kTargets, kTargetListGrid, kTargetSlotList)
	OPERATIONS(UIAutoBattleTargetPopup, OnClick_Save)

public:
	using Chosen = std::function<void(eAutoBattleTargetType first, eAutoBattleTargetType second)>;
	/// Only the save button calls back.
	void SetData(eAutoBattleTargetType first, eAutoBattleTargetType second, Chosen callBack);
	void Renewal() override;

private:
	void OnCallBack_SelectTarget(eAutoBattleTargetType type);
	void OnClick_Save();

	AutoTargetCaptions* kTargets = nullptr;
	Grid* kTargetListGrid = nullptr;
	std::vector<UIAutoBattleTargetSlot*> kTargetSlotList;
	eAutoBattleTargetType _firstTarget = eAutoBattleTargetType::Default, _secondTarget = eAutoBattleTargetType::Default;
	Chosen _callBack;
};
