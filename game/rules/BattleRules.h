/// Small rules that the battle, its screens and the tutorial share: whose turn comes next, what a recorded action did, whom
/// a skill may choose.
///
/// The battle keeps its own units. Functions that take units accept any list of pointers to something with the fields and
/// functions that they use, and skip what is none.
#pragma once

#include "game/rules/BattleOptions.h"
#include "game/tables/BattleConfig.h"
#include "schema/BattleEnums.h"
#include "schema/StageEnums.h"
#include "schema/UnitEnums.h"

#include <initializer_list>
#include <span>
#include <string>
#include <vector>

class UnitSkillData;

/// The values of the running game.
const BattleConfig& GetBattleConfig();

// Turns. A unit acts when its gauge is full, and gauges fill by speed. ---------------------------------------------------

/// How long until the first unit acts. Of units: `float GetCalcSPD()`, the time until its gauge is full.
template <class Units>
float GetFastUnitSPD(const BattleConfig& config, const Units& units)
{
	auto least = static_cast<float>(config.TurnMaxGauge);
	for (const auto& unit : units)
		if (unit)
			if (const float time = unit->GetCalcSPD(); time < least)
				least = time;
	return least;
}

/// Lets that time pass for all who live. Of units: `IsDead`, `FallCurrentSPD(time)`.
template <class Units>
void SortUnitWithSpeed(const BattleConfig& config, const Units& units)
{
	const float time = GetFastUnitSPD(config, units);
	for (const auto& unit : units)
		if (unit && !unit->IsDead)
			unit->FallCurrentSPD(time > 0 ? time : 0);
}

/// Whether `a` stands before `b` on the turn bar. Of units: `CurrentSpd`, `UnitType`, `PosIndex`.
template <class Unit>
bool SortBattleInfo(const Unit& a, const Unit& b)
{
	if (a.CurrentSpd != b.CurrentSpd)
		return a.CurrentSpd > b.CurrentSpd;
	return a.UnitType == b.UnitType ? a.PosIndex < b.PosIndex : a.UnitType > b.UnitType;
}

// Teams. Of one whole team, or of one where all differ, everybody has more HP and ATK. -------------------------------------

/// What the weekdays of a team add, as a share. `teamSize`: how many make it whole.
float GetWeekdayBonus(const BattleConfig& config, std::span<const eUnitDispositionType> team, int teamSize);
/// What its elements add. Two of the balanced one are enough.
float GetElementBonus(const BattleConfig& config, std::span<const eUnitAttributeType> team, int teamSize);

// Recorded actions ----------------------------------------------------------------------------------------------------

/// `countShield`: damage that only a shield took is damage, too.
bool IsDamageActionData(eBattleActionType action, bool countShield);
/// Also an attack that was evaded. Of records: `ActionType`, `ReceiverID`.
template <class Record>
bool IsDamageActionDataWithUnitID(const Record& record, int64_t unitId)
{
	return record.ReceiverID == unitId &&
		(record.ActionType == eBattleActionType::DamageEVD || IsDamageActionData(record.ActionType, true));
}
bool IsHPVariation(eBattleActionType action);
bool IsTurnGaugeVariation(eBattleActionType action);
bool IsOnlyDamageActionType(eBattleActionType action);
bool IsShieldDamage(eBattleActionType action);
/// The same damage, taken by a shield.
eBattleActionType GetConvertShieldDamageType(eBattleActionType action);

std::string GetBattleActionStrID(eBattleActionType action);
std::string GetBattleDmgTypeStrID(eBattleActionDmgType kind);
std::string GetBattleHealTypeStrID(eBattleActionHealType kind);

// Conditions ----------------------------------------------------------------------------------------------------------

/// Without a comparison, anything holds.
template <class Number>
bool CompareCheckWithValue(eCompareType compare, Number target, Number value)
{
	switch (compare)
	{
	case eCompareType::Equal:
		return target == value;
	case eCompareType::NotEqual:
		return target != value;
	case eCompareType::Less:
		return target < value;
	case eCompareType::LessEqual:
		return target <= value;
	case eCompareType::Greater:
		return target > value;
	case eCompareType::GreaterEqual:
		return target >= value;
	case eCompareType::None:
		break;
	}
	return true;
}

/// Counts the dead, and compares after each unit: what asks for at least some of them fails at the first unit already.
template <class Units>
bool CheckUnitDieCount(int value, eCompareType compare, const Units& units)
{
	int dead = 0;
	bool isEmpty = true;
	for (const auto& unit : units)
	{
		isEmpty = false;
		dead += unit && unit->IsDead;
		if (!CompareCheckWithValue(compare, dead, value))
			return false;
	}
	return !isEmpty;
}

// Units and their buffs -----------------------------------------------------------------------------------------------

/// Those on the other side who live and can be seen. Of units: `UnitType`, `IsDead`, `IsActive()`.
template <class Units>
Units GetActiveEnemyList(eBattleUnitType sender, const Units& activeUnits)
{
	const bool isPlayer = sender == eBattleUnitType::Player;
	Units enemies;
	for (const auto& unit : activeUnits)
		if (unit && !unit->IsDead && unit->IsActive() && (unit->UnitType == eBattleUnitType::Player) != isPlayer)
			enemies.push_back(unit);
	return enemies;
}

// Of buffs: `bool HasBuff(eBuffType)`, `float CalcBuff(int, eBuffType)`

template <class Buffs>
bool IsUnitNotControl(const Buffs& buffs)
{
	return buffs.HasBuff(eBuffType::Stun) || buffs.HasBuff(eBuffType::Freeze) || buffs.HasBuff(eBuffType::Sleep);
}
template <class Buffs>
bool IsForcedTargetChange(const Buffs& buffs)
{
	return buffs.HasBuff(eBuffType::Confuse) || buffs.HasBuff(eBuffType::Provocation);
}
/// Whether the camera stays where it is because nobody knows whom the unit attacks.
template <class Buffs>
bool IsUnitBaseCamState(const Buffs& buffs)
{
	return buffs.HasBuff(eBuffType::Confuse);
}
/// What these buffs together change about a value. 0 without buffs.
template <class Buffs>
float CalcStats(int value, const Buffs* buffs, std::span<const eBuffType> kinds)
{
	float sum = 0;
	if (buffs)
		for (const eBuffType kind : kinds)
			sum += buffs->CalcBuff(value, kind);
	return sum;
}
/// Whether descriptions show the buff's value as a whole number.
constexpr bool IsDescValFloorTypeBuff(eBuffType buff) { return buff == eBuffType::DmgBlockCount; }

// Targets -------------------------------------------------------------------------------------------------------------

/// Whether the player has nothing to choose.
bool IsFixTargetType(eBOTargetType target);
bool IsEnemyTargetType(eBOTargetType target);
/// How the player chooses whom a skill is for. `options` are those of the skill; without a skill there is no choice.
eActionCursorType GetActionCursorType(const UnitSkillData* skill, std::span<const BattleOptionData> options);
