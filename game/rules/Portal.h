/// What a portal can summon, prices with two ways to pay, and drop rates.
#pragma once

#include "game/state/RewardData.h"

#include <vector>

class GameInfo;
struct PortalSummonRow;
struct SelectCostRow;
struct UnitRow;
struct UnitWeaponRow;

/// Whether one of its gauges is full.
bool IsPityRewardDue(const GameInfo& info, const PortalSummonRow& portal);

/// All that this portal gives, of one rarity or, for 0, of any.
std::vector<const UnitRow*> GetPortalUnitList(const GameInfo& info, int portalId, int rarity);
std::vector<const UnitWeaponRow*> GetPortalUnitWeaponList(const GameInfo& info, int portalId, int rarity);

/// Adds what PortalResultData holds to the list of summons that the player can look up.
void LogSummon(GameInfo& info, int portalId);

/// The first way to pay for index 0, else the second.
RewardData GetSelectCostData(const SelectCostRow& row, int costIndex, int multiple);
/// The first way, unless the player cannot afford it and there is a second. `costIndex` tells which.
RewardData GetHaveSelectCostData(const GameInfo& info, const SelectCostRow& row, int& costIndex, int multiple);
/// The Index of a group's last row: for storage slots, how far they can grow.
int GetLastSelectCostIndex(const GameInfo& info, int group);

/// The chance in percent that a draw from a Random group gives this; 0 for a group without weights.
float GetDropPersent(const GameInfo& info, int groupId, eREWARDTYPE type, int index);
