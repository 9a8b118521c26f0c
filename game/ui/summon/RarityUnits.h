/// Widgets that show a rarity by name and colour, with a rate.
#pragma once

#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"
#include "schema/UnitEnums.h"

struct UnitRow;

/// White for a rarity that has none.
Color GetRarityColor(eRarityType rarity);

/// Template: Widget/RareValue.
class UIRareValueUnit : public FUnit
{
	FIELDS(UIRareValueUnit, kRareSpr, kRareLabel, kRareValueLabel)

public:
	/// Two integers as table cells hold them; the value is per mille. Anything else counts as 0.
	void UpdateUnit(std::string_view rarityStr, std::string_view valueStr);

private:
	Sprite* kRareSpr = nullptr;
	Label *kRareLabel = nullptr, *kRareValueLabel = nullptr;
};

/// A rarity with its summed rate. Template: Widget/RateFilter.
class UIPortalRateFilterBtnUnit : public FUnit
{
	FIELDS(UIPortalRateFilterBtnUnit, kRareSpr, kRareLabel, kProbLabel)

public:
	/// NONE stands for all of them.
	void SetFilter(eRarityType rarity, int perMille);

private:
	Sprite* kRareSpr = nullptr;
	Label *kRareLabel = nullptr, *kProbLabel = nullptr;
};

/// A unit that a portal prefers. Template: Widget/PickUpLine.
class UIPickUpLineUnit : public FUnit
{
	FIELDS(UIPickUpLineUnit, kBGSpr, kCharTexture, kRareSpr, kRareLabel, kDescLabel)

public:
	void UpdateSlot(const UnitRow& unit);

private:
	Sprite *kBGSpr = nullptr, *kRareSpr = nullptr;
	Picture* kCharTexture = nullptr;
	Label *kRareLabel = nullptr, *kDescLabel = nullptr;
};
