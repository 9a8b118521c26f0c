#include "game/rules/Missed.h"

#include "game/rules/Artifacts.h"
#include "game/rules/Locks.h"
#include "game/rules/UnitLists.h"
#include "game/state/GameInfo.h"

#include <algorithm>
#include <map>
#include <set>

namespace
{

/// Who stays: all at first, and then fewer.
class Staying
{
public:
	Staying(const GameInfo& info, eUnitUse use) : _use(use)
	{
		for (const UnitRef& unit : info.UnitList)
			Add(*unit);
		for (const DeckRef& deck : info.DeckDataList)
			_members.insert(deck->UnitUIDList.begin(), deck->UnitUIDList.end());
	}

	void Add(const UnitData& unit) { _grades[unit.TableID].insert(unit.Grade); }
	void Remove(const UnitData& unit)
	{
		std::multiset<int>& grades = _grades[unit.TableID];
		if (const auto copy = grades.find(unit.Grade); copy != grades.end())
			grades.erase(copy);
	}

	/// For a unit that does not stay.
	eMissed ReasonToMiss(const UnitData& unit)
	{
		const std::multiset<int>& copies = _grades[unit.TableID];
		if (_members.contains(unit.UnitUID))
			return eMissed::InTeam;
		if (copies.empty())
			return eMissed::LastCopy;
		if (*copies.rbegin() < unit.Grade)
			return eMissed::BestCopy;
		if (IsCheckTrainedUnit(unit))
			return eMissed::Trained;
		const bool isFodder = _use == eUnitUse::Sale || _use == eUnitUse::Level;
		return isFodder && IsCheckValuableUnit(unit) ? eMissed::Precious : eMissed::None;
	}

private:
	eUnitUse _use;
	std::map<int, std::multiset<int>> _grades; // of all copies, by row
	std::set<int64_t> _members;
};

} // namespace

static std::vector<UnitRef> Sorted(const GameInfo& info, std::span<const UnitRef> units, bool isAscending)
{
	std::vector<UnitRef> sorted(units.begin(), units.end());
	SortUnitList(info, eUnitSortType::Grade, sorted, isAscending);
	return sorted;
}

std::vector<MissedThing> FindMissedUnits(const GameInfo& info, std::span<const UnitRef> leaving, eUnitUse use)
{
	Staying staying(info, use);
	for (const UnitRef& unit : leaving)
		staying.Remove(*unit);
	std::vector<MissedThing> missed;
	for (const UnitRef& unit : Sorted(info, leaving, false))
	{
		if (const eMissed reason = staying.ReasonToMiss(*unit); reason != eMissed::None)
			missed.push_back({ RewardData(unit->UnitUID, eREWARDTYPE::UNIT, unit->TableID, 1, false), reason });
		staying.Add(*unit); // the next copy is neither the last nor the best
	}
	return missed;
}

std::vector<MissedThing> FindMissedArtifacts(std::span<const ArtifactRef> leaving)
{
	std::vector<MissedThing> missed;
	for (const ArtifactRef& core : leaving)
		if (IsCheckValuableArtifact(*core))
			missed.push_back({ RewardData(core->ArtifactUID, eREWARDTYPE::ARTIFACT, core->TableID, 1, false),
				core->Level > 0 ? eMissed::Improved : eMissed::Precious });
	return missed;
}

UnitOffer OfferUnits(const GameInfo& info, std::span<const UnitRef> candidates, std::span<const UnitRef> leaving, eUnitUse use)
{
	Staying staying(info, use);
	for (const UnitRef& unit : leaving)
		staying.Remove(*unit);
	UnitOffer offer;
	std::vector<std::pair<eMissed, UnitRef>> missed;
	for (const UnitRef& unit : Sorted(info, candidates, true))
	{
		if (unit->LockState(info) != eUnitLockFlag::None || std::ranges::find(leaving, unit) != leaving.end())
			continue;
		staying.Remove(*unit);
		const eMissed reason = staying.ReasonToMiss(*unit);
		if (reason == eMissed::None)
		{
			offer.spare.push_back(unit);
			continue;
		}
		staying.Add(*unit);
		missed.emplace_back(reason, unit);
	}
	std::ranges::stable_sort(missed, {}, &std::pair<eMissed, UnitRef>::first);
	for (const auto& [reason, unit] : missed)
		offer.missed.push_back(unit);
	return offer;
}

std::vector<ArtifactRef> OfferArtifacts(std::span<const ArtifactRef> candidates)
{
	std::vector<ArtifactRef> spare;
	for (const ArtifactRef& core : candidates)
		if (core->LockState() == eArtifactLockFlag::None && !IsCheckValuableArtifact(*core))
			spare.push_back(core);
	SortArtifactList(eArtifactSortType::Grade, spare, true);
	return spare;
}
