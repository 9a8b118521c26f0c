/*
 * Turns the drop columns of a stage into groups with chances and uses them in two ways.
 * DrawStageDrops rolls once to settle a single clear, while GetStageDropList works out the chance
 * of each product for display. Both start from GetStageDrops, so the split between main, secondary
 * and bonus groups is decided in one place.
 */
#include "game/rules/StageDrops.h"

#include "game/rules/AccountOptions.h"
#include "game/rules/Rewards.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

#include <algorithm>

static constexpr int kAlways = 100;

std::vector<StageDrop> GetStageDrops(const StageRow& stage, const DateTime& day)
{
	const bool drawsFromBoth = stage.MainDropRate == kAlways;
	std::vector<StageDrop> drops{ { stage.MainDropID, stage.MainDropRate },
		{ stage.SubDropID, drawsFromBoth ? kAlways : kAlways - stage.MainDropRate } };
	// A BonusValue of 0 means that the bonus does not depend on the day.
	if (stage.Type == eBattleType::QUEST_DISPOSITION &&
		(stage.BonusValue == 0 || IsOnDayOfWeek(stage.BonusValue, day.DayOfWeek())))
		drops.push_back({ stage.BonusDropID, kAlways });
	// A rate of 0 or 100 and unset group IDs leave entries that can never be drawn.
	std::erase_if(drops, [](const StageDrop& drop) { return drop.group < 1 || drop.chance < 1; });
	return drops;
}

std::vector<int> DrawStageDrops(const GameInfo& info, const StageRow& stage, const DateTime& day)
{
	std::vector<int> groups;
	const int roll = info.Random.Range(0, kAlways);
	int passed = 0;
	for (const auto& [group, chance] : GetStageDrops(stage, day))
	{
		// With 70 and 30, a roll of 0 to 69 takes the main group and 70 to 99 the secondary one.
		// Groups with 100 come whatever the roll.
		if (chance == kAlways || (roll >= passed && roll < passed + chance))
			groups.push_back(group);
		// Sure groups take no part of the roll's range; counting them would push later groups
		// beyond it.
		if (chance != kAlways)
			passed += chance;
	}
	return groups;
}

/// Adds the same thing from elsewhere: either both may come, or one of the two at most.
static void Merge(std::vector<RewardInfoData>& list, const RewardInfoData& line, bool mayBothCome)
{
	const auto same = std::ranges::find_if(
		list, [&line](const RewardInfoData& other) { return other.Type == line.Type && other.Index == line.Index; });
	if (same == list.end())
		return list.push_back(line);
	// This must be known before RateValue changes below. Only if both are sure can the minimum be
	// their sum; otherwise the smaller one may come alone.
	const bool areBothSure = mayBothCome && same->RateValue >= kAlways && line.RateValue >= kAlways;
	same->MinValue = areBothSure ? same->MinValue + line.MinValue : std::min(same->MinValue, line.MinValue);
	same->MaxValue = mayBothCome ? same->MaxValue + line.MaxValue : std::max(same->MaxValue, line.MaxValue);
	// Exclusive chances add up: 30 and 20 make 50. Independent ones overlap: 50 and 40 make 50 +
	// 40 - 20 = 70.
	same->RateValue += line.RateValue - (mayBothCome ? same->RateValue * line.RateValue / kAlways : 0);
}

std::vector<RewardInfoData> GetStageDropList(const GameInfo& info, const StageRow& stage)
{
	std::vector<RewardInfoData> list;
	for (const StageDrop& drop : GetStageDrops(stage, GetCurrentServerTime(info)))
	{
		std::vector<RewardInfoData> group; // of which one line is drawn
		for (RewardInfoData& line : GetRewardInfoList(info.GameTable->FindAllRandom(drop.group), eREWARDTYPE::RANDOM))
		{
			// A line with 20 percent in a group that is drawn in 70 percent of clears comes in 14
			// percent.
			line.RateValue *= static_cast<float>(drop.chance) / kAlways;
			Merge(group, line, false);
		}
		for (const RewardInfoData& line : group)
			Merge(list, line, drop.chance == kAlways);
	}
	return list;
}

int GetTacticsRewardLimit(const GameInfo& info, const TacticsRewardRow& rank)
{
	const float bonus = GetAccountOptionValue(info, eAccountOptionType::AOUp_Stage_TacticsRewardValue, 0);
	// The bonus is a fraction, and its share is cut to whole draws: 0.5 on a limit of 3 adds 1,
	// not 1.5.
	return rank.RwdMaxCnt + static_cast<int>(bonus * static_cast<float>(rank.RwdMaxCnt));
}
