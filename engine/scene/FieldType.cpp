/*
 * Turns the texts of templates into field values. The numeric readers share two strict helpers
 * that must use up the whole text, and vectors, angles and curve keys are built on them. A text
 * that does not fit throws a std::runtime_error; plain strings and arguments take what comes.
 */
#include "engine/scene/FieldType.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

template <class Number>
static Number ReadNumber(std::string_view text, const char* expected)
{
	Number number{};
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	const bool isNone = number != number; // "nan"
	// Leftovers count as errors: "12px" gives 12 but ends before "px". Numbers too large for the
	// type are refused as well, and so are leading blanks, which from_chars does not skip.
	if (error != std::errc() || end != text.data() + text.size() || isNone)
		throw std::runtime_error("'" + std::string(text) + "' is not " + expected + ".");
	return number;
}

/// Reads exactly `count` numbers with blanks or commas between them.
static void ReadNumbers(float* numbers, int count, std::string_view text, const char* expected)
{
	constexpr std::string_view separators = " ,\t\n";
	std::string_view rest = text;
	for (int i = 0; i < count; ++i)
	{
		// When only separators are left, the search gives npos; the minimum turns that into the
		// remaining length, so the word becomes empty and is reported as missing. For "1, 2" the
		// second round skips the comma and the blank and reads "2".
		rest.remove_prefix(std::min(rest.find_first_not_of(separators), rest.size()));
		const std::string_view word = rest.substr(0, rest.find_first_of(separators));
		if (word.empty())
			throw std::runtime_error("'" + std::string(text) + "' is not " + expected + ".");
		numbers[i] = ReadNumber<float>(word, "a number");
		rest.remove_prefix(word.size());
	}
	if (rest.find_first_not_of(separators) != std::string_view::npos)
		throw std::runtime_error("'" + std::string(text) + "' is more than " + expected + ".");
}

void ReadField(bool& field, std::string_view text)
{
	if (text != "true" && text != "false")
		throw std::runtime_error("'" + std::string(text) + "' is neither true nor false.");
	field = text == "true";
}

std::int64_t ReadWhole(std::string_view text, std::int64_t lowest, std::int64_t highest)
{
	// Read with 64 bits and checked before the caller narrows it: 300 for an 8-bit unsigned field
	// is refused instead of wrapping to 44.
	const std::int64_t number = ReadNumber<std::int64_t>(text, "a whole number");
	if (number < lowest || number > highest)
		throw std::runtime_error(
			std::string(text) + " is not between " + std::to_string(lowest) + " and " + std::to_string(highest) + ".");
	return number;
}

void ReadField(float& field, std::string_view text) { field = ReadNumber<float>(text, "a number"); }

void ReadField(double& field, std::string_view text) { field = ReadNumber<double>(text, "a number"); }

void ReadField(std::string& field, std::string_view text) { field = text; }

// Written from x onwards, which relies on the floats of a vector lying next to each other in
// order.
void ReadField(Vec2& field, std::string_view text) { ReadNumbers(&field.x, 2, text, "two numbers"); }

void ReadField(Vec3& field, std::string_view text) { ReadNumbers(&field.x, 3, text, "three numbers"); }

void ReadField(Vec4& field, std::string_view text) { ReadNumbers(&field.x, 4, text, "four numbers"); }

void ReadField(Quat& field, std::string_view text)
{
	// Read apart, so the field keeps its old rotation if the text is wrong.
	Vec3 degrees;
	ReadField(degrees, text);
	field = FromEuler(degrees);
}

void ReadField(Color& field, std::string_view text)
{
	if (!Color::TryFromHex(text, field))
		throw std::runtime_error("'" + std::string(text) + "' is not a colour. Write RRGGBB or RRGGBBAA.");
}

void ReadField(Curve& field, std::string_view text)
{
	if (text == "Linear" || text == "EaseInOut")
	{
		field = text == "Linear" ? Curve::Linear(0, 0, 1, 1) : Curve::EaseInOut(0, 0, 1, 1);
		return;
	}
	std::vector<CurveKey> keys;
	for (const std::string_view piece : Split(text, ','))
	{
		const std::string_view key = Trim(piece);
		float numbers[4] = {};
		// Counts blanks, so the key has to be trimmed first: in "0 0, 0.3 1.2" the second piece
		// starts with a blank that would make two and ask for four numbers. A key of two leaves
		// both slopes at 0.
		const bool hasSlopes = std::count(key.begin(), key.end(), ' ') > 1;
		ReadNumbers(numbers, hasSlopes ? 4 : 2, key, hasSlopes ? "a key of four numbers" : "a key of two numbers");
		keys.push_back({ numbers[0], numbers[1], numbers[2], numbers[3] });
	}
	field = Curve(std::move(keys));
}

void ReadField(Gradient& field, std::string_view text)
{
	std::vector<Color> colors;
	for (const std::string_view word : Split(text, ' '))
		if (!word.empty())
			ReadField(colors.emplace_back(), word);
	std::vector<Gradient::ColorMark> marks;
	std::vector<Gradient::AlphaMark> alphas;
	for (std::size_t i = 0; i < colors.size(); ++i)
	{
		// Three colours land at 0, 0.5 and 1. A single one stands at 0, which also avoids dividing
		// by zero.
		const float at = colors.size() > 1 ? static_cast<float>(i) / static_cast<float>(colors.size() - 1) : 0;
		marks.push_back({ at, colors[i] });
		alphas.push_back({ at, colors[i].a });
	}
	field = Gradient(std::move(marks), std::move(alphas));
}

void ReadField(Argument& field, std::string_view text)
{
	const char* const end = text.data() + text.size();
	int whole = 0;
	float number = 0;
	// The whole number is tried first, and each attempt must use up the text: "10" becomes an int,
	// "1.5" a float because the int stops at the point, and "12px" stays a text. A whole number
	// too large for an int, such as 3000000000, becomes a float.
	if (const auto read = std::from_chars(text.data(), end, whole); read.ec == std::errc() && read.ptr == end)
		field = whole;
	else if (const auto read = std::from_chars(text.data(), end, number); read.ec == std::errc() && read.ptr == end)
		field = number;
	else
		field = std::string(text);
}
