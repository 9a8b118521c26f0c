/// Teams: who is in them, how strong they are, and what their weekdays give. A deck may be none where a pointer says so.
#pragma once

#include "engine/core/Math.h"
#include "game/state/DeckData.h"

#include <span>

class GameInfo;
class UnitData;
struct ArenaUnitInfoData;

/// Whether anybody is in it.
bool IsDeckEquipCheck(const DeckData* deck);
int GetDeckUnitCnt(const DeckData& deck);
/// Whether the unit stands in one of the player's teams.
bool IsInAnyDeck(const GameInfo& info, int64_t unitUid);
/// Those of its units that the player still owns.
std::vector<const UnitData*> GetDeckUnits(const GameInfo& info, const DeckData& deck);
/// A copy with no more than the first places filled.
DeckData GetDeckListByMaxCnt(const GameInfo& info, int deckId, int maxCount);

/// The sum of its units' power.
int GetDeckPower(const GameInfo& info, const DeckData* deck);
int GetTeamPower(std::span<const ArenaUnitInfoData> units);

// 1 when a whole team shares one weekday, 2 when all of theirs differ, else 0. Either gives a bonus.

int GetDeckDispositionFlag(const GameInfo& info, const DeckData& deck, int teamSize);
int GetArenaMatchDispositionFlag(const GameInfo& info, std::span<const ArenaUnitInfoData> units);

Color GetDispositionColor(const GameInfo& info, int disposition);
/// Members that share the leader's weekday have its colour, all others a neutral one.
Color GetLeaderDispositionColor(const GameInfo& info, int leader, int member);
