/// Requests of stages: progress, decks, and the start and end of ordinary, tactics and roguelite battles.
///
/// An end leaves its result in `BattleResultData` and `RewardList`. Times are milliseconds.
#pragma once

#include "game/requests/Request.h"
#include "game/state/DeckData.h"

#include <cstdint>

/// Stage clears, decks, and the progress in tactics and tower.
Request Send_ReqGetStageInfo();
Request Send_ReqSetUnitDeck(const DeckData& changeDeck);
/// `multiple` is how many runs the battle counts for. Remembers the stage as the last one played.
Request Send_ReqStageStart(int stageid, int multiple, const DeckData& deckdata, bool autoBattleFlag);
/// Also ends a tower battle that was lost.
Request Send_ReqStageEnd(int stageid, bool bclear, int clearTime, int starCnt);

Request Send_ReqTacticsStageStart();
/// Damage below the first rank succeeds at once, with an empty result.
Request Send_ReqTacticsStageEnd(int64_t totalDmg);

// Offline, all of the roguelite but the user info is unserved.

Request Send_ReqGetRogueliteUserInfo();
Request Send_ReqRogueliteReset();
/// Chooses the supply that a run starts with.
Request Send_ReqSetRogueliteDisposition(int idx);
Request Send_ReqSetRogueliteCard(int tid);
Request Send_ReqRogueliteStageStart(int tid);
Request Send_ReqRogueliteStageEnd(bool isClear);
