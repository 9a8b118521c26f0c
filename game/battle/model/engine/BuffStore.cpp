/*
 * Holds the buff entries of each unit asked about, decides whether a new one gets in and answers
 * what a unit holds. A caller makes an entry with `NewBuff` and hands it to `AddBuff`, which
 * checks the cap and the caster, limits the value, settles it against a held entry of the same
 * type and gives it an id. The queries go through `GetBuffList`, which loads a unit on first use,
 * so they need no loading call before them. Replacements and `RemoveAndRecord` also put a record
 * into the answer, while a plain `RemoveBuff` leaves no trace there.
 */
#include "game/battle/model/engine/BuffStore.h"

#include "engine/core/Random.h"
#include "game/battle/model/BattleField.h"
#include "game/battle/model/engine/BOAnswer.h"
#include "game/tables/BattleConfig.h"

using enum eBuffType;

// Groups --------------------------------------------------------------------------------------------------------------

template <eBuffType First, eBuffType Last>
static constexpr auto TypesBetween()
{
	// Both ends belong to the range, hence the + 1: from 10 to 12 there are three types.
	std::array<eBuffType, static_cast<size_t>(Last) - static_cast<size_t>(First) + 1> types{};
	for (size_t i = 0; i < types.size(); i++)
		types[i] = static_cast<eBuffType>(static_cast<size_t>(First) + i);
	return types;
}

// The arrays are static, so the returned span stays valid after the call.
std::span<const eBuffType> GetBuffListGroup(eBuffType group)
{
	// The order of the members decides random draws.
	static constexpr eBuffType kActionControl[] = { Stun, Freeze, Sleep, Confuse, Provocation, ActiveSkillBlock,
		PassiveSkillBlock, ElecShock };
	static constexpr eBuffType kPoisonBleeding[] = { Poison, Bleeding };
	static constexpr eBuffType kDotDmg[] = { Poison, Bleeding, Burn };
	static constexpr eBuffType kNotControl[] = { Stun, Freeze, Sleep };
	static constexpr eBuffType kForcedTarget[] = { Confuse, Provocation };
	static constexpr eBuffType kDmgBlock[] = { DmgBlock, DmgBlockCount };
	// This group and the next follow the enum's numbering, so an enumerator placed between the
	// ends joins by itself.
	static constexpr auto kBuffs = TypesBetween<HealTurn, BloodBond>();
	static constexpr auto kDeBuffs = TypesBetween<Poison, Absorb>();
	static constexpr eBuffType kSkillBlock[] = { ActiveSkillBlock, PassiveSkillBlock, ElecShock };
	static constexpr std::pair<eBuffType, std::span<const eBuffType>> kGroups[] = { { GroupAllActionControl, kActionControl },
		{ GroupPoisonBleeding, kPoisonBleeding }, { GroupDotDmg, kDotDmg }, { GroupUnitNotControl, kNotControl },
		{ GroupForcedTarget, kForcedTarget }, { GroupDmgBlock, kDmgBlock }, { GroupAllBuff, kBuffs },
		{ GroupAllDeBuff, kDeBuffs }, { GroupSkillBlock, kSkillBlock } };
	for (const auto& [name, members] : kGroups)
		if (name == group)
			return members;
	return {};
}

bool IsInBuffGroup(eBuffType type, eBuffType group) { return std::ranges::count(GetBuffListGroup(group), type) > 0; }

eBuffType GetRndGroupBuff(Random& random, eBuffType group)
{
	const auto members = GetBuffListGroup(group);
	// The test for an empty group comes first, which avoids a draw from 0 to -1 and leaves the
	// random sequence untouched. A group of three draws 0, 1 or 2.
	return members.empty() ? NONE : members[static_cast<size_t>(random.IntInclusive(0, static_cast<int>(members.size()) - 1))];
}

// Entries and their records -------------------------------------------------------------------------------------------

float LimitBuffValue(const BattleConfig& config, eBuffType type, float value)
{
	const float limit = config.BattleStats_Limit_DebuffValue;
	// These reductions are negative numbers, so the larger one is the weaker: with a limit of -70,
	// -90 becomes -70 and -30 stays.
	if (type == AtkDown || type == DefDown || type == CriDmgDown)
		return std::max(value, limit);
	if (type == SpdDown)
		return std::max(value, config.BattleStats_Limit_MinSpdValue);
	// `HealRateDown` is compared by magnitude, and beyond the limit it comes back positive: with a
	// limit of -70, 90 becomes 70.
	return type == HealRateDown && std::abs(value) > std::abs(limit) ? std::abs(limit) : value;
}

UnitBuffData NewBuff(eBuffType type, const Fighter& caster, float value, int turn)
{
	// Shield types are all stored as `Shield`, yet the execute type is taken from the type asked
	// for. Holder and id are left to `AddBuff`.
	return { .BuffType = IsShieldTypeBuff(type) ? Shield : type,
		.CasterID = caster.BattleUnitID,
		.CasterTableID = caster.TableId,
		.BuffTurn = turn,
		.BuffValue = value,
		.ExecuteType = GetBuffExecuteType(type) };
}

QuestUnitActionData BuffRecord(QuestUnitActionData record, eBattleActionType type, const UnitBuffData& buff)
{
	record.ReceiverID = buff.UnitID;
	record.ActionType = type;
	record.BuffType() = static_cast<int>(buff.BuffType);
	record.BuffTurn() = buff.BuffTurn;
	record.BuffValue() = buff.BuffValue;
	record.BuffIdx() = buff.BuffID;
	return record;
}

// Keeps the sender and timing of the record passed in and overwrites only what describes the
// removal.
static QuestUnitActionData AsRemoval(QuestUnitActionData record, const UnitBuffData& buff)
{
	record.ReceiverID = buff.UnitID;
	record.ActionType = eBattleActionType::RemoveBuffDebuff;
	record.BuffType() = static_cast<int>(buff.BuffType);
	record.BuffIdx() = buff.BuffID;
	return record;
}

QuestUnitActionData RemovalRecord(const QuestUnitActionData& cause, const UnitBuffData& buff)
{
	return AsRemoval(FollowUpRecord(cause, eBattleActionType::RemoveBuffDebuff, buff.UnitID), buff);
}

// Changes -------------------------------------------------------------------------------------------------------------

static bool Stacks(eBuffType type)
{
	// Entries of these types live side by side, each with its own id and turns. Any other type has
	// to win against the held entry first.
	return type == HealTurn || type == Poison || type == Bleeding || type == Burn || type == Monboss || type == Absorb;
}

bool BuffStore::IsAllowedFromCaster(const Fighter& holder, const UnitBuffData& buff) const
{
	if (buff.BuffType != Provocation && buff.BuffType != AllyProtection)
		return true;
	const Fighter* caster = _field.GetActiveUnit(buff.CasterID);
	// Provocation must come from a different unit type than the holder's, AllyProtection from the
	// same one. A caster that the field does not find means refusal.
	return caster && (caster->UnitType == holder.UnitType) == (buff.BuffType == AllyProtection);
}

bool BuffStore::Replaces(const UnitBuffData& buff, const UnitBuffData& held) const
{
	// If just one of the two is permanent, it wins whatever the strengths are.
	if (UnableReleaseBuff(buff) != UnableReleaseBuff(held))
		return UnableReleaseBuff(buff);
	// Reductions are negative, so magnitudes are compared: -30 beats -20.
	const float strength = std::abs(buff.BuffValue);
	const float heldStrength = std::abs(held.BuffValue);
	// An equal one renews the turns, which every hit of one action need not do again.
	return strength > heldStrength || (strength == heldStrength && !_answer.GetLastAddBuff(held.UnitID, held.BuffID));
}

bool BuffStore::AddBuff(const Fighter& holder, UnitBuffData& buff, const QuestUnitActionData& cause)
{
	BuffList& list = GetBuffList(holder);
	// The cap is tested before any replacement, so a full list also refuses an entry that would
	// have taken the place of another.
	if (std::ssize(list) >= _field.BattleConfig.Buff_LIMIT_CNT || !IsAllowedFromCaster(holder, buff))
		return false;
	// Limiting comes before the comparison, so that an excessive value cannot beat a held one that
	// already sits at the limit.
	buff.BuffValue = LimitBuffValue(_field.BattleConfig, buff.BuffType, buff.BuffValue);
	if (const UnitBuffData* held = Stacks(buff.BuffType) ? nullptr : GetBuffData(holder, buff.BuffType))
	{
		if (!Replaces(buff, *held))
			return false;
		// `held` points into the list that `RemoveBuff` changes, so its record has to be made
		// first.
		_answer.AddActionData(AsRemoval(cause, *held));
		RemoveBuff(holder, held->BuffID);
	}
	buff.UnitID = holder.BattleUnitID;
	// Ids are given only after the last refusal. `buff` is the caller's object, which is how the
	// caller learns the id for its own record.
	buff.BuffID = _buffIdx++;
	list.push_back(buff);
	return true;
}

void BuffStore::RemoveBuff(const Fighter& holder, int buffId)
{
	std::erase_if(GetBuffList(holder), [=](const UnitBuffData& buff) { return buff.BuffID == buffId; });
}

void BuffStore::RemoveAndRecord(const Fighter& holder, const UnitBuffData& buff, const QuestUnitActionData& cause)
{
	// `buff` may lie in the holder's own list, so it is recorded before the erasure.
	_answer.AddActionData(RemovalRecord(cause, buff));
	RemoveBuff(holder, buff.BuffID);
}

// Queries -------------------------------------------------------------------------------------------------------------

BuffList& BuffStore::GetBuffList(const Fighter& holder)
{
	// A holder's position in `_holders` is also the position of its list.
	const auto place = static_cast<size_t>(std::find(_holders.begin(), _holders.end(), &holder) - _holders.begin());
	if (place < _holders.size())
		return _dicUnitBuff[place];
	_holders.push_back(&holder);
	// Clearing forgets only the holders. The next one to be loaded takes over an old list, perhaps
	// another unit's, so leftovers must be cleared before the copy.
	BuffList& list = place < _dicUnitBuff.size() ? _dicUnitBuff[place] : _dicUnitBuff.emplace_back();
	list.clear();
	for (const BuffInfo& shown : holder.BuffMgr.BuffList())
		list.push_back({ holder.BattleUnitID, shown.buffID, shown.buffType, shown.casterID, shown.casterTableID, shown.buffTurn,
			shown.buffValue, shown.executeType });
	return list;
}

BuffList BuffStore::SnapshotOfType(const Fighter& holder, eBuffType type)
{
	return Snapshot(holder, [=](const UnitBuffData& buff) { return buff.BuffType == type; });
}

BuffList BuffStore::SnapshotOfKind(const Fighter& holder, bool isDebuff)
{
	return Snapshot(holder, [=](const UnitBuffData& buff) { return IsBuffOfKind(buff.BuffType, isDebuff); });
}

UnitBuffData* BuffStore::GetBuffData(const Fighter& holder, eBuffType type)
{
	// The oldest entry comes first, so of several stacked ones this returns the one given
	// earliest.
	for (UnitBuffData& buff : GetBuffList(holder))
		if (buff.BuffType == type)
			return &buff;
	return nullptr;
}

UnitBuffData* BuffStore::GetBuffData(const Fighter& holder, int buffId)
{
	for (UnitBuffData& buff : GetBuffList(holder))
		if (buff.BuffID == buffId)
			return &buff;
	return nullptr;
}

bool BuffStore::HasBuffGroup(const Fighter& holder, eBuffType group)
{
	return std::ranges::any_of(GetBuffListGroup(group), [&](eBuffType type) { return HasBuff(holder, type); });
}

int BuffStore::GetBuffCount(const Fighter& holder, eBuffType type)
{
	return static_cast<int>(std::ranges::count(GetBuffList(holder), type, &UnitBuffData::BuffType));
}

int BuffStore::CountOfKind(const Fighter& holder, bool isDebuff)
{
	const auto isOfKind = [=](const UnitBuffData& buff) { return IsBuffOfKind(buff.BuffType, isDebuff); };
	return static_cast<int>(std::ranges::count_if(GetBuffList(holder), isOfKind));
}

float BuffStore::CalcBuff(const Fighter& holder, float defaultValue, eBuffType type)
{
	const UnitBuffData* buff = GetBuffData(holder, type);
	if (!buff)
		return 0;
	const BattleConfig& config = _field.BattleConfig;
	// If the rate factor is 0.01, a value of 20 on a default of 500 gives 100. In the other branch
	// `defaultValue` plays no part.
	return BuffBase::BuffRateCheck(type) ? buff->BuffValue * config.BattleStatBuffValue
										 : buff->BuffValue * config.BattleBOFuncRateValue * defaultValue;
}

int BuffStore::CalcBuffToInt(const Fighter& holder, float defaultValue, eBuffType type)
{
	return FloorToInt(CalcBuff(holder, defaultValue, type));
}
