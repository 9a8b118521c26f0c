/*
 * Turns rarities and per mille rates into colours, sprites and texts for the small summon widgets.
 * Each widget is filled by one call and keeps no data of its own, so a change of rarity or rate
 * needs another call.
 */
#include "game/ui/summon/RarityUnits.h"

#include "engine/core/Text.h"
#include "game/base/Formats.h"
#include "game/rules/Pictures.h"
#include "game/rules/SummonRules.h"
#include "game/ui/common/widgets/Fill.h"

Color GetRarityColor(eRarityType rarity)
{
	const auto& colors = GameInfo::Instance().GameConfig.UnitRarityTypeColor;
	// A rarity of 0 wraps round to the largest size_t, so the one comparison below catches values
	// under and over the table.
	const size_t place = static_cast<size_t>(rarity) - 1;
	return place < colors.size() ? colors[place] : Color{};
}

void UIRareValueUnit::UpdateUnit(std::string_view rarityStr, std::string_view valueStr)
{
	int rarity = 0, value = 0;
	TryParseInt(rarityStr, rarity);
	TryParseInt(valueStr, value);
	ShowRarity(*kRareSpr, *kRareLabel, static_cast<eRarityType>(rarity));
	// Per mille to per cent: a cell of "125" becomes 12.5.
	kRareValueLabel->SetText(ToPercent(static_cast<float>(value) * 0.1f, true));
}

void UIPortalRateFilterBtnUnit::SetFilter(eRarityType rarity, int perMille)
{
	const bool isAll = rarity == eRarityType::NONE;
	::SetActive(kRareSpr, !isAll);
	ShowRarity(*kRareSpr, *kRareLabel, rarity);
	kProbLabel->SetText(isAll ? Text("Filter_ALL") : ToRateText(static_cast<float>(perMille)));
}

void UIPickUpLineUnit::UpdateSlot(const UnitRow& unit)
{
	using enum eRarityType;
	kBGSpr->SetSprite(Format("frmPortalBg_{0}", static_cast<int>(unit.Rarity)));
	ShowTexture(kCharTexture, GetUnitSetIconTexture(unit.Icon));
	ShowRarity(*kRareSpr, *kRareLabel, unit.Rarity);
	// Rarities other than these three leave the name uncoloured.
	const eTextColor color = unit.Rarity == Rarity_Rare ? eTextColor::Text_Rare
		: unit.Rarity == Rarity_Epic                    ? eTextColor::Text_Epic
		: unit.Rarity == Rarity_Legend                  ? eTextColor::Text_Legendary
														: eTextColor::NONE;
	kDescLabel->SetText(Text("Portal_Summon_Pickup_Unit", FLocalizeString::Instance().GetColoredText(color, Text(unit.Name))));
}
