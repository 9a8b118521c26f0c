/// What every rule of the battle engine works on: the field, the answer so far and the buff store, and the questions about a unit
/// that need all three.
#pragma once

#include "engine/core/Random.h"
#include "game/battle/model/BattleField.h"
#include "game/battle/model/engine/BOAnswer.h"
#include "game/battle/model/engine/BuffStore.h"
#include "game/rules/BattleRules.h"

/// Stops battle options that trigger each other without end. Once tripped, no option applies until the next request.
class RunawayGuard
{
public:
	/// Far above any real skill. Depth alone is not enough: each level can fan out over hits and targets.
	static constexpr int kMaxDepth = 24;
	static constexpr int kMaxApplications = 2000;

	void Reset() { *this = {}; }
	bool IsTripped() const { return _isTripped; }
	/// Counts one application; false, and one logged error, when it is one too many. Each true needs its `Leave`.
	bool Enter(const BattleOptionData& option);
	void Leave() { _applying.pop_back(); }
	/// Whether the option is in the middle of being applied. What follows from it must not trigger it again.
	bool IsApplying(const BattleOptionData& option) const { return std::ranges::count(_applying, &option) > 0; }

private:
	std::vector<const BattleOptionData*> _applying; // from the first cause to the latest effect
	int _applications = 0;
	bool _isTripped = false;
};

class BOContext
{
public:
	explicit BOContext(BattleField& battle)
		: field(battle), config(battle.BattleConfig), random(battle.Random), buffs(battle, answer)
	{
	}
	BOContext(const BOContext&) = delete;

	BattleField& field;
	const BattleConfig& config;
	Random& random;
	BOAnswer answer;
	BuffStore buffs;
	RunawayGuard guard;
	FighterList PrevTargetList; // of the last option that an action ran
	/// The skills in use that an option has triggered. None of them triggers itself again.
	std::vector<const BattleUnitSkillParameter*> triggeredSkills;

	/// Turns a percentage into a factor.
	float Percent() const { return config.BattleBOFuncRateValue; }
	/// In the skill preview and with the QA switch, damage is shown but not taken.
	bool IsDamageOff() const { return field.IsPreview() || !field.QA.isEnableDmg; }
	/// A school raid or a tactics analysis, whose boss never dies.
	bool IsRaid() const;

	/// After the records so far.
	int CurrentHp(const Fighter& unit) const;
	float CurrentTurnGauge(const Fighter& unit) const;
	float CurrentWeakPoint(const Fighter& unit) const;
	/// Also true for a unit that fell in this answer and is not yet flagged, and for one that is not in the round.
	bool UnitDeadCheck(const Fighter& unit) const;
	/// Whether it was taken along by its boss in this answer.
	bool UnitBossKillCheck(const Fighter& unit) const;

	/// One side's units that are on the field and not flagged dead, in the order of the active list.
	FighterList LivingSide(bool isPlayer) const;
	/// The member of the unit's relation with this Unit row, or null.
	Fighter* FindRelationMember(const Fighter& unit, int tableId) const;
	/// The newest damage that the unit dealt or took, else the newest of any unit of its type; or null.
	const QuestUnitActionData* GetLastDamageActionData(const Fighter& unit, bool isSender, bool countShield) const;
	/// The first target of the action whose turn it is, or null.
	Fighter* GetMainTargetUnit() const;

	/// Adds the percentage that the levels of the option's skill give to amounts of this kind.
	float WithSkillLevel(float amount, const Fighter& owner, const BattleOptionData& option, eSkillLevelUpType kind) const;
	/// Whether the unit's skill blocks let the skill fire.
	bool ActiveSkill(const BattleUnitSkillParameter& skill, const Fighter& unit);

	/// Records `BossKill` for everybody who stands with the fallen boss, as copies of `kill`.
	void KillFollowers(const Fighter& boss, QuestUnitActionData kill, int64_t causeUnitId);
	/// Moves the tactics boss up until the HP of its new levels covers what `hit` took below 0.
	void TacticsRaidBossNextLevel(const QuestUnitActionData& hit, const Fighter& sender, const Fighter& boss);
};

/// On the field and not flagged dead.
inline bool IsStanding(const Fighter& unit) { return !unit.IsDead && unit.IsActive(); }
/// The slot of the action in progress, NONE without one.
eBattleAction ActionInProgress(const Fighter& unit);
inline bool IsUsingRelationSkill(const Fighter& unit) { return ActionInProgress(unit) == eBattleAction::Skill_Relation; }

/// Among the numbered slots; null if the unit has no such skill.
const BattleUnitSkillParameter* FindSkill(const Fighter& unit, int skillId);
BattleUnitSkillParameter* FindSkill(Fighter& unit, int skillId);
/// Tables count slots from 1, and the relation skill is 9. Null if the unit has no such slot.
const BattleUnitSkillParameter* FindSkillByNumber(const Fighter& unit, int number);

inline bool IsPassive(const BattleOptionData& option, eBOFuncType function)
{
	return option.BOCheckTimingType == eBOCheckTimingType::eBOTiming_OnPassive && option.BOFuncType == function;
}
/// A `skillId` of 0 stands for any skill.
inline bool FiresAt(const BattleOptionData& option, eBOCheckTimingType timing, int skillId = 0)
{
	return option.BOCheckTimingType == timing && (skillId <= 0 || option.SkillID == skillId);
}
inline const std::vector<BattleOptionData>& OptionsOf(const Fighter& unit) { return unit.BattleOption.BattleOptionList; }
inline float AsFloat(int number) { return static_cast<float>(number); }
