/// The pre-check that screens run before they ask to start a battle. The first test that fails decides the result.
///
/// An empty deck, a full storage, a broken entry limit and missing tickets for raid, tactics and arena are told to the
/// player here. All other results are the caller's to explain, or to confirm if they are warnings.
#pragma once

#include "schema/StageEnums.h"

#include <optional>
#include <string>

class DeckData;
class GameInfo;
struct ArenaPvPRow;
struct StageInfoData;
struct StageRow;

/// `None` only for a stage that does not exist.
eBattleStartCheckType CheckBattleStart(const GameInfo& info, const DeckData& deck, const StageInfoData& stage, int multiple);
eBattleStartCheckType CheckArenaBattleStart(const GameInfo& info, const DeckData& deck, const ArenaPvPRow& tier);

// Steps that hold for every mode. Null if the step passes.

using BattleStartFault = std::optional<eBattleStartCheckType>;
BattleStartFault CheckDeckFilled(const GameInfo& info, const DeckData& deck);
BattleStartFault CheckStorageRoom(const GameInfo& info);
BattleStartFault CheckEntryLimits(const GameInfo& info, const DeckData& deck, const StageInfoData& stage);

// The last step, by mode

eBattleStartCheckType CheckStageEntry(const GameInfo& info, const StageRow& stage, int multiple);
/// Without its price: whether the day's bonus is missed.
eBattleStartCheckType CheckBonusDay(const GameInfo& info, const StageRow& stage);
eBattleStartCheckType CheckRaidEntry(const GameInfo& info, const StageRow& stage);
eBattleStartCheckType CheckTacticsEntry(const GameInfo& info, const StageRow& stage);
eBattleStartCheckType CheckTowerEntry(const GameInfo& info, const StageRow& stage);

/// How many runs one battle may count for, with the account's bonuses.
int GetStageMultipleMax(const GameInfo& info, const StageRow& stage);
/// True while the tower's season runs. Otherwise shows the time-out message, which returns to the lobby.
bool IsCheckTowerTimeOver(const GameInfo& info);
/// Floors up to the one above the highest cleared are open.
bool IsCheckTowerStageEnter(const GameInfo& info, const StageRow& stage);
