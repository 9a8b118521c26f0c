/*
 * Rewrites the keys of a clip's track in place, so that straight lines between them are enough,
 * and then thins them out. Values lie flat, `width` numbers for each key. MakeLinear has to come
 * first, since DropNeedlessKeys expects a single value per key while cubic tracks carry three.
 * Both need a track with at least one key.
 */
#include "tools/import/KeyReduction.h"

#include "tools/import/Gltf.h"

#include <algorithm>
#include <cmath>

// Keys A, B, C at 0, 1, 2 become A, A, B, B, C at 0, 1, 1, 2, 2. Two keys at one moment make the
// jump.
static void MakeSteps(ClipTrack& track, std::size_t width)
{
	std::vector<float> times, values;
	const auto add = [&](float time, std::size_t key) {
		times.push_back(time);
		for (std::size_t k = 0; k < width; ++k)
			values.push_back(track.values[key * width + k]);
	};
	for (std::size_t key = 0; key < track.times.size(); ++key)
	{
		if (key > 0)
			add(track.times[key], key - 1); // the old value up to the very moment of the new one
		add(track.times[key], key);
	}
	track.times = std::move(times);
	track.values = std::move(values);
}

/// Each key has three values: the slope before it, itself and the slope after it.
static void MakeStraight(ClipTrack& track, std::size_t width)
{
	constexpr float kStep = 1.0f / 60;
	std::vector<float> times, values;
	const auto at = [&](std::size_t key, std::size_t which, std::size_t k) {
		return track.values[(key * 3 + which) * width + k];
	};
	for (std::size_t key = 0; key + 1 < track.times.size(); ++key)
	{
		const float start = track.times[key], length = track.times[key + 1] - start;
		// A gap of 0.04 seconds is 2.4 steps long and is cut into 3. At least one step is made, so
		// that a gap of no length still writes its first key.
		const int steps = std::max(1, CeilToInt(length / kStep));
		for (int step = 0; step < steps; ++step)
		{
			const float t = static_cast<float>(step) / static_cast<float>(steps), t2 = t * t, t3 = t2 * t;
			times.push_back(start + t * length);
			// A cubic Hermite curve. The slopes are per second, hence the factor `length`. At t =
			// 0 only the key's own value is left, so the original keys are met exactly.
			for (std::size_t k = 0; k < width; ++k)
				values.push_back((2 * t3 - 3 * t2 + 1) * at(key, 1, k) + (t3 - 2 * t2 + t) * length * at(key, 2, k) +
					(3 * t2 - 2 * t3) * at(key + 1, 1, k) + (t3 - t2) * length * at(key + 1, 0, k));
		}
	}
	times.push_back(track.times.back());
	for (std::size_t k = 0; k < width; ++k)
		values.push_back(at(track.times.size() - 1, 1, k));
	track.times = std::move(times);
	track.values = std::move(values);
}

void MakeLinear(ClipTrack& track, std::string_view interpolation)
{
	const std::size_t width = track.WidthOf(track.target);
	const bool cubic = interpolation == "CUBICSPLINE";
	if (track.values.size() != track.times.size() * width * (cubic ? 3 : 1))
		throw GltfError("a track of a clip has not one value for each time");
	if (cubic)
		MakeStraight(track, width);
	else if (interpolation == "STEP")
		MakeSteps(track, width);
}

/// How far a value may lie from the line before anybody sees it: tenths of a millimetre, hundredths of a degree.
static float ToleranceOf(ClipTrack::eTarget target) { return target == ClipTrack::BlendShape ? 0.05f : 0.0001f; }

void DropNeedlessKeys(ClipTrack& track)
{
	const std::size_t width = track.WidthOf(track.target), count = track.times.size();
	const float tolerance = ToleranceOf(track.target);
	// Tests all keys in between against the line, not just the newest, so small errors cannot add
	// up. A NaN fails the comparison, and its key is kept.
	const auto isOnLine = [&](std::size_t from, std::size_t to) {
		const float length = track.times[to] - track.times[from];
		for (std::size_t key = from + 1; key < to; ++key)
			for (std::size_t k = 0; k < width; ++k)
			{
				const float a = track.values[from * width + k], b = track.values[to * width + k];
				const float t = length > 0 ? (track.times[key] - track.times[from]) / length : 0;
				if (!(std::abs(a + (b - a) * t - track.values[key * width + k]) <= tolerance))
					return false;
			}
		return true;
	};
	std::vector<float> times, values;
	const auto keep = [&](std::size_t key) {
		times.push_back(track.times[key]);
		for (std::size_t k = 0; k < width; ++k)
			values.push_back(track.values[key * width + k]);
	};
	keep(0);
	// Values 0, 1, 2, 0 at times 0 to 3: key 1 lies on the line from 0 to 2 and goes; key 2 is off
	// the line from 0 to 3 and stays, as does the last. The first of two keys at one moment stays
	// too, or a step would turn into a slope.
	for (std::size_t last = 0, next = 1; next < count; ++next)
		if (next + 1 == count || !isOnLine(last, next + 1) || track.times[next + 1] == track.times[next])
		{
			keep(next);
			last = next;
		}
	// A track that stands still needs one key.
	const bool still = std::equal(values.begin() + static_cast<std::ptrdiff_t>(width), values.end(), values.begin(),
		[&](float a, float b) { return std::abs(a - b) <= tolerance; });
	if (still)
		times.resize(1), values.resize(width);
	track.times = std::move(times);
	track.values = std::move(values);
}
