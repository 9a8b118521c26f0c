/*
 * Finds what a portal can give, how far its pity gauges are, what a summon costs and how likely a
 * drop is, from the tables and the account. Unit and weapon rows name their portals in a cell of
 * ids, and one template filters both sheets by it. A price is read by index, and the choice
 * between two ways to pay builds on that reading. LogSummon is the one function here that stores
 * something: it turns the last result into texts and hands them to GameInfo.
 */
#include "game/rules/Portal.h"

#include "engine/core/Text.h"
#include "game/rules/Goods.h"
#include "game/state/GameInfo.h"

#include <algorithm>
#include <array>

/// Whether the cell "1/4/12" names the portal.
static bool IsNamed(std::string_view cell, std::string_view portal)
{
	// Whole ids are compared, so "12" is found in "1/4/12" but "2" is not. The last id has no
	// slash behind it: `end` is then npos, substr takes the rest, and the loop must stop before
	// `end + 1` wraps around to 0.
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

bool IsPityRewardDue(const GameInfo& info, const PortalSummonRow& portal)
{
	return std::ranges::any_of(std::array{ portal.PityItemID, portal.PityItemID2 }, [&info](int itemId) {
		const ItemTbLRow* item = info.GameTable->FindItemTbL(itemId);
		// Value1 of the item is the full mark of its gauge. A portal without a second gauge is no
		// special case: an unknown item, or one whose mark is 0, never counts as full.
		return item && item->Value1 > 0 && GetHaveCount(info, eREWARDTYPE::ITEM, itemId) >= item->Value1;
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

void LogSummon(GameInfo& info, int portalId)
{
	const PortalResultData& result = info.PortalResultData;
	std::vector<std::string> texts;
	for (size_t i = 0; i < result.RewardList.size(); i++)
	{
		// Both lists share their positions, but the weapon list may be shorter or have empty
		// entries. Where it has an entry, that is logged in place of the reward.
		const bool hasWeapon = i < result.RandomWeaponRewardList.size() && result.RandomWeaponRewardList[i];
		texts.push_back((hasWeapon ? *result.RandomWeaponRewardList[i] : result.RewardList[i]).SaveToString());
	}
	if (!texts.empty())
		info.SavePortalSummonLog(portalId, std::move(texts));
}

RewardData GetSelectCostData(const SelectCostRow& row, int costIndex, int multiple)
{
	if (costIndex == 0)
		return { static_cast<eREWARDTYPE>(row.CostType1), row.CostIndex1, multiple * row.CostValue1 };
	return { static_cast<eREWARDTYPE>(row.CostType2), row.CostIndex2, multiple * row.CostValue2 };
}

RewardData GetHaveSelectCostData(const GameInfo& info, const SelectCostRow& row, int& costIndex, int multiple)
{
	// With a single way to pay the index stays 0 even if the player cannot afford it, so the
	// caller still gets a price to show.
	const bool hasSecond = GetSelectCostData(row, 1, multiple).Type != eREWARDTYPE::NONE;
	costIndex = hasSecond && !IsCheckCost(info, GetSelectCostData(row, 0, multiple), false) ? 1 : 0;
	return GetSelectCostData(row, costIndex, multiple);
}

int GetLastSelectCostIndex(const GameInfo& info, int group)
{
	// The last row in table order counts, not the highest Index. An unknown group gives 0.
	int index = 0;
	for (const SelectCostRow& row : info.GameTable->SelectCosts)
		if (row.Group == group)
			index = row.Index;
	return index;
}

float GetDropPersent(const GameInfo& info, int groupId, eREWARDTYPE type, int index)
{
	const auto rows = info.GameTable->FindAllRandom(groupId);
	int weights = 0;
	for (const RandomRow* row : rows)
		weights += row->Prob;
	float chance = 0;
	// A thing listed more than once has its rows added up: with weights 1, 3 and 4, the first two
	// for this thing, the result is 50.
	for (const RandomRow* row : rows)
		if (weights > 0 && row->ProductType == type && row->ProductIndex == index)
			chance += static_cast<float>(row->Prob) / static_cast<float>(weights);
	return chance * 100;
}
