/// The option functions that raise a stat for the whole battle, and those of the relation gauge.
#include "game/battle/model/engine/Functions.h"
#include "game/battle/model/engine/Rolls.h"

using enum eBOFuncType;

// Stats ---------------------------------------------------------------------------------------------------------------

/// The record holds the stat before and the change, not the stat after.
static void RecordStat(const BOCall& call, eBattleStats stat, float amount)
{
	// For HP the record shows the maximum, but the percentage is of what is left.
	const bool isHp = stat == eBattleStats::HP;
	const int base = isHp ? call.receiver.GetHP() : GetBOStats(call.context, call.receiver, stat);
	call.record.BeforeStats() = isHp ? call.receiver.GetMaxHp() : base;
	call.record.AfterStats() = TruncateToInt(GetCalcAddStats(call.context.config, stat, AsFloat(base), amount));
	// The record types from HpUp to EvdUp stand in the order of the stats.
	call.Record(static_cast<eBattleActionType>(static_cast<int>(eBattleActionType::HpUp) + static_cast<int>(stat)));
}

template <eBattleStats Stat>
static void RaiseStat(const BOCall& call)
{
	RecordStat(call, Stat, call.option.BOFuncValue3);
}

template <eBattleStats Source>
static void RaiseCriRateBy(const BOCall& call)
{
	const float source = AsFloat(GetBOStats(call.context, call.receiver, Source));
	RecordStat(call, eBattleStats::CRI_RATE, call.option.BOFuncValue3 * call.context.config.BattleStatBuffValue * source);
}

// The relation gauge --------------------------------------------------------------------------------------------------

/// The relation gauge does not follow the tuning's percent scale.
static constexpr float kPercent = 0.01f;

static float ShareOfGauge(const BOCall& call) { return call.context.config.RelationGauge * call.option.BOFuncValue3 * kPercent; }

/// The record holds the gauge after the gain.
static void ChargeRelation(const BOCall& call, float gain)
{
	const Fighter& unit = call.receiver;
	gain += unit.RelationGaugeUpRate * gain * kPercent;
	const QuestUnitActionData* last =
		call.context.answer.GetLastActionData(unit.BattleUnitID, eBattleActionType::RelationGaugeUp);
	call.record.RelationGauge() = (last ? last->RelationGauge() : unit.RelationGauge) + gain * unit.RelationChargeSPD;
	call.Record(eBattleActionType::RelationGaugeUp);
}

/// Skills with a long cool-time charge more.
static void ChargeRelationByCoolTime(const BOCall& call)
{
	const BattleUnitSkillParameter* skill = call.sender.Current_ActionPar();
	const int turns = (skill ? skill->Skill_CoolTime : 0) + 1;
	ChargeRelation(call, call.context.config.RelationGauge * (call.option.BOFuncValue3 * AsFloat(turns) * kPercent));
}

static void SetRelationRate(const BOCall& call)
{
	call.record.RelationGaugeUpRate() = call.option.BOFuncValue3;
	call.Record(eBattleActionType::RelationGaugeUpRate);
}

static void SetRelationGauge(const BOCall& call)
{
	call.record.RelationGauge() = ShareOfGauge(call);
	call.Record(eBattleActionType::RelationGaugeFix);
}

BOFunctionRows StatFunctions()
{
	static constexpr BOFunctionLookup::Row kRows[] = {
		{ eBOFunc_HpRate, RaiseStat<eBattleStats::HP> },
		{ eBOFunc_AtkRate, RaiseStat<eBattleStats::ATK> },
		{ eBOFunc_DefRate, RaiseStat<eBattleStats::DEF> },
		{ eBOFunc_SpdRate, RaiseStat<eBattleStats::SPD> },
		{ eBOFunc_CriRate, RaiseStat<eBattleStats::CRI_RATE> },
		{ eBOFunc_CriDmg, RaiseStat<eBattleStats::CRI_DMG> },
		{ eBOFunc_CriRes, RaiseStat<eBattleStats::CRI_RES> },
		{ eBOFunc_Acc, RaiseStat<eBattleStats::ACC> },
		{ eBOFunc_Evd, RaiseStat<eBattleStats::EVD> },
		{ eBOFunc_CriRateBySpdRate, RaiseCriRateBy<eBattleStats::SPD> },
		{ eBOFunc_CriRateByCriRes, RaiseCriRateBy<eBattleStats::CRI_RES> },
		{ eBOFunc_RelationGaugeUp, [](const BOCall& call) { ChargeRelation(call, ShareOfGauge(call)); } },
		{ eBOFunc_RelationGaugeUpByTurn, ChargeRelationByCoolTime },
		{ eBOFunc_RelationGaugeRate, SetRelationRate },
		{ eBOFunc_RelationGaugeSet, SetRelationGauge },
	};
	return kRows;
}
