#include "game/rules/Missed.h"

#include "game/rules/ArtifactPlans.h"
#include "game/rules/Artifacts.h"
#include "game/rules/Growth.h"
#include "game/rules/Locks.h"
#include "game/rules/UnitLists.h"
#include "game/state/GameInfo.h"

#include <algorithm>
#include <map>
#include <set>

namespace
{

/// Such a guest has no page in the album and is only good as material.
bool IsPudding(const UnitData& unit) { return unit.TableData && unit.TableData->Rarity == eRarityType::Rarity_Common; }

/// Summoned so seldom that a copy is worth more to its own kind's skills than to somebody's grade, at least of a kind that the
/// player plays.
bool IsRare(const UnitData& unit) { return unit.TableData && unit.TableData->Rarity >= eRarityType::Rarity_Epic; }

bool IsLegend(const UnitData& unit) { return unit.TableData && unit.TableData->Rarity >= eRarityType::Rarity_Legend; }

/// Who stays: all at first, and then fewer.
class Staying
{
public:
	Staying(const GameInfo& info, eUnitUse use) : _use(use)
	{
		for (const DeckRef& deck : info.DeckDataList)
			_members.insert(deck->UnitUIDList.begin(), deck->UnitUIDList.end());
		for (const UnitRef& unit : info.UnitList)
		{
			Add(*unit);
			if (IsCheckTrainedUnit(*unit) || IsLegend(*unit))
				_playedKinds.insert(unit->TableID);
			const int left = CountSkillLevelsLeft(info, *unit);
			if (!_members.contains(unit->UnitUID))
			{
				int& copies = _copiesForOthers.try_emplace(unit->TableID, left).first->second;
				copies = std::min(copies, left);
				continue;
			}
			int& copies = _copiesForTeams[unit->TableID];
			copies = std::max(copies, left);
			if (unit->Grade < info.GameConfig.UnitMaxGrade)
				_gradesToRaise.insert(unit->Grade);
		}
	}

	void Add(const UnitData& unit)
	{
		_grades[unit.TableID].insert(unit.Grade);
		int& top = _topLevels[unit.TableID];
		top = std::max(top, unit.Level);
	}
	void Remove(const UnitData& unit)
	{
		std::multiset<int>& grades = _grades[unit.TableID];
		if (const auto copy = grades.find(unit.Grade); copy != grades.end())
			grades.erase(copy);
	}

	bool IsPlayed(int tableId) const { return _playedKinds.contains(tableId) || _copiesForTeams.contains(tableId); }

	/// Whether a copy of it could raise the skills of somebody in a team.
	bool IsWanted(const UnitData& unit) const
	{
		const auto copies = _copiesForTeams.find(unit.TableID);
		return copies != _copiesForTeams.end() && copies->second > 0;
	}

	/// For a unit that does not stay.
	eMissed ReasonToMiss(const UnitData& unit)
	{
		const std::multiset<int>& copies = _grades[unit.TableID];
		if (_members.contains(unit.UnitUID))
			return eMissed::InTeam;
		if (copies.empty() && !IsPudding(unit))
			return eMissed::LastCopy;
		const bool isMadeForGrades = _use == eUnitUse::Grade && !IsRare(unit) && !IsPlayed(unit.TableID);
		if (!copies.empty() && !IsPudding(unit) && !isMadeForGrades && *copies.rbegin() < unit.Grade)
			return eMissed::BestCopy;
		if (IsCheckTrainedUnit(unit) && !IsOutgrown(unit))
			return eMissed::Trained;
		if (_use == eUnitUse::Skill || (_use == eUnitUse::Grade && !IsRare(unit)))
			return eMissed::None;
		if (_use != eUnitUse::Grade && IsCheckValuableUnit(unit))
			return eMissed::Precious;
		if (std::max(static_cast<int>(copies.size()) - 1, 0) < CopiesToKeep(unit.TableID)) // of puddings, none need stay
			return eMissed::RaisesSkills;
		return _use == eUnitUse::Sale && _gradesToRaise.contains(unit.Grade) ? eMissed::RaisesGrades : eMissed::None;
	}

private:
	/// A copy that has only learned a little at the club, beside one who is far ahead.
	bool IsOutgrown(const UnitData& unit) const
	{
		constexpr int kFarAhead = 3;
		UnitData untrained = unit;
		untrained.Level = 1;
		return !IsCheckTrainedUnit(untrained) && kFarAhead * unit.Level <= _topLevels.at(unit.TableID);
	}

	/// Gold is no use for somebody whom the skills of any pupil could need. For a grade those count who are played, or might be,
	/// and for a level only the teams.
	int CopiesToKeep(int tableId) const
	{
		if (const auto team = _copiesForTeams.find(tableId); team != _copiesForTeams.end())
			return team->second;
		const auto others = _copiesForOthers.find(tableId);
		const bool counts = _use == eUnitUse::Sale || (_use == eUnitUse::Grade && IsPlayed(tableId));
		return counts && others != _copiesForOthers.end() ? others->second : 0;
	}

	eUnitUse _use;
	std::map<int, std::multiset<int>> _grades; // of all copies, by row
	std::map<int, int> _topLevels;
	std::map<int, int> _copiesForTeams;  // that the skills of their members could use up
	std::map<int, int> _copiesForOthers; // the same for whoever of a kind needs the fewest
	std::set<int> _playedKinds;
	std::set<int> _gradesToRaise; // of members; each takes others of just that grade
	std::set<int64_t> _members;
};

class StayingArtifacts
{
public:
	explicit StayingArtifacts(const GameInfo& info)
	{
		for (const ArtifactRef& core : info.ArtifactList)
			Add(*core);
		for (const UnitRef& unit : info.UnitList)
			for (size_t slot = 0; unit->TableData && IsCheckTrainedUnit(*unit) && slot < unit->EquipArtifacts.size(); slot++)
				if (const auto part = static_cast<eArtifactType>(slot + 1);
					unit->EquipArtifacts[slot] == 0 && IsCheckArtifactSlotLock(info, unit->Evolution, part) < 0)
					_emptySlots[{ part, IsModule(part) ? unit->TableData->Disposition : eUnitDispositionType::NONE }]++;
	}

	void Add(const ArtifactData& core)
	{
		_qualities[PartOf(core)].insert(QualityOf(core));
		if (core.EquipUnitUID == 0)
			_unworn[SlotFor(core)].insert(QualityOf(core));
	}
	void Remove(const ArtifactData& core)
	{
		RemoveOne(_qualities[PartOf(core)], QualityOf(core));
		if (core.EquipUnitUID == 0)
			RemoveOne(_unworn[SlotFor(core)], QualityOf(core));
	}

	/// For a core that does not stay.
	eMissed ReasonToMiss(const ArtifactData& core)
	{
		if (core.Level > 0)
			return eMissed::Improved;
		if (IsCheckValuableArtifact(core) || core.Rarity >= static_cast<int>(eRarityType::Rarity_Legend))
			return eMissed::Precious;
		if (const auto& qualities = _qualities[PartOf(core)]; qualities.empty() || *qualities.rbegin() < QualityOf(core))
			return eMissed::BestOfKind;
		return IsWearable(core) ? eMissed::Wearable : eMissed::None;
	}

private:
	using Quality = std::pair<int, int>;
	using Slot = std::pair<eArtifactType, eUnitDispositionType>; // of a weekday, if it takes modules

	static void RemoveOne(std::multiset<Quality>& qualities, Quality quality)
	{
		if (const auto one = qualities.find(quality); one != qualities.end())
			qualities.erase(one);
	}
	static Slot SlotFor(const ArtifactData& core)
	{
		const eArtifactType part = PartOf(core);
		return { part, IsModule(part) ? core.TableData->Disposition : eUnitDispositionType::NONE };
	}
	/// Whether those that stay and are as good are too few for the empty slots. The poorest ones would hardly help.
	bool IsWearable(const ArtifactData& core)
	{
		constexpr int kLeastGrade = 3;
		const std::multiset<Quality>& unworn = _unworn[SlotFor(core)];
		return core.Grade >= kLeastGrade &&
			std::distance(unworn.lower_bound(QualityOf(core)), unworn.end()) < _emptySlots[SlotFor(core)];
	}

	static Quality QualityOf(const ArtifactData& core) { return { core.Grade, core.Rarity }; }
	static eArtifactType PartOf(const ArtifactData& core) { return core.TableData ? core.TableData->Parts : eArtifactType::NONE; }

	std::map<eArtifactType, std::multiset<Quality>> _qualities;
	std::map<Slot, std::multiset<Quality>> _unworn;
	std::map<Slot, int> _emptySlots;
};

} // namespace

static std::vector<UnitRef> Sorted(const GameInfo& info, std::span<const UnitRef> units, bool isAscending)
{
	std::vector<UnitRef> sorted(units.begin(), units.end());
	SortUnitList(info, eUnitSortType::Grade, sorted, isAscending);
	return sorted;
}

static std::vector<ArtifactRef> Sorted(std::span<const ArtifactRef> cores, bool isAscending)
{
	std::vector<ArtifactRef> sorted(cores.begin(), cores.end());
	SortArtifactList(eArtifactSortType::Grade, sorted, isAscending);
	return sorted;
}

bool IsLastOfKind(const GameInfo& info, const UnitData& unit)
{
	return !IsPudding(unit) && std::ranges::count(info.UnitList, unit.TableID, &UnitData::TableID) == 1;
}

bool IsPlayed(const GameInfo& info, int tableId) { return Staying(info, eUnitUse::Grade).IsPlayed(tableId); }

bool ClaimsCopiesOnceTrained(const GameInfo& info, const UnitData& unit) { return IsRare(unit) && !IsPlayed(info, unit.TableID); }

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

std::vector<MissedThing> FindMissedArtifacts(const GameInfo& info, std::span<const ArtifactRef> leaving)
{
	StayingArtifacts staying(info);
	for (const ArtifactRef& core : leaving)
		staying.Remove(*core);
	std::vector<MissedThing> missed;
	for (const ArtifactRef& core : Sorted(leaving, false))
	{
		if (const eMissed reason = staying.ReasonToMiss(*core); reason != eMissed::None)
			missed.push_back({ RewardData(core->ArtifactUID, eREWARDTYPE::ARTIFACT, core->TableID, 1, false), reason });
		staying.Add(*core);
	}
	return missed;
}

/// `staying` are those who stay if all of `leaving` go, and `candidates` begin with the weakest.
template <class Thing, class Staying, class Locked>
static OfferOf<Thing> MakeOffer(
	Staying staying, const std::vector<Thing>& candidates, std::span<const Thing> leaving, const Locked& isLocked)
{
	for (const Thing& thing : leaving)
		staying.Remove(*thing);
	OfferOf<Thing> offer;
	std::vector<std::pair<eMissed, Thing>> missed;
	for (const Thing& thing : candidates)
	{
		if (isLocked(*thing) || std::ranges::find(leaving, thing) != leaving.end())
			continue;
		staying.Remove(*thing);
		const eMissed reason = staying.ReasonToMiss(*thing);
		if (reason == eMissed::None)
		{
			offer.spare.push_back(thing);
			continue;
		}
		staying.Add(*thing);
		missed.emplace_back(reason, thing);
	}
	std::ranges::stable_sort(missed, {}, &std::pair<eMissed, Thing>::first);
	for (const auto& [reason, thing] : missed)
		offer.missed.push_back(thing);
	return offer;
}

UnitOffer OfferUnits(const GameInfo& info, std::span<const UnitRef> candidates, std::span<const UnitRef> leaving, eUnitUse use)
{
	const Staying all(info, use);
	UnitOffer offer = MakeOffer(all, Sorted(info, candidates, true), leaving,
		[&info](const UnitData& unit) { return unit.LockState(info) != eUnitLockFlag::None; });
	std::ranges::stable_sort(
		offer.spare, {}, [&all](const UnitRef& unit) { return std::tuple(unit->Grade, IsRare(*unit), all.IsWanted(*unit)); });
	return offer;
}

ArtifactOffer OfferArtifacts(const GameInfo& info, std::span<const ArtifactRef> candidates, std::span<const ArtifactRef> leaving)
{
	return MakeOffer(StayingArtifacts(info), Sorted(candidates, true), leaving,
		[](const ArtifactData& core) { return core.LockState() != eArtifactLockFlag::None; });
}
