/// Requests that forge, fuse and use items.
#pragma once

#include "game/requests/Request.h"

struct ForgeRow;

/// The charm is used only with `charmSelect`.
Request Send_ReqProductForge(const ForgeRow& forgeData, int charmItemID, int forgeCount, bool charmSelect);
Request Send_ReqItemFusion(int makeItemID, int selectCount, int level);
/// Leaves `RewardList` as it is. Shares its message with `Send_ReqPityRwdTake`.
Request Send_ReqItemUse(int itemTID, int count);
