/// A unit in battle, without its figure: identity, stats, turn gauge, buffs, skill slots and battle options.
///
/// A plain value; FighterFactory.h builds one from rows and records. The engine reads it and writes only cool-times, the
/// current action, the action count and the gauge. Everything else changes when the model applies a record.
#pragma once

#include "game/battle/model/BattleOption.h"
#include "game/battle/model/BuffBase.h"
#include "game/battle/model/DamageBase.h"
#include "game/state/BattleActionData.h"
#include "game/state/DeckData.h"
#include "game/state/UnitData.h"
#include "schema/AnimationEnums.h"
#include "schema/BattleEnums.h"
#include "schema/UnitEnums.h"

#include <optional>
#include <span>
#include <vector>

struct BossRow;
struct StageMonsterRow;

/// One skill slot.
struct BattleUnitSkillParameter
{
	BattleUnitSkillParameter() = default;
	/// The skill must have its row.
	BattleUnitSkillParameter(eBattleAction action, const UnitSkillData& skill);

	eBattleAction ActionType = eBattleAction::Skill_1;
	int Skill_ID = 0;
	int Skill_AttackCount = 0;
	int Skill_AddAttackCount = 0;
	int Skill_ChangeTarget = 0;
	eActionBtnType Skill_BtnType = eActionBtnType::Active;
	int Skill_CoolTime = 0;
	int Skill_Cur_CoolTime = 0; // turns left
	eSkillCameraType Skill_CameraType = eSkillCameraType::NONE;
	bool Skill_CutScene = false;
	const UnitSkillRow* Skill_TableData = nullptr;
	UnitSkillData SkillData;
	DamageBase DmgBase;

	bool IsReady() const { return Skill_Cur_CoolTime < 1; }
	/// One turn passes. Pass BattleField::HasCoolTimes(): without them the skill is ready at once.
	void ExecuteSkillCoolTime(bool hasCoolTimes);
};

class Fighter
{
public:
	explicit Fighter(const BattleConfig& config) : BuffMgr(config), _config(&config) {}

	// Identity ---------------------------------------------------------------------------------------------------------

	int64_t BattleUnitID = 0;
	eBattleUnitType UnitType = eBattleUnitType::None;
	int TableId = 0; // the Unit row; for a boss the number in its icon's name
	bool IsBoss = false;
	int DeckPos = 0;  // from 0; 0 is the leader
	int PosIndex = 0; // where it stands
	int Level = 1;
	int Grade = 0;
	int Evol = 0;
	int WeaponTID = 0;
	eUnitAttributeType UnitAttributeType = eUnitAttributeType::NONE;
	eClassType UnitClassType = eClassType::NONE;
	eUnitDispositionType UnitDispositionType = eUnitDispositionType::NONE;
	int Aggro = 0;
	const UnitRow* UnitTableData = nullptr;            // null for a boss
	const BossRow* BossTableData = nullptr;            // null for all others
	const StageMonsterRow* MonsterTableData = nullptr; // null for allies and arena opponents

	bool IsPlayer() const { return UnitType == eBattleUnitType::Player; }

	// Life -------------------------------------------------------------------------------------------------------------

	bool IsDead = false;
	int DeadRound = 0;
	int RaidLevel = 0; // from 1 for raid and tactics bosses

	/// On the field. Later waves and buried units are not.
	bool IsActive() const { return _isActive; }
	void SetActive(bool active) { _isActive = active; }
	bool IsAlive() const { return GetHP() > 0; }
	/// Back on the field with a fresh gauge; with full HP for an `hp` below 1.
	void Reborn(int hp);

	// Stats ------------------------------------------------------------------------------------------------------------

	BattleStats OriginStats{}; // its HP entry is the current HP
	BattleStats AddStats{};    // what a raid level adds
	int MaxHp = 0;
	BuffBase BuffMgr;
	float WeakNessPoint = 0; // percent more damage taken
	std::vector<eBuffType> WeakBuffList;

	int GetHP() const { return OriginStats[0]; }
	void SetHP(int hp) { OriginStats[0] = hp; }
	int GetMaxHp() const { return MaxHp; }
	int GetAggro() const { return Aggro; }
	float GetWeakNessPoint() const { return WeakNessPoint; }
	/// The entry of OriginStats with these buffs, and without AddStats.
	int GetStats(eBattleStats stat, std::initializer_list<eBuffType> buffs = {}) const;
	/// With the stat's up and down buff and a raid level's bonus. The current HP for HP; 0 for what is no stat.
	int GetStatsWithBuff(eBattleStats stat) const;
	int GetAtk() const { return GetStatsWithBuff(eBattleStats::ATK); }
	int GetDef() const { return GetStatsWithBuff(eBattleStats::DEF); }
	int GetSpd() const { return GetStatsWithBuff(eBattleStats::SPD); }
	int GetCriRate() const { return GetStatsWithBuff(eBattleStats::CRI_RATE); }
	int GetCriDmg() const { return GetStatsWithBuff(eBattleStats::CRI_DMG); }
	int GetCriRes() const { return GetStatsWithBuff(eBattleStats::CRI_RES); }
	int GetACC() const { return GetStatsWithBuff(eBattleStats::ACC); }
	int GetEVD() const { return GetStatsWithBuff(eBattleStats::EVD); }
	/// Whether its HP is low.
	bool RiskHPFlag() const;

	// Turns ------------------------------------------------------------------------------------------------------------

	float CurrentSpd = 0; // the turn gauge
	int Turn = 0;         // in this round
	int ActionCount = 0;  // in this battle

	void AddActionCount() { ActionCount++; }
	void InitSPD() { CurrentSpd = static_cast<float>(GetSpd()); }
	/// The time until the gauge is full.
	float GetCalcSPD() const;
	void FallCurrentSPD(float time) { CurrentSpd += static_cast<float>(GetSpd()) * time; }

	// Skills -----------------------------------------------------------------------------------------------------------

	std::vector<BattleUnitSkillParameter> SkillParList; // in action order; locked skills are left out
	int AuraSkillID = 0;
	eBattleAction CurrentAction = eBattleAction::NONE;

	/// The slot of that action, else the first slot. Null without any slot, or for a relation skill that it does not have.
	const BattleUnitSkillParameter* GetUnitSkillParameter(eBattleAction action) const;
	BattleUnitSkillParameter* GetUnitSkillParameter(eBattleAction action);
	/// The slot of the action in progress, or null.
	const BattleUnitSkillParameter* Current_ActionPar() const;
	BattleUnitSkillParameter* Current_ActionPar();
	void SetCurrentAction(eBattleAction action);
	void ReSetAction() { _currentSlot.reset(); }
	/// How the targets of that action are picked.
	eActionCursorType GetActionCursorType(eBattleAction action) const;

	// The relation skill -----------------------------------------------------------------------------------------------

	int RelationTableID = 0;
	std::vector<int> RelationUnitIDList; // Unit rows of all members, its own among them
	float RelationGauge = 0;
	float RelationGaugeUpRate = 0;
	float RelationChargeSPD = 0;
	std::optional<BattleUnitSkillParameter> RelationSkillPar;

	// Battle options ---------------------------------------------------------------------------------------------------

	::BattleOption BattleOption;

	OptionList GetBattleOptionData(eBOCheckTimingType timing) const { return BattleOption.GetBattleOption(timing); }
	OptionList GetBattleOptionData(int skillId, eBOCheckTimingType timing) const
	{
		return BattleOption.GetBattleOption(skillId, timing);
	}
	OptionList GetBattleOptionData(int tableId) const { return BattleOption.GetBattleOption(tableId); }
	OptionList GetBattleOptionDataExceptSkillID(int skillId, eBOCheckTimingType timing) const;
	OptionList GetBattleOptionDataWithFuncType(eBOFuncType function) const { return BattleOption.GetBattleOption(function); }
	OptionList GetBattleOptionDataWithFuncType(eBOCheckTimingType timing, eBOFuncType function) const;
	OptionList HasOnPassiveBO(eBOFuncType function) const;

	// Automatic play ---------------------------------------------------------------------------------------------------

	::UnitAutoSkillData UnitAutoSkillData;
	std::vector<eBattleAction> DisableAutoSkill;
	eAutoBattleTargetType AutoFirstTarget = eAutoBattleTargetType::Default;
	eAutoBattleTargetType AutoSecondTarget = eAutoBattleTargetType::Default;

	void SetUnitAutoSkillData(const ::UnitAutoSkillData& setting, eAutoBattleTargetType first, eAutoBattleTargetType second);

	/// The records applied to it in the current action: the last-hit pass takes the HP from them.
	std::vector<QuestUnitActionData> _activeActionList;

private:
	const BattleConfig* _config;
	bool _isActive = true;
	std::optional<eBattleAction> _currentSlot; // not CurrentAction: relation partners get that without a slot
};

using FighterList = std::vector<Fighter*>;
