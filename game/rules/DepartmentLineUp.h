/// The rules of department line-ups: which units may go, whether they meet the conditions, auto-fill and restarting.
#pragma once

#include "game/state/DepartmentData.h"
#include "game/state/UnitData.h"

#include <span>

/// One that the server has not told of yet stands at level 1.
DepartmentData GetDepartment(const GameInfo& info, eDepartmentType type);
/// Of the three departments that work; it unlocks the seats of the cheering decks.
int GetTotalDepartmentLevel(const GameInfo& info);
const SchoolDepartmentPlayRow* FindDepartmentPlay(const GameInfo& info, eDepartmentType type, int slot, int level);
/// What each unit learns by a work, with the school's bonus.
int GetDepartmentUnitExp(const GameInfo& info, const SchoolDepartmentPlayRow& play);
/// In order, without those that are empty or gone.
std::vector<UnitRef> GetOwnedUnits(const GameInfo& info, std::span<const int64_t> uids);

bool SuitsDepartment(const UnitData& unit, eDepartmentType type);
bool HasAttribute(std::span<const UnitRef> units, eUnitAttributeType attribute);
/// Sets every IsOn: each condition in turn takes the first unit that is left and meets it. True if all are met.
bool MatchConditions(std::span<DepartmentConditionData> conditions, std::vector<UnitRef> units);
/// Physical work takes any units; the others need a full line-up that meets the conditions.
bool CanStartWork(const SchoolDepartmentPlayRow& play, const std::vector<UnitRef>& units);

/// Fills the seats from the free units of `pool`, in its order: first whoever learns from it, of these the teams and
/// then beginners of high grades, then copies of low grades and those who learn nothing more, then doubles that could raise
/// others, and last those whom the player's other idle slots need.
void AutoFillWork(
	const GameInfo& info, std::vector<UnitRef>& lineUp, std::vector<UnitRef> pool, const SchoolDepartmentPlayRow& play);
/// Fills up to `seats` from the free units of `pool`, in its order.
void AutoFillCheering(std::vector<UnitRef>& lineUp, std::span<const UnitRef> pool, size_t seats);

/// A unit sits in one slot only: whoever has just started here leaves the line-ups of all others.
void FreeFromOtherSlots(GameInfo& info, const DepartmentSlotData& started);
/// Whether the slot is at its department's longest work by `playId`, or still at what was the longest when it was chosen.
bool IsLongestWork(const GameInfo& info, const DepartmentSlotData& slot, int playId);
/// After a level-up: the idle slots at the longest work get the new one, if their last line-up can do it.
void FollowDepartmentLevels(GameInfo& info);
/// The idle slots whose last line-up can go again.
std::vector<DepartmentSlotData> GetRestartableSlots(const GameInfo& info);
/// Whoever has learnt all that his grade allows makes room for somebody at home who still learns. True if anybody does.
bool ReplaceTheCapped(const GameInfo& info, std::vector<DepartmentSlotData>& slots);
/// Chooses the work level of every idle slot, as far as its department has come. The server hears of it at the next start.
/// False if there was no such slot.
bool SetIdleWorkLevel(GameInfo& info, int level);
