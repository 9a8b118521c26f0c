/// Small questions that rules and screens ask about table cells, names, chance and directions on the ground.
///
/// What the engine answers itself is not repeated here, but for the number parsers, whose names say what a caller may
/// feed them: those that "try" or return 0 take anything; SafeIntParse and SafeLongParse want a well-formed cell and throw
/// a NumberError for anything else.
#pragma once

#include "engine/core/EnumNames.h"
#include "engine/core/Math.h"
#include "engine/core/Text.h"
#include "schema/AnimationEnums.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class Http;
class Random;

// Table cells --------------------------------------------------------------------------------------------------------

inline int SafeIntParse(std::string_view text) { return ParseInt(text); }
inline int64_t SafeLongParse(std::string_view text) { return ParseLong(text); }
/// 0 for anything that is no number.
inline float SafeParse(std::string_view text) { return ParseFloat(text); }
inline bool SafeTryParse(std::string_view text, float& out) { return TryParseFloat(text, out); }
/// "12.0" and "1e3" are whole numbers, too.
bool SafeTryIntParse(std::string_view text, int& out);
inline bool SafeTryLongParse(std::string_view text, int64_t& out) { return TryParseWhole(text, out); }

/// The member with exactly this name; the value 0 when there is none.
template <NamedEnum E>
E GetEnumByString(std::string_view text)
{
	return EnumFromName<E>(text);
}

/// The numbers of a cell such as "1/ 2 /30". A piece that is no number throws a NumberError.
std::vector<int> SplitTable(std::string_view cell);

// Names and paths ----------------------------------------------------------------------------------------------------

/// "a/b/c" gives "c".
std::string_view GetNameFromPath(std::string_view path);
/// "a/b/c" gives "a".
std::string_view GetFolderFromPath(std::string_view path);
/// What stands before the last such character: "Icon-Item-JPN" gives "Icon-Item". The whole text without one.
std::string_view GetStringFirstIndexOf(std::string_view text, char character);
/// What stands after the last such character; the whole text without one.
std::string_view GetStringLastIndexOf(std::string_view text, char character);
/// "icon.png" becomes "icon".
void DeleteExt(std::string& text);
/// Whether a reader sees at most so many characters.
inline bool IsStringLengthCheck(std::string_view text, int limit) { return CountVisibleCharacters(text) <= limit; }

// Numbers and lists --------------------------------------------------------------------------------------------------

/// Tolerance for comparing times within an animation.
inline constexpr float EPSILON = 0.0001f;

/// 0 where nothing can be divided.
inline float Division(float numerator, float denominator)
{
	return std::abs(denominator) < 0.000001f ? 0 : numerator / denominator;
}
/// How many percent of `base` the value is.
inline float GetRatio(int64_t base, int64_t current)
{
	return base == 0 ? 0 : static_cast<float>(current) / static_cast<float>(base) * 100;
}
/// A random value on a grid: with a ratio of 10, one of 0.5, 0.6, ..., 1.0.
float GetRandom(Random& random, float min, float max, float ratio);

template <class T>
bool AddUnique(std::vector<T>& list, const T& item)
{
	if (std::find(list.begin(), list.end(), item) != list.end())
		return false;
	list.push_back(item);
	return true;
}

/// The largest value over the list, but never less than 0.
template <class List, class Value>
int GetMaxIntValue(const List& list, const Value& valueOf)
{
	int largest = 0;
	for (const auto& item : list)
		largest = std::max<int>(largest, valueOf(item));
	return largest;
}

// Places and directions ----------------------------------------------------------------------------------------------

/// 0 to 360 becomes -180 to 180.
inline float EulerAngleToSignedAngle(float angle) { return angle > 180 ? angle - 360 : angle; }
/// A direction of a stick or a map as one on the ground.
inline Vec3 Get3DDirFrom2DDir(const Vec2& direction) { return Normalized(Vec3(direction.x, 0, direction.y)); }
inline Vec2 Get2DDirFrom3DDir(const Vec3& direction) { return { direction.x, direction.z }; }
/// From `mine` to `target` along the ground.
inline Vec3 GetDirWithoutY(const Vec3& target, const Vec3& mine)
{
	return Normalized(Vec3(target.x - mine.x, 0, target.z - mine.z));
}
inline float GetDistanceWithoutY(const Vec3& a, const Vec3& b) { return glm::length(Vec2(a.x - b.x, a.z - b.z)); }
/// A point on the curve from p0 to p2 that is drawn towards p1.
Vec3 Bezier(const Vec3& p0, const Vec3& p1, const Vec3& p2, float t);
/// On which side of `forward` a direction points, seen along `up`: 1, -1, or 0 for neither.
float AngleDir(const Vec3& forward, const Vec3& direction, const Vec3& up);

/// The lower left corner of the screen, where a virtual stick stands.
inline bool IsInJoystickArea(const Vec2& touch, const Vec2& screen)
{
	return touch.x <= 0.3f * screen.x && touch.y <= 0.45f * screen.y;
}
inline bool IsInViewportPoint(float value, float min, float max) { return min <= value && value <= max; }
/// Whether a point of the viewport lies before the camera and, sideways, between the bounds.
inline bool IsInViewPort(const Vec3& point, float min, float max)
{
	return IsInViewportPoint(point.x, min, max) && point.z > 0 && IsInViewportPoint(point.y, 0, 1);
}

// Bytes and messages -------------------------------------------------------------------------------------------------

/// In lower-case hexadecimal.
std::string ToMD5(std::string_view text);
/// A long text for places that take only short plain ones.
std::string CompressString(std::string_view text);
/// Posts a message to a chat of the makers. Nobody waits for the answer.
void SendWebHook(Http& http, const std::string& address, const std::string& message);

// Animation events ---------------------------------------------------------------------------------------------------

inline bool IsAnyMeleeAttack(eBehaviour behaviour) { return behaviour == eBehaviour::Attack; }
inline bool IsRangeAttack(eBehaviour behaviour) { return behaviour == eBehaviour::Projectile; }
inline bool IsAnyAttack(eBehaviour behaviour) { return IsAnyMeleeAttack(behaviour) || IsRangeAttack(behaviour); }
