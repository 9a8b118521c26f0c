/*
 * Builds, reads back and blends rotations, inverts poses, and turns floats and hex text into whole
 * numbers and colours, with fallbacks for input that has no plain answer. The direction code rests
 * on Normalized, which gives exact zero for a vector too short to have a direction: TurnBetween
 * and LookRotation compare with that zero to choose their way out.
 */
#include "engine/core/Math.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include <glm/gtc/matrix_inverse.hpp>

namespace
{

// Adds at most one turn, so the input must not lie below -360 degrees; asin and atan2 stay within
// 180. -90 becomes 270.
float ToFullCircle(float radians)
{
	float degrees = ToDegrees(radians);
	if (degrees < 0)
		degrees += 360;
	// A tiny negative angle becomes exactly 360 in single precision.
	return degrees >= 360 ? 0 : degrees;
}

template <class Whole, class Real>
Whole ToWhole(Real value)
{
	constexpr Real low = static_cast<Real>(std::numeric_limits<Whole>::min());
	// -low is the first value above the range, and exact in both precisions. Not-a-number fails the comparison too.
	return value >= low && value < -low ? static_cast<Whole>(value) : std::numeric_limits<Whole>::min();
}

int HexDigit(char c)
{
	if (c >= '0' && c <= '9')
		return c - '0';
	if (c >= 'a' && c <= 'f')
		return c - 'a' + 10;
	if (c >= 'A' && c <= 'F')
		return c - 'A' + 10;
	return -1;
}

} // namespace

Quat AxisAngle(const Vec3& axis, float degrees) { return glm::angleAxis(ToRadians(degrees), Normalized(axis)); }

Quat FromEuler(const Vec3& degrees)
{
	return AxisAngle(kUp, degrees.y) * AxisAngle(kRight, degrees.x) * AxisAngle(kForward, degrees.z);
}

Vec3 ToEuler(const Quat& rotation)
{
	const glm::mat3 m = glm::mat3_cast(glm::normalize(rotation)); // m[column][row]
	// The third column is where forward ends up: (sin y cos x, -sin x, cos y cos x). Rounding may
	// push the sine past 1, where asin gives no number.
	const float sinX = std::clamp(-m[2][1], -1.0f, 1.0f);
	// Looking straight up or down, y and z turn about the same axis: all of the turn is given to y.
	if (std::abs(sinX) > 0.999999f)
		return { ToFullCircle(std::copysign(kPi / 2, sinX)), ToFullCircle(std::atan2(-m[0][2], m[0][0])), 0 };
	return { ToFullCircle(std::asin(sinX)), ToFullCircle(std::atan2(m[2][0], m[2][2])),
		ToFullCircle(std::atan2(m[0][1], m[1][1])) };
}

Quat TurnBetween(const Vec3& from, const Vec3& to)
{
	const Vec3 a = Normalized(from), b = Normalized(to);
	const float cosine = glm::dot(a, b);
	if (a == Vec3() || b == Vec3() || cosine > 0.9999999f)
		return Quat();
	if (cosine < -0.999999f)
	{
		// Opposite directions leave the axis open, so any perpendicular one serves. The choice
		// avoids crossing nearly parallel vectors, which gives almost zero.
		const Vec3 side = std::abs(a.x) < 0.9f ? glm::cross(a, kRight) : glm::cross(a, kUp);
		return AxisAngle(side, 180);
	}
	const Vec3 axis = glm::cross(a, b);
	// Normalising halves the angle without trigonometry: for 90 degrees, w and the axis are both 1
	// long and become 0.707, the cosine and sine of 45.
	return glm::normalize(Quat(1 + cosine, axis.x, axis.y, axis.z));
}

Quat LookRotation(const Vec3& forward, const Vec3& up)
{
	const Vec3 z = Normalized(forward);
	if (z == Vec3())
		return Quat();
	const Vec3 x = Normalized(glm::cross(up, z));
	// With `up` along `forward` no sideways axis is left, and the roll is whatever the shortest
	// turn gives.
	if (x == Vec3())
		return TurnBetween(kForward, z);
	return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

Quat BlendNormalized(const Quat& from, const Quat& to, float t)
{
	// q and -q are the same rotation; a negative dot product means the long way round, so one is
	// flipped.
	const Quat near = glm::dot(from, to) < 0 ? -to : to;
	const Quat sum = from * (1 - t) + near * t;
	return glm::dot(sum, sum) > 0 ? glm::normalize(sum) : from;
}

Quat BlendSpherical(const Quat& from, const Quat& to, float t) { return glm::normalize(glm::slerp(from, to, Clamp01(t))); }

Mat4 InverseOf(const Mat4& pose)
{
	if (std::abs(glm::determinant(glm::mat3(pose))) > 1e-30f)
		return glm::affineInverse(pose);
	// Row i is axis i divided by its squared length, which is a true inverse only for
	// perpendicular axes. An x axis of (2, 0, 0) gives (0.5, 0, 0), and a position of x = 6 gives
	// the offset -3. A vanished axis leaves a row of zeros.
	Mat4 inverse(1);
	for (int i = 0; i < 3; i++)
	{
		const Vec3 axis(pose[i]);
		const float square = glm::dot(axis, axis);
		const Vec3 back = square > 1e-18f ? axis / square : Vec3();
		for (int part = 0; part < 3; part++)
			inverse[part][i] = back[part];
		inverse[3][i] = -glm::dot(back, Vec3(pose[3]));
	}
	return inverse;
}

float AngleBetween(const Vec3& a, const Vec3& b)
{
	// Rounding can carry the product past 1, where acos gives no number. A zero vector counts as
	// 90 degrees from everything.
	return ToDegrees(std::acos(std::clamp(glm::dot(Normalized(a), Normalized(b)), -1.0f, 1.0f)));
}

Vec3 Normalized(const Vec3& vector)
{
	const float length = glm::length(vector);
	return length > 1e-5f ? vector / length : Vec3();
}

Vec2 Normalized(const Vec2& vector)
{
	const float length = glm::length(vector);
	return length > 1e-5f ? vector / length : Vec2();
}

bool Approximately(float a, float b)
{
	const float scale = std::max(std::abs(a), std::abs(b));
	// The tiny second term lets 0 equal 0, since the comparison is strict.
	return std::abs(b - a) < std::max(1e-6f * scale, std::numeric_limits<float>::denorm_min() * 8);
}

int TruncateToInt(float value) { return ToWhole<int>(value); }
int FloorToInt(float value) { return ToWhole<int>(std::floor(value)); }
int CeilToInt(float value) { return ToWhole<int>(std::ceil(value)); }
int RoundToInt(float value) { return ToWhole<int>(std::nearbyint(value)); }
int TruncateToInt(double value) { return ToWhole<int>(std::trunc(value)); }
int FloorToInt(double value) { return ToWhole<int>(std::floor(value)); }
int CeilToInt(double value) { return ToWhole<int>(std::ceil(value)); }
int RoundToInt(double value) { return ToWhole<int>(std::nearbyint(value)); }
int64_t TruncateToLong(double value) { return ToWhole<int64_t>(value); }

bool Color::TryFromHex(std::string_view text, Color& out)
{
	if (text.starts_with('#'))
		text.remove_prefix(1);
	if (text.size() != 6 && text.size() != 8)
		return false;
	float parts[4] = { 0, 0, 0, 1 };
	for (size_t i = 0; i < text.size(); i += 2)
	{
		const int high = HexDigit(text[i]), low = HexDigit(text[i + 1]);
		if (high < 0 || low < 0)
			return false;
		parts[i / 2] = static_cast<float>(high * 16 + low) / 255.0f;
	}
	// Set only on success, so FromHex keeps its white when the text is bad.
	out = { parts[0], parts[1], parts[2], parts[3] };
	return true;
}

Color Color::FromHex(std::string_view text)
{
	Color color;
	TryFromHex(text, color);
	return color;
}

Color Blend(const Color& a, const Color& b, float t)
{
	return { Blend(a.r, b.r, t), Blend(a.g, b.g, t), Blend(a.b, b.b, t), Blend(a.a, b.a, t) };
}
