/// Requests about the user: nickname, profile marks, login bonus and inventory slots.
///
/// `selectCostIndex` is the price that the player chose among those of a SelectCost row.
#pragma once

#include "game/requests/Request.h"

#include <string>

Request Send_ReqUserSetNick(const std::string& changeName, int selectCostIndex);
Request Send_ReqUserSetMark(int unitID, int userMarkID);
/// Refused without a message while the next bonus is not due.
Request Send_ReqReflashLoginBonus();
/// Buys unit or artifact slots, by the SelectCost group, up to `nextSlotCnt`.
Request Send_ReqUserSlotCountUp(int slotGroupID, int nextSlotCnt, int selectCostIndex);
