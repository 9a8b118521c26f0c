/*
 * Resets the results of a battle or summon, and draws for rewards of goods a weapon that could
 * have turned into them. After Init the caller fills RewardList and then calls
 * SetRandomWeaponRewardList once, since that appends one entry per reward and the two lists match
 * by index.
 */
#include "game/state/ResultData.h"

#include "game/rules/Portal.h"
#include "game/state/GameInfo.h"
#include "game/state/PortalData.h"

void BattleResultData::Init()
{
	// Saved first, because the reset wipes it too.
	const ExpData userExp = UserExpData;
	*this = {};
	UserExpData = userExp;
}

void PortalResultData::Init(std::shared_ptr<const PortalData> portal, int count)
{
	*this = {};
	LastPortalData = std::move(portal);
	LastPortalCount = count;
}

void PortalResultData::SetRandomWeaponRewardList(const GameInfo& info, int portalId)
{
	// New weapons come first, or one would be a copy of something that is yet to come.
	std::ranges::stable_partition(RewardList, [](const RewardData& reward) { return reward.Type != eREWARDTYPE::GOODS; });
	for (const RewardData& reward : RewardList)
		RandomWeaponRewardList.push_back(
			reward.Type == eREWARDTYPE::GOODS ? GetRandomWeaponRewardData(info, portalId, reward) : std::optional<RewardData>());
}

std::optional<RewardData> PortalResultData::GetRandomWeaponRewardData(
	const GameInfo& info, int portalId, const RewardData& reward)
{
	std::vector<const UnitWeaponRow*> weapons = GetPortalUnitWeaponList(info, portalId, 0);
	// Keeps weapons that yield just this kind and amount of goods and for which CheckBook holds.
	std::erase_if(weapons, [&](const UnitWeaponRow* row) {
		return static_cast<int>(row->ProductType) != reward.Index || row->ProductValue != reward.Value ||
			!info.CheckBook(eREWARDTYPE::UNITWEAPON, row->ID);
	});
	if (weapons.empty())
		return {};
	// Both bounds can be drawn: 3 weapons give 0 to 2.
	const int drawn = info.Random.IntInclusive(0, static_cast<int>(weapons.size()) - 1);
	return RewardData(eREWARDTYPE::UNITWEAPON, weapons[static_cast<size_t>(drawn)]->ID, 1);
}
