/// Builds fighters from rows and records: identity, stats, skill slots and battle options. Where they stand and how they
/// play by themselves is up to the caller.
#pragma once

#include "game/battle/model/Fighter.h"

#include <span>
#include <string_view>

class GameInfo;
struct ArenaUnitInfoData;
struct ChallengeMissionRow;
struct UnitRelationRow;

/// The challenge missions in force.
using Challenges = std::span<const ChallengeMissionRow* const>;

/// An owned unit, with all the account's bonuses. It must have its row.
Fighter MakeAlly(const GameInfo& info, const UnitData& unit, Challenges challenges = {});
/// The player's side of a replay.
Fighter MakeRecordedAlly(const GameInfo& info, const ArenaUnitInfoData& record, const UnitRow& row);
Fighter MakeArenaEnemy(const GameInfo& info, const ArenaUnitInfoData& record, const UnitRow& row);
Fighter MakeMonster(const GameInfo& info, const StageMonsterRow& monster, const UnitRow& row, Challenges challenges = {});
/// `raidHp` counts only for the two kinds of raid boss.
Fighter MakeBoss(const GameInfo& info, const StageMonsterRow& monster, const BossRow& row, eBattleUnitType type, int raidHp,
	Challenges challenges = {});

/// `members` are Unit rows, its own among them.
void AddRelationSkill(const GameInfo& info, Fighter& unit, std::span<const int> members, const UnitRelationRow& relation);
/// The attack, defence and options of a school raid boss's level.
void SetRaidLevelData(const GameInfo& info, Fighter& boss);

/// The ids above 0 of a cell such as "1/2/30". Anything else is skipped.
std::vector<int> ReadIdList(std::string_view cell);
