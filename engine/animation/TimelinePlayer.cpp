/*
 * Moves a time along a timeline and has one object per unmuted track show that moment. Begin makes
 * these objects from the timeline's data and the bindings, ShowMoment runs them in order, and End
 * drops them and tells them so; playing, showing and stopping are built from these three. The time
 * outlives the tracks, so a play can start where the last look left it.
 */
#include "engine/animation/TimelinePlayer.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <cmath>

TimelinePlayer::~TimelinePlayer() = default;

void TimelinePlayer::SetTimeline(TimelinePtr timeline)
{
	// The running tracks point into the old timeline's data, so they have to end before it is let
	// go.
	End();
	_time = 0;
	_loaded = true;
	_timeline = std::move(timeline);
	_muted = _timeline != nullptr ? _timeline->muted : std::vector<std::string>();
}

const TimelinePtr& TimelinePlayer::GetTimeline()
{
	// The flag is set before reading, so a missing or broken file is reported once and not tried
	// again in each frame. It is set for an empty `file` too: the name has to be there before the
	// first call.
	if (std::exchange(_loaded, true) || file.empty())
		return _timeline;
	try
	{
		if (const std::optional<std::string> text = GetWorld().Get<Animation>().Read(file))
			SetTimeline(ReadTimeline(*text));
		else
			Log::Error("There is no timeline '" + file + "'.");
	}
	catch (const std::exception& error)
	{
		Log::Error(file + ": " + error.what());
	}
	return _timeline;
}

float TimelinePlayer::Duration() { return GetTimeline() != nullptr ? _timeline->length : 0; }

const TimelinePlayer::Binding* TimelinePlayer::FindBinding(std::string_view track) const
{
	for (const Binding& binding : _bindings)
		if (binding.track == track)
			return &binding;
	return nullptr;
}

Object* TimelinePlayer::TargetOf(const TimelineTrackData& track) const
{
	return track.target.empty() ? nullptr : Owner().FindChild(track.target);
}

std::vector<TimelinePlayer::Output> TimelinePlayer::Outputs()
{
	std::vector<Output> outputs;
	if (GetTimeline() == nullptr)
		return outputs;
	for (const TimelineTrackData& track : _timeline->tracks)
	{
		const Binding* binding = FindBinding(track.name);
		outputs.push_back({ track.name, track.kind->name, binding != nullptr ? binding->object.Get() : TargetOf(track),
			binding != nullptr ? binding->component.Get() : nullptr });
	}
	return outputs;
}

void TimelinePlayer::Bind(std::string_view track, Object& object)
{
	std::erase_if(_bindings, [&](const Binding& binding) { return binding.track == track; });
	_bindings.push_back({ std::string(track), object, nullptr });
}

void TimelinePlayer::Bind(std::string_view track, Component& component)
{
	// The other Bind puts its entry at the end, which is why back() is the right one to complete.
	Bind(track, component.Owner());
	_bindings.back().component = component;
}

void TimelinePlayer::SetMuted(const std::string& name, bool muted)
{
	// Loading replaces the muted list by the timeline's own, so it has to happen before the list
	// is changed.
	GetTimeline();
	// The added slashes compare whole names: "High" drops the entry "Moon/High" but not "TooHigh".
	std::erase_if(_muted, [&](const std::string& known) { return ("/" + known).ends_with("/" + name); });
	if (muted)
		_muted.push_back(name);
}

bool TimelinePlayer::IsMuted(const TimelineTrackData& track) const
{
	// With slashes at both ends a group's name is found too: "/Moon/High/" contains "/Moon/", so
	// muting "Moon" silences what is below it.
	const std::string path = "/" + track.path + "/";
	return std::any_of(
		_muted.begin(), _muted.end(), [&](const std::string& name) { return path.find("/" + name + "/") != std::string::npos; });
}

void TimelinePlayer::Begin()
{
	if (!_tracks.empty() || GetTimeline() == nullptr)
		return;
	for (const TimelineTrackData& data : _timeline->tracks)
	{
		if (IsMuted(data))
			continue;
		std::unique_ptr<TimelineTrack> track = data.kind->make();
		track->_data = &data;
		track->_player = this;
		if (const Binding* binding = FindBinding(data.name))
		{
			track->_object = binding->object;
			track->_component = binding->component;
		}
		else
			track->_object = TargetOf(data);
		track->TakeClips();
		_tracks.push_back(std::move(track));
	}
}

void TimelinePlayer::End()
{
	_playing = _waits = false;
	_paused = false;
	// The list is emptied before the tracks hear of it, so one that calls back into the player
	// finds no old play there.
	const std::vector<std::shared_ptr<TimelineTrack>> ended = std::exchange(_tracks, {});
	for (const auto& track : ended)
		track->OnStopped();
}

void TimelinePlayer::Play()
{
	if (_playing && _paused)
	{
		_paused = false;
		for (const auto& track : _tracks)
			track->OnPaused(false);
		return;
	}
	// On an inactive object the wish is only noted; OnActivated calls Play again.
	_waits = !IsActive();
	if (_playing || _waits || GetTimeline() == nullptr)
		return;
	// What somebody only looked at is no play yet.
	End();
	if (_time >= _timeline->length)
		_time = 0;
	Begin();
	_playing = true;
	_isNew = true;
}

void TimelinePlayer::Pause()
{
	_waits = false;
	if (!IsPlaying())
		return;
	_paused = true;
	for (const auto& track : _tracks)
		track->OnPaused(true);
}

void TimelinePlayer::Stop()
{
	End();
	_time = 0;
}

void TimelinePlayer::SetTime(float seconds)
{
	_time = std::clamp(seconds, 0.0f, Duration());
	_isNew = true;
}

void TimelinePlayer::Show()
{
	Begin();
	ShowMoment(false);
}

void TimelinePlayer::ShowMoment(bool playing)
{
	// A track may end the play, even by switching off this very object: then the others have nothing more to show.
	const TimelinePtr timeline = _timeline;
	// The copies keep timeline and tracks alive during the loop. A play begun anew has other track
	// objects, so comparing the lists notices that as well.
	const std::vector<std::shared_ptr<TimelineTrack>> tracks = _tracks;
	for (std::size_t i = 0; i < tracks.size() && _tracks == tracks; ++i)
		tracks[i]->Show(static_cast<float>(_time), playing);
}

void TimelinePlayer::Move(float seconds)
{
	if (!IsPlaying())
		return;
	// The first moment is seen, however long the frame was in which the play began.
	if (!std::exchange(_isNew, false))
		_time += seconds * speed;
	// Playing implies a timeline: Play refuses to start without one, and SetTimeline ends the
	// play.
	const double length = _timeline->length;
	bool isOver = false;
	if (_time >= length)
	{
		isOver = wrap == eTimelineWrap::None;
		// With a length of 10, a time of 10.5 becomes 0.5 in a loop and 10 otherwise. A length of
		// 0 is kept from fmod, which would give NaN.
		_time = wrap == eTimelineWrap::Loop && length > 0 ? std::fmod(_time, length) : length;
	}
	ShowMoment(true);
	if (isOver && _playing)
		Stop();
}

void TimelinePlayer::OnActivated()
{
	Mover::OnActivated();
	if (playsAtOnce || _waits)
		Play();
}

void TimelinePlayer::OnDeactivated()
{
	Mover::OnDeactivated();
	Stop();
}

void TimelinePlayer::OnCloned(const Component& original)
{
	const TimelinePlayer& from = static_cast<const TimelinePlayer&>(original);
	if (from._loaded)
		SetTimeline(from._timeline);
	// Comes last, since SetTimeline has just reset the list to the timeline's own.
	_muted = from._muted;
}
