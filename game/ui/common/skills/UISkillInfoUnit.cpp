/*
 * Fills the skill and weapon panels from table rows. SetSkill keeps nothing but what it writes
 * into the widgets, and uses the old description text to decide whether to scroll back; OnFrame
 * shows the arrow while there is more to read below.
 */
#include "game/ui/common/skills/UISkillInfoUnit.h"

#include "game/rules/BattleOptions.h"
#include "game/rules/Pictures.h"
#include "game/rules/UnitSkills.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/MaskTextureData.h"

void UISkillInfoUnit::SetSkill(const UnitSkillData& skill)
{
	const UnitSkillRow* row = skill.TableData;
	// Without a row the panel keeps showing the previous skill.
	if (!row)
		return;
	const GameInfo& info = GameInfo::Instance();
	kSkillLevelLabel->SetText(Text("LvNow", skill.Level));
	kSkillNameLabel->SetText(Text(row->Name));
	kPassiveObj->SetActive(row->SkillBtnType == eActionBtnType::Passive);
	// Read before it is overwritten, so that refreshing the same text keeps the scroll position.
	const std::string before = kSkillDescLabel->Text();
	kSkillDescLabel->SetText(GetSkillDesc(info, skill, kSkillDescLabel->GetColor()));
	kSkillTypeLabel->SetText(Text(row->SkillTypeDesc));
	ShowText(kSkillTurnLabel, row->Turn > 0 ? std::to_string(GetSkillTurns(skill)) : "");
	ShowBuffs(kBuffInfoArr, GetSkillBuffTypeList(info, skill.GetBattleOptionIDList()));
	kScrollView->InvalidateBounds();
	if (kSkillDescLabel->Text() != before)
		kScrollView->ResetPosition();
}

void UISkillInfoUnit::OnFrame()
{
	kScrollArrow->SetActive(kScrollView->CanMoveVertically() && kScrollView->DragAmount().y <= 0.98f);
}

void UIWeaponInfoUnit::UpdateSlot(const UnitWeaponRow* weapon)
{
	if (!weapon)
		return;
	const GameTable& tables = *GameInfo::Instance().GameTable;
	kNameLabel->SetText(Text(weapon->Name));
	ShowTexture(kWeaponTexture, GetWeaponTexture(weapon->LargeIcon));
	kWeaponEffectStatsUnit->UpdateAddStatsUnit(weapon->OptType, weapon->OptValue);
	const UnitSkillRow* skill = tables.FindUnitSkill(weapon->SkillID);
	// A weapon whose skill has no row gets an empty name, which also clears the previous weapon's.
	kWeaponSkillNameLabel->SetText(skill ? Text(skill->Name) : "");
	const int skills[] = { weapon->SkillSlot, weapon->SkillID };
	FillRows(kWeaponSkillList, std::size(skills), [&](UISkillSlot& slot, size_t i) { slot.UpdateSlot_SkillID(skills[i]); });
	// The portrait is optional, so it is tested before it is dereferenced.
	if (kUnitIconTex)
		ShowMasked(*kUnitIconTex, GetUnitIconTexture(tables.FindUnit(weapon->UnitID)), "Mask_Pause_Dia");
	// Rarity 3 gives Weaponfrm_3_m.
	ShowSprite(kWeaponFrameSpr.Get(), Format("Weaponfrm_{0}_m", static_cast<int>(weapon->Rarity)));
}
