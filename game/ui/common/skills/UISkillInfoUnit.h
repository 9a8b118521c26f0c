/// Panels that explain a skill or a weapon inside a larger screen.
#pragma once

#include "engine/widget/ScrollView.h"
#include "game/ui/common/skills/BuffIcons.h"
#include "game/ui/common/widgets/StatUnits.h"
#include "game/ui/slots/UISkillSlot.h"

struct UnitWeaponRow;

/// Template: Widget/SkillInfo, 520 x 260.
class UISkillInfoUnit : public FUnit
{
	FIELDS(UISkillInfoUnit, kScrollView, kSkillLevelLabel, kSkillNameLabel, kSkillTypeLabel, kSkillTurnLabel, kPassiveObj,
		kSkillDescLabel, kBuffInfoArr, kScrollArrow)

public:
	void SetSkill(const UnitSkillData& skill);

private:
	void OnFrame() override;

	ScrollView* kScrollView = nullptr;
	Label *kSkillLevelLabel = nullptr, *kSkillNameLabel = nullptr, *kSkillTypeLabel = nullptr;
	Label *kSkillTurnLabel = nullptr, *kSkillDescLabel = nullptr;
	Object *kPassiveObj = nullptr, *kScrollArrow = nullptr;
	std::vector<UIBuffUnit*> kBuffInfoArr;
};

/// The weapon's picture, its stat, and the skill that it replaces. Template: Widget/WeaponInfo, 720 x 300.
class UIWeaponInfoUnit : public FUnit
{
	FIELDS(UIWeaponInfoUnit, kNameLabel, kWeaponTexture, kWeaponEffectStatsUnit, kUnitIconTex, kWeaponFrameSpr, kWeaponSkillList,
		kWeaponSkillNameLabel)

public:
	/// Null changes nothing.
	void UpdateSlot(const UnitWeaponRow* weapon);

private:
	Label *kNameLabel = nullptr, *kWeaponSkillNameLabel = nullptr;
	Picture* kWeaponTexture = nullptr;
	UIStatsUnit* kWeaponEffectStatsUnit = nullptr;
	Optional<Picture> kUnitIconTex;
	Optional<Sprite> kWeaponFrameSpr;
	std::vector<UISkillSlot*> kWeaponSkillList; // the replaced skill, then the weapon's
};
