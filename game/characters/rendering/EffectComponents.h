/// Components that effect templates carry, to adapt to the graphics settings, the unit's weapon, paused time, a followed
/// unit or the end of a cut-scene.
#pragma once

#include "engine/core/Random.h"
#include "engine/render/ParticleSystem.h"

/// Shows a random cell of a sprite sheet every frame, on the shared material of the renderer on its object.
class AnimationSpriteSheet : public Component
{
public:
	FIELDS(AnimationSpriteSheet, uvX, uvY, useSubTex, subUvX, subUvY)

	int uvX = 1; // columns
	int uvY = 4; // rows
	bool useSubTex = false;
	int subUvX = 1;
	int subUvY = 5;

protected:
	void OnFrame() override;

private:
	Random _random = Random::FromDevice();
};

/// Switches objects by the saved light-effect level, on every activation.
class EffectLightQualityLevel : public Component
{
public:
	struct eEffectLightObj
	{
		FIELDS(eEffectLightObj, EnableObjs, DisableObjs)

		std::vector<Ref<Object>> EnableObjs;
		std::vector<Ref<Object>> DisableObjs;
	};
	FIELDS(EffectLightQualityLevel, Low, Middle, High)

	std::vector<eEffectLightObj> Low;
	std::vector<eEffectLightObj> Middle;
	std::vector<eEffectLightObj> High;

protected:
	void OnActivated() override;
};

/// Shows the objects named kHighEffects only at the high effect level.
class EffectQualityLevel : public Component
{
public:
	FIELDS(EffectQualityLevel, kHighEffects)

	void QualityRefesh() const;

	std::vector<Ref<Object>> kHighEffects;

protected:
	void OnCreated() override { QualityRefesh(); }
};

/// Variants of an effect by weapon.
class EffectSyncWeapon : public Component
{
public:
	struct cSyncEffect
	{
		FIELDS(cSyncEffect, WeaponTID, WeaponEffectRoot)

		int WeaponTID = 0; // 0: for weapons without a variant
		Ref<Object> WeaponEffectRoot;
	};
	FIELDS(EffectSyncWeapon, SyncEffects)

	void Init(int weaponTID) const;

	std::vector<cSyncEffect> SyncEffects;
};

/// Feeds a shader float of its particle system with a time that goes on while the game is paused.
class EffectUnscaleTime : public Component
{
public:
	FIELDS(EffectUnscaleTime, kPropertyName)

	std::string kPropertyName;

protected:
	void OnFrame() override;
};

/// Follows another object's position, but not its rotation.
class FollowEffect : public Component
{
public:
	COMPONENT(FollowEffect)

	/// Null stops it.
	void Init(Object* followed) { _followed = followed; }

protected:
	void OnLateFrame() override;

private:
	Ref<Object> _followed;
};

/// Holds the timeline on its object at the last frame, and then starts looping effects.
class TimeLineEndLoopEffect : public Component
{
public:
	FIELDS(TimeLineEndLoopEffect, kLoopEffectArr)

	std::vector<Ref<ParticleSystem>> kLoopEffectArr;

protected:
	void OnCreated() override { StartTask(WaitForEnd()); }

private:
	Task WaitForEnd();
};
