/*
 * Copies a field's bytes to and from an int64_t, sign-extending narrow signed ones by shifting up
 * and back down.
 */
#include "game/protocol/FieldVisitor.h"

#include <cstring>

int64_t NumberField::Get() const
{
	uint64_t value = 0;
	std::memcpy(&value, _place, _size);
	const int unused = 64 - _size * 8;
	return _signed ? static_cast<int64_t>(value << unused) >> unused : static_cast<int64_t>(value);
}

void NumberField::Set(int64_t value) const
{
	if (_flag)
		value = value != 0;
	std::memcpy(_place, &value, _size);
}
