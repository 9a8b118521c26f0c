/*
 * Converts a reward to text and back: SaveToString joins five members with '-', and the
 * constructor splits there and reads them in the same order.
 */
#include "game/state/RewardData.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"

RewardData::RewardData(std::string_view text)
{
	const auto parts = Split(text, '-');
	if (parts.size() < 5)
		return;
	// Filled apart and copied last, so a number that fails to parse leaves the defaults.
	RewardData read;
	int type = 0;
	if (!TryParseLong(parts[0], read.UID) || !TryParseInt(parts[1], type) || !TryParseInt(parts[2], read.Index) ||
		!TryParseInt(parts[3], read.Value))
		return;
	read.Type = static_cast<eREWARDTYPE>(type);
	read.bNew = EqualsIgnoreCase(parts[4], "True");
	*this = read;
}

std::string RewardData::SaveToString() const
{
	return Format("{0}-{1}-{2}-{3}-{4}", UID, static_cast<int>(Type), Index, Value, bNew);
}

std::string RewardData::ToText() const
{
	return Format(
		"UID - {0} / Type - {1} / Index - {2} / Value - {3} / bNew - {4}", UID, static_cast<int>(Type), Index, Value, bNew);
}
