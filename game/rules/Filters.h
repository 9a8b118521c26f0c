/// How filters of lists are read: a mask with bit v set lets the value v through, and an empty one everything.
#pragma once

#include "game/rules/Flags.h"
#include "schema/UnitEnums.h"

constexpr bool PassesFilter(eFilter mask, int value)
{
	return mask == eFilter::None || IsOnBitIdx(static_cast<uint32_t>(mask), value);
}
