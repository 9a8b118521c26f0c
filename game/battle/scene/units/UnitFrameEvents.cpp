/*
 * Turns the frame events of a clip into what the stage shows for an applied group of records.
 * SetGroup comes first; from then on _actionID is the next hit, each hit event shows it and moves
 * the count on, and CatchUp shows hits that no event has asked for. Launch, push and slam events
 * find their opponents in the records and move them through UnitResCtrl. In a relation skill the
 * partners working on the same group share one count.
 */
#include "game/battle/scene/units/UnitFrameEvents.h"

#include "game/base/Utility.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/units/UnitAction.h"
#include "game/rules/BattleRules.h"

static constexpr float kLongestHitStop = 0.12f; // the pause of a launching blow counts frames, not seconds

static void StopAni(const BattleUnit& target)
{
	if (target.GetAniEvent() != nullptr && !target.IsDissolveEff())
		target.GetAniEvent()->StopAni();
}

static void Launch(BattleUnit& target, const sEvent& event)
{
	using enum eAnimation;
	if (target.IsDead())
		return;
	StopAni(target);
	// A model without the start clip gets a plain hit clip, and the event's height, distance and
	// frames are not used.
	if (target.HasAni(AirBorneStart))
		target.UnitResCtrl().StartAirBorne(event.height, event.distance, event.endFrame, AirBorneStart, AirBorneIdle);
	else
		target.UnitResCtrl().PlayHitAni(AirBorne);
}

static void Push(BattleUnit& target, const sEvent& event)
{
	using enum eAnimation;
	if (target.IsDead())
		return;
	StopAni(target);
	if (target.HasAni(KnockBackStart))
		target.UnitResCtrl().StartKnockBack(event.distance, event.endFrame, KnockBackStart, KnockBackIdle);
	else
		target.UnitResCtrl().PlayHitAni(KnockBackStart);
}

static void Land(BattleUnit& target, const sEvent& event)
{
	using enum eAnimation;
	// A dead target must land as well, or it would stay in its air pose; it ends in Die instead of
	// Idle01. Recover, by contrast, leaves the dead alone.
	if (target.IsInAirPose() && target.HasAni(AirBorneEnd))
		target.UnitResCtrl().EndAirBorne(event.endFrame, AirBorneEnd, target.IsDead() ? Die : Idle01);
}

static void Recover(BattleUnit& target, const sEvent& event)
{
	using enum eAnimation;
	if (target.IsInPushedPose() && target.HasAni(KnockBackEnd) && !target.IsDead())
		target.UnitResCtrl().EndKnockBack(event.endFrame, KnockBackEnd, Idle01);
}

static void Slam(BattleUnit& target, const sEvent& event)
{
	using enum eAnimation;
	if (target.HasAni(DownStart) && !target.IsDead())
		target.UnitResCtrl().StartDownStart(event.height, event.distance, event.endFrame, DownStart, AirBorneIdle);
}

void UnitFrameEvents::SetGroup(const AppliedGroup* group)
{
	_group = group;
	_actionID = 0;
}

// The count stands one past the highest ID at the end: with hits 0 to 2 the action is through at
// 3.
bool UnitFrameEvents::IsThrough() const { return _group == nullptr || _actionID > _group->GetMaxActionID(); }

// Needs a group, which is read here without a test. The highest ID limits the loop: with _actionID
// 1, a highest ID of 1 and a call for 3, hit 1 is shown and the count stops at 2, where IsThrough
// holds.
void UnitFrameEvents::CatchUp(int hit)
{
	if (IsRelationSkill()) // a partner may still strike
		return;
	const HitLook flinch{ .type = eAniEvent_HitAniType::HitS };
	const int lastHit = _group->GetMaxActionID();
	for (; _actionID < hit && _actionID <= lastHit; _actionID++)
		_unit.Stage().ShowActionData(*_group, _actionID, flinch);
}

void UnitFrameEvents::OnAniEvent(const sEvent& event)
{
	using enum eBehaviour;
	if (_group == nullptr)
		return;
	const auto throwAll = [&](const std::vector<BattleUnit*>& targets, void (*react)(BattleUnit&, const sEvent&)) {
		for (BattleUnit* target : targets)
			react(*target, event);
	};
	// Must run before ShowHit, which moves _actionID on: the effects belong to the hit that is
	// about to be shown.
	if (event.behaviour == Attack || event.behaviour == TargetNeedEffect)
		for (const sTargetEffect& effect : event.targetEffects)
			_unit.Stage().ShowTargetEffect(*_group, _actionID, effect.targetEffName);

	if (event.behaviour == Attack || event.behaviour == Projectile || event.behaviour == ProjectileSingle)
		ShowHit(event);
	else if (event.behaviour == AirBorneStart)
		throwAll(NearestTargets(), Launch);
	else if (event.behaviour == KnockBackStart)
		throwAll(NearestTargets(), Push);
	else if (event.behaviour == AirBorneEnd)
		throwAll(Targets({}), Land);
	else if (event.behaviour == KnockBackEnd)
		throwAll(Targets({}), Recover);
	else if (event.behaviour == DownStart)
		throwAll(Targets(_actionID), Slam);
}

void UnitFrameEvents::ShowHit(const sEvent& event)
{
	UnitStage& stage = _unit.Stage();
	const AppliedGroup& group = *_group;
	// The number is kept, and the targets are looked up, before Advance moves the count to the
	// following hit.
	const int hit = _actionID;
	const bool strikes = !Targets(hit).empty();
	Advance();
	if (event.behaviour == eBehaviour::Attack)
	{
		// The delay is taken as seconds and capped: 0.05 stays, 0.3 becomes 0.12. A blow that
		// strikes nobody does not stop the attacker.
		if (strikes && event.hitPauseFrameDelay > 0)
			_hitStop.Start(HitStop(std::min(event.hitPauseFrameDelay, kLongestHitStop)));
		stage.ShowActionData(group, hit, HitLook::Of(event));
		return;
	}
	for (const sProjectileInfo& projectile : event.projectiles)
		if (event.behaviour == eBehaviour::Projectile)
			stage.ShowProjectile(group, hit, _unit, projectile, event);
		else
			stage.ShowProjectileSingle(group, hit, _unit, projectile, event);
}

/// The weapon bites: the attacker stops for a moment, too.
Task UnitFrameEvents::HitStop(float seconds)
{
	AniEvent* model = _unit.GetAniEvent();
	if (model == nullptr)
		co_return;
	model->PauseFrame();
	co_await Seconds(seconds);
	// If the model was resumed by something else during the wait, it is left as it is.
	if (model->isPauseFrame())
		model->Resume();
}

bool UnitFrameEvents::IsPartner(const BattleUnit& other) const
{
	return other.UnitType == _unit.UnitType && std::ranges::count(_unit.GetFighter().RelationUnitIDList, other.TableId) > 0;
}

void UnitFrameEvents::Advance()
{
	_actionID++;
	if (!IsRelationSkill())
		return;
	// Partners on the same group take over the new count. When one of them shows hit 0, the next
	// event of either shows hit 1 and not hit 0 again.
	for (BattleUnit* other : _unit.Stage().GetActiveUnits())
		if (UnitFrameEvents& events = other->Action().Events(); IsPartner(*other) && events._group == _group)
			events._actionID = _actionID;
}

std::vector<BattleUnit*> UnitFrameEvents::Targets(std::optional<int> hit) const
{
	using enum eBattleActionType;
	std::vector<BattleUnit*> targets;
	for (const QuestUnitActionData& record : _group->data.QuestUnitActionList)
	{
		// The range test relies on the order of eBattleActionType: a type added between these two
		// is skipped as well when a single hit is asked for.
		if (hit && (record.ActionID != *hit || (AllyProtected <= record.ActionType && record.ActionType <= ReflectShieldDamage)))
			continue;
		const BattleUnit* sender = _unit.Stage().GetActiveUnit(record.SenderID);
		// For a single hit the sender must be this unit or, in a relation skill, a partner. For
		// the whole action the sender does not matter. The receiver must be active and on the
		// other side in both cases.
		const bool isOurs = sender == &_unit || (sender != nullptr && IsRelationSkill() && IsPartner(*sender));
		BattleUnit* receiver = _unit.Stage().GetActiveUnit(record.ReceiverID);
		if ((isOurs || !hit) && receiver != nullptr && receiver->IsPlayer() != _unit.IsPlayer())
			AddUnique(targets, receiver);
	}
	return targets;
}

std::vector<BattleUnit*> UnitFrameEvents::Struck(int hits) const
{
	std::vector<BattleUnit*> struck;
	if (_group != nullptr && hits == 0)
		return Targets({});
	// With _actionID 2 and two hits asked for, the targets of hits 2 and 3 are gathered, and one
	// struck by both is listed once.
	for (int hit = _actionID; _group != nullptr && hit < _actionID + hits; hit++)
		for (BattleUnit* target : Targets(hit))
			AddUnique(struck, target);
	return struck;
}

std::vector<BattleUnit*> UnitFrameEvents::NearestTargets() const
{
	std::vector<BattleUnit*> targets = Targets(_actionID);
	// With _actionID 3 and nobody struck by hit 3, the targets of hit 2 are used. At 0 there is no
	// earlier hit, so the list stays empty.
	return targets.empty() && _actionID > 0 ? Targets(_actionID - 1) : targets;
}
