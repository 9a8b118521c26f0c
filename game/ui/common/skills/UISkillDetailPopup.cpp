/*
 * Builds the page that explains a skill. Open stores the skill through SetData, and Renewal fills
 * everything from that copy: header, turns, description, level rows, buffs and partner units. The
 * layout comes last, because the table and the scroll bounds depend on which parts are shown.
 * OnFrame then shows the arrow according to the scroll position.
 */
#include "game/ui/common/skills/UISkillDetailPopup.h"

#include "game/rules/BattleOptions.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/Rewards.h"
#include "game/rules/UnitSkills.h"
#include "game/ui/common/info/RewardInfo.h"
#include "game/ui/common/widgets/Fill.h"

const UnitRelationRow* FindRelationOfSkill(int skillId)
{
	return GameInfo::Instance().GameTable->FindUnitRelation(
		[=](const UnitRelationRow& row) { return row.RelationSkill == skillId; });
}

void UICharIconUnit::UpdateSlot(const UnitRow& unit)
{
	_tableData = &unit;
	ShowTexture(kIconTex, GetUnitSetIconTexture(unit.Icon));
}

void UICharIconUnit::OnClick_Btn()
{
	// A tap does nothing before a unit is set or while the icon has no picture.
	if (!_tableData || !kIconTex->GetTexture())
		return;
	const RewardData atFirstLevel(eREWARDTYPE::UNIT, _tableData->ID, 1);
	ShowRewardInfo(atFirstLevel);
}

void UISkillDetailPopup::Open(const UnitSkillData& skill)
{
	if (skill.TableData)
		FManager::Instance().ShowUI<UISkillDetailPopup>([skill](UISkillDetailPopup& popup) { popup.SetData(skill, true); });
}

void UISkillDetailPopup::SetData(const UnitSkillData& skill, bool isShowLevelInfo)
{
	_skillData = skill;
	_isShowLevelInfo = isShowLevelInfo;
}

void UISkillDetailPopup::OnAwake()
{
	kSkillSlot->SetCallBack([](UISkillSlot&) {}); // it would open this popup
}

void UISkillDetailPopup::Renewal()
{
	const UnitSkillRow* row = _skillData.TableData;
	// A skill without a row leaves the page as it was.
	if (!row)
		return;
	const GameInfo& info = GameInfo::Instance();
	kSkillSlot->UpdateSlot(_skillData);
	kSkillSlot->ShowOriginSkill();
	kSkillLevelLabel->SetText(Text("LvNow", _skillData.Level));
	kSkillNameLabel->SetText(Text(row->Name));
	kPassiveSpr->SetActive(row->SkillBtnType == eActionBtnType::Passive);
	ShowTurns(*row);
	kSkillDescLabel->SetText(GetSkillDesc(info, _skillData, kSkillDescLabel->GetColor()));
	ShowLevelSteps();

	ShowBuffs(kBuffInfoList, GetSkillBuffTypeList(info, _skillData.GetBattleOptionIDList()));
	const std::vector<const UnitRow*> partners = GetSkillCharEffectList(info, _skillData);
	FillRows(kCharIconList, partners.size(), [&](UICharIconUnit& icon, size_t i) { icon.UpdateSlot(*partners[i]); });
	kIconGrid->Reposition();
	// Checked after the fills above: a grid with no shown child is hidden before kTable lays out
	// its parts.
	SetActive(kIconGrid, !kIconGrid->ShownChildren().empty());

	kTable->Reposition();
	kScrollView->InvalidateBounds();
	// Other renewals keep the place that the player has scrolled to.
	if (IsFromStart())
		kScrollView->ResetPosition();
}

void UISkillDetailPopup::ShowTurns(const UnitSkillRow& row)
{
	// The row's Turn only decides whether there is a count; the number comes from GetSkillTurns.
	std::string turns = row.Turn > 0 ? std::to_string(GetSkillTurns(_skillData)) : "";
	// A joint skill shows its charge text instead, even if its Turn is 0.
	if (const UnitRelationRow* relation = FindRelationOfSkill(_skillData.TableID))
		turns = GetRelationChargeDesc(GameInfo::Instance(), *relation);
	kSkillTurnSpr->SetActive(!turns.empty());
	ShowText(kSkillTurnLabel, turns);
}

void UISkillDetailPopup::ShowLevelSteps()
{
	const size_t count = _isShowLevelInfo ? _skillData.SkillLevelInfoList.size() : 0;
	kGapObj->SetActive(count > 0);
	GrowRows(kLVSlotLabelList, count, [this](UITwoLabelUnit& row, size_t i) {
		const SkillLevelUpData& step = _skillData.SkillLevelInfoList[i];
		// At skill level 3 the steps for levels 1 to 3 get the On color and level 4 the Off color.
		// The [-] below ends the color.
		const std::string color =
			Text(_skillData.Level >= step.Level ? "SkillToolTip_SklLv_Color_On" : "SkillToolTip_SklLv_Color_Off");
		row.SetLabel(color + Text("LvNow", step.Level) + "[-]", color + GetSkillLevelText(GameInfo::Instance(), step) + "[-]");
	});
}

void UISkillDetailPopup::OnFrame()
{
	// Hidden from 0.95 on, so the view needn't rest at the exact end, and when nothing can scroll.
	kScrollArrSpr->SetActive(kScrollView->CanMoveVertically() && kScrollView->DragAmount().y < 0.95f);
}
