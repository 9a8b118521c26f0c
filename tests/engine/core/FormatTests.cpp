/*
 * Pins down how numbers, enums, dates and texts turn into text. A table runs single values through
 * FormatNumber, then whole sentences with numbered placeholders go through Format, and last come
 * formats that must be refused with a FormatError. New number rules are best added as rows of the
 * table.
 */
#include "engine/core/Format.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

TEST(Format, Numbers)
{
	struct Case
	{
		// Has to remember the type it was made from: 0.1f prints as 0.1 although it is not exactly
		// that as a double, and an int of -1 gives eight hexadecimal digits, not sixteen.
		FormatValue value;
		const char* format;
		const char* expected;
	};
	// Some rows need a second look. In "0,," each trailing comma divides by a thousand, so
	// 12345678 becomes 12. Sections stand for positive, negative and zero: -1234 takes the second,
	// which brings its own brackets instead of a minus. 0.001 rounds to zero under "0.0" and
	// therefore moves on to the third. 1.005 lies slightly below the half in binary, yet must give
	// 1.01.
	const Case cases[] = {
		// Counts and money
		{ 1234567, "#,##0", "1,234,567" },
		{ 999, "#,##0", "999" },
		{ -1000, "#,##0", "-1,000" },
		{ 0, "#,##0", "0" },
		{ 3000000000, "#,##0", "3,000,000,000" },
		{ 1234567, "+#,##0", "+1,234,567" },
		{ 1234.56f, "#,##0.#", "1,234.6" },
		{ 1500.0f, "#,##0.#", "1,500" },
		{ 12, "+0", "+12" },
		{ 123.45, "0.##", "123.45" },
		{ 1.5, "0.##", "1.5" },
		{ 2.0, "0.##", "2" },
		{ 0.01, "0.##", "0.01" },
		// Percentages
		{ 12.34f, "0.0", "12.3" },
		{ 5.0f, "0.0", "5.0" },
		{ 12.25f, "0.0#", "12.25" },
		{ 0.125f, "0.0###", "0.125" },
		{ 3.0f, "0.0###", "3.0" },
		{ 0.5, "0%", "50%" },
		// A half goes away from zero, judged by the digits that one reads and not by the binary noise behind them
		{ 0.15f, "0.0", "0.2" },
		{ 1.005, "0.00", "1.01" },
		{ -2.5, "0", "-3" },
		{ 0.25f, "F1", "0.3" },
		{ 9.996, "F2", "10.00" },
		{ -0.04, "0.0", "0.0" },
		{ -0.004f, "F2", "0.00" },
		// Standard forms
		{ 7, "D2", "07" },
		{ 123, "D2", "123" },
		{ -5, "D3", "-005" },
		{ 180.0f, "F2", "180.00" },
		{ 12.345f, "F1", "12.3" },
		{ 2.0f, "F0", "2" },
		{ 1234.5, "N1", "1,234.5" },
		{ 255, "X8", "000000FF" },
		{ -1, "X8", "FFFFFFFF" },
		{ static_cast<uint8_t>(0x0A), "x2", "0a" },
		{ std::numeric_limits<int64_t>::min(), "D", "-9223372036854775808" },
		{ std::numeric_limits<uint64_t>::max(), "", "18446744073709551615" },
		{ 12345.678, "E2", "1.23E+004" },
		// Patterns with all that they can hold
		{ 7, "00", "07" },
		{ 42, "00000", "00042" },
		{ 5, "0,000", "0,005" },
		{ 0.5, "#.##", ".5" },
		{ 12.5, ".00", "12.50" },
		{ 0, "#", "" },
		{ 12345678, "0,,", "12" },
		{ 12345, "0.00E+00", "1.23E+04" },
		{ 12345, "00-00", "123-45" },
		{ 5, "'No. '0\\#", "No. 5#" },
		{ -1234, "#,##0;(#,##0);none", "(1,234)" },
		{ 0, "#,##0;(#,##0);none", "none" },
		{ 0.001, "0.0;-0.0;none", "none" },
		// Plain text of a number
		{ 0.1f, "", "0.1" },
		{ 100.0f, "", "100" },
		{ 1234567.0f, "", "1234567" },
		{ 12345678.0f, "", "1.234568E+07" },
		{ 0.0001f, "", "0.0001" },
		{ 0.00001f, "", "1E-05" },
		{ 0.1 + 0.2, "", "0.3" },
		{ -0.0f, "", "0" },
		{ std::nan(""), "0.0", "NaN" },
		{ -std::numeric_limits<float>::infinity(), "F2", "-Infinity" },
	};
	for (const Case& c : cases)
		EXPECT_EQ(FormatNumber(c.value, c.format), c.expected) << "format " << c.format;
}

enum class eRarity
{
	Normal,
	Epic
};
ENUM_NAMES(eRarity, Normal, Epic)

TEST(Format, Texts)
{
	EXPECT_EQ(Format("{0:D2}:{1:D2}:{2:D2}", 1, 2, 33), "01:02:33");
	EXPECT_EQ(Format("+{0:0.0#}%", 12.5f), "+12.5%");
	EXPECT_EQ(Format("${0:0.##}", 0.99), "$0.99");
	EXPECT_EQ(Format("{1} {0} {1}", "b", std::string("a")), "a b a");
	EXPECT_EQ(Format("Rarity_{0}", eRarity::Epic), "Rarity_Epic");
	// No name belongs to 9, so the plain number appears instead.
	EXPECT_EQ(Format("{0} {0:D}", static_cast<eRarity>(9)), "9 9");
	EXPECT_EQ(Format("{0} {1}", true, false), "True False");
	// The first two braces make one literal brace and the third opens the placeholder; the closing
	// side mirrors this.
	EXPECT_EQ(Format("{{{0}}}", 5), "{5}");
	// A positive width pads on the left and a negative one on the right, both to five characters
	// here.
	EXPECT_EQ(Format("[{0,5}|{1,-5}]", 42, "ab"), "[   42|ab   ]");
	EXPECT_EQ(Format("{0:yyyyMMddHHmmssfff}", DateTime(2025, 3, 4, 5, 6, 7, 89)), "20250304050607089");
	// 93784.5 seconds are 1 day (86400), 2 hours (7200), 3 minutes (180) and 4.5 seconds, with one
	// sign in front of the whole.
	EXPECT_EQ(Format("{0}", TimeSpan::FromSeconds(-93784.5)), "-1.02:03:04.5000000");
	EXPECT_EQ(Format("no values"), "no values");
}

TEST(Format, BrokenFormatsAreQuoted)
{
	// One value is given, so "{1}" already asks for too much. The long numbers check that an index
	// or a width which is out of all proportion is refused and neither wraps around nor allocates.
	for (const char* text : { "{", "}", "{0", "{x}", "{1}", "{0:Q2}", "{-1}", "{99999999999}", "{0,9999999}", "{0,}" })
		EXPECT_THROW(Format(text, 5), FormatError) << text;
	// The D form is for whole numbers; a float must not be cut down to one silently.
	EXPECT_THROW(FormatNumber(1.5f, "D2"), FormatError);
	try
	{
		Format("{0} of {1}", 5);
	}
	catch (const FormatError& error)
	{
		// The message carries the whole format, so that the faulty text can be found from a log.
		EXPECT_STREQ(error.what(), "The format '{0} of {1}' asks for a value that it is not given.");
	}
}
