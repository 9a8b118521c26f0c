/// A character that acts in a story scene: the story player hands it the script's commands, and goes on when their
/// callbacks come. A command that is replaced by another of its kind calls back at once. One that is skipped never does,
/// except for a move, turn or scale.
///
/// Horizontal places are in story units: a fifth of the main camera's view width, 0 in the middle.
#pragma once

#include "engine/core/Random.h"
#include "game/characters/model/DravixUnit.h"
#include "game/characters/model/StoryFace.h"
#include "schema/StoryEnums.h"

#include <optional>

/// The timing that every story command carries.
struct StoryTiming
{
	float Time = 0; // seconds
	int Next = 1;   // 0: the player waits after it, and the first skip request is ignored
};

class StoryUnit : public DravixUnit
{
public:
	using Callback = std::function<void()>;

	/// Leaves it parked out of sight until a command places it.
	void Init3DStoryUnit(const std::string& modelPath, Light* storyLight);

	// Placing

	/// To x in story units and height y.
	void SetLoadData(const Vec2& targetPos, const StoryTiming& timing);
	/// `value` is the story x; for ROTATION the yaw, and for HEIGHT the height.
	void SetCharNowData(
		eVN_Char_Set_Type moveType, float value, eAnimation bodyAni, eAnimation bodyAniEnd, const StoryTiming& timing);
	void SetMoveData(float x, const StoryTiming& timing, Callback ended);
	/// Without making it the place that shakes and screen changes return to.
	void MoveToXPos(float startX, float endX, float duration, Callback ended);
	void SetRotation(float yaw, const StoryTiming& timing, Callback ended);
	void SetScale(float scale, const StoryTiming& timing, Callback ended);
	/// The depth order among the characters.
	void SetZAxis(int z);
	void OnScreenSizeChangeCallback();

	// Effects

	/// FADE_OUT ends with the object inactive; any other type fades in at story x.
	void PlayFade(eVNProduction fadeType, float x, float duration, Callback ended);
	void StopFade();
	/// With `isOn` it calls back at once and shakes until StopShake.
	void PlayShake(float duration, bool isOn, float amount, Callback ended);
	void StopShake();
	/// While set, shakes do not move it.
	void SetDisplayState(bool isDisplayOther) { _isDisplayOther = isDisplayOther; }
	/// The skip request.
	void StopAction();

	// Acting

	/// Listeners are dimmed, and a speaker's mouth moves for a moment.
	void SetStoryUnitState(eStoryUnitStateType state);
	bool IsTalking() const { return _state == eStoryUnitStateType::Talk; }
	/// `end`, unless None, follows when `start` has played once.
	void SetAnimation(eAnimation start, eAnimation end);
	void SetFaceAninmation(eFaceAnimation type);
	/// "FaceSmile 100, MouthSmile 60"
	void SetFaceBlendShapes(std::string_view blendString, float time, Callback ended);
	void StopFaceBlendShapes() { _face.Finish(); }
	/// Switches one of the model's "em_" objects.
	void SetEmotionObj(std::string_view name, bool active, const Callback& ended) const;
	/// By the addresses of weapon templates. From then on the script decides whether it is seen, and no longer the
	/// clips.
	void SetWeapon(const std::vector<std::string>& paths, const std::vector<std::string>& boneNames, bool show);

protected:
	void OnLateFrame() override;
	void OnDeactivated() override;

private:
	/// From story units to the parent's.
	float LocalX(float storyX) const;
	void Note(const StoryTiming& timing) { _isSkip &= timing.Next != 0; }
	/// The rest position, at the present depth.
	Vec3 SetRest(float storyX, float y);
	void Move(const Vec3& from, const Vec3& to, float duration, Callback ended);
	void RestoreLooks();
	void ShowState() const;
	void DarkenAll() const;
	/// False if it idles instead.
	bool PlayOrIdle(eAnimation type) const;
	Task PlayInTurn(eAnimation start, eAnimation end);
	Task Fade(float duration);
	void EndFade();
	Task Shake(float duration, float amplitude);

	eStoryUnitStateType _state = eStoryUnitStateType::NONE;
	eStoryFadeType _fadeType = eStoryFadeType::NONE;
	StoryFace _face;
	Vec3 _originPos{ 0 };
	float _lastX = 0;     // in story units
	float _unitWidth = 0; // of one of them, when it was placed
	std::optional<bool> _showsWeapon;
	bool _isDisplayOther = false;
	bool _isSkip = true;
	Random _random = Random::FromDevice();
	TaskSlot _fade;
	Callback _fadeEnded;
	TaskSlot _shake;
	Callback _shakeEnded;
	TaskSlot _animation;
};

/// Null if the model is missing.
StoryUnit* CreateStoryUnit(const std::string& modelPath, Object& parent, Light* storyLight, float defaultScale = 1);
TaskOf<StoryUnit*> CreateStoryUnitAsync(std::string modelPath, Ref<Object> parent, Ref<Light> storyLight, float defaultScale = 1);
