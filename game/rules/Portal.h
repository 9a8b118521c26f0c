/// What a portal can summon.
#pragma once

#include <vector>

class GameInfo;
struct UnitRow;
struct UnitWeaponRow;

/// All that this portal gives, of one rarity or, for 0, of any.
std::vector<const UnitRow*> GetPortalUnitList(const GameInfo& info, int portalId, int rarity);
std::vector<const UnitWeaponRow*> GetPortalUnitWeaponList(const GameInfo& info, int portalId, int rarity);
