/// The arena: tiers, score changes, banned units and the defence team.
#pragma once

#include "engine/core/Math.h"
#include "schema/StageEnums.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>

class DeckData;
class GameInfo;
class ReplayData;
struct ArenaBattleLogInfoData;
struct ArenaPvPRow;

/// The tier that a score belongs to. Null only without any tiers.
const ArenaPvPRow* GetCurrentArenaTierData(const GameInfo& info, int score);
/// The player's: the one that the server last named, or else that of the score.
const ArenaPvPRow* GetCurrentArenaTier(const GameInfo& info);
/// "Silver 3"; empty for a tier that does not exist.
std::string GetArenaTierName(const GameInfo& info, int tierId);
Color GetArenaTierColor(eArenaTier tier);
/// The points that this fight would win or cost, never negative.
int GetArenaResultScore(const GameInfo& info, bool isWin, float opponentScore);

/// Whether the season that the player has entered still runs. Tells him if it is over.
bool IsCheckArenaSeason(const GameInfo& info);

/// Whether the player may still take revenge for this defence. The record is only paid out without it.
bool MayAskForRematch(const GameInfo& info, const ArenaBattleLogInfoData& record);

/// Whether the season's bans apply at the player's tier.
bool IsArenaBanFlag(const GameInfo& info);
bool IsArenaBanUnit(const GameInfo& info, int unitTableId);
/// Whether the deck holds a unit that the player may not field.
bool HasArenaBanUnit(const GameInfo& info, const DeckData& deck);
/// Of those in the defence team who may fight this season.
int GetDefencePower(const GameInfo& info);
/// Whether the defence team allows a search for an opponent. If not, tells the player why and then lets him change it.
bool IsCheckArenaDefTeam(const GameInfo& info, const std::function<void()>& changeTeam = {});

/// Makes a recording end with a turn that decides the battle, so that playback stops. One that was not won is lost.
void CloseArenaReplay(ReplayData& replay);
/// The replay of the match whose outcome is in ArenaResultData. `allyUIDs` are the units that fought, by deck position.
std::shared_ptr<ReplayData> MakeArenaReplay(const GameInfo& info, const ReplayData& recorded, std::span<const int64_t> allyUIDs);
