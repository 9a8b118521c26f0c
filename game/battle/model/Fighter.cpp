/*
 * Derives what a unit can do right now from its plain fields: stats from base values and buffs,
 * the wait for its turn from the gauge, and the skill slot of an action. The gauge reads speed
 * through GetStatsWithBuff, so speed buffs change the wait too. SetCurrentAction opens a slot that
 * Current_ActionPar reads until ReSetAction closes it.
 */
#include "game/battle/model/Fighter.h"

#include "engine/core/Math.h"
#include "game/rules/BattleRules.h"

#include <algorithm>

BattleUnitSkillParameter::BattleUnitSkillParameter(eBattleAction action, const UnitSkillData& skill)
	: ActionType(action), Skill_ID(skill.TableID), Skill_TableData(skill.TableData), SkillData(skill)
{
	const UnitSkillRow& row = *skill.TableData;
	Skill_AttackCount = row.SkillAtkCnt;
	Skill_AddAttackCount = row.SkillAddAtkCnt;
	Skill_ChangeTarget = row.ChgTarFlag;
	Skill_BtnType = row.SkillBtnType;
	// The level's value is subtracted and the fraction is cut: 5 turns less 0.5 give 4.
	Skill_CoolTime = TruncateToInt(static_cast<float>(row.Turn) - skill.GetSkillLevelValue(eSkillLevelUpType::Turn));
	Skill_CameraType = row.SkillCamType;
	Skill_CutScene = row.SkillCutFlag != 0;
	DmgBase = ReadDamageBase(row.DmgBase);
}

void BattleUnitSkillParameter::ExecuteSkillCoolTime(bool hasCoolTimes)
{
	Skill_Cur_CoolTime = hasCoolTimes ? std::max(0, Skill_Cur_CoolTime - 1) : 0;
}

void Fighter::Reborn(int hp)
{
	IsDead = false;
	DeadRound = 0;
	// Starts the gauge at one speed's worth, with buffs that are still on the unit counted in.
	InitSPD();
	SetHP(hp < 1 ? MaxHp : hp);
	SetActive(true);
}

// Stats ---------------------------------------------------------------------------------------------------------------

int Fighter::GetStats(eBattleStats stat, std::initializer_list<eBuffType> buffs) const
{
	const auto index = static_cast<size_t>(stat);
	// A value past the array is no stat and gives 0 instead of a read out of bounds.
	if (index >= OriginStats.size())
		return 0;
	const int origin = OriginStats[index];
	return TruncateToInt(static_cast<float>(origin) + CalcStats(origin, &BuffMgr, buffs));
}

int Fighter::GetStatsWithBuff(eBattleStats stat) const
{
	using enum eBuffType;
	switch (stat)
	{
	case eBattleStats::HP:
		return GetHP();
	case eBattleStats::ATK:
		// The raid bonus is added after the buffs, so they do not scale it. SetRaidLevelData fills
		// only ATK and DEF, hence no other case adds it.
		return GetStats(stat, { AtkUp, AtkDown }) + AddStats[static_cast<size_t>(stat)];
	case eBattleStats::DEF:
		return GetStats(stat, { DefUp, DefDown }) + AddStats[static_cast<size_t>(stat)];
	case eBattleStats::SPD:
		return GetStats(stat, { SpdUp, SpdDown });
	case eBattleStats::CRI_RATE:
		return GetStats(stat, { CriRateUp, CriRateDown });
	case eBattleStats::CRI_DMG:
		return GetStats(stat, { CriDmgUp, CriDmgDown });
	case eBattleStats::CRI_RES:
		return GetStats(stat, { CriResUp, CriResDown });
	case eBattleStats::ACC:
		return GetStats(stat, { AccUp, AccDown });
	case eBattleStats::EVD:
		return GetStats(stat, { EvdUp, EvdDown });
	case eBattleStats::_MAX_:
		break;
	}
	return 0;
}

// IdleCrisisHPPer is a fraction of MaxHp, and the limit itself counts: at 0.25 of 1000, 250 HP is
// low and 251 is not.
bool Fighter::RiskHPFlag() const { return _config->IdleCrisisHPPer * static_cast<float>(MaxHp) >= static_cast<float>(GetHP()); }

float Fighter::GetCalcSPD() const
{
	// FallCurrentSPD is the counterpart: with a full gauge of 1000, 400 filled and a speed of 120,
	// the wait is 5, and letting 5 pass adds the missing 600.
	return (static_cast<float>(_config->TurnMaxGauge) - CurrentSpd) / static_cast<float>(GetSpd());
}

// Skills --------------------------------------------------------------------------------------------------------------

const BattleUnitSkillParameter* Fighter::GetUnitSkillParameter(eBattleAction action) const
{
	// The relation skill lives outside SkillParList and must not fall back to the first slot, or a
	// unit without one would seem to have it.
	if (action == eBattleAction::Skill_Relation)
		return RelationSkillPar ? &*RelationSkillPar : nullptr;
	for (const BattleUnitSkillParameter& slot : SkillParList)
		if (slot.ActionType == action)
			return &slot;
	return SkillParList.empty() ? nullptr : &SkillParList.front();
}

BattleUnitSkillParameter* Fighter::GetUnitSkillParameter(eBattleAction action)
{
	return const_cast<BattleUnitSkillParameter*>(std::as_const(*this).GetUnitSkillParameter(action));
}

const BattleUnitSkillParameter* Fighter::Current_ActionPar() const
{
	return _currentSlot ? GetUnitSkillParameter(*_currentSlot) : nullptr;
}

BattleUnitSkillParameter* Fighter::Current_ActionPar() { return _currentSlot ? GetUnitSkillParameter(*_currentSlot) : nullptr; }

void Fighter::SetCurrentAction(eBattleAction action)
{
	// ReSetAction clears only _currentSlot, so CurrentAction still names the last action
	// afterwards.
	CurrentAction = action;
	_currentSlot = action;
}

eActionCursorType Fighter::GetActionCursorType(eBattleAction action) const
{
	const BattleUnitSkillParameter* slot = GetUnitSkillParameter(action);
	if (!slot)
		return ::GetActionCursorType(nullptr, {});
	// Only the skill's first option of the action itself counts.
	for (const BattleOptionData& option : BattleOption.BattleOptionList)
		if (option.SkillID == slot->Skill_ID && option.BOCheckTimingType == eBOCheckTimingType::eBOTiming_Action)
			return ::GetActionCursorType(&slot->SkillData, { &option, 1 });
	// Without such an option the skill alone decides.
	return ::GetActionCursorType(&slot->SkillData, {});
}

void Fighter::SetUnitAutoSkillData(const ::UnitAutoSkillData& setting, eAutoBattleTargetType first, eAutoBattleTargetType second)
{
	UnitAutoSkillData = setting;
	// A set entry puts the action into DisableAutoSkill. The index is the action's value, the same
	// numbering that AddSkills gives the slots.
	for (size_t slot = 0; slot < setting.SkillEnableList.size(); slot++)
		if (setting.SkillEnableList[slot])
			DisableAutoSkill.push_back(static_cast<eBattleAction>(slot));
	AutoFirstTarget = first;
	AutoSecondTarget = second;
}

// Battle options ------------------------------------------------------------------------------------------------------

OptionList Fighter::GetBattleOptionDataExceptSkillID(int skillId, eBOCheckTimingType timing) const
{
	return BattleOption.GetAllBattleOptionData(
		[&](const BattleOptionData& option) { return option.BOCheckTimingType == timing && option.SkillID != skillId; });
}

OptionList Fighter::GetBattleOptionDataWithFuncType(eBOCheckTimingType timing, eBOFuncType function) const
{
	return BattleOption.GetAllBattleOptionData(
		[&](const BattleOptionData& option) { return option.BOCheckTimingType == timing && option.BOFuncType == function; });
}

OptionList Fighter::HasOnPassiveBO(eBOFuncType function) const
{
	return GetBattleOptionDataWithFuncType(eBOCheckTimingType::eBOTiming_OnPassive, function);
}
