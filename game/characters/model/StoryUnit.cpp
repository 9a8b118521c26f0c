/*
 * Carries out a visual novel's commands on one figure: placing, moving, fading, shaking, animating
 * and lighting it. Script positions pass through LocalX and mostly SetRest, which notes the
 * resting place that resizes and fades return to. Longer actions run as tweens or coroutine tasks
 * and report through callbacks; a new tween, fade or shake calls back whoever waited for the one
 * it replaces. StopAction and OnDeactivated cut short what still runs. The creators at the end go
 * through Placed, which sets parent and scale before the model is bound.
 */
#include "game/characters/model/StoryUnit.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/render/Camera.h"
#include "engine/scene/Tween.h"
#include "game/base/Utility.h"
#include "game/characters/Spawn.h"
#include "game/characters/model/FaceController.h"

#include <limits>

static constexpr float kUnitsPerScreen = 5;
// The screen is 5 story units wide, so with 0 in the middle its edges lie at 2.5 on either side,
// and 6 is well outside.
static constexpr float kOffScreen = 6; // story units
// The depth doubles as a mark: SetRest compares against exactly this z to tell that a unit is
// still parked.
static constexpr Vec3 kParked{ 0, 0, -50000 };
/// Rosy: under a neutral grey skin looks dead, under a warmer light it looks tanned.
static constexpr Vec3 kListenerLight{ 0.89f, 0.85f, 0.86f };
static constexpr float kTimedShakeFactor = 0.02f;
static constexpr float kTalkSeconds = 1.8f;

static void Darken(const std::vector<MaterialPtr>& materials)
{
	for (const MaterialPtr& material : materials)
		if (material->Has("_BaseColor"))
		{
			// Multiplies the present colour, so a second call without a reset darkens again: a red
			// of 1 becomes 0.89, then 0.79. Alpha stays as it is, which lets a fade run on under
			// the listener's light.
			const Color color = material->GetColor("_BaseColor");
			material->SetColor(
				"_BaseColor", { color.r * kListenerLight.x, color.g * kListenerLight.y, color.b * kListenerLight.z, color.a });
		}
}

static void Tell(const StoryUnit::Callback& callback)
{
	if (callback)
		callback();
}

/// Once: the callback may start what sets the next.
static void Report(StoryUnit::Callback& pending) { Tell(std::exchange(pending, nullptr)); }

/// Replaces the object's tween of that kind; without a duration it ends within the call.
template <class Kind>
static void StartTween(Object& object, const Vec3& from, const Vec3& to, float duration, StoryUnit::Callback ended)
{
	Kind& tween = object.GetOrAdd<Kind>();
	// The old listeners are taken out first and run last. By then the new tween is fully set up,
	// so a listener that starts yet another one replaces it instead of being overwritten.
	CallList replaced = std::exchange(tween.finished, {});
	if (ended)
		tween.finished.AddOnce(std::move(ended));
	tween.from = from;
	tween.to = to;
	tween.duration = duration;
	tween.Restart();
	if (duration <= 0)
		tween.JumpToEnd();
	replaced.Run(tween);
}

void StoryUnit::Init3DStoryUnit(const std::string& modelPath, Light* storyLight)
{
	Owner().SetActive(true);
	Owner().SetLocalPosition(kParked);
	const FigureSource source(modelPath);
	// Without a model the unit stays parked and active. That is why later commands check
	// GetAniEvent before they touch the model.
	if (!BindModel(source.bundle, source.aniEvent))
		return;
	AniEvent& model = *GetAniEvent();
	SetUnitCustomInfo();
	SetAudioSource();
	model.LoadEvent(eResourceLoadType::Lobby, 0, true);
	model.SetRim();
	SetShadow();
	SetSDFLight(storyLight);
	for (const MaterialPtr& material : model.ListMtrl())
		if (material->ShaderName() == "DravixToon")
		{
			material->SetFloat("_SurfaceType", 1);
			material->SetPass("ShadowCaster", false);
		}
	model.BackupOriginalShaderProperties(true); // opaque once more, it would stand behind the story's picture
	_face.Bind(Owner());
	if (FaceController* face = model.AniFace())
		face->SetEnabled(false); // it must come after the script's weights
}

void StoryUnit::OnLateFrame()
{
	// Step writes the script's weights first, because Show reads them back from the mesh as its
	// base and lays blinks and lip movement over them. The other way round, Step would wipe out
	// the overlay.
	_face.Step(GetWorld().FrameTime());
	if (FaceController* face = GetAniEvent() != nullptr ? GetAniEvent()->AniFace() : nullptr)
		face->Show(GetWorld().FrameTime());
}

void StoryUnit::OnDeactivated()
{
	// No callback may reach a story that is being torn down.
	for (Tween* tween : Owner().FindAllInTree<Tween>(true))
		if (&tween->Owner() == &Owner() && (Owner().IsDestroyed() || GetWorld().IsChangingScene()))
			tween->finished.Clear();
	// StopAction returns early unless this flag is set already, so it has to be raised before the
	// call.
	_isSkip = true; // what is hidden has come to its end, whoever waits for it
	StopAction();
	_face.Finish();
	_animation.Cancel();
}

// Placing ---------------------------------------------------------------------------------------------------------------

float StoryUnit::LocalX(float storyX) const
{
	// orthographicSize is half the height of the view, hence the 2. With a size of 5 and an aspect
	// of 1.6 the view is 16 wide, and a story x of 2.5 becomes 8. Without a camera the value
	// passes unchanged.
	const Camera* camera = Camera::FindMain(GetWorld());
	return camera != nullptr ? storyX / kUnitsPerScreen * (camera->orthographicSize * camera->Aspect() * 2) : storyX;
}

Vec3 StoryUnit::SetRest(float storyX, float y)
{
	// Kept for OnScreenSizeChangeCallback, which compares it with the new width of one story unit.
	// SetRest only notes and returns the resting place; apart from fetching a parked unit to depth
	// 0 it moves nothing.
	_unitWidth = LocalX(1);
	// Whoever places a parked character wants it seen.
	if (Owner().LocalPosition().z == kParked.z)
		SetZAxis(0);
	_lastX = storyX;
	// Reads the depth after SetZAxis may have changed it, so the result never holds the parked z.
	return _originPos = { LocalX(storyX), y, Owner().LocalPosition().z };
}

void StoryUnit::Move(const Vec3& from, const Vec3& to, float duration, Callback ended)
{
	Owner().SetActive(true);
	// The start takes over the depth of the goal, so depth switches at once and a unit that was
	// parked does not travel in from z -50000.
	StartTween<TweenPosition>(Owner(), { from.x, from.y, to.z }, to, duration, std::move(ended));
}

void StoryUnit::SetLoadData(const Vec2& targetPos, const StoryTiming& timing)
{
	Note(timing);
	const Vec3 from = Owner().LocalPosition();
	Move(from, SetRest(targetPos.x, targetPos.y), timing.Time, {});
}

void StoryUnit::SetCharNowData(
	eVN_Char_Set_Type moveType, float value, eAnimation bodyAni, eAnimation bodyAniEnd, const StoryTiming& timing)
{
	if (!Owner().IsActiveSelf())
	{
		Owner().SetActive(true);
		RestoreLooks();
	}
	Note(timing);
	SetAnimation(bodyAni, bodyAniEnd);
	const Vec3 here = Owner().LocalPosition();
	using enum eVN_Char_Set_Type;
	switch (moveType)
	{
	case LEFT:
	case RIGHT:
		Move({ LocalX(moveType == LEFT ? -kOffScreen : kOffScreen), here.y, 0 }, SetRest(value, here.y), timing.Time, {});
		break;
	case ROTATION:
		SetRotation(value, timing, {});
		break;
	case HEIGHT:
		// LocalX is linear, so dividing by LocalX(1) turns a local x back into story units: 8 /
		// 3.2 is 2.5 again. Only the height changes.
		Move(here, SetRest(here.x / LocalX(1), value), timing.Time, {});
		break;
	case NONE:
	case BLANK:
		// These two place the unit at once, whatever time the command carries.
		Move(here, SetRest(value, here.y), 0, {});
		break;
	}
}

void StoryUnit::SetMoveData(float x, const StoryTiming& timing, Callback ended)
{
	Note(timing);
	const Vec3 here = Owner().LocalPosition();
	Move(here, SetRest(x, here.y), timing.Time, std::move(ended));
}

void StoryUnit::MoveToXPos(float startX, float endX, float duration, Callback ended)
{
	const Vec3 here = Owner().LocalPosition();
	// Goes past SetRest, so _lastX and _originPos still hold the earlier resting place afterwards.
	Move({ LocalX(startX), here.y, here.z }, { LocalX(endX), here.y, here.z }, duration, std::move(ended));
}

void StoryUnit::SetRotation(float yaw, const StoryTiming& timing, Callback ended)
{
	Note(timing);
	// A tween on an inactive object would never end, and the story would wait for good.
	const float duration = Owner().IsActive() ? timing.Time : 0;
	StartTween<TweenRotation>(Owner(), Owner().LocalEuler(), { 0, yaw, 0 }, duration, std::move(ended));
}

void StoryUnit::SetScale(float scale, const StoryTiming& timing, Callback ended)
{
	Note(timing);
	StartTween<TweenScale>(Owner(), Owner().LocalScale(), Vec3(scale), Owner().IsActive() ? timing.Time : 0, std::move(ended));
}

void StoryUnit::SetZAxis(int z)
{
	_originPos.z = static_cast<float>(z);
	// A running move writes the whole position, so both of its ends need the new depth, or it
	// would bring back the old one.
	if (TweenPosition* move = Owner().Find<TweenPosition>())
		move->from.z = move->to.z = _originPos.z;
	Owner().SetLocalPosition({ Owner().LocalPosition().x, Owner().LocalPosition().y, _originPos.z });
}

void StoryUnit::OnScreenSizeChangeCallback()
{
	// If a story unit grows from 3.2 to 4, the ratio is 1.25: a move from 0 to 8 that has reached
	// 4 goes on from 5 towards 10. A unit at rest is placed anew from its story x instead. A width
	// of 0 means that nothing has been placed yet.
	const float ratio = _unitWidth != 0 ? LocalX(1) / _unitWidth : 1;
	_unitWidth = LocalX(1);
	_originPos.x = LocalX(_lastX);
	const Vec3 here = Owner().LocalPosition();
	if (TweenPosition* move = Owner().Find<TweenPosition>(); move != nullptr && move->IsEnabled())
	{
		move->from.x *= ratio;
		move->to.x *= ratio;
		Owner().SetLocalPosition({ here.x * ratio, here.y, here.z });
	}
	else
		Owner().SetLocalPosition({ _originPos.x, here.y, here.z });
}

// Fades and shakes ------------------------------------------------------------------------------------------------------

void StoryUnit::RestoreLooks()
{
	// Takes back what Fade does to outlines, pieces and shadow, so the two must change together.
	// It also removes the listener's darker light, which is why EndFade calls ShowState after it.
	if (AniEvent* model = GetAniEvent())
	{
		model->RestoreOriginalColor();
		for (const MaterialPtr& material : model->ListMtrl())
			material->SetPass("Outline", true);
	}
	for (const AttachObject* piece : AttachedPieces())
	{
		piece->RestoreOriginalSurfaceType();
		piece->SetOriginalAlphaRatio(1);
	}
	if (Shadow() != nullptr)
		Shadow()->SetEnabled(true);
}

void StoryUnit::PlayFade(eVNProduction fadeType, float x, float duration, Callback ended)
{
	_fade.Cancel();
	Report(_fadeEnded);
	Owner().SetActive(true);
	// Whatever is not FADE_OUT fades in. Only a fade-in uses x and sets a new resting place.
	_fadeType = fadeType == eVNProduction::FADE_OUT ? eStoryFadeType::OUT : eStoryFadeType::IN;
	if (_fadeType == eStoryFadeType::IN)
		Owner().SetLocalPosition(SetRest(x, Owner().LocalPosition().y));
	if (duration > 0 && GetAniEvent() != nullptr)
	{
		_fadeEnded = std::move(ended);
		_fade.Start(Fade(duration));
		return;
	}
	// Without a duration or a model the end state is applied at once, and the callback runs within
	// this call.
	EndFade();
	Tell(ended);
}

Task StoryUnit::Fade(float duration)
{
	AniEvent& model = *GetAniEvent();
	const bool isIn = _fadeType == eStoryFadeType::IN;
	model.SetMaterialFadeSettings();
	for (const MaterialPtr& material : model.ListMtrl())
		material->SetPass("Outline", isIn);
	for (const AttachObject* piece : AttachedPieces())
		piece->SetShaderFloat("_SurfaceType", 1);
	Shadow()->SetEnabled(isIn);
	for (float time = 0; time < duration;)
	{
		// Time advances before alpha is computed, so the last frame shows the exact end value.
		// With a duration of 1 and frames of 0.4, a fade-in shows 0.4, 0.8 and 1, a fade-out 0.6,
		// 0.2 and 0.
		time += GetWorld().FrameTime();
		const float alpha = Clamp01(isIn ? time / duration : 1 - time / duration);
		model.MultiPlyShaderAlpha("_BaseColor", alpha);
		for (const AttachObject* piece : AttachedPieces())
			piece->SetOriginalAlphaRatio(alpha);
		if (_state == eStoryUnitStateType::Listen)
			DarkenAll();
		co_await NextFrame();
	}
	const Callback ended = std::exchange(_fadeEnded, nullptr); // before the object goes inactive
	EndFade();
	Tell(ended);
}

void StoryUnit::EndFade()
{
	// Clearing the type makes a second call harmless: StopFade may come here when no fade is
	// running, and then nothing happens.
	const eStoryFadeType type = std::exchange(_fadeType, eStoryFadeType::NONE);
	if (type == eStoryFadeType::NONE)
		return;
	if (AniEvent* model = GetAniEvent())
		model->BackUpMaterialFadeSettings();
	// Also after a fade-out: whichever command shows it next must not find it transparent.
	RestoreLooks();
	if (type == eStoryFadeType::OUT)
	{
		_state = eStoryUnitStateType::NONE; // it comes back as it came first
		Owner().SetActive(false);
		return;
	}
	ShowState();
	// A fade-in ends at its resting place, even if something else has moved the unit meanwhile.
	Owner().SetLocalPosition(_originPos);
}

void StoryUnit::DarkenAll() const
{
	// Materials are gathered without duplicates first, since one that is listed by both model and
	// piece would otherwise be darkened twice.
	std::vector<MaterialPtr> materials = GetAniEvent()->ListMtrl(); // may have those of the pieces as well
	for (const AttachObject* piece : AttachedPieces())
		for (const MaterialPtr& material : piece->ListMtrl())
			AddUnique(materials, material);
	Darken(materials);
}

void StoryUnit::StopFade()
{
	// Applies the outcome of the fade without its remaining frames, and drops the callback instead
	// of calling it.
	_fade.Cancel();
	_fadeEnded = nullptr;
	EndFade();
}

void StoryUnit::PlayShake(float duration, bool isOn, float amount, Callback ended)
{
	// StopShake clears the callback, so it is saved beforehand and told once the unit is back in
	// place.
	const Callback replaced = std::exchange(_shakeEnded, nullptr);
	StopShake();
	Tell(replaced);
	Owner().SetActive(true);
	// Must follow StopShake. Read during a shake, the position would include a random offset, and
	// each new shake would shift the unit a little.
	_originPos = Owner().LocalPosition();
	if (amount > 0 && !isOn)
	{
		_shakeEnded = std::move(ended);
		_shake.Start(Shake(duration, amount * kTimedShakeFactor));
		return;
	}
	// A shake that is switched on uses the full amount, has no end and calls back at once. A timed
	// one is scaled down: 10 becomes 0.2. An amount of 0 merely stops the shake before it.
	if (amount > 0)
		_shake.Start(Shake(std::numeric_limits<float>::infinity(), amount));
	Tell(ended);
}

Task StoryUnit::Shake(float duration, float amplitude)
{
	// An infinite duration stays infinite when frame times are subtracted, so such a shake lasts
	// until StopShake or another shake ends it.
	for (; duration > 0; duration -= GetWorld().FrameTime())
	{
		if (!_isDisplayOther)
			Owner().SetLocalPosition(_originPos + Vec3(_random.InUnitCircle() * amplitude, 0));
		co_await NextFrame();
	}
	Owner().SetLocalPosition(_originPos);
	Report(_shakeEnded);
}

void StoryUnit::StopShake()
{
	// Only a running shake has displaced the unit. Without this check, a unit in the middle of a
	// move would jump to its resting place.
	if (_shake.IsRunning())
		Owner().SetLocalPosition(_originPos);
	_shake.Cancel();
	_shakeEnded = nullptr;
}

void StoryUnit::StopAction()
{
	// Does its work only if the flag was set already; otherwise this call just sets it, and the
	// next one acts. Shake and fade lose their callbacks, while tweens keep theirs. The tweens
	// come last, so that the goal of a move wins over the position that StopShake or EndFade
	// restores.
	if (!std::exchange(_isSkip, true))
		return;
	StopShake();
	StopFade();
	for (Tween* tween :
		std::initializer_list<Tween*>{ Owner().Find<TweenPosition>(), Owner().Find<TweenRotation>(), Owner().Find<TweenScale>() })
		if (tween != nullptr && tween->IsEnabled())
			tween->JumpToEnd();
}

// Acting ----------------------------------------------------------------------------------------------------------------

void StoryUnit::SetStoryUnitState(eStoryUnitStateType state)
{
	Owner().SetActive(true);
	_state = state;
	ShowState();
	// Any state but Talk passes 0, which closes a mouth that is still moving.
	if (FaceController* face = GetAniEvent() != nullptr ? GetAniEvent()->AniFace() : nullptr)
		face->Talk(state == eStoryUnitStateType::Talk ? kTalkSeconds : 0);
}

void StoryUnit::ShowState() const
{
	AniEvent* model = GetAniEvent();
	if (model == nullptr)
		return;
	const bool listens = _state == eStoryUnitStateType::Listen;
	if (listens)
		model->Dim(1); // takes the shine; the light follows
	else
		model->RestoreOriginalColor();
	for (const AttachObject* piece : AttachedPieces())
		piece->MultiplyShaderColor(1);
	// Comes last, because the calls above also set colours and could undo the listener's light.
	if (listens)
		DarkenAll();
}

bool StoryUnit::PlayOrIdle(eAnimation type) const
{
	AniEvent& model = *GetAniEvent();
	const sAniInfo* info = model.GetAniInfo(type);
	// The bearings for talk have empty hands. With a weapon in one they would point it anywhere.
	const bool fits = info != nullptr && model.HasAni(type) && (_showsWeapon != true || info->showWeapon);
	// Falls back to the idle clip if the model lacks the asked one, or if a weapon is shown and
	// the clip is not made for it. The result tells PlayInTurn whether there is a clip to wait
	// for.
	model.PlayAni(fits ? type : eAnimation::Idle01);
	if (_showsWeapon)
		model.VisibleWeapon(*_showsWeapon);
	return fits;
}

void StoryUnit::SetAnimation(eAnimation start, eAnimation end)
{
	if (start == eAnimation::None || GetAniEvent() == nullptr)
		return;
	Owner().SetActive(true);
	_animation.Start(PlayInTurn(start, end));
}

Task StoryUnit::PlayInTurn(eAnimation start, eAnimation end)
{
	const bool isPlaying = PlayOrIdle(start);
	if (end == eAnimation::None)
		co_return;
	const AniEvent& model = *GetAniEvent();
	// If the first clip did not fit, the wait is over immediately and the second follows. Waiting
	// for a clip that never started could hold it back for good.
	co_await Until([&] { return !isPlaying || model.IsAniPlaying(start, true) == eAniPlayingState::End; });
	PlayOrIdle(end);
}

void StoryUnit::SetFaceAninmation(eFaceAnimation type)
{
	Owner().SetActive(true);
	if (const AniEvent* model = GetAniEvent())
		model->PlayFaceAni(type);
}

void StoryUnit::SetFaceBlendShapes(std::string_view blendString, float time, Callback ended)
{
	Owner().SetActive(true);
	_face.Start(blendString, time, std::move(ended));
}

void StoryUnit::SetEmotionObj(std::string_view name, bool active, const Callback& ended) const
{
	// The prefix, in either case, keeps scripts from switching other parts of the figure: "Em_Sad"
	// passes, "Head" does not. The callback comes even after a failure, so the story goes on.
	if (Object* emotion = Owner().FindBelow(name); emotion != nullptr && name.size() > 2 && ToLower(name.substr(0, 2)) == "em")
		emotion->SetActive(active);
	else
		Log::Error("'" + Owner().Path() + "' has no emotion object '" + std::string(name) + "'.");
	Tell(ended);
}

void StoryUnit::SetWeapon(const std::vector<std::string>& paths, const std::vector<std::string>& boneNames, bool show)
{
	AniEvent* model = GetAniEvent();
	if (model == nullptr)
		return;
	Costume().SetWeaponAttachStoryUnit(paths, boneNames, show);
	model->Rebind();
	// Set before PlayOrIdle, which reads it: if the present clip does not suit a weapon that is
	// now shown, the unit changes to the idle clip.
	_showsWeapon = show;
	PlayOrIdle(model->curAniType());
}

static StoryUnit* Placed(StoryUnit* unit, const std::string& modelPath, Object* parent, Light* storyLight, float scale)
{
	if (unit == nullptr)
		return nullptr;
	if (parent == nullptr) // the story has closed during the load
	{
		unit->Owner().DestroyNow();
		return nullptr;
	}
	unit->Owner().SetParentLocally(parent);
	// The zero position is brief, as Init3DStoryUnit parks the unit right after; the rotation and
	// scale remain.
	unit->Owner().SetLocalPose(Vec3(0), Quat(), Vec3(scale));
	unit->Init3DStoryUnit(modelPath, storyLight);
	return unit;
}

StoryUnit* CreateStoryUnit(const std::string& modelPath, Object& parent, Light* storyLight, float defaultScale)
{
	StoryUnit* unit = CreateOwner<StoryUnit>(FigureSource(modelPath), eLayer::VisualNovel);
	return Placed(unit, modelPath, &parent, storyLight, defaultScale);
}

TaskOf<StoryUnit*> CreateStoryUnitAsync(std::string modelPath, Ref<Object> parent, Ref<Light> storyLight, float defaultScale)
{
	// The path is held by value and the objects as Refs, because the caller's own may be gone when
	// the load completes. Parent and light are looked up only after the wait, so Placed sees a
	// closed story as a null parent.
	StoryUnit* unit = co_await CreateOwnerAsync<StoryUnit>(FigureSource(modelPath), eLayer::VisualNovel);
	co_return Placed(unit, modelPath, parent.Get(), storyLight.Get(), defaultScale);
}
