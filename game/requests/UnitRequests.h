/// Requests that grow, research, arm, lock and sell units, and take their rewards of the collection book.
///
/// `useGold` is the price that the screen showed. Only the offline server takes it on trust; a real one knows its own.
#pragma once

#include "game/requests/Request.h"
#include "game/state/SelectionData.h"

#include <cstdint>
#include <vector>

Request Send_ReqUnitGrowExpLv(int64_t targetUID, const std::vector<MaterialSlotData>& matlist, int useGold);
Request Send_ReqUnitEvoUp(int64_t targetUID, const std::vector<MaterialSlotData>& matlist, int useGold);
/// One unit or several at once.
Request Send_ReqUnitGradeUp(const std::vector<int64_t>& uidList, const std::vector<MaterialSlotData>& matlist, int useGold);
Request Send_ReqUnitSkillUp(int64_t targetUID, int skillIndex, const std::vector<MaterialSlotData>& matlist, int useGold);

/// Attribute research. `statsType` is an eAttributeOptSlot.
Request Send_ReqUnitAttrStatLv(int attriType, int statsType, int nextLv);
/// Disposition research. `optType` is an eDispositionOptSlot.
Request Send_ReqUnitDispoStatLv(int type, int optType, int nextLv);

/// `tableID` is a UnitRelation row.
Request Send_GetRelationReward(int tableID);
Request Send_ReqUnitMaxLvRwd(const std::vector<int64_t>& unitUIDList);

Request Send_ReqUnitWeaponCreate(int weaponID);
/// `unitID` is the unit's uid; the weapon 0 takes off what it wears.
Request Send_ReqUnitWeaponEquip(int64_t unitID, int tableId);

/// Toggles the lock of each.
Request Send_ReqUnitSetState(const std::vector<UnitRef>& unitDataList);
Request Send_ReqUnitSell(const std::vector<UnitRef>& sellList);
