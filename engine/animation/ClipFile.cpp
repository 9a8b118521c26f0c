/*
 * Turns the XML text of clips into tracks of plain samples and a sorted list of events. Each
 * track's keys are parsed and checked first, then written out as moments close enough for straight
 * lines between them, so easing is settled here and not during play. Errors are thrown as
 * exceptions; those inside a track or event are given the clip's name on the way up. One bad clip
 * therefore fails the whole reading.
 */
#include "engine/animation/ClipFile.h"

#include "engine/animation/XmlText.h"
#include "engine/core/Curve.h"
#include "engine/core/Text.h"
#include "engine/scene/FieldType.h"

#include <algorithm>
#include <cmath>

namespace
{

// One moment of a track as written. An empty ease means that the track's own applies.
struct Key
{
	float time = 0;
	std::vector<float> values;
	std::string ease;
};

float ReadNumber(std::string_view word)
{
	float number = 0;
	ReadField(number, word);
	// NaN must not get through: every comparison with it is false, so the check of the keys' order
	// would miss it.
	if (!std::isfinite(number))
		throw std::runtime_error("'" + std::string(word) + "' is no number.");
	return number;
}

/// "0.25: 0 -40 0 EaseOutBack"
Key ReadKey(std::string_view text)
{
	const std::size_t colon = text.find(':');
	if (colon == std::string_view::npos)
		throw std::runtime_error("the key '" + std::string(text) + "' has no time. Write \"time: value\".");
	Key key;
	key.time = ReadNumber(Trim(text.substr(0, colon)));
	for (std::string_view rest = Trim(text.substr(colon + 1)); !rest.empty();)
	{
		const std::string_view word = rest.substr(0, rest.find_first_of(" \t\r\n"));
		rest = Trim(rest.substr(word.size()));
		// A colour counts as four values, red, green, blue and alpha, when the keys are compared
		// in width.
		if (word.starts_with('#'))
		{
			Color color;
			ReadField(color, word);
			key.values.insert(key.values.end(), { color.r, color.g, color.b, color.a });
		}
		else if (std::isalpha(static_cast<unsigned char>(word[0])) && rest.empty())
			key.ease = word;
		else
			key.values.push_back(ReadNumber(word));
	}
	return key;
}

std::vector<Key> ReadKeys(std::string_view text)
{
	std::vector<Key> keys;
	for (std::string_view rest = Trim(text); !rest.empty();)
	{
		const std::size_t comma = std::min(rest.find(','), rest.size());
		keys.push_back(ReadKey(rest.substr(0, comma)));
		// The limit keeps substr within the text when no comma is left. It also lets a list end
		// with a comma.
		rest = Trim(rest.substr(std::min(comma + 1, rest.size())));
	}
	if (keys.empty())
		throw std::runtime_error("a track needs keys=\"time: value, time: value\".");
	for (std::size_t i = 1; i < keys.size(); ++i)
	{
		// Equal times are allowed and make a jump; only a step back is refused.
		if (keys[i].time < keys[i - 1].time)
			throw std::runtime_error("the keys are not in the order of their times.");
		if (keys[i].values.size() != keys[0].values.size())
			throw std::runtime_error("the keys have different numbers of values.");
	}
	return keys;
}

/// Writes keys as the player wants them: straight lines between moments that lie close together.
class TrackWriter
{
public:
	TrackWriter(ClipTrack& track, std::size_t values) : _track(track)
	{
		// A rotation is written as three angles though four numbers are stored. Width 0 stands for
		// a target without a fixed width, which takes 1 to 4 values.
		const std::size_t width = track.target == ClipTrack::Rotation ? 3 : track.WidthOf(track.target);
		const bool isEvenScale = track.target == ClipTrack::Scale && values == 1;
		if (width != 0 ? values != width && !isEvenScale : values < 1 || values > 4)
			throw std::runtime_error("each key needs " + (width != 0 ? std::to_string(width) : "1 to 4") + " values, not " +
				std::to_string(values) + ".");
	}

	void Add(float time, const std::vector<float>& values)
	{
		_track.times.push_back(time);
		// Angles are stored as a quaternion, and a single scale is written three times, once for
		// each axis.
		if (_track.target == ClipTrack::Rotation)
		{
			const Quat turn = FromEuler({ values[0], values[1], values[2] });
			_track.values.insert(_track.values.end(), { turn.x, turn.y, turn.z, turn.w });
		}
		else if (_track.target == ClipTrack::Scale && values.size() == 1)
			_track.values.insert(_track.values.end(), 3, values[0]);
		else
			_track.values.insert(_track.values.end(), values.begin(), values.end());
	}

	/// All moments after the first key, the second key included.
	void Go(const Key& from, const Key& to, const std::string& ease)
	{
		// Held keys put two samples at the same time. From 1 at 0 s to 5 at 2 s, the track gets 1
		// at 0, 1 at 2 and 5 at 2, which is a jump. Active is held whatever easing is named, since
		// nothing lies between on and off.
		if (ease == "Hold" || _track.target == ClipTrack::Active)
			Add(to.time, from.values);
		else if (from.values != to.values)
		{
			const eEasing easing = ParseEnum<eEasing>(ease);
			// A straight line needs no steps, but angles must turn through everything in between.
			const bool isStraight = easing == eEasing::Linear && _track.target != ClipTrack::Rotation;
			constexpr float kStepsPerSecond = 60, kMostSteps = 4000; // more than a minute needs none so small
			// Half a second takes 30 steps, and 100 s takes 4000 instead of 6000. The lower limit
			// gives one step to keys at the same time, so there is no division by zero.
			const int steps = isStraight ? 1 : CeilToInt(std::clamp((to.time - from.time) * kStepsPerSecond, 1.0f, kMostSteps));
			std::vector<float> values(from.values.size());
			for (int step = 1; step < steps; ++step)
			{
				const float share = static_cast<float>(step) / static_cast<float>(steps);
				// For a rotation the angles are eased, not the quaternions. A turn from 0 to 360
				// degrees ends where it began, and only the steps between show it.
				for (std::size_t i = 0; i < values.size(); ++i)
					values[i] = Ease(easing, from.values[i], to.values[i], share);
				Add(from.time + (to.time - from.time) * share, values);
			}
		}
		// The end is written from the key itself and not from the loop, so it is exact.
		Add(to.time, to.values);
	}

private:
	ClipTrack& _track;
};

void ReadProperty(ClipTrack& track, const std::string& property)
{
	for (const auto& [name, target] : { std::pair("position", ClipTrack::Position), { "rotation", ClipTrack::Rotation },
			 { "scale", ClipTrack::Scale }, { "active", ClipTrack::Active } })
		if (property == name)
		{
			track.target = target;
			return;
		}
	// "shape:Smile" becomes the blend shape "Smile"; a name without the prefix is taken as a
	// field. Nothing after the prefix is refused like an empty property.
	const bool isShape = property.starts_with("shape:");
	track.target = isShape ? ClipTrack::BlendShape : ClipTrack::Field;
	track.property = isShape ? property.substr(6) : property;
	if (track.property.empty())
		throw std::runtime_error("a track needs property=\"position\", rotation, scale, active or the name of a field.");
}

ClipTrack ReadTrack(const pugi::xml_node& node)
{
	ClipTrack track;
	track.node = node.attribute("target").value();
	track.isRelative = node.attribute("relative").as_bool();
	ReadProperty(track, node.attribute("property").value());
	const std::string ease = node.attribute("ease").as_string("Linear");
	const std::vector<Key> keys = ReadKeys(node.attribute("keys").value());
	// ReadKeys refuses an empty list, so there is always a first key.
	TrackWriter writer(track, keys[0].values.size());
	writer.Add(keys[0].time, keys[0].values);
	// An easing belongs to the key at which the way begins, so one on the last key has no effect.
	for (std::size_t i = 1; i < keys.size(); ++i)
		writer.Go(keys[i - 1], keys[i], keys[i - 1].ease.empty() ? ease : keys[i - 1].ease);
	return track;
}

/// "OnResize(3)"
ClipEvent ReadEvent(const pugi::xml_node& node, float time)
{
	const std::string_view call = node.attribute("call").value();
	const std::size_t open = call.find('(');
	if (call.empty() || (open != std::string_view::npos && !call.ends_with(')')))
		throw std::runtime_error("an event needs call=\"Operation\" or \"Operation(argument)\".");
	ClipEvent event{ time, std::string(Trim(call.substr(0, open))), {} };
	// In "OnResize(3)" the bracket is at 8 and the size is 11, so one character from 9 on is the
	// argument. Without a bracket it stays empty.
	if (open != std::string_view::npos)
		event.argument = Trim(call.substr(open + 1, call.size() - open - 2));
	return event;
}

ClipPtr ReadClip(const XmlText& text, const pugi::xml_node& node)
{
	text.Allow(node, { "name", "length", "loop", "frameRate" });
	Clip clip;
	clip.name = node.attribute("name").value();
	if (clip.name.empty())
		text.Fail(node, "a clip needs a name.");
	clip.loops = text.ReadBool(node, "loop", false);
	clip.frameRate = text.ReadFloat(node, "frameRate", 60);
	for (const pugi::xml_node& child : node.children())
	{
		const std::string_view kind = child.name();
		try
		{
			if (kind == "track")
			{
				text.Allow(child, { "target", "property", "keys", "ease", "relative" });
				clip.length = std::max(clip.length, clip.tracks.emplace_back(ReadTrack(child)).times.back());
			}
			else if (kind == "event")
			{
				text.Allow(child, { "time", "call" });
				clip.length =
					std::max(clip.length, clip.events.emplace_back(ReadEvent(child, text.ReadFloat(child, "time", 0))).time);
			}
			else if (child.type() == pugi::node_element)
				throw std::runtime_error("<clip> holds <track> and <event>, not <" + std::string(kind) + ">.");
		}
		catch (const XmlError&)
		{
			// Passed on as it is, or the handler below would wrap its message a second time.
			throw;
		}
		catch (const std::exception& error)
		{
			text.Fail(child, "clip '" + clip.name + "': " + error.what());
		}
	}
	// Until here the length has grown to the last key or event. A length in the file replaces it,
	// even with a shorter one.
	clip.length = text.ReadFloat(node, "length", clip.length);
	// Stable, so events at the same time are called in the order of the file.
	std::stable_sort(clip.events.begin(), clip.events.end(), [](const auto& a, const auto& b) { return a.time < b.time; });
	return std::make_shared<Clip>(std::move(clip));
}

} // namespace

std::vector<ClipPtr> ReadClips(std::string_view file)
{
	const XmlText text(file);
	// A file may be a single clip or a root that holds several.
	if (std::string_view(text.Root().name()) == "clip")
		return { ReadClip(text, text.Root()) };
	return ReadClips(text, text.Root());
}

std::vector<ClipPtr> ReadClips(const XmlText& text, const pugi::xml_node& parent)
{
	std::vector<ClipPtr> clips;
	// Children with other names are passed over, so clips may stand among other data, and a parent
	// without clips gives an empty list.
	for (const pugi::xml_node& node : parent.children("clip"))
		clips.push_back(ReadClip(text, node));
	return clips;
}
