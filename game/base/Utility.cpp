/*
 * Helpers for table cells, names, chance, curves and messages; each works from its arguments alone
 * and keeps no state between calls.
 */
#include "game/base/Utility.h"

#include "engine/core/Codecs.h"
#include "engine/core/Http.h"
#include "engine/core/Random.h"

#include <limits>

#include <nlohmann/json.hpp>

bool SafeTryIntParse(std::string_view text, int& out)
{
	// Parsed in 64 bits first, so that 3000000000 is recognised as too large for an int and gives
	// false and 0 instead of wrapping.
	int64_t value = 0;
	const bool fits =
		TryParseWhole(text, value) && value >= std::numeric_limits<int>::min() && value <= std::numeric_limits<int>::max();
	out = fits ? static_cast<int>(value) : 0;
	return fits;
}

std::vector<int> SplitTable(std::string_view cell)
{
	std::vector<int> numbers;
	const std::string text = Replace(cell, " ", "");
	if (!text.empty())
		ForEachPiece(text, '/', [&numbers](std::string_view piece) { numbers.push_back(SafeIntParse(piece)); });
	return numbers;
}

std::string_view GetNameFromPath(std::string_view path) { return GetStringLastIndexOf(path, '/'); }
std::string_view GetFolderFromPath(std::string_view path) { return path.substr(0, path.find('/')); }
// Without a match rfind gives npos, and substr then keeps the whole text.
std::string_view GetStringFirstIndexOf(std::string_view text, char character) { return text.substr(0, text.rfind(character)); }
std::string_view GetStringLastIndexOf(std::string_view text, char character)
{
	const size_t last = text.rfind(character);
	return last == std::string_view::npos ? text : text.substr(last + 1);
}

void DeleteExt(std::string& text) { text.resize(GetStringFirstIndexOf(text, '.').size()); }

float GetRandom(Random& random, float min, float max, float ratio)
{
	// The draw is made among whole grid steps: 0.5 to 1.0 with a ratio of 10 draws 5 to 10 and
	// divides by 10 again. Both ends are included.
	return static_cast<float>(random.IntInclusive(TruncateToInt(min * ratio), TruncateToInt(max * ratio))) / ratio;
}

Vec3 Bezier(const Vec3& p0, const Vec3& p1, const Vec3& p2, float t)
{
	const float rest = 1 - t;
	return rest * rest * p0 + 2 * rest * t * p1 + t * t * p2;
}

float AngleDir(const Vec3& forward, const Vec3& direction, const Vec3& up)
{
	// With forward (0,0,1), direction (1,0,0) and up (0,1,0) the cross product is (0,1,0), so the
	// result is 1. A parallel or opposite direction gives 0.
	const float side = glm::dot(glm::cross(forward, direction), up);
	return side > 0 ? 1.0f : side < 0 ? -1.0f : 0.0f;
}

std::string ToMD5(std::string_view text) { return Md5(text); }
std::string CompressString(std::string_view text) { return Base64(Gzip(text)); }

void SendWebHook(Http& http, const std::string& address, const std::string& message)
{
	// The JSON library throws on text that is not valid UTF-8, so the message is repaired before
	// dump.
	const std::string body = nlohmann::json{ { "text", ToValidUtf8(message) } }.dump();
	http.Post(address, body, "application/json; charset=UTF-8", [](const HttpAnswer&) {}).Detach();
}
