/// The popups that celebrate a growth step, and the table of where a unit's stats come from.
#pragma once

#include "game/screens/PupilPictures.h"
#include "game/ui/common/rewards/RevealPopup.h"
#include "game/ui/slots/UISkillSlot.h"
#include "game/ui/unit/GrowthWidgets.h"

/// The pupil beside rows that reveal themselves. Template: UI/Growth/Result. Each gets the unit as the step has left it.
class GrowthResultPopup : public RevealPopup
{
	FIELDS(GrowthResultPopup, kPortraitTex, kNameLabel, kStatChanges, kStarChange)

protected:
	void ShowPupil(const UnitRow* row, ePupilPose pose = ePupilPose::Glad);
	void ShowChange(const UnitData& before);

	UnitRef _selUnitData;

private:
	Picture* kPortraitTex = nullptr;
	Label* kNameLabel = nullptr;
	Optional<UIStatChangesUnit> kStatChanges;
	Optional<UIStarChangeUnit> kStarChange;
};

class UIUnitLevelUpResultPopup : public GrowthResultPopup
{
	FIELDS(UIUnitLevelUpResultPopup, kBeforeLevelLabel, kLevelLabel)

public:
	void SetData(UnitRef unit, int beforeLevel);
	void Renewal() override;

private:
	Label *kBeforeLevelLabel = nullptr, *kLevelLabel = nullptr;
	int _beforeLevel = 0;
};

class UIUnitGradeUpResultPopup : public GrowthResultPopup
{
	COMPONENT(UIUnitGradeUpResultPopup)

public:
	void SetData(UnitRef unit) { _selUnitData = std::move(unit); }
	void Renewal() override;
};

/// Also shows the skill and the artifact socket that the evolution has opened.
class UIUnitEvolutionResultPopup : public GrowthResultPopup
{
	FIELDS(UIUnitEvolutionResultPopup, kSkillRoot, kSkillSlot, kSkillName, kSkillBeforeLevel, kSkillAfterLevel, kEquipmentRoot,
		kEquipmentSlot, kEquipmentName, kOpenedGrid)

public:
	void SetData(UnitRef unit) { _selUnitData = std::move(unit); }
	void Renewal() override;
	void OnOpenAniEnd() override;

private:
	void ShowOpenedSkill();
	void ShowOpenedSocket();

	Object *kSkillRoot = nullptr, *kEquipmentRoot = nullptr;
	UISkillSlot* kSkillSlot = nullptr;
	UIItemListSlot* kEquipmentSlot = nullptr;
	Label *kSkillName = nullptr, *kSkillBeforeLevel = nullptr, *kSkillAfterLevel = nullptr, *kEquipmentName = nullptr;
	Grid* kOpenedGrid = nullptr;
	bool _isOpenPassive = false;
};

class UIUnitSkillResultPopup : public GrowthResultPopup
{
	FIELDS(UIUnitSkillResultPopup, kSkillSlot, kSkillName, kSkillBeforeLevel, kSkillAfterLevel)

public:
	void SetData(int beforeLevel, const UnitSkillData& skill, const UnitRow* owner = nullptr);
	void Renewal() override;

private:
	UISkillSlot* kSkillSlot = nullptr;
	Label *kSkillName = nullptr, *kSkillBeforeLevel = nullptr, *kSkillAfterLevel = nullptr;
	int _beforeLevel = 0;
	UnitSkillData _selSkillData;
	const UnitRow* _owner = nullptr;
};

/// A name and a cell for each of the nine stats. Template: UI/Growth/StatColumn.
class UIStatRowUnit : public FUnit
{
	FIELDS(UIStatRowUnit, kStatLabelList)

public:
	void Fill(const std::function<void(Label& cell, eBattleStats stat)>& fill);

private:
	std::vector<Label*> kStatLabelList;
};

class UIUnitStatusDetailPopup : public FComponent
{
	FIELDS(UIUnitStatusDetailPopup, kFigureTex, kScrollView, kGrid, kHeadRow, kTotalStatRow, kBaseStatRow, kSourceRowList)

public:
	void SetData(UnitRef unit) { _unitData = std::move(unit); }
	void Renewal() override;

private:
	Picture* kFigureTex = nullptr;
	ScrollView* kScrollView = nullptr;
	Grid* kGrid = nullptr;
	UIStatRowUnit *kHeadRow = nullptr, *kTotalStatRow = nullptr, *kBaseStatRow = nullptr;
	std::vector<UIStatRowUnit*> kSourceRowList;
	UnitRef _unitData;
};
