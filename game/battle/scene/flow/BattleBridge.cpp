/*
 * Passes calls from the scene loader, the characters' event players and the figures on to the
 * parts of the battle: view, playback, units, level, directors, speed and HUD. The bridge keeps no
 * state except its reference to the battle, so answers are looked up anew at each call. What a
 * figure wants shown goes to the playback, and OnRecordShown then brings the map, the turn order
 * and the relation button into line with a record. Several lookups answer null when the battle has
 * no such object at the moment, and callers have to expect that.
 */
#include "game/battle/scene/flow/BattleBridge.h"

#include "game/battle/scene/effects/EffectManager.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/level/DravixBackground.h"
#include "game/battle/scene/level/StageLevel.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/rules/BattleRules.h"
#include "game/screens/UITutorialUnit.h"
#include "game/screens/director/Director.h"

// Where the tutorial should point: the first living enemy with this table id, in the order of the
// active list, so of two equal enemies the earlier one wins. Without a battle the loop runs over
// an empty list and the result is empty, as it is when no enemy matches. The result is a copied
// position, so it does not follow the figure.
static std::optional<Vec3> FindTutorialTarget(int unitTableId, const std::string& boneName)
{
	BattleManager* battle = BattleManager::Find();
	for (const BattleUnit* unit : battle != nullptr ? battle->Units().ActiveUnitList() : UnitList())
		if (!unit->IsPlayer() && unit->GetFighter().TableId == unitTableId && !unit->IsDead())
		{
			// A figure without that bone still gives a target, namely its own position.
			const Object* bone = unit->GetBoneByName(boneName);
			return bone != nullptr ? bone->Position() : unit->Position();
		}
	return {};
}

// The tutorial's hook is shared and gets a plain function that holds no pointer to this battle. It
// asks for the current one each time it is called.
BattleBridge::BattleBridge(BattleManager& battle) : _battle(battle) { UITutorialUnit::BattleTargets() = FindTutorialTarget; }

// BattleLoading -----------------------------------------------------------------------------------------------------------

void BattleBridge::Begin() { _battle.SetQuestState(eBattleState::Init); }

bool BattleBridge::IsLoading() const
{
	// Begin only sets Init and returns, so the loader has to ask here until the state has moved
	// past Load.
	return _battle.GetQuestState() == eBattleState::Init || _battle.GetQuestState() == eBattleState::Load;
}

// BattlePort --------------------------------------------------------------------------------------------------------------

void BattleBridge::PlayCamShake(const sEvent& event)
{
	// With a curve, the curve takes the place of the power. Mind the order of arguments: the
	// duration comes last in the first call but before the power in the second.
	if (event.isShakeCurve)
		_battle.View().PlayCamShake(event.shakeType, event.shakeCurve, event.shakeDuration);
	else
		_battle.View().PlayCamShake(event.shakeType, event.shakeDuration, event.shakePower);
}

Object* BattleBridge::FindAnchor(eBattleAnchor anchor, const DravixUnit* unit)
{
	using enum eBattleUnitType;
	// A null unit, or one that is not a BattleUnit, gives null here. The two side centres then
	// have no answer, while the other anchors do not depend on who asks.
	const auto* fighter = dynamic_cast<const BattleUnit*>(unit);
	const BattleUnit* target = _battle.Playback().GetMainTargetUnit();
	switch (anchor)
	{
	case eBattleAnchor::EnemyCenter:
		// Sides are relative to the asking figure: for a player's figure this is the monsters'
		// centre, for a monster's figure the players'. AllyCenter takes the figure's own side.
		return fighter ? &_battle.View().GetRoundCenterPos(fighter->IsPlayer() ? Monster : Player) : nullptr;
	case eBattleAnchor::AllyCenter:
		return fighter ? &_battle.View().GetRoundCenterPos(fighter->UnitType) : nullptr;
	case eBattleAnchor::RoundCenter:
		// There is no round centre as long as the battle has no units.
		return _battle.Units().All().empty() ? nullptr : &_battle.Level().GetRoundCenter(_battle.Layout());
	case eBattleAnchor::MainTargetGround:
		// The target is that of the group being played, so both target anchors are null outside an
		// action.
		return target ? &target->Owner() : nullptr;
	case eBattleAnchor::MainTargetHitPos:
		return target ? target->HitPosGo.Get() : nullptr;
	}
	return nullptr;
}

void BattleBridge::PlayMapTrigger(const std::string& sceneName, int index)
{
	// A battle without a background has no triggers to play, and the call does nothing.
	if (const DravixBackground* background = _battle.BackGroundObj())
		background->PlayMapTrigger(sceneName, index);
}

Object* BattleBridge::ScreenEffectRoot() { return BattleHud::Find() ? BattleHud::Find()->ScreenEffectRoot() : nullptr; }

void BattleBridge::LoadProjectile(const std::string& path, int weaponTID)
{
	EffectManager::Instance().LoadProjectile(path, weaponTID);
}

void BattleBridge::LoadTargetEffects(const std::string& itemText) { EffectManager::Instance().LoadTargetEffects(itemText); }

// The ratio is applied at each call and not stored: a RoundFOV of 40 with a ratio of 1.2 gives 48.
float BattleBridge::RoundFOV() const { return _battle.View().RoundFOV * ScreenFieldOfViewRatio(); }

float BattleBridge::ActionFOV() const { return _battle.ActionFOV; }

// UnitStage ---------------------------------------------------------------------------------------------------------------

BattleUnit* BattleBridge::GetActiveUnit(int64_t battleUnitId) const { return _battle.Units().GetActiveUnit(battleUnitId); }

std::vector<BattleUnit*> BattleBridge::GetActiveUnits() const { return _battle.Units().ActiveUnitList(); }

const Object& BattleBridge::GetRoundCenterPos(eBattleUnitType side) const { return _battle.View().GetRoundCenterPos(side); }

Vec3 BattleBridge::GetRoundCenter() const { return _battle.Level().GetRoundCenter(_battle.Layout()).Position(); }

// This and the next three go to the playback because it keeps the list of what is still unshown. A
// hit drawn past it would stay on that list and be shown again at the end of the action.
void BattleBridge::ShowActionData(const AppliedGroup& group, int hit, const HitLook& look)
{
	_battle.Playback().ShowActionData(group, hit, look);
}

void BattleBridge::ShowProjectile(
	const AppliedGroup& group, int hit, BattleUnit& sender, const sProjectileInfo& projectile, const sEvent& event)
{
	_battle.Playback().ShowProjectile(group, hit, sender, projectile, event);
}

void BattleBridge::ShowProjectileSingle(
	const AppliedGroup& group, int hit, BattleUnit& sender, const sProjectileInfo& projectile, const sEvent& event)
{
	_battle.Playback().ShowProjectileSingle(group, hit, sender, projectile, event);
}

void BattleBridge::ShowTargetEffect(const AppliedGroup& group, int hit, const std::string& effectName)
{
	_battle.Playback().ShowTargetEffect(group, hit, effectName);
}

void BattleBridge::ShowTotalDamage(int damage) { BattleHud::Tell(&BattleHud::ShowTotalDmg, damage); }

void BattleBridge::OnRecordShown(BattleUnit& receiver, BattleUnit* sender, const AppliedRecord& applied, const HitLook& look)
{
	const eBattleActionType type = applied.record.ActionType;
	// The keyword comes from the sender, so a record without one sets off nothing on the map. The
	// place is that of the receiver.
	if (const DravixBackground* background = _battle.BackGroundObj(); background != nullptr && sender != nullptr)
		background->PlayMapTrigger(receiver.Position(), sender->MapTriggerKeyword(), type, look.type);
	// Only these records can change who acts next. A death counts at the record marked actionLast:
	// if the first of three records leaves the receiver dead and the third carries the mark, the
	// order is renewed once, at the third. It is computed first and then displayed.
	if (IsTurnGaugeVariation(type) || (applied.actionLast && receiver.IsDead()) || type == eBattleActionType::Resurrection)
	{
		_battle.Units().UpdateTurnOrder();
		_battle.Units().SetTurnOrder(true);
	}
	// The members of a relation share their gauge, and the button is that of whose turn it is.
	BattleUnit* current = _battle.CurrentUnit();
	// Zero stands for a monster as well as for a player without a relation. The check for more
	// than zero below keeps two such units from matching each other.
	const int relation = receiver.IsPlayer() ? receiver.GetFighter().RelationTableID : 0;
	// If a member of relation 7 gains gauge while another member of 7 has the turn, the button
	// shows the receiver's gauge but belongs to the current unit. If the current unit is of
	// relation 9, the button stays as it is.
	if (type == eBattleActionType::RelationGaugeUp && relation > 0 && current && current->IsPlayer() &&
		current->GetFighter().RelationTableID == relation)
		BattleHud::Tell(&BattleHud::SetRelationSkillBtnUnit, true, receiver.shown.RelationGauge, current);
}

DravixCamera& BattleBridge::GetDravixCamera() const { return _battle.View().Rig(); }

void BattleBridge::PlayCamShake(eCameraShakeType type, float duration, float amount)
{
	_battle.View().PlayCamShake(type, duration, amount);
}

float BattleBridge::PlaySkillCameraEffect(
	BattleUnit* target, const Vec3& point, eSkillCameraType type, float delay, bool usePoint, int unitTableId)
{
	// The point counts only with usePoint. Otherwise the move carries none, whatever the caller
	// passed.
	const SkillCameraMove move{ type, usePoint ? std::optional(point) : std::nullopt, delay, unitTableId };
	return target != nullptr ? _battle.View().PlaySkillCameraEffect(*target, move) : 0;
}

Task BattleBridge::SetCameraActionUnit(Ref<BattleUnit> unit, bool)
{
	_battle.View().SetCameraActionUnit(unit.Get());
	co_return;
}

Task BattleBridge::SetCameraEnemy(Ref<BattleUnit> unit, Ref<BattleUnit> target)
{
	// A Ref can be empty by the time this runs. Without the unit the camera stays as it is, but a
	// missing target is passed on as null.
	if (unit)
		_battle.View().SetCameraEnemy(*unit, target.Get());
	co_return;
}

SkillTimePath* BattleBridge::GetBossOnlySkillPath(const std::string& name) const
{
	return _battle.Directors().GetBossOnlySkillPath(name);
}

void BattleBridge::SetSkillCutScene(bool playing) { _battle.View().SetSkillCutScene(playing); }

void BattleBridge::RefeshTimeScale() { _battle.Speed().RefeshTimeScale(); }
