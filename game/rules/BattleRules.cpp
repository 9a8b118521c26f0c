/*
 * Decides questions about teams, recorded actions and skill targets from the arguments alone;
 * GetBattleConfig is the one function here that reaches for the running game. Several checks are
 * ranges over the order of enumerators, so moving or inserting one in those enums changes their
 * answers.
 */
#include "game/rules/BattleRules.h"

#include "game/state/GameInfo.h"
#include "game/state/UnitData.h"

#include <algorithm>
#include <map>
#include <set>

const BattleConfig& GetBattleConfig() { return GameInfo::Instance().BattleConfig; }

float GetWeekdayBonus(const BattleConfig& config, std::span<const eUnitDispositionType> team, int teamSize)
{
	// An incomplete team gets nothing, even if all its weekdays are the same.
	if (std::ssize(team) < teamSize)
		return 0;
	// The set drops duplicates. For a team of 5, one kind gives DpEqualStat, five kinds give
	// DpNotEqualStat, and two to four give nothing.
	const auto kinds = std::ssize(std::set(team.begin(), team.end()));
	return kinds == 1 ? config.DpEqualStat : kinds >= teamSize ? config.DpNotEqualStat : 0;
}

float GetElementBonus(const BattleConfig& config, std::span<const eUnitAttributeType> team, int teamSize)
{
	std::map<eUnitAttributeType, int> counts;
	for (const eUnitAttributeType element : team)
		counts[element]++;
	// As many elements as units means that no element occurs twice. Such a team needs its full
	// size for the bonus.
	if (counts.size() == team.size())
		return std::ssize(team) >= teamSize ? config.Attr_NotEqual_All_Stats : 0;
	float bonus = 0;
	// No check of the team's size comes before this, so two of Balance count in an incomplete
	// team, too. With a team size of 5, two of Balance among others give the smaller step, three
	// or more the next; any other element needs all 5.
	for (const auto& [element, count] : counts)
		if (element == eUnitAttributeType::Balance && count >= 2)
			bonus += count == 2 ? config.Attr_Balance_Equal_2 : config.Attr_Balance_GreaterEqual_3;
		else if (element != eUnitAttributeType::Balance && count >= teamSize)
			bonus += config.Attr_Equal_All_Stats;
	return bonus;
}

// Recorded actions ----------------------------------------------------------------------------------------------------

bool IsDamageActionData(eBattleActionType action, bool countShield)
{
	// Relies on ShieldDamage coming after CriticalDamage in the enum: the flag just moves the
	// upper end of the range.
	return eBattleActionType::Damage <= action &&
		action <= (countShield ? eBattleActionType::ShieldDamage : eBattleActionType::CriticalDamage);
}

bool IsHPVariation(eBattleActionType action)
{
	using enum eBattleActionType;
	// Asks without shields, since a hit that a shield took leaves HP as it was. For the same
	// reason AllyProtectedShield and ReflectShieldDamage are not in the list.
	return IsDamageActionData(action, false) || action == AllyProtected || action == ReflectDamage || action == Recovery ||
		action == Resurrection || action == SetHp || action == SetMaxHp;
}

bool IsTurnGaugeVariation(eBattleActionType action)
{
	return action == eBattleActionType::TurnSPDUp || action == eBattleActionType::TurnSPDDown;
}

bool IsOnlyDamageActionType(eBattleActionType action)
{
	return eBattleActionType::ShieldDamage <= action && action <= eBattleActionType::ReflectShieldDamage;
}

bool IsShieldDamage(eBattleActionType action)
{
	using enum eBattleActionType;
	return action == ShieldDamage || action == AllyProtectedShield || action == ReflectShieldDamage;
}

// Whatever is neither reflected nor taken for an ally becomes plain ShieldDamage, so a critical
// hit can no longer be told from a normal one afterwards. Each result satisfies IsShieldDamage.
eBattleActionType GetConvertShieldDamageType(eBattleActionType action)
{
	using enum eBattleActionType;
	return action == ReflectDamage ? ReflectShieldDamage : action == AllyProtected ? AllyProtectedShield : ShieldDamage;
}

std::string GetBattleActionStrID(eBattleActionType action) { return "BattleAction_" + EnumText(action); }

std::string GetBattleDmgTypeStrID(eBattleActionDmgType kind) { return "BattleDmgType_" + EnumText(kind); }

std::string GetBattleHealTypeStrID(eBattleActionHealType kind) { return "BattleHealType_" + EnumText(kind); }

// Targets -------------------------------------------------------------------------------------------------------------

bool IsFixTargetType(eBOTargetType target)
{
	// An enumerator added between these two ends counts as fixed, too.
	return target == eBOTargetType::eBOTarget_Self ||
		(eBOTargetType::eBOTarget_HitTargetList <= target && target <= eBOTargetType::eBOTarget_UnitTID);
}

bool IsEnemyTargetType(eBOTargetType target)
{
	using enum eBOTargetType;
	// A list rather than a range, so a new target type for enemies must be added here by hand.
	static constexpr eBOTargetType kEnemies[] = { eBOTarget_Enemy, eBOTarget_EnemyRnd, eBOTarget_HpLessEnemy,
		eBOTarget_HpMoreEnemy, eBOTarget_AtkMoreEnemy, eBOTarget_DefMoreEnemy, eBOTarget_TurnGaugeMoreEnemy };
	return std::ranges::find(kEnemies, target) != std::end(kEnemies);
}

eActionCursorType GetActionCursorType(const UnitSkillData* skill, std::span<const BattleOptionData> options)
{
	if (!skill)
		return eActionCursorType::NONE;
	// The first effect with action timing decides alone; later ones do not change the cursor.
	// Without one, the target is None and ends up in the default case.
	const auto action = std::ranges::find(options, eBOCheckTimingType::eBOTiming_Action, &BattleOptionData::BOCheckTimingType);
	const eBOTargetType target = action != options.end() ? action->BOTargetType : eBOTargetType::None;
	// A count of 100 or more means all: an enemy target with 100 gives Cursor_EnemyAll, with 3
	// Cursor_Enemy.
	const bool isForAll = action != options.end() && action->BOTargetValue >= BattleOptionData::kAttackAll;
	switch (target)
	{
	case eBOTargetType::eBOTarget_Self:
		return eActionCursorType::Cursor_Self;
	case eBOTargetType::eBOTarget_SelfOther:
	case eBOTargetType::eBOTarget_AllyOther:
		return eActionCursorType::Cursor_AllyOther;
	case eBOTargetType::eBOTarget_AllyDead:
		return eActionCursorType::Cursor_AllyDead;
	case eBOTargetType::eBOTarget_Ally:
	case eBOTargetType::eBOTarget_AllyRnd:
		return isForAll ? eActionCursorType::Cursor_AllyAll : eActionCursorType::Cursor_Ally;
	case eBOTargetType::eBOTarget_Enemy:
	case eBOTargetType::eBOTarget_EnemyRnd:
		break;
	// A skill without base damage gets the cursor for all allies, whatever its count. One with
	// damage goes on to the enemy cursors below.
	default:
		// Of all others, only those that hurt are meant for enemies.
		if (skill->GetDmgBase().empty())
			return eActionCursorType::Cursor_AllyAll;
	}
	return isForAll ? eActionCursorType::Cursor_EnemyAll : eActionCursorType::Cursor_Enemy;
}
