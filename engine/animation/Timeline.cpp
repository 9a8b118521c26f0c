/*
 * Reads a cut-scene from XML into a Timeline and works out how strongly each stretch counts at a
 * given moment. Track kinds enter themselves in a registry by name; the reader finds the kind by
 * its element name and lets it make and describe the record for each clip. ReadTracks walks the
 * groups and hands each track to ReadTrack, which sorts the clips by start, and WeightAt depends
 * on that order.
 */
#include "engine/animation/Timeline.h"

#include "engine/animation/ClipFile.h"
#include "engine/animation/TimelineTracks.h"
#include "engine/animation/XmlText.h"

#include <algorithm>
#include <map>

static std::map<std::string, TimelineKind, std::less<>>& Kinds()
{
	// Made on first use, so kinds entered by static objects of other files find it ready whatever
	// the order of initialization. Entries of a map do not move, so the pointers that Find returns
	// stay good when more kinds enter.
	static std::map<std::string, TimelineKind, std::less<>> kinds;
	return kinds;
}

void TimelineKind::Enter() const { Kinds().insert_or_assign(name, *this); }

const TimelineKind* TimelineKind::Find(std::string_view name)
{
	// The transparent std::less<> lets a string_view be looked up without building a string.
	const auto found = Kinds().find(name);
	return found != Kinds().end() ? &found->second : nullptr;
}

std::string TimelineKind::Names()
{
	std::string names;
	for (const auto& [name, kind] : Kinds())
		names.append(names.empty() ? "" : ", ").append(name);
	return names;
}

float TimelineTrack::WeightAt(std::size_t index, float time) const
{
	const std::vector<TimelineStretch>& stretches = _data->stretches;
	const TimelineStretch& stretch = stretches[index];
	// The very last moment still belongs to what reaches up to it: a held timeline shows it for good.
	if (time < stretch.start || (time >= stretch.End() && (time > stretch.End() || index + 1 < stretches.size())))
		return 0;
	// A fade without length counts as complete, so 0 means no fade and not a weight of 0.
	const auto share = [](float passed, float length) { return length > 0 ? Clamp01(passed / length) : 1; };
	float weight = share(time - stretch.start, stretch.fadeIn) * share(stretch.End() - time, stretch.fadeOut);
	// Only direct neighbours are blended. With stretches from 0 to 1.5 and from 1.2 to 3.2, time
	// 1.35 gives each 0.15 / 0.3 = 0.5. Where the previous one ends before this one starts, the
	// length is negative and share returns 1.
	if (index > 0)
		weight *= share(time - stretch.start, stretches[index - 1].End() - stretch.start);
	if (index + 1 < stretches.size() && time > stretches[index + 1].start)
		weight *= share(stretch.End() - time, stretch.End() - stretches[index + 1].start);
	return weight;
}

namespace
{

class TimelineReader
{
public:
	explicit TimelineReader(std::string_view file) : _text(file) {}

	TimelinePtr Read()
	{
		const pugi::xml_node root = _text.Root();
		_text.Allow(root, { "length", "frameRate" });
		ReadTracks(root, {});
		// Comes after the tracks, because by then length holds the latest end of a clip, which
		// serves as the default. Clips ending at 1.5 and 3.2 give 3.2 unless the root says
		// otherwise.
		_timeline->length = _text.ReadFloat(root, "length", _timeline->length);
		_timeline->frameRate = _text.ReadFloat(root, "frameRate", 60);
		return _timeline;
	}

private:
	/// `path` is that of the groups around, with a slash at its end.
	void ReadTracks(const pugi::xml_node& parent, const std::string& path)
	{
		for (const pugi::xml_node& node : parent.children())
		{
			// Skips comments and loose text between the elements.
			if (node.type() != pugi::node_element)
				continue;
			const std::string_view kind = node.name();
			const std::string own = path + node.attribute("name").value();
			// A muted group adds just its own path; the tracks inside are still read and stored.
			if (_text.ReadBool(node, "muted", false))
				_timeline->muted.push_back(own);
			if (kind == "group")
			{
				_text.Allow(node, { "name", "muted" });
				ReadTracks(node, own + "/");
			}
			else if (kind == "clips")
				_timeline->clips = ReadClips(_text, node);
			else
				ReadTrack(node, own);
		}
	}

	void ReadTrack(const pugi::xml_node& node, const std::string& path)
	{
		_text.Allow(node, { "name", "target", "muted" });
		TimelineTrackData track;
		track.kind = TimelineKind::Find(node.name());
		// The lines below use the kind without another check, so they count on Fail throwing.
		if (track.kind == nullptr)
			_text.Fail(node,
				std::string("there is no track of the kind <").append(node.name()).append(">. There are: ") +
					TimelineKind::Names() + ".");
		track.name = node.attribute("name").value();
		track.target = node.attribute("target").value();
		track.path = path;
		std::vector<std::pair<TimelineStretch, std::shared_ptr<const void>>> clips;
		for (const pugi::xml_node& clip : node.children("clip"))
			clips.emplace_back(ReadStretch(clip), ReadClip(clip, *track.kind));
		// Each stretch is sorted together with its record, as TakeClips later pairs them by index.
		// Clips with the same start keep the order of the file.
		std::stable_sort(clips.begin(), clips.end(), [](const auto& a, const auto& b) { return a.first.start < b.first.start; });
		for (auto& [stretch, clip] : clips)
		{
			_timeline->length = std::max(_timeline->length, stretch.End());
			track.stretches.push_back(stretch);
			track.clips.push_back(std::move(clip));
		}
		_timeline->tracks.push_back(std::move(track));
	}

	TimelineStretch ReadStretch(const pugi::xml_node& node) const
	{
		TimelineStretch stretch;
		stretch.start = _text.ReadFloat(node, "start", 0);
		stretch.length = _text.ReadFloat(node, "length", 0);
		stretch.in = _text.ReadFloat(node, "in", 0);
		stretch.speed = _text.ReadFloat(node, "speed", 1);
		stretch.fadeIn = _text.ReadFloat(node, "fadeIn", 0);
		stretch.fadeOut = _text.ReadFloat(node, "fadeOut", 0);
		if (stretch.start < 0 || stretch.length < 0)
			_text.Fail(node, "a clip can neither start before 0 nor be shorter than 0.");
		return stretch;
	}

	/// What a clip says, into the record of its kind.
	std::shared_ptr<const void> ReadClip(const pugi::xml_node& node, const TimelineKind& kind) const
	{
		// The record starts with the defaults of its type, and attributes that are absent leave
		// them alone. The shared_ptr<void> still destroys it as the type it was made with.
		const std::shared_ptr<void> data = kind.makeData();
		for (const pugi::xml_attribute& attribute : node.attributes())
		{
			const std::string_view name = attribute.name();
			constexpr std::string_view kCommon[] = { "start", "length", "in", "speed", "fadeIn", "fadeOut" };
			// ReadStretch has already taken these, so they are not looked for among the fields of
			// the kind.
			if (std::find(std::begin(kCommon), std::end(kCommon), name) != std::end(kCommon))
				continue;
			std::string known = "start, length, in, speed, fadeIn, fadeOut";
			const Field* found = nullptr;
			for (const Field& field : kind.fields())
			{
				known.append(", ").append(field.name);
				if (name == field.name)
					found = &field;
			}
			// A field that cannot be read from text is refused like an unknown one.
			if (found == nullptr || found->type->read == nullptr)
				_text.Fail(node,
					std::string("a clip of <").append(kind.name).append("> knows no '").append(name).append("'. It has: ") +
						known + ".");
			try
			{
				found->type->read(found->In(data.get()), attribute.value());
			}
			catch (const std::exception& error)
			{
				// The error of the field's reader knows only the value; here it gains the
				// attribute's name and the place in the file.
				_text.Fail(node, std::string(name).append(": ").append(error.what()));
			}
		}
		return data;
	}

	XmlText _text;
	std::shared_ptr<Timeline> _timeline = std::make_shared<Timeline>();
};

} // namespace

TimelinePtr ReadTimeline(std::string_view text)
{
	// Has to come before the reading, since ReadTrack rejects a kind that is not in the registry
	// by then.
	EnterTimelineTracks();
	return TimelineReader(text).Read();
}
