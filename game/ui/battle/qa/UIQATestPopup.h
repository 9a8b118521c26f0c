/// The testers' panel of a battle: every unit's stats, switches for damage and cool-times, buffs on demand, and a verdict at
/// once. Nothing here acts outside a QA build. Its texts are the testers' own and are not translated.
#pragma once

#include "engine/widget/Image.h"
#include "engine/widget/InputField.h"
#include "engine/widget/Toggle.h"
#include "game/battle/model/Fighter.h"
#include "game/screens/FComponent.h"
#include "game/screens/FList.h"

class BattleUnit;

/// What the tester has chosen and typed.
struct QABuffOrder
{
	const Fighter* target = nullptr;
	const Fighter* caster = nullptr;
	eBuffType type = eBuffType::NONE;
	std::string turns;
	std::string value;
};
/// The first thing that is wrong with it; empty if nothing is.
std::string_view CheckQABuffOrder(const QABuffOrder& order);

/// A row of the lists of buffs, targets and casters.
class UIQATestListSlot : public FSlot
{
	FIELDS(UIQATestListSlot, kTitleLabel, kCheckObj, kBG)
	OPERATIONS(UIQATestListSlot, OnClick_Slot)

public:
	void UpdateSlot(const std::string& title, const Color& color, bool isSelected, std::function<void()> select);

private:
	void OnClick_Slot();

	Label* kTitleLabel = nullptr;
	Object* kCheckObj = nullptr;
	Sprite* kBG = nullptr;
	std::function<void()> _callback;
};

class UnitStatInfoComp : public FSlot
{
	FIELDS(UnitStatInfoComp, kTex, kInfo, kStat)

public:
	void UpdateSlot(const BattleUnit& unit);

private:
	Picture* kTex = nullptr;
	Label *kInfo = nullptr, *kStat = nullptr;
};

class UIQATestPopup : public FComponent
{
	FIELDS(UIQATestPopup, kEnableDmgToggle, kRandomDmgToggle, kSkillCoolTimeToggle, kNotCalcCriticalToggle, kSuperDmgToggle,
		kStatList, kBuffList, kTargetList, kCasterList, kBuffTurnInputField, kBuffValueInputField)
	OPERATIONS(UIQATestPopup, OnCallback_Toggle, OnClick_AcceptBuffBtn, OnClick_ClearBuff, OnClick_ClearDebuff,
		OnClick_MaxRelationSkillGauge, OnClick_WinBtn, OnClick_LoseBtn)

public:
	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	void OnCallback_Toggle();
	void OnClick_AcceptBuffBtn();
	void OnClick_ClearBuff() { ClearBuffs(false); }
	void OnClick_ClearDebuff() { ClearBuffs(true); }
	void OnClick_MaxRelationSkillGauge();
	void OnClick_WinBtn();
	void OnClick_LoseBtn();
	void ConnectUnits(FList& list, BattleUnit*& selected);
	void ClearBuffs(bool isDeBuff);

	Toggle *kEnableDmgToggle = nullptr, *kRandomDmgToggle = nullptr, *kSkillCoolTimeToggle = nullptr;
	Toggle *kNotCalcCriticalToggle = nullptr, *kSuperDmgToggle = nullptr;
	FList *kStatList = nullptr, *kBuffList = nullptr, *kTargetList = nullptr, *kCasterList = nullptr;
	InputField *kBuffTurnInputField = nullptr, *kBuffValueInputField = nullptr;

	std::vector<eBuffType> _buffList;
	std::vector<BattleUnit*> _activeBattleUnitList; // figures live as long as the scene
	eBuffType _selectBuffType = eBuffType::NONE;
	BattleUnit *_selectTarget = nullptr, *_selectCaster = nullptr;
};
