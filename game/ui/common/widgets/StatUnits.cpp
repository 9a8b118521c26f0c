/*
 * Formats stats and their changes into labels. The UIStatsUnit methods differ in which labels they
 * write; some leave one untouched, so a reused row may still show earlier text there.
 * UIStatsChangeUnit joins the other widgets: SetUnit fills a stat line and an arrow label, shows
 * itself and starts AutoHide.
 */
#include "game/ui/common/widgets/StatUnits.h"

#include "game/base/Formats.h"
#include "game/rules/UnitStats.h"
#include "game/ui/common/widgets/Fill.h"

void UITwoLabelUnit::SetLabel(std::string_view name, std::string_view value)
{
	kName->SetText(name);
	kValue->SetText(value);
}

void UITwoLabelUnit::OnOffLabel(bool isEnable)
{
	::SetActive(kName, isEnable);
	::SetActive(kValue, isEnable);
}

void UIStatsUnit::SetText(std::string_view stats, std::string_view before, std::string_view after)
{
	kStatsLabel->SetText(stats);
	kNormalValueLabel->SetText(before);
	kAddValueLabel->SetText(after);
	// An earlier UpdateStatsUnit without a bonus may have hidden the last label.
	for (Label* label : { kStatsLabel, kNormalValueLabel, kAddValueLabel })
		::SetActive(label, true);
}

void UIStatsUnit::UpdateAddStatsUnit(eArtifactsOptType type, int value)
{
	kStatsLabel->SetText(Text(EnumText(type)));
	kNormalValueLabel->SetText(GetStatString(type, value, true));
}

void UIStatsUnit::UpdateStatsUnit(eBattleStats stat, int normalValue, int addValue)
{
	kStatsLabel->SetText(Text(EnumText(stat)));
	kNormalValueLabel->SetText(GetStatString(stat, normalValue, false));
	ShowText(kAddValueLabel, addValue > 0 ? GetStatString(stat, addValue, true) : "");
}

void UIStatsUnit::UpdateStatsUnitColor(eBattleStats stat, int normalValue, int addValue)
{
	// Taken once, before this method first recolours the label; later the colour may be the
	// bonus's.
	if (!_originColor)
		_originColor = kNormalValueLabel->GetColor();
	// The bonus is already in `normalValue`, so 0 hides its label.
	UpdateStatsUnit(stat, normalValue, 0);
	kNormalValueLabel->SetColor(addValue > 0 ? kAddValueLabel->GetColor() : *_originColor);
}

void UIStatsUnit::UpdateBeforeAfterStats(eBattleStats stat, int beforeValue, int afterValue)
{
	std::string after = GetStatString(stat, afterValue, false);
	// From 100 to 120 this adds the gain of 20 in brackets, for stats up to SPD in the enum's
	// order; a loss adds nothing.
	if (stat <= eBattleStats::SPD && afterValue > beforeValue)
		after += " (" + ToCount(afterValue - beforeValue, true) + ")";
	SetText(Text(EnumText(stat)), GetStatString(stat, beforeValue, false), after);
}

void UIStatsUnit::UpdateStatsDepartment(eDepartmentOptStatsType type, float addValue)
{
	kStatsLabel->SetText(Text(EnumText(type)));
	ShowText(kAddValueLabel, ToPercent(addValue, true));
}

void UIStatsUnit::UpdateLevel(std::string_view text)
{
	kStatsLabel->SetText(Text("LvNow", ""));
	kNormalValueLabel->SetText(text);
}

void UIUpDownLabelUnit::SetArrow(int value)
{
	::SetActive(kArrow, value != 0);
	kArrow->SetFlip(value < 0 ? eFlip::Vertical : eFlip::None);
	kArrow->SetColor(value == 0 ? equalsColor : value > 0 ? upColor : downColor);
}

void UIUpDownLabelUnit::SetData(int value, std::string_view text)
{
	// First, as the label copies the colour that SetArrow gives the arrow.
	SetArrow(value);
	kLabel->SetColor(kArrow->GetColor());
	kLabel->SetText(value == 0 ? "-" : text);
}

void UIUpDownLabelUnit::SetData(eArtifactsOptType type, int value) { SetData(value, GetStatString(type, value, true)); }

void UIStatsChangeUnit::SetUnit(int beforePower, int afterPower)
{
	kBGSpr->SetSprite(afterPower < beforePower ? "baseStat_Down" : "baseStat_Up");
	kStatsUnit->SetText(Text("Common_Word_BattlePower"), ToCount(beforePower), "");
	// The difference sets arrow and colour, while the text is the new total, or "-" when nothing
	// changed.
	kUpDownLabelUnit->SetData(afterPower - beforePower, ToCount(afterPower));
	SetActive(true);
	_hide.Start(AutoHide());
}

Task UIStatsChangeUnit::AutoHide()
{
	co_await RealSeconds(GameInfo::Instance().GameConfig.MessageToastDuration);
	SetActive(false);
}
