/// A skill's icon; a tap explains the skill unless the owner takes it. Template: Slot/SkillSlot, 80 x 80.
#pragma once

#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/state/UnitData.h"
#include "game/ui/slots/HoldableSlot.h"

/// The frame's sprite, and that of the slot number, which is the last digit of the id; empty for 0.
std::string_view GetSkillFrameSprName(bool hasCutScene);
std::string GetSkillNumberSprName(int skillId);

class UISkillSlot : public FSlot
{
	FIELDS(UISkillSlot, kTex, kfrmSpr, kLevelLabel, kEvolRoot, kEvolLabel, kSelSpr, kPassiveRoot, kOriginSkillTex, kSlotNumSpr)
	OPERATIONS(UISkillSlot, OnClick_Slot)

public:
	UnitSkillData SkillData;

	void UpdateSlot(const UnitSkillData& skill);
	// An id below 1 hides the slot.
	void UpdateSlot_SkillID(int skillID);
	void UpdateSlot_Aura(int evo, int skillID);
	/// The skill as the weapon changes it, with "Lv. 2/5".
	void UpdateSlot_WeaponSkill(const UnitSkillData& skill, int evo, int equipWeaponID, bool isShowLevel);
	/// The small icon of the skill that a weapon has replaced.
	void ShowOriginSkill();
	void OnOffPassiveRoot(bool isOn) { kPassiveRoot->SetActive(isOn); }
	void SetSelect(bool isOn) { kSelSpr->SetActive(isOn); }
	/// Stays through later fills.
	void SetCallBack(std::function<void(UISkillSlot&)> callback);

private:
	void OnClick_Slot();
	/// Whether the skill is still locked at this evolution.
	bool ShowNeededEvolution(int evo);

	Picture *kTex = nullptr, *kOriginSkillTex = nullptr;
	Sprite* kfrmSpr = nullptr;
	Optional<Sprite> kSlotNumSpr;
	Label *kLevelLabel = nullptr, *kEvolLabel = nullptr;
	Object *kEvolRoot = nullptr, *kSelSpr = nullptr, *kPassiveRoot = nullptr;
	std::function<void(UISkillSlot&)> _callback;
};
