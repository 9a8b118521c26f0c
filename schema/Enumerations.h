/// Finds the member names of an enumeration by the name of the enumeration, for cells and fields that hold a member's name.
#pragma once

#include "engine/core/EnumNames.h"

#include <string_view>

/// None when no enumeration of schema/enums has this name.
const EnumIndex* FindEnumeration(std::string_view name);
