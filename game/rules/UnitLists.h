/// Lists of units as the screens show them: filtered and sorted.
#pragma once

#include "game/state/SelectionData.h"
#include "game/state/UnitData.h"
#include "schema/UnitEnums.h"

#include <span>
#include <vector>

class GameInfo;

bool CheckUnitFilter(const UnitData& unit, const FilterData& filter);
bool CheckUnitFilter_Table(const UnitRow& row, const FilterData& filter);
std::vector<UnitRef> FilterUnitList(std::span<const UnitRef> units, const FilterData& filter);
std::vector<const UnitRow*> FilterUnitList(std::span<const UnitRow* const> rows, const FilterData& filter);

/// The best first, or the other way round.
void SortUnitList(const GameInfo& info, eUnitSortType type, std::vector<UnitRef>& units, bool isAscending);
/// The most powerful first, and those of the teams before all others.
void SortByUse(const GameInfo& info, std::vector<UnitRef>& units);
