/// Renders one character or boss into a texture, with a camera and a light of its own far below the scene.
///
///     RenderTargetChar& studio = RenderTargetChar::Instance();
///     studio.InitRenderTargetBoss(row);
///     kPicture->SetTexture(studio.Target());      // square, transparent around the figure
///     studio.DestroyUnit();                       // on closing; the camera rests without a model
#pragma once

#include "engine/render/Camera.h"
#include "engine/scene/Singleton.h"
#include "game/characters/model/DravixUnit.h"
#include "game/core/SceneParts.h"

struct RenderedUnit
{
	eAnimation awakeAnim = eAnimation::Idle01;
	float zoom = 0;        // 0: all of it, 1: the head
	bool ikEnable = false; // looks at the camera
	int weaponTID = 0;
	bool ignoreYAxis = false; // characters: yaw 0 instead of the display settings'
	bool forceRefresh = true; // bosses: places and restarts one that is shown already
};

class RenderTargetChar : public MonoSingleton<RenderTargetChar>, public LeavesScene
{
	COMPONENT(RenderTargetChar)

public:
	/// Puts camera, field of view and move threshold back to their start.
	void Init();
	/// Destroys the model and lets go of the texture; the next show call takes up work again.
	void Release();
	/// Also ends a running load.
	void DestroyUnit();

	/// The handles may be awaited or dropped. Rows must outlive their models.
	TaskHandle InitRenderTargetUnit(const UnitRow& row, const RenderedUnit& how = {});
	TaskHandle InitRenderTargetBoss(const BossRow& row, const RenderedUnit& how = {});
	DravixUnit* RenderUnit() const { return _unit.Get(); }
	const RenderTargetPtr& Target();

	// The model

	/// Idle01 if it lacks the animation.
	void ChangeAnimation(eAnimation type) const;
	void Rotate(float deltaX) const;
	void SetLookAtIK(bool enable) const;

	// The camera

	void SetZoomValue(float zoom);
	float GetZoomValue() const { return _zoomValue; }
	/// By metres along the way to the head.
	void ZoomBySpeed(float moveSpeed);
	void ZoomIn() { _zoom.Start(ZoomToEnd(1)); }
	void ZoomOut() { _zoom.Start(ZoomToEnd(-1)); }
	/// Up and down, once the zoom has reached the threshold.
	void MoveCameraByDelta(float deltaY) const;
	void SetMovePossibleZoomValue(float zoom) { _movePossibleZoomValue = zoom; }
	void InitMovePossibleZoomValue() { _movePossibleZoomValue = 0.5f; }
	void SetFov(float fov) const;
	void ResetFOV() const;

protected:
	void OnCreated() override;
	void OnDeactivated() override { _load.Cancel(); }
	void OnLeaveScene(eSceneType) override { Release(); }

private:
	struct Placement
	{
		Vec3 position{ 0 };
		float scale = 1;
		float yaw = 0;
	};

	TaskHandle Replace(std::string key, TaskOf<DravixUnit*> spawn, const RenderedUnit& how);
	Task Load(TaskOf<DravixUnit*> spawn, RenderedUnit how);
	void RefreshUnit(const RenderedUnit& how);
	Task ZoomToEnd(float direction);

	Ref<Camera> _camera;
	Ref<Light> _light;
	Ref<DravixUnit> _unit;
	std::string _shown; // kind, model and event name: the key for re-use
	Placement _placement;
	Vec3 _zoomEndPoint{ 0 };
	float _zoomValue = 0;
	float _movePossibleZoomValue = 0.5f;
	TaskSlot _load;
	TaskSlot _zoom;
};
