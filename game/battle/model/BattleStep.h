/// What one call of BattleModel did, as a value that the scene can show at its own pace.
#pragma once

#include "game/battle/model/BuffBase.h"
#include "game/state/BattleActionData.h"

#include <array>
#include <vector>

class Fighter;

/// A snapshot of all that changes about a fighter. The HUD shows these, never the fighter, which is ahead of the picture.
struct UnitStatus
{
	explicit UnitStatus(const Fighter& unit);

	int HP; // counted down hit by hit, so it may be below 0 until the receiver's last record
	int MaxHp;
	int Turn;
	int raidLevel;
	float CurrentSpd;
	float RelationGauge;
	float weakPoint;
	bool IsDead;
	BuffBase BuffMgr;
	std::array<int, 8> coolTimes{}; // by position in SkillParList

	bool operator==(const UnitStatus&) const = default;
};

/// A record, and what it did to its receiver. Records whose receiver is not in the round are dropped.
struct AppliedRecord
{
	QuestUnitActionData record;
	/// The record's kind, but ShieldDamage where a shield took it all, and Damage for what got through a broken shield.
	eBattleActionType shownKind;
	int toShield = 0; // damage that a shield took
	int toHp = 0;     // damage that got through, or HP healed
	bool shieldBroke = false;
	bool actionLast = false; // the receiver's last blow: its HP is exact from here on, and it may have died
	bool isJoin = false;
	UnitStatus after;

	bool operator==(const AppliedRecord&) const = default;
};

/// One unit's action, or the records of a step without one (then only `before` is filled).
struct AppliedGroup
{
	ActionData data;                   // who acts, with what and on whom, and all the records as the engine wrote them
	std::vector<AppliedRecord> before; // shown at once, before the animation
	std::vector<AppliedRecord> hits;   // in the order applied; see HitOf
	std::vector<AppliedRecord> after;  // shown at once, after the animation

	/// The highest hit number; -1 if there is no action to play.
	int GetMaxActionID() const;
	/// The hit event that shows this entry of `hits`: its ActionID, or the final hit for the timing ActionLast.
	int HitOf(const AppliedRecord& hit) const;
};

struct BattleStep
{
	std::vector<AppliedGroup> groups;
	/// Of TurnStart: not NONE if the turn is over already. Of TurnEnd: what follows.
	eBattleEndFlag endFlag = eBattleEndFlag::NONE;
	/// Of UnitAction: with ActionLast the further groups follow the first one by one, with Action all play at once.
	eJoinAttackType joinType = eJoinAttackType::NONE;
	/// Of TurnEnd: the tactics boss has had its turns, and the battle ends without anybody falling.
	bool isTurnLimit = false;
};
