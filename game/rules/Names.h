/// Names, pictures and colours by which the player knows things.
#pragma once

#include "schema/ItemEnums.h"

class GameInfo;

/// The mark itself, or the one that everybody starts with. 0 when the table has none.
int GetUserMarkID(const GameInfo& info, eREWARDTYPE group, int id);
