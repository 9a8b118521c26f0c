/*
 * Plays one animation state on a piece of scenery and shows effects as the animation reaches their
 * frames. InitTrigger has to come first: until it has found an animator, IsIdle stays false and
 * the public PlayTrigger overloads do nothing. A matching call goes on to the private PlayTrigger,
 * whose task PlayEffects follows the animation and starts a PlayEffect task for each effect that
 * is due. Those tasks share a pool of effect objects.
 */
#include "game/battle/scene/level/BackgroundTrigger.h"

#include "engine/core/Log.h"
#include "engine/render/ParticleSystem.h"
#include "game/services/ResourceMgr.h"
#include "game/state/GameInfo.h"

static constexpr std::string_view kTriggerState = "TriggerAni";

void BackgroundTrigger::InitTrigger(const MapTriggerRow& row)
{
	if (_tableData != nullptr)
		return;
	_tableData = &row;
	_animator = Owner().Find<AnimationController>();
	// PlayEffects walks the list with a single index, so a later frame must not stand before an
	// earlier one.
	std::ranges::stable_sort(kEffectList, {}, &TriggerEffect::Frame);
	// Read now, so that the first blow does not wait for the disk.
	for (const TriggerEffect& effect : kEffectList)
		ResourceMgr::Instance().LoadAsset<Template>(effect.EffectObj, eResourceLoadType::Game);
}

float BackgroundTrigger::CheckDistance() const { return _tableData ? static_cast<float>(_tableData->IsDistChk) : 0; }

void BackgroundTrigger::PlayTrigger(std::string_view keyword, eBattleActionType actionType, eAniEvent_HitAniType hitType)
{
	// IsIdle also guards the row, because the animator is set only after it. An empty keyword in
	// the row matches any keyword.
	if (!IsIdle() || (!_tableData->TriggerKeyword.empty() && _tableData->TriggerKeyword != keyword))
		return;
	const std::string_view type = _tableData->TriggerType;
	const std::string_view value = _tableData->TriggerValue;
	if (type.empty() || (type == "BattleAction" && value == EnumName(actionType)) ||
		(type == "HitAniType" && value == EnumName(hitType)))
		PlayTrigger();
}

void BackgroundTrigger::PlayTrigger(std::string_view sceneName, int index)
{
	if (IsIdle() && _tableData->BackgroundPB == sceneName && _tableData->Idx == index)
		PlayTrigger();
}

void BackgroundTrigger::PlayTrigger()
{
	_bisPlay = _tableData->IsRepeat == 0;
	_animator->ResetTrigger(kTriggerState);
	if (_animator->Play(kTriggerState))
		_sequence.Start(PlayEffects());
	else
		Log::Error("The map trigger " + Owner().Path() + " has no state TriggerAni");
}

Task BackgroundTrigger::PlayEffects()
{
	for (size_t next = 0; next < kEffectList.size();)
	{
		co_await NextFrame();
		const AnimationController::StateInfo state = _animator ? _animator->Current() : AnimationController::StateInfo();
		if (state.name != kTriggerState || !state.clip)
			co_return;
		// Share of the clip times its seconds times its rate: halfway through 2 seconds at 30
		// frames a second is frame 30.
		const float frame = state.normalizedTime * state.clip->length * state.clip->frameRate;
		// One effect at most starts per pass, so two with the same Frame come a frame apart. An
		// effect timed past the clip's end is given up once the share reaches 1.
		if (frame >= static_cast<float>(kEffectList[next].Frame))
			StartTask(PlayEffect(next++));
		else if (state.normalizedTime >= 1)
			co_return;
	}
}

Task BackgroundTrigger::PlayEffect(size_t index)
{
	const TriggerEffect& effect = kEffectList[index];
	// Only a switched-off object is reused, so a repeat that overlaps the last one gets an object
	// of its own.
	const auto idle = std::ranges::find_if(_effectPool, [&](const PooledEffect& pooled) {
		return pooled.address == effect.EffectObj && pooled.object && !pooled.object->IsActiveSelf();
	});
	Ref<Object> object = idle != _effectPool.end() ? idle->object : nullptr;
	if (!object)
	{
		object = ResourceMgr::Instance().CreateAsset(effect.EffectObj, eResourceLoadType::Game);
		if (!object)
			co_return;
		_effectPool.push_back({ effect.EffectObj, object });
	}
	object->SetParentLocally(effect.EffectTransform ? effect.EffectTransform.Get() : &Owner());
	object->ResetLocalPose();
	object->SetActive(true);
	const ParticleSystem* particles = object->FindInTree<ParticleSystem>();
	co_await Seconds(particles != nullptr ? particles->duration : 0);
	// The object may have been destroyed during the wait.
	if (object)
		object->SetActive(false);
}
