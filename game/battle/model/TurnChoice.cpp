/*
 * Settles a unit's turn without changing any fighter. `ChooseTurn` first deals with the states
 * that leave no choice, then hands over to the ally's or the enemy's branch. Both take an action
 * from the unit's skill slots and its auto settings, and where a target is wanted, narrow the
 * living opponents by up to two preferences and draw among those left. The draw uses the field's
 * shared generator. An id of 0 travels through the whole path as "no target chosen here".
 */
#include "game/battle/model/TurnChoice.h"

#include "engine/core/Random.h"
#include "game/rules/BattleRules.h"
#include "game/tables/GameTable.h"

#include <algorithm>

// The skill -----------------------------------------------------------------------------------------------------------

static bool AreSkillsBlocked(const Fighter& unit)
{
	return unit.BuffMgr.HasBuff({ eBuffType::ActiveSkillBlock, eBuffType::ElecShock });
}

static bool IsUsable(const BattleField& field, const Fighter& unit, const BattleUnitSkillParameter& slot)
{
	if (!slot.IsReady() || slot.Skill_BtnType == eActionBtnType::Passive)
		return false;
	// The fallen are looked for in `ActiveUnitList`, so a dead ally makes a revival usable only
	// while he is still listed there.
	return unit.GetActionCursorType(slot.ActionType) != eActionCursorType::Cursor_AllyDead ||
		std::ranges::any_of(field.ActiveUnitList,
			[&](const Fighter* other) { return other->IsPlayer() == unit.IsPlayer() && !other->IsAlive(); });
}

eBattleAction GetUseAction(const BattleField& field, const Fighter& unit, std::span<const eBattleAction> excluded)
{
	// The walk starts at the back, so "highest" means last in `SkillParList`, and the list's order
	// decides. If the last of three slots is excluded and the second is usable, the second is
	// returned.
	if (!AreSkillsBlocked(unit))
		for (auto slot = unit.SkillParList.rbegin(); slot != unit.SkillParList.rend(); ++slot)
			if (std::ranges::count(excluded, slot->ActionType) == 0 && IsUsable(field, unit, *slot))
				return slot->ActionType;
	// The fallback isn't checked for readiness or even for having a slot; `ChooseTurn` passes
	// beforehand if a unit has no slots at all.
	return eBattleAction::Skill_1;
}

/// The skill that the auto settings name, counted from 1, if it can be used.
static eBattleAction GetUseAutoSkillAction(const BattleField& field, const Fighter& unit, int skillNum)
{
	// The settings count from 1 and the enum from 0: a setting of 3 becomes value 2. Without the
	// lower bound an unset 0 would become -1; with it, 0 and 1 mean the same.
	const auto action = static_cast<eBattleAction>(std::max(0, skillNum - 1));
	const auto slot = std::ranges::find(unit.SkillParList, action, &BattleUnitSkillParameter::ActionType);
	// `DisableAutoSkill` restricts only the fallback. A skill that the settings name outright is
	// used even if it is on that list.
	return slot != unit.SkillParList.end() && IsUsable(field, unit, *slot) ? action
																		   : GetUseAction(field, unit, unit.DisableAutoSkill);
}

static bool IsRelationSkillReady(const BattleField& field, const Fighter& unit)
{
	return unit.RelationGauge >= field.BattleConfig.RelationGauge && field.CheckActiveRelationSkill(unit);
}

/// Monsters have empty auto settings, with which this is the relation skill or else the highest ready one.
static eBattleAction GetFullAutoAction(const BattleField& field, const Fighter& unit)
{
	const UnitAutoSkillData& setting = unit.UnitAutoSkillData;
	// This has to come before the relation skill, or a blocked unit with a full gauge would still
	// use it.
	if (AreSkillsBlocked(unit))
		return eBattleAction::Skill_1;
	// The opening skill goes before a ready relation skill, but only while `Turn` is below 2. A
	// setting of 0 skips this step.
	if (setting.RoundStartSkillNum >= 1 && unit.Turn < 2)
		return GetUseAutoSkillAction(field, unit, setting.RoundStartSkillNum);
	if (IsRelationSkillReady(field, unit))
		return eBattleAction::Skill_Relation;
	const eBattleAction preferred = GetUseAutoSkillAction(field, unit, setting.FirstSkillNum);
	// `Skill_1` counts as no preference here, so the choice goes on to the highest usable slot
	// instead of settling for the basic attack.
	return preferred != eBattleAction::Skill_1 ? preferred : GetUseAction(field, unit, unit.DisableAutoSkill);
}

/// Semi-automatic play saves its skills for bosses, and never spends them in arena or tower.
static bool SemiAutoUsesSkills(const BattleField& field)
{
	return field.BattleType != eBattleType::QUEST_ARENA_BATTLE && field.BattleType != eBattleType::QUEST_ARENA_TOWER &&
		std::ranges::any_of(field.ActiveUnitList, &Fighter::IsBoss);
}

// The target ----------------------------------------------------------------------------------------------------------

template <class Test>
static FighterList Keep(FighterList units, const Test& test)
{
	// `units` is a copy, so the caller's list stays whole and can still serve as the fallback when
	// nobody is kept.
	std::erase_if(units, [&](const Fighter* unit) { return !test(*unit); });
	return units;
}

// Keeps everyone who ties for the highest value: of 500, 900 and 900, both with 900 stay. The
// maximum is taken over the whole list and the dead are dropped only afterwards, so callers should
// pass living candidates, as `GetAutoSkillTarget` does.
template <class Value>
static FighterList KeepHighest(const FighterList& units, const Value& valueOf)
{
	// `max_element` returns the end of an empty list, which must not be dereferenced.
	if (units.empty())
		return units;
	const auto highest = valueOf(**std::ranges::max_element(units, {}, [&](const Fighter* unit) { return valueOf(*unit); }));
	return Keep(units, [&](const Fighter& unit) { return !unit.IsDead && valueOf(unit) == highest; });
}

static FighterList KeepClass(const FighterList& units, eClassType type)
{
	return Keep(units, [&](const Fighter& unit) { return unit.UnitClassType == type; });
}

/// Those that are weak against the unit's attribute; failing that, the neutral ones.
static FighterList KeepAdvantage(const BattleField& field, const Fighter& unit, const FighterList& units)
{
	// The dead and pairs without a table row get -1, which neither test below accepts. With rates
	// of 1, 0 and -1 only the first unit is kept; with 0, 0 and -1 the first two are. If nothing
	// but negative rates remain, the result is empty and `AutoTargetFilter` falls back to all
	// candidates.
	const auto rateAgainst = [&](const Fighter& other) {
		const UnitAttributeRow* pair = field.GameTable.UnitAttributes.First([&](const UnitAttributeRow& row) {
			return row.MyAttributeType == unit.UnitAttributeType && row.OtherAttributeType == other.UnitAttributeType;
		});
		return pair && !other.IsDead ? pair->AttrAccRate : -1.0f;
	};
	const FighterList weak = Keep(units, [&](const Fighter& other) { return rateAgainst(other) >= 1; });
	return weak.empty() ? Keep(units, [&](const Fighter& other) { return rateAgainst(other) == 0; }) : weak;
}

// An empty result means that the preference is `Default` or fits nobody; `AutoTargetFilter` treats
// both alike.
static FighterList Prefer(
	const BattleField& field, const Fighter& unit, eAutoBattleTargetType preference, const FighterList& units)
{
	switch (preference)
	{
	case eAutoBattleTargetType::AttackTypeFirst:
		return KeepClass(units, eClassType::Class_ATK);
	case eAutoBattleTargetType::DefenseTypeFirst:
		return KeepClass(units, eClassType::Class_DEF);
	case eAutoBattleTargetType::SupportTypeFirst:
		return KeepClass(units, eClassType::Class_SPT);
	case eAutoBattleTargetType::AdvantageElement:
		return KeepAdvantage(field, unit, units);
	case eAutoBattleTargetType::HighestMaxHp:
		return KeepHighest(units, [](const Fighter& other) { return other.MaxHp; });
	case eAutoBattleTargetType::LowestCurrentHp:
		// Compares the share of HP left, not the amount, and negates it so that the lowest share
		// ranks highest: 300 of 1000 gives -0.3 and loses to 100 of 250 with -0.4? No: -0.3 is the
		// higher value, so the unit with 300 is kept.
		return KeepHighest(
			units, [](const Fighter& other) { return -static_cast<float>(other.GetHP()) / static_cast<float>(other.MaxHp); });
	case eAutoBattleTargetType::HighestTurnGauge:
		return KeepHighest(units, [](const Fighter& other) { return other.CurrentSpd; });
	case eAutoBattleTargetType::BossFirst:
		return Keep(units, [](const Fighter& other) { return other.IsBoss; });
	case eAutoBattleTargetType::Default:
		break;
	}
	return {};
}

FighterList AutoTargetFilter(
	const BattleField& field, const Fighter& unit, eAutoBattleTargetType preference, const FighterList& candidates)
{
	FighterList kept = Prefer(field, unit, preference, candidates);
	return kept.empty() ? candidates : kept;
}

/// 0 for an action that is not aimed at enemies.
static int64_t GetAutoSkillTarget(const BattleField& field, const Fighter& unit, eBattleAction action)
{
	const eActionCursorType cursor = unit.GetActionCursorType(action);
	// The relation skill gets no target here, whatever its cursor says.
	if (action == eBattleAction::Skill_Relation ||
		(cursor != eActionCursorType::Cursor_Enemy && cursor != eActionCursorType::Cursor_EnemyAll))
		return 0;
	FighterList targets =
		Keep(field.ActiveUnitList, [&](const Fighter& other) { return !other.IsDead && other.IsPlayer() != unit.IsPlayer(); });
	targets = AutoTargetFilter(field, unit, unit.AutoFirstTarget, targets);
	// The second preference only narrows what the first has left. If the first keeps two
	// attackers, the second chooses between those two and never brings back anybody else. A single
	// unit needs no further filter.
	if (targets.size() != 1)
		targets = AutoTargetFilter(field, unit, unit.AutoSecondTarget, targets);
	// The filters never empty a list that had somebody in it, so this means that no opponent
	// lives. It must precede the draw, whose upper bound would otherwise be -1.
	if (targets.empty())
		return 0;
	// Both bounds are inclusive, hence the size less one: three targets draw from 0 to 2.
	return targets[static_cast<size_t>(field.Random.IntInclusive(0, static_cast<int>(targets.size()) - 1))]->BattleUnitID;
}

// The turn ------------------------------------------------------------------------------------------------------------

static TurnChoice Act(eBattleAction action, int64_t pickId) { return { eTurnChoice::Act, action, pickId }; }

static TurnChoice ChooseForAlly(const BattleField& field, const Fighter& unit, eBattleAutoType autoType, const Fighter* focus)
{
	if (autoType == eBattleAutoType::NONE)
		return { eTurnChoice::Ask };
	// Any mode other than `NONE` and `FULL` is treated as semi-automatic.
	const bool usesSkills = autoType == eBattleAutoType::FULL || SemiAutoUsesSkills(field);
	const eBattleAction action = usesSkills ? GetFullAutoAction(field, unit) : eBattleAction::Skill_1;
	// A living focus replaces the unit's own preferences for every action, and then nothing is
	// drawn from the generator. A dead one is ignored.
	return Act(action, focus && !focus->IsDead ? focus->BattleUnitID : GetAutoSkillTarget(field, unit, action));
}

/// Only arena opponents have target preferences; for monsters the engine draws by aggro.
static TurnChoice ChooseForEnemy(const BattleField& field, const Fighter& unit)
{
	const eBattleAction action = GetFullAutoAction(field, unit);
	return Act(action, field.BattleType == eBattleType::QUEST_ARENA_BATTLE ? GetAutoSkillTarget(field, unit, action) : 0);
}

TurnChoice ChooseTurn(const BattleField& field, const Fighter& unit, eBattleAutoType autoType, const Fighter* focus)
{
	// The order of the checks below is their priority. They stand before the split into allies and
	// enemies, so a forced action also overrides manual play, and the player isn't asked.
	if (unit.IsDead || (field.IsPreview() && !unit.IsPlayer()) || IsUnitNotControl(unit.BuffMgr) || unit.SkillParList.empty())
		return { eTurnChoice::Pass };
	// Confusion comes before provocation, so a unit with both doesn't go for its provoker. It
	// needs somebody else on its own side; alone, it loses the turn.
	if (unit.BuffMgr.HasBuff(eBuffType::Confuse))
		return field.SideOf(unit).size() > 1 ? Act(eBattleAction::Skill_1, 0) : TurnChoice{ eTurnChoice::Pass };
	// Provocation binds only while its caster can still be found in the field; after that the unit
	// chooses as usual.
	if (const BuffInfo* provocation = unit.BuffMgr.GetBuff(eBuffType::Provocation);
		provocation && field.GetActiveUnit(provocation->casterID))
		return Act(eBattleAction::Skill_1, provocation->casterID);
	if (field.BattleType == eBattleType::QUEST_ARENA_BATTLE && field.EnemyUnitList.empty())
		return { eTurnChoice::Won };
	return unit.IsPlayer() ? ChooseForAlly(field, unit, autoType, focus) : ChooseForEnemy(field, unit);
}
