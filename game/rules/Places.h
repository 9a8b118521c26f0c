/// Where things can be had.
#pragma once

#include "schema/ItemEnums.h"

class GameInfo;
struct AcquisitionRow;

/// False for the gold stall, whose goods change every day, if it does not have this today or has sold it.
bool IsOfferedToday(const GameInfo& info, const AcquisitionRow& place, eREWARDTYPE type, int index);

/// The medal stall opens with the arena, the club stall with the clubs. `showFail` toasts when that will be.
bool IsStallOpen(const GameInfo& info, eStoreSubType stall, bool showFail = false);
/// Whether the player may go there yet.
bool IsPlaceOpen(const GameInfo& info, const AcquisitionRow& place, bool showFail = false);
