#include "game/rules/Portal.h"

#include "engine/core/Text.h"
#include "game/state/GameInfo.h"

/// Whether the cell "1/4/12" names the portal.
static bool IsNamed(std::string_view cell, std::string_view portal)
{
	while (true)
	{
		const size_t end = cell.find('/');
		if (cell.substr(0, end) == portal)
			return true;
		if (end == std::string_view::npos)
			return false;
		cell.remove_prefix(end + 1);
	}
}

template <class Sheet>
static auto FindPortalRows(const Sheet& sheet, int portalId, int rarity)
{
	const std::string portal = std::to_string(portalId);
	return sheet.All([&](const auto& row) {
		return (rarity == 0 || static_cast<int>(row.Rarity) == rarity) && IsNamed(row.PortalSummonFlag, portal);
	});
}

std::vector<const UnitRow*> GetPortalUnitList(const GameInfo& info, int portalId, int rarity)
{
	return FindPortalRows(info.GameTable->Units, portalId, rarity);
}

std::vector<const UnitWeaponRow*> GetPortalUnitWeaponList(const GameInfo& info, int portalId, int rarity)
{
	return FindPortalRows(info.GameTable->UnitWeapons, portalId, rarity);
}
