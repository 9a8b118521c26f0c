/// Animation event files: the records of a model's states and frame events, and the parsers of "{name}.bytes" and
/// "{name}_snd.bytes". Parsing loads no asset; AniEvent does that afterwards.
#pragma once

#include "engine/core/Curve.h"
#include "engine/scene/Object.h"
#include "schema/AnimationEnums.h"

#include <string>
#include <string_view>
#include <vector>

/// Play settings of one animation state.
struct sAniInfo
{
	std::string stateName; // a member of eAnimation
	std::string clipName;
	float endFrame = 0;
	float cutFrame = 0; // handed to the move callback
	float timingHoldFrame = 0;
	bool rotateToTarget = false;
	float crossFadeDuration = 0.15f; // share of the clip
	float crossFadeOffset = 0;
	float playSpeed = 1;
	bool showWeapon = true;
};

struct sProjectileInfo
{
	std::string path;
	Ref<Object> projectile; // filled by the battle
	std::string projectileName;
	std::string boneName = "None";
	Vec3 addedPosition{ 0 };
	Vec3 addedRotation{ 0 };
};

struct sTargetEffect
{
	std::string text; // the whole item, from which the battle builds its pool
	eAniEvent_TargetEffectType targetEffectType = eAniEvent_TargetEffectType::NONE;
	std::string targetEffName;
	Vec3 addedPosition{ 0 };
	Vec3 addedRotation{ 0 };
	eAniEvent_ShowType showType = eAniEvent_ShowType::NONE;
	std::string sndName;
	float sndVolume = 1;
};

// `playAtOnce` in the following records: has played in this pass of its state.

struct sEffect
{
	std::string path;
	Ref<Object> ps;
	Vec3 scale{ 1 };      // of the template
	std::string boneName; // "None", a bone or a battle anchor
	Vec3 addedPosition{ 0 };
	Vec3 addedRotation{ 0 };
	bool attach = false; // follows its bone
	bool useBoneRot = false;
	bool followParentRot = false;
	bool keep = false; // plays to its end when the state stops
	bool once = false; // only in the first pass of a looping state
	bool playAtOnce = false;
	TaskHandle cr;     // stop timer of a kept effect
	TaskHandle follow; // moves an attached one
};

struct sScreenEffect
{
	std::string path;
	Ref<Object> ps;
	float hideFrame = 0;
	bool playAtOnce = false;
};

struct sMapTrigger
{
	std::string sceneName;
	int Idx = 0;
	bool playAtOnce = false;
};

struct sSndEffect
{
	std::string path;
	std::string name;
	float volume = 1;
	bool once = false;
	bool playAtOnce = false;
};

/// A key count, then one line "time/value/in-slope/out-slope" for each key. Empty text gives the default shake curve.
Curve GetStringToAnimCurve(std::string_view text);

/// One frame event.
struct sEvent
{
	int id = -1;
	eBehaviour behaviour = eBehaviour::None;
	bool startEvent = false; // has fired in this pass
	float frame = 0;
	float endFrame = 0; // above `frame`: fires on every fixed step until then
	float height = 0;
	float distance = 0;
	eAniEvent_HitAniType hitAniType = eAniEvent_HitAniType::Nothing; // a bit set
	float hitPauseFrameDelay = 0.2f;
	eCameraShakeType shakeType = eCameraShakeType::Default;
	float shakeDuration = 0;
	float shakePower = 0;
	bool isShakeCurve = false;
	Curve shakeCurve = GetStringToAnimCurve({});
	std::vector<sProjectileInfo> projectiles;
	std::vector<sTargetEffect> targetEffects;
	std::vector<sEffect> effects;
	std::vector<sSndEffect> soundEffs;
	std::vector<sSndEffect> ArrVoice;
	std::vector<sScreenEffect> screenEffs;
	std::vector<sMapTrigger> mapTriggers;
};

/// A state with its events in file order.
struct sAniState
{
	sAniInfo info;
	std::vector<sEvent> events;
};
using EventTable = std::vector<sAniState>;

/// Throws a std::exception that says what is damaged.
EventTable ReadEventFile(std::string_view bytes);
/// Merges a sound event file into the table. Throws likewise, and then leaves the table as it was.
void ReadSoundEventFile(std::string_view bytes, EventTable& table);
