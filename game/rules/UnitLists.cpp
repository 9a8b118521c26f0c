/*
 * Picks and orders units for lists. Filtering works on owned units and on bare table rows alike,
 * as the check of a unit adds its grade to the check of its row. Sorting turns a unit into a list
 * of keys, the wanted one first and the tie-breakers behind it. Power is not at hand in a unit, so
 * SortUnitList writes it into TempSortPower before the keys are built.
 */
#include "game/rules/UnitLists.h"

#include "game/rules/Decks.h"
#include "game/rules/Filters.h"
#include "game/rules/SortByKeys.h"
#include "game/state/GameInfo.h"
#include "game/state/UnitStatSheet.h"

// Filters -------------------------------------------------------------------------------------------------------------

bool CheckUnitFilter_Table(const UnitRow& row, const FilterData& filter)
{
	// The four tests are joined, so a row has to pass each of them. Grade is missing because it
	// belongs to an owned unit, not to a row.
	return PassesFilter(filter.Rarity(), static_cast<int>(row.Rarity)) &&
		PassesFilter(filter.Attribute(), static_cast<int>(row.AttributeType)) &&
		PassesFilter(filter.Disposition(), static_cast<int>(row.Disposition)) &&
		PassesFilter(filter.Class(), static_cast<int>(row.ClassType));
}

bool CheckUnitFilter(const UnitData& unit, const FilterData& filter)
{
	// A unit that the tables do not know yet has no rarity, no element and so on.
	static const UnitRow unknown;
	return PassesFilter(filter.Grade(), unit.Grade) && CheckUnitFilter_Table(unit.TableData ? *unit.TableData : unknown, filter);
}

std::vector<UnitRef> FilterUnitList(std::span<const UnitRef> units, const FilterData& filter)
{
	// Those that pass keep the order they came in.
	std::vector<UnitRef> passed;
	for (const UnitRef& unit : units)
		if (CheckUnitFilter(*unit, filter))
			passed.push_back(unit);
	return passed;
}

std::vector<const UnitRow*> FilterUnitList(std::span<const UnitRow* const> rows, const FilterData& filter)
{
	std::vector<const UnitRow*> passed;
	for (const UnitRow* row : rows)
		if (CheckUnitFilter_Table(*row, filter))
			passed.push_back(row);
	return passed;
}

// Order ---------------------------------------------------------------------------------------------------------------

static SortKeys KeysOf(const UnitData& unit, eUnitSortType type)
{
	switch (type)
	{
	case eUnitSortType::BattlePower:
		// The cast drops the fraction: powers of 1500.9 and 1500.2 tie, and the grade decides.
		// UnitUID at the end separates units that are equal in everything else.
		return { static_cast<int64_t>(unit.TempSortPower), unit.Grade, unit.Evolution, unit.Rarity, unit.Level, unit.TableID,
			unit.UnitUID };
	case eUnitSortType::Grade:
		return { unit.Grade, unit.Evolution, unit.Rarity, unit.Level, unit.TableID, unit.UnitUID };
	case eUnitSortType::Rarity:
		// TableID stands directly behind the rarity, so copies of the same unit stay together and
		// grade only orders within them.
		return { unit.Rarity, unit.TableID, unit.Grade, unit.Evolution, unit.Level, unit.UnitUID };
	case eUnitSortType::Level:
		return { unit.Level, unit.Grade, unit.Evolution, unit.Rarity, unit.TableID, unit.UnitUID };
	case eUnitSortType::UID:
		return { unit.UnitUID };
	case eUnitSortType::_MAX_:
		break;
	}
	return {};
}

void SortUnitList(const GameInfo& info, eUnitSortType type, std::vector<UnitRef>& units, bool isAscending)
{
	if (units.size() < 2)
		return;
	if (type == eUnitSortType::BattlePower)
	{
		// Done once per unit and before sorting, because KeysOf merely reads the field. It is
		// written into the units themselves, and other sort types neither refresh nor use it.
		UnitStatSheet sheet(info);
		for (const UnitRef& unit : units)
			unit->TempSortPower = static_cast<float>(sheet.PowerOf(*unit));
	}
	SortByKeys(units, isAscending, [type](const UnitData& unit) { return KeysOf(unit, type); });
}

void SortByUse(const GameInfo& info, std::vector<UnitRef>& units)
{
	SortUnitList(info, eUnitSortType::BattlePower, units, false);
	// Has to follow the sort and has to be stable, so that both groups stay ordered by power.
	// Powers 900, 800, 700, 600 with 800 and 600 in decks become 800, 600, 900, 700.
	std::ranges::stable_partition(units, [&info](const UnitRef& unit) { return IsInAnyDeck(info, unit->UnitUID); });
}
