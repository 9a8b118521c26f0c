/// The state of one battle that model and engine share: who is on the field, the counters, chance, tables and settings.
/// It owns nothing; BattleModel owns the fighters and the generator, and a test can put one together by hand.
#pragma once

#include "game/battle/model/Fighter.h"
#include "schema/StageEnums.h"

class GameTable;
class Random;
struct GameConfig;
struct StageRow;

/// What the QA panel bends. The defaults are the game as it is played.
struct QASwitches
{
	bool isEnableDmg = true;
	bool isRandomDmg = true;
	bool isEnableSkillCoolTime = true;
	bool isNotCalcCritical = false; // every hit is critical
	bool isSuperDmg = false;
};

class BattleField
{
public:
	const ::GameTable& GameTable;
	const ::GameConfig& GameConfig;
	const ::BattleConfig& BattleConfig;
	::Random& Random; // the battle's own: nothing that is only shown may draw from it

	eBattleType BattleType = eBattleType::QUEST_CAMPAIGN;
	const StageRow* Stage = nullptr; // null in the arena
	QASwitches QA{};

	FighterList AllyUnitList{};   // by deck slot, dead or alive
	FighterList EnemyUnitList{};  // of this and all later rounds
	FighterList ActiveUnitList{}; // of this round, dead ones too; sorted as the turn bar shows them
	Fighter* CurrentUnit = nullptr;
	Fighter* PickUnit = nullptr;

	int CurRoundIdx = 0;
	int LastRound = 1; // the number of rounds
	int BattleTurn = 0;
	int RaidTotalDamage = 0;
	int TacticsRaidLevel = 0;
	int TacticsRaidMaxLevel = 0;

	/// The stage row's mode, which a preview or a test scene need not share; the battle's own without a stage.
	eBattleType GetStageType() const;
	/// Of the stage row; 0 without one.
	int MaxNum() const;
	int MaxTurn() const; // below 1: no limit
	bool IsPreview() const { return BattleType == eBattleType::QUEST_PREVIEW; }
	bool HasCoolTimes() const { return !IsPreview() && QA.isEnableSkillCoolTime; }

	void AddNextRound() { CurRoundIdx++; }
	/// The new level, which stops at the highest.
	int AddTacticsRaidLevel();

	/// Null if no unit of the active list has this id.
	Fighter* GetActiveUnit(int64_t battleUnitId) const;
	Fighter* GetActiveUnit(eBattleUnitType type, int posIndex) const;
	/// The units of the active list with exactly this type.
	FighterList GetBattleUnitList(eBattleUnitType type) const;
	/// The ally or the enemy list.
	const FighterList& SideOf(const Fighter& unit) const { return unit.IsPlayer() ? AllyUnitList : EnemyUnitList; }
	/// The member of the unit's side with this Unit row, or null.
	Fighter* FindPartner(const Fighter& unit, int tableId) const;
	/// Whether it has a relation skill and all members are there and free to act. The gauge is not looked at.
	bool CheckActiveRelationSkill(const Fighter& sender) const;
	/// Whether all opponents of that side are dead.
	bool AllDeadCheck(eBattleUnitType side) const;
};
