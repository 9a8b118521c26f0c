/*
 * Brings the applied records of a battle step to the screen, each once. Open lists the step's
 * records as unshown; hits and projectiles then tick them off through Show, and PlayGroup and
 * Close show whatever is left, so that none is lost. An action runs through PlayGroup and
 * PlayAction, and its hits are looked up with RecordsOfHit while _curGroup is set. Records are
 * held as pointers into _step, so Stop has to forget them before another step moves in, and its
 * new serial disables projectiles that are still on their way.
 */
#include "game/battle/scene/flow/ActionPlayback.h"

#include "game/base/Utility.h"
#include "game/battle/scene/effects/EffectManager.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/flow/Perform.h"
#include "game/battle/scene/flow/PictureFrame.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/units/UnitAction.h"
#include "game/rules/BattleRules.h"

#include <set>

using enum eBattleActionType;

static bool IsProtection(eBattleActionType type)
{
	return type == AllyProtected || type == AllyProtectedShield || type == DmgBlockAllyProtected;
}

// A blow of the action itself. A record with an ExecuteIndex of 0 or more is a consequence, and
// ShowProjectile matches that number to the Index of the blow.
static bool IsRoot(const AppliedRecord* applied)
{
	return applied->record.ExecuteIndex < 0 && applied->record.CheckTimingType == eBOCheckTimingType::eBOTiming_Action;
}

// Ticking off -------------------------------------------------------------------------------------------------------------

void ActionPlayback::Stop()
{
	_stepSerial++;
	_curGroup = nullptr;
	_unshown.clear();
	_statuses.clear();
}

void ActionPlayback::Open(BattleStep step)
{
	Stop();
	_step = std::move(step);
	for (const AppliedGroup& group : _step.groups)
		for (const auto* records : { &group.before, &group.hits, &group.after })
			for (const AppliedRecord& applied : *records)
			{
				_unshown.push_back(&applied);
				_statuses[applied.record.ReceiverID].push_back(&applied);
			}
}

void ActionPlayback::Close()
{
	// A copy, because Show erases from _unshown on the way. The look is empty, as no animation
	// event goes with these records.
	Show(Records(_unshown), {});
	Stop();
	_raidTotalDamage = _battle.Model().Field().RaidTotalDamage;
	_battle.Units().SyncAll();
}

void ActionPlayback::Show(const AppliedRecord& applied, const HitLook& look)
{
	// A record that has been shown already is ignored, which lets PlayGroup offer all hits of its
	// group again.
	if (std::erase(_unshown, &applied) == 0)
		return;
	// Projectiles and joiners overtake each other. The bars follow the model's order all the same, and never run backward.
	std::deque<const AppliedRecord*>& statuses = _statuses[applied.record.ReceiverID];
	// Say two blows take a receiver from 100 to 70 and then to 40. If the second lands first, it
	// shows its own damage with the state at 70, and the first then brings 40. Each unshown record
	// has one entry in the queue, so the front exists.
	AppliedRecord shown = applied;
	shown.after = statuses.front()->after;
	shown.actionLast = statuses.front()->actionLast;
	statuses.pop_front();

	// Looked up after the queue has moved on: a missing receiver must not leave this state behind
	// for the next record.
	BattleUnit* receiver = _battle.Units().GetActiveUnit(applied.record.ReceiverID);
	if (receiver == nullptr)
		return;
	const bool isRaidBoss =
		receiver->UnitType == eBattleUnitType::RaidBoss || receiver->UnitType == eBattleUnitType::TacticsRaidBoss;
	// The counter rises with the hits but is capped at the model's total: 900 shown plus 200 gives
	// 1000 if the model says 1000. The sum is taken in 64 bits, so that it cannot overflow before
	// the cap.
	if (isRaidBoss && IsDamageActionData(applied.shownKind, false))
		_raidTotalDamage = static_cast<int>(
			std::min<int64_t>(int64_t{ _raidTotalDamage } + applied.toHp, _battle.Model().Field().RaidTotalDamage));
	receiver->ShowActionDataEvent(_battle.Units().GetActiveUnit(applied.record.SenderID), shown, look);
}

void ActionPlayback::Show(const Records& records, const HitLook& look)
{
	for (const AppliedRecord* applied : records)
		Show(*applied, look);
	// Checked after the whole batch, and only while a group plays: leftovers that Close shows
	// after it slow nothing down.
	if (_curGroup != nullptr)
		CheckFinalBlow();
}

void ActionPlayback::ShowAll(const std::vector<AppliedRecord>& records)
{
	for (const AppliedRecord& applied : records)
		Show(applied, {});
}

void ActionPlayback::CheckFinalBlow()
{
	const BattleRoster& units = _battle.Units();
	const bool isLastRound = _battle.Layout() == _battle.GetLastRound();
	const bool isFinal =
		units.AllDeadCheck(eBattleUnitType::Monster) || (isLastRound && units.AllDeadCheck(eBattleUnitType::Player));
	// Slows time at the change to a final state; further hits on the fallen find the flag set. A
	// later check that is not final clears it again.
	if (!std::exchange(_wasFinalBlow, isFinal) && isFinal)
		_battle.Speed().TimeSlow();
}

bool ActionPlayback::ShowStep(BattleStep step)
{
	Open(std::move(step));
	const bool hasRecords = !_unshown.empty();
	Close();
	return hasRecords;
}

// Hits --------------------------------------------------------------------------------------------------------------------

ActionPlayback::Records ActionPlayback::RecordsOfHit(const AppliedGroup& group, int hit) const
{
	Records records;
	if (_curGroup == nullptr)
		return records;
	// Joiners act in groups other than _curGroup, so the IDs of the passed group select the
	// records, from each group of the step with the same pair. Records already shown are left out.
	for (const AppliedGroup& own : _step.groups)
		if (own.data.GroupID == group.data.GroupID && own.data.CurActionUnitID == group.data.CurActionUnitID)
			for (const AppliedRecord& applied : own.hits)
				if (own.HitOf(applied) == hit && std::ranges::count(_unshown, &applied) > 0)
					records.push_back(&applied);
	return records;
}

void ActionPlayback::ShowActionData(const AppliedGroup& group, int hit, const HitLook& look)
{
	Show(RecordsOfHit(group, hit), look);
}

void ActionPlayback::Launch(
	Records records, int64_t targetId, BattleUnit& sender, const sProjectileInfo& info, const sEvent& event)
{
	// A late hit must not touch the record pointers, which die with their step, so the serial is
	// compared before they are used.
	auto onHit = [battle = Ref<BattleManager>(_battle), serial = _stepSerial, records = std::move(records),
					 look = HitLook::Of(event)] {
		if (battle && battle->Playback()._stepSerial == serial)
			battle->Playback().Show(records, look);
	};
	// Without a target nothing is launched, and the records stay unshown until PlayGroup or Close
	// shows them.
	if (BattleUnit* target = _battle.Units().GetActiveUnit(targetId))
		EffectManager::Instance().PlayProjectile(info, sender, *target, std::move(onHit));
}

void ActionPlayback::ShowProjectileSingle(
	const AppliedGroup& group, int hit, BattleUnit& sender, const sProjectileInfo& info, const sEvent& event)
{
	if (const Records records = RecordsOfHit(group, hit); !records.empty())
		Launch(records, records.front()->record.ReceiverID, sender, info, event);
}

// Sends one projectile for each blow of the action. With blows of Index 3 and 4 and a consequence
// whose ExecuteIndex is 3, two fly, and the first carries the consequence along. A hit without
// such a blow goes out as a single shot.
void ActionPlayback::ShowProjectile(
	const AppliedGroup& group, int hit, BattleUnit& sender, const sProjectileInfo& info, const sEvent& event)
{
	struct Shot
	{
		const AppliedRecord* main;
		Records records;
	};
	const Records records = RecordsOfHit(group, hit);
	std::vector<Shot> shots;
	const auto shotOf = [&](int index) {
		return std::ranges::find(shots, index, [](const Shot& shot) { return shot.main->record.Index; });
	};
	// A protector's record shares the index of the blow that it took: the projectile flies to the protected one.
	for (const AppliedRecord* applied : records)
		if (const auto shot = shotOf(applied->record.Index); IsRoot(applied) && shot == shots.end())
			shots.push_back({ applied, {} });
		else if (IsRoot(applied) && IsProtection(shot->main->record.ActionType))
			shot->main = applied;
	if (shots.empty())
		return ShowProjectileSingle(group, hit, sender, info, event);

	// A consequence that names none of the blows travels with the first shot, so no record of the
	// hit is left behind.
	for (const AppliedRecord* applied : records)
	{
		const auto shot = shotOf(IsRoot(applied) ? applied->record.Index : applied->record.ExecuteIndex);
		(shot != shots.end() ? *shot : shots.front()).records.push_back(applied);
	}
	for (Shot& shot : shots)
		Launch(std::move(shot.records), shot.main->record.ReceiverID, sender, info, event);
}

// Plays on the receivers of direct blows and of UseSkillFlag records, but not for protectors or
// reflected damage. It sees unshown records alone, so for the same hit it has to run before
// ShowActionData.
void ActionPlayback::ShowTargetEffect(const AppliedGroup& group, int hit, const std::string& effectName)
{
	if (effectName.empty())
		return;
	for (const AppliedRecord* applied : RecordsOfHit(group, hit))
	{
		const QuestUnitActionData& record = applied->record;
		BattleUnit* sender = _battle.Units().GetActiveUnit(record.SenderID);
		BattleUnit* receiver = _battle.Units().GetActiveUnit(record.ReceiverID);
		const bool isReflected = record.ActionType == ReflectDamage || record.ActionType == ReflectShieldDamage;
		if (sender && receiver && (IsRoot(applied) || record.ActionType == UseSkillFlag) && !IsProtection(record.ActionType) &&
			!isReflected)
			EffectManager::Instance().PlayTargetEffect(effectName, *sender, *receiver);
	}
}

BattleUnit* ActionPlayback::GetMainTargetUnit() const
{
	return _curGroup != nullptr ? _battle.Units().GetActiveUnit(_curGroup->data.MainTargetID) : nullptr;
}

// The three steps of an action --------------------------------------------------------------------------------------------

Task ActionPlayback::BO_Action_Before(BattleStep step)
{
	_battle.View().Rig().SetCameraTween(false);
	if (!step.groups.empty())
		RevealReceivers(step.groups.front());
	if (ShowStep(std::move(step)))
		co_await NextFrame();
}

Task ActionPlayback::BO_Action(BattleStep step)
{
	Open(std::move(step));
	// The first group is enough for a joint attack too, since PlayJoinAttack goes through all
	// groups of the step. Whatever is still unshown in the others comes with Close.
	if (!_step.groups.empty())
		co_await PlayGroup(_step.groups.front());
	Close();
}

TaskOf<bool> ActionPlayback::PlayStart(BattleStep step)
{
	// With fewer than two groups nobody acts and the records appear at once; the result tells
	// whether there were any.
	if (step.groups.size() < 2)
		co_return ShowStep(std::move(step));
	co_await BO_Action_After(std::move(step));
	co_return true;
}

Task ActionPlayback::BO_Action_After(BattleStep step)
{
	Open(std::move(step));
	for (const AppliedGroup& group : _step.groups)
	{
		LookAtPupils(group.before);
		ShowAll(group.before);
		const auto usesSkill = [](const AppliedRecord& applied) { return applied.record.ActionType == UseSkillFlag; };
		const bool isAction = group.data.BattleAction != eBattleAction::NONE; // the start of a round or turn is none
		// Judged after the group's earlier records have been shown, as those may have changed who
		// still stands. Hits that neither branch takes wait for Close.
		if (StrikesOnlyTheFallen(group))
			ShowAll(group.hits);
		else if (isAction && (!group.hits.empty() || std::ranges::any_of(group.before, usesSkill)))
		{
			ShowSkillName(group);
			co_await PlayGroup(group);
		}
		LookAtPupils(group.after);
		ShowAll(group.after);
		BattleHud::Tell(&BattleHud::HideTotalDmg);
		if (!group.after.empty())
			co_await NextFrame();
	}
	Close();
}

// One group ---------------------------------------------------------------------------------------------------------------

void ActionPlayback::RevealReceivers(const AppliedGroup& group) const
{
	for (const QuestUnitActionData& record : group.data.QuestUnitActionList)
		if (BattleUnit* receiver = _battle.Units().GetActiveUnit(record.ReceiverID))
			_battle.View().ShowUnit(*receiver);
}

/// After a blow seen from close by, the camera goes back to the whole team if others gain something by it: or that would be
/// written over an empty floor.
void ActionPlayback::LookAtPupils(const std::vector<AppliedRecord>& records) const
{
	BattleView& view = _battle.View();
	for (const AppliedRecord& applied : records)
	{
		BattleUnit* unit = _battle.Units().GetActiveUnit(applied.record.ReceiverID);
		// A range over the enumerators: a type inserted between these two counts as a gain as
		// well, so their order matters.
		const bool isSeen = Recovery <= applied.record.ActionType && applied.record.ActionType <= AddBuffDebuff;
		if (unit == nullptr || !unit->IsPlayer() || !isSeen)
			continue;
		view.ShowUnit(*unit);
		if (unit->IsDead() || IsWhole(Lens::Of(*view.Rig().kMainCamera), FigureOf(*unit)))
			continue;
		view.EndSkillPaths();
		view.PlaySkillCameraEffect(*unit, { eSkillCameraType::LOOK_ROUND });
	}
}

/// Of what nobody has chosen, such as a skill that a turn's start has triggered.
void ActionPlayback::ShowSkillName(const AppliedGroup& group) const
{
	BattleUnit* actor = _battle.Units().GetActiveUnit(group.data.CurActionUnitID);
	if (actor != nullptr && _step.joinType == eJoinAttackType::NONE &&
		actor->GetFighter().GetUnitSkillParameter(group.data.BattleAction))
		BattleHud::Tell(&BattleHud::ShowSkillNameUnit, *actor, group.data.BattleAction);
}

/// A follow-up comes too late if the blow before it has killed its targets: nobody runs up to a body to strike it.
bool ActionPlayback::StrikesOnlyTheFallen(const AppliedGroup& group) const
{
	// The answer is false as soon as one struck opponent still lives, and also if no record
	// crosses the sides: a group that merely helps its own is played.
	bool strikes = false;
	for (const AppliedRecord& applied : group.hits)
	{
		const BattleUnit* sender = _battle.Units().GetActiveUnit(applied.record.SenderID);
		const BattleUnit* receiver = _battle.Units().GetActiveUnit(applied.record.ReceiverID);
		if (sender == nullptr || receiver == nullptr || sender->IsPlayer() == receiver->IsPlayer())
			continue;
		if (!receiver->IsDead())
			return false;
		strikes = true;
	}
	return strikes;
}

// Each pupil is listed once however often she is hit, because AimCamera asks whether exactly one
// was struck.
std::vector<BattleUnit*> ActionPlayback::StruckPupils(const AppliedGroup& group) const
{
	std::vector<BattleUnit*> struck;
	for (const AppliedRecord& applied : group.hits)
	{
		const BattleUnit* sender = _battle.Units().GetActiveUnit(applied.record.SenderID);
		BattleUnit* receiver = _battle.Units().GetActiveUnit(applied.record.ReceiverID);
		if (sender != nullptr && !sender->IsPlayer() && receiver != nullptr && receiver->IsPlayer())
			AddUnique(struck, receiver);
	}
	return struck;
}

void ActionPlayback::AimCamera(const AppliedGroup& group, BattleUnit& actor) const
{
	BattleView& view = _battle.View();
	view.EndSkillPaths();
	std::set<BattleUnit*> receivers;
	for (const AppliedRecord& applied : group.hits)
		if (BattleUnit* receiver = _battle.Units().GetActiveUnit(applied.record.ReceiverID))
			receivers.insert(receiver);
	UnitList seen{ &actor };
	if (!std::ranges::all_of(receivers, &BattleUnit::IsPlayer)) // a mere blessing has a camera of its own
		std::ranges::copy_if(receivers, std::back_inserter(seen),
			[&](const BattleUnit* unit) { return unit->IsPlayer() && unit != &actor && !unit->IsDead(); });
	const auto isWhole = [lens = Lens::Of(*view.Rig().kMainCamera)](
							 const BattleUnit* unit) { return IsWhole(lens, FigureOf(*unit)); };
	const std::vector<BattleUnit*> struck = StruckPupils(group);
	// An enemy who strikes two pupils gets LOOK_ROUND. One who hits a single pupil three times
	// leaves one entry in the list and gets the view set for her. The last two branches are left
	// to the pupils' own actions.
	if (IsUnitBaseCamState(actor.shown.BuffMgr) || (!actor.IsPlayer() && struck.size() != 1))
		view.PlaySkillCameraEffect(actor, { eSkillCameraType::LOOK_ROUND });
	else if (!actor.IsPlayer())
	{
		view.Rig().TempViewType = eDravixViewType::NONE;
		view.SetCameraActionUnits(struck);
	}
	else if (view.Rig().TempViewType != eDravixViewType::NONE || !std::ranges::all_of(seen, isWhole))
	{
		// She strikes back in an enemy's turn, joins in from beside the picture, or helps somebody by her blow.
		view.Rig().TempViewType = eDravixViewType::NONE;
		view.SetCameraActionUnits(seen);
	}
	else
		view.SetUnitLayer(&actor); // whoever gained something before it has been revealed
	view.ShowUnit(actor);
	for (BattleUnit* receiver : receivers)
		view.ShowUnit(*receiver);
}

Task ActionPlayback::PlayGroup(const AppliedGroup& group)
{
	_curGroup = &group;
	co_await Perform(PlayAction(group), "an action");
	_battle.View().SetSkillCutScene(false); // in case the action was cut off
	// Covers hits whose animation event did not come, and an action that was cut off. _curGroup is
	// cleared after this, since the final blow may be among them and Show looks for it only while
	// a group plays.
	Records rest;
	for (const AppliedRecord& applied : group.hits)
		rest.push_back(&applied);
	Show(rest, {});
	_curGroup = nullptr;
}

Task ActionPlayback::PlayAction(const AppliedGroup& group)
{
	BattleUnit* actor = _battle.Units().GetActiveUnit(group.data.CurActionUnitID);
	if (actor == nullptr)
		co_return;
	co_await EveryoneBack(); // or a follow-up would strike where its target no longer is
	AimCamera(group, *actor);
	if (group.data.BattleAction == eBattleAction::Skill_Relation)
		co_await PlayRelationSkill(group, *actor);
	else if (_step.joinType == eJoinAttackType::ActionLast || _step.joinType == eJoinAttackType::Action)
		co_await PlayJoinAttack();
	else
		co_await actor->BO_Action(group, false, true); // the next turn begins during the way back
	// IsShowProjectile is true once none is busy. Without this wait PlayGroup would show the
	// records before their projectiles arrive.
	co_await Until([] { return EffectManager::Instance().IsShowProjectile(); });
}

Task ActionPlayback::PlayRelationSkill(const AppliedGroup& group, BattleUnit& actor)
{
	BattleView& view = _battle.View();
	UnitList partners;
	for (const int tableId : actor.GetFighter().RelationUnitIDList)
		if (BattleUnit* partner = _battle.Units().Of(_battle.Model().Field().FindPartner(actor.GetFighter(), tableId)))
		{
			partner->shown.RelationGauge = partner->GetFighter().RelationGauge;
			view.ShowUnit(*partner);
			partners.push_back(partner);
		}
	if (actor.IsPlayer())
		BattleHud::Tell(&BattleHud::SetRelationSkillBtnUnit, true, actor.shown.RelationGauge, &actor);

	// Stays empty if no path is wanted or PlayRelationPath gives none; the camera then takes
	// LOOK_ROUND and the partners are told so. Otherwise it is held until they have all finished.
	std::shared_ptr<void> path;
	if (view.Rig().GetViewType() == eDravixViewType::ActionView && actor.IsPlayer())
		path = co_await _battle.Directors().PlayRelationPath(actor.GetFighter().RelationTableID, partners);
	if (!path)
		view.PlaySkillCameraEffect(actor, { eSkillCameraType::LOOK_ROUND });

	std::vector<Task> parts;
	for (BattleUnit* partner : partners)
		parts.push_back(partner->BO_RelationSkillAction(group, GetMainTargetUnit(), path == nullptr));
	co_await All(std::move(parts));
	if (path) // which has shown nobody else
		view.SetCameraActionUnits(partners);
}

Task ActionPlayback::PlayJoiner(const AppliedGroup& group)
{
	// Shown even if the joiner is missing; her hits are then left to PlayGroup or Close.
	ShowAll(group.before);
	if (BattleUnit* joiner = _battle.Units().GetActiveUnit(group.data.CurActionUnitID))
	{
		_battle.View().ShowUnit(*joiner);
		if (_step.joinType == eJoinAttackType::ActionLast && joiner != _battle.CurrentUnit())
			BattleHud::Tell(&BattleHud::ShowSkillNameUnit, *joiner, group.data.BattleAction);
		co_await joiner->BO_Action(group, false, true);
	}
}

/// From behind whoever stands nearest to the camera, so that all of them are in the picture.
void ActionPlayback::LookAtJoiners() const
{
	const Lens lens = Lens::Of(*_battle.View().Rig().kMainCamera);
	UnitList joiners;
	for (const AppliedGroup& group : _step.groups)
		if (BattleUnit* unit = _battle.Units().GetActiveUnit(group.data.CurActionUnitID); unit != nullptr && unit->IsPlayer())
			joiners.push_back(unit);
	// With no pupil among the joiners this test holds too, and the camera stays as it is.
	if (!std::ranges::all_of(joiners, [&](const BattleUnit* unit) { return IsWhole(lens, FigureOf(*unit)); }))
		_battle.View().SetCameraActionUnits(joiners);
}

Task ActionPlayback::PlayJoinAttack()
{
	LookAtJoiners();
	std::vector<Task> attacks;
	for (const AppliedGroup& group : _step.groups)
		attacks.push_back(PlayJoiner(group));
	// Action awaits the attacks together, the other join type one after another in the order of
	// the groups.
	if (_step.joinType == eJoinAttackType::Action)
		co_await All(std::move(attacks));
	else
		for (const Task& attack : attacks)
			co_await attack;
}

Task ActionPlayback::WaitForTheFallen() const
{
	constexpr float kAlmostFallen = 0.8f; // of the clip
	// The list is taken once, and inactive units do not hold up the wait. A Die clip at 0.7 keeps
	// it going, one at 0.8 no longer does.
	const UnitList units = _battle.Units().ActiveUnitList();
	const auto isFalling = [](const BattleUnit* unit) {
		return unit->IsActive() && unit->CurrentAni() == eAnimation::Die && unit->GetAniEvent()->normalizedTime() < kAlmostFallen;
	};
	co_await Until([&] { return std::ranges::none_of(units, isFalling); });
}

Task ActionPlayback::EveryoneBack() const
{
	// The active units are asked for anew at each check, so one that has left meanwhile no longer
	// counts.
	co_await Until([this] {
		return std::ranges::none_of(
			_battle.Units().ActiveUnitList(), [](const BattleUnit* unit) { return unit->Action().IsAway(); });
	});
}
