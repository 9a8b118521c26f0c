/// The unit screen's information, weapon and relation tabs.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/common/skills/ToolTips.h"
#include "game/ui/common/skills/UISkillInfoUnit.h"
#include "game/ui/slots/CoreSlots.h"
#include "game/ui/slots/UnitSlots.h"

class Button;
struct UnitRelationRow;

/// The first released relation of which the unit is a member; null if there is none.
const UnitRelationRow* FindUnitRelationOf(const GameInfo& info, int unitTableId);

class UIUnitInfoPanel : public FUnit
{
	FIELDS(UIUnitInfoPanel, kRareSpr, kRareLabel, kUnitAttributeSpr, kUnitAttributeLabel, kDispositionSpr, kDispositionLabel,
		kClassSpr, kClassLabel, kExpGaugeUnit, kExpLevelLabel, kUnitPowerLabel, kStatsList, kSkillSlotList, kLeaderSkillSlot)
	OPERATIONS(UIUnitInfoPanel, OnClick_BattlePowerInfo)

public:
	void SetUnitInfo(UnitRef unit);

private:
	void OnClick_BattlePowerInfo();

	Sprite *kRareSpr = nullptr, *kUnitAttributeSpr = nullptr, *kDispositionSpr = nullptr, *kClassSpr = nullptr;
	Label *kRareLabel = nullptr, *kUnitAttributeLabel = nullptr, *kDispositionLabel = nullptr, *kClassLabel = nullptr;
	UIGaugeUnit* kExpGaugeUnit = nullptr;
	Label *kExpLevelLabel = nullptr, *kUnitPowerLabel = nullptr;
	std::vector<UIStatsUnit*> kStatsList;
	std::vector<UISkillSlot*> kSkillSlotList;
	UISkillSlot* kLeaderSkillSlot = nullptr;
	UnitRef _unit;
};

/// The eight artifact sockets around the figure, and the marks of completed sets.
class UIUnitEquipPanel : public FUnit
{
	FIELDS(UIUnitEquipPanel, kEquipCoreSlotList, kSetOptionBtn, kSetOptionGrid, kSetOpitionSprList, kSetEffObjList,
		kSetOptionToolTipUnit)
	OPERATIONS(UIUnitEquipPanel, OnClick_SetOptionToolTip)

public:
	void SetEquipInfo(UnitRef unit, bool isFromStart);

private:
	void OnCallBack_CoreListSlot(const UICoreListSlot& slot);
	void OnClick_SetOptionToolTip() { kSetOptionToolTipUnit->Show(_unit->ActiveArtifactSetList); }

	std::vector<UICoreListSlot*> kEquipCoreSlotList;
	Object* kSetOptionBtn = nullptr;
	Grid* kSetOptionGrid = nullptr;
	std::vector<Sprite*> kSetOpitionSprList;
	std::vector<Object*> kSetEffObjList; // for one, two and three sets
	UISetArtifactToolTipUnit* kSetOptionToolTipUnit = nullptr;
	UnitRef _unit;
};

/// Choosing a weapon only previews it; the equip button puts it on.
class UIUnitWeaponPanel : public FUnit
{
	FIELDS(UIUnitWeaponPanel, kWeaponList, kWeaponInfoUnit, kDefaultWeaponObj, kWeaponEquipBtn, kWeaponForgeBtn,
		kWeaponEquipedObj, kWeaponEquipedLabel, kWeaponEffectStatsToggle, kWeaponEffectObj, kWeaponEffectSheet,
		kWeaponEffectStatesGrid, kWeaponEffectStatsList, kNoWeaponEffectLabel)
	OPERATIONS(UIUnitWeaponPanel, OnClick_WeaponEquip, OnClick_WeaponForge)

public:
	/// Once, when the screen is created.
	void Connect(std::function<void()> onChosen);
	/// Lists the unit's weapons, and chooses the one that it wears.
	void SetUnit(UnitRef unit);
	/// Does nothing if the unit has no such weapon.
	void Choose(int weaponId);
	void SetWeaponInfo();
	void HideEffectList() { kWeaponEffectStatsToggle->SetToggle(false); }
	/// 0 for the default weapon.
	int ChosenWeaponID() const { return GetWeaponID(_selWeaponIndex); }

private:
	int GetWeaponID(int index) const;
	void ShowButtons();
	void OnCallBack_WeaponSlot(int index);
	Task OnClick_WeaponEquip();
	void OnClick_WeaponForge();

	FList* kWeaponList = nullptr;
	UIWeaponInfoUnit* kWeaponInfoUnit = nullptr;
	Object *kDefaultWeaponObj = nullptr, *kWeaponEquipBtn = nullptr, *kWeaponForgeBtn = nullptr, *kWeaponEquipedObj = nullptr;
	Label* kWeaponEquipedLabel = nullptr;
	FToggle* kWeaponEffectStatsToggle = nullptr;
	Object *kWeaponEffectObj = nullptr, *kNoWeaponEffectLabel = nullptr;
	Sprite* kWeaponEffectSheet = nullptr;
	Grid* kWeaponEffectStatesGrid = nullptr;
	std::vector<UIStatsUnit*> kWeaponEffectStatsList;
	UnitRef _unit;
	std::vector<const UnitWeaponRow*> _weaponList = { nullptr }; // the first stands for the default weapon
	int _selWeaponIndex = 0;
	bool _isOtherUnit = false; // the list starts anew
	std::function<void()> _onChosen;
};

class UIUnitRelationPanel : public FUnit
{
	FIELDS(UIUnitRelationPanel, kRelationNameLabel, kRelationSkillSlot, kRelationSkillNameLabel, kRelationSkillDescLabel,
		kRelationSkillTurnLabel, kRelationStatsList, kRelationStateLabel, kMembersLabel, kRelationAnim, kRelationTable,
		kRelationUnitSlotList, kRelationActiveObjList, kRelationActiveOnObjList, kPortraitGrid, kPortraitList, kStoryBtn)
	OPERATIONS(UIUnitRelationPanel, OnClick_Story)

public:
	void SetRelationInfo(const UnitRelationRow& relation);

private:
	void ShowMembers(const UnitRelationRow& relation);
	void OnClick_Story();

	Label *kRelationNameLabel = nullptr, *kRelationSkillNameLabel = nullptr, *kRelationSkillDescLabel = nullptr;
	Label *kRelationSkillTurnLabel = nullptr, *kRelationStateLabel = nullptr, *kMembersLabel = nullptr;
	UISkillSlot* kRelationSkillSlot = nullptr;
	std::vector<UIStatsUnit*> kRelationStatsList;
	ClipPlayer* kRelationAnim = nullptr;
	Arrangement *kRelationTable = nullptr, *kPortraitGrid = nullptr;
	std::vector<UIUnitLinkListSlot*> kRelationUnitSlotList;
	std::vector<Object*> kRelationActiveObjList, kRelationActiveOnObjList; // the links between members, and their lights
	std::vector<Picture*> kPortraitList;
	Object* kStoryBtn = nullptr;
	int _relation = 0;
};
