/// The battle that the player is preparing: mode, stage, and a working copy of the deck. The preparation screen shares it with
/// the popups that it opens; nothing of it reaches the server before a start or a save.
#pragma once

#include "game/rules/StageLimits.h"
#include "game/state/BattleOrder.h"
#include "game/state/DeckData.h"
#include "game/state/ProgressData.h"
#include "game/state/SelectionData.h"
#include "schema/StageEnums.h"

#include <memory>
#include <optional>
#include <vector>

struct BattlePlan
{
	eBattleType battleType = eBattleType::QUEST_NONE;
	eBattleSettingType setting = eBattleSettingType::NONE;
	std::optional<StageInfoData> stage; // none in the arena
	DeckData deck;                      // unit uids; Unit rows in the roguelite
	int maxCount = 0;                   // usable deck slots
	int multiple = 1;                   // runs that the battle counts for
	std::vector<int> challenges;
	std::vector<const StageCharRecRow*> recommended;

	const StageRow* Row() const { return stage ? stage->stageTable : nullptr; }
	bool IsArena() const { return battleType == eBattleType::QUEST_ARENA_BATTLE; }
	bool IsRoguelite() const { return battleType == eBattleType::QUEST_ROGUELITE; }
	const StageLimits& Limits() const;
	/// What a deck slot holds for this unit.
	int64_t KeyOf(const UnitData& unit) const { return IsRoguelite() ? unit.TableID : unit.UnitUID; }
	/// The first slot with that key, or -1.
	int SlotOf(int64_t key) const;
	/// Null for an empty slot, and for a unit that the player no longer owns.
	UnitRef UnitAt(const GameInfo& info, int slot) const;
	BattleOrder Order() const;
};
using PlanRef = std::shared_ptr<BattlePlan>;

/// With the stored deck of the stage. Throws for a stage that does not exist.
BattlePlan MakeStagePlan(const GameInfo& info, int stageId, std::vector<int> challenges = {});
BattlePlan MakeArenaPlan(const GameInfo& info, eBattleSettingType setting);
/// Empties the slots of units that were sold or used up.
void CheckEnableAllyUnit(const GameInfo& info, BattlePlan& plan);
bool IsChangeDeck(const GameInfo& info, const DeckData& deck);

/// A battle may count for several runs once its stage has been cleared.
bool IsStageMultiple(const GameInfo& info, const StageRow& stage);
int ClampMultiple(const GameInfo& info, const StageRow& stage, int multiple);
/// With all its stars, a stage can be cleared without a battle.
bool IsStageSkip(const GameInfo& info, const StageRow& stage);
/// The subscription that gives auto-battle tickets.
bool HasMonthlyPass(const GameInfo& info);
int64_t CountTickets(const GameInfo& info, eTICKETTYPE type);

// What the player will meet and may win ----------------------------------------------------------------------------------

struct StageEnemies
{
	std::vector<const StageMonsterRow*> monsters;
	const BossRow* boss = nullptr; // in place of monsters: raid and tactics
	int power = 0;
};
/// Whoever has hardly learnt anything beside enemies of that level, though he could.
bool IsBeginner(const GameInfo& info, const UnitData& unit, int enemyLevel);
/// Empty in the arena.
StageEnemies GetStageEnemies(const GameInfo& info, const BattlePlan& plan);
/// The attributes of the enemies shown, in their order. NONE for an empty place of an arena team.
std::vector<eUnitAttributeType> GetEnemyAttributes(const GameInfo& info, const BattlePlan& plan);
std::vector<RewardInfoData> GetPlanRewards(const GameInfo& info, const BattlePlan& plan);

/// Against how many of the enemies an attribute deals more damage, and against how many less.
struct Matchup
{
	int strong = 0;
	int weak = 0;
};
Matchup GetMatchup(const GameInfo& info, eUnitAttributeType attribute, const std::vector<eUnitAttributeType>& enemies);

/// The owned copy of the highest grade, then level; the oldest of equals. Null without any.
UnitRef FindBestCopy(const std::vector<UnitRef>& units, int tableId);
/// "3/1/2"; pieces that are no numbers are skipped.
std::vector<int> ParseUnitIds(std::string_view cell);
