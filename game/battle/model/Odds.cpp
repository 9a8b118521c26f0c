#include "game/battle/model/Odds.h"

#include "game/battle/model/BattleDriver.h"
#include "game/rules/BattlePlan.h"
#include "game/rules/Decks.h"
#include "game/rules/StageProgress.h"

using enum eBattleType;

eOdds GetOdds(const GameInfo& info, const BattlePlan& plan)
{
	constexpr int kBattles = 8, kMostlyWon = 7, kOftenWon = 4;
	constexpr int kMaxTurns = 100; // three times as many as a usual battle takes
	if (GetDeckUnits(info, plan.deck).empty())
		return eOdds::Hopeless;
	const BattleSetup setup = MakeBattleSetup(info, plan);
	int wins = 0;
	for (uint64_t seed = 0; seed < kBattles; seed++)
	{
		BattleModel battle(setup, seed);
		wins += FightBattle(battle, { .maxTurns = kMaxTurns }) == eBattleEndFlag::BattleWin;
	}
	return wins >= kMostlyWon ? eOdds::Good : wins >= kOftenWon ? eOdds::Close : wins > 0 ? eOdds::Hard : eOdds::Hopeless;
}

bool IsWorthALook(const GameInfo& info, const BattlePlan& plan)
{
	const std::vector<const StageMonsterRow*> enemies = GetStageEnemies(info, plan).monsters;
	const bool hasGuardian = std::ranges::any_of(enemies, [](const StageMonsterRow* monster) { return monster->IsBoss > 0; });
	const bool isNew = !IsStageClear(info, plan.Row());
	const bool beginsChapter = plan.battleType == QUEST_CAMPAIGN && plan.Row()->Section == 1;
	const bool isStoreroom = plan.battleType == QUEST_DUNGEON; // whose grades lie far apart
	return (isNew && (hasGuardian || beginsChapter || isStoreroom)) || GetOdds(info, plan) >= eOdds::Hard;
}
