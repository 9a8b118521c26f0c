/// What one record does to the fighter that receives it.
#pragma once

#include "game/battle/model/BattleField.h"
#include "game/battle/model/BattleStep.h"

#include <span>

class GameInfo;

struct HitFlags
{
	bool actionLast = true; // runs the last-hit pass, which makes the HP exact and decides about death
	bool isJoin = false;
};

AppliedRecord ApplyRecord(
	const GameInfo& info, BattleField& field, Fighter& receiver, const QuestUnitActionData& record, HitFlags flags);
/// The battle's start: stat bonuses and the relation gauge's rate and start value, which count only here.
AppliedRecord SetActionData(BattleField& field, Fighter& receiver, const QuestUnitActionData& record);
/// Shares a relation gauge among the listed members of one side.
void SetUnitRelationSkillGauge(BattleField& field, bool isAlly, std::span<const int> tableIds, int senderTableId, float gauge);
/// Sets the unit's gauge and its partners'.
void SetRelationGauge(BattleField& field, Fighter& unit, float gauge);
