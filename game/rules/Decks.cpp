/*
 * Answers questions about a team from the unit ids in its places, where only an id above 0 counts
 * as filled. The functions that need more than ids look them up in the player's unit list and pass
 * over those not found there, so a deck can have more filled places than units. Both weekday
 * functions gather the values of their own kind of team and leave the verdict to one shared
 * helper.
 */
#include "game/rules/Decks.h"

#include "game/rules/ByIndex.h"
#include "game/state/ArenaData.h"
#include "game/state/GameInfo.h"
#include "game/state/UnitStatSheet.h"

#include <algorithm>
#include <set>

bool IsDeckEquipCheck(const DeckData* deck) { return deck && GetDeckUnitCnt(*deck) > 0; }

int GetDeckUnitCnt(const DeckData& deck)
{
	return static_cast<int>(std::count_if(deck.UnitUIDList.begin(), deck.UnitUIDList.end(), [](int64_t uid) { return uid > 0; }));
}

bool IsInAnyDeck(const GameInfo& info, int64_t unitUid)
{
	return std::ranges::any_of(info.DeckDataList, [unitUid](const DeckRef& deck) { return deck->IsEquipUnitCheck(unitUid); });
}

std::vector<const UnitData*> GetDeckUnits(const GameInfo& info, const DeckData& deck)
{
	std::vector<const UnitData*> units;
	for (const int64_t uid : deck.UnitUIDList)
		if (const UnitData* unit = uid > 0 ? info.UnitList.Look(uid) : nullptr)
			units.push_back(unit);
	return units;
}

DeckData GetDeckListByMaxCnt(const GameInfo& info, int deckId, int maxCount)
{
	DeckData deck;
	if (const DeckData* saved = info.DeckDataList.Look(deckId))
		deck = *saved;
	// Without a saved deck the result is an empty one that still carries the id asked for.
	deck.DeckID = deckId;
	// Empties the places from maxCount on; a negative count empties them all.
	for (int place = std::max(maxCount, 0); place < DeckData::kPlaces; place++)
		deck.ChangeUnit(place, 0);
	return deck;
}

// Power ---------------------------------------------------------------------------------------------------------------

int GetDeckPower(const GameInfo& info, const DeckData* deck)
{
	if (!IsDeckEquipCheck(deck))
		return 0;
	UnitStatSheet sheet(info);
	int power = 0;
	for (const UnitData* unit : GetDeckUnits(info, *deck))
		power += sheet.PowerOf(*unit);
	return power;
}

int GetTeamPower(std::span<const ArenaUnitInfoData> units)
{
	int power = 0;
	for (const ArenaUnitInfoData& unit : units)
		power += unit.BattlePower;
	return power;
}

// Weekdays ------------------------------------------------------------------------------------------------------------

static int DispositionFlag(const std::vector<int>& dispositions, int teamSize)
{
	// Units that were not found are missing from the list, so a team of three with only two known
	// gives 0 even if those two match.
	if (dispositions.empty() || static_cast<int>(dispositions.size()) < teamSize)
		return 0;
	const std::set<int> kinds(dispositions.begin(), dispositions.end());
	// Tested before the other case, so a team of one gives 1 and not 2.
	if (kinds.size() == 1)
		return 1;
	// For a team of three, weekdays 1, 2, 3 are three kinds and give 2; 1, 1, 2 are two kinds and
	// give 0.
	return static_cast<int>(kinds.size()) >= teamSize ? 2 : 0;
}

int GetDeckDispositionFlag(const GameInfo& info, const DeckData& deck, int teamSize)
{
	std::vector<int> dispositions;
	for (const int64_t uid : deck.UnitUIDList)
	{
		const UnitData* unit = uid > 0 ? info.UnitList.Look(uid) : nullptr;
		if (unit && unit->TableData)
			dispositions.push_back(static_cast<int>(unit->TableData->Disposition));
	}
	return DispositionFlag(dispositions, teamSize);
}

int GetArenaMatchDispositionFlag(const GameInfo& info, std::span<const ArenaUnitInfoData> units)
{
	if (units.empty())
		return 0;
	std::vector<int> dispositions;
	for (const ArenaUnitInfoData& unit : units)
		if (const UnitRow* row = unit.UnitTableID > 0 ? info.GameTable->FindUnit(unit.UnitTableID) : nullptr)
			dispositions.push_back(static_cast<int>(row->Disposition));
	return DispositionFlag(dispositions, info.GameConfig.ArenaPvPUnitCnt);
}

Color GetDispositionColor(const GameInfo& info, int disposition)
{
	return ValueAt(info.GameConfig.UnitDispositionColor, disposition);
}

Color GetLeaderDispositionColor(const GameInfo& info, int leader, int member)
{
	return GetDispositionColor(info, leader == member ? leader : 0);
}
