/*
 * Lists the open portals, prices and checks a summon, and works out the rates of what it can
 * bring. IsCheckSummon takes a price such as GetSummonCost gives, and goes through period,
 * storage, mileage limit and price in this order, stopping at the first refusal. Prices come from
 * one SelectCost row per portal, in which the first way to pay has index 0 and the second 1. Rates
 * stay per mille until ToRateText turns them into text.
 */
#include "game/rules/SummonRules.h"

#include "engine/core/Format.h"
#include "game/base/FLocalizeString.h"
#include "game/base/Formats.h"
#include "game/ports/ScreenPort.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Portal.h"
#include "game/state/ServerTime.h"

bool IsPortalOpen(const GameInfo& info, const PortalSummonRow& portal)
{
	// An Order of 0 or less keeps a portal closed whatever its period.
	return portal.Order > 0 && IsServerTimeInRange(info, portal.CkTimeID);
}

std::vector<PortalRef> GetOpenPortals(const GameInfo& info)
{
	std::vector<PortalRef> portals;
	// A portal without a row in the client's table is left out, even if it is open.
	for (const PortalSummonRow& row : info.GameTable->PortalSummons)
		if (IsPortalOpen(info, row) && info.GameClientTable->FindPortalSummon(row.ID))
			portals.push_back(std::make_shared<PortalData>(info, row));
	std::ranges::stable_sort(portals, std::greater(), [](const PortalRef& portal) { return portal->OrderID; });
	return portals;
}

static const SelectCostRow* FindSummonCosts(const GameInfo& info, const PortalData& portal)
{
	return info.GameTable->FindSelectCost(
		[&](const SelectCostRow& row) { return row.Group == portal.SelectCostID && row.Index == portal.PortalID; });
}

std::optional<SummonCost> GetSummonCost(const GameInfo& info, const PortalData& portal, int count)
{
	const SelectCostRow* row = FindSummonCosts(info, portal);
	if (!row)
		return {};
	SummonCost cost;
	cost.price = GetHaveSelectCostData(info, *row, cost.index, count);
	return cost;
}

int CountSmallSummon(const GameInfo& info, const PortalData& portal)
{
	const SelectCostRow* row = FindSummonCosts(info, portal);
	if (!row)
		return SUMMON_MIN;
	const RewardData letter = GetSelectCostData(*row, 0, 1);
	// Counts the summons that the first way to pay covers; the divisor is at least 1, against a
	// price of 0. 7 letters at 1 each give 7, and 9 at 2 each give 4, but 10 or more summons fall
	// back to one.
	const int64_t paid = GetHaveCount(info, letter.Type, letter.Index) / std::max<int64_t>(letter.Value, 1);
	return paid > SUMMON_MIN && paid < SUMMON_MAX ? static_cast<int>(paid) : SUMMON_MIN;
}

/// Letters and gems don't add up to one price. Whoever has some of both is told what either way takes.
static bool IsCheckSummonPrice(const GameInfo& info, const PortalData& portal, int count, const RewardData& price)
{
	const SelectCostRow* row = FindSummonCosts(info, portal);
	// The first check is silent. It is repeated with a message only if the price can be paid or
	// there is no second way to pay; otherwise the toast below names both.
	if (IsCheckCost(info, price, false) || !row || static_cast<eREWARDTYPE>(row->CostType2) == eREWARDTYPE::NONE)
		return IsCheckCost(info, price, true);
	const RewardData first = GetSelectCostData(*row, 0, count), second = GetSelectCostData(*row, 1, count);
	Screens().ShowToast(info.Texts.GetText("Portal_EitherPrice", GetRewardName(info, first.Type, first.Index),
		ToCount(first.Value), GetRewardName(info, second.Type, second.Index), ToCount(second.Value)));
	return false;
}

bool IsCheckSummon(const GameInfo& info, const PortalData& portal, int count, const RewardData& price)
{
	const PortalSummonRow& row = *portal.TableData;
	if (!IsPortalOpen(info, row))
	{
		Screens().ShowToast(FLocalizeString::Instance().GetText("Portal_Closed"));
		return false;
	}
	const bool givesWeapons = row.RewardType == eREWARDTYPE::UNITWEAPON;
	if (!givesWeapons && !IsCheckLimit(info, eREWARDTYPE::UNIT, 0, 0, true))
		return false;
	if (row.FixRewardValue > 0)
	{
		int duplicate = 0; // the most that a weapon which is owned already can turn into
		// The worst case has to fit: with a FixRewardValue of 1, a highest ProductValue of 5 and a
		// count of 10, there must be room for 60.
		if (givesWeapons)
			for (const UnitWeaponRow& weapon : info.GameTable->UnitWeapons)
				duplicate = std::max(duplicate, weapon.ProductValue);
		if (!IsCheckLimit(info, row.FixRewardType, row.FixRewardIndex, int64_t{ row.FixRewardValue + duplicate } * count, true))
			return false;
	}
	return IsCheckSummonPrice(info, portal, count, price);
}

// Rates --------------------------------------------------------------------------------------------------------------

bool FavoursMissing(const GameInfo& info, const PortalData& portal)
{
	return !info.NetFlag && portal.TableData->RewardType == eREWARDTYPE::UNIT;
}

static void FavourMissing(const GameInfo& info, std::vector<PortalRateEntry>& entries)
{
	constexpr float kFavour = 3;
	const auto weight = [&info](const PortalRateEntry& entry) {
		return info.CheckBook(entry.reward.Type, entry.reward.Index) ? 1 : kFavour;
	};
	// Both sums must be complete before the second pass overwrites the rates they are made of.
	// Each rarity keeps its total: two units at 10, one of them owned, weigh 1 and 3, so their 20
	// is split into 5 and 15.
	std::map<eRarityType, std::pair<float, float>> sums; // of the rates, and of the weights
	for (const PortalRateEntry& entry : entries)
		if (!entry.IsPickUp)
		{
			sums[entry.rarity].first += entry.BaseRate;
			sums[entry.rarity].second += weight(entry);
		}
	for (PortalRateEntry& entry : entries)
		if (!entry.IsPickUp)
			entry.BaseRate = sums[entry.rarity].first * weight(entry) / sums[entry.rarity].second;
}

std::vector<PortalRateEntry> GetRateEntries(const GameInfo& info, const PortalData& portal, eRarityType rarity)
{
	const eREWARDTYPE type = portal.TableData->RewardType;
	std::vector<PortalRateEntry> entries;
	const auto add = [&](const auto& pool, const auto& pickUps, const auto& rates) {
		// Whatever has a rarity without a rate in this portal is left out of the list.
		for (const auto* row : pool)
			if (const auto rate = rates.find(row->Rarity); rate != rates.end())
				entries.push_back({ { type, row->ID, 1 }, row->Rarity, row->BookIdx, rate->second.BaseRate,
					rate->second.PickUpRate, std::ranges::count(pickUps, row) > 0 });
	};
	const int filter = static_cast<int>(rarity);
	if (type == eREWARDTYPE::UNIT)
		add(GetPortalUnitList(info, portal.PortalID, filter), portal.PickUpUnitList, portal.SummonRateUnitDic);
	else
		add(GetPortalUnitWeaponList(info, portal.PortalID, filter), portal.PickUpWeaponList, portal.SummonRateWeaponDic);
	if (FavoursMissing(info, portal))
		FavourMissing(info, entries);
	// The order is descending, so the reward's index is negated to put the lower one first among
	// equals.
	std::ranges::sort(entries, std::greater(), [](const PortalRateEntry& entry) {
		return std::tuple(entry.IsPickUp, entry.rarity, entry.bookIndex, -entry.reward.Index);
	});
	return entries;
}

float GetRateUpRate(const GameInfo& info, const PortalData& portal, std::span<const UnitRow* const> chosen, const UnitRow& unit)
{
	const PortalSummonRow& row = *portal.TableData;
	const auto weight = static_cast<float>(unit.Rarity == eRarityType::Rarity_Legend ? row.RateincRarity5 : row.RateincRarity4);
	const auto pickUps = static_cast<float>(std::ranges::count(chosen, unit.Rarity, &UnitRow::Rarity));
	const auto pool = static_cast<float>(GetPortalUnitList(info, portal.PortalID, static_cast<int>(unit.Rarity)).size());
	// Each unit of the pool has one share, and each pick-up has `weight` more. With a weight of 5,
	// 2 pick-ups and a pool of 20 there are 30 shares, 6 of them for one pick-up; if the rarity
	// has 30 per mille, that makes 6. An empty pool gives 0 instead of a division by zero.
	return pool == 0 ? 0 : (weight + 1) / (weight * pickUps + pool) * static_cast<float>(portal.GetRarityRate(unit.Rarity));
}

std::string ToRateText(float perMille) { return ToPercent4(perMille * 0.1f); }
