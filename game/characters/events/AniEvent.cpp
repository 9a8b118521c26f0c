/*
 * Plays a character's animations and fires the events that their frames carry: effects, sounds,
 * screen effects, map triggers and behaviours. Init comes first, then LoadEvent or SetEvents fills
 * the table in which PlayAni finds the state of a clip. UpdateNormalizedTime advances the clock,
 * ScanEvents compares it with the events' frames on fixed steps, and Fire and Dispatch carry a due
 * event out. _curState points into the table and an event's callback may replace either, so
 * _playSerial, raised by Clear and SetEvents, tells a running scan to stop.
 */
#include "game/characters/events/AniEvent.h"

#include "engine/core/Log.h"
#include "game/base/Utility.h"
#include "game/characters/BattlePort.h"
#include "game/characters/events/EffectPlayback.h"
#include "game/characters/model/CostumeUnit.h"
#include "game/characters/model/DravixUnit.h"
#include "game/characters/model/FaceController.h"
#include "game/services/ResourceMgr.h"

static constexpr double kPassEnd = 0.99;
// Must stay below kPassEnd: ScanEvents counts a loop's pass from there on, after which the
// remainder drops below 0 and IsAniPlaying could no longer report End.
static constexpr double kLoopEnd = 0.95;
static constexpr float kHitStopSpeed = 0.001f;

// Set-up ----------------------------------------------------------------------------------------------------------------

void AniEvent::Init(const std::string& bundleName, const std::string& eventName, DravixUnit* unit)
{
	_unit = unit;
	_path = bundleName + "/Anievent/" + eventName;
	_items.Init();
	_ani = Owner().FindInTree<AnimationController>(true);
	BindSkeleton(_ani ? _ani->Owner() : Owner());
	if (_ani && _ani->GetController() != nullptr)
		_ani->SetController(GetWorld().Get<Animation>().LoadController(_path + ".controller", _ani->GetController()->clips));
	_pauseFrame = false;
	_curState = nullptr;
	_aniSpeed = 1;
	_normalizedTime = 0;
}

bool AniEvent::LoadEvent(eResourceLoadType group, int weaponTID, bool loadEffect)
{
	const auto read = [&](const std::string& address, const std::function<void(std::string_view)>& parse) {
		try
		{
			const auto file = ResourceMgr::Instance().LoadAsset<AssetBytes>(address, group);
			if (file == nullptr)
				throw std::runtime_error("There is no such file.");
			parse(file->View());
			return true;
		}
		catch (const std::exception& error)
		{
			Log::Error("The event file '" + address + "' cannot be loaded: " + error.what());
			return false;
		}
	};
	EventTable table;
	// The table is filled apart from the one in use, so a failed load leaves the current events as
	// they were.
	if (!read(_path + ".bytes", [&](std::string_view bytes) { table = ReadEventFile(bytes); }))
		return false;
	// The result is ignored: without a sound file the animation events still load, though the
	// failure is logged.
	read(_path + "_snd.bytes", [&](std::string_view bytes) { ReadSoundEventFile(bytes, table); });
	SetEvents(std::move(table), weaponTID, loadEffect);
	return true;
}

void AniEvent::SetEvents(EventTable table, int weaponTID, bool loadEffect)
{
	// The clock, _curState and the loaded items all depend on the old table, so they are let go
	// before it is replaced. The new serial ends a scan whose callback led here.
	_clock.Stop();
	_curState = nullptr;
	++_playSerial;
	_items.Destroy(_table);
	_table = std::move(table);
	_items.Load(_table, weaponTID, loadEffect);
	InitTransform(true);
	_curAniClip = GetAniClip(eAnimation::Idle01);
}

void AniEvent::Rebind()
{
	if (_ani)
		_ani->Rebind();
}

void AniEvent::Release() { StopRoutines(); }

void AniEvent::InitTransform(bool transformOnly)
{
	Owner().SetLocalPose(Vec3(0), Quat(), Owner().LocalScale());
	if (!transformOnly)
		for (sAniState& state : _table)
			_items.StopEvent(state.events, eEventStop::Clear);
}

void AniEvent::OnDeactivated()
{
	ModelMaterials::OnDeactivated();
	// Effects play outside the model's tree, so they would stay in the scene without it.
	if (_curState != nullptr)
		for (const sEvent& event : _curState->events)
			for (const sEffect& effect : event.effects)
				if (effect.ps && !effect.keep)
					effect.ps->SetActive(false);
}

void AniEvent::OnTeardown() { _items.Destroy(_table); }

DravixUnit* AniEvent::Unit() const { return static_cast<DravixUnit*>(_unit.Get()); }

FaceController* AniEvent::AniFace() const { return Owner().Find<FaceController>(); }

// Playing ---------------------------------------------------------------------------------------------------------------

float AniEvent::PlayAni(eAnimation aniType, const PlayOptions& options)
{
	if (!_ani || _table.empty() || !Owner().IsActiveSelf())
		return 0;
	_options = options;
	ShowMesh(true);
	EquipWeapon(true); // a blow may have cut the last clip off before it picked the weapon up again
	StopAni();
	_clock.Stop();
	_curAniType = aniType;
	_curAniClip = GetAniClip(aniType);
	if (_curAniClip == nullptr)
		return 0;

	_loopCount = 0;
	_normalizedTime = options.normalizedTime;
	// Never null, as GetAniClip took the clip's name from this table. The search is by clip, so if
	// two states share one, the first entry gives the speed and the events.
	_curState = FindState(&sAniInfo::clipName, _curAniClip->name);
	SetAniSpeed(_curState->info.playSpeed);
	// Seconds up to the end frame, whatever playSpeed is: 45 frames at 30 per second give 1.5. The
	// local copy is returned because an event fired by ScanEvents may start another animation and
	// change _curAniLength.
	const float length = _curAniLength = Division(_curState->info.endFrame, _curAniClip->frameRate);
	if (Owner().IsActive())
		_clock = StartRoutine(UpdateNormalizedTime());
	StartControllers(options);
	if (Unit() != nullptr && Unit()->GetCostumeUnit() != nullptr)
		Unit()->GetCostumeUnit()->ShowAttachedObject(_curState->info.showWeapon);
	// Events at frame 0 fire at once instead of waiting for the next fixed step.
	ScanEvents();
	return length;
}

void AniEvent::StartControllers(const PlayOptions& options)
{
	const std::string_view state = EnumName(_curAniType);
	const sAniInfo& info = _curState->info;
	if (options.crossFade)
		_ani->CrossFade(state, _aniSpeed * info.crossFadeDuration, options.layer, info.crossFadeOffset);
	else
		_ani->Play(state, options.layer, options.normalizedTime);
	if (AniAcc)
		AniAcc->CrossFade(state, options.crossFade ? _aniSpeed * options.duration : 0, 0, options.normalizedTime);
}

Task AniEvent::UpdateNormalizedTime()
{
	_normalizedTime = 0;
	while (_curState != nullptr && _ani)
	{
		// Counts in passes of the clip and runs on past 1: a frame of 0.02 seconds at speed 1 adds
		// 0.01 for a clip of 2 seconds. Speed 0 holds it still.
		_normalizedTime += Division(GetWorld().FrameTime() * _ani->speed, _curAniClip->length);
		co_await NextFrame();
	}
}

void AniEvent::StopAni(eAnimation aniType)
{
	// The type is not compared with the one playing: any but None stops the current animation.
	if (!_ani || aniType == eAnimation::None || _curState == nullptr)
		return;
	_items.StopEvent(_curState->events, eEventStop::StateEnds);
	Clear(false);
}

void AniEvent::Clear(bool clearAllEvent)
{
	if (clearAllEvent)
		for (sAniState& state : _table)
			_items.StopEvent(state.events, eEventStop::Clear);
	_curAniType = eAnimation::None;
	_curAniClip = nullptr;
	_curState = nullptr;
	_normalizedTime = 0;
	++_playSerial;
	if (_ani)
		_ani->speed = 0;
}

void AniEvent::PlayFaceAni(eFaceAnimation type) const
{
	if (FaceController* face = AniFace(); face != nullptr && type != eFaceAnimation::None)
		face->Play(type);
}

void AniEvent::SetAniSpeed(float speed, bool changeEffectSpeed)
{
	if (!_ani)
		return;
	// _aniSpeed is the speed that Resume returns to; Pause and PauseFrame change only the
	// controller's.
	_ani->speed = _aniSpeed = speed;
	if (!changeEffectSpeed)
		return;
	// The others take the speed when they start.
	for (const sAniState& state : _table)
		for (const sEvent& event : state.events)
			for (const sEffect& effect : event.effects)
				if (effect.ps && effect.ps->IsActiveSelf())
					SetEffectSpeed(*effect.ps, speed);
}

void AniEvent::Pause()
{
	if (_ani)
		_ani->speed = 0;
}

void AniEvent::PauseFrame()
{
	_pauseFrame = true;
	if (_ani)
		_ani->speed = kHitStopSpeed;
}

void AniEvent::Resume()
{
	_pauseFrame = false;
	if (_ani)
		_ani->speed = _aniSpeed;
}

// Events ----------------------------------------------------------------------------------------------------------------

float AniEvent::PassTime() const
{
	// For a loop, a time of 2.3 after 2 counted passes gives 0.3. A pass is counted from 0.99, so
	// 0.995 less 1 would be negative and is held at 0. A clip that does not loop may go beyond 1.
	return static_cast<float>(_curAniClip->loops ? std::max(_normalizedTime - _loopCount, 0.0) : _normalizedTime);
}

void AniEvent::OnFixedStep()
{
	// The speed test alone would let a frame pause through, as PauseFrame leaves the speed just
	// above 0.
	if (_ani && _ani->IsEnabled() && _ani->speed > 0 && !_pauseFrame)
		ScanEvents();
}

void AniEvent::ScanEvents()
{
	if (_curState == nullptr)
		return;
	// A callback can stop the animation, start another or replace the table; then the loop's
	// references are stale and the changed serial ends the scan.
	const std::uint32_t serial = _playSerial;
	// Equals the share of the pass times the end frame: halfway through a state that ends at frame
	// 60 this is 30.
	const float frame = PassTime() * _curAniLength * _curAniClip->frameRate;
	for (sEvent& event : _curState->events)
	{
		if (event.startEvent || event.frame > frame)
			continue;
		// An event with an end frame stays open and fires on each scan until that frame is
		// reached; without one, or for the two start behaviours, it is marked on its first. The
		// mark comes before Fire, after which the event may be gone.
		event.startEvent = event.endFrame <= 0 || frame >= event.endFrame || event.behaviour == eBehaviour::KnockBackStart ||
			event.behaviour == eBehaviour::AirBorneStart;
		Fire(event);
		if (serial != _playSerial || Owner().IsDestroyed())
			return;
	}
	// A pass counts as over at 0.99. PassTime then stays 0 until the clock reaches the next whole
	// number, and rises again from there.
	if (_curAniClip->loops && _normalizedTime - _loopCount >= kPassEnd)
	{
		++_loopCount;
		_items.StopEvent(_curState->events, eEventStop::Loop);
	}
}

void AniEvent::Fire(sEvent& event)
{
	if (!_options.ignoreEffect)
		_items.PlayEventParticles(event.effects);
	if (!_options.ignoreSnd && !_isMuteSnd)
	{
		_items.PlaySound(eSndType::SE, event.soundEffs);
		_items.PlaySound(eSndType::Voice, event.ArrVoice);
	}
	_items.PlayScreenEffects(event.screenEffs, event.frame, _curAniClip->frameRate);
	_items.PlayMapTriggers(event.mapTriggers);
	// Last, as its callbacks may start another animation or replace the table, and the event must
	// not be touched after that.
	Dispatch(event);
}

void AniEvent::Dispatch(sEvent& event)
{
	using enum eBehaviour;
	switch (event.behaviour)
	{
	case CameraShakeing:
		if (BattlePort* battle = BattlePort::Find())
			battle->PlayCamShake(event);
		break;
	case MoveUnit:
		if (OnMoveUnit)
		{
			// A move with an end frame would otherwise be reported again on every scan up to that
			// frame, so it is marked before the callback.
			event.startEvent = true;
			const float rate = _curAniClip->frameRate;
			OnMoveUnit(
				Division(std::abs(event.endFrame - event.frame), rate), event.distance, Division(_curState->info.cutFrame, rate));
		}
		break;
	case HideUnit:
	case ShowUnit:
		if (OnAniEvent)
			OnAniEvent(event);
		ShowMesh(event.behaviour == ShowUnit);
		break;
	case eBehaviour::EquipWeapon:
	case ReleaseWeapon:
		// Qualified, because the enumerator EquipWeapon brought in above hides the method here.
		AniEvent::EquipWeapon(event.behaviour != ReleaseWeapon);
		break;
	case HideWeapon:
	case ShowWeapon:
		VisibleWeapon(event.behaviour == ShowWeapon);
		break;
	case Attack:
	case Projectile:
	case ProjectileSingle:
	case TargetNeedEffect:
	case AirBorneStart:
	case AirBorneEnd:
	case KnockBackStart:
	case KnockBackEnd:
	case DownStart:
		// ignoreEvent silences only this group; the behaviours above act in spite of it.
		if (OnAniEvent && !_options.ignoreEvent)
			OnAniEvent(event);
		break;
	case None:
	case eBehaviour::All:
		break;
	}
}

// Visibility ------------------------------------------------------------------------------------------------------------

void AniEvent::ShowMesh(bool show) const
{
	ShowRenderers(show);
	if (DravixUnit* unit = Unit())
		unit->VisibleShadow(show);
	VisibleWeapon(show);
}

void AniEvent::EquipWeapon(bool equip) const
{
	if (CostumeUnit* costume = Owner().Find<CostumeUnit>())
		costume->HoldAttachObject(equip);
}

void AniEvent::VisibleWeapon(bool visible) const
{
	if (CostumeUnit* costume = Owner().Find<CostumeUnit>())
		costume->ShowAttachedObject(visible);
	if (DravixUnit* unit = Unit())
		unit->RefeshCommandBuffer();
}

void AniEvent::StopEffects() const
{
	// Effects marked keep are switched off too, unlike in OnDeactivated.
	if (_curState != nullptr)
		for (const sEvent& event : _curState->events)
			for (const sEffect& effect : event.effects)
				if (effect.ps)
					effect.ps->SetActive(false);
}

// Queries ---------------------------------------------------------------------------------------------------------------

eAniPlayingState AniEvent::IsAniPlaying(eAnimation aniType, bool checkLoop) const
{
	using enum eAniPlayingState;
	if (!_ani)
		return None;
	const std::string_view name = EnumName(aniType);
	// Asked first: a state that cross-fades into itself has not ended, though the pass that it leaves has.
	if (const auto next = _ani->Next(); next && next->name == name)
		return Blending;
	const AnimationController::StateInfo current = _ani->Current();
	// The controller may not have entered the requested state yet; the type that PlayAni has set
	// counts as playing meanwhile.
	if (current.name != name)
		return _curState != nullptr && aniType == _curAniType ? Playing : None;
	if (_curAniClip == nullptr)
		return None;
	const double time = current.normalizedTime;
	if (!_curAniClip->loops)
		return time >= kPassEnd ? End : Playing;
	// A time of 2.96 after 2 counted passes leaves 0.96 and gives End, if the caller asked for
	// loops to be checked.
	return checkLoop && time - _loopCount >= kLoopEnd ? End : Playing;
}

sAniState* AniEvent::FindState(std::string sAniInfo::*key, std::string_view name) const
{
	// The first match wins, and the pointer is good only until SetEvents replaces the table.
	const auto found = std::ranges::find_if(_table, [&](const sAniState& state) { return state.info.*key == name; });
	return found != _table.end() ? &*found : nullptr;
}

const sAniInfo* AniEvent::GetAniInfo(eAnimation aniType) const
{
	const sAniState* state = aniType != eAnimation::None ? FindState(&sAniInfo::stateName, EnumName(aniType)) : nullptr;
	return state != nullptr ? &state->info : nullptr;
}

const sAniInfo* AniEvent::GetAniInfo(std::string_view clipName) const
{
	const sAniState* state = FindState(&sAniInfo::clipName, clipName);
	return state != nullptr ? &state->info : nullptr;
}

const std::vector<sEvent>* AniEvent::GetAniEvent(std::string_view clipName) const
{
	const sAniState* state = FindState(&sAniInfo::clipName, clipName);
	return state != nullptr ? &state->events : nullptr;
}

const std::vector<sEvent>* AniEvent::GetAniEventByStateName(std::string_view stateName) const
{
	const sAniState* state = FindState(&sAniInfo::stateName, stateName);
	return state != nullptr ? &state->events : nullptr;
}

ClipPtr AniEvent::GetAniClip(eAnimation aniType) const
{
	// Goes from the type to its state's entry, from there to the clip name and then to the
	// controller's clip; null if a step finds nothing.
	const sAniInfo* info = GetAniInfo(aniType);
	if (info != nullptr && _ani && _ani->GetController() != nullptr)
		for (const ClipPtr& clip : _ani->GetController()->clips)
			if (clip->name == info->clipName)
				return clip;
	return nullptr;
}

bool AniEvent::HasAni(eAnimation aniType) const { return GetAniClip(aniType) != nullptr; }

std::string AniEvent::GetAniClipName(eAnimation aniType) const
{
	const ClipPtr clip = GetAniClip(aniType);
	return clip ? clip->name : std::string();
}

float AniEvent::GetAniLength(eAnimation aniType) const
{
	const ClipPtr clip = GetAniClip(aniType);
	return clip ? clip->length : 0;
}

float AniEvent::GetAniEndFrame(eAnimation aniType) const
{
	const sAniInfo* info = GetAniInfo(aniType);
	// Gives seconds, not a frame: end frame 45 at 30 per second is 1.5. GetAniLength measures the
	// whole clip instead.
	return info != nullptr ? GetFrameLength(aniType, info->endFrame) : 0;
}

float AniEvent::GetFrameLength(eAnimation aniType, float frame) const
{
	const ClipPtr clip = GetAniClip(aniType);
	return clip ? Division(frame, clip->frameRate) : 0;
}

bool AniEvent::IsAniSoundEff(eAnimation aniType) const
{
	const std::vector<sEvent>* events = HasAni(aniType) ? GetAniEvent(GetAniClipName(aniType)) : nullptr;
	return events != nullptr && std::ranges::any_of(*events, [](const sEvent& event) { return !event.soundEffs.empty(); });
}

std::vector<Ref<Object>> AniEvent::GetAllProjectile(eAnimation aniType) const
{
	// Once HasAni holds, the clip's name comes from a table entry, so the result of GetAniEvent
	// can be dereferenced untested.
	std::vector<Ref<Object>> all;
	if (HasAni(aniType))
		for (const sEvent& event : *GetAniEvent(GetAniClipName(aniType)))
			for (const sProjectileInfo& item : event.projectiles)
				all.push_back(item.projectile);
	return all;
}
