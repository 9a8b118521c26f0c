/*
 * Plays named clips on one object. Clips come from the listed files on first use or from AddClip,
 * and each gets an entry, a rig with the clip bound to it, when it is first shown. Play,
 * SetNormalizedTime and Move all work on the current entry and the time in seconds. In each frame
 * Move advances the time, shows the pose and then calls the events that were passed.
 */
#include "engine/animation/ClipPlayer.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <cmath>

ClipPlayer::Entry::Entry(Object& root, ClipPtr played) : rig(root), binding(rig.Bind(std::move(played))) {}

ClipPlayer::ClipPlayer() : Mover(eMoveStage::Clips) {}

bool ClipPlayer::IsPlaying(std::string_view name) const { return _playing && _current->binding.clip->name == name; }

void ClipPlayer::LoadFiles()
{
	// Set before the loop, because AddClip calls LoadFiles again and would otherwise never come to
	// an end.
	if (std::exchange(_loaded, true))
		return;
	for (const std::string& file : files)
		for (const ClipPtr& clip : GetWorld().Get<Animation>().Clips(file))
			AddClip(clip);
}

void ClipPlayer::AddClip(ClipPtr clip)
{
	// The files come first, so that a clip added by code replaces one of the same name from a file
	// and not the other way round.
	LoadFiles();
	RemoveClip(clip->name);
	_clips.push_back({ std::move(clip), nullptr });
}

void ClipPlayer::RemoveClip(std::string_view name)
{
	if (IsPlaying(name))
		Stop();
	std::erase_if(_clips, [&](const Named& named) { return named.clip->name == name; });
}

std::vector<std::string> ClipPlayer::ClipNames()
{
	LoadFiles();
	std::vector<std::string> names;
	for (const Named& named : _clips)
		names.push_back(named.clip->name);
	return names;
}

ClipPlayer::Named* ClipPlayer::Find(std::string_view name)
{
	LoadFiles();
	for (Named& named : _clips)
		if (name.empty() || named.clip->name == name)
			return &named;
	return nullptr;
}

ClipPtr ClipPlayer::FindClip(std::string_view name)
{
	const Named* named = Find(name);
	return named != nullptr ? named->clip : nullptr;
}

float ClipPlayer::Length(std::string_view name)
{
	const ClipPtr clip = FindClip(name);
	return clip != nullptr ? clip->length : 0;
}

std::shared_ptr<ClipPlayer::Entry> ClipPlayer::EntryOf(std::string_view name)
{
	Named* named = Find(name);
	if (named == nullptr)
		return nullptr;
	if (named->entry == nullptr)
	{
		named->entry = std::make_shared<Entry>(Owner(), named->clip);
		if (const std::string& missing = named->entry->binding.missing; !missing.empty())
			Log::Warning(
				"Clip '" + named->clip->name + "' moves '" + missing + "', which '" + Owner().Path() + "' does not have.");
	}
	return named->entry;
}

void ClipPlayer::Show(Entry& entry, float time)
{
	// Each moment starts from the rest pose, not from the one shown last, so nothing adds up from
	// frame to frame.
	Pose pose = entry.rig.Rest();
	entry.rig.Sample(entry.binding, time, pose);
	entry.rig.Apply(pose);
}

bool ClipPlayer::Play(std::string_view name)
{
	const std::shared_ptr<Entry> entry = EntryOf(name);
	if (entry == nullptr)
		return false;
	_current = entry;
	_time = 0;
	_playing = IsActive(); // else nothing might ever end it
	_waits = !_playing;
	_isNew = true;
	Show(*entry, 0);
	return true;
}

float ClipPlayer::NormalizedTime() const
{
	if (_current == nullptr)
		return 0;
	const float length = _current->binding.clip->length;
	// A clip without length has no ratio: it counts as 0 while it plays and as 1 afterwards.
	return length > 0 ? static_cast<float>(_time / length) : _playing ? 0.0f : 1.0f;
}

void ClipPlayer::SetNormalizedTime(float time)
{
	if (_current == nullptr)
		return;
	const std::shared_ptr<Entry> entry = _current;
	const Clip& clip = *entry->binding.clip;
	_time = double(time) * clip.length;
	_isNew = true;
	if (time >= 1 && !clip.loops)
		Stop();
	// A looping clip of 2 seconds set to 2.25 has a _time of 4.5 and shows second 0.5.
	Show(*entry, clip.loops ? (time - std::floor(time)) * clip.length : time * clip.length);
}

bool ClipPlayer::Show(std::string_view name, float normalizedTime)
{
	const std::shared_ptr<Entry> entry = EntryOf(name);
	if (entry != nullptr)
		Show(*entry, normalizedTime * entry->binding.clip->length);
	return entry != nullptr;
}

void ClipPlayer::CallEvents(const Clip& clip, double from, double to)
{
	// The start of the range counts and its end does not, so an event on the border of two frames
	// is called once, by the later one.
	for (const ClipEvent& event : clip.events)
		if (event.time >= from && event.time < to && !CallEvent(Owner(), event))
			Log::Warning("Clip '" + clip.name + "' calls '" + event.operation + "', which nothing on '" + Owner().Path() +
				"' or above it has.");
}

void ClipPlayer::Move(float seconds)
{
	if (!_playing)
		return;
	// Its first frame is the start, however long the frame was in which it began.
	if (std::exchange(_isNew, false))
		seconds = 0;
	// Hooks and events may do anything, even play another clip or destroy this player.
	const std::shared_ptr<Entry> entry = _current;
	const Clip& clip = *entry->binding.clip;
	const double before = _time;
	_time += seconds * speed;
	const double after = _time;
	if (clip.loops && clip.length > 0)
	{
		// With a length of 2, going from 3.9 to 4.1 gives a round that began at 2 and a present of
		// 0.1: events from 1.9 to 2 are called, then those from 0 to 0.1.
		const double length = clip.length, round = std::floor(before / length) * length, present = std::fmod(after, length);
		Show(*entry, static_cast<float>(present));
		CallEvents(clip, before - round, std::min(after - round, length));
		if (after - round >= length)
			CallEvents(clip, 0, present);
		return;
	}
	const bool isOver = after >= clip.length;
	if (isOver)
	{
		// The state is settled before the pose and the events, so that an event which plays
		// another clip is not overruled afterwards.
		_time = clip.length;
		_playing = false;
	}
	Show(*entry, static_cast<float>(isOver ? clip.length : after));
	// The extra second lets an event exactly at the end be called too, as the end of the range
	// does not count.
	CallEvents(clip, before, isOver ? clip.length + 1.0 : after);
}

void ClipPlayer::OnActivated()
{
	Mover::OnActivated();
	// A clip asked for while the object was inactive goes before playsAtOnce, which would replace
	// it with the first one.
	if (std::exchange(_waits, false))
		_playing = true;
	else if (playsAtOnce)
		Play();
}

void ClipPlayer::OnDeactivated()
{
	Mover::OnDeactivated();
	_playing = false;
}

void ClipPlayer::OnCloned(const Component& original)
{
	// Only the clips are shared. Entries are bound to the objects of the original, so the copy
	// makes its own.
	for (const Named& named : static_cast<const ClipPlayer&>(original)._clips)
		_clips.push_back({ named.clip, nullptr });
	_loaded = static_cast<const ClipPlayer&>(original)._loaded;
}
