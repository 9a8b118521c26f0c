/*
 * Reckons what items and units are worth: experience as material, gold and honor items when sold.
 * The rates for units come from GameConfig, the amounts from the table row or the unit itself, and
 * nothing is changed here.
 */
#include "game/rules/UnitValues.h"

#include "engine/core/Math.h"
#include "game/rules/ByIndex.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"

int GetUnitMaterialExp(const GameInfo& info, const MaterialSlotData& material, int attributeType, int count)
{
	if (material.Type == eREWARDTYPE::ITEM)
	{
		const ItemTbLRow* item = material.itemData ? material.itemData->TableData : nullptr;
		// An item without its row gives 0. With Value1 10, Value2 15 and 4 chosen, a matching
		// element gets 60, another 40.
		const int each = !item ? 0 : item->TypeValue == attributeType ? item->Value2 : item->Value1;
		return (count == -1 ? material.SelCount : count) * each;
	}
	if (!material.unitData)
		return 0;
	const UnitData& unit = *material.unitData;
	// Neither `count` nor SelCount is read for a unit. At 100 for its grade, a weight of 0.5 and
	// 51 earned, it gives 100 + 25 = 125.
	return ValueAt(info.GameConfig.UnitLevelUpExpByGrade, unit.Grade) +
		TruncateToInt(info.GameConfig.UnitLevelUpExpMatWeigth * static_cast<float>(unit.Exp));
}

int GetUnitSellPrice(const GameInfo& info, const UnitData& unit)
{
	const auto price = static_cast<float>(unit.TableData ? unit.TableData->BuyPrice : 0);
	return TruncateToInt(
		ClampedValueAt(info.GameConfig.UnitSellPriceByGrade, unit.Grade) * price * info.GameConfig.UnitBuyToSellRatio);
}

int GetUnitSellHonor(const GameInfo& info, const UnitData& unit)
{
	return unit.Grade < info.GameConfig.UnitMaxGrade ? 0 : info.GameConfig.UnitSellGetItemCnt;
}

int GetUnitSellTotalHonor(const GameInfo& info, std::span<const UnitRef> units)
{
	int sum = 0;
	for (const UnitRef& unit : units)
		sum += GetUnitSellHonor(info, *unit);
	return sum;
}
