/// What units are worth: as material for others, and when they are sold.
#pragma once

#include "game/state/UnitData.h"

#include <span>

class GameInfo;
class MaterialSlotData;

/// Experience for a unit of this element. `count` -1 takes as many as were chosen; a unit always counts once.
int GetUnitMaterialExp(const GameInfo& info, const MaterialSlotData& material, int attributeType, int count = -1);

/// In gold.
int GetUnitSellPrice(const GameInfo& info, const UnitData& unit);
/// Items that only units of the highest grade give.
int GetUnitSellHonor(const GameInfo& info, const UnitData& unit);
int GetUnitSellTotalHonor(const GameInfo& info, std::span<const UnitRef> units);
