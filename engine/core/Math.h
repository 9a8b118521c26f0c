/// Vectors, rotations, colours and rounding: the one place that sets up glm.
///
/// The world looks along +z, with +y up and +x to the right. Angles are degrees wherever a caller sees them. Euler
/// angles turn about z first, then x, then y, and are read back in [0, 360).
#pragma once

#define GLM_FORCE_CTOR_INIT // a vector nobody filled is zero, a rotation identity
#define GLM_FORCE_XYZW_ONLY
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <cstdint>
#include <string_view>

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

inline constexpr Vec3 kForward{ 0, 0, 1 };
inline constexpr Vec3 kUp{ 0, 1, 0 };
inline constexpr Vec3 kRight{ 1, 0, 0 };
inline constexpr float kPi = 3.14159265358979f;

constexpr float ToRadians(float degrees) { return degrees * (kPi / 180.0f); }
constexpr float ToDegrees(float radians) { return radians * (180.0f / kPi); }

Quat FromEuler(const Vec3& degrees);
Vec3 ToEuler(const Quat& rotation);
Quat AxisAngle(const Vec3& axis, float degrees);

/// The rotation whose forward axis is `forward`. No direction at all gives identity.
Quat LookRotation(const Vec3& forward, const Vec3& up = kUp);
/// The shortest turn that brings `from` to `to`.
Quat TurnBetween(const Vec3& from, const Vec3& to);

/// Blends by components along the shorter way and normalises; t is not clamped, so a path may overshoot.
Quat BlendNormalized(const Quat& from, const Quat& to, float t);
/// Blends at an even speed; t is clamped to [0, 1].
Quat BlendSpherical(const Quat& from, const Quat& to, float t);

/// The way back out of a space. A space that has shrunk to nothing along an axis, as popups do before they open, has only
/// the place 0 there: plain division would give positions that are no numbers, and nothing brings those back.
Mat4 InverseOf(const Mat4& pose);

/// Degrees between two directions, 0 to 180.
float AngleBetween(const Vec3& a, const Vec3& b);

/// The same direction with length 1. A vector of length 1e-5 or less has no direction and gives zero.
Vec3 Normalized(const Vec3& vector);
Vec2 Normalized(const Vec2& vector);

/// Equal but for rounding: relative for large numbers, absolute near zero.
bool Approximately(float a, float b);

constexpr float Clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }

/// Straight line from a to b; t is clamped to [0, 1].
constexpr float Blend(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
inline Vec2 Blend(const Vec2& a, const Vec2& b, float t) { return a + (b - a) * Clamp01(t); }
inline Vec3 Blend(const Vec3& a, const Vec3& b, float t) { return a + (b - a) * Clamp01(t); }

// Whole numbers from floats. What does not fit (infinities, not-a-number, too large) gives the smallest int: the rules
// were balanced on machines that do so, and plain C++ casts promise nothing here.
int TruncateToInt(float value);
int FloorToInt(float value);
int CeilToInt(float value);
int RoundToInt(float value); // halves go to the even neighbour
int TruncateToInt(double value);
int FloorToInt(double value);
int CeilToInt(double value);
int RoundToInt(double value);
int64_t TruncateToLong(double value);

struct Color
{
	float r = 1, g = 1, b = 1, a = 1;

	/// Reads "RRGGBB" or "RRGGBBAA", with or without "#". Anything else is white.
	static Color FromHex(std::string_view text);
	/// The same, but tells whether the text was a colour.
	static bool TryFromHex(std::string_view text, Color& out);

	friend constexpr bool operator==(const Color&, const Color&) = default;
	friend constexpr Color operator*(const Color& a, const Color& b) { return { a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a }; }
};

Color Blend(const Color& a, const Color& b, float t);

/// A rectangle by its lowest corner and its size. The far edges do not belong to it, so neighbours never share a point.
struct Rect
{
	float x = 0, y = 0, width = 0, height = 0;

	constexpr float Right() const { return x + width; }
	constexpr float Top() const { return y + height; }
	Vec2 Center() const { return { x + width / 2, y + height / 2 }; }
	Vec2 Size() const { return { width, height }; }
	constexpr bool Contains(float px, float py) const { return px >= x && px < Right() && py >= y && py < Top(); }
	bool Contains(const Vec2& point) const { return Contains(point.x, point.y); }
	constexpr bool Overlaps(const Rect& other) const
	{
		return other.x < Right() && other.Right() > x && other.y < Top() && other.Top() > y;
	}
	friend constexpr bool operator==(const Rect&, const Rect&) = default;
};
