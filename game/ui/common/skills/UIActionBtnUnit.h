/// The skill button of the battle HUD, the boss bars and the pause screen. Template: Widget/ActionBtn, 96 x 96.
///
/// A long press explains the skill.
#pragma once

#include "engine/scene/Tween.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/battle/model/Fighter.h"
#include "game/ui/slots/HoldableSlot.h"

class UIActionBtnUnit : public HoldableSlot
{
	FIELDS(UIActionBtnUnit, kActionIconTex, kSelSpr, kSelTweenScale, kCoolTimeRoot, kCoolTimeSpr, kCoolTimeLb, kPassiveObj,
		kBGSpr, kSkillNumSpr, kBlockObj)
	OPERATIONS(UIActionBtnUnit, OnClick_ActionBtn)

public:
	/// Null for an empty slot. Keeps a copy. The basic attack is never blocked and never cools down.
	void InitSlot(const BattleUnitSkillParameter* skill, bool activeBlock, bool passiveBlock);
	/// Selects it, and scales it up, if this is its action or skill.
	void UpdateSlot(eBattleAction action, float selectScale);
	void UpdateSelSkillID(int skillId, float selectScale);
	void UpdateSkillSelect(float scale);

	/// Gets every tap, and takes precedence.
	void SetPausePanelCallback(std::function<void(const BattleUnitSkillParameter&)> callback)
	{
		_pausePanelCallback = std::move(callback);
	}
	/// Gets the taps on a skill that can be used.
	void SetPlayPanelCallback(std::function<void(eBattleAction)> callback) { _playPanelCallback = std::move(callback); }
	eActionBtnType BtnType() const { return _skillData ? _skillData->Skill_BtnType : eActionBtnType::Active; }

protected:
	void OnLoaded() override { _originScale = Owner().LocalScale(); }

private:
	void OnClick_ActionBtn();

	Picture* kActionIconTex = nullptr;
	Sprite *kCoolTimeSpr = nullptr, *kBGSpr = nullptr, *kSkillNumSpr = nullptr;
	TweenScale* kSelTweenScale = nullptr;
	Label* kCoolTimeLb = nullptr;
	Object *kSelSpr = nullptr, *kCoolTimeRoot = nullptr, *kPassiveObj = nullptr, *kBlockObj = nullptr;
	std::optional<BattleUnitSkillParameter> _skillData;
	int _selectedSkill = 0; // 0 while this button is not selected
	Vec3 _originScale{ 1 };
	std::function<void(const BattleUnitSkillParameter&)> _pausePanelCallback;
	std::function<void(eBattleAction)> _playPanelCallback;
};
