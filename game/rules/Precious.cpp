/*
 * Judges units that are to leave in two ways: each by itself, and by how many of its TableID would
 * stay behind. HasPrecious looks at a finished selection as a whole, while ListSpare builds one
 * and updates the counts after each pick.
 */
#include "game/rules/Precious.h"

#include "game/rules/Decks.h"
#include "game/rules/Locks.h"
#include "game/state/GameInfo.h"

#include <algorithm>
#include <map>

static bool IsPrecious(const GameInfo& info, const UnitData& unit, eUnitUse use)
{
	const bool countsValue = use == eUnitUse::Sale || use == eUnitUse::Level;
	return IsInAnyDeck(info, unit.UnitUID) || IsCheckTrainedUnit(unit) || (countsValue && IsCheckValuableUnit(unit));
}

/// How many of each kind stay.
static std::map<int, int> CountStaying(const GameInfo& info, std::span<const UnitRef> leaving)
{
	std::map<int, int> copies;
	for (const UnitRef& unit : info.UnitList)
		copies[unit->TableID]++;
	for (const UnitRef& unit : leaving)
		copies[unit->TableID]--;
	return copies;
}

bool HasPrecious(const GameInfo& info, std::span<const UnitRef> leaving, eUnitUse use)
{
	std::map<int, int> staying = CountStaying(info, leaving);
	// The counts are taken after all have left: of two copies either may go alone, but both
	// together leave 0 and make the answer true.
	return std::ranges::any_of(
		leaving, [&](const UnitRef& unit) { return staying[unit->TableID] < 1 || IsPrecious(info, *unit, use); });
}

std::vector<UnitRef> ListSpare(
	const GameInfo& info, std::span<const UnitRef> candidates, std::span<const UnitRef> leaving, eUnitUse use)
{
	std::map<int, int> staying = CountStaying(info, leaving);
	std::vector<UnitRef> spare;
	// More than one must stay before a pick, so that one is left after it. Of three equal copies
	// the first two are picked, which takes the count from 3 to 1, and the third stays.
	for (const UnitRef& unit : candidates)
		if (std::ranges::count(leaving, unit) == 0 && unit->LockState(info) == eUnitLockFlag::None &&
			!IsPrecious(info, *unit, use) && staying[unit->TableID] > 1)
		{
			staying[unit->TableID]--;
			spare.push_back(unit);
		}
	return spare;
}

bool IsPrecious(const ArtifactData& core) { return core.EquipUnitUID > 0 || IsCheckValuableArtifact(core); }
