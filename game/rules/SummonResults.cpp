// What summons have brought: their log, the tutorial's set, and the units that fragments can recruit.
#include "game/rules/SummonRules.h"

#include "engine/core/Log.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/rules/BattlePlan.h"
#include "game/rules/Goods.h"
#include "game/rules/RandomPicks.h"

std::vector<RewardData> GetDrawnWeapons(const PortalResultData& result)
{
	// Works on a copy, so the result keeps its own list. The filter at the end covers the appended
	// duplicates as well.
	std::vector<RewardData> weapons = result.RewardList;
	for (const std::optional<RewardData>& duplicate : result.RandomWeaponRewardList)
		if (duplicate)
			weapons.push_back(*duplicate);
	std::erase_if(weapons, [](const RewardData& reward) { return reward.Type != eREWARDTYPE::UNITWEAPON; });
	return weapons;
}

int GetEarnedMileage(const PortalResultData& result)
{
	// A FixMileage of 10 and two mileage rewards of 3 make 16.
	int mileage = result.FixMileage;
	for (const RewardData& reward : result.RewardList)
		if (reward.Type == eREWARDTYPE::GOODS && reward.Index == static_cast<int>(eGOODSTYPE::MILEAGE))
			mileage += reward.Value;
	return mileage;
}

std::vector<PortalLogData> LoadPortalLogs(const GameInfo& info)
{
	const auto saved = PortalLogSaveListData::FromJson(info.Settings.GetValueToString(eSAVETYPE::PORTAL_SUMMON_LOGS));
	// The saved list has the newest summon at its end, so it is read from the back.
	return std::vector<PortalLogData>(saved.LogList.rbegin(), saved.LogList.rend());
}

/// Ten new pupils should not feel like three: nobody comes more than twice.
static bool IsVaried(const std::vector<RewardData>& set)
{
	static constexpr int kMostOfOne = 2;
	return std::ranges::all_of(
		set, [&](const RewardData& drawn) { return std::ranges::count(set, drawn.Index, &RewardData::Index) <= kMostOfOne; });
}

static std::vector<RewardData> DrawTutorialSet(const GameInfo& info, const std::vector<const RandomRow*>& rows)
{
	std::vector<RewardData> set;
	// Without rows the loop does not run, so there is no draw to dereference and the set stays
	// empty.
	while (!rows.empty() && std::ssize(set) < SUMMON_MAX)
	{
		const RandomRow& row = *GetRandomDrop(info.Random, rows);
		// Must be worked out before the unit joins the set, or the count would find the unit
		// itself. Only the first copy of a unit that the book lacks is new.
		const bool isNew = !info.CheckBook(eREWARDTYPE::UNIT, row.ProductIndex) &&
			std::ranges::count(set, row.ProductIndex, &RewardData::Index) == 0;
		set.emplace_back(row.Value, row.ProductType, row.ProductIndex, row.ProductValue, isNew);
	}
	return set;
}

const StoreRow* FindTutorialGachaStore(const GameInfo& info)
{
	return info.GameTable->FindStore(eStoreMainType::Etc, eStoreSubType::Etc_TutoReGacha);
}

void StartTutorialGacha(const GameInfo& info)
{
	static constexpr int kMostTries = 1000; // a table that cannot meet the limits must not hang the game
	PortalResultData& result = GameInfo::Notes().PortalResultData;
	result.Init(nullptr, SUMMON_MAX);
	const StoreRow* product = FindTutorialGachaStore(info);
	if (!product)
		return Log::Error("The Store table has no row for the tutorial's summon.");
	const auto rows = info.GameTable->FindAllRandom(product->ProductIndex);
	// Reads the set through a reference, so each try counts its own draw. Higher rarities are
	// included: two Epic and one Legend are 3 against the Epic limit and 1 against the Legend
	// limit.
	const auto countFrom = [&](eRarityType least) {
		return std::ranges::count_if(result.RewardList, [&](const RewardData& drawn) {
			const UnitRow* unit = info.GameTable->FindUnit(drawn.Index);
			return unit && unit->Rarity >= least;
		});
	};
	// Draws the whole set anew until it meets the limits. After the last try the set stands as
	// drawn, even if it does not meet them.
	for (int tries = 0; tries < kMostTries; tries++)
	{
		result.RewardList = DrawTutorialSet(info, rows);
		if (IsVaried(result.RewardList) && countFrom(eRarityType::Rarity_Epic) <= info.GameConfig.TutoPickLimitEpicMoreCnt &&
			countFrom(eRarityType::Rarity_Legend) <= info.GameConfig.TutoPickLimitLegendCnt)
			break;
	}
	// Gives each reward a place in the list of duplicates; the places added here are empty.
	result.RandomWeaponRewardList.resize(result.RewardList.size());
}

std::vector<RecruitUnitData> GetRecruitUnits(const GameInfo& info, bool isOnlyReady)
{
	static constexpr int kOnceOwned = -1;
	std::vector<RecruitUnitData> units;
	for (const PortalFragmentRow& row : info.GameTable->PortalFragments)
	{
		const RecruitUnitData unit(info, row);
		// With a PreVisible of -1 a unit is listed once the player holds a piece of it; otherwise
		// the book index decides.
		const bool isListed = row.PreVisible == kOnceOwned ? unit.PieceCount > 0 : info.IsEnableBookIndex(row.PreVisible);
		if (unit.UnitTableData && isListed && (!isOnlyReady || unit.PieceCount >= info.GameConfig.PortalFragmentReqCnt))
			units.push_back(unit);
	}
	std::ranges::stable_sort(units, std::greater(), &RecruitUnitData::PieceCount);
	return units;
}

bool IsReadyToJoin(const GameInfo& info, const UnitRow& unit)
{
	// Compares addresses, so `unit` must be the table's own row; a copy would not be found.
	return !FindBestCopy(info.UnitList.Items(), unit.ID) &&
		std::ranges::count(GetRecruitUnits(info, true), &unit, &RecruitUnitData::UnitTableData) > 0;
}

std::string GetJoinNews(const GameInfo& info, std::span<const RewardData> rewards)
{
	std::string names;
	for (const RewardData& reward : rewards)
	{
		const UnitRow* unit = reward.Type == eREWARDTYPE::UNITFRAGMENT ? info.GameTable->FindUnit(reward.Index) : nullptr;
		if (!unit || !IsReadyToJoin(info, *unit))
			continue;
		// The rewards are in the account by now, so the old count is the present one less the
		// reward. If 50 are needed, 55 now and 10 won mean 45 before, which is news; 70 now mean
		// 60 before, so the unit was ready already.
		const int64_t before = GetHaveCount(info, reward.Type, reward.Index) - reward.Value;
		if (before < info.GameConfig.PortalFragmentReqCnt)
			names += (names.empty() ? "" : ", ") + info.Texts.GetText(unit->Name);
	}
	return names.empty() ? names : info.Texts.GetText("Result_CanJoin", names);
}
