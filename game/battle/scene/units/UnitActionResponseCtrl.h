/// A battle unit's hit reactions: flinches, the launch and the landing, the knock-back and the recovery, the slam. One runs at
/// a time; a new one cuts the old one off where it is. Durations are in animation frames. Bosses are not launched or pushed.
#pragma once

#include "engine/core/Random.h"
#include "engine/scene/Object.h"
#include "schema/AnimationEnums.h"
#include "schema/BattleEnums.h"

class BattleUnit;

class UnitActionResponseCtrl : public Component
{
public:
	COMPONENT(UnitActionResponseCtrl)

	void InitHitCmpt(BattleUnit& owner) { _unit = &owner; }

	bool IsHitPlaying() const { return _isHitPlaying; }
	bool IsAirBorne() const { return _isAirBorne; }
	bool isKnockBack() const { return _isKnockBack; }
	/// A unit about to act waits for this to end.
	bool IsHitAniPlaying() const { return _isHitPlaying || _isAirBorne || _isKnockBack; }
	/// A launch, landing, push, recovery or slam is under way.
	bool IsPlayMoveEvt() const { return (_moveCrType != eBehaviour::None || _isOnWayBack) && _reaction.IsRunning(); }

	/// It is landing, and will die on the ground.
	bool IsFallingDead() const { return _isFallingDead; }

	/// Chooses the reaction to one hit. `atkType` is the record's flag word.
	void PlayHitAni(eBattleActionType actionType, int atkType, eAniEvent_HitAniType aniHitType, float hitValue);
	/// Then `afterAni`, or without one the idle state.
	void PlayHitAni(eAnimation hitAni, eAnimation afterAni = eAnimation::None);
	/// Idles when the current state has ended, unless another one has been played meanwhile.
	void WaitAniToIdle();

	void StartAirBorne(float height, float forward, float duration, eAnimation startAnim, eAnimation endAnim);
	/// With Die for `idleAnim` the unit dies on the ground; otherwise it walks back to its place.
	void EndAirBorne(float frame, eAnimation endAnim, eAnimation idleAnim);
	void StartKnockBack(float forward, float duration, eAnimation startAnim, eAnimation endAnim);
	/// With Die for `endAnim` the unit dies where it is.
	void EndKnockBack(float frame, eAnimation endAnim, eAnimation idleAnim);
	void StartDownStart(float height, float forward, float duration, eAnimation startAnim, eAnimation endAnim);

	/// Leaves the airborne and knock-back flags.
	void StopHitAni();
	/// Also clears them and puts the unit on the ground. A flinch that is cut off plays to its end unless another state follows.
	void Clear();

	/// Whether the state belongs to a large reaction.
	static bool IsDirectorAnim(eAnimation aniType);

protected:
	void OnFrame() override;

private:
	eAnimation ConvertHitAniType(eAniEvent_HitAniType hitType);
	/// Nothing for a dying unit: no reaction cuts a death off.
	void Start(eBehaviour moveType, Task reaction);
	void Ground() const;
	Task PlayHitAniCr(eAnimation hitAni, float hitValue, eAnimation afterAni);
	Task WaitAniToIdleCr();
	Task Throw(Vec3 offset, float frames, eAnimation startAnim, eAnimation endAnim, bool& flag);
	Task EndAirBorneCr(float frame, eAnimation endAnim, eAnimation idleAnim);
	Task EndKnockBackCr(float frame, eAnimation endAnim);
	Task StartDownStartCr(float height, float forward, float duration, eAnimation startAnim, eAnimation endAnim);
	Task WalkBack(eAnimation stepAnim);

	BattleUnit* _unit = nullptr; // on the same object
	bool _isHitPlaying = false;
	bool _isAirBorne = false;
	bool _isKnockBack = false;
	bool _isFallingDead = false;
	bool _isOnWayBack = false; // also while another reaction interrupts it
	eBehaviour _moveCrType = eBehaviour::None;
	Random _random = Random::FromDevice();
	TaskSlot _reaction;
};
