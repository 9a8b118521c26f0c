/// Where things can be had.
#pragma once

#include "schema/ItemEnums.h"

class GameInfo;
struct AcquisitionRow;

/// False for the gold stall, whose goods change every day, if it does not have this today or has sold it.
bool IsOfferedToday(const GameInfo& info, const AcquisitionRow& place, eREWARDTYPE type, int index);
