/// Carries the battle's camera rig, or any object, along cubic Bézier segments, blending rotation and field of view.
/// It goes by real time, whatever the battle speed and the frame rate.
#pragma once

#include "engine/core/Curve.h"
#include "engine/scene/Object.h"
#include "schema/AnimationEnums.h"

#include <functional>

class DravixCamera;

/// In the space of the path's object. The curves ease the segment that starts here.
struct DravixPoint
{
	FIELDS(DravixPoint, Pos, Rot, HandlePrev, HandleNext, PosCurveType, PosCurve, RotCurveType, RotCurve, FOV)

	Vec3 Pos{ 0 };
	Vec3 Rot{ 0 }; // Euler degrees
	Vec3 HandlePrev{ 0, 0, -1 };
	Vec3 HandleNext{ 0, 0, 1 };
	eDravix_CurveType PosCurveType = eDravix_CurveType::EaseInAndOut;
	Curve PosCurve = {}; // for Custom
	eDravix_CurveType RotCurveType = eDravix_CurveType::EaseInAndOut;
	Curve RotCurve = {};
	float FOV = 60; // before the screen's ratio
};

class DravixCameraPath : public Component
{
public:
	FIELDS(DravixCameraPath, SelectObj, LookAtTarget, LookAtTargetTrans, PlayOnAwake, PlayOnAwakeDuration, PointList, Loop,
		AfterLoop)

	using PoseListener = std::function<void(const Vec3& position, const Quat& rotation, float fov)>;

	/// Without this call the path moves SelectObj.
	void Init(DravixCamera& rig, PoseListener onRoundPose);
	void AddPoint(const DravixPoint& point) { PointList.push_back(point); }
	void ClearPoint() { PointList.clear(); }

	/// From the first point.
	void PlayPath(float duration);
	/// Puts the rig's top view at the end of the first segment.
	void SetPath() const;
	/// Places the camera at the current point and time.
	void RefreshTransform() const;
	void StopPath();
	void PausePath();
	void ResumePath();
	bool IsPause() const { return _pause; }
	bool IsPlaying() const { return _playing; }
	int GetCurPoint() const { return _curPointIndex; }
	void SetCurPoint(int index) { _curPointIndex = index; }
	float GetCurTimeInPoint() const { return _curTimeInPoint; }
	void SetCurTimeinPoint(float time) { _curTimeInPoint = time; }

	// On the segment that starts at `index`, at a share of its time. In world space.
	Vec3 GetBezierPosition(int index, float share) const;
	Quat GetLerpRotation(int index, float share) const;
	float GetLerpFOV(int index, float share) const;
	int GetNextIndex(int index) const { return (index + 1) % static_cast<int>(PointList.size()); }

	Ref<Object> SelectObj;
	bool LookAtTarget = false;
	Ref<Object> LookAtTargetTrans;
	bool PlayOnAwake = false;
	float PlayOnAwakeDuration = 10;
	std::vector<DravixPoint> PointList;
	bool Loop = false; // adds a segment from the last point back to the first
	eDravix_AfterLoop AfterLoop = eDravix_AfterLoop::Continue;

private:
	const DravixPoint& Point(int index) const { return PointList.at(static_cast<size_t>(index)); }
	Quat Orientation(int index, float share) const;
	void Place(int index, float share) const;
	void RecordRoundPose(int index, float share) const;
	/// False at the path's end.
	bool EndSegment();
	Task Follow(float duration);

	Ref<Component> _rig;
	PoseListener _onRoundPose;
	int _curPointIndex = 0;
	float _curTimeInPoint = 0;
	bool _pause = false;
	bool _playing = false;
	TaskSlot _follow;
};
