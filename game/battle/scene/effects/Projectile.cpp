/*
 * Carries a shot from its launch point to an aim that is fixed at launch, and reports the hit
 * once. ProjectileFire stores the callback, places the body and starts Fly, which runs the flight
 * of the configured type and then hides the body and the hit effect. A flight measures itself with
 * Advance and announces its start, its end or both to OnHit, which reacts to the configured timing
 * alone. ShowHit at the end of Fly delivers a callback that is still waiting. A small registry of
 * projectiles in flight and a particle warm-up follow.
 */
#include "game/battle/scene/effects/Projectile.h"

#include "engine/core/Log.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "game/base/Application.h"
#include "game/base/Utility.h"
#include "game/battle/scene/effects/EffectPoints.h"
#include "game/characters/events/EffectPlayback.h"
#include "game/characters/model/DravixUnit.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"

/// Arcs and paths end here: the smoothstep would let them creep over the last bit.
static constexpr float kArrival = 0.95f;
static constexpr unsigned kProjectileLightLayer = 2;

static float Smoothstep(float x)
{
	const float c = Clamp01(x);
	return c * c * (3 - 2 * c);
}

// A cubic Bezier curve made by repeated blending, with its control points straight above the two
// ends. Between level ends it peaks at three quarters of the height: with both at y 0, height 4
// and t 0.5, the blends give 2 and 4, then 3.
static Vec3 ArcPoint(const Vec3& from, const Vec3& to, float height, float t)
{
	const Vec3 first = from + kUp * height, second = to + kUp * height;
	const Vec3 middle = Blend(first, second, t);
	return Blend(Blend(Blend(from, first, t), middle, t), Blend(middle, Blend(second, to, t), t), t);
}

static void Face(Object& object, const Vec3& direction)
{
	if (glm::length(direction) > EPSILON)
		object.SetForward(direction);
}

static void Show(const Ref<Object>& object, bool show)
{
	if (object)
		object->SetActive(show);
}

static AudioClipPtr LoadSound(const std::string& address)
{
	if (address.empty())
		return nullptr;
	AudioClipPtr clip = ResourceMgr::Instance().LoadAsset<AudioClip>(address, Application::Instance().ResType());
	if (!clip)
		Log::Error("There is no sound '" + address + "' for a projectile.");
	return clip;
}

// Firing ----------------------------------------------------------------------------------------------------------------

void Projectile::OnCreated()
{
	_fireClip = LoadSound(fxSndFire);
	_hitClip = LoadSound(fxSndHit);
	if (BoxCollider* collider = main ? main->Find<BoxCollider>() : nullptr)
		collider->SetEnabled(false);
	Init();
}

// Runs at creation, so that a pooled instance waits hidden, and again at each firing to clear what
// the last one left: the time, an early end and the trail.
void Projectile::Init()
{
	_endUpdate = false;
	_time = 0;
	Hide();
	Show(mainAnyParticle, false);
	Show(IgnoreHitEffObj, false);
	if (child)
		child->Hide();
}

void Projectile::ProjectileFire(
	DravixUnit& sender, DravixUnit& target, const sProjectileInfo& info, std::function<void()> showHit)
{
	// Stored before the check of the body, so that a projectile without one still reports its hit,
	// at once.
	_showHit = std::move(showHit);
	if (!main)
		return ShowHit();
	_sender = &sender;
	_receiver = &target;
	_addedRotation = info.addedRotation;
	ChangeLayer(Owner(), sender.Owner().Layer());

	const Object* bone = EqualsIgnoreCase(info.boneName, "none") ? nullptr : sender.GetBoneByName(info.boneName);
	_rootPos = bone != nullptr ? bone->Position() + sender.Owner().Rotation() * info.addedPosition
							   : sender.Owner().Position() + info.addedPosition;
	Init();
	Owner().SetLocalPose(_rootPos, Quat(), Owner().LocalScale());
	main->SetLocalPosition(Vec3(0));
	main->SetRotation(FromEuler((bone != nullptr ? ToEuler(bone->Rotation()) : Vec3(0)) + _addedRotation));
	StartEffect(*main);
	if (mainAnyParticle)
		StartEffect(*mainAnyParticle);
	if (AnimationController* animator = main->FindInTree<AnimationController>(true); animator != nullptr && moveAnimFlag)
		animator->Play(EnumName(moveAnimType));
	if (_fireClip)
		SoundManager::Instance().PlaySnd(eSndType::SE, _fireClip, fxSndFireMixerType, volume);
	_flight.Start(Fly()); // ends the tail of an earlier firing, which would hide this one
}

Vec3 Projectile::AimPoint() const
{
	if (moveTarget == eAniEvent_TargetEffectType::Enemy_Center)
		return SideCenterOf(*_receiver);
	const bool atHead = moveTarget == eAniEvent_TargetEffectType::Head;
	// The enumerator's name doubles as the anchor's name, so renaming one breaks the lookup and
	// sends the shot to the receiver's own position.
	return (atHead ? HeadOf(*_receiver) : PointOn(*_receiver, EnumName(moveTarget))).value_or(_receiver->Owner().Position());
}

// Flights ---------------------------------------------------------------------------------------------------------------

float Projectile::Advance(float length)
{
	// A frame without time adds nothing, so even a length of 0 waits for the first running frame
	// and is then over at once. With a length of 0.25, a frame of 0.05 seconds adds 0.2. Each call
	// adds, so a flight must call it once a frame.
	if (const float seconds = GetWorld().FrameTime(); seconds > 0)
		_time += length > 0 ? seconds / length : 1;
	return _time;
}

Task Projectile::Fly()
{
	const Vec3 aim = AimPoint();
	switch (type)
	{
	case eProjectileType::Forward:
		co_await UpdateForward(aim);
		break;
	case eProjectileType::Liner:
		co_await UpdateLiner(aim);
		break;
	case eProjectileType::Parabola:
		co_await UpdateParabola(aim);
		break;
	case eProjectileType::Bezier:
		co_await UpdateBezier(aim);
		break;
	}
	main->SetActive(false);
	if (mainAnyParticle)
		for (ParticleSystem* trail : mainAnyParticle->FindAllInTree<ParticleSystem>())
			trail->Stop(false);
	// Does nothing if OnHit has delivered the callback. It matters where the flight did not
	// announce the configured timing, such as a Liner set to Start.
	ShowHit();
	if (delayedHide > 0)
		co_await Seconds(delayedHide);
	Hide();
}

Task Projectile::UpdateForward(Vec3 aim)
{
	if (reverseMove)
		std::swap(_rootPos, aim);
	const auto pointAt = [&](float share) {
		return curveFlag ? Blend(_rootPos, aim, animationCurve.At(share)) : Ease(ease, _rootPos, aim, share);
	};
	Owner().SetPosition(_rootPos);
	main->SetLocalRotation(Quat());
	if (!LookAtTarget)
	{
		Face(*main, aim - _rootPos);
		main->SetRotation(main->Rotation() * FromEuler(_addedRotation));
	}
	OnHit(eHitTimingType::Start);

	while (!_endUpdate)
	{
		// The step that reaches 1 still places the object at the end and waits a frame, so the
		// arrival is drawn before the hit.
		const float time = Advance(duration);
		_endUpdate = time >= 1;
		Owner().SetPosition(pointAt(curveFlag ? Smoothstep(time) : Clamp01(time)));
		if (LookAtTarget)
			Face(Owner(), aim - Owner().Position());
		co_await NextFrame();
	}

	if (IgnoreHitPlay)
	{
		// The hit comes first, while the body is at the target. With IgnoreHitType Move the body
		// then goes on by the last tenth of its path in each running frame: 1 unit if a Linear
		// path is 10 long.
		OnHit(eHitTimingType::End);
		co_await PassThrough(pointAt(1) - pointAt(0.9f));
	}
	if (moveAnimFlag)
		co_await AnimHide();
	if (moveAnimFlag || !IgnoreHitPlay)
		OnHit(eHitTimingType::End);
}

Task Projectile::PassThrough(Vec3 step)
{
	// Counts a phase of its own: after a full flight _time is 1 or more and would end this loop at
	// once. The body moves on alone, while the owner stays at the end of the path.
	for (_time = 0; Advance(IgnoreHitHideDelay) < 1;)
	{
		if (IgnoreHitType == eIgnoreHitType::Move && GetWorld().FrameTime() > 0)
			main->SetPosition(main->Position() + step);
		co_await NextFrame();
	}
	if (IgnoreHitEffObj)
	{
		IgnoreHitEffObj->SetPosition(main->Position());
		StartEffect(*IgnoreHitEffObj);
	}
}

Task Projectile::AnimHide()
{
	AnimationController* animator = main->FindInTree<AnimationController>(true);
	if (hitAnimType == eAnimation::None || animator == nullptr)
		co_return;
	const ClipPtr clip = animator->Current().clip;
	const bool isHitClip = clip && clip->name.find(ToLower(EnumName(hitAnimType))) != std::string::npos;
	animator->Play(EnumName(hitAnimType), 0, 0.5f);
	co_await Seconds(isHitClip ? clip->length : 0.5f);
}

Task Projectile::UpdateLiner(Vec3 aim)
{
	// Without rotation the local points of the line equal world offsets. A beam from (0, 1, 0) to
	// an aim at (0, 1, 8) runs from the owner, which sits at the aim, back to (0, 0, -8).
	main->SetRotation(Quat());
	Owner().SetPosition(aim);
	for (LineRenderer* line : main->FindAllInTree<LineRenderer>(true))
	{
		line->inWorld = false;
		line->points = { Vec3(0), _rootPos - aim };
	}
	OnHit(eHitTimingType::End);
	while (!_endUpdate)
	{
		_endUpdate = Advance(duration) >= 1;
		co_await NextFrame();
	}
}

Task Projectile::UpdateParabola(Vec3 aim)
{
	main->SetLocalRotation(Quat());
	OnHit(eHitTimingType::Start);
	// The smoothstep passes 0.95 at about 0.865 of the duration, so a flight of 1 second hits
	// after some 0.87 seconds. The curve shapes the position alone, not the moment of arrival.
	for (float t = Smoothstep(Advance(duration)); t < kArrival && !_endUpdate; t = Smoothstep(Advance(duration)))
	{
		const Vec3 next = ArcPoint(_rootPos, aim, height, animationCurve.At(t));
		// Has to precede the move, since the heading is the way from the old point to the next.
		Face(Owner(), next - Owner().Position());
		Owner().SetPosition(next);
		co_await NextFrame();
	}
	OnHit(eHitTimingType::End);
}

Task Projectile::UpdateBezier(Vec3 aim)
{
	if (BezierPoints)
	{
		// Only x and z come from the side's center; the height stays that of the path's end.
		if (moveTarget == eAniEvent_TargetEffectType::Enemy_Center)
			aim.y = BezierPoints->PositionAt(1).y;
		main->SetLocalRotation(Quat());
		Face(Owner(), aim - _rootPos);
		OnHit(eHitTimingType::Start);
		for (float t = Smoothstep(Advance(duration)); t < kArrival && !_endUpdate; t = Smoothstep(Advance(duration)))
		{
			BezierPoints->SetEnd(aim);
			for (Object* flying : { main.Get(), mainAnyParticle.Get() })
				if (flying != nullptr)
				{
					flying->SetPosition(BezierPoints->PositionAt(t));
					flying->SetRotation(BezierPoints->RotationAt(t));
				}
			co_await NextFrame();
		}
	}
	OnHit(eHitTimingType::End);
}

// The hit ---------------------------------------------------------------------------------------------------------------

Vec3 Projectile::HitPoint() const
{
	// Stands in for a missing anchor. It is the aim for a Liner, but still the launch point for a
	// Bezier, whose flight moves the parts and not the owner.
	const Vec3 here = Owner().Position();
	if (!_sender || !_receiver)
		return here;
	using enum eAniEvent_TargetEffectType;
	switch (hitType)
	{
	case HitPos:
		return PointOn(*_receiver, "HitPos").value_or(here);
	case HpBar:
		return PointOn(*_receiver, "HpBar").value_or(here);
	case Ground:
		return _receiver->Owner().Position();
	case Head:
		return HeadOf(*_receiver).value_or(here);
	case Sender_HitPos:
		return PointOn(*_sender, "HitPos").value_or(here);
	case Sender_HpBar:
		return PointOn(*_sender, "HpBar").value_or(here);
	case Sender_Ground:
		return _sender->Owner().Position();
	case NONE:
	case Enemy_Center:
	case _Sender_Start_:
	case _Enemy_Start:
		break;
	}
	return here;
}

void Projectile::OnHit(eHitTimingType timing)
{
	if (timing != hitTimingType)
		return;
	if (psHit)
	{
		// From here IsActivate no longer counts the body as flying, even if it moves on after a
		// hit at Start.
		_hit = true;
		psHit->SetPosition(HitPoint());
		if (followRot)
			psHit->SetLocalRotation(main->LocalRotation());
		else
			psHit->SetRotation(FromEuler(_addedRotation));
		StartEffect(*psHit);
		// The timer of an earlier hit would otherwise cut this effect short.
		_hitEffectStop.Stop();
		_hitEffectStop = GetWorld().Get<EffectTimers>().RegisterStopEffByDuration(*psHit, nullptr, delayedHide);
	}
	if (_hitClip)
		SoundManager::Instance().PlaySnd(eSndType::SE, _hitClip, fxSndHitMixerType, volumeHit);
	ShowHit();
}

void Projectile::ShowHit()
{
	// Emptied before the call, so a second hit, or one from inside the callback, runs nothing.
	if (const std::function<void()> showHit = std::exchange(_showHit, nullptr))
		showHit();
}

// Leaves the trail alone, so that its last particles can fade; Init hides it before the next
// firing.
void Projectile::Hide()
{
	_hitEffectStop.Stop();
	Show(main, false);
	Show(psHit, false);
	_hit = false;
}

bool Projectile::IsActivate() const { return (main && main->IsActiveSelf() && !_hit) || (child && child->IsActivate()); }

bool Projectile::IsActiveCheck() const { return IsActivate() || (psHit && psHit->IsActiveSelf()); }

// Variants --------------------------------------------------------------------------------------------------------------

void Projectile::SetProjectileAtkAttr(EProjectileAtkAttr attribute)
{
	ProjectileAtkAttr = attribute;
	if (child)
		child->SetProjectileAtkAttr(attribute);
}

void Projectile::InitWeaponProjectile(std::string_view bundle, const std::string& stem)
{
	if (!weaponProjectile || !main)
		return;
	const std::string path = WeaponPath(bundle, stem, weaponModelType);
	const std::string found = FindModelTemplate(path, !UsesFullModels());
	StartTask(LoadWeaponProjectile(found.empty() ? path : found));
}

Task Projectile::LoadWeaponProjectile(std::string address)
{
	Object* weapon = co_await ResourceMgr::Instance().CreateAssetAsync(address, Application::Instance().ResType(), main);
	if (weapon == nullptr)
	{
		Log::Error("There is no weapon '" + address + "' for a projectile.");
		co_return;
	}
	weapon->SetLocalPose(Vec3(0), Quat(), weapon->LocalScale());
	if (AttachObject* piece = weapon->Find<AttachObject>())
		piece->Prepare();
	// Done after the weapon has been hung on, so that its renderers get the layer too.
	for (Drawable* renderer : Owner().FindAllInTree<Drawable>(true))
		renderer->lightLayers = kProjectileLightLayer;
}

// A projectile that is not flying is left out. Entries stay after landing until RemoveProjectile,
// and one added twice is listed twice.
void ProjectileMgr::AddActiveProjectile(Projectile& projectile)
{
	if (projectile.IsActivate())
		mListActiveProjectile.push_back(&projectile);
}

void ProjectileMgr::RemoveProjectile(const Projectile& projectile)
{
	std::erase_if(mListActiveProjectile, [&](const Ref<Projectile>& listed) { return listed.Get() == &projectile; });
}

Projectile* ProjectileMgr::FindProjectileOrNull(Projectile& projectile) const
{
	return std::ranges::count(mListActiveProjectile, &projectile, &Ref<Projectile>::Get) > 0 ? &projectile : nullptr;
}

std::vector<Projectile*> ProjectileMgr::GetProjectile(const Vec3& comparePos, float distance) const
{
	std::vector<Projectile*> near;
	for (const Ref<Projectile>& listed : mListActiveProjectile)
		if (listed && glm::distance(listed->Owner().Position(), comparePos) <= distance)
			near.push_back(listed.Get());
	return near;
}

void ProjectileParticle::OnCreated()
{
	if (ParticleSystem* first = Owner().FindInTree<ParticleSystem>(true))
		first->Simulate(0, true, false);
}
