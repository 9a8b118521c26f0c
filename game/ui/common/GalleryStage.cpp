/*
 * Shows a figure to a camera fitted to its height. ShowFigure loads and measures it, Play starts a
 * state, OnFrame repeats one that has ended, and OnLateFrame eases turn and zoom and places the
 * camera. GalleryHandle turns drags and wheel steps into turn and zoom.
 */
#include "game/ui/common/GalleryStage.h"

#include "engine/animation/AnimationController.h"
#include "engine/scene/World.h"

#include <cmath>

static constexpr float kRest = 0.8f;

void GalleryStage::ShowFigure(const std::string& name)
{
	kFigure->SetModel("Model/" + name + ".model");
	if (AnimationController* controller = Controller())
		controller->Show();
	// At least 0.5, because the camera's distance is a multiple of it and must not become zero.
	_height = std::max(kFigure->Body().highest.y - kFigure->Owner().Position().y, 0.5f);
	_rest = 0;
}

void GalleryStage::Play(const std::string& state)
{
	_state = state;
	_rest = 0;
	if (AnimationController* controller = Controller())
		controller->CrossFadeInSeconds(state, 0.12f);
}

void GalleryStage::OnFrame()
{
	const AnimationController* controller = Controller();
	if (controller == nullptr || controller->Next())
		return;
	const AnimationController::StateInfo now = controller->Current();
	const bool isOver = now.clip && !now.clip->loops && now.normalizedTime >= 1;
	// A clip that does not loop rests at its end for over 0.8 seconds before it plays again;
	// anything else sets the count back.
	_rest = isOver ? _rest + GetWorld().FrameTime() : 0;
	if (_rest > kRest)
		Play(_state.empty() ? now.name : _state);
}

void GalleryStage::OnLateFrame()
{
	// The share depends on the frame time, so the easing looks alike at any frame rate: at 1/60
	// second it covers about 18% of the remaining way.
	const float share = 1 - std::exp(-12 * GetWorld().RealFrameTime());
	_shownTurn += (_turn - _shownTurn) * share;
	_shownZoom += (_zoom - _shownZoom) * share;
	kFigure->Owner().SetLocalEuler({ 0, _shownTurn, 0 });

	// All of it fills three quarters of the picture; of the face one sees the shoulders, too.
	const float seen = Blend(_height * 1.42f, _height * 0.5f, _shownZoom);
	const Vec3 target = Owner().Position() + Vec3(0, _height * Blend(0.5f, 0.8f, _shownZoom), 0);
	const Vec3 aside = AxisAngle(kUp, sideView) * kForward;
	// For height 2, zoom 0 looks at height 1 from about 6.3 away, and zoom 1 at height 1.6 from
	// 2.2.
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
