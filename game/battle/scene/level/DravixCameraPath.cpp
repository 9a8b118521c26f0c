/*
 * Flies the camera rig, or SelectObj when no rig is bound, along a list of points. PlayPath starts
 * the task Follow, which in each frame ends the segments that are due through EndSegment, adds the
 * frame's time and has Place set the camera. The point index and the time within the segment are
 * the state these methods share, and callers can set both. Each pose of the flight also goes to
 * the listener given to Init.
 */
#include "game/battle/scene/level/DravixCameraPath.h"

#include "game/characters/camera/DravixCamera.h"
#include "game/core/AppMgr.h"

static constexpr float kShortestPath = 0.001f;
static constexpr float kSnapSeconds = 0.1f;            // a segment is left so long before its end
static constexpr float kPace = World::kFixedStep * 60; // durations were tuned at one fixed step a frame, 60 frames a second
static constexpr float kLongestStep = 1.0f / 3;        // so that a hitch does not swallow the flight

static float Eased(eDravix_CurveType type, const Curve& custom, float share)
{
	// Only the built-in curves use the clamped share; a custom curve gets it as it came. Ease in
	// and out turns 0.25 into about 0.16 and leaves 0.5 as it is.
	const float t = Clamp01(share);
	switch (type)
	{
	case eDravix_CurveType::EaseInAndOut:
		return t * t * (3 - 2 * t);
	case eDravix_CurveType::Linear:
		break;
	case eDravix_CurveType::Custom:
		return custom.At(share);
	}
	return t;
}

// The cast holds because Init alone sets the reference, and from a DravixCamera.
static DravixCamera* AsRig(const Ref<Component>& rig) { return static_cast<DravixCamera*>(rig.Get()); }

void DravixCameraPath::Init(DravixCamera& rig, PoseListener onRoundPose)
{
	// Rig and listener are stored before PlayOnAwake can start a flight that uses them.
	_rig = rig;
	_onRoundPose = std::move(onRoundPose);
	_curPointIndex = 0;
	if (PlayOnAwake)
		PlayPath(PlayOnAwakeDuration);
}

// The curve ---------------------------------------------------------------------------------------------------------------

Vec3 DravixCameraPath::GetBezierPosition(int index, float share) const
{
	const DravixPoint& from = Point(index);
	const DravixPoint& to = Point(GetNextIndex(index));
	const float t = Eased(from.PosCurveType, from.PosCurve, share);
	const Vec3 leaving = from.Pos + from.HandleNext;
	const Vec3 arriving = to.Pos + to.HandlePrev;
	// The handles are offsets from their points. The cubic is found by repeated blending: with
	// points at 0 and 10 and handles of 1 and -1, t = 0.5 gives 0.5, 5 and 9.5, then 2.75 and
	// 7.25, and at last 5.
	const Vec3 middle = Blend(leaving, arriving, t);
	return Owner().ToWorld(Blend(Blend(Blend(from.Pos, leaving, t), middle, t), Blend(middle, Blend(arriving, to.Pos, t), t), t));
}

Quat DravixCameraPath::GetLerpRotation(int index, float share) const
{
	const DravixPoint& from = Point(index);
	const float t = Eased(from.RotCurveType, from.RotCurve, share);
	// The points' angles are local to the path's object, so its own rotation goes on the left to
	// reach world space.
	return Owner().Rotation() * BlendNormalized(FromEuler(from.Rot), FromEuler(Point(GetNextIndex(index)).Rot), t);
}

float DravixCameraPath::GetLerpFOV(int index, float share) const
{
	const DravixPoint& from = Point(index);
	const AppMgr* app = AppMgr::Find();
	// The ratio can only widen the view: 1.2 makes 72 of 60, while 0.8 counts as 1. The blend
	// follows the position's curve, as points have none for the field of view.
	const float ratio = app != nullptr ? std::max(app->FieldOfViewRatio, 1.0f) : 1;
	return ratio * Blend(from.FOV, Point(GetNextIndex(index)).FOV, Eased(from.PosCurveType, from.PosCurve, share));
}

Quat DravixCameraPath::Orientation(int index, float share) const
{
	return LookAtTarget && LookAtTargetTrans ? LookRotation(LookAtTargetTrans->Position() - GetBezierPosition(index, share))
											 : GetLerpRotation(index, share);
}

// Placing -----------------------------------------------------------------------------------------------------------------

void DravixCameraPath::Place(int index, float share) const
{
	if (const DravixCamera* rig = AsRig(_rig))
	{
		rig->SetAllRootPosition(GetBezierPosition(index, share));
		rig->SetAllRootRotation(Orientation(index, share));
		rig->SetCameraFOV(GetLerpFOV(index, share));
	}
	else if (SelectObj)
	{
		SelectObj->SetPosition(GetBezierPosition(index, share));
		SelectObj->SetRotation(Orientation(index, share));
		if (Camera* camera = SelectObj->FindInTree<Camera>())
			camera->fieldOfView = GetLerpFOV(index, share);
	}
}

void DravixCameraPath::RecordRoundPose(int index, float share) const
{
	if (_onRoundPose)
		_onRoundPose(GetBezierPosition(index, share), GetLerpRotation(index, share), GetLerpFOV(index, share));
}

void DravixCameraPath::SetPath() const
{
	const DravixCamera* rig = AsRig(_rig);
	if (rig == nullptr || PointList.empty())
		return;
	// Share 1 of the first segment is its arrival at the second point. With a single point the
	// next index wraps to 0, so the lookup stays within the list.
	rig->SetCameraFOV(GetLerpFOV(0, 1));
	rig->SetTopViewPosition(GetBezierPosition(0, 1));
	rig->SetTopViewRotation(Orientation(0, 1));
	RecordRoundPose(0, 1);
}

void DravixCameraPath::RefreshTransform() const
{
	// A loop that has stopped leaves the index equal to the number of points, where there is no
	// point to place.
	if (_curPointIndex < std::ssize(PointList))
		Place(_curPointIndex, _curTimeInPoint);
}

// Playing -----------------------------------------------------------------------------------------------------------------

void DravixCameraPath::PlayPath(float duration)
{
	_pause = false;
	_playing = true;
	// The lower bound keeps Follow from dividing by a segment time of 0.
	_follow.Start(Follow(std::max(duration, kShortestPath)));
}

void DravixCameraPath::StopPath()
{
	// The flags are cleared here because a cancelled Follow does not get to its last line. The
	// camera stays where it is.
	_pause = _playing = false;
	_follow.Cancel();
}

void DravixCameraPath::PausePath()
{
	// Follow keeps running while paused and only stops adding time, so ResumePath needs no new
	// task.
	_pause = true;
	_playing = false;
}

// Plays on if it was paused; otherwise the flag keeps its value, so a stopped path does not start.
void DravixCameraPath::ResumePath() { _playing = std::exchange(_pause, false) || _playing; }

bool DravixCameraPath::EndSegment()
{
	// Segments are left a little early, so the camera is first put exactly on the segment's end.
	Place(_curPointIndex, 1);
	RecordRoundPose(_curPointIndex, 1);
	_curTimeInPoint = 0;
	const auto count = static_cast<int>(PointList.size());
	// Only a continuing loop wraps, so it never reports an end. With 4 points an open path ends at
	// index 3, after three segments, and a loop that stops ends at 4.
	if (++_curPointIndex == count && Loop && AfterLoop == eDravix_AfterLoop::Continue)
		_curPointIndex = 0;
	return _curPointIndex < (Loop ? count : count - 1);
}

Task DravixCameraPath::Follow(float duration)
{
	_curPointIndex = 0;
	_curTimeInPoint = 0;
	// Four points make 3 segments, or 4 in a loop. An open path of 9 seconds thus has 3 seconds
	// for each and leaves it at 2.9. The minimum of 1 covers a list of one point or none.
	const int segments = std::max(1, static_cast<int>(PointList.size()) - (Loop ? 0 : 1));
	const float timePerSegment = duration / static_cast<float>(segments);
	for (bool goesOn = !PointList.empty(); goesOn;)
	{
		// One pass at most, or a loop of very short segments would never leave this frame.
		for (int ended = 0; goesOn && ended < segments && _curTimeInPoint >= timePerSegment - kSnapSeconds; ended++)
			goesOn = EndSegment();
		if (!goesOn)
			break;
		if (!_pause)
		{
			_curTimeInPoint += kPace * std::min(GetWorld().RealFrameTime(), kLongestStep);
			Place(_curPointIndex, _curTimeInPoint / timePerSegment);
			// In the top view the rig takes its field of view from the round's pose, after us in every frame.
			RecordRoundPose(_curPointIndex, _curTimeInPoint / timePerSegment);
		}
		co_await NextFrame();
	}
	_pause = _playing = false;
}
