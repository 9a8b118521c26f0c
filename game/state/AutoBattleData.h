/// A series of battles that fight themselves: how many, who steps in for units that are fully grown, and what they brought.
#pragma once

#include "game/state/DeckData.h"
#include "game/state/RewardData.h"
#include "game/state/UnitData.h"
#include "schema/StageEnums.h"

#include <array>
#include <cstdint>
#include <vector>

class BattleResultData;
class GameInfo;

class AutoBattleData
{
public:
	bool RunAutoBattle = false;
	bool RegistCancel = false;                // the player wants to stop after this battle
	std::array<UnitRef, 20> WaitUnitDataList; // empty where one was used
	int AutoBattleCount = 1;                  // battles wanted
	bool IsUseTicket = false;                 // a slip for each battle, as long as there are any
	bool IsStopMaxLV = false;                 // stop when nobody can grow any more
	bool IsUseAPItem = false;
	int CurrentCount = 0;
	int APItemCount = 0;
	int TotalSpendTicket = 0;
	int TotalGold = 0;
	int64_t TotalUnitExp = 0;
	int64_t TotalUserExp = 0;
	std::vector<UnitRef> MaxLVUnitList; // who reached the highest level on the way
	std::vector<RewardData> ClearRewardData;

	/// Keeps how many battles are wanted and when to stop.
	void Reset();
	/// Waiting units take the deck's empty places, of which `maxCount` may be used, and those of units at their highest level.
	void StartBattle(const GameInfo& info, int maxCount, DeckData& deck);
	/// The same before the next battle.
	void RestartBattle(const GameInfo& info, int maxCount, DeckData& deck);
	/// False for a battle that does not count.
	bool AddResult(const GameInfo& info, const BattleResultData& result);
	eCanStartBattle CheckCanStart(const GameInfo& info) const;
	bool CheckTicket(const GameInfo& info) const;
	void SetRegistCancel(bool isCancel) { RegistCancel = isCancel; }

private:
	void ClearTotals();
	void LetWaitingStepIn(const GameInfo& info, int maxCount, DeckData& deck);
};
