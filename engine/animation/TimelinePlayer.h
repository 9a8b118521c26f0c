#pragma once

#include "engine/animation/Animation.h"
#include "engine/animation/Timeline.h"

enum class eTimelineWrap
{
	None, // stops at the end and goes back to 0
	Hold, // stays on its last moment and goes on playing
	Loop,
};
ENUM_NAMES(eTimelineWrap, None, Hold, Loop)

/// Plays a timeline, or cut-scene, on the objects below its own, and on whatever code binds to the tracks.
class TimelinePlayer : public Mover
{
public:
	FIELDS(TimelinePlayer, file, wrap, playsAtOnce, speed, ignoresTimeScale)

	TimelinePlayer() : Mover(eMoveStage::Timelines) {}
	~TimelinePlayer() override;

	void SetTimeline(TimelinePtr timeline);
	/// That of `file` unless another one was set; null without either.
	const TimelinePtr& GetTimeline();

	// Playing

	/// Goes on after a pause, else starts anew from where its time stands. On an inactive object it starts when that is
	/// activated.
	void Play();
	void Pause();
	/// Ends the play and goes back to 0. What it has moved stays where it is.
	void Stop();
	/// Shows the present moment at once, whether it plays or not.
	void Show();
	/// Playing and not paused. One that holds its end still plays.
	bool IsPlaying() const { return _playing && !_paused; }

	/// Seconds. A new time shows in the next frame, or with Show.
	float Time() const { return static_cast<float>(_time); }
	void SetTime(float seconds);
	float Duration();

	// Tracks. Changes count from the next play on.

	struct Output
	{
		std::string track;
		std::string kind;     // "animation", "activation", "audio", "camera", or one of the game's own
		Object* object;       // null when nothing is bound
		Component* component; // likewise, and null when a whole object is bound
	};
	std::vector<Output> Outputs();
	/// All tracks of that name.
	void Bind(std::string_view track, Object& object);
	void Bind(std::string_view track, Component& component);
	/// A group or a track by its name, or by the end of its path where several have that name: "Moon/High". Muted ones do
	/// nothing.
	void SetMuted(const std::string& name, bool muted);

	std::string file; // address of a .timeline file
	eTimelineWrap wrap = eTimelineWrap::None;
	bool playsAtOnce = false; // whenever it is activated
	float speed = 1;          // 0 stands still and still plays

protected:
	void Move(float seconds) override;
	void OnActivated() override;
	void OnDeactivated() override;
	void OnCloned(const Component& original) override;

private:
	struct Binding
	{
		std::string track;
		Ref<Object> object;
		Ref<Component> component;
	};

	const Binding* FindBinding(std::string_view track) const;
	Object* TargetOf(const TimelineTrackData& track) const;
	bool IsMuted(const TimelineTrackData& track) const;
	/// Fresh tracks for one play.
	void Begin();
	void End();
	void ShowMoment(bool playing);

	TimelinePtr _timeline;
	std::vector<Binding> _bindings;
	std::vector<std::string> _muted;
	std::vector<std::shared_ptr<TimelineTrack>> _tracks; // while there is a play
	double _time = 0;
	bool _playing = false;
	bool _paused = false;
	bool _waits = false; // for its object to be activated
	bool _isNew = false; // the present time has not been on the screen yet
	bool _loaded = false;
};
