/*
 * Fills the panels that show a growth step before it is paid for. The setters take the unit as it
 * is and a GrowthPreview, whose `after` is the unit as the step would leave it, and show the
 * difference without changing the unit. The level and star panels share one helper for stat
 * changes and obstacles. The skill panel draws its slots, the description and the level lines, and
 * sizes its box last, because the size depends on the text.
 */
#include "game/ui/unit/GrowthPanels.h"

#include "game/base/Formats.h"
#include "game/rules/ByIndex.h"
#include "game/rules/UnitSkills.h"
#include "game/ui/common/widgets/Fill.h"

// Zero or a negative difference gives an empty text, so a preview without a gain shows no number.
static std::string GainText(int levels) { return levels > 0 ? ToCount(levels, true) : ""; }

static void ShowChangesOrObstacle(UIStatChangesUnit& changes, Label* obstacle, const UnitData& unit, const GrowthPreview& preview)
{
	const int cap = GetUnitLevelCap(GameInfo::Instance(), unit.Grade);
	ShowText(obstacle, preview.obstacle.empty() ? "" : Text(preview.obstacle, cap));
	changes.SetActive(preview.isOpen);
	// Show switches the widget on by itself, so calling it for a closed preview would undo the
	// line above.
	if (preview.isOpen)
		changes.Show(unit, preview.after);
}

void UILevelUpPanel::SetLVUpInfo(const UnitData& unit, const GrowthPreview& preview)
{
	kLVUpCurLVLabel->SetText(Text("LvNowAndMax", unit.Level, GetUnitLevelCap(GameInfo::Instance(), unit.Grade)));
	ShowText(kLVUpAddLVLabel, GainText(preview.after.Level - unit.Level));
	ShowChangesOrObstacle(*kStatChanges, kLVUpMaxDescLabel, unit, preview);
	kLVUpExpGaugeUnit->Preview(unit, preview.after.Exp);
}

void UIStarUpPanel::SetInfo(const UnitData& unit, const GrowthPreview& preview)
{
	kStarChange->Show(unit, preview.after);
	ShowChangesOrObstacle(*kStatChanges, kMaxDescLabel, unit, preview);
}

void UISkillUpPanel::SetSkillInfo(const GrowthStep& step, const GrowthPreview& preview, const std::function<void(int)>& tapped)
{
	const UnitData& unit = *step.unit;
	FillRows(kSkillPanelSlotList, unit.SKillList.size(), [&](UISkillSlot& slot, size_t place) {
		const int i = static_cast<int>(place);
		slot.SetActive(unit.SKillList[place].TableID > 0);
		slot.UpdateSlot_WeaponSkill(unit.SKillList[place], unit.Evolution, 0, true);
		slot.SetSelect(i == step.skillIndex);
		// The index and the callback are copied into the slot's callback, because a tap comes long
		// after this loop and the caller's reference are gone.
		slot.SetCallBack([tapped, i](UISkillSlot&) { tapped(i); });
	});

	const UnitSkillData skill = GetOwnSkill(GameInfo::Instance(), unit, step.skillIndex);
	const UnitSkillRow* row = skill.TableData;
	const int levelAfter = ValueAt(preview.after.SKillList, step.skillIndex).Level;
	ShowText(kSkillNameLabel, row ? Text(row->Name) : "");
	ShowText(kSkillLevelLabel, row ? Text("LvNow", skill.Level) : "");
	ShowText(kSkillAddLVLabel, GainText(levelAfter - skill.Level));
	kSkillPassiveObj->SetActive(row && row->SkillBtnType == eActionBtnType::Passive);
	ShowText(kSkillTurnLabel, row && row->Turn > 0 ? Text("Skill_Turn", GetSkillTurns(skill)) : "");
	kSkillTitleTable->Reposition();
	const std::string before = kSkillDescLabel->Text();
	std::string desc = row ? GetSkillDesc(GameInfo::Instance(), skill, kSkillDescLabel->GetColor()) : "";
	// The skill in the unit's list can differ from its own skill, which the rest of the panel
	// describes. If so, a line naming the one in use is added.
	const UnitSkillData used = ValueAt(unit.SKillList, step.skillIndex);
	if (row && used.TableData && used.TableID != skill.TableID) // else it looks like an old one that nobody uses
		desc += "\n" + Text("Skill_ByWeapon", Text(used.TableData->Name));
	ShowText(kSkillDescLabel, desc);
	kSkillDescScroll->InvalidateBounds();
	// A refresh with the same text keeps the place the player has scrolled to. A new text starts
	// at its beginning.
	if (kSkillDescLabel->Text() != before)
		kSkillDescScroll->ResetPosition();
	ShowLevels(skill, levelAfter);
	FitDetail(skill.SkillLevelInfoList.size());
}

void UISkillUpPanel::ShowLevels(const UnitSkillData& skill, int levelAfter)
{
	FillRows(kSkillLVInfoLabelList, skill.SkillLevelInfoList.size(), [&](UITwoLabelUnit& line, size_t i) {
		const SkillLevelUpData& entry = skill.SkillLevelInfoList[i];
		const auto colored = [&](const std::string& text) {
			if (entry.Level > skill.Level && entry.Level <= levelAfter)
				return FLocalizeString::Instance().GetColoredText(eTextColor::Text_Green, text);
			return Text(skill.Level < entry.Level ? "SkillToolTip_SklLv_Color_Off" : "SkillToolTip_SklLv_Color_On") + text +
				"[-]";
		};
		line.SetLabel(colored(Text("LvNow", entry.Level)), colored(GetSkillLevelText(GameInfo::Instance(), entry)));
	});
}

/// As high as the description or the levels, whichever is longer. More than the box can hold is scrolled.
void UISkillUpPanel::FitDetail(size_t levels)
{
	constexpr float kDescTop = 52, kLevelsTop = 44, kLevelLine = 36, kMargin = 12, kMost = 194;
	// Three levels end at 44 + 3 * 36 = 152 and a description 60 high ends at 112, so the box
	// becomes 152 + 12 = 164 high. Four levels would need 200 and are held at 194.
	const float end = std::max(kDescTop + kSkillDescLabel->PrintedSize().y, kLevelsTop + kLevelLine * static_cast<float>(levels));
	kDetailSpr->SetSize(kDetailSpr->Width(), static_cast<int>(std::min(end + kMargin, kMost)));
}

void UISkillUpPanel::OnFrame()
{
	kSkillDescScrollArrow->SetActive(kSkillDescScroll->CanMoveVertically() && kSkillDescScroll->DragAmount().y <= 0.95f);
}
