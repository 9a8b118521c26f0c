/// The rules of a run of repeated battles that AutoBattleData does not hold: its length, its AP items, its stop messages, the
/// waiting units, and the switches of automatic skills and targets.
#pragma once

#include "game/rules/DeckEditing.h"
#include "schema/ScreenEnums.h"

/// The most runs that may be chosen, as a multiple of what one battle counts for. 0 with too few auto-battle tickets.
int GetRunCountLimit(const GameInfo& info, int multiple, bool usesTickets);
/// After so many steps of one battle up or down. Never below one battle.
int StepRunCount(int count, int steps, int multiple, int limit);

/// Null if the tables have no item that refills AP.
const ItemTbLRow* FindAPItem(const GameInfo& info);
/// How many refills pay for the next battle: 0 if none is needed, nothing if they do not suffice or may not be used.
std::optional<int> CountAPItemsNeeded(const GameInfo& info, const StageRow& stage);
/// Empty for a run that goes on or is complete.
std::string GetStopMessage(const GameInfo& info, eCanStartBattle reason);

// Waiting units: their uids in the order in which they step in, 0 for an empty entry ---------------------------------------

using WaitingUids = std::array<int64_t, std::tuple_size_v<decltype(AutoBattleData::WaitUnitDataList)>>;

/// All units outside of the deck, by grade.
PickerList ListWaitCandidates(const GameInfo& info, const BattlePlan& plan, const FilterData& filter, bool isDescending);
void AutoFillWaitList(WaitingUids& list, const std::vector<UnitRef>& candidates);
/// Without gaps, and without units that are gone or may not fight.
void SaveWaitList(const GameInfo& info, const BattlePlan& plan, const WaitingUids& list);

// Automatic skills and targets ----------------------------------------------------------------------------------------------

/// `skill` counts from 0. The basic attack can only be the round's first skill.
eAutoBattleSkillState GetAutoSkillState(const UnitData& unit, const UnitAutoSkillData& settings, int skill, eIconType which);
/// A skill that is not to be used is never a chosen one, and the other way round.
void ToggleAutoSkill(UnitAutoSkillData& settings, int skill, eIconType which);
/// Adds or removes a priority; the second moves up. False for a third.
bool ToggleAutoTarget(eAutoBattleTargetType& first, eAutoBattleTargetType& second, eAutoBattleTargetType tapped);
