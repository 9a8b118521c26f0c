/*
 * Fills placeholders in a text and writes single values. FormatTo copies the text and hands each
 * placeholder's value to FormatValue::AppendTo, which picks a writer by the value's type. For
 * numbers ReadStandard tells a letter format such as "F2" from a pattern such as "#,##0"; where
 * rounding or layout is needed, the number first becomes Digits, so that both happen on decimal
 * digits. The writers append to the caller's string, so a FormatError thrown midway leaves there
 * what was written before it.
 */
#include "engine/core/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <utility>

namespace
{

/// A decimal number as its digits: 0.d1d2d3... times ten to the power of `scale`.
struct Digits
{
	// Room for the 20 digits of the largest uint64_t; there is no closing zero, `count` says where
	// they end.
	char digits[24] = {};
	// Trailing zeros are not kept, so a count of 0 stands for the number zero.
	int count = 0;
	// 1200 is "12" with scale 4, and 0.00123 is "123" with scale -2.
	int scale = 0;
	bool negative = false;

	bool IsZero() const { return count == 0; }

	static Digits FromWhole(uint64_t magnitude, bool negative)
	{
		Digits number;
		number.negative = negative && magnitude != 0;
		const char* end = std::to_chars(number.digits, std::end(number.digits), magnitude).ptr;
		// A whole number has all its digits before the point, so scale equals their count. It is
		// set before the zeros are dropped, or 1200 would turn into 12.
		number.count = number.scale = static_cast<int>(end - number.digits);
		number.DropTrailingZeros();
		return number;
	}

	static Digits FromReal(double value, int precision)
	{
		Digits number;
		char text[40];
		// One digit stands before the point in this notation, so `precision` digits in all need
		// one decimal less.
		const char* end = std::to_chars(text, std::end(text), std::abs(value), std::chars_format::scientific, precision - 1).ptr;
		const char* exponent = std::find(text, const_cast<char*>(end), 'e');
		for (const char* c = text; c != exponent; c++)
			if (*c != '.')
				number.digits[number.count++] = *c;
		int power = 0;
		// from_chars does not accept a leading '+', so that is stepped over; a '-' is left for it
		// to read.
		std::from_chars(exponent + (exponent[1] == '+' ? 2 : 1), end, power);
		// The text reads d.ddd but scale counts from 0.dddd, hence one more: 1.5e+02 is "15" with
		// scale 3.
		number.scale = power + 1;
		number.negative = std::signbit(value);
		number.DropTrailingZeros();
		return number;
	}

	/// Keeps the first `places` digits; halves go away from zero, judged by the digits that are there.
	void Round(int places)
	{
		if (places >= count)
			return;
		// With 0 places the first digit decides, so 0.7 becomes 1. Below 0 the cut lies further
		// left, where the number is less than a tenth of one unit, so it goes to zero.
		const bool up = places >= 0 && digits[places] >= '5';
		count = std::max(places, 0);
		if (up)
		{
			// Nines carry over to the digit before them and become zeros, which are not kept. 9.96
			// cut to two digits loses both nines and becomes "1" with scale 2, which is 10.
			while (count > 0 && digits[count - 1] == '9')
				count--;
			if (count > 0)
				digits[count - 1]++;
			else
			{
				digits[count++] = '1';
				scale++;
			}
		}
		DropTrailingZeros();
	}

	/// The digit that stands `place` places behind the first one; zero where there is none.
	char At(int place) const { return place >= 0 && place < count ? digits[place] : '0'; }

private:
	void DropTrailingZeros()
	{
		while (count > 0 && digits[count - 1] == '0')
			count--;
		if (count == 0)
		{
			// Zero has one form only, so a sign left from before the rounding goes as well: -0.001
			// with two decimals is written 0.00.
			scale = 0;
			negative = false; // nothing is ever shown as "-0"
		}
	}
};

[[noreturn]] void Fail(std::string_view format, const char* problem)
{
	throw FormatError("The format '" + std::string(format) + "' " + problem);
}

void AppendFixed(std::string& out, Digits number, int decimals, bool grouped)
{
	// `scale` digits stand before the point: 1234.567 with two decimals keeps 4 + 2 digits and
	// becomes 1234.57. The sign and the whole places are read only afterwards, since rounding may
	// change both.
	number.Round(number.scale + decimals);
	if (number.negative)
		out += '-';
	// At least one place, so 0.5 gets its leading zero: At gives '0' for a place before the first
	// digit.
	const int whole = std::max(number.scale, 1);
	for (int place = whole; place > 0; place--)
	{
		out += number.At(number.scale - place);
		// Places count from the point, so 1234567 gets a comma after places 7 and 4: 1,234,567.
		if (grouped && place > 1 && place % 3 == 1)
			out += ',';
	}
	if (decimals > 0)
		out += '.';
	for (int place = 0; place < decimals; place++)
		out += number.At(number.scale + place);
}

void AppendExponent(std::string& out, int power, char letter, int minimumDigits, bool plus)
{
	out += letter;
	if (power < 0)
		out += '-';
	else if (plus)
		out += '+';
	const std::string text = std::to_string(std::abs(power));
	// The sign is not counted: power 5 with three digits and a plus gives "+005".
	out.append(std::max(minimumDigits - static_cast<int>(text.size()), 0), '0');
	out += text;
}

void AppendScientific(std::string& out, Digits number, int decimals, char letter)
{
	number.Round(decimals + 1);
	if (number.negative)
		out += '-';
	out += number.At(0);
	if (decimals > 0)
		out += '.';
	for (int place = 1; place <= decimals; place++)
		out += number.At(place);
	// One digit stands before the point, so 1234.5 with scale 4 has the power 3. Zero has scale 0
	// and would come out as -1, so it is set apart.
	AppendExponent(out, number.IsZero() ? 0 : number.scale - 1, letter, 3, true);
}

/// As short as possible: plain digits while they fit into the precision, else a power of ten.
void AppendGeneral(std::string& out, Digits number, int precision)
{
	number.Round(precision);
	if (number.negative)
		out += '-';
	// Taken after rounding. With precision 3, 1234 has scale 4 and becomes 1.23E+03; 0.0001 has
	// scale -3 and stays plain, while 0.00001 becomes 1E-05.
	const bool scientific = number.scale > precision || number.scale < -3;
	const int whole = scientific ? 1 : number.scale;
	if (whole <= 0)
		out += '0';
	for (int place = 0; place < whole; place++)
		out += number.At(place);
	if (number.count > whole && !number.IsZero())
		out += '.';
	// For 0.0001 `whole` is -3, so the loop starts before the first digit and writes the three
	// zeros ahead of the 1.
	for (int place = whole; place < number.count; place++)
		out += number.At(place);
	if (scientific)
		AppendExponent(out, number.scale - 1, 'E', 2, true);
}

/// One of the up to three parts of a pattern: "positive;negative;zero".
std::string_view SectionOf(std::string_view pattern, int wanted)
{
	// A ';' inside quotes or behind a backslash does not divide. A part that is not there comes
	// back empty just like one without content, so callers treat both alike.
	size_t start = 0;
	for (int section = 0;; section++)
	{
		size_t end = start;
		char quote = 0;
		for (; end < pattern.size(); end++)
		{
			const char c = pattern[end];
			if (quote)
				quote = c == quote ? 0 : quote;
			else if (c == '\'' || c == '"')
				quote = c;
			else if (c == '\\')
				end++;
			else if (c == ';')
				break;
		}
		// A backslash at the very end has moved `end` past the pattern.
		end = std::min(end, pattern.size());
		if (section == wanted)
			return pattern.substr(start, end - start);
		if (end >= pattern.size())
			return {};
		start = end + 1;
	}
}

/// What a pattern asks for, read before the first digit is written.
struct PatternPlan
{
	int digits = 0;     // places for digits, before and after the point
	int point = -1;     // how many of them stand before the point
	int firstZero = -1; // the place of the first and behind the last "0"
	int lastZero = 0;
	int shift = 0; // powers of ten: "%" adds two, a "," right before the point takes three
	bool grouped = false;
	bool scientific = false;

	explicit PatternPlan(std::string_view pattern)
	{
		// `comma` is the number of digit places before the latest run of commas, `commas` the
		// length of that run. What the run means is known only once more digits or the point have
		// followed.
		int comma = -1, commas = 0;
		for (size_t i = 0; i < pattern.size(); i++)
		{
			switch (pattern[i])
			{
			case '0':
				if (firstZero < 0)
					firstZero = digits;
				lastZero = digits + 1;
				[[fallthrough]];
			case '#':
				digits++;
				break;
			case '.':
				if (point < 0)
					point = digits;
				break;
			case ',':
				// Commas before the first digit place or behind the point have no effect.
				if (digits == 0 || point >= 0)
					break;
				if (comma == digits)
					commas++;
				else
				{
					// The earlier run has digits behind it, so it asked for grouping: "#,##0,"
					// groups by its first comma and divides by a thousand with its last.
					grouped = grouped || comma >= 0;
					comma = digits;
					commas = 1;
				}
				break;
			case '%':
				shift += 2;
				break;
			case '\'':
			case '"':
				// Quoted characters take no part in the plan. A quote that is not closed reaches
				// to the end.
				i = std::min(pattern.find(pattern[i], i + 1), pattern.size());
				break;
			case '\\':
				i++;
				break;
			case 'E':
			case 'e':
				scientific = scientific || ExponentZeros(pattern, i) > 0;
				break;
			default:
				break;
			}
		}
		if (point < 0)
			point = digits;
		// In "0,," both commas stand right before the point, so shift is -6 and 12000000 is
		// written as 12.
		if (comma == point)
			shift -= 3 * commas;
		else if (comma >= 0)
			grouped = true;
	}

	/// How many zeros follow an exponent "E0", "E+0" or "E-0"; 0 when it is a plain letter.
	static int ExponentZeros(std::string_view pattern, size_t at)
	{
		// "E+00" gives 2, while the "E" in "EUR" gives 0 and is written as a letter.
		size_t i = at + 1;
		if (i < pattern.size() && (pattern[i] == '+' || pattern[i] == '-'))
			i++;
		const size_t start = i;
		while (i < pattern.size() && pattern[i] == '0')
			i++;
		return static_cast<int>(i - start);
	}
};

void AppendPattern(std::string& out, const Digits& original, std::string_view pattern)
{
	// The part is chosen by the rounded value, and rounding needs the part: so it may have to be chosen twice.
	int section = 0;
	// An empty part counts as absent: zero and negative numbers then use the first part, where a
	// negative number gets its '-' below.
	if (original.IsZero())
		section = SectionOf(pattern, 2).empty() ? 0 : 2;
	else if (original.negative && !SectionOf(pattern, 1).empty())
		section = 1;
	std::string_view part = SectionOf(pattern, section);
	PatternPlan plan(part);
	Digits number = original;
	const auto round = [&] {
		// Zero must keep its scale of 0, so the shift is not added to it.
		if (number.IsZero())
			return;
		number.scale += plan.shift;
		number.Round(plan.scientific ? plan.digits : number.scale + plan.digits - plan.point);
	};
	round();
	// With "0.0;-0.0;none", 0.04 first takes part 0 and rounds to zero there, so "none" is written
	// instead.
	if (number.IsZero() && !original.IsZero() && section != 2 && !SectionOf(pattern, 2).empty())
	{
		section = 2;
		part = SectionOf(pattern, 2);
		plan = PatternPlan(part);
	}

	// The second part is expected to show the negative sign in its own way, such as by brackets,
	// so none is added for it.
	if (number.negative && section == 0)
		out += '-';

	// `place` counts down to 0 at the point and goes on below it.
	const int scale = plan.scientific ? plan.point : number.scale;
	// Places from the first "0" to the point are written even when the number is shorter: "000"
	// makes 42 into 042, and "#" alone writes nothing for zero.
	const int leastWhole = plan.firstZero >= 0 && plan.firstZero < plan.point ? plan.point - plan.firstZero : 0;
	const int leastDecimals = std::max(plan.lastZero - plan.point, 0);
	const int lastPlace = std::min(scale - number.count, 0);
	int place = plan.point;
	bool started = false, pointWritten = false;
	const auto writeWhole = [&](int at) {
		// Places left of both the number and the first "0" stay blank: 42 in "#,##0" skips places
		// 4 and 3, and their comma with them.
		if (at > std::max(scale, leastWhole))
			return;
		out += number.At(scale - at);
		if (plan.grouped && at > 1 && at % 3 == 1)
			out += ',';
	};
	// The first place is preceded by all the digits that have no place of their own.
	const auto writeOverflow = [&] {
		// Runs once, at the first digit place or at the point. For 1234567 in "#,##0" it writes
		// places 7 to 5 as "1,23"; the pattern's own four places add "4,567".
		if (!std::exchange(started, true))
			for (int at = scale; at > plan.point; at--)
				writeWhole(at);
	};

	for (size_t i = 0; i < part.size(); i++)
	{
		const char c = part[i];
		switch (c)
		{
		case '0':
		case '#':
			writeOverflow();
			// "0" and "#" are treated alike here, as the limits worked out above decide: in "0#"
			// the number 5 becomes 05.
			if (place > 0)
				writeWhole(place);
			else if (-place < leastDecimals || place > lastPlace)
				out += number.At(scale - place);
			place--;
			break;
		case '.':
			if (pointWritten)
				break;
			pointWritten = true;
			// ".00" has no place before the point, so the "12" of 12.50 is written here.
			writeOverflow();
			// "0.##" leaves the point out for a whole number, as neither a "0" nor a digit would
			// follow it.
			if (leastDecimals > 0 || lastPlace < 0)
				out += '.';
			break;
		case ',':
			break;
		case '\'':
		case '"':
		{
			const size_t end = std::min(part.find(c, i + 1), part.size());
			out += part.substr(i + 1, end - i - 1);
			i = end;
			break;
		}
		case '\\':
			if (++i < part.size())
				out += part[i];
			break;
		case 'E':
		case 'e':
			if (const int zeros = PatternPlan::ExponentZeros(part, i); zeros > 0)
			{
				const bool sign = part[i + 1] == '+' || part[i + 1] == '-';
				AppendExponent(out, number.IsZero() ? 0 : number.scale - plan.point, c, zeros, part[i + 1] == '+');
				i += zeros + sign;
				break;
			}
			[[fallthrough]];
		default:
			// A "%" comes here too and is written as it stands; its two powers of ten are in the
			// shift already, so 0.25 in "0%" gives 25%.
			out += c;
			break;
		}
	}
}

struct StandardFormat
{
	char letter = 0; // 0 for a pattern
	// -1 means that no number was given, which differs from 0: "F" writes two decimals, "F0" none.
	int precision = -1;
};

StandardFormat ReadStandard(std::string_view format)
{
	if (format.empty())
		return { 'G', -1 };
	const char letter = format[0];
	// A letter with at most two digits is a standard format; anything else, such as "0.0" or
	// "F123", is read as a pattern.
	if (!((letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z')) || format.size() > 3)
		return {};
	int precision = -1;
	for (const char c : format.substr(1))
	{
		if (c < '0' || c > '9')
			return {};
		precision = std::max(precision, 0) * 10 + (c - '0');
	}
	return { letter, precision };
}

void AppendWhole(std::string& out, uint64_t magnitude, bool negative, int bytes, std::string_view format)
{
	const auto [letter, precision] = ReadStandard(format);
	const auto padded = [&](std::string_view digits) {
		// Pads the digits alone, so with "D5" the number -42 becomes -00042.
		out.append(std::max(precision - static_cast<int>(digits.size()), 0), '0');
		out += digits;
	};
	char text[24];
	switch (letter)
	{
	case 'G':
	case 'g':
		// "G3" rounds 12345 to 1.23E+04; without a precision "G" writes all the digits as "D"
		// does.
		if (precision > 0)
			return AppendGeneral(out, Digits::FromWhole(magnitude, negative), precision);
		[[fallthrough]];
	case 'D':
	case 'd':
	case 'R':
	case 'r':
	{
		if (negative && magnitude != 0)
			out += '-';
		return padded({ text, std::to_chars(text, std::end(text), magnitude).ptr });
	}
	case 'X':
	case 'x':
	{
		// Negative numbers show their two's complement in the width of their type: -1 in four
		// bytes is FFFFFFFF. Eight bytes need no mask, and shifting by 64 bits would be undefined.
		uint64_t bits = negative ? ~magnitude + 1 : magnitude;
		if (bytes < 8)
			bits &= (uint64_t(1) << (bytes * 8)) - 1;
		char* end = std::to_chars(text, std::end(text), bits, 16).ptr;
		if (letter == 'X')
			std::transform(text, end, text, [](char c) { return c >= 'a' ? static_cast<char>(c - 32) : c; });
		return padded({ text, end });
	}
	case 0:
		return AppendPattern(out, Digits::FromWhole(magnitude, negative), format);
	default:
		break;
	}
	const Digits number = Digits::FromWhole(magnitude, negative);
	switch (letter)
	{
	case 'F':
	case 'f':
		return AppendFixed(out, number, precision < 0 ? 2 : precision, false);
	case 'N':
	case 'n':
		return AppendFixed(out, number, precision < 0 ? 2 : precision, true);
	case 'E':
	case 'e':
		return AppendScientific(out, number, precision < 0 ? 6 : precision, letter);
	default:
		Fail(format, "is unknown. Write a pattern such as #,##0 or one of D, F, N, X, G, E with a number of digits.");
	}
}

void AppendReal(std::string& out, double value, int precision, std::string_view format)
{
	if (std::isnan(value))
		out += "NaN";
	else if (std::isinf(value))
		out += value < 0 ? "-Infinity" : "Infinity";
	else
	{
		// Cutting to `precision` digits first removes the binary remainder, and the format rounds
		// what is left: the double 1.005 is stored slightly below that, but "F2" gives 1.01.
		const Digits number = Digits::FromReal(value, precision);
		const auto [letter, digits] = ReadStandard(format);
		switch (letter)
		{
		case 0:
			return AppendPattern(out, number, format);
		case 'G':
		case 'g':
		case 'R':
		case 'r':
			// A request beyond the digits kept here, such as "G20", is lowered to them.
			return AppendGeneral(out, number, digits > 0 ? std::min(digits, precision) : precision);
		case 'F':
		case 'f':
			return AppendFixed(out, number, digits < 0 ? 2 : digits, false);
		case 'N':
		case 'n':
			return AppendFixed(out, number, digits < 0 ? 2 : digits, true);
		case 'E':
		case 'e':
			return AppendScientific(out, number, digits < 0 ? 6 : digits, letter);
		default:
			Fail(format, "does not suit a number with decimals. Write a pattern such as 0.0 or one of F, N, G, E.");
		}
	}
}

/// "1.02:03:04.5000000": days and fractions only where there are any.
void AppendSpan(std::string& out, TimeSpan span)
{
	const auto part = [&](int value, int digits) { AppendWhole(out, std::abs(value), false, 4, digits == 2 ? "D2" : "D7"); };
	// The one '-' stands for the whole span, so `part` takes the sign off each number.
	if (span.Ticks() < 0)
		out += '-';
	if (span.Days() != 0)
		out += std::to_string(std::abs(span.Days())) + ".";
	part(span.Hours(), 2);
	out += ':';
	part(span.Minutes(), 2);
	out += ':';
	part(span.Seconds(), 2);
	if (const int fraction = static_cast<int>(span.Ticks() % TimeSpan::kTicksPerSecond); fraction != 0)
	{
		out += '.';
		part(fraction, 7);
	}
}

} // namespace

void FormatValue::AppendTo(std::string& out, std::string_view format) const
{
	const auto whole = [&](int64_t value) {
		// Negating in unsigned arithmetic also works for the smallest int64_t, whose positive
		// counterpart does not fit into the signed type.
		AppendWhole(out, value < 0 ? ~static_cast<uint64_t>(value) + 1 : static_cast<uint64_t>(value), value < 0, _size, format);
	};
	switch (_type)
	{
	case eType::Text:
		out += _text;
		break;
	case eType::Bool:
		out += _signed ? "True" : "False";
		break;
	case eType::Character:
		out += static_cast<char>(_signed);
		break;
	case eType::Signed:
		whole(_signed);
		break;
	case eType::Unsigned:
		AppendWhole(out, _unsigned, false, _size, format);
		break;
	// More digits than these are noise of the binary form: 0.1f would show as 0.100000001.
	case eType::Float:
		AppendReal(out, _double, std::numeric_limits<float>::digits10 + 1, format);
		break;
	case eType::Double:
		AppendReal(out, _double, std::numeric_limits<double>::digits10, format);
		break;
	case eType::Date:
		out += format.empty() ? DateTime(_signed).ToText() : DateTime(_signed).ToText(format);
		break;
	case eType::Span:
		AppendSpan(out, TimeSpan(_signed));
		break;
	case eType::Name:
		// A value without a name falls back to its number, so the output is not left blank.
		if (_text.empty() || format == "D" || format == "d")
			out += std::to_string(_signed);
		else
			out += _text;
		break;
	}
}

void FormatTo(std::string& out, std::string_view text, std::span<const FormatValue> values)
{
	const auto readNumber = [&](size_t& i) {
		int number = -1;
		// Stops growing at 100000, so that a long row of digits cannot overflow; both limits
		// checked later lie in reach. -1 means that there was no digit.
		for (; i < text.size() && text[i] >= '0' && text[i] <= '9'; i++)
			number = std::min(std::max(number, 0) * 10 + (text[i] - '0'), 100000);
		return number;
	};
	const auto skipBlanks = [&](size_t& i) {
		while (i < text.size() && text[i] == ' ')
			i++;
	};

	size_t i = 0;
	while (i < text.size())
	{
		const size_t brace = std::min(text.find_first_of("{}", i), text.size());
		out += text.substr(i, brace - i);
		i = brace;
		if (i == text.size())
			return;
		// A doubled brace is one plain brace: "{{0}}" gives "{0}" and uses no value. This must
		// come before a single '}' is refused.
		if (i + 1 < text.size() && text[i + 1] == text[i])
		{
			out += text[i];
			i += 2;
			continue;
		}
		if (text[i] == '}')
			Fail(text, "has a '}' without '{'. Write '}}' for a plain brace.");

		i++;
		const int index = readNumber(i);
		skipBlanks(i);
		int width = 0;
		bool left = false;
		if (i < text.size() && text[i] == ',')
		{
			i++;
			skipBlanks(i);
			// A '-' puts the blanks behind the value instead of before it.
			left = i < text.size() && text[i] == '-';
			i += left;
			width = readNumber(i);
			skipBlanks(i);
			if (width < 0 || width > 1000)
				Fail(text, "needs a width of at most 1000 after ','.");
		}
		std::string_view format;
		if (i < text.size() && text[i] == ':')
		{
			// The format ends at the first '}', so it cannot contain one itself.
			const size_t end = std::min(text.find('}', i), text.size());
			format = text.substr(i + 1, end - i - 1);
			i = end;
		}
		// Also catches "{}" and "{name}", for which readNumber gave -1, and a text that ends
		// inside the placeholder.
		if (index < 0 || i >= text.size() || text[i] != '}')
			Fail(text, "has a broken placeholder. Write it as {0} or {0:format}.");
		if (static_cast<size_t>(index) >= values.size())
			Fail(text, "asks for a value that it is not given.");
		i++;

		const size_t start = out.size();
		values[index].AppendTo(out, format);
		// Only what this value added is measured. "{0,5}" with 42 gets three blanks in front; a
		// value longer than the width is kept whole, as the minimum holds the difference at 0.
		const size_t missing = static_cast<size_t>(width) - std::min(out.size() - start, static_cast<size_t>(width));
		out.insert(left ? out.size() : start, missing, ' ');
	}
}

std::string FormatNumber(const FormatValue& value, std::string_view format)
{
	std::string out;
	value.AppendTo(out, format);
	return out;
}
