/// The visible carrier of a ranged attack: a missile, a beam, an arc or an authored path from a sender to one receiver. It
/// collides with nothing; the flight's timing alone decides when the hit is shown. EffectManager pools and fires them.
///
///     <object name="Arrow" class="Projectile" main="main" psHit="Burst" duration="0.25" delayedHide="0.2">
#pragma once

#include "engine/animation/AnimationController.h"
#include "engine/animation/BezierPath.h"
#include "engine/audio/AudioSource.h"
#include "game/characters/events/EventFile.h"
#include "schema/AppEnums.h"
#include "schema/UnitEnums.h"

#include <functional>

class DravixUnit;

enum class eProjectileType
{
	Forward,
	Liner, // a beam, which hits at launch
	Parabola,
	Bezier,
};
ENUM_NAMES(eProjectileType, Forward, Liner, Parabola, Bezier)

enum class EProjectileAtkAttr
{
	NORMAL,
	KNOCKBACK,
	DOWN,
	UPPER,
	STUN,
	GROGGY,
	ONLY_DAMAGE,
};
ENUM_NAMES(EProjectileAtkAttr, NORMAL, KNOCKBACK, DOWN, UPPER, STUN, GROGGY, ONLY_DAMAGE)

class Projectile : public Component
{
public:
	FIELDS(Projectile, main, mainAnyParticle, type, duration, moveTarget, reverseMove, curveFlag, ease, animationCurve,
		LookAtTarget, height, BezierPoints, IgnoreHitPlay, IgnoreHitType, IgnoreHitHideDelay, IgnoreHitEffObj, moveAnimFlag,
		moveAnimType, fxSndFire, fxSndFireMixerType, volume, psHit, hitType, hitTimingType, delayedHide, followRot, fxSndHit,
		fxSndHitMixerType, volumeHit, hitAnimType, weaponProjectile, weaponModelType, child, ProjectileAtkAttr)

	/// `showHit` runs exactly once: at the hit, or when the flight is over without one.
	void ProjectileFire(DravixUnit& sender, DravixUnit& target, const sProjectileInfo& info, std::function<void()> showHit);
	/// The flight arrives at its next step.
	void End() { _endUpdate = true; }
	/// It or its child is flying.
	bool IsActivate() const;
	/// Busy: flying, or showing its hit effect.
	bool IsActiveCheck() const;
	/// Hangs the sender's weapon model on the body, if it is such a projectile.
	void InitWeaponProjectile(std::string_view bundle, const std::string& stem);
	void SetProjectileAtkAttr(EProjectileAtkAttr attribute);

	// The flight

	Ref<Object> main;            // the body; without one nothing flies
	Ref<Object> mainAnyParticle; // a trail, which outlives the body
	eProjectileType type = eProjectileType::Forward;
	float duration = 0;
	eAniEvent_TargetEffectType moveTarget = eAniEvent_TargetEffectType::HitPos;
	bool reverseMove = false;
	bool curveFlag = false; // Forward: `animationCurve` instead of `ease`
	eEasing ease = eEasing::Linear;
	Curve animationCurve = Curve::EaseInOut(0, 0, 1, 1);
	bool LookAtTarget = false;
	float height = 0; // of a Parabola's control points
	Ref<BezierPath> BezierPoints;
	bool IgnoreHitPlay = false; // Forward: passes through the target
	eIgnoreHitType IgnoreHitType = eIgnoreHitType::None;
	float IgnoreHitHideDelay = 1;
	Ref<Object> IgnoreHitEffObj;
	bool moveAnimFlag = false;
	eAnimation moveAnimType = eAnimation::None;
	std::string fxSndFire; // address
	eAudioMixerType fxSndFireMixerType = eAudioMixerType::NONE;
	float volume = 0.5f; // despite its name: the launch sound's delay in seconds

	// The hit

	Ref<Object> psHit;
	eAniEvent_TargetEffectType hitType = eAniEvent_TargetEffectType::HitPos;
	eHitTimingType hitTimingType = eHitTimingType::End;
	float delayedHide = 0; // how long the hit effect stays; the action waits for it
	bool followRot = false;
	std::string fxSndHit;
	eAudioMixerType fxSndHitMixerType = eAudioMixerType::NONE;
	float volumeHit = 0.5f; // a delay, too
	eAnimation hitAnimType = eAnimation::None;

	bool weaponProjectile = false;
	eWeaponModel weaponModelType = eWeaponModel::L;
	Ref<Projectile> child; // keeps this one busy while it flies
	EProjectileAtkAttr ProjectileAtkAttr = EProjectileAtkAttr::NORMAL;

protected:
	void OnCreated() override;

private:
	void Init();
	Task Fly();
	Task UpdateForward(Vec3 aim);
	Task PassThrough(Vec3 step);
	Task UpdateLiner(Vec3 aim);
	Task UpdateParabola(Vec3 aim);
	Task UpdateBezier(Vec3 aim);
	Task AnimHide();
	/// Adds this frame to the phase's time and gives the share of `length` that has passed, not clamped.
	float Advance(float length);
	Vec3 AimPoint() const;
	Vec3 HitPoint() const;
	void OnHit(eHitTimingType timing);
	void ShowHit();
	void Hide();
	Task LoadWeaponProjectile(std::string address);

	Ref<DravixUnit> _sender;
	Ref<DravixUnit> _receiver;
	std::function<void()> _showHit;
	Vec3 _addedRotation{ 0 };
	Vec3 _rootPos{ 0 };
	float _time = 0;
	bool _endUpdate = false;
	bool _hit = false; // the hit effect is showing
	AudioClipPtr _fireClip;
	AudioClipPtr _hitClip;
	TaskHandle _hitEffectStop;
	TaskSlot _flight;
};

/// A registry of projectiles in flight.
class ProjectileMgr
{
public:
	void AddActiveProjectile(Projectile& projectile);
	void RemoveProjectile(const Projectile& projectile);
	Projectile* FindProjectileOrNull(Projectile& projectile) const;
	std::vector<Projectile*> GetProjectile(const Vec3& comparePos, float distance) const;

private:
	std::vector<Ref<Projectile>> mListActiveProjectile;
};

/// Warms up the particle systems of a projectile's template.
class ProjectileParticle : public Component
{
	COMPONENT(ProjectileParticle)

protected:
	void OnCreated() override;
};
