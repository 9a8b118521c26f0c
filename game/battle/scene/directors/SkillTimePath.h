/// Camera timelines of skills. While one plays, the caller sets the rig's skill-path flag, and the timeline's virtual
/// camera drives the main camera.
#pragma once

#include "engine/animation/BezierPath.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/animation/VirtualCamera.h"
#include "engine/core/Random.h"
#include "game/battle/scene/flow/PictureFrame.h"
#include "schema/AnimationEnums.h"
#include "schema/BattleEnums.h"

#include <deque>
#include <map>

class BattleUnit;

/// The camera of one skill slot of a unit. Hidden, then PlaySkillPath, Stop when the action ends, Hide when the unit is back.
class SkillTimePath : public Component
{
public:
	FIELDS(SkillTimePath, kActionType, kAddPath, kFollowOwner, kEndedViewType, kLookTargetType, kCenterAwayDist, kLightTr)

	/// Initialised and hidden; null if there is no such template.
	static SkillTimePath* Load(const std::string& address);
	void Init();

	/// Stands on the owner, or for AllyAll in front of the allies.
	void PlaySkillPath(BattleUnit& owner, BattleUnit* target);
	/// Stands on the first and faces the second.
	void PlaySkillPath(const Object& from, const Object& to);
	/// Hands the camera back, in `kEndedViewType`.
	void Stop();
	/// Also clears the rig's skill-path flag.
	void Hide();
	/// Hands the camera back and hides once the timeline's length has passed.
	void ReturnToCamera();
	void StopReturnCamera() { _return.Cancel(); }
	/// The virtual camera as the first frame poses it on that owner; null without one.
	Object* GetFirstFrameCamTr(const BattleUnit& owner);

	eBattleAction kActionType = eBattleAction::Skill_1;
	bool kAddPath = false; // the slot's variant for an action with extra hits
	bool kFollowOwner = false;
	eDravixViewType kEndedViewType = eDravixViewType::NONE; // one for the top view hides itself at its end
	eLoockTargetType kLookTargetType = eLoockTargetType::Enemy;
	float kCenterAwayDist = 0;
	Optional<Object> kLightTr; // the main light takes its rotation

protected:
	void OnLateFrame() override;

private:
	TimelinePlayer* Player() const { return Owner().Find<TimelinePlayer>(); }
	void Rewind() const;
	void ShowFirstCamera(bool show) const;
	void Start();
	void KeepDistance() const;
	Lens Follow(const BattleUnit& owner, const Vec3& place);
	Lens KeepInFrame(const BattleUnit& owner, const Vec3& place);
	bool IsCut();
	void PlanShots();
	void LookPastGuardian();
	Task HideAtEnd();
	Task ReturnAfterDuration();

	Ref<Component> _owner;
	std::vector<Ref<Component>> _struck;
	std::vector<VirtualCamera*> _cameras;
	std::deque<std::vector<Lens>> _shots; // that are to come, each with its views
	Vec3 _direction{ 0 };
	float _turn = 0; // in degrees, about the owner
	bool _isPlaying = false;
	TaskSlot _return;
};

/// The camera of a relation's joint attack. It has a root for each partner, named like "Unit_7" by the unit's table ID,
/// which rides on that unit; a track of the same name is bound to the unit. After the lead-in the template's last camera shows
/// the attack. Its timeline plays on activation.
class RelationTimePath : public Component
{
public:
	FIELDS(RelationTimePath, RootObjs, leadIn)

	void Init();
	void Play(const std::vector<BattleUnit*>& units);
	void Stop();

	std::vector<Ref<Object>> RootObjs;
	float leadIn = 0; // seconds in which it introduces the partners, who wait that long

protected:
	void OnLateFrame() override;

private:
	void KeepInFrame();
	void Turn(float degrees);
	float FindFreeSight(const std::vector<FramedFigure>& staying, const std::vector<FramedFigure>& figures);

	VirtualCamera* _field = nullptr;
	Vec3 _endPosition{ 0 }; // where the timeline leaves that camera, in this object
	Quat _endRotation{ 1, 0, 0, 0 };
	Vec3 _place{ 0 };
	Quat _ahead{ 1, 0, 0, 0 };
	std::optional<float> _turn; // in degrees, about the fight
	std::map<int, Ref<Object>> _roots;
	std::vector<Ref<Component>> _targetUnitList;
	std::vector<Ref<Component>> _struck;
};

/// A simpler skill camera, which moves the main camera along Bezier paths.
class SkillCamPath : public Component
{
public:
	struct SkillCamType
	{
		FIELDS(SkillCamType, actionType, camPath, Duration, AniPlayDelay, ResetCamFlag, FollowCam, Curve)

		eBattleAction actionType = eBattleAction::Skill_1;
		Ref<BezierPath> camPath;
		float Duration = 1;
		float AniPlayDelay = 0;
		bool ResetCamFlag = true; // else it counts as playing until ResetCam
		bool FollowCam = false;   // follows the owner, and holds the path's end until ResetCam
		::Curve Curve = ::Curve::EaseInOut(0, 0, 1, 1);
	};
	FIELDS(SkillCamPath, CamTypeList)

	void Init(BattleUnit& owner);
	/// Plays one of the slot's entries, by chance; false if it has none.
	bool PlaySkillPath(eBattleAction action);
	bool IsPlaySkillPath(eBattleAction action) const;
	bool IsPlaying() const { return _isPlaying; }
	float GetDelayTime() const { return _selIndex < CamTypeList.size() ? CamTypeList[_selIndex].AniPlayDelay : 0; }
	void ResetCam();
	void StopFollowCamera() { _follow.Cancel(); }

	std::vector<SkillCamType> CamTypeList;

private:
	Task Follow(SkillCamType move);

	Ref<Object> _owner;
	std::size_t _selIndex = 0;
	bool _isPlaying = false;
	Random _random = Random::FromDevice();
	TaskSlot _follow;
};
