/// Requests of the portals (gacha): summons, units from pieces, and the pity choice with its reward.
#pragma once

#include "game/requests/Request.h"

#include <vector>

/// Appends to `PortalResultData`, which the caller has begun with `Init`.
Request Send_ReqPortalSummon(int portalID, int cnt, int selectCostIndex);
/// Turns pieces into their unit.
Request Send_ReqPortalDefrag(int pieceID);
/// Fills `PortalPityList`.
Request Send_ReqGetPityUnitList();
/// Up to four ids; 0 for a place that is not chosen yet.
Request Send_ReqSetPityUnitList(int portalID, const std::vector<int>& pickUpIDArr);
/// Pays `count` of the pity item for the reward `selTID`. Shares its message with `Send_ReqItemUse`.
Request Send_ReqPityRwdTake(int pityItemTID, int count, int selTID);
