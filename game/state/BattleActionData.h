/// What happened in one step of a battle, in order: the battle computes it, figures play it, and replays keep it.
#pragma once

#include "schema/BattleEnums.h"

#include <cstdint>
#include <memory>
#include <vector>

/// One effect on one unit. What the four values mean depends on the kind of effect; read them by the names below.
class QuestUnitActionData
{
public:
	QuestUnitActionData() = default;
	QuestUnitActionData(int index, int actionId, int64_t sender, int64_t receiver, eBOCheckTimingType timing,
		eBattleActionType type, int value1 = 0, int value2 = 0, float value3 = 0, int value4 = 0, bool isSender = false)
		: Index(index), ActionID(actionId), SenderID(sender), ReceiverID(receiver), IsSender(isSender), CheckTimingType(timing),
		  ActionType(type), Value1(value1), Value2(value2), Value3(value3), Value4(value4)
	{
	}

	int Index = 0;         // within the step
	int ExecuteIndex = -1; // the effect that this one follows from
	int ActionID = 0;      // the hit that it belongs to
	int64_t SenderID = 0;
	int64_t ReceiverID = 0;
	bool IsSender = false;
	eBOCheckTimingType CheckTimingType = eBOCheckTimingType::None;
	eBattleActionType ActionType = eBattleActionType::NONE;
	eBattleEndFlag BattleEndFlag = eBattleEndFlag::NONE; // what comes next, on the last effect of a turn's start or end
	int Value1 = 0;
	int Value2 = 0;
	float Value3 = 0;
	int Value4 = 0;

	// Skills
	int& SkillId() { return Value1; }
	int& SkillSlotIdx() { return Value1; }
	int& AddCoolTime() { return Value2; }
	int& JoinSkillType() { return Value1; }
	int& JoinSkillUnitCount() { return Value2; }
	int& JoinActionIDBitFlag() { return Value4; }
	// Statistics and health
	int& BeforeStats() { return Value1; }
	int& AfterStats() { return Value2; }
	int& BeforeHP() { return Value1; }
	int& AfterHP() { return Value2; }
	float& Damage() { return Value3; }
	int& AtkTypeBitFlag() { return Value4; }
	float& RecoveryValue() { return Value3; }
	int& HealTypeBitFlag() { return Value4; }
	// Buffs
	int& BuffType() { return Value1; }
	int& BuffTurn() { return Value2; }
	float& BuffValue() { return Value3; }
	int& BuffIdx() { return Value4; }
	int& BeforeBuffValue() { return Value1; }
	int& AfterBuffValue() { return Value2; }
	// Gauges
	int& SetSpd() { return Value2; }
	float& TurnGauge() { return Value3; }
	float& RelationGauge() { return Value3; }
	float& RelationGaugeUpRate() { return Value3; }
	float& DispositionGaugeUpRate() { return Value3; }
	float& LastWeakPoint() { return Value3; }

	int SkillId() const { return Value1; }
	int SkillSlotIdx() const { return Value1; }
	int AddCoolTime() const { return Value2; }
	int JoinSkillType() const { return Value1; }
	int JoinSkillUnitCount() const { return Value2; }
	int JoinActionIDBitFlag() const { return Value4; }
	int BeforeStats() const { return Value1; }
	int AfterStats() const { return Value2; }
	int BeforeHP() const { return Value1; }
	int AfterHP() const { return Value2; }
	float Damage() const { return Value3; }
	int AtkTypeBitFlag() const { return Value4; }
	float RecoveryValue() const { return Value3; }
	int HealTypeBitFlag() const { return Value4; }
	int BuffType() const { return Value1; }
	int BuffTurn() const { return Value2; }
	float BuffValue() const { return Value3; }
	int BuffIdx() const { return Value4; }
	int BeforeBuffValue() const { return Value1; }
	int AfterBuffValue() const { return Value2; }
	int SetSpd() const { return Value2; }
	float TurnGauge() const { return Value3; }
	float RelationGauge() const { return Value3; }
	float RelationGaugeUpRate() const { return Value3; }
	float DispositionGaugeUpRate() const { return Value3; }
	float LastWeakPoint() const { return Value3; }

	bool operator==(const QuestUnitActionData&) const = default;
};

/// All effects of one unit's action.
class ActionData
{
public:
	ActionData() = default;
	explicit ActionData(int groupId);

	int GroupID = 0;
	int64_t CurActionUnitID = 0;
	int64_t MainTargetID = 0;
	eBattleAction BattleAction = eBattleAction::NONE;
	std::vector<QuestUnitActionData> QuestUnitActionList;
	bool bIsJoin = false;     // a joint attack
	int64_t JoinSenderID = 0; // whose action it joins
	bool IsUseRelationSkill = false;

	void Clear();
	/// Everybody whom it touches, in the order of their first effect.
	std::vector<int64_t> GetTargetList() const;
	/// For replays, which play a relation skill as any other.
	ActionData CopyForReplay() const;
};

class BattleActionData
{
public:
	std::vector<ActionData> ActionList;

	void Clear();
	ActionData* FindActionData(int groupId);
	const ActionData* FindActionData(int groupId) const { return const_cast<BattleActionData*>(this)->FindActionData(groupId); }
	BattleActionData CopyForReplay() const;
};

/// A buff that stands on a unit.
struct UnitBuffData
{
	int64_t UnitID = 0;
	int BuffID = 0;
	eBuffType BuffType{};
	int64_t CasterID = 0;
	int CasterTableID = 0;
	int BuffTurn = 0; // turns left
	float BuffValue = 0;
	eBuffExcuteType ExecuteType = eBuffExcuteType::NONE;
};
