/*
 * Keeps a unit's status effects in one vector, in insertion order, and answers questions about
 * them. The single lookups scan from the front, so of several entries of a type the oldest speaks
 * for it; shields are summed instead. Clearing by kind relies on the order of the values in
 * eBuffType.
 */
#include "game/battle/model/BuffBase.h"

#include "game/rules/BattleOptions.h"
#include "game/tables/BattleConfig.h"

#include <algorithm>

static bool IsBetween(eBuffType type, eBuffType first, eBuffType last) { return first <= type && type <= last; }

eBuffExcuteType GetBuffExecuteType(eBuffType type)
{
	using enum eBuffType;
	const bool ticks = type == HealTurn || type == Poison || type == Bleeding || type == Burn;
	return ticks ? eBuffExcuteType::eBOTiming_TurnStart : eBuffExcuteType::eBOTiming_TurnEnded;
}

void BuffBase::AddBuff(const BuffInfo& buff) { _buffList.push_back(buff); }

void BuffBase::RemoveBuff(int buffId)
{
	if (const auto found = std::ranges::find(_buffList, buffId, &BuffInfo::buffID); found != _buffList.end())
		_buffList.erase(found);
}

void BuffBase::ClearAllBuff() { _buffList.clear(); }

void BuffBase::ClearBuff()
{
	// Whatever lies outside the two ranges, here and in ClearDeBuff, survives both calls, so a new
	// eBuffType value has to be placed inside the right one.
	std::erase_if(
		_buffList, [](const BuffInfo& buff) { return IsBetween(buff.buffType, eBuffType::HealTurn, eBuffType::BloodBond); });
}

void BuffBase::ClearDeBuff()
{
	std::erase_if(_buffList, [](const BuffInfo& buff) { return IsBetween(buff.buffType, eBuffType::Poison, eBuffType::Absorb); });
}

const BuffInfo* BuffBase::GetBuff(int buffId) const
{
	for (const BuffInfo& buff : _buffList)
		if (buff.buffID == buffId)
			return &buff;
	return nullptr;
}

const BuffInfo* BuffBase::GetBuff(eBuffType type) const
{
	for (const BuffInfo& buff : _buffList)
		if (buff.buffType == type)
			return &buff;
	return nullptr;
}

std::vector<BuffInfo> BuffBase::GetBuffList(eBuffType type) const
{
	std::vector<BuffInfo> found = _buffList;
	std::erase_if(found, [&](const BuffInfo& buff) { return buff.buffType != type; });
	return found;
}

bool BuffBase::HasBuff(std::initializer_list<eBuffType> anyOf) const
{
	return std::ranges::any_of(anyOf, [&](eBuffType type) { return HasBuff(type); });
}

float BuffBase::GetBuffValue(eBuffType type) const
{
	const BuffInfo* buff = GetBuff(type);
	return buff ? buff->buffValue : 0;
}

float BuffBase::GetShieldBuffValue() const
{
	// Entries without turns or amount left count nothing: 300 with 2 turns and 200 with 0 turns
	// give 300.
	float sum = 0;
	for (const BuffInfo& buff : _buffList)
		if (buff.buffTurn > 0 && IsShieldTypeBuff(buff.buffType) && buff.buffValue > 0)
			sum += buff.buffValue;
	return sum;
}

float BuffBase::CalcBuff(int defaultValue, eBuffType type) const
{
	// Only the first entry counts. If BattleBOFuncRateValue is 0.01, a value of 20 on a base of
	// 500 adds 100, while a rate stat ignores the base.
	const float value = GetBuffValue(type);
	if (BuffRateCheck(type))
		return value * _config->BattleStatBuffValue;
	return value * _config->BattleBOFuncRateValue * static_cast<float>(defaultValue);
}

bool BuffBase::BuffRateCheck(eBuffType type)
{
	using enum eBuffType;
	return IsBetween(type, CriRateUp, EvdUp) || IsBetween(type, CriRateDown, EvdDown);
}

// Only the lists are compared, order included; the config pointer plays no part.
bool BuffBase::operator==(const BuffBase& other) const { return _buffList == other._buffList; }
