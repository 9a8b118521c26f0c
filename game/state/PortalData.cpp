/*
 * Works out which units or weapons a portal prefers and what chance each rarity gives. The data
 * passes through three stages: a list of preferred rows, the same rows grouped by rarity, and the
 * rates, which need the size of each group. The portal's RewardType decides whether the unit or
 * the weapon members are filled. After the player's choice changes, SetPickUpData has to run
 * again, because the results are stored and not worked out on demand.
 */
#include "game/state/PortalData.h"

#include "game/protocol/ShopRecords.h"
#include "game/rules/Portal.h"
#include "game/state/Cells.h"
#include "game/state/GameInfo.h"
#include "game/state/SaveForm.h"

#include <algorithm>

static bool GivesWeapons(const PortalSummonRow& row) { return row.RewardType == eREWARDTYPE::UNITWEAPON; }
static bool GivesUnits(const PortalSummonRow& row) { return row.RewardType == eREWARDTYPE::UNIT; }

// Keeps a pointer to `row`, which must outlive the portal. Both table pointers are set before the
// body runs, as the steps it starts read them.
PortalData::PortalData(const GameInfo& info, const PortalSummonRow& row)
	: PortalID(row.ID), SelectCostID(row.SelectCostID), OrderID(row.Order), TableData(&row),
	  ClientTableData(info.GameClientTable->FindPortalSummon(row.ID))
{
	SetPickUpData(info);
}

void PortalData::SetPickUpData(const GameInfo& info)
{
	// The order matters: the groups are made from the list, and the rates from the groups.
	SetPickUpList(info);
	SetPickUpDic();
	SetSummonRateDic(info);
}

// What the portal prefers ---------------------------------------------------------------------------------------------

void PortalData::AddPickUp(const GameInfo& info, int id)
{
	// An ID is looked up only among the kind that the portal gives. One that is not found there is
	// dropped without notice.
	if (const UnitWeaponRow* weapon = GivesWeapons(*TableData) ? info.GameTable->FindUnitWeapon(id) : nullptr)
		PickUpWeaponList.push_back(weapon);
	if (const UnitRow* unit = GivesUnits(*TableData) ? info.GameTable->FindUnit(id) : nullptr)
		PickUpUnitList.push_back(unit);
}

void PortalData::SetPickUpList(const GameInfo& info)
{
	PickUpUnitList.clear();
	PickUpWeaponList.clear();
	// A portal without a client row counts as SPECIAL and so ends up with no preferences.
	const auto type = ClientTableData ? ClientTableData->SummonType : ePortalSummonType::SPECIAL;
	if (type == ePortalSummonType::PREMIUM)
	{
		// A premium portal takes the player's own choice and a pick-up portal the fixed list of
		// its row. Places still at 0 are passed over.
		if (const auto chosen = info.PortalPityList.Find(PortalID))
			for (const int id : chosen->SelectIdList)
				if (id > 0)
					AddPickUp(info, id);
	}
	else if (type == ePortalSummonType::PICKUP)
		ForEachNumber(TableData->PickIDList, [&](int id) { AddPickUp(info, id); });
	// Being stable, the sort keeps units of equal rarity in the order in which they were listed.
	// Weapons are not sorted at all.
	std::stable_sort(
		PickUpUnitList.begin(), PickUpUnitList.end(), [](const UnitRow* a, const UnitRow* b) { return a->Rarity > b->Rarity; });
}

template <class Row>
static void GroupByRarity(const std::vector<const Row*>& rows, std::map<eRarityType, std::vector<const Row*>>& groups)
{
	// The groups are filled again after each new choice, and old rows would otherwise stay among
	// them.
	groups.clear();
	for (const Row* row : rows)
		groups[row->Rarity].push_back(row);
}

void PortalData::SetPickUpDic()
{
	if (GivesUnits(*TableData))
		GroupByRarity(PickUpUnitList, PickUpUnitDic);
	else if (GivesWeapons(*TableData))
		GroupByRarity(PickUpWeaponList, PickUpWeaponDic);
}

// Chances -------------------------------------------------------------------------------------------------------------

int PortalData::GetRarityRate(eRarityType rarity) const
{
	// Only these three rarities have a share in the row; any other gets 0, and so do its rates.
	return rarity == eRarityType::Rarity_Rare  ? TableData->Rarity3
		: rarity == eRarityType::Rarity_Epic   ? TableData->Rarity4
		: rarity == eRarityType::Rarity_Legend ? TableData->Rarity5
											   : 0;
}

int PortalData::RateIncrease(eRarityType rarity) const
{
	return rarity == eRarityType::Rarity_Rare  ? TableData->RateincRarity3
		: rarity == eRarityType::Rarity_Epic   ? TableData->RateincRarity4
		: rarity == eRarityType::Rarity_Legend ? TableData->RateincRarity5
											   : 0;
}

/// Every candidate weighs 1 and a preferred one 1 + `increase`; together they have the whole share of their rarity.
static PortalRate ShareOut(size_t candidates, size_t pickUps, int increase, int share)
{
	const auto f = static_cast<float>(increase);
	// With 10 candidates, 2 of them preferred, an increase of 4 and a share of 3, the weight is 4
	// * 2 + 10 = 18. An ordinary one then gets 3 / 18, about 0.17, and a preferred one 5 * 3 / 18,
	// about 0.83. Eight of the first and two of the second make 3 again. This holds because the
	// candidates are taken to include the preferred ones.
	const float weight = f * static_cast<float>(pickUps) + static_cast<float>(candidates);
	// A rarity with nothing to summon would divide by zero; both its rates are 0 instead.
	if (weight == 0)
		return {};
	return { 1 / weight * static_cast<float>(share), pickUps == 0 ? 0 : (f + 1) / weight * static_cast<float>(share) };
}

void PortalData::SetSummonRateDic(const GameInfo& info)
{
	const auto fill = [&](auto& rates, const auto& pickUps, const auto& candidatesOf) {
		rates.clear();
		// Every rarity from Legend down to 1 gets an entry, even where the rates are 0.
		for (int rarity = static_cast<int>(eRarityType::Rarity_Legend); rarity > 0; rarity--)
		{
			const auto key = static_cast<eRarityType>(rarity);
			// Searched with find, because a rarity without preferred rows has no group; it counts
			// as 0 of them.
			const auto preferred = pickUps.find(key);
			rates[key] = ShareOut(candidatesOf(info, PortalID, rarity).size(),
				preferred == pickUps.end() ? 0 : preferred->second.size(), RateIncrease(key), GetRarityRate(key));
		}
	};
	if (GivesUnits(*TableData))
		fill(SummonRateUnitDic, PickUpUnitDic, GetPortalUnitList);
	else if (GivesWeapons(*TableData))
		fill(SummonRateWeaponDic, PickUpWeaponDic, GetPortalUnitWeaponList);
}

void PortalPityData::SetPktPity(const PktMsgPityUnitList::Piece& pity)
{
	PortalID = static_cast<int>(pity.id_);
	// Replaces the whole choice, so nothing of a longer earlier one is left behind.
	SelectIdList.assign(pity.units_.begin(), pity.units_.end());
}

void PortalPityData::Keep(SaveForm& form, int index)
{
	form.Number(Format("PortalPityData_PortalID_{0}", index), PortalID);
	// Has to come before the loop, which runs over the list's size: when loading, that size must
	// be known before the entries can be read.
	form.Count(Format("PortalPityData_SelectIdList_Count_{0}", index), SelectIdList);
	for (size_t i = 0; i < SelectIdList.size(); i++)
		form.Number(Format("PortalPityData_SelectIdList_{0}_{1}", index, i), SelectIdList[i]);
}
