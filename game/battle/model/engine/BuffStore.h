/// The engine's working copy of all buffs and debuffs, with the rules for stacking, replacement and groups.
///
/// It is emptied at each turn start, and a unit's entries are copied from its display list when they are first asked for. From
/// then on the store is the truth, and the display list catches up through the records. A pointer to an entry is valid until
/// its holder gains or loses one.
#pragma once

#include "game/state/BattleActionData.h"

#include <deque>
#include <span>

class BattleField;
class BOAnswer;
class Fighter;
class Random;
struct BattleConfig;

using BuffList = std::vector<UnitBuffData>;

constexpr bool IsBuffType(eBuffType type) { return eBuffType::HealTurn <= type && type <= eBuffType::BloodBond; }
constexpr bool IsDeBuffType(eBuffType type) { return eBuffType::Poison <= type && type <= eBuffType::Absorb; }
constexpr bool IsBuffOfKind(eBuffType type, bool isDebuff) { return isDebuff ? IsDeBuffType(type) : IsBuffType(type); }
constexpr bool IsPermanentTurn(int turn) { return turn >= 9999; }
/// Permanent: it never counts down, and only death and revival remove it.
constexpr bool UnableReleaseBuff(const UnitBuffData& buff) { return IsPermanentTurn(buff.BuffTurn); }

/// The members of a group; empty for a type that is no group.
std::span<const eBuffType> GetBuffListGroup(eBuffType group);
bool IsInBuffGroup(eBuffType type, eBuffType group);
/// NONE for a type that is no group.
eBuffType GetRndGroupBuff(Random& random, eBuffType group);
/// Keeps a debuff from taking all of a stat or of a heal.
float LimitBuffValue(const BattleConfig& config, eBuffType type, float value);

/// A buff of the caster's, to be handed to `AddBuff`.
UnitBuffData NewBuff(eBuffType type, const Fighter& caster, float value, int turn);
/// Makes `record` one of this type about the entry: its holder, type, turns, value and id.
QuestUnitActionData BuffRecord(QuestUnitActionData record, eBattleActionType type, const UnitBuffData& buff);
/// The entry's removal, in the hit of `cause`.
QuestUnitActionData RemovalRecord(const QuestUnitActionData& cause, const UnitBuffData& buff);

class BuffStore
{
public:
	BuffStore(const BattleField& field, BOAnswer& answer) : _field(field), _answer(answer) {}

	void ClearDicBuffList() { _holders.clear(); }

	/// Gives the entry its holder and id, limits its value and stores it; false if it is refused. The removal of an entry that it
	/// replaces is recorded as a copy of `cause`. Recording the new entry is left to the caller.
	bool AddBuff(const Fighter& holder, UnitBuffData& buff, const QuestUnitActionData& cause);
	void RemoveBuff(const Fighter& holder, int buffId);
	/// Records the removal in the hit of `cause`, too.
	void RemoveAndRecord(const Fighter& holder, const UnitBuffData& buff, const QuestUnitActionData& cause);

	/// In insertion order.
	BuffList& GetBuffList(const Fighter& holder);
	/// Copies of the entries that pass, for loops that change the store.
	template <class Test>
	BuffList Snapshot(const Fighter& holder, const Test& test)
	{
		BuffList found;
		for (const UnitBuffData& buff : GetBuffList(holder))
			if (test(buff))
				found.push_back(buff);
		return found;
	}
	BuffList SnapshotOfType(const Fighter& holder, eBuffType type);
	BuffList SnapshotOfKind(const Fighter& holder, bool isDebuff);

	/// The first match, or null.
	UnitBuffData* GetBuffData(const Fighter& holder, eBuffType type);
	UnitBuffData* GetBuffData(const Fighter& holder, int buffId);
	bool HasBuff(const Fighter& holder, eBuffType type) { return GetBuffData(holder, type); }
	bool HasBuffGroup(const Fighter& holder, eBuffType group);
	int GetBuffCount(const Fighter& holder, eBuffType type);
	int CountOfKind(const Fighter& holder, bool isDebuff);

	/// What the first entry of the type adds to `defaultValue`: flat points for a rate stat, else a percentage. 0 without one.
	float CalcBuff(const Fighter& holder, float defaultValue, eBuffType type);
	int CalcBuffToInt(const Fighter& holder, float defaultValue, eBuffType type);

private:
	bool IsAllowedFromCaster(const Fighter& holder, const UnitBuffData& buff) const;
	bool Replaces(const UnitBuffData& buff, const UnitBuffData& held) const;

	const BattleField& _field;
	BOAnswer& _answer;
	std::vector<const Fighter*> _holders; // whose lists are loaded
	std::deque<BuffList> _dicUnitBuff;    // in the same order; never shrinks, so that the lists keep their capacity
	int _buffIdx = 0;
};
