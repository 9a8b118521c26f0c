#pragma once

#include "engine/asset/Clip.h"
#include "engine/scene/Object.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A cut-scene: tracks that each hold stretches of time, and say what happens in them. TimelinePlayer plays it.
//
//	<timeline length="4">
//	  <animation name="Hero" target="Stage/Hero">
//	    <clip start="0" length="1.5" play="Run"/>
//	    <clip start="1.2" length="2" play="Win"/>             what overlaps is blended
//	  </animation>
//	  <group name="Flash" muted="true">
//	    <activation name="Flash" target="Flash"> <clip start="2" length="0.3"/> </activation>
//	  </group>
//	  <audio name="Master_SE_UI"> <clip start="2" sound="Sound/UI/1.ogg"/> </audio>
//	  <camera name="Camera"> <clip start="0" length="4" camera="Cameras/Near"/> </camera>
//	  <clips> <clip name="Shake"> ... </clip> </clips>        clips of its own, as in an .anim file
//	</timeline>
//
// target names an object below the one with the player; code may bind a track to anything else by the track's name.
// Every clip may say in="0.2" (it starts in its middle), speed, fadeIn and fadeOut in seconds.

class TimelinePlayer;
class TimelineTrack;

/// A stretch of a track.
struct TimelineStretch
{
	float start = 0;
	float length = 0;
	float in = 0; // seconds of the content that are left out at its beginning
	float speed = 1;
	float fadeIn = 0;
	float fadeOut = 0;

	float End() const { return start + length; }
	/// Of the content.
	float LocalTime(float time) const { return in + (time - start) * speed; }
};

/// What a track of one kind does, made anew for every play. See TimelineTrackOf.
class TimelineKind
{
public:
	/// Written beside the class: static const TimelineKind kind = TimelineKind::Of<CaptionTrack>("caption");
	template <class Track>
	static TimelineKind Of(std::string_view name);
	static const TimelineKind* Find(std::string_view name);
	static std::string Names();

	std::string name;
	std::unique_ptr<TimelineTrack> (*make)();
	std::span<const Field> (*fields)(); // of what each clip says
	std::shared_ptr<void> (*makeData)();

private:
	TimelineKind() = default;
	void Enter() const;
};

struct TimelineTrackData
{
	std::string name;
	std::string target;
	std::string path; // its name after those of its groups: "Extras/Flash"
	const TimelineKind* kind = nullptr;
	std::vector<TimelineStretch> stretches;         // by start
	std::vector<std::shared_ptr<const void>> clips; // what each one says, in the kind's own record
};

struct Timeline
{
	float length = 0;
	float frameRate = 60;
	std::vector<TimelineTrackData> tracks;
	std::vector<std::string> muted; // groups and tracks, by path
	std::vector<ClipPtr> clips;
};

using TimelinePtr = std::shared_ptr<const Timeline>;

/// Throws a std::runtime_error with the line and the cure.
TimelinePtr ReadTimeline(std::string_view text);

/// A track while it plays.
class TimelineTrack
{
public:
	virtual ~TimelineTrack() = default;

	const std::string& Name() const { return _data->name; }
	TimelinePlayer& Player() const { return *_player; }
	/// What it is bound to; null when that is missing or was destroyed.
	Object* BoundObject() const { return _object.Get(); }
	/// The bound component, or that of the bound object.
	template <class T>
	T* Bound() const
	{
		if (T* component = dynamic_cast<T*>(_component.Get()))
			return component;
		return _object ? _object->Find<T>() : nullptr;
	}
	/// 0 outside the stretch; where two overlap, one comes as the other goes.
	float WeightAt(std::size_t stretch, float time) const;

protected:
	/// Each time the timeline shows a moment. `playing` is false when somebody only looks at one.
	virtual void Show(float time, bool playing) = 0;
	virtual void OnPaused(bool /*paused*/) {}
	/// The play is over, at its end or before.
	virtual void OnStopped() {}

	const TimelineTrackData& Data() const { return *_data; }

private:
	friend class TimelinePlayer;
	template <class Clip>
	friend class TimelineTrackOf;
	virtual void TakeClips() = 0;

	const TimelineTrackData* _data = nullptr;
	TimelinePlayer* _player = nullptr;
	Ref<Object> _object;
	Ref<Component> _component;
};

/// Base of the kinds. Clip is a record with FIELDS for what a clip of this kind says; each play has fresh copies of them,
/// so a clip may also remember that it has begun:
///
///	struct CaptionClip
///	{
///		FIELDS(CaptionClip, key)
///		std::string key;
///		bool isShown = false;
///	};
///	class CaptionTrack : public TimelineTrackOf<CaptionClip>
///	{
///		void Mix(std::span<Input> clips, float time, bool playing) override { ... }
///	};
///	static const TimelineKind kind = TimelineKind::Of<CaptionTrack>("caption");
template <class Clip>
class TimelineTrackOf : public TimelineTrack
{
public:
	using ClipType = Clip;

protected:
	struct Input
	{
		Clip clip;
		const TimelineStretch* stretch;
		float weight = 0;
		float time = 0; // of its content
	};
	virtual void Mix(std::span<Input> clips, float time, bool playing) = 0;

	std::span<Input> Inputs() { return _inputs; }

private:
	void TakeClips() final
	{
		for (std::size_t i = 0; i < Data().clips.size(); ++i)
			_inputs.push_back({ *static_cast<const Clip*>(Data().clips[i].get()), &Data().stretches[i] });
	}
	void Show(float time, bool playing) final
	{
		for (std::size_t i = 0; i < _inputs.size(); ++i)
		{
			_inputs[i].weight = WeightAt(i, time);
			_inputs[i].time = _inputs[i].stretch->LocalTime(time);
		}
		Mix(_inputs, time, playing);
	}

	std::vector<Input> _inputs;
};

template <class Track>
TimelineKind TimelineKind::Of(std::string_view name)
{
	TimelineKind kind;
	kind.name = name;
	kind.make = []() -> std::unique_ptr<TimelineTrack> { return std::make_unique<Track>(); };
	kind.fields = &Track::ClipType::ReflectedFields;
	kind.makeData = []() -> std::shared_ptr<void> { return std::make_shared<typename Track::ClipType>(); };
	kind.Enter();
	return kind;
}
