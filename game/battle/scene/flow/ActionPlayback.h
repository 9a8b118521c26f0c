/// Shows the model's steps on the figures. It ticks off each record as it is shown, so every record counts once: a surplus
/// hit event shows nothing, and what no event, projectile or cut-scene has shown is shown when the action ends.
#pragma once

#include "engine/task/Task.h"
#include "game/battle/model/BattleStep.h"

#include <deque>
#include <map>
#include <string>

class BattleManager;
class BattleUnit;
struct HitLook;
struct sEvent;
struct sProjectileInfo;

class ActionPlayback
{
public:
	explicit ActionPlayback(BattleManager& battle) : _battle(battle) {}

	// For the acting figure's frame events and for cut-scenes. `group` is the one that it was given, or a copy; `hit`
	// counts from 0. Outside that group's playback they do nothing. --------------------------------------------------------

	/// Shows the records of one hit on their receivers.
	void ShowActionData(const AppliedGroup& group, int hit, const HitLook& look);
	/// One projectile for each target of the hit; each shows its records on impact.
	void ShowProjectile(const AppliedGroup& group, int hit, BattleUnit& sender, const sProjectileInfo& info, const sEvent& event);
	/// One projectile with all the hit's records.
	void ShowProjectileSingle(
		const AppliedGroup& group, int hit, BattleUnit& sender, const sProjectileInfo& info, const sEvent& event);
	void ShowTargetEffect(const AppliedGroup& group, int hit, const std::string& effectName);

	/// Of the group being played; null outside an action.
	BattleUnit* GetMainTargetUnit() const;
	/// The damage to a raid or tactics boss that has been shown so far.
	int RaidTotalDamage() const { return _raidTotalDamage; }

	// For the flow -----------------------------------------------------------------------------------------------------------

	/// Shows a step without an action at once. False if it had no records.
	bool ShowStep(BattleStep step);
	/// That, and then the skills that were triggered at this start of a round or turn.
	TaskOf<bool> PlayStart(BattleStep step);
	Task BO_Action_Before(BattleStep step);
	Task BO_Action(BattleStep step);
	Task BO_Action_After(BattleStep step);
	/// Until the last attackers stand at their places again.
	Task EveryoneBack() const;
	/// Until those who have just died lie on the ground.
	Task WaitForTheFallen() const;
	/// Forgets the step: whatever is still in flight shows nothing.
	void Stop();

private:
	using Records = std::vector<const AppliedRecord*>;

	void Open(BattleStep step);
	void Close();
	Records RecordsOfHit(const AppliedGroup& group, int hit) const;
	void Show(const AppliedRecord& applied, const HitLook& look);
	void Show(const Records& records, const HitLook& look);
	void ShowAll(const std::vector<AppliedRecord>& records);
	void Launch(Records records, int64_t targetId, BattleUnit& sender, const sProjectileInfo& info, const sEvent& event);
	void CheckFinalBlow();

	void RevealReceivers(const AppliedGroup& group) const;
	void LookAtPupils(const std::vector<AppliedRecord>& records) const;
	void ShowSkillName(const AppliedGroup& group) const;
	bool StrikesOnlyTheFallen(const AppliedGroup& group) const;
	/// By an enemy.
	std::vector<BattleUnit*> StruckPupils(const AppliedGroup& group) const;
	void AimCamera(const AppliedGroup& group, BattleUnit& actor) const;
	Task PlayAction(const AppliedGroup& group);
	Task PlayGroup(const AppliedGroup& group);
	Task PlayRelationSkill(const AppliedGroup& group, BattleUnit& actor);
	void LookAtJoiners() const;
	Task PlayJoinAttack();
	Task PlayJoiner(const AppliedGroup& group);

	BattleManager& _battle;
	BattleStep _step;
	int _stepSerial = 0; // a projectile of an earlier step must not touch this one's records
	const AppliedGroup* _curGroup = nullptr;
	std::vector<const AppliedRecord*> _unshown;
	/// For each receiver, its records in the model's order whose status has not been shown yet.
	std::map<int64_t, std::deque<const AppliedRecord*>> _statuses;
	int _raidTotalDamage = 0;
	bool _wasFinalBlow = false;
};
