#include "engine/scene/FieldType.h"

#include <charconv>
#include <stdexcept>

template <class Number>
static Number ReadNumber(std::string_view text, const char* expected)
{
	Number number{};
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	if (error != std::errc() || end != text.data() + text.size())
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

void ReadField(int& field, std::string_view text)
{
	field = ReadNumber<int>(text, "a whole number");
}

void ReadField(unsigned& field, std::string_view text)
{
	field = ReadNumber<unsigned>(text, "a whole number from 0 on");
}

void ReadField(float& field, std::string_view text)
{
	field = ReadNumber<float>(text, "a number");
}

void ReadField(std::string& field, std::string_view text)
{
	field = text;
}

void ReadField(Vec2& field, std::string_view text)
{
	ReadNumbers(&field.x, 2, text, "two numbers");
}

void ReadField(Vec3& field, std::string_view text)
{
	ReadNumbers(&field.x, 3, text, "three numbers");
}

void ReadField(Vec4& field, std::string_view text)
{
	ReadNumbers(&field.x, 4, text, "four numbers");
}

void ReadField(Quat& field, std::string_view text)
{
	Vec3 degrees;
	ReadField(degrees, text);
	field = FromEuler(degrees);
}

void ReadField(Color& field, std::string_view text)
{
	if (!Color::TryFromHex(text, field))
		throw std::runtime_error("'" + std::string(text) + "' is not a colour. Write RRGGBB or RRGGBBAA.");
}
