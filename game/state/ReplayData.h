/// A battle of arena or tower that can be watched again, without computing it anew.
#pragma once

#include "game/state/ArenaData.h"
#include "game/state/BattleActionData.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class GameInfo;

class ReplayData
{
public:
	int StageTableID = 0;
	std::vector<ArenaUnitInfoData> AllyUnitInfo; // one for each place of the deck; empty ones have no unit
	ArenaMatchUserInfoData EnemyUnitInfo;
	int ArenaBeforeTier = 0;
	int ArenaBeforeScore = 0;
	int ArenaAfterTier = 0;
	int ArenaAfterScore = 0;
	bool IsWinFlag = false;
	int ClearTurn = 0;
	int ArenaTeamPower = 0;
	/// Shared between copies, and never changed by watching.
	std::vector<std::shared_ptr<const BattleActionData>> listBattleActionData;

	std::shared_ptr<ReplayData> Clone() const;

	/// Other players watch it in this form. It leaves out what they need not know: school, power of the deck, settings.
	std::string ToJson() const;
	/// None for text that is no replay.
	static std::shared_ptr<ReplayData> FromJson(const GameInfo& info, std::string_view json);
	/// The same, packed as it travels.
	std::vector<uint8_t> ToBytes() const;
	/// None for anything that is no replay, or that would unpack to more than one can be.
	static std::shared_ptr<ReplayData> FromBytes(const GameInfo& info, std::span<const uint8_t> bytes);
};
