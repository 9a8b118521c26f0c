/// Animation curves, values that change over time as a designer drew them: curves, colour gradients and the named easings.
#pragma once

#include "engine/core/EnumNames.h"
#include "engine/core/Math.h"

#include <vector>

struct CurveKey
{
	float time = 0;
	float value = 0;
	float inSlope = 0;  // slope on the left side of the key, in value per time
	float outSlope = 0; // and on its right; an infinite slope holds the left value up to the next key

	friend constexpr bool operator==(const CurveKey&, const CurveKey&) = default;
};

/// A smooth line through keys. Before the first key and after the last one the value stays as it is there.
class Curve
{
public:
	Curve() = default;
	/// Keys may come in any order.
	explicit Curve(std::vector<CurveKey> keys);

	static Curve Constant(float value);
	static Curve Linear(float startTime, float startValue, float endTime, float endValue);
	/// Starts and ends at rest: 3t² − 2t³.
	static Curve EaseInOut(float startTime, float startValue, float endTime, float endValue);

	/// Without keys the value is 0.
	float At(float time) const;
	void Add(const CurveKey& key);

	const std::vector<CurveKey>& Keys() const { return _keys; }
	bool IsEmpty() const;
	/// The time of the last key.
	float EndTime() const;

	friend bool operator==(const Curve&, const Curve&) = default;

private:
	std::vector<CurveKey> _keys; // by time
};

/// Colours along a line from 0 to 1; colour and opacity have marks of their own.
class Gradient
{
public:
	struct ColorMark
	{
		float at;
		Color color;
	};
	struct AlphaMark
	{
		float at;
		float alpha;
	};

	Gradient() = default;
	Gradient(std::vector<ColorMark> colors, std::vector<AlphaMark> alphas = {});
	Gradient(const Color& start, const Color& end);

	/// White and opaque where there are no marks.
	Color At(float place) const;

private:
	std::vector<ColorMark> _colors;
	std::vector<AlphaMark> _alphas;
};

enum class eEasing
{
	EaseInQuad,
	EaseOutQuad,
	EaseInOutQuad,
	EaseInCubic,
	EaseOutCubic,
	EaseInOutCubic,
	EaseInQuart,
	EaseOutQuart,
	EaseInOutQuart,
	EaseInQuint,
	EaseOutQuint,
	EaseInOutQuint,
	EaseInSine,
	EaseOutSine,
	EaseInOutSine,
	EaseInExpo,
	EaseOutExpo,
	EaseInOutExpo,
	EaseInCirc,
	EaseOutCirc,
	EaseInOutCirc,
	Linear,
	Spring,
	EaseInBounce,
	EaseOutBounce,
	EaseInOutBounce,
	EaseInBack,
	EaseOutBack,
	EaseInOutBack,
	EaseInElastic,
	EaseOutElastic,
	EaseInOutElastic
};
ENUM_NAMES(eEasing, EaseInQuad, EaseOutQuad, EaseInOutQuad, EaseInCubic, EaseOutCubic, EaseInOutCubic, EaseInQuart, EaseOutQuart,
	EaseInOutQuart, EaseInQuint, EaseOutQuint, EaseInOutQuint, EaseInSine, EaseOutSine, EaseInOutSine, EaseInExpo, EaseOutExpo,
	EaseInOutExpo, EaseInCirc, EaseOutCirc, EaseInOutCirc, Linear, Spring, EaseInBounce, EaseOutBounce, EaseInOutBounce,
	EaseInBack, EaseOutBack, EaseInOutBack, EaseInElastic, EaseOutElastic, EaseInOutElastic)

/// How far along the way an easing is at the share t of its time: 0 at 0 and 1 at 1, possibly beyond in between.
float Ease(eEasing easing, float t);

inline float Ease(eEasing easing, float start, float end, float t) { return start + (end - start) * Ease(easing, t); }
inline Vec3 Ease(eEasing easing, const Vec3& start, const Vec3& end, float t) { return start + (end - start) * Ease(easing, t); }
