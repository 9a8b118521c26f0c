/// Explains one skill: description, what each level adds, its buffs, and the units that it works with.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/ScrollView.h"
#include "game/ui/common/skills/BuffIcons.h"
#include "game/ui/common/widgets/StatUnits.h"
#include "game/ui/slots/UISkillSlot.h"

struct UnitRelationRow;

/// Null unless it is the joint skill of a relation.
const UnitRelationRow* FindRelationOfSkill(int skillId);

/// A unit's face; a tap shows its information. Template: Widget/CharIcon, 44 x 44.
class UICharIconUnit : public FUnit
{
	FIELDS(UICharIconUnit, kIconTex)
	OPERATIONS(UICharIconUnit, OnClick_Btn)

public:
	void UpdateSlot(const UnitRow& unit);

private:
	void OnClick_Btn();

	Picture* kIconTex = nullptr;
	const UnitRow* _tableData = nullptr;
};

class UISkillDetailPopup : public FComponent
{
	FIELDS(UISkillDetailPopup, kTable, kScrollView, kScrollArrSpr, kSkillSlot, kSkillLevelLabel, kSkillNameLabel, kSkillTurnSpr,
		kSkillTurnLabel, kPassiveSpr, kSkillDescLabel, kGapObj, kLVSlotLabelList, kIconGrid, kBuffInfoList, kCharIconList)

public:
	/// With the level rows. Nothing for a skill without a row.
	static void Open(const UnitSkillData& skill);
	void SetData(const UnitSkillData& skill, bool isShowLevelInfo);

	void Renewal() override;

protected:
	void OnAwake() override;
	void OnFrame() override;

private:
	void ShowTurns(const UnitSkillRow& row);
	void ShowLevelSteps();

	Table* kTable = nullptr;
	ScrollView* kScrollView = nullptr;
	UISkillSlot* kSkillSlot = nullptr;
	Label *kSkillLevelLabel = nullptr, *kSkillNameLabel = nullptr, *kSkillTurnLabel = nullptr, *kSkillDescLabel = nullptr;
	Object *kScrollArrSpr = nullptr, *kSkillTurnSpr = nullptr, *kPassiveSpr = nullptr, *kGapObj = nullptr;
	std::vector<UITwoLabelUnit*> kLVSlotLabelList;
	Grid* kIconGrid = nullptr;
	std::vector<UIBuffUnit*> kBuffInfoList;
	std::vector<UICharIconUnit*> kCharIconList;
	UnitSkillData _skillData;
	bool _isShowLevelInfo = true;
};
