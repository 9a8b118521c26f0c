/*
 * Draws one skill button and decides what a tap on it does. InitSlot stores a copy of the skill
 * and sets the marks for cooldown, passive and blocked; the select methods show kSelSpr and leave
 * the scaling to UpdateSkillSelect. OnClick_ActionBtn reads the cooldown and block marks, so what
 * is shown also governs whether the skill can be used.
 */
#include "game/ui/common/skills/UIActionBtnUnit.h"

#include "game/rules/Pictures.h"
#include "game/ui/common/skills/UISkillDetailPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/slots/UISkillSlot.h"

void UIActionBtnUnit::InitSlot(const BattleUnitSkillParameter* skill, bool activeBlock, bool passiveBlock)
{
	// Everything optional starts hidden, so the early returns below leave no marks of the previous
	// skill.
	Hide(kActionIconTex, kCoolTimeRoot, kSelSpr, kPassiveObj, kBlockObj, kSkillNumSpr);
	kBGSpr->SetAlpha(skill ? 1 : 0.5f);
	if (!skill)
	{
		_skillData.reset();
		_onHeld = nullptr;
		return;
	}
	_skillData = *skill;
	// The lambda holds its own copy, as the caller's skill may be gone by the long press.
	_onHeld = [data = skill->SkillData] { UISkillDetailPopup::Open(data); };
	kBGSpr->SetSprite(GetSkillFrameSprName(skill->Skill_CutScene));
	if (const UnitSkillRow* row = skill->SkillData.TableData)
		ShowTexture(kActionIconTex, GetSkillIconTexture(row->Icon));
	ShowSprite(kSkillNumSpr, GetSkillNumberSprName(skill->Skill_ID));
	// The basic attack ends here, with the cooldown, passive and block marks still hidden.
	if (skill->ActionType == eBattleAction::Skill_1)
		return;

	const int turnsLeft = skill->Skill_Cur_CoolTime;
	kCoolTimeRoot->SetActive(turnsLeft > 0);
	// 2 turns left of 4 fill half; the lower bound of 1 avoids a division by zero.
	kCoolTimeSpr->SetFillAmount(static_cast<float>(turnsLeft) / static_cast<float>(std::max(skill->Skill_CoolTime, 1)));
	kCoolTimeLb->SetText(std::to_string(turnsLeft));
	const bool isPassive = skill->Skill_BtnType == eActionBtnType::Passive;
	kPassiveObj->SetActive(isPassive);
	kBlockObj->SetActive(isPassive ? passiveBlock : activeBlock);
}

void UIActionBtnUnit::UpdateSlot(eBattleAction action, float selectScale)
{
	if (!Owner().IsActiveSelf())
		return;
	kSelSpr->SetActive(_skillData && _skillData->ActionType == action);
	UpdateSkillSelect(selectScale);
}

void UIActionBtnUnit::UpdateSelSkillID(int skillId, float selectScale)
{
	kSelSpr->SetActive(_skillData && _skillData->Skill_ID == skillId);
	UpdateSkillSelect(selectScale);
}

void UIActionBtnUnit::UpdateSkillSelect(float scale)
{
	const bool isSelected = kSelSpr->IsActiveSelf();
	Owner().SetLocalScale(isSelected ? Vec3(scale) : _originScale);
	const int skill = isSelected ? _skillData->Skill_ID : 0;
	// Restarts the tween only when the selection is new or the skill has changed; repeated updates
	// let it run on. Deselecting stores 0, so selecting again restarts it.
	if (std::exchange(_selectedSkill, skill) != skill && isSelected)
		kSelTweenScale->Restart();
}

void UIActionBtnUnit::OnClick_ActionBtn()
{
	if (!_skillData)
		return;
	const BattleUnitSkillParameter skill = *_skillData; // a callback may fill the button anew
	if (_pausePanelCallback)
		Notify(_pausePanelCallback, skill);
	else if (skill.Skill_BtnType == eActionBtnType::Passive)
		UISkillDetailPopup::Open(skill.SkillData); // it works by itself, which its page says
	else if (!kBlockObj->IsActiveSelf() && !kCoolTimeRoot->IsActiveSelf())
		Notify(_playPanelCallback, skill.ActionType);
}
