/*
 * Fills one icon and one text from an aura or a disposition, lifts the panel above the caller's
 * and turns the unit on. Both updates end in Show, and from then on OnFrame waits for a press to
 * turn it off.
 */
#include "game/ui/common/widgets/UIBattleToolTipUnit.h"

#include "engine/device/Input.h"
#include "game/rules/Pictures.h"

static constexpr int kAddDepth = 11;

void UIBattleToolTipUnit::UpdateAuraSkill(const UnitSkillRow* skill, int depth)
{
	if (!skill)
		return Show("leader_none", Text("Battle_ToolTip_Aura_None"), depth);
	Show(skill->Icon, Text(skill->Name) + "\n" + FLocalizeString::Instance().GetText_UnitSkillDesc(*skill), depth);
}

void UIBattleToolTipUnit::UpdateDisposition(eDispositionSkillType skillType, int disposition, int depth)
{
	const auto& config = GameInfo::Instance().BattleConfig;
	// Rates are fractions: 0.125 is shown as 12.5, and 0.2 as 20.
	const auto percent = [](float rate) { return FormatNumber(rate * 100, "0.#"); };
	switch (skillType)
	{
	case eDispositionSkillType::Other:
		return Show("ico_DisPosition_Other", Text("UnitDisposition_Cond_Other", percent(config.DpNotEqualStat)), depth);
	case eDispositionSkillType::Same:
		return Show(
			GetUnitDispositionSprName(disposition), Text("UnitDisposition_Cond_Same", percent(config.DpEqualStat)), depth);
	case eDispositionSkillType::None:
		return Show("UnitDisPosition_none_s", Text("Battle_ToolTip_Disposition_None"), depth);
	}
}

void UIBattleToolTipUnit::Show(std::string_view icon, const std::string& text, int depth)
{
	kIconSpr->SetSprite(icon);
	kDescLabel->SetText(text);
	Owner().Find<Panel>()->SetDepth(depth + kAddDepth);
	SetActive(true);
}

void UIBattleToolTipUnit::OnFrame()
{
	// Where the press lands makes no difference, so one on the tooltip itself hides it too.
	if (GetWorld().Get<Input>().PointerWentDown())
		SetActive(false);
}
