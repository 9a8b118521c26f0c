/// The buffs and debuffs on a unit, as of the last applied record. The engine rebuilds its working store from this list
/// at each turn; limits and replacement are its business, so nothing is checked here.
#pragma once

#include "schema/BattleEnums.h"

#include <cstdint>
#include <initializer_list>
#include <utility>
#include <vector>

struct BattleConfig;

struct BuffInfo
{
	int buffID = 0;
	eBuffType buffType = eBuffType::NONE;
	int64_t casterID = 0;
	int casterTableID = 0; // selects the caster's variant of the effect
	int buffTurn = 0;      // turns left; 9999 or more is permanent
	float buffValue = 0;   // percent, stat points, a count or a shield's amount, by type
	eBuffExcuteType executeType = eBuffExcuteType::NONE;

	/// Counts a turn down if this is the buff's turn boundary.
	void Excute(eBuffExcuteType boundary) { buffTurn -= boundary == executeType; }
	bool operator==(const BuffInfo&) const = default;
};

/// Damage and healing over time tick at the start of a turn, everything else at its end.
eBuffExcuteType GetBuffExecuteType(eBuffType type);

class BuffBase
{
public:
	explicit BuffBase(const BattleConfig& config) : _config(&config) {}

	/// In insertion order. Stacking types have several entries.
	const std::vector<BuffInfo>& BuffList() const { return _buffList; }

	void AddBuff(const BuffInfo& buff);
	void RemoveBuff(int buffId);
	void ClearAllBuff();
	void ClearBuff();
	void ClearDeBuff();

	/// The first match, or null.
	const BuffInfo* GetBuff(int buffId) const;
	const BuffInfo* GetBuff(eBuffType type) const;
	BuffInfo* GetBuff(int buffId) { return const_cast<BuffInfo*>(std::as_const(*this).GetBuff(buffId)); }
	BuffInfo* GetBuff(eBuffType type) { return const_cast<BuffInfo*>(std::as_const(*this).GetBuff(type)); }
	std::vector<BuffInfo> GetBuffList(eBuffType type) const;
	bool HasBuff(int buffId) const { return GetBuff(buffId); }
	bool HasBuff(eBuffType type) const { return GetBuff(type); }
	bool HasBuff(std::initializer_list<eBuffType> anyOf) const;
	float GetBuffValue(eBuffType type) const;
	float GetShieldBuffValue() const;

	/// What the first buff of the type adds to a stat whose base is `defaultValue`.
	float CalcBuff(int defaultValue, eBuffType type) const;
	/// Whether the buff adds flat points to a rate stat, not a percentage of the base.
	static bool BuffRateCheck(eBuffType type);

	bool operator==(const BuffBase& other) const;

private:
	const BattleConfig* _config;
	std::vector<BuffInfo> _buffList;
};
