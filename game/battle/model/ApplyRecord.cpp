/*
 * Carries recorded battle actions over to fighters. During the battle ApplyRecord wraps each
 * record in a short-lived Receipt, which files it with the unit, changes HP, shield, buffs or cool
 * times by its kind, and returns what is to be shown. Damage is counted down in whole numbers hit
 * by hit; the last hit then puts the recorded HP in place and decides about death. SetActionData
 * handles the bonuses of the battle's start instead, and both ways share the functions for the
 * relation gauge.
 */
#include "game/battle/model/ApplyRecord.h"

#include "engine/core/Math.h"
#include "game/battle/model/FighterFactory.h"
#include "game/battle/model/engine/BOAnswer.h"
#include "game/rules/BattleRules.h"

#include <algorithm>
#include <climits>

namespace
{
using Record = QuestUnitActionData;

// Callers add in 64 bits and clamp here, because overflow of a plain int is undefined.
int Saturate(int64_t value) { return static_cast<int>(std::clamp<int64_t>(value, INT_MIN, INT_MAX)); }

/// A replay comes from another player and may hold any number.
int SaturatingAdd(int a, int b) { return Saturate(int64_t{ a } + b); }

bool HasFlag(const Record& record, eBattleActionDmgType flag) { return (record.AtkTypeBitFlag() & RecordFlag(flag)) != 0; }

/// One record on its way into a fighter.
class Receipt
{
public:
	Receipt(const GameInfo& info, BattleField& field, Fighter& unit, const Record& record, HitFlags flags)
		: _info(info), _field(field), _unit(unit), _record(record), _flags(flags), _shownKind(record.ActionType)
	{
	}

	AppliedRecord Apply()
	{
		// Kept in the order of recording, which the last-hit pass needs; a protector's record shares its Index.
		std::vector<Record>& received = _unit._activeActionList;
		// upper_bound places a record behind those with an equal Index, so records that share one
		// stay in order of arrival.
		received.insert(std::ranges::upper_bound(received, _record.Index, {}, &Record::Index), _record);
		ApplyKind();
		if (_flags.actionLast)
			LastHitPass();
		// Heals, revivals and set HP may all name more than the unit can hold.
		_unit.SetHP(std::min(_unit.GetHP(), _unit.MaxHp));
		// Between hits a unit that is not dead may stay below 0 here, and a later recovery counts
		// from there; death or the last hit lifts it to 0.
		if (_unit.IsDead || _flags.actionLast)
			_unit.SetHP(std::max(_unit.GetHP(), 0));
		return { _record, _shownKind, _toShield, _toHp, _shieldBroke, _flags.actionLast, _flags.isJoin, UnitStatus(_unit) };
	}

private:
	void ApplyKind();
	void TakeDamage();
	int WearShieldDown(int damage);
	void AddBuff();
	void ChangeBuff();
	void ChangeCoolTime();
	void LastHitPass();
	void SetDeadFlag();

	const GameInfo& _info;
	BattleField& _field;
	Fighter& _unit;
	const Record& _record;
	HitFlags _flags;
	// Starts as the record's kind; the damage steps change it when the shield takes everything or
	// lets something through.
	eBattleActionType _shownKind;
	int _toShield = 0;
	// The damage that passed the shield or, for a recovery, the recorded amount.
	int _toHp = 0;
	bool _shieldBroke = false;
};

void Receipt::ApplyKind()
{
	using enum eBattleActionType;
	// There is no default, so a compiler that warns about unhandled enumerators points here when a
	// kind is added.
	switch (_record.ActionType)
	{
	case Damage:
	case WeakDamage:
	case StrongDamage:
	case CriticalDamage:
	case ShieldDamage:
	case AllyProtected:
	case AllyProtectedShield:
	case ReflectDamage:
	case ReflectShieldDamage:
		return TakeDamage();
	case Recovery:
		// The full amount is reported even when it does not fit: 80 of 100 HP plus 50 reports 50,
		// and Apply cuts the HP to 100.
		_toHp = TruncateToInt(_record.RecoveryValue());
		return _unit.SetHP(SaturatingAdd(_unit.GetHP(), _toHp));
	case Resurrection:
		return _unit.Reborn(_record.AfterHP());
	case SetHp:
		_unit.SetHP(_record.AfterHP());
		// Clears the death flag, and activates the unit only if it had been dead.
		if (std::exchange(_unit.IsDead, false))
			_unit.SetActive(true);
		return;
	case SetMaxHp:
		// The new maximum has to be in place before Apply caps the HP against it.
		_unit.MaxHp = _record.Value2;
		if (_unit.UnitType == eBattleUnitType::TacticsRaidBoss) // the HUD shows the rank with the refill that earned it
			_unit.RaidLevel = _field.TacticsRaidLevel;
		return _unit.SetHP(_record.Value1);
	case BossKill:
		_unit.SetHP(0);
		return SetDeadFlag();
	case TurnSPDUp:
	case TurnSPDDown:
		_unit.CurrentSpd = std::max(0.0f, _unit.CurrentSpd + _record.TurnGauge());
		return;
	case AddTurn:
		_unit.CurrentSpd = static_cast<float>(_record.SetSpd());
		return;
	case AddBuffDebuff:
		return AddBuff();
	case RemoveBuffDebuff:
		return _unit.BuffMgr.RemoveBuff(_record.BuffIdx());
	case BuffTurnValue:
	case BuffDataExecute:
	case UpdateBuffValue:
	case BuffValueExcute:
		return ChangeBuff();
	case SkillCoolTimeClear:
	case SkillCoolTimeUp:
	case SkillCoolTimeDown:
		return ChangeCoolTime();
	case RelationGaugeUp:
		return SetRelationGauge(_field, _unit, _record.RelationGauge());
	case AddWeakPoint:
		_unit.WeakNessPoint = _record.LastWeakPoint();
		return;
	// Only shown, or counted at the battle's start.
	case NONE:
	case HpUp:
	case AtkUp:
	case DefUp:
	case SpdUp:
	case CriRateUp:
	case CriDmgUp:
	case CriResUp:
	case AccUp:
	case EvdUp:
	case DmgBlock:
	case DmgBlockAllyProtected:
	case DamageEVD:
	case AddDebuff_RES:
	case UseSkillFlag:
	case JoinSkill:
	case RelationGaugeUpRate:
	case RelationGaugeFix:
	case DispositionGaugeUpRate:
	case BuffBlock:
	case DeBuffBlock:
	case _MAX_:
		return;
	}
}

/// Gives what gets through.
int Receipt::WearShieldDown(int damage)
{
	BuffInfo* shield = _unit.BuffMgr.GetBuff(eBuffType::Shield);
	if (!shield || HasFlag(_record, eBattleActionDmgType::ShieldPenetrate) || HasFlag(_record, eBattleActionDmgType::DeathDmg))
		return damage;
	// A shield of 30 against 50 damage breaks, takes 30 and lets 20 through. A shield of 50
	// against 30 keeps 20 and lets nothing through. An exact match also breaks it.
	_shieldBroke = shield->buffValue - static_cast<float>(damage) <= 0;
	if (_shieldBroke)
	{
		// Read before RemoveBuff, which ends the buff that the pointer refers to.
		_toShield = TruncateToInt(shield->buffValue);
		_unit.BuffMgr.RemoveBuff(shield->buffID);
		return Saturate(int64_t{ damage } - _toShield);
	}
	_toShield = damage;
	shield->buffValue -= static_cast<float>(damage);
	if (!IsShieldDamage(_shownKind))
		_shownKind = eBattleActionType::ShieldDamage;
	return 0;
}

void Receipt::TakeDamage()
{
	// Fractions are rounded up, so 0.2 damage counts as 1. The shield wears down first, and only
	// the remainder reaches the HP.
	const int damage = WearShieldDown(CeilToInt(_record.Damage()));
	if (damage <= 0)
		return;
	_toHp = damage;
	if (IsShieldDamage(_shownKind))
		_shownKind = eBattleActionType::Damage;
	const bool wasAlive = _unit.IsAlive();
	// A preview still wears the shield down and fills in the shown numbers, but leaves the HP and
	// the raid total alone.
	if (!_field.IsPreview())
	{
		_unit.SetHP(Saturate(int64_t{ _unit.GetHP() } - damage));
		if (_unit.UnitType == eBattleUnitType::RaidBoss || _unit.UnitType == eBattleUnitType::TacticsRaidBoss)
			_field.RaidTotalDamage = SaturatingAdd(_field.RaidTotalDamage, damage);
	}
	if (_unit.IsAlive())
		return;

	// The recorded kind decides from here on, since _shownKind may have changed above. Reflected
	// damage leaves the unit at 1 HP.
	const eBattleActionType kind = _record.ActionType;
	// What passes a shield's own record is only rounding: the blow itself follows, and decides who lives.
	if (kind == eBattleActionType::ReflectDamage || (IsShieldDamage(kind) && wasAlive))
		return _unit.SetHP(1);
	// A protector is not the target of the blow, so no last hit may come for it: it falls at once.
	const bool protects = kind == eBattleActionType::AllyProtected || kind == eBattleActionType::AllyProtectedShield;
	// The recorded HP has the last word: if it is above 0, the protector stands with it although
	// the rounded damage had brought it down.
	if (protects && !_unit.IsDead && !_flags.isJoin)
	{
		if (_record.AfterHP() > 0)
			_unit.SetHP(_record.AfterHP());
		else
			SetDeadFlag();
	}
}

void Receipt::AddBuff()
{
	const Fighter* caster = _field.GetActiveUnit(_record.SenderID);
	// The buff needs a caster on the field for its table id, and one with the same id is not added
	// twice.
	if (!caster || _unit.BuffMgr.HasBuff(_record.BuffIdx()))
		return;
	const auto type = static_cast<eBuffType>(_record.BuffType());
	_unit.BuffMgr.AddBuff({ .buffID = _record.BuffIdx(),
		.buffType = type,
		.casterID = _record.SenderID,
		.casterTableID = caster->TableId,
		.buffTurn = _record.BuffTurn(),
		.buffValue = _record.BuffValue(),
		.executeType = GetBuffExecuteType(type) });
}

void Receipt::ChangeBuff()
{
	BuffInfo* buff = _unit.BuffMgr.GetBuff(_record.BuffIdx());
	// The buff may be gone by now, for instance a shield that an earlier hit has broken.
	if (!buff)
		return;
	const eBattleActionType kind = _record.ActionType;
	buff->buffValue =
		kind == eBattleActionType::UpdateBuffValue ? static_cast<float>(_record.AfterBuffValue()) : _record.BuffValue();
	// The other two kinds change the value alone, so the remaining turns stay as they are.
	if (kind == eBattleActionType::BuffTurnValue || kind == eBattleActionType::BuffDataExecute)
		buff->buffTurn = _record.BuffTurn();
}

void Receipt::ChangeCoolTime()
{
	// A negative slot becomes a huge number in size_t, so the one comparison below turns away both
	// ends.
	const auto position = static_cast<size_t>(_record.SkillSlotIdx());
	if (position >= _unit.SkillParList.size())
		return;
	int& turns = _unit.SkillParList[position].Skill_Cur_CoolTime;
	turns = _record.ActionType == eBattleActionType::SkillCoolTimeClear ? 0 : SaturatingAdd(turns, _record.AddCoolTime());
}

/// The HP that the engine recorded replaces the HP counted down with rounded numbers.
void Receipt::LastHitPass()
{
	// Each HP record overwrites the one before, so the highest Index wins: records that leave 70,
	// 40 and 15 end at 15.
	for (const Record& record : _unit._activeActionList)
	{
		// A raid boss that has just been refilled keeps its new level's HP.
		const bool isRefilled = _unit.UnitType == eBattleUnitType::RaidBoss && _unit.GetHP() >= _unit.MaxHp;
		if (IsHPVariation(record.ActionType) && !isRefilled)
			_unit.SetHP(HpAfterRecord(record));
	}
	// The IsDead test keeps a unit that has already fallen, such as a protector, from being
	// handled twice.
	if (!_unit.IsAlive() && !_unit.IsDead)
		SetDeadFlag();
}

/// A raid boss gains a level instead, and the engine refills the tactics boss.
void Receipt::SetDeadFlag()
{
	if (_unit.UnitType == eBattleUnitType::RaidBoss)
	{
		// With 1000 MaxHp and 2300 total damage the boss is at level 3 with 700 HP left. At
		// exactly 2000 the remainder is 0, which gives the full 1000. The minimum of 1 prevents a
		// division by zero.
		const int64_t maxHp = std::max(1, _unit.MaxHp);
		_unit.RaidLevel = Saturate(_field.RaidTotalDamage / maxHp + 1);
		if (!_unit.IsAlive())
			_unit.SetHP(Saturate(maxHp - _field.RaidTotalDamage % maxHp));
		SetRaidLevelData(_info, _unit);
	}
	else if (_unit.UnitType != eBattleUnitType::TacticsRaidBoss)
		_unit.IsDead = true;
}
} // namespace

// The record must not be an element of the receiver's own _activeActionList: inserting there may
// move the elements, and the reference is read afterwards.
AppliedRecord ApplyRecord(const GameInfo& info, BattleField& field, Fighter& receiver, const Record& record, HitFlags flags)
{
	return Receipt(info, field, receiver, record, flags).Apply();
}

AppliedRecord SetActionData(BattleField& field, Fighter& receiver, const Record& record)
{
	using enum eBattleActionType;
	const eBattleActionType kind = record.ActionType;
	if (HpUp <= kind && kind <= EvdUp)
	{
		// The distance from HpUp is the slot, so HpUp itself fills slot 0. The order of the
		// enumeration from HpUp to EvdUp and that of OriginStats must change together.
		int& stat = receiver.OriginStats[static_cast<size_t>(kind) - static_cast<size_t>(HpUp)];
		stat = SaturatingAdd(stat, record.AfterStats());
	}
	if (kind == HpUp)
	{
		// Handicaps may add up to everything, but nobody enters a battle fallen.
		receiver.MaxHp = std::max(1, SaturatingAdd(receiver.MaxHp, record.AfterStats()));
		receiver.SetHP(std::max(1, receiver.GetHP()));
	}
	else if (kind == RelationGaugeUpRate)
		receiver.RelationGaugeUpRate += record.RelationGaugeUpRate();
	else if (kind == RelationGaugeFix)
		SetRelationGauge(field, receiver, std::max(receiver.RelationGauge, record.RelationGauge()));
	return { .record = record, .shownKind = kind, .after = UnitStatus(receiver) };
}

void SetUnitRelationSkillGauge(BattleField& field, bool isAlly, std::span<const int> tableIds, int senderTableId, float gauge)
{
	const FighterList& side = isAlly ? field.AllyUnitList : field.EnemyUnitList;
	for (const int tableId : tableIds)
	{
		// Only the first member with this table id is found; ids that nobody on this side has are
		// skipped.
		const auto member = std::ranges::find(side, tableId, &Fighter::TableId);
		if (member == side.end())
			continue;
		// A preview takes the configured gauge for every member found, the sender included, and
		// ignores the one passed in. Otherwise the sender is left out, as SetRelationGauge has
		// already set it.
		if (field.IsPreview())
			(*member)->RelationGauge = field.BattleConfig.RelationGauge;
		else if (tableId != senderTableId)
			(*member)->RelationGauge = gauge;
	}
}

// The unit's own gauge comes first, so that in a preview the configured value can still replace it
// if the unit is on its own partner list.
void SetRelationGauge(BattleField& field, Fighter& unit, float gauge)
{
	unit.RelationGauge = gauge;
	SetUnitRelationSkillGauge(field, unit.IsPlayer(), unit.RelationUnitIDList, unit.TableId, gauge);
}
