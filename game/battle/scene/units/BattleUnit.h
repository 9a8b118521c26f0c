/// A fighter's figure in the battle scene. It changes nothing of the model: it plays actions and shows applied records.
///
///     BattleUnit* unit = co_await CreateBattleUnitAsync(fighter, stage);   // UnitSpawn.h
///     co_await unit->BO_Action(group, true, true);                         // its hit events call the UnitStage,
///     receiver->ShowActionDataEvent(unit, applied, look);                  // which hands each record to its receiver
///
/// The work is done by helpers: UnitAction (the sequence and its frame events), UnitMotion with UnitMovement (moves and
/// facing), UnitActionResponseCtrl (hit reactions), RecordDisplay, UnitLooks, UnitEffects, UnitSounds and UnitWidgets.
#pragma once

#include "game/battle/model/Fighter.h"
#include "game/battle/scene/units/UnitActionResponseCtrl.h"
#include "game/battle/scene/units/UnitStage.h"
#include "game/characters/model/DravixUnit.h"

#include <memory>

class UnitAction;
class UnitAniMatCtrl;
class UnitActionEffectComp;
class UnitEffects;
class UnitLooks;
class UnitMotion;
class UnitSounds;
class UnitWidgets;

class BattleUnit : public DravixUnit
{
public:
	/// Both must outlive the unit's tasks.
	BattleUnit(const Fighter& fighter, UnitStage& stage);
	~BattleUnit() override;

	/// Binds the model and loads what it needs in battle. The spawner calls it.
	virtual Task Init();

	// Identity and status

	const int64_t BattleUnitID;
	const eBattleUnitType UnitType;
	const int DeckPos;
	const int PosIndex;
	bool IsPlayer() const { return UnitType == eBattleUnitType::Player; }
	/// For what never changes: the fighter's HP, buffs and gauges are ahead of the picture.
	const Fighter& GetFighter() const { return _fighter; }
	/// The fighter as the picture has it.
	Fighter ShownFighter() const;
	UnitStage& Stage() const { return _stage; }

	/// What the player sees.
	UnitStatus shown;
	bool IsDead() const { return shown.IsDead; }
	int GetHP() const { return shown.HP; }
	int GetMaxHp() const { return shown.MaxHp; }
	/// Copies the fighter's status into `shown` and redraws; a figure that has not shown its death or revival does so now.
	void SyncStatus();

	// Records

	/// Shows one record on its receiver and makes `applied.after` the shown status. The sender may be null.
	void ShowActionDataEvent(BattleUnit* sender, const AppliedRecord& applied, const HitLook& look = {});

	// Actions. Each ends without fail, also when an asset is missing or the unit is destroyed. The group must live as long as
	// the task; destroying the task stops the action.

	/// Without `waitBackMove` it ends as the way back begins; IsActing tells when that is over.
	Task BO_Action(const AppliedGroup& group, bool waitBackMove, bool bCamEffect);
	/// One partner's part. Partners share their hit counters by themselves.
	Task BO_RelationSkillAction(const AppliedGroup& group, Ref<BattleUnit> mainTarget, bool bCamEffect);
	bool IsActing() const;
	/// Of the action in progress, else null.
	BattleUnit* GetMainTarget() const;
	/// Of the skill that it played last.
	const std::string& MapTriggerKeyword() const;
	SkillTimePath* CurSkillTimePath() const;

	// Place and motion

	Vec3 StartPos{ 0 }; // where it stands in this round
	Vec3 Position() const { return Owner().Position(); }
	void SetStartPos(const Vec3& position) { SetPosition(StartPos = position); }
	void SetPosition(const Vec3& position) const { Owner().SetPosition(position); }
	void SetRotation(const Quat& rotation) const { Owner().SetRotation(rotation); }
	void SetRotation(const Vec3& forward) const { Owner().SetForward(forward); }
	void SetPositionAndRotation(const Vec3& position, const Quat& rotation) const;
	/// Yaw only. A point straight above or below leaves the facing as it is.
	void LookAtCenterPos(const Vec3& point) const;
	/// Faces the center of the other side.
	void LookAtOpponents() const;
	/// Runs in, and settles the last `forward` while it stops.
	Task RoundMoveUnit(Vec3 targetPos, Vec3 forward, float duration);
	Task RoundAppearUnit();

	// Animation

	/// With the common sounds and material curves. Gives the length in seconds; 0 if the model lacks the state.
	float PlayAni(eAnimation aniType, const PlayOptions& options = {});
	void PlayIdleAni() { PlayAni(GetIdleAnim()); }
	eAnimation GetIdleAnim() const;
	/// The state's last pose at once, without its common sounds.
	void SetAni(eAnimation aniType);
	void PlayAniEndAni(eAnimation aniType, eAnimation following);
	void PlayAniAfterNowAni() { UnitResCtrl().WaitAniToIdle(); }
	bool HasAni(eAnimation aniType) const { return GetAniEvent() && GetAniEvent()->HasAni(aniType); }
	eAnimation CurrentAni() const { return GetAniEvent() ? GetAniEvent()->curAniType() : eAnimation::None; }
	bool IsInAirPose() const;
	bool IsInPushedPose() const;
	/// Whether the model has a camera bone and a table of the states in which the camera rides on it.
	bool IsActionEffect() const;
	UnitActionResponseCtrl& UnitResCtrl() const { return *_unitResCtrl; }

	// Death and looks

	/// The death that suits its pose: it lands first, or drops where it was pushed.
	virtual void ShowDeath(float landingFrames = 0);
	/// Plays the state, then PlayDead. Nothing for a figure that is dying already.
	void PlayAniEndDead(eAnimation aniType);
	/// Buff effects and collider go, and the figure dissolves.
	void PlayDead();
	/// From the start of its death until it has dissolved. Meanwhile it plays no other state.
	bool IsDissolveEff() const;
	/// Makes the figure whole, active and idle, whatever `shown` says: for a new wave, for picking the fallen, for the victory.
	void Reborn();
	/// Stops actions, moves, reactions, fades and buff effects.
	void BattleEnd();

	/// The object, and the HP bar of an enemy.
	void SetActive(bool active);
	/// Of the object; hides Component::IsActive.
	bool IsActive() const { return Owner().IsActiveSelf(); }
	void EnableCollider(bool enable) const { MainCollider().SetEnabled(enable); }
	void SetUnitLayer(eLayer layer) const;
	bool IsOnLayer(eLayer layer) const { return Owner().Layer() == static_cast<int>(layer); }
	/// Whether the main camera shows its layer: while pupils help each other, enemies are left out of the picture.
	bool IsDrawn() const;
	void SetUnitBuffEffectLayer(eLayer layer);
	void HideAllBuffEffect();
	void PlayUnitDissolve(float duration);
	void SetUnitDissolve(float threshold) const;
	void SetAniEventAlpha(float alpha) const;
	void SetUnitMaterialsAlpha(float alpha) const;

	// Widgets

	void VisibleHpBar(bool visible) const;
	/// Redraws the bar and its buff icons from `shown`, and stops the looping effects of buffs that are gone.
	void UpdateBuffHUD();
	void VisibleCursor(bool visible, eBattleActionType kind = eBattleActionType::NONE) const;
	bool IsVisibleCursor() const;
	bool IsVisibleMarker() const;

	// The helpers

	UnitAction& Action() const;
	UnitMotion& Motion() const;
	UnitSounds& Sounds() const;
	UnitEffects& Effects() const;
	UnitWidgets& Widgets() const;

protected:
	/// What follows the binding of the model, for all kinds.
	Task InitBattleParts();
	void OnLateFrame() override { FollowPose(); } // no fixed bone in battle

private:
	void InitCollider();
	/// Who sleeps sits on the ground: then the anchors of what floats over him and of what aims at him come down, too.
	void FollowPose();
	float Play(eAnimation aniType, PlayOptions options);

	const Fighter& _fighter;
	UnitStage& _stage;
	UnitActionResponseCtrl* _unitResCtrl = nullptr;
	Ref<UnitAniMatCtrl> _aniMatCtrl;
	Ref<UnitActionEffectComp> _actionEffectComp;
	Ref<Object> _camBone;
	float _standingNeck = 0; // its height above the ground
	float _sunk = 0;         // by how much the neck has come down
	std::unique_ptr<UnitSounds> _sounds;
	std::unique_ptr<UnitLooks> _looks;
	std::unique_ptr<UnitEffects> _effects;
	std::unique_ptr<UnitWidgets> _widgets;
	std::unique_ptr<UnitMotion> _motion;
	std::unique_ptr<UnitAction> _action;
};

/// A pupil of the player's side.
class AllyUnit : public BattleUnit
{
public:
	using BattleUnit::BattleUnit;
};

/// A stage monster or an arena opponent.
class EnemyUnit : public BattleUnit
{
public:
	using BattleUnit::BattleUnit;
};
