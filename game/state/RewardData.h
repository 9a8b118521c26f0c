/// One thing that the player was given. Every path that gives something ends in a list of these.
#pragma once

#include "schema/ItemEnums.h"

#include <cstdint>
#include <string>
#include <string_view>

struct RewardData
{
	RewardData() = default;
	RewardData(eREWARDTYPE type, int index, int value, bool isNew = false) : RewardData(0, type, index, value, isNew) {}
	RewardData(int64_t uid, eREWARDTYPE type, int index, int value, bool isNew)
		: UID(uid), Type(type), Index(index), Value(value), bNew(isNew)
	{
	}
	/// From SaveToString. Anything else gives an empty reward.
	explicit RewardData(std::string_view text);

	int64_t UID = 0; // of the unit or core
	eREWARDTYPE Type = eREWARDTYPE::NONE;
	int Index = 0; // row, or kind of goods
	int Value = 0;
	bool bNew = false; // the first of its kind

	/// "12-5-1001-1-True"
	std::string SaveToString() const;
	/// For logs.
	std::string ToText() const;
	bool operator==(const RewardData&) const = default;
};
