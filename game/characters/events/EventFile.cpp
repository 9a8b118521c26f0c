#include "game/characters/events/EventFile.h"

#include "game/base/ByteReader.h"
#include "game/base/Utility.h"

#include <cmath>

static constexpr std::size_t kNameSize = 64;

namespace
{
/// The comma-separated fields of one item text.
class Item
{
public:
	Item(std::string text, std::size_t required) : _text(std::move(text)), _fields(Split(_text, ','))
	{
		if (_fields.size() < required)
			throw std::runtime_error("The item '" + _text + "' needs " + std::to_string(required) + " fields.");
	}
	Item(const Item&) = delete;

	const std::string& Whole() const { return _text; }
	bool Has(std::size_t index) const { return index < _fields.size(); }
	std::string Text(std::size_t index) const
	{
		if (!Has(index))
			throw std::runtime_error("The item '" + _text + "' lacks its last field.");
		return std::string(_fields[index]);
	}
	bool Flag(std::size_t index) const { return Has(index) && _fields[index] == "True"; }
	float Float(std::size_t index) const { return SafeParse(Text(index)); }
	Vec3 Vector(std::size_t index) const
	{
		const std::vector<std::string_view> parts = Split(_fields[index], '|');
		if (parts.size() < 3)
			throw std::runtime_error("The item '" + _text + "' has a vector with fewer than three numbers.");
		return { SafeParse(parts[0]), SafeParse(parts[1]), SafeParse(parts[2]) };
	}
	/// A path's file name without extension.
	std::string Name(std::size_t index) const
	{
		std::string name(GetNameFromPath(_fields[index]));
		DeleteExt(name);
		return name;
	}

private:
	std::string _text;
	std::vector<std::string_view> _fields;
};
} // namespace

static float ReadFloat(ByteReader& in)
{
	const float value = in.Read<float>();
	if (!std::isfinite(value))
		throw std::runtime_error("A number is infinite or NaN.");
	return value;
}

static std::string ReadText(ByteReader& in) { return std::string(in.ReadBytes(std::max(in.Read<int32_t>(), 0))); }

static std::string WithoutPrefix(std::string_view text) { return Replace(text, "/Resources.AssetBundle/", ""); }

/// Its length comes first, in groups of 7 bits.
static std::string_view ReadCurveText(ByteReader& in)
{
	std::size_t length = 0;
	for (int shift = 0; shift < 35; shift += 7)
	{
		const uint8_t byte = in.Read<uint8_t>();
		length |= std::size_t{ byte & 0x7Fu } << shift;
		if ((byte & 0x80) == 0)
			return in.ReadBytes(length);
	}
	throw std::runtime_error("The length of a curve does not end.");
}

Curve GetStringToAnimCurve(std::string_view text)
{
	if (text.empty())
		return Curve({ { 0, 0, 0, 1 }, { 1, 1, 1, 0 } });
	const std::vector<std::string_view> lines = Split(text, '\n');
	const std::size_t count = std::max(SafeIntParse(lines[0]), 0);
	if (count >= lines.size())
		throw std::runtime_error("A curve has fewer keys than it says.");
	Curve curve;
	for (std::size_t i = 1; i <= count; ++i)
	{
		const std::vector<std::string_view> key = Split(lines[i], '/');
		if (key.size() < 4)
			throw std::runtime_error("A curve key needs four numbers.");
		curve.Add({ SafeParse(key[0]), SafeParse(key[1]), SafeParse(key[2]), SafeParse(key[3]) });
	}
	return curve;
}

static sAniInfo ReadAniInfo(ByteReader& file)
{
	const std::string block = ReadText(file);
	ByteReader in(block);
	const auto name = [&] {
		const std::string_view padded = in.ReadBytes(kNameSize);
		return std::string(padded.substr(0, padded.find('\0')));
	};
	// The members of a braced list are evaluated in order.
	return { name(), name(), ReadFloat(in), ReadFloat(in), ReadFloat(in), in.Read<int32_t>() != 0, ReadFloat(in), ReadFloat(in),
		ReadFloat(in), in.Read<int32_t>() != 0 };
}

static sProjectileInfo ParseProjectile(const std::string& text)
{
	const Item item(WithoutPrefix(text), 4);
	return { item.Text(0), {}, item.Name(0), item.Text(1), item.Vector(2), item.Vector(3) };
}

static sTargetEffect ParseTargetEffect(const std::string& text)
{
	const Item item(WithoutPrefix(text), 4);
	sTargetEffect effect{ item.Whole(), GetEnumByString<eAniEvent_TargetEffectType>(item.Text(1)), item.Name(0), item.Vector(2),
		item.Vector(3) };
	// Older files have a flag in place of the show type.
	if (item.Has(4))
		effect.showType = item.Flag(4) ? eAniEvent_ShowType::FollowOwnerRot : GetEnumByString<eAniEvent_ShowType>(item.Text(4));
	if (item.Has(5))
	{
		effect.sndName = item.Name(5);
		effect.sndVolume = item.Float(6);
	}
	return effect;
}

static sEffect ParseEffect(const std::string& text)
{
	const Item item(Replace(WithoutPrefix(text), "/Resources.AssetBundle_Unit/", ""), 5);
	return { .path = item.Text(0),
		.boneName = item.Text(1),
		.addedPosition = item.Vector(2),
		.addedRotation = item.Vector(3),
		.attach = item.Flag(4),
		.useBoneRot = item.Flag(9),
		.followParentRot = item.Flag(5),
		.keep = item.Flag(6),
		.once = item.Flag(8) };
}

static sScreenEffect ParseScreenEffect(const std::string& text)
{
	const Item item(WithoutPrefix(text), 2);
	return { .path = item.Text(0), .hideFrame = item.Float(1) };
}

static sMapTrigger ParseMapTrigger(const std::string& text)
{
	const Item item(text, 2);
	return { item.Text(0), SafeIntParse(item.Text(1)) };
}

static sSndEffect ParseSound(const std::string& text)
{
	const Item item(WithoutPrefix(text), 1);
	return { item.Text(0), item.Name(0), item.Has(1) ? item.Float(1) : 1, item.Flag(2) };
}

/// Never reserves by the count: a damaged one runs into the end of the data instead of into a huge allocation.
template <class T>
static std::vector<T> ReadItems(ByteReader& in, int32_t count, T (*parse)(const std::string&))
{
	std::vector<T> items;
	for (; count > 0; --count)
		items.push_back(parse(ReadText(in)));
	return items;
}

static sEvent ReadEvent(ByteReader& in)
{
	sEvent event;
	event.id = in.Read<int32_t>();
	for (float* number : { &event.frame, &event.endFrame, &event.height, &event.distance })
		*number = ReadFloat(in);
	const int32_t behaviour = in.Read<int32_t>();
	if (behaviour >= 0 && behaviour <= static_cast<int32_t>(eBehaviour::All))
		event.behaviour = static_cast<eBehaviour>(behaviour);
	event.hitAniType = static_cast<eAniEvent_HitAniType>(in.Read<int32_t>());
	event.hitPauseFrameDelay = ReadFloat(in);
	event.shakeType = static_cast<eCameraShakeType>(in.Read<int32_t>());
	event.shakeDuration = ReadFloat(in);
	event.shakePower = ReadFloat(in);
	event.isShakeCurve = in.Read<bool>();
	if (event.isShakeCurve)
		event.shakeCurve = GetStringToAnimCurve(ReadCurveText(in));
	event.projectiles = ReadItems(in, in.Read<int32_t>(), ParseProjectile);
	event.targetEffects = ReadItems(in, in.Read<int32_t>(), ParseTargetEffect);
	event.effects = ReadItems(in, in.Read<int32_t>(), ParseEffect);
	event.screenEffs = ReadItems(in, in.Read<int32_t>(), ParseScreenEffect);
	event.mapTriggers = ReadItems(in, in.Read<int32_t>(), ParseMapTrigger);
	return event;
}

static sEvent ReadSoundEvent(ByteReader& in)
{
	sEvent event;
	event.id = in.Read<int32_t>();
	event.frame = ReadFloat(in);
	const int32_t sounds = in.Read<int32_t>();
	const int32_t voices = in.Read<int32_t>();
	event.soundEffs = ReadItems(in, sounds, ParseSound);
	event.ArrVoice = ReadItems(in, voices, ParseSound);
	return event;
}

static EventTable ReadStates(std::string_view bytes, sEvent (*readEvent)(ByteReader&))
{
	ByteReader in(bytes);
	in.Read<int32_t>(); // the format version: there has only been one layout
	EventTable table;
	for (int32_t states = in.Read<int32_t>(); states > 0; --states)
	{
		table.push_back({ ReadAniInfo(in), {} });
		for (int32_t events = in.Read<int32_t>(); events > 0; --events)
			table.back().events.push_back(readEvent(in));
	}
	return table;
}

EventTable ReadEventFile(std::string_view bytes) { return ReadStates(bytes, ReadEvent); }

static void MergeSounds(sEvent sounds, std::vector<sEvent>& events)
{
	const auto same = std::ranges::find_if(events, [&](const sEvent& event) {
		return event.behaviour == eBehaviour::None && std::abs(event.frame - sounds.frame) <= EPSILON;
	});
	if (same == events.end())
	{
		events.push_back(std::move(sounds));
		return;
	}
	same->soundEffs = std::move(sounds.soundEffs);
	same->ArrVoice = std::move(sounds.ArrVoice);
}

void ReadSoundEventFile(std::string_view bytes, EventTable& table)
{
	const auto find = [&](const sAniState& wanted) {
		return std::ranges::find_if(table, [&](const sAniState& state) { return state.info.stateName == wanted.info.stateName; });
	};
	EventTable sounds = ReadStates(bytes, ReadSoundEvent);
	for (const sAniState& state : sounds)
		if (find(state) == table.end())
			throw std::runtime_error("The event file has no state '" + state.info.stateName + "'.");
	for (sAniState& state : sounds)
		for (sEvent& event : state.events)
			if (!event.soundEffs.empty() || !event.ArrVoice.empty())
				MergeSounds(std::move(event), find(state)->events);
}
