/// The animation player on every character model. Plays eAnimation states, keeps its own clock of the current one, and
/// fires the frame events of the model's event files. Bones come from ModelSkeleton, materials from ModelMaterials.
///
/// Set-up, which DravixUnit does: Init, GetBones, LoadEvent. The clock runs every frame, the event scan every fixed step
/// and once inside PlayAni.
///
///     co_await Seconds(unit.GetAniEvent()->PlayAni(eAnimation::QuestSkill1));
#pragma once

#include "engine/animation/AnimationController.h"
#include "game/characters/events/EventItems.h"
#include "game/characters/events/ModelMaterials.h"

class DravixUnit;
class FaceController;

struct PlayOptions
{
	bool crossFade = true;
	float duration = 0.15f;   // of the mirror controller's cross-fade; the model's own comes from its event file
	float normalizedTime = 0; // where the pose starts without a cross-fade; the event clock starts at 0 all the same
	int layer = 0;
	bool ignoreEffect = false;
	bool ignoreSnd = false;
	bool ignoreEvent = false; // hits and reactions do not reach OnAniEvent
};

class AniEvent : public ModelMaterials
{
public:
	FIELDS(AniEvent, AniAcc)

	// Set-up

	/// Assigns "{bundle}/Anievent/{eventName}.controller".
	void Init(const std::string& bundleName, const std::string& eventName, DravixUnit* unit = nullptr);
	/// Loads the two event files of the same name. A missing or damaged event file is logged and gives false; the model then
	/// idles and plays nothing. A bad sound file only costs the sounds.
	bool LoadEvent(eResourceLoadType group, int weaponTID, bool loadEffect);
	/// Takes a table that is parsed already.
	void SetEvents(EventTable table, int weaponTID, bool loadEffect);
	/// After bones were added or replaced.
	void Rebind();
	/// Stops the clock and the routines that move effects; deactivation does so, too.
	void Release();
	/// Back to the parent's place; unless `transformOnly`, every event is re-armed and its effects hidden.
	void InitTransform(bool transformOnly = false);

	/// Gets the hit, projectile, reaction, HideUnit and ShowUnit events. It may play another state or destroy the unit.
	std::function<void(const sEvent&)> OnAniEvent;
	/// Gets the MoveUnit events: duration in seconds, distance, cut time in seconds.
	std::function<void(float, float, float)> OnMoveUnit;
	Ref<AnimationController> AniAcc; // a second controller that mirrors every play

	// Playing

	/// The state's length in seconds; 0 when the model lacks it.
	float PlayAni(eAnimation aniType, const PlayOptions& options = {});
	/// Ends the current state's events and freezes the pose.
	void StopAni() { StopAni(_curAniType); }
	void StopAni(eAnimation aniType);
	void Clear(bool clearAllEvent);
	void PlayFaceAni(eFaceAnimation type) const;

	void SetAniSpeed(float speed, bool changeEffectSpeed = true);
	void Pause();
	/// Hit stop: the pose nearly freezes, and no event fires until Resume.
	void PauseFrame();
	void Resume();
	void SetMuteSnd(bool mute) { _isMuteSnd = mute; }
	bool playsSoundsInLobby = false; // where event sounds are otherwise silent

	// Visibility

	/// With attached particles, shadow and weapons.
	void ShowMesh(bool show) const;
	/// False pins the weapons where they are in the world.
	void EquipWeapon(bool equip) const;
	void VisibleWeapon(bool visible) const;
	/// Hides the current state's effects without re-arming them.
	void StopEffects() const;

	// The current state

	/// With `checkLoop` a looping state ends near the end of each pass.
	eAniPlayingState IsAniPlaying(eAnimation aniType, bool checkLoop = false) const;
	float GetCurrentRemainTime() const { return _curAniClip ? _curAniLength - PassTime() * _curAniLength : 0; }
	bool IsPause() const { return _ani && !_pauseFrame && _ani->speed == 0; }
	bool isPauseFrame() const { return _pauseFrame; }
	float aniSpeed() const override { return _ani ? _ani->speed : 1; }
	/// In clip lengths since the start, not wrapped.
	float normalizedTime() const { return static_cast<float>(_normalizedTime); }
	int curLoopCount() const { return _loopCount; }
	eAnimation curAniType() const { return _curAniType; }
	const ClipPtr& curAniClip() const { return _curAniClip; }

	// Any state; null, empty or 0 for one that the model lacks

	ClipPtr GetAniClip(eAnimation aniType) const;
	std::string GetAniClipName(eAnimation aniType) const;
	bool HasAni(eAnimation aniType) const;
	/// The clip's own length in seconds.
	float GetAniLength(eAnimation aniType) const;
	/// Seconds until the state counts as finished.
	float GetAniEndFrame(eAnimation aniType) const;
	/// A frame number of that state in seconds.
	float GetFrameLength(eAnimation aniType, float frame) const;
	bool IsAniSoundEff(eAnimation aniType) const;
	const sAniInfo* GetAniInfo(eAnimation aniType) const;
	const sAniInfo* GetAniInfo(std::string_view clipName) const;
	const std::vector<sEvent>* GetAniEvent(std::string_view clipName) const;
	const std::vector<sEvent>* GetAniEventByStateName(std::string_view stateName) const;
	std::vector<Ref<Object>> GetAllProjectile(eAnimation aniType) const;
	const EventTable& dicAniEvent() const { return _table; }

	// Null where the model has none

	AnimationController* Ani() const { return _ani.Get(); }
	FaceController* AniFace() const;
	DravixUnit* Unit() const;

protected:
	void OnFixedStep() override;
	void OnDeactivated() override;
	void OnTeardown() override;

private:
	sAniState* FindState(std::string sAniInfo::*key, std::string_view name) const;
	/// The clock within the current pass.
	float PassTime() const;
	void StartControllers(const PlayOptions& options);
	Task UpdateNormalizedTime();
	void ScanEvents();
	void Fire(sEvent& event);
	void Dispatch(sEvent& event);

	Ref<Component> _unit;
	Ref<AnimationController> _ani;
	std::string _path; // of the event files, without ending
	mutable EventTable _table;
	EventItems _items{ *this };

	eAnimation _curAniType = eAnimation::Idle01;
	ClipPtr _curAniClip;
	sAniState* _curState = nullptr; // while one is playing
	PlayOptions _options;
	std::uint32_t _playSerial = 0; // tells the scan that a callback has changed the state
	float _curAniLength = 0;
	double _normalizedTime = 0; // a lobby may idle for days
	int _loopCount = 0;
	float _aniSpeed = 1;
	bool _pauseFrame = false;
	bool _isMuteSnd = false;
	TaskHandle _clock;
};
