/// A map trigger: a piece of scenery that plays its state "TriggerAni", with effects timed to its frames, when a matching
/// record is shown or an animation event names it. Its row of the table MapTrigger says what matches.
#pragma once

#include "engine/animation/AnimationController.h"
#include "schema/AnimationEnums.h"
#include "schema/BattleEnums.h"

class ParticleSystem;
struct MapTriggerRow;

struct TriggerEffect
{
	FIELDS(TriggerEffect, Frame, EffectObj, EffectTransform)

	int Frame = 0;
	std::string EffectObj; // address of a template with a ParticleSystem on its root
	Ref<Object> EffectTransform;
};

class BackgroundTrigger : public Component
{
public:
	FIELDS(BackgroundTrigger, kEffectList)

	/// Binds it, once. The row must outlive it.
	void InitTrigger(const MapTriggerRow& row);
	/// True for good once a trigger that does not repeat has fired.
	bool bIsPlay() const { return _bisPlay; }
	/// 0 or less: any distance.
	float CheckDistance() const;

	// These two fire it if the row matches.
	void PlayTrigger(std::string_view keyword, eBattleActionType actionType, eAniEvent_HitAniType hitType);
	void PlayTrigger(std::string_view sceneName, int index);

	std::vector<TriggerEffect> kEffectList;

private:
	bool IsIdle() const { return _animator && !_bisPlay; }
	void PlayTrigger();
	Task PlayEffects();
	Task PlayEffect(size_t index);

	struct PooledEffect
	{
		std::string address;
		Ref<Object> object;
	};

	Ref<AnimationController> _animator;
	const MapTriggerRow* _tableData = nullptr;
	bool _bisPlay = false;
	std::vector<PooledEffect> _effectPool;
	TaskSlot _sequence;
};
