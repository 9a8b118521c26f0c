/*
 * Films one character or boss in a studio away from the scene and draws it into a texture. A
 * request stores the placement, then refreshes the model already shown or destroys it and loads
 * another; RefreshUnit poses the model, aims the zoom at its head and switches the camera on. The
 * zoom slides the camera along a line between a fixed start and that end point. Light and camera
 * are made in OnCreated, and the other calls depend on them.
 */
#include "game/characters/stage/RenderTargetChar.h"

#include "engine/render/Renderer.h"
#include "game/characters/Spawn.h"
#include "game/characters/stage/StageParts.h"
#include "game/core/AppMgr.h"
#include "game/state/GameInfo.h"

static constexpr Vec3 kStudioPlace{ 0, -200, 0 };
static constexpr Vec3 kCameraStart{ 0, 0.3f, -3.4f };
static constexpr Vec3 kZoomPreset{ 0, 0.04f, -0.8f }; // the camera at full zoom, from the head
static constexpr float kMoveMin = -0.6f;
static constexpr float kFieldOfView = 41.5f;
static constexpr float kZoomSpeed = 10; // metres a second
static constexpr float kTurnSpeed = 10;
static constexpr float kMoveSpeed = 0.05f;
static constexpr int kTextureSize = 768;

void RenderTargetChar::OnCreated()
{
	MonoSingleton::OnCreated();
	if (IsDuplicate())
		return;
	KeepAcrossScenes();
	Owner().SetLocalPosition(kStudioPlace);
	_light = Owner().AddChild("Light").Add<Light>();
	_light->Owner().SetLocalEuler({ 35, 25, 0 });
	_light->lightLayers = 1u << kRenderTargetLightLayer;
	_light->cullingMask = MaskOf(eLayer::RenderTarget);
	_camera = Owner().AddChild("Camera").Add<Camera>();
	_camera->cullingMask = MaskOf(eLayer::RenderTarget);
	_camera->clearMode = eClearMode::Color;
	_camera->background = { 0, 0, 0, 0 };
	_camera->farClip = 20;
	_camera->order = -10;
	_camera->SetEnabled(false);
	Init();
}

void RenderTargetChar::Init()
{
	SetZoomValue(0);
	ResetFOV();
	InitMovePossibleZoomValue();
}

void RenderTargetChar::Release()
{
	DestroyUnit();
	// The next call of Target makes a new texture.
	_camera->SetTarget(nullptr);
}

const RenderTargetPtr& RenderTargetChar::Target()
{
	if (_camera->Target() == nullptr)
		_camera->SetTarget(std::make_shared<RenderTarget>(kTextureSize, kTextureSize));
	return _camera->Target();
}

void RenderTargetChar::DestroyUnit()
{
	// Cancelled first, so that a load under way cannot bring in a model after this call.
	_load.Cancel();
	_zoom.Cancel();
	if (_unit)
		_unit->Owner().DestroyNow();
	_camera->SetEnabled(false);
	if (_camera->Target() != nullptr) // or it would show the old model until the next one has loaded
		GetWorld().Get<Renderer>().Clear(*_camera->Target());
}

TaskHandle RenderTargetChar::InitRenderTargetUnit(const UnitRow& row, const RenderedUnit& how)
{
	// The row's own placement serves when the display settings do not list the model.
	_placement = { { 0, row.Height, 0 }, row.Scale, 0 };
	if (const cLobbyUnitInfo* info = GameInfo::Instance().LobbyUnitInfo.FindUnit(row.AniEvent))
		_placement = { { info->PosX, info->Height, 0 }, info->Scale, how.ignoreYAxis ? 0 : info->YAxis };
	std::string key = "unit " + row.Model.Str() + " " + row.AniEvent.Str();
	if (!_unit || key != _shown)
		return Replace(std::move(key), CreateDravixUnitAsync(row, how.weaponTID, false), how);
	_unit->ChangeWeapon(row, how.weaponTID);
	RefreshUnit(how);
	return {};
}

TaskHandle RenderTargetChar::InitRenderTargetBoss(const BossRow& row, const RenderedUnit& how)
{
	_placement = { { 0, row.Height, 0 }, row.Scale, row.Rot };
	// A boss keeps the scale of its row unless that is 0, while position and yaw come from the
	// settings.
	if (const cLobbyUnitInfo* info = GameInfo::Instance().EquipmentUnitInfo.FindBoss(row.AniEvent))
		_placement = { { info->PosX, info->Height, 0 }, row.Scale != 0 ? row.Scale : info->Scale, info->YAxis };
	std::string key = "boss " + row.Model.Str() + " " + row.AniEvent.Str();
	if (!_unit || key != _shown)
		return Replace(std::move(key), CreateDravixUnitAsync(row), how);
	if (how.forceRefresh)
		RefreshUnit(how);
	return {};
}

TaskHandle RenderTargetChar::Replace(std::string key, TaskOf<DravixUnit*> spawn, const RenderedUnit& how)
{
	DestroyUnit();
	_shown = std::move(key);
	return _load.Start(Load(std::move(spawn), how));
}

// Takes the options by value, since the caller's may be gone once the load has finished.
Task RenderTargetChar::Load(TaskOf<DravixUnit*> spawn, RenderedUnit how)
{
	_unit = co_await std::move(spawn);
	if (_unit)
		RefreshUnit(how);
}

void RenderTargetChar::RefreshUnit(const RenderedUnit& how)
{
	Object& object = _unit->Owner();
	object.SetParentLocally(&Owner());
	object.SetLocalPose(_placement.position, AxisAngle(kUp, _placement.yaw), Vec3(_placement.scale));
	ChangeLayer(object, eLayer::RenderTarget);
	_unit->SetRenderingLight(kRenderTargetLightLayer);
	_unit->SetSDFLight(_light.Get());
	ChangeAnimation(how.awakeAnim);
	// Measured after the pose and animation are set, and before SetZoomValue, which blends towards
	// this point. The head comes second and wins over the neck; with neither bone the earlier end
	// point stays.
	for (const char* name : { "Bip001 Neck", "Bip001 Head" }) // the last that it has
		if (const Object* bone = _unit->GetBoneByName(name))
			_zoomEndPoint = Owner().ToLocal(bone->Position()) + kZoomPreset;
	SetLookAtIK(how.ikEnable);
	SetZoomValue(how.zoom);
	// A delta of 0 moves nothing by itself, but brings the height within its limits if the zoom
	// permits moving.
	MoveCameraByDelta(0);
	// Makes sure a texture is attached before the camera is enabled.
	Target();
	_camera->SetEnabled(true);
}

void RenderTargetChar::ChangeAnimation(eAnimation type) const
{
	if (AniEvent* model = _unit ? _unit->GetAniEvent() : nullptr)
		model->PlayAni(model->HasAni(type) ? type : eAnimation::Idle01, { .crossFade = false });
}

void RenderTargetChar::Rotate(float deltaX) const
{
	if (_unit)
		_unit->Owner().Turn(kUp, GetWorld().FrameTime() * deltaX * kTurnSpeed);
}

void RenderTargetChar::SetLookAtIK(bool enable) const
{
	if (AniEvent* model = _unit ? _unit->GetAniEvent() : nullptr)
		model->SetLookAtIK(enable, &_camera->Owner());
}

void RenderTargetChar::SetZoomValue(float zoom)
{
	_zoomValue = zoom;
	_camera->Owner().SetLocalPosition(Blend(kCameraStart, _zoomEndPoint, zoom));
}

void RenderTargetChar::ZoomBySpeed(float moveSpeed)
{
	if (moveSpeed == 0 || !_unit)
		return;
	Object& eye = _camera->Owner();
	const Vec3 goal = moveSpeed > 0 ? _zoomEndPoint : kCameraStart;
	const Vec3 way = goal - eye.LocalPosition();
	// A step at least as long as the remaining way lands exactly on the goal instead of
	// overshooting.
	eye.SetLocalPosition(
		glm::length(way) <= std::abs(moveSpeed) ? goal : eye.LocalPosition() + Normalized(way) * std::abs(moveSpeed));
	_zoomValue = glm::distance(kCameraStart, eye.LocalPosition()) / glm::distance(kCameraStart, _zoomEndPoint);
}

Task RenderTargetChar::ZoomToEnd(float direction)
{
	// Ends because the last step lands on the goal, which makes the value exactly 1 or 0. It also
	// stops when the model is gone.
	while (_unit && (direction > 0 ? _zoomValue < 1 : _zoomValue > 0))
	{
		ZoomBySpeed(direction * kZoomSpeed * GetWorld().FrameTime());
		co_await NextFrame();
	}
}

void RenderTargetChar::MoveCameraByDelta(float deltaY) const
{
	if (!_unit || _zoomValue < _movePossibleZoomValue)
		return;
	Vec3 place = _camera->Owner().LocalPosition();
	// The upper limit is at least the start height of 0.3, so it stays above the lower one of
	// -0.6.
	place.y = std::clamp(place.y + World::kFixedStep * deltaY * kMoveSpeed, kMoveMin, std::max(_zoomEndPoint.y, kCameraStart.y));
	_camera->Owner().SetLocalPosition(place);
}

void RenderTargetChar::SetFov(float fov) const
{
	const AppMgr* app = AppMgr::Find();
	// A ratio of 1.2 gives a factor of 0.8, turning 41.5 degrees into 33.2. Ratios below 1 count
	// as 1 and do not widen the view.
	_camera->fieldOfView = fov * (2 - (app != nullptr ? std::max(app->FieldOfViewRatio, 1.0f) : 1));
}

void RenderTargetChar::ResetFOV() const { _camera->fieldOfView = kFieldOfView; }
