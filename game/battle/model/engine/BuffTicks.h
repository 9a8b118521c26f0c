/// Buffs over time: healing and damage at a turn's start, the countdown of turns, and what an expiring buff leaves behind.
#pragma once

#include "game/battle/model/engine/BOContext.h"

/// Ticks, counts down and expires the unit's entries of this turn boundary.
void ExecuteBuff(BOContext& context, eBuffExcuteType boundary, Fighter& unit);

/// A burst runs several turns of an entry at once.
struct BuffTick
{
	float percent = 0; // of the usual amount; 0 or less for all of it
	int turns = 1;
};

/// Runs a heal or damage over time into `record`; other entries do nothing.
void ExecuteBuff(BOContext& context, QuestUnitActionData record, const UnitBuffData& buff, const Fighter& unit, BuffTick tick);

/// Heals the casters of the unit's `Absorb` debuffs.
void ExecuteAbsorb(BOContext& context, const Fighter& unit);

/// What `HealRateDown` leaves of a heal on the unit.
int AfterHealRateDown(BOContext& context, const Fighter& unit, int heal);
/// Makes `record` a heal of the unit by `amount`, which stops at its maximum HP.
void FillRecovery(const BOContext& context, QuestUnitActionData& record, const Fighter& unit, float amount);
