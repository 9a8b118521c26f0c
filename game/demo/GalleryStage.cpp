#include "game/demo/GalleryStage.h"

#include "engine/animation/AnimationController.h"
#include "engine/animation/SpringBones.h"
#include "engine/scene/World.h"
#include "game/characters/Spawn.h"
#include "game/services/SoundManager.h"

#include <cmath>

static constexpr float kRest = 0.8f;

DravixUnit* GalleryStage::Unit() const { return kFigure->FindInTree<DravixUnit>(true); }

FigureView& GalleryStage::Figure() const
{
	return Unit() != nullptr ? *Unit()->Owner().FindInTree<FigureView>(true) : kFigure->GetOrAdd<FigureView>();
}

void GalleryStage::ShowFigure(const std::string& name)
{
	SoundManager::Instance().Init(); // no title has done so
	if (DravixUnit* old = Unit())
		old->Owner().DestroyNow();
	// Pupils have the numbers from 101 on, and they alone hold weapons.
	const std::string weapon = name.starts_with('1') ? "prf_weapon_" + name.substr(0, 3) + "_01" : "";
	_row = { .Model = name + "/" + name, .AniEvent = name, .Weapon = weapon };
	if (DravixUnit* unit = CreateDravixUnit(_row, 0, true))
	{
		unit->Owner().SetParentLocally(kFigure);
		unit->Owner().FindInTree<ShadowProjector>(true)->SetEnabled(false); // the sun casts one here
		unit->GetAniEvent()->playsSoundsInLobby = true;
		unit->GetAniEvent()->PlayAni(eAnimation::Idle01, { .crossFade = false });
	}
	if (AnimationController* controller = Controller())
		controller->Show();
	const float ground = Owner().Position().y;
	const Bounds body = Figure().Body();
	_height = std::max(body.highest.y - ground, 0.5f);
	_wholeSize = std::max(_height * 1.42f, body.Size().x * 1.7f);
	// Some are nothing but a face, and as broad as they are high.
	const bool hasHead = Figure().figure && body.Size().x < _height * 0.9f;
	const Object* head = hasHead ? Figure().figure->FindBelow("Bip001 Head") : nullptr;
	_faceHeight = head != nullptr ? head->Position().y - ground + _height * 0.03f : _height * 0.5f;
	_faceSize = _height * (head != nullptr ? 0.5f : 1.1f);
	_rest = 0;
}

void GalleryStage::Play(const std::string& state)
{
	_state = state;
	_rest = 0;
	if (const DravixUnit* unit = Unit())
		unit->GetAniEvent()->PlayAni(EnumFromName<eAnimation>(state));
	SetSpeed(_speed);
}

void GalleryStage::SetSpeed(float speed)
{
	_speed = speed;
	if (const DravixUnit* unit = Unit())
		unit->GetAniEvent()->SetAniSpeed(speed);
}

void GalleryStage::Settle()
{
	_shownTurn = _turn;
	_shownZoom = _zoom;
	kFigure->SetLocalEuler({ 0, _turn, 0 });
	for (SpringBones* hair : kFigure->FindAllInTree<SpringBones>())
		hair->Reset();
}

void GalleryStage::OnFrame()
{
	const AnimationController* controller = Controller();
	if (controller == nullptr || controller->Next())
		return;
	const AnimationController::StateInfo now = controller->Current();
	const bool isOver = now.clip && !now.clip->loops && now.normalizedTime >= 1;
	_rest = isOver ? _rest + GetWorld().FrameTime() : 0;
	if (_rest > kRest)
		Play(_state.empty() ? now.name : _state);
}

void GalleryStage::OnLateFrame()
{
	const float share = 1 - std::exp(-12 * GetWorld().RealFrameTime());
	_shownTurn += (_turn - _shownTurn) * share;
	_shownZoom += (_zoom - _shownZoom) * share;
	kFigure->SetLocalEuler({ 0, _shownTurn, 0 });

	const float seen = Blend(_wholeSize, _faceSize, _shownZoom);
	const Vec3 target = Owner().Position() + Vec3(0, Blend(_height * 0.5f, _faceHeight, _shownZoom), 0);
	const Vec3 aside = AxisAngle(kUp, sideView) * kForward;
	const Vec3 place = target + (aside + Vec3(0, 0.1f * (1 - _shownZoom), 0)) * (seen * 2.2f);
	kEye->SetPosition(place);
	kEye->LookAt(target);
}

void GalleryHandle::OnDrag(const UITouch& touch)
{
	if (GalleryStage* stage = GetWorld().FindFirst<GalleryStage>())
		stage->Turn(-touch.delta.x * 0.5f);
}

bool GalleryHandle::OnWheel(const Vec2& notches)
{
	if (GalleryStage* stage = GetWorld().FindFirst<GalleryStage>())
		stage->SetZoom(stage->Zoom() + notches.y * 0.15f);
	return true;
}
