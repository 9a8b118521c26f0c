// Everything that takes texts or bytes from outside gets nonsense. The sanitizers are the judges here.
#include "engine/core/Codecs.h"
#include "engine/core/Format.h"
#include "engine/core/JsonLimits.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"

#include <gtest/gtest.h>

#include <cmath>

namespace
{

/// Nonsense made of the characters that mean something to the reader under test.
std::string Nonsense(Random& random, std::string_view alphabet)
{
	std::string text;
	// Relies on Range leaving out its upper bound, as the index into the alphabet does too.
	// Lengths therefore run from 0 to 23, and about one character in ten is an arbitrary byte
	// instead of one from the alphabet.
	for (int length = random.Range(0, 24); length > 0; length--)
		text += random.Range(0, 10) == 0 ? static_cast<char>(random.Range(0, 256))
										 : alphabet[static_cast<size_t>(random.Range(0, static_cast<int>(alphabet.size())))];
	return text;
}

// The caller names Error and the compiler deduces Use, so each call states the one kind of refusal
// it accepts.
template <class Error, class Use>
void Tolerate(Use use)
{
	try
	{
		use();
	}
	catch (const Error&)
	{
		// Refusing is fine; any other exception fails the test.
	}
}

} // namespace

TEST(HostileInput, Formats)
{
	// A fixed seed gives the same inputs on each run, so a failure can be repeated.
	Random random(1);
	for (int i = 0; i < 30000; i++)
	{
		const std::string format = Nonsense(random, "0#,.;%'\\\"E+-{}:19DXFGN ");
		// Scaling by a power of two spreads the values over many magnitudes, from tiny fractions
		// up to about 6e23, with either sign.
		const double value = std::ldexp(static_cast<double>(random.Float(-1, 1)), random.Range(-80, 80));
		Tolerate<FormatError>([&] { FormatNumber(value, format); });
		Tolerate<FormatError>([&] { FormatNumber(static_cast<float>(value), format); });
		Tolerate<FormatError>([&] { FormatNumber(static_cast<int>(random.Next()), format); });
		// The nonsense is also a value here, where its braces are mere text.
		Tolerate<FormatError>([&] { Format(format, value, format); });
	}
}

TEST(HostileInput, TextsAndDates)
{
	Random random(2);
	for (int i = 0; i < 30000; i++)
	{
		// The alphabet is drawn from byte by byte, so multi-byte characters come out cut short or
		// mixed with each other.
		const std::string text = Nonsense(random, "\xE2\x80\x8D\xED\xA0\x80\xF0\x9F\x98\x80\xCC\x81 aé");
		// Going through UTF-16 must repair broken bytes exactly as the direct repair does.
		EXPECT_EQ(ToUtf8(ToUtf16(text)), ToValidUtf8(text));
		// Normalising a second time must change nothing.
		EXPECT_EQ(ToNormalForm(ToNormalForm(text)), ToNormalForm(text));
		// A visible character takes up at least one UTF-16 unit, so there can never be more
		// characters than units.
		EXPECT_LE(CountVisibleCharacters(text), Utf16Length(text));
		EXPECT_LE(Utf16Length(CutToUtf16(text, 5)), 5);

		const std::string date = Nonsense(random, "0123456789/-: TZPM+."), pattern = Nonsense(random, "yMdHhmsft'\\ /:");
		DateTime read;
		DateTime::TryParse(date, read);
		DateTime::TryParseExact(date, pattern, read);
		// Runs whether or not the parsers accepted anything, and outside Tolerate: neither the
		// parsers nor the printing may throw at all.
		read.ToText(pattern);
		float number = 0;
		TryParseFloat(Nonsense(random, "0123456789.eE+- "), number);
		// Digits with a large exponent must not come back as infinity, and a refused text must
		// leave a finite number too.
		EXPECT_TRUE(std::isfinite(number));
	}
}

TEST(HostileInput, PackedData)
{
	Random random(3);
	const std::string good = Gzip("some text that is long enough to be packed, packed and packed again");
	for (int i = 0; i < 5000; i++)
	{
		std::string spoiled = good;
		for (int changes = random.Range(1, 5); changes > 0; changes--)
			spoiled[static_cast<size_t>(random.Range(0, static_cast<int>(spoiled.size())))] = static_cast<char>(random.Next());
		// The limit caps the unpacked size, so a spoiled length cannot make the output grow
		// without end.
		Tolerate<CodecError>([&] { Gunzip(spoiled, 10000); });
		// Gzip data starts with a fixed header of ten bytes. Skipping it lets the spoiled stream
		// reach Inflate even when the header was hit.
		Tolerate<CodecError>([&] { Inflate(spoiled.substr(10), 10000); });
		Tolerate<CodecError>([&] { FromBase64(Nonsense(random, "ABCabc09+/= ")); });
	}
}

TEST(JsonLimits, OnlyRealNestingCounts)
{
	const std::string deep(kDeepestJson + 1, '[');
	// The flag tells whether the text is allowed. Dropping one bracket from deep leaves exactly
	// the deepest nesting permitted. Brackets in a string do not count: after an escaped quote the
	// string is still open, but after an escaped backslash the quote closes it and the brackets
	// count again. A quote inside a comment opens no string, and surplus closing brackets earn no
	// credit for later ones.
	const std::pair<std::string, bool> cases[] = {
		{ deep.substr(1), true },
		{ deep, false },
		{ '"' + deep + '"', true },
		{ R"("\")" + deep + '"', true },
		{ R"("\\")" + deep, false },
		{ "/* \" */" + deep, false },
		{ "// \"\n" + deep, false },
		{ std::string(100, ']') + deep, false },
		{ std::string(kLongestJson + 1, ' '), false },
	};
	for (const auto& [json, isAllowed] : cases)
		EXPECT_EQ(JsonOverLimit(json).empty(), isAllowed) << json.substr(0, 10);
}
