/*
 * Recognises donations among the store rows and turns each Random row found under a donation's
 * product index into a reward, raised by the account's bonus.
 */
#include "game/rules/Donation.h"

#include "game/rules/AccountOptions.h"
#include "game/state/GameInfo.h"

#include <cmath>

bool IsDonation(const StoreRow& row)
{
	return row.StoreMainType == eStoreMainType::School &&
		(row.StoreSubType == eStoreSubType::School_DonationGold || row.StoreSubType == eStoreSubType::School_DonationCash);
}

std::vector<RewardData> GetDonationRewards(const GameInfo& info, const StoreRow& donation)
{
	const float bonus = GetAccountOptionValue(info, eAccountOptionType::AOUp_School_DonationRewardValue, 0);
	std::vector<RewardData> rewards;
	// Rounded to the nearest whole number, halves upwards: 50 with a bonus of 0.25 is 62.5 and
	// gives 63.
	for (const RandomRow* row : info.GameTable->FindAllRandom(donation.ProductIndex))
		rewards.emplace_back(row->ProductType, row->ProductIndex,
			static_cast<int>(std::lround(static_cast<float>(row->ProductValue) * (1 + bonus))));
	return rewards;
}
