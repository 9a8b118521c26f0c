/// What the figures ask of the running battle: the other units, the round's marks, the camera, and the records of a hit. The
/// flow implements this port; a test stands in for it. It must outlive its units' tasks.
#pragma once

#include "engine/task/Task.h"
#include "game/battle/model/BattleStep.h"
#include "game/characters/events/EventFile.h"

class BattleUnit;
class DravixCamera;
class SkillTimePath;

/// How a blow looks on its receiver. The default is that of a record without an animation.
struct HitLook
{
	eAniEvent_HitAniType type = eAniEvent_HitAniType::Nothing; // a bit set
	float pause = 0;                                           // seconds of a flinch's hit stop, but frames of a launch or push
	float distance = 0;
	float height = 0;

	static HitLook Of(const sEvent& event)
	{
		return { event.hitAniType, event.hitPauseFrameDelay, event.distance, event.height };
	}
};

class UnitStage
{
public:
	// The field

	/// The figure of a unit of this round, dead or alive; null for any other id.
	virtual BattleUnit* GetActiveUnit(int64_t battleUnitId) const = 0;
	virtual std::vector<BattleUnit*> GetActiveUnits() const = 0;
	/// The current round's center mark of the players' side, or for any other type of the enemies'. It faces the opponents.
	virtual const Object& GetRoundCenterPos(eBattleUnitType side) const = 0;
	/// Between the two sides of the current round.
	virtual Vec3 GetRoundCenter() const = 0;

	// Records. The flow ticks off what was shown: a hit that is asked for twice shows nothing new, and the flow shows what no
	// event asked for once the action is over.

	virtual void ShowActionData(const AppliedGroup& group, int hit, const HitLook& look) = 0;
	virtual void ShowProjectile(
		const AppliedGroup& group, int hit, BattleUnit& sender, const sProjectileInfo& projectile, const sEvent& event) = 0;
	virtual void ShowProjectileSingle(
		const AppliedGroup& group, int hit, BattleUnit& sender, const sProjectileInfo& projectile, const sEvent& event) = 0;
	virtual void ShowTargetEffect(const AppliedGroup& group, int hit, const std::string& effectName) = 0;
	virtual void ShowTotalDamage(int damage) = 0;
	/// A record has been shown on its receiver: map triggers, turn bar, raid counter. The sender may be null.
	virtual void OnRecordShown(BattleUnit& receiver, BattleUnit* sender, const AppliedRecord& applied, const HitLook& look) = 0;

	// Camera and time

	virtual DravixCamera& GetDravixCamera() const = 0;
	/// The shake of a last blow, which does not come from an animation event.
	virtual void PlayCamShake(eCameraShakeType type, float duration, float amount) = 0;
	/// Gives the move's duration, SkillCameraDuration.
	virtual float PlaySkillCameraEffect(
		BattleUnit* target, const Vec3& point, eSkillCameraType type, float delay, bool usePoint, int unitTableId) = 0;
	virtual Task SetCameraActionUnit(Ref<BattleUnit> unit, bool fade) = 0;
	virtual Task SetCameraEnemy(Ref<BattleUnit> unit, Ref<BattleUnit> target) = 0;
	/// Null if there is none of that name.
	virtual SkillTimePath* GetBossOnlySkillPath(const std::string& name) const = 0;
	/// All that goes with a skill cut-scene: HUD, fog and the director's layers on entering; on leaving also the culling mask,
	/// the time scale and the main light.
	virtual void SetSkillCutScene(bool playing) = 0;
	virtual void RefeshTimeScale() = 0;

protected:
	~UnitStage() = default;
};
