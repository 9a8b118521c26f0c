/*
 * Decides who works in the departments' slots, from the test of a single unit up to refilling
 * whole slots. Matching units to conditions is the core: CanStartWork judges a line-up by it, and
 * AutoFillWork learns from it which conditions are still open before it takes units from a pool
 * ranked by WorkUses. Functions with a const GameInfo give a result or change the lists handed to
 * them, while those with a mutable one write line-ups or works into the player's slots.
 */
#include "game/rules/DepartmentLineUp.h"

#include "game/rules/AccountOptions.h"
#include "game/rules/BattlePlan.h"
#include "game/rules/Decks.h"
#include "game/rules/Growth.h"
#include "game/rules/Levels.h"
#include "game/rules/School.h"
#include "game/rules/UnitLists.h"
#include "game/state/GameInfo.h"

#include <set>

using enum eDepartmentType;

DepartmentData GetDepartment(const GameInfo& info, eDepartmentType type)
{
	if (const DepartmentData* department = info.DepartmentList.Look(static_cast<int64_t>(type)))
		return *department;
	const SchoolDepartmentRow* row =
		info.GameTable->FindSchoolDepartment([type](const SchoolDepartmentRow& each) { return each.Type == type; });
	return row ? DepartmentData(*row) : DepartmentData();
}

int GetTotalDepartmentLevel(const GameInfo& info)
{
	return GetDepartment(info, Physical).Level + GetDepartment(info, Research).Level + GetDepartment(info, Cheering).Level;
}

const SchoolDepartmentPlayRow* FindDepartmentPlay(const GameInfo& info, eDepartmentType type, int slot, int level)
{
	return info.GameTable->FindSchoolDepartmentPlay([=](const SchoolDepartmentPlayRow& row) {
		return row.Type == static_cast<int>(type) && row.Slot == slot && row.DepartmentLv == level;
	});
}

int GetDepartmentUnitExp(const GameInfo& info, const SchoolDepartmentPlayRow& play)
{
	const float bonus = GetAccountOptionValue_School(info, eAccountOptionType::AOUp_School_DepartmentRewardValue, play.Type);
	// A negative bonus counts as none, and the fraction of the extra is cut off: 50 with a bonus
	// of 0.25 gives 50 + 12 = 62.
	return play.UnitExp + TruncateToInt(std::max(bonus, 0.0f) * static_cast<float>(play.UnitExp));
}

std::vector<UnitRef> GetOwnedUnits(const GameInfo& info, std::span<const int64_t> uids)
{
	// Units without a table row are dropped as well, which lets HasAttribute and others read
	// TableData unchecked.
	std::vector<UnitRef> units;
	for (const int64_t uid : uids)
		if (UnitRef unit = uid != 0 ? info.GetUnitData(uid) : nullptr; unit && unit->TableData)
			units.push_back(std::move(unit));
	return units;
}

bool SuitsDepartment(const UnitData& unit, eDepartmentType type)
{
	// The threshold applies to the rarity in Planning and to the grade in the other departments;
	// Physical has none.
	constexpr int kLeast = 3;
	return unit.TableData && (type == Physical || (type == Planning ? unit.Rarity : unit.Grade) >= kLeast);
}

bool HasAttribute(std::span<const UnitRef> units, eUnitAttributeType attribute)
{
	return std::ranges::any_of(units, [attribute](const UnitRef& unit) { return unit->TableData->AttributeType == attribute; });
}

/// Removes it from `units`. Null if none meets the condition.
static UnitRef TakeFirstFor(const DepartmentConditionData& condition, std::vector<UnitRef>& units)
{
	const auto found = std::ranges::find_if(units, [&](const UnitRef& unit) { return unit->IsDepartmentCondiCheck(condition); });
	if (found == units.end())
		return nullptr;
	// Copied before the erase, which makes the iterator invalid.
	const UnitRef unit = *found;
	units.erase(found);
	return unit;
}

bool MatchConditions(std::span<DepartmentConditionData> conditions, std::vector<UnitRef> units)
{
	// The units came by value, so taking them out leaves the caller's line-up whole. A unit once
	// taken is not given back for a later condition, so the order of both lists can decide the
	// result.
	for (DepartmentConditionData& condition : conditions)
		condition.IsOn = TakeFirstFor(condition, units) != nullptr;
	return std::ranges::all_of(conditions, &DepartmentConditionData::IsOn);
}

bool CanStartWork(const SchoolDepartmentPlayRow& play, const std::vector<UnitRef>& units)
{
	// Physical work asks neither for ReqNum nor for conditions, just for somebody to go.
	if (units.empty() || play.Type == static_cast<int>(Physical))
		return !units.empty();
	std::vector<DepartmentConditionData> conditions = GetDepartmentCondiList(play);
	return std::ssize(units) >= play.ReqNum && MatchConditions(conditions, units);
}

/// Moves to the end of `pool` one unit for each seat of the other idle slots that not everybody may take.
static void KeepForOtherSlots(const GameInfo& info, std::vector<UnitRef>& pool, const SchoolDepartmentPlayRow& play)
{
	// Works on a pool that is already sorted with the best first. What it sets aside is not
	// removed for good but goes to the end, so AutoFillWork can still use it when nobody else is
	// left.
	std::vector<UnitRef> kept;
	const auto keep = [&](eDepartmentType type, const DepartmentConditionData* condition) {
		// Searches from the back, so the other slots are given the least useful unit that will do.
		const auto found = std::find_if(pool.rbegin(), pool.rend(), [&](const UnitRef& unit) {
			return SuitsDepartment(*unit, type) && (!condition || unit->IsDepartmentCondiCheck(*condition));
		});
		if (found == pool.rend())
			return;
		kept.push_back(*found);
		// The base of a reverse iterator lies one element behind the one it shows; stepping on
		// first makes it point at the found unit.
		pool.erase(std::next(found).base());
	};
	std::vector<std::pair<eDepartmentType, int>> seats; // without a condition
	for (const DepartmentSlotRef& slot : info.DepartmentSlotList)
	{
		const bool isThis = slot->DepartmentType == static_cast<eDepartmentType>(play.Type) && slot->SlotNum == play.Slot;
		// Physical slots take anybody and busy ones need nobody now, so neither has a claim on the
		// pool.
		if (isThis || slot->DepartmentType == Physical || GetDepartmentState(info, slot.get()) != eDepartmentState::Wait)
			continue;
		const SchoolDepartmentPlayRow* work = info.GameTable->FindSchoolDepartmentPlay(slot->DepartmentPlayID);
		// A slot with no known work is judged by the one that fits its department's present level.
		if (!work)
			work = FindDepartmentPlay(info, slot->DepartmentType, slot->SlotNum, GetDepartment(info, slot->DepartmentType).Level);
		if (!work)
			continue;
		const std::vector<DepartmentConditionData> conditions = GetDepartmentCondiList(*work);
		for (const DepartmentConditionData& condition : conditions)
			keep(slot->DepartmentType, &condition);
		// Seats without a condition wait until the conditions of all slots are served, as those
		// are harder to meet. For five seats and two conditions the count is 3; a count of 0 or
		// less keeps nobody.
		seats.emplace_back(slot->DepartmentType, work->ReqNum - static_cast<int>(conditions.size()));
	}
	for (auto [type, count] : seats)
		for (; count > 0; count--)
			keep(type, nullptr);
	// Reversed, so the units kept first, for the conditions, stand at the very end and are drawn
	// last.
	pool.insert(pool.end(), kept.rbegin(), kept.rend());
}

namespace
{

/// What the work would do for a unit, and whether the player may want it elsewhere. The best to send comes first.
enum class eUseOfWork
{
	Team,         // learns from it
	Newcomer,     // of a high grade and still at the beginning, and nobody of his kind is played
	Bench,        // others who learn from it
	NearlyCapped, // most of the experience would be lost
	Double,       // of a low grade, like most puddings
	Capped,
	Material, // a double of a high grade: it could raise others
};

// A sort key for one work: smaller values of eUseOfWork come first, so the order of that enum is
// the order of preference. The constructor goes through the player's units once, for the highest
// level and the kinds that are in a deck. It keeps a reference to the GameInfo, which must outlive
// it.
class WorkUses
{
public:
	WorkUses(const GameInfo& info, const SchoolDepartmentPlayRow& play) : _info(info), _exp(GetDepartmentUnitExp(info, play))
	{
		for (const UnitRef& unit : info.UnitList)
		{
			_highest = std::max(_highest, unit->Level);
			if (IsInAnyDeck(info, unit->UnitUID))
				_played.insert(unit->TableID);
		}
	}

	eUseOfWork operator()(const UnitRef& unit) const
	{
		constexpr int kPlenty = 3; // higher ones are wanted as material
		const bool isInTeam = IsInAnyDeck(_info, unit->UnitUID);
		const bool isPupil = unit->TableData->BookIdx > 0;
		// A unit in a deck is never a double. Outside the decks, any copy but the best one is, and
		// so is every unit without a positive BookIdx.
		const bool isDouble = !isInTeam && (!isPupil || unit != FindBestCopy(_info.UnitList.Items(), unit->TableID));
		if (isDouble)
			return unit->Grade > kPlenty ? eUseOfWork::Material : eUseOfWork::Double;
		// Comes before the level tests, so that a beginner of a high grade is set apart from the
		// bench. If a unit of his kind is in a deck, he ranks as material instead.
		if (unit->Grade > kPlenty && !isInTeam && IsBeginner(_info, *unit, _highest))
			return _played.contains(unit->TableID) ? eUseOfWork::Material : eUseOfWork::Newcomer;
		if (unit->Level >= GetUnitLevelCap(_info, unit->Grade))
			return eUseOfWork::Capped;
		const int most = GetMaxExp(_info, GetUnitLevelGroup(_info, *unit));
		// With most at 1000 and a work that gives 800, the room needed is min(800, 500) = 500: at
		// 500 experience the unit still counts as learning, at 501 it is nearly capped.
		if (most - unit->Exp < std::min(_exp, most / 2)) // a low grade never has room for all of it
			return eUseOfWork::NearlyCapped;
		return isInTeam ? eUseOfWork::Team : eUseOfWork::Bench;
	}

private:
	const GameInfo& _info;
	int _exp;
	int _highest = 0;
	std::set<int> _played; // kinds
};

} // namespace

void AutoFillWork(
	const GameInfo& info, std::vector<UnitRef>& lineUp, std::vector<UnitRef> pool, const SchoolDepartmentPlayRow& play)
{
	// Stable, so units of equal use stay in the order that the caller gave them.
	std::ranges::stable_sort(pool, {}, WorkUses(info, play));
	// Needs the sorted pool, since it takes the least useful from the back, and must come before
	// any unit is drawn.
	KeepForOtherSlots(info, pool, play);
	std::vector<DepartmentConditionData> conditions = GetDepartmentCondiList(play);
	const auto seats = static_cast<size_t>(play.ReqNum);
	// Called for the IsOn marks alone: they tell which conditions the present line-up leaves open.
	MatchConditions(conditions, lineUp);
	// Open conditions come first, while there are seats; otherwise better-ranked units could fill
	// the line-up without meeting them. TakeFirstFor removes its choice from the pool, so the loop
	// below cannot add it twice.
	for (const DepartmentConditionData& condition : conditions)
		if (lineUp.size() < seats && !condition.IsOn)
			if (UnitRef unit = TakeFirstFor(condition, pool))
				lineUp.push_back(std::move(unit));
	for (const UnitRef& unit : pool)
		if (lineUp.size() < seats)
			lineUp.push_back(unit);
}

void AutoFillCheering(std::vector<UnitRef>& lineUp, std::span<const UnitRef> pool, size_t seats)
{
	// Each attribute is taken once, counting those already in the line-up and those just added.
	// Seats stay empty if the pool has too few attributes.
	for (const UnitRef& unit : pool)
		if (lineUp.size() < seats && !HasAttribute(lineUp, unit->TableData->AttributeType))
			lineUp.push_back(unit);
}

void FreeFromOtherSlots(GameInfo& info, const DepartmentSlotData& started)
{
	for (DepartmentSlotData& other : info.DepartmentSlotList.Mutable())
		for (const int64_t uid : started.UIDList)
			if (&other != &started && uid != 0) // empty seats stay
				std::erase(other.UIDList, uid);
}

bool IsLongestWork(const GameInfo& info, const DepartmentSlotData& slot, int playId)
{
	const SchoolDepartmentPlayRow* play = info.GameTable->FindSchoolDepartmentPlay(playId);
	// A work at or above the department's level counts even without the flag. The flag covers a
	// work that was the longest when chosen and has since been overtaken by a level-up.
	return (slot.IsLongest && slot.DepartmentPlayID == playId) ||
		(play && play->DepartmentLv >= GetDepartment(info, slot.DepartmentType).Level);
}

void FollowDepartmentLevels(GameInfo& info)
{
	for (DepartmentSlotData& slot : info.DepartmentSlotList.Mutable())
	{
		if (!slot.IsLongest || GetDepartmentState(info, &slot) != eDepartmentState::Wait)
			continue;
		const int level = GetDepartment(info, slot.DepartmentType).Level;
		const SchoolDepartmentPlayRow* longest = FindDepartmentPlay(info, slot.DepartmentType, slot.SlotNum, level);
		// If the line-up cannot do the new work, the slot keeps the old one and its IsLongest, so
		// the next call tries again.
		if (longest && CanStartWork(*longest, GetOwnedUnits(info, slot.UIDList)))
			slot.DepartmentPlayID = longest->ID;
	}
}

std::vector<DepartmentSlotData> GetRestartableSlots(const GameInfo& info)
{
	std::vector<DepartmentSlotData> slots;
	for (const DepartmentSlotRef& slot : info.DepartmentSlotList)
	{
		const SchoolDepartmentPlayRow* play = info.GameTable->FindSchoolDepartmentPlay(slot->DepartmentPlayID);
		if (!play || GetDepartmentState(info, slot.get()) != eDepartmentState::Wait)
			continue;
		const std::vector<UnitRef> units = GetOwnedUnits(info, slot->UIDList);
		// Every entry must be either empty or an owned unit: {5, 0, 7} passes as 2 + 1 = 3, but
		// with 7 gone it is 1 + 1 and the slot is left out.
		const bool isWhole = std::ssize(units) + std::ranges::count(slot->UIDList, 0) == std::ssize(slot->UIDList);
		const auto isBusy = [&info](const UnitRef& unit) { return unit->IsDepartmentEquipUnit(info); };
		if (isWhole && std::ranges::none_of(units, isBusy) && CanStartWork(*play, units))
			slots.push_back(*slot);
	}
	return slots;
}

bool ReplaceTheCapped(const GameInfo& info, std::vector<DepartmentSlotData>& slots)
{
	const auto learns = [&info](const UnitRef& unit) { return unit->Level < GetUnitLevelCap(info, unit->Grade); };
	std::vector<UnitRef> free = info.UnitList.Items();
	// Leaves those who can still learn, are not assigned to a department, and are in none of the
	// given line-ups.
	std::erase_if(free, [&](const UnitRef& unit) {
		const auto goes = [&unit](const DepartmentSlotData& slot) { return std::ranges::count(slot.UIDList, unit->UnitUID) > 0; };
		return !learns(unit) || unit->IsDepartmentEquipUnit(info) || std::ranges::any_of(slots, goes);
	});
	// Power decides between units of equal use, because the stable sort for each slot below keeps
	// this order.
	SortUnitList(info, eUnitSortType::BattlePower, free, false);
	const size_t atHome = free.size();
	for (DepartmentSlotData& slot : slots)
	{
		// The work must exist in the table, as it does for slots from GetRestartableSlots.
		const SchoolDepartmentPlayRow& play = *info.GameTable->FindSchoolDepartmentPlay(slot.DepartmentPlayID);
		const std::vector<UnitRef> before = GetOwnedUnits(info, slot.UIDList);
		const WorkUses use(info, play);
		// Sorted anew for each slot, since how much experience would be lost depends on its work.
		std::ranges::stable_sort(free, {}, use);
		for (const UnitRef& capped : before)
			for (auto other = free.begin(); !learns(capped) && other != free.end(); ++other)
			{
				// Read afresh, as an earlier exchange may have changed the slot's list. The
				// exchange is tried on this copy first and written to the slot once the line-up is
				// known to meet the work's conditions.
				std::vector<UnitRef> lineUp = GetOwnedUnits(info, slot.UIDList);
				std::ranges::replace(lineUp, capped, *other);
				if (use(*other) > eUseOfWork::NearlyCapped || !SuitsDepartment(**other, slot.DepartmentType) ||
					!CanStartWork(play, lineUp))
					continue;
				std::ranges::replace(slot.UIDList, capped->UnitUID, (*other)->UnitUID);
				// Takes the newcomer off the list so that no other seat gets him too. The erase
				// makes `other` invalid, so the loop has to end here.
				free.erase(other);
				break;
			}
	}
	// Each exchange takes one unit off the list, so a shorter list means that somebody was
	// replaced.
	return free.size() < atHome;
}

bool SetIdleWorkLevel(GameInfo& info, int level)
{
	bool isAnySet = false;
	for (DepartmentSlotData& slot : info.DepartmentSlotList.Mutable())
	{
		// Looked up directly, without GetDepartment's fallback, so slots of a department not in
		// the player's list are skipped.
		const DepartmentData* department = info.DepartmentList.Look(static_cast<int64_t>(slot.DepartmentType));
		if (!department || GetDepartmentState(info, &slot) != eDepartmentState::Wait)
			continue;
		// For a department at level 7, asking for 10 chooses the work of level 7 and marks it as
		// the longest; asking for 5 chooses level 5 without the mark. FollowDepartmentLevels later
		// raises marked slots only.
		if (const auto* play = FindDepartmentPlay(info, slot.DepartmentType, slot.SlotNum, std::min(department->Level, level)))
		{
			slot.DepartmentPlayID = play->ID;
			slot.IsLongest = level >= department->Level;
			isAnySet = true;
		}
	}
	return isAnySet;
}
