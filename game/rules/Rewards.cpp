/*
 * Turns reward records and box rows into what screens list, and picks the popup that explains a
 * reward. The two list builders work in one pass and keep the order in which things first appear;
 * each searches its own result for an earlier line before adding one. The choice of popup depends
 * on the reward's type and, for some types, on whether the player owns the thing or a table row
 * exists. Units that introduce themselves are found by comparing the rewards with the player's
 * unit list, which must already contain them.
 */
#include "game/rules/Rewards.h"

#include "game/state/GameInfo.h"

#include <algorithm>

// Lists ---------------------------------------------------------------------------------------------------------------

std::vector<RewardData> GetMergeRewardList(std::span<const RewardData> rewards)
{
	std::vector<RewardData> merged;
	for (const RewardData& reward : rewards)
	{
		// Units and artifacts are looked up by their own UID in GetRewardInfoScreen, so each keeps
		// its line. Other kinds add up: 50 and 30 with the same Type and Index become one line of
		// 80.
		const bool isSingle = reward.Type == eREWARDTYPE::UNIT || reward.Type == eREWARDTYPE::ARTIFACT;
		const auto same =
			isSingle ? merged.end() : std::find_if(merged.begin(), merged.end(), [&reward](const RewardData& earlier) {
				return earlier.Type == reward.Type && earlier.Index == reward.Index;
			});
		if (same == merged.end())
			merged.push_back(reward);
		else
			same->Value += reward.Value;
	}
	return merged;
}

bool IsOnly(std::span<const RewardData> rewards, eREWARDTYPE type, int index, int value)
{
	return rewards.size() == 1 && rewards[0].Type == type && rewards[0].Index == index && rewards[0].Value == value;
}

std::vector<RewardData> GetRelationRewards(const UnitRelationRow& relation)
{
	std::vector<RewardData> rewards;
	rewards.emplace_back(eREWARDTYPE::GOODS, static_cast<int>(relation.RewardType), relation.RewardValue);
	// The bonus has no amount, so its Value is 0 and its Index is the ID of the relation. A
	// relation without this text gives the goods alone.
	if (!std::string_view(relation.AODesc).empty())
		rewards.emplace_back(eREWARDTYPE::C_RELATIONOPTION, relation.ID, 0);
	return rewards;
}

// The reference points into the vector and holds only until the next line is added, so the caller
// must finish with it before it goes on to the next row.
static RewardInfoData& FindOrAddLine(std::vector<RewardInfoData>& lines, const RandomRow& row)
{
	const auto same = std::find_if(lines.begin(), lines.end(), [&row](const RewardInfoData& line) {
		return line.Type == static_cast<int>(row.ProductType) && line.Index == row.ProductIndex;
	});
	return same != lines.end() ? *same
							   : lines.emplace_back(static_cast<int>(row.ProductType), row.ProductIndex, row.ProductValue);
}

std::vector<RewardInfoData> GetRewardInfoList(std::span<const RandomRow* const> rows, eREWARDTYPE packageType)
{
	std::vector<RewardInfoData> lines;
	int total = 0;
	for (const RandomRow* row : rows)
	{
		// Skipped before its Prob is counted, so the chances of the lines that remain still come
		// to 100 together.
		if (row->ProductType == eREWARDTYPE::SCHCLUBOPTION) // goes to the school, not to the player
			continue;
		if (packageType != eREWARDTYPE::RANDOM)
		{
			// Rows of a package are not merged: two rows with the same thing make two lines, each
			// certain.
			lines.emplace_back(static_cast<int>(row->ProductType), row->ProductIndex, row->ProductValue).RateValue = 100;
			continue;
		}
		RewardInfoData& line = FindOrAddLine(lines, *row);
		line.MinValue = std::min(line.MinValue, row->ProductValue);
		line.MaxValue = std::max(line.MaxValue, row->ProductValue);
		line.RateValue += static_cast<float>(row->Prob);
		total += row->Prob;
	}
	// Until here RateValue holds summed weights: a line with 30 out of a total of 120 ends at 25
	// percent. For a package the total stays 0, which leaves its 100 alone and also avoids a
	// division by zero.
	if (total > 0)
		for (RewardInfoData& line : lines)
			line.RateValue = line.RateValue / static_cast<float>(total) * 100;
	return lines;
}

// Screens -------------------------------------------------------------------------------------------------------------

eScreen GetRewardInfoScreen(const GameInfo& info, const RewardData& reward)
{
	switch (reward.Type)
	{
	case eREWARDTYPE::GOODS:
	case eREWARDTYPE::TICKET:
	case eREWARDTYPE::ACCOUNTOPTION:
	case eREWARDTYPE::SCHOOL:
	case eREWARDTYPE::C_RELATIONOPTION:
		return eScreen::ItemSimpleInfoPopup;
	case eREWARDTYPE::ITEM:
	case eREWARDTYPE::UNITFRAGMENT:
		return eScreen::ItemInfoPopup;
	case eREWARDTYPE::RANDOM:
	case eREWARDTYPE::PACKAGE:
	case eREWARDTYPE::SELECT:
		return eScreen::RewardListPopup;
	case eREWARDTYPE::UNIT:
		// A unit can be explained from its table row alone, while an artifact below needs the
		// player's own record.
		return info.GetUnitData(reward.UID) || info.GameTable->FindUnit(reward.Index) ? eScreen::UnitInfoPopup : eScreen::None;
	case eREWARDTYPE::ARTIFACTCREATE:
		return info.GameTable->FindArtifactsCreate(reward.Index) ? eScreen::CoreCreateInfoPopup : eScreen::None;
	case eREWARDTYPE::ARTIFACT:
		return info.GetArtifactData(reward.UID) ? eScreen::CoreInfoPopup : eScreen::None;
	case eREWARDTYPE::UNITWEAPON:
		return info.GameTable->FindUnitWeapon(reward.Index) ? eScreen::WeaponInfoPopup : eScreen::None;
	case eREWARDTYPE::MONTHLY:
	{
		const MonthlyRow* monthly = info.GameTable->FindMonthly(reward.Index);
		return monthly && monthly->ApplyDay <= 0 ? eScreen::ItemSimpleInfoPopup : eScreen::None;
	}
	default:
		return eScreen::None;
	}
}

bool IsShowInfoPopupBottomUI(eScreen below)
{
	static constexpr eScreen kGrowth[] = { eScreen::InventoryPopup, eScreen::UnitPopup, eScreen::ForgePopup,
		eScreen::AttributeLevelUpPopup, eScreen::DispositionLevelUpDetailPopup, eScreen::WeaponForgePopup };
	return std::ranges::find(kGrowth, below) != std::end(kGrowth);
}

// Both ends count: 300 and 399 stand for themselves, 299 and 400 give 1.
int GetCustomeBoxIconId(int rewardIndex) { return 300 <= rewardIndex && rewardIndex <= 399 ? rewardIndex : 1; }

/// The account has the rewards already.
static bool WasKnownBefore(const GameInfo& info, std::span<const RewardData> rewards, int unitId)
{
	// Owned copies include those just given, so only a surplus proves an earlier one: 2 owned with
	// 1 in the rewards was known, 1 owned with 1 in the rewards is new.
	const auto owned = std::ranges::count(info.UnitList.Items(), unitId, &UnitData::TableID);
	return owned > std::ranges::count_if(rewards,
					   [unitId](const RewardData& reward) { return reward.Type == eREWARDTYPE::UNIT && reward.Index == unitId; });
}

std::vector<RewardData> GetUnitsToIntroduce(const GameInfo& info, std::span<const RewardData> rewards)
{
	std::vector<RewardData> units;
	// Below Rarity_Rare nobody is introduced, and an Index already in the list is passed over.
	// From Rarity_Legend on, earlier ownership doesn't matter.
	for (const RewardData& reward : rewards)
		if (const UnitRow* unit = reward.Type == eREWARDTYPE::UNIT ? info.GameTable->FindUnit(reward.Index) : nullptr)
			if (unit->Rarity >= eRarityType::Rarity_Rare && std::ranges::count(units, reward.Index, &RewardData::Index) == 0 &&
				(unit->Rarity >= eRarityType::Rarity_Legend || !WasKnownBefore(info, rewards, unit->ID)))
				units.push_back(reward);
	return units;
}
