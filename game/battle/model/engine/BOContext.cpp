/*
 * Answers what the battle looks like in the middle of an engine step, by laying the records of
 * `answer` over the unchanged fighters. HP and weak points come from the newest matching record,
 * the turn gauge from the sum of all its changes. On top of that it finds skills, scales amounts
 * by skill level, and records what follows from a boss's fall. `RunawayGuard` separately limits
 * how far battle options can set each other off.
 */
#include "game/battle/model/engine/BOContext.h"

#include "engine/core/Log.h"
#include "game/tables/GameTable.h"

bool RunawayGuard::Enter(const BattleOptionData& option)
{
	if (_isTripped)
		return false;
	// Trips on nesting or on the total: with `kMaxDepth` options already on the list the next is
	// refused, and so is the first application beyond `kMaxApplications`. Once tripped, the guard
	// refuses at the top, so the error is logged once. An accepted option is kept by pointer and
	// must outlive its entry.
	_isTripped = std::ssize(_applying) >= kMaxDepth || ++_applications > kMaxApplications;
	if (_isTripped)
		Log::Error("Battle options trigger each other without end; the step is cut short at BattleOption " +
			std::to_string(option.BO_TableID));
	else
		_applying.push_back(&option);
	return !_isTripped;
}

// Units as the records leave them -------------------------------------------------------------------------------------

bool BOContext::IsRaid() const
{
	return field.BattleType == eBattleType::QUEST_SCHOOL_RAID || field.BattleType == eBattleType::QUEST_TACTICS_ANALYSIS;
}

int BOContext::CurrentHp(const Fighter& unit) const
{
	// An HP record holds the value after the change, so the newest one is enough and nothing is
	// summed.
	const QuestUnitActionData* change = answer.GetLastHPVariation(unit.BattleUnitID);
	return change ? HpAfterRecord(*change) : unit.GetHP();
}

float BOContext::CurrentTurnGauge(const Fighter& unit) const
{
	// Gauge records hold differences, so all of them count: 40 with changes of +20 and -10 gives
	// 50.
	return unit.CurrentSpd + answer.GetTurnGaugeVariation(unit.BattleUnitID);
}

float BOContext::CurrentWeakPoint(const Fighter& unit) const
{
	const QuestUnitActionData* change = answer.GetLastWeakPoint(unit.BattleUnitID);
	return change ? change->LastWeakPoint() : unit.GetWeakNessPoint();
}

bool BOContext::UnitDeadCheck(const Fighter& unit) const
{
	// A unit that the field no longer finds counts as dead, whatever its records say. A raid boss
	// that is still there never does, even at 0 HP.
	if (!field.GetActiveUnit(unit.BattleUnitID))
		return true;
	return !(unit.IsBoss && IsRaid()) && CurrentHp(unit) < 1;
}

bool BOContext::UnitBossKillCheck(const Fighter& unit) const
{
	return !IsRaid() && answer.GetLastActionData(unit.BattleUnitID, eBattleActionType::BossKill);
}

FighterList BOContext::LivingSide(bool isPlayer) const
{
	// Asks for the enemies of the opposite side, which are the side wanted.
	return GetActiveEnemyList(isPlayer ? eBattleUnitType::Monster : eBattleUnitType::Player, field.ActiveUnitList);
}

Fighter* BOContext::FindRelationMember(const Fighter& unit, int tableId) const
{
	for (Fighter* other : field.ActiveUnitList)
		if (other->UnitType == unit.UnitType && other->TableId == tableId)
			return other;
	return nullptr;
}

const QuestUnitActionData* BOContext::GetLastDamageActionData(const Fighter& unit, bool isSender, bool countShield) const
{
	const auto lastOf = [&](const auto& matches) {
		return answer.FindLast([&](const QuestUnitActionData& record) {
			return IsDamageActionData(record.ActionType, countShield) && matches(isSender ? record.SenderID : record.ReceiverID);
		});
	};
	const QuestUnitActionData* own = lastOf([&](int64_t id) { return id == unit.BattleUnitID; });
	// Only a unit still in the field falls back to the newest damage record of its own side; for
	// one that is gone the result is null.
	if (own || !field.GetActiveUnit(unit.BattleUnitID))
		return own;
	return lastOf([&](int64_t id) {
		const Fighter* other = field.GetActiveUnit(id);
		return other && other->UnitType == unit.UnitType;
	});
}

Fighter* BOContext::GetMainTargetUnit() const
{
	const ActionData* first = answer.Result().FindActionData(0);
	return first ? field.GetActiveUnit(first->MainTargetID) : nullptr;
}

// Skills --------------------------------------------------------------------------------------------------------------

eBattleAction ActionInProgress(const Fighter& unit)
{
	const BattleUnitSkillParameter* skill = unit.Current_ActionPar();
	return skill ? skill->ActionType : eBattleAction::NONE;
}

const BattleUnitSkillParameter* FindSkill(const Fighter& unit, int skillId)
{
	for (const BattleUnitSkillParameter& skill : unit.SkillParList)
		if (skill.Skill_ID == skillId)
			return &skill;
	return nullptr;
}

BattleUnitSkillParameter* FindSkill(Fighter& unit, int skillId)
{
	// Dropping the const is allowed because `unit` itself isn't const here.
	return const_cast<BattleUnitSkillParameter*>(FindSkill(std::as_const(unit), skillId));
}

const BattleUnitSkillParameter* FindSkillByNumber(const Fighter& unit, int number)
{
	const auto action = static_cast<eBattleAction>(number - 1);
	const BattleUnitSkillParameter* skill = unit.GetUnitSkillParameter(action);
	// The action is compared again so that a slot returned for another action doesn't pass for the
	// one asked for. Number 2 stands for enum value 1.
	return skill && skill->ActionType == action ? skill : nullptr;
}

float BOContext::WithSkillLevel(float amount, const Fighter& owner, const BattleOptionData& option, eSkillLevelUpType kind) const
{
	const BattleUnitSkillParameter* skill = FindSkill(owner, option.SkillID);
	// Adds a percentage: with `Percent()` at 0.01, an amount of 200 and a level value of 15 give
	// 230. If the owner lacks the option's skill, the amount stays as it is.
	return skill ? amount + amount * skill->SkillData.GetSkillLevelValue(kind) * Percent() : amount;
}

bool BOContext::ActiveSkill(const BattleUnitSkillParameter& skill, const Fighter& unit)
{
	// Skills that are neither passive nor active can't be blocked. Each of those two kinds has its
	// own block, and `ElecShock` stops both.
	if (skill.Skill_BtnType != eActionBtnType::Passive && skill.Skill_BtnType != eActionBtnType::Active)
		return true;
	const eBuffType block =
		skill.Skill_BtnType == eActionBtnType::Passive ? eBuffType::PassiveSkillBlock : eBuffType::ActiveSkillBlock;
	return !buffs.HasBuff(unit, block) && !buffs.HasBuff(unit, eBuffType::ElecShock);
}

// Bosses --------------------------------------------------------------------------------------------------------------

void BOContext::KillFollowers(const Fighter& boss, QuestUnitActionData kill, int64_t causeUnitId)
{
	kill.ActionType = eBattleActionType::BossKill;
	for (const Fighter* unit : field.ActiveUnitList)
		if (!unit->IsPlayer() && unit != &boss && !unit->IsDead)
		{
			// Each follower gets a fresh copy, since `AddLinked` writes the number and the cause
			// into the record it is given.
			QuestUnitActionData record = kill;
			record.ReceiverID = unit->BattleUnitID;
			answer.AddLinked(record, causeUnitId);
		}
}

void BOContext::TacticsRaidBossNextLevel(const QuestUnitActionData& hit, const Fighter& sender, const Fighter& boss)
{
	// Damage beyond the last HP is carried on as a negative number. With -1500 left and levels of
	// 1000 and 2000 HP to come, the first leaves -500 and the second 1500, so one blow can clear
	// several levels.
	int hp = std::min(hit.AfterHP(), 0);
	int maxHp = 0;
	while (hp < 1)
	{
		const int before = field.TacticsRaidLevel;
		const int level = field.AddTacticsRaidLevel();
		const TacticsRewardRow* row = field.GameTable.FindTacticsReward(level);
		if (!row)
			Log::Error("No TacticsReward row for the tactics boss's level " + std::to_string(level));
		// Without a row, or with a top level that has no HP, the loop would never end or would
		// divide by zero below. The boss then gets his own maximum, at least 1.
		if (!row || (level == before && row->BossHP < 1))
		{
			hp = maxHp = std::max(boss.GetMaxHp(), 1);
			break;
		}
		// The remainder keeps the sign of a negative number: at a top level of 1000 HP, -2500
		// becomes -500 and then 500, while -2000 becomes 0 and then the full 1000.
		maxHp = row->BossHP;
		// The top level repeats, however often the blow empties it.
		hp = (level == before ? hp % maxHp : hp) + std::max(maxHp, 0);
	}
	QuestUnitActionData record(
		0, hit.ActionID, sender.BattleUnitID, boss.BattleUnitID, hit.CheckTimingType, eBattleActionType::SetMaxHp, hp, maxHp);
	// The hit must have been added already, because its number is what links this record to it.
	record.ExecuteIndex = hit.Index;
	answer.AddActionData(record);
}
