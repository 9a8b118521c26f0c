/// Other players for the screens of arena and tower, as a server would bring them.
#pragma once

#include "game/rules/DummyOpponent.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"

/// The best first, all of the top tier.
inline std::vector<ArenaMatchUserInfoData> MakeRivals(const GameInfo& info, int count)
{
	static constexpr const char* kNames[] = { "Marigold", "Tin Soldier", "Pudding Fan", "Kestrel", "Night Owl" };
	static constexpr int kFaces[] = { 5018, 5001, 5002, 5013, 5054 };
	std::vector<ArenaMatchUserInfoData> rivals;
	for (int i = 0; i < count; i++)
	{
		ArenaMatchUserInfoData rival = i < 5 ? CreateDummyMatchUserData(info) : rivals[static_cast<size_t>(i % 5)];
		rival.UserUID = 1000 + i;
		rival.UserNickName = kNames[i % 5];
		rival.UserMainUnitIcon = kFaces[i % 5];
		rival.UserSchoolTag = i % 2 == 0 ? "BELL" : "";
		rival.UserArenaTierID = info.GameConfig.ArenaMaxTier;
		rival.UserArenaScore = 1500 - i;
		rivals.push_back(rival);
	}
	return rivals;
}

/// Slots 1 to 3: lost with an hour left for revenge, held, and lost too long ago.
inline void AddDefenceRecords(GameInfo& info)
{
	info.ArenaInfoData->ArenaLogDataList.clear();
	int slot = 0;
	for (ArenaMatchUserInfoData attacker : MakeRivals(info, 3))
	{
		attacker.bWinFlag = ++slot == 2;
		info.ArenaInfoData->ArenaLogDataList.push_back({ .ScoreFlag = attacker.bWinFlag ? 4 : -8,
			.SlotIdx = slot,
			.RevengeUUID = attacker.UserUID,
			.RevengeTime = GetCurrentServerTime(info).AddHours(slot < 3 ? 1 : -1),
			.UserInfoData = attacker });
	}
}

/// A running season in which the player has cleared so many floors.
inline void OpenTowerSeason(GameInfo& info, int floor)
{
	info.ServerData.TowerChapter = 1;
	info.ServerData.TowerSeasonEndTime = info.TowerData->UserEndTime = GetSaleKindEndTime(info, eStoreSaleKind::ResetMonthly);
	info.ServerData.TowerNextSeasonStartTime = info.ServerData.TowerSeasonEndTime.AddHours(1);
	info.TowerData->Floor = floor;
}

inline void FillTowerRanking(GameInfo& info, int floorGroup, int count)
{
	std::vector<TowerRankingData>& ranking = info.TowerData->TowerRankingDic[floorGroup];
	ranking.clear();
	for (const ArenaMatchUserInfoData& rival : MakeRivals(info, count))
	{
		TowerRankingData& entry = ranking.emplace_back();
		entry.UserInfo.UID = rival.UserUID;
		entry.UserInfo.Name = rival.UserNickName;
		entry.UserInfo.MainCharID = rival.UserMainUnitIcon;
		entry.UserInfo.SchoolTag = rival.UserSchoolTag;
		entry.TopFloor = 51 - static_cast<int>(ranking.size());
		entry.ClearTurn = 11 + static_cast<int>(ranking.size());
		entry.ViewCount = 128;
		entry.EnemyInfoList = rival.EnemyInfoList;
		entry.MatchTeamPow = rival.MatchTeamPow;
	}
}

/// Fills a deck with the player's first units.
inline void FillDeck(GameInfo& info, int deckId)
{
	DeckData& deck = info.DeckDataList.FindOrAdd(deckId);
	deck.DeckID = deckId;
	size_t place = 0;
	for (const UnitRef& unit : info.UnitList)
		if (place < 4)
			deck.UnitUIDList.at(place++) = unit->UnitUID;
}
