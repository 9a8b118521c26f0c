// The collection book: what was ever owned, and what that is worth. Only pages that are out count.
#include "engine/core/Math.h"
#include "game/state/BookData.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

#include <algorithm>

// Walks the pages from the end and takes the first whose time has come, which relies on the table
// being sorted by release time. A page counts from the very moment of its release, and if none is
// out yet the number stays 1.
void GameInfo::RefreshBookReleaseTimeNum()
{
	BookReleaseNum = 1;
	const DateTime now = GetCurrentServerTime(*this);
	const auto& pages = GameClientTable->ReleaseTimes;
	for (size_t i = pages.size(); i-- > 0;)
	{
		if (ParseTableTime(pages[i].ReleaseTime, true) > now)
			continue;
		BookReleaseNum = pages[i].Order;
		return;
	}
}

// Matches the id of the thing itself, not its index within the group, and doesn't ask whether the
// page is out; GetBookCount does.
bool GameInfo::CheckBook(eREWARDTYPE type, int tableId) const
{
	return std::any_of(BookDataList.begin(), BookDataList.end(),
		[=](const auto& book) { return book->TableID == tableId && book->GroupType == type && book->Flag; });
}

// Counts --------------------------------------------------------------------------------------------------------------

int GameInfo::GetBookCount(eREWARDTYPE type) const
{
	// An entry without a table row can't be placed on a page, so it is left out.
	return static_cast<int>(std::count_if(BookDataList.begin(), BookDataList.end(), [&](const auto& book) {
		return book->GroupType == type && book->Flag && book->TableData && IsEnableBookIndex(book->TableData->Order);
	}));
}

int GameInfo::GetBookMaxCount(eREWARDTYPE type) const
{
	// Counts table rows under the same page rule as GetBookCount, so that score and highest score
	// cover the same pages.
	const auto& rows = GameTable->Books;
	return static_cast<int>(std::count_if(
		rows.begin(), rows.end(), [&](const BookRow& row) { return row.GroupID == type && IsEnableBookIndex(row.Order); }));
}

int GameInfo::GetRelationCount() const
{
	return static_cast<int>(std::count_if(RelationList.begin(), RelationList.end(), [&](const auto& relation) {
		// Flag means that the reward was taken, so a complete set adds to the score only after
		// that.
		return relation->Flag && relation->TableData && IsEnableBookIndex(relation->TableData->Order);
	}));
}

int GameInfo::GetRelationMaxCount() const
{
	const auto& rows = GameTable->UnitRelations;
	return static_cast<int>(
		std::count_if(rows.begin(), rows.end(), [&](const UnitRelationRow& row) { return IsEnableBookIndex(row.Order); }));
}

// Score ---------------------------------------------------------------------------------------------------------------

static float ScoreOf(const GameConfig& config, int units, int weapons, int relations)
{
	return config.BookPtByUnit * static_cast<float>(units) + config.BookPtByWeapon * static_cast<float>(weapons) +
		config.BookPtByRelation * static_cast<float>(relations);
}

float GameInfo::GetBookScore() const
{
	return ScoreOf(GameConfig, GetBookCount(eREWARDTYPE::UNIT), GetBookCount(eREWARDTYPE::UNITWEAPON), GetRelationCount());
}

float GameInfo::GetBookMaxScore() const
{
	return ScoreOf(
		GameConfig, GetBookMaxCount(eREWARDTYPE::UNIT), GetBookMaxCount(eREWARDTYPE::UNITWEAPON), GetRelationMaxCount());
}

int GameInfo::GetBookLevel() const
{
	// One level for each full gap: a score of 250 with a gap of 100 gives level 2. A gap of 0 or
	// less would make the division meaningless and gives level 0.
	return GameConfig.BookPtStatGap <= 0 ? 0 : TruncateToInt(GetBookScore() / static_cast<float>(GameConfig.BookPtStatGap));
}

int GameInfo::GetBookProgressIndex() const
{
	const float most = GetBookMaxScore();
	// Tenths of the highest score, from 0 to 10: 45 of 60 is 7.5 and gives 7, and 10 needs the
	// full score. The guard avoids dividing by 0 while nothing can be scored.
	return most <= 0 ? 0 : TruncateToInt(std::min(GetBookScore(), most) / most * 10);
}

// What it gives to units ----------------------------------------------------------------------------------------------

std::vector<UnitWeaponOptData> GameInfo::GetTotalWeaponOptionValue(int unitTableId) const
{
	// Weapons of this unit count by their book entry, not by what is in hand. Options of one type
	// are merged, so two weapons with 5 and 3 of it give a single entry of 8; types appear in
	// table order.
	std::vector<UnitWeaponOptData> options;
	for (const UnitWeaponRow& weapon : GameTable->UnitWeapons)
	{
		if (weapon.UnitID != unitTableId || !CheckBook(eREWARDTYPE::UNITWEAPON, weapon.ID))
			continue;
		const auto same = std::find_if(options.begin(), options.end(),
			[&weapon](const auto& option) { return option.OptType == static_cast<int>(weapon.OptType); });
		if (same == options.end())
			options.push_back({ static_cast<int>(weapon.OptType), weapon.OptValue });
		else
			same->OptValue += weapon.OptValue;
	}
	return options;
}

std::pair<int, int> GameInfo::GetUnitMaxLvCount(int classType) const
{
	int taken = 0;
	int all = 0;
	for (const UnitMaxLvRewardRow& row : GameTable->UnitMaxLvRewards)
	{
		if (static_cast<int>(row.ClassType) != classType || !IsEnableBookIndex(row.Order))
			continue;
		// Matched by target unit, skipping entries without a row. A table row for which the player
		// has no entry is left out of both numbers, so the total may be lower than the table
		// suggests.
		const auto reward = std::find_if(UnitMaxLvList.begin(), UnitMaxLvList.end(),
			[&row](const auto& other) { return other->TableData && other->TableData->TargetUnitID == row.TargetUnitID; });
		if (reward == UnitMaxLvList.end())
			continue;
		all++;
		taken += (*reward)->Flag ? 1 : 0;
	}
	// Taken rewards come first, then the total.
	return { taken, all };
}
