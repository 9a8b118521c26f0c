/*
 * Evaluates keyed curves, colour gradients and named easings at a given time or place. Curves and
 * gradients sort their keys when they are built, and every lookup depends on that order: a binary
 * search finds the two neighbours of the asked place, which are then blended. A curve blends with
 * a cubic that follows the slopes at its keys; a gradient goes by the share of the way between two
 * marks, separately for colour and alpha. Easings keep no state and derive their three forms from
 * one accelerating formula.
 */
#include "engine/core/Curve.h"

#include <algorithm>
#include <cmath>

namespace
{

/// The accelerating half of an easing; the other two forms are mirrored from it.
float Accelerate(eEasing easing, float t)
{
	switch (easing)
	{
	case eEasing::EaseInQuad:
		return t * t;
	case eEasing::EaseInCubic:
		return t * t * t;
	case eEasing::EaseInQuart:
		return t * t * t * t;
	case eEasing::EaseInQuint:
		return t * t * t * t * t;
	case eEasing::EaseInSine:
		return 1 - std::cos(t * kPi / 2);
	case eEasing::EaseInExpo:
		// The power alone gives 2^-10, about 0.001, at t = 0, so the start is pinned to exactly 0.
		return t <= 0 ? 0 : t >= 1 ? 1 : std::exp2(10 * (t - 1));
	case eEasing::EaseInCirc:
		// Beyond t = 1 the term under the root would turn negative and give NaN; max holds it at
		// 0.
		return 1 - std::sqrt(std::max(1 - t * t, 0.0f));
	case eEasing::EaseInBack:
		return t * t * (2.70158f * t - 1.70158f);
	case eEasing::EaseInElastic:
		return t <= 0 ? 0 : t >= 1 ? 1 : -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * kPi / 0.3f);
	case eEasing::EaseInBounce:
	{
		// The bounce is computed backwards from the end, each branch being one arc of a parabola.
		// At t = 0 the last branch gives 1 - (7.5625 * 0.04545² + 0.984375) = 0.
		float left = 1 - t;
		constexpr float kStrength = 7.5625f, kWidth = 2.75f;
		if (left < 1 / kWidth)
			return 1 - kStrength * left * left;
		if (left < 2 / kWidth)
			return left -= 1.5f / kWidth, 1 - (kStrength * left * left + 0.75f);
		if (left < 2.5f / kWidth)
			return left -= 2.25f / kWidth, 1 - (kStrength * left * left + 0.9375f);
		return left -= 2.625f / kWidth, 1 - (kStrength * left * left + 0.984375f);
	}
	default:
		return t;
	}
}

/// Swings past the end a few times and settles on it.
float SpringTo(float t)
{
	t = Clamp01(t);
	// At t = 1 the power is 0, which removes the swing and leaves exactly 1.
	const float swing = std::sin(t * kPi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f) + t;
	return swing * (1 + 1.2f * (1 - t));
}

// Needs sorted marks and at least one of them. Outside the marks both pointers name the same end
// mark.
template <class Mark>
std::pair<const Mark*, const Mark*> Around(const std::vector<Mark>& marks, float place)
{
	const auto next = std::upper_bound(marks.begin(), marks.end(), place, [](float p, const Mark& mark) { return p < mark.at; });
	const Mark* right = next == marks.end() ? &marks.back() : &*next;
	return { next == marks.begin() ? right : &*(next - 1), right };
}

// Equal places give 0 instead of a division by zero, so the left mark wins.
template <class Mark>
float ShareBetween(const Mark& left, const Mark& right, float place)
{
	return right.at > left.at ? (place - left.at) / (right.at - left.at) : 0;
}

} // namespace

Curve::Curve(std::vector<CurveKey> keys) : _keys(std::move(keys))
{
	// Keys with the same time keep their given order, so two of them make a jump: at that time At
	// already returns the later one's value.
	std::stable_sort(_keys.begin(), _keys.end(), [](const CurveKey& a, const CurveKey& b) { return a.time < b.time; });
}

float Curve::EndTime() const { return _keys.empty() ? 0 : _keys.back().time; }

bool Curve::IsEmpty() const { return _keys.empty(); }

Curve Curve::Constant(float value) { return Curve({ { 0, value, 0, 0 } }); }

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue)
{
	const float slope = startTime == endTime ? 0 : (endValue - startValue) / (endTime - startTime);
	return Curve({ { startTime, startValue, slope, slope }, { endTime, endValue, slope, slope } });
}

Curve Curve::EaseInOut(float startTime, float startValue, float endTime, float endValue)
{
	return Curve({ { startTime, startValue, 0, 0 }, { endTime, endValue, 0, 0 } });
}

void Curve::Add(const CurveKey& key)
{
	_keys.insert(
		std::upper_bound(_keys.begin(), _keys.end(), key, [](const CurveKey& a, const CurveKey& b) { return a.time < b.time; }),
		key);
}

float Curve::At(float time) const
{
	if (_keys.empty())
		return 0;
	// Searching for the first key strictly after the time makes b.time greater than a.time below,
	// so the length is never 0.
	const auto next =
		std::upper_bound(_keys.begin(), _keys.end(), time, [](float t, const CurveKey& key) { return t < key.time; });
	if (next == _keys.begin())
		return _keys.front().value;
	if (next == _keys.end())
		return _keys.back().value;

	const CurveKey& a = *(next - 1);
	const CurveKey& b = *next;
	if (std::isinf(a.outSlope) || std::isinf(b.inSlope))
		return a.value;
	const float length = b.time - a.time;
	const float t = (time - a.time) / length;
	const float t2 = t * t, t3 = t2 * t;
	// Slopes are per unit of time while t runs from 0 to 1, hence the factor length. With flat
	// keys of value 0 at time 0 and 10 at time 2, time 1 gives t = 0.5 and the value 5.
	return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.outSlope + (3 * t2 - 2 * t3) * b.value +
		(t3 - t2) * length * b.inSlope;
}

Gradient::Gradient(std::vector<ColorMark> colors, std::vector<AlphaMark> alphas)
	: _colors(std::move(colors)), _alphas(std::move(alphas))
{
	const auto byPlace = [](const auto& a, const auto& b) { return a.at < b.at; };
	std::stable_sort(_colors.begin(), _colors.end(), byPlace);
	std::stable_sort(_alphas.begin(), _alphas.end(), byPlace);
}

Gradient::Gradient(const Color& start, const Color& end)
	: Gradient({ { 0, start }, { 1, end } }, { { 0, start.a }, { 1, end.a } })
{
}

Color Gradient::At(float place) const
{
	Color color;
	if (!_colors.empty())
	{
		const auto [left, right] = Around(_colors, place);
		color = Blend(left->color, right->color, ShareBetween(*left, *right, place));
	}
	// Alpha comes from the alpha marks alone; what the colour marks carry is overwritten.
	color.a = 1;
	if (!_alphas.empty())
	{
		const auto [left, right] = Around(_alphas, place);
		color.a = Blend(left->alpha, right->alpha, ShareBetween(*left, *right, place));
	}
	return color;
}

float Ease(eEasing easing, float t)
{
	if (easing == eEasing::Linear)
		return t;
	if (easing == eEasing::Spring)
		return SpringTo(t);
	// The kinds come in threes (in, out, in and out), with Linear and Spring between the sixth and the seventh group.
	const int place = static_cast<int>(easing) - (easing > eEasing::Spring ? 2 : 0);
	// Steps back to the accelerating form of the same group: EaseOutBack is 27, its place 25, the
	// remainder 1, so 26, EaseInBack, is used.
	const eEasing in = static_cast<eEasing>(static_cast<int>(easing) - place % 3);
	switch (place % 3)
	{
	case 0:
		return Accelerate(in, t);
	case 1:
		return 1 - Accelerate(in, 1 - t);
	default:
		return t < 0.5f ? Accelerate(in, 2 * t) / 2 : 1 - Accelerate(in, 2 - 2 * t) / 2;
	}
}
