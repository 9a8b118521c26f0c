/// What a stranger may call himself or write: every place that shows other people's words has to bear it.
#pragma once

#include <string>
#include <utility>
#include <vector>

// Counts repetitions, not bytes: "나 " takes four bytes in UTF-8, so 10,000 of them make 40,000. A
// count of zero or less gives an empty string.
inline std::string Repeat(std::string_view text, int count)
{
	std::string all;
	for (int i = 0; i < count; i++)
		all += text;
	return all;
}

// Pairs of a label, to name the case when a test fails, and the text itself.
inline std::vector<std::pair<const char*, std::string>> NastyTexts()
{
	// A \x escape swallows every hex digit after it, so the letter that follows one must not be a
	// to f: "\x80z" is fine, "\x80e" is not.
	return {
		{ "markup and formats", "[FF0000]Red[-] {0} [&Confirm]" },
		{ "line breaks and controls", "a\nb\r\nc\u2028d\te\x01\x1B[31m" },
		{ "many lines", Repeat("\n", 200) + "x" },
		{ "broken UTF-8", "a\xFF\xC0\xAF\xED\xA0\x80z" },
		{ "no characters at all", "a\uFFFFb\uFFFEc\uFDD0d\U0010FFFFe" },
		{ "changes of direction", "\u202Eevil\u200F שלום \u2067x" },
		{ "right to left, and marks that join", "العربية हिन्दी ไทย" },
		{ "pictures", "\U0001F600\U0001F468\u200D\U0001F469\u200D\U0001F467\U0001F1F0\U0001F1F7" },
		{ "accents above", "a" + Repeat("\u0301", 250) },
		{ "accents below and through", "a" + Repeat("\u0323\u0334\u0489\u20E3", 60) },
		{ "nothing to see", Repeat("\u200B\u00AD\u2060", 80) },
		{ "150 wide letters", std::string(150, 'W') },
		{ "10,000 letters", std::string(10'000, 'x') },
		{ "10,000 words", Repeat("나 ", 10'000) },
	};
}
