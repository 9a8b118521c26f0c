/*
 * Decodes, converts, compares and cuts UTF-8 text, and reads numbers from it. Work on characters
 * goes through TakeCharacter, which shortens the caller's view, and text is built up again by
 * AppendCharacter; between them, broken input comes out as U+FFFD. The number readers share two
 * templates, one for the plain syntax and one that adds the rules for decimals, and the throwing
 * and the lenient functions are thin layers above these. No state is kept between calls.
 */
#include "engine/core/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <memory>

#include <utf8proc.h>

namespace
{

constexpr char32_t kReplacement = 0xFFFD;
constexpr std::string_view kBlanks = " \t\n\v\f\r";

// Decodes, changes and encodes one character at a time. Broken bytes are already replaced by the
// decoding, so a change that does nothing still gives valid UTF-8.
template <class Change>
std::string ChangeEach(std::string_view text, Change change)
{
	std::string out;
	out.reserve(text.size());
	while (!text.empty())
		AppendCharacter(out, static_cast<char32_t>(change(static_cast<utf8proc_int32_t>(TakeCharacter(text)))));
	return out;
}

// The whole trimmed text has to be used up, or the result is false and `out` stays 0.
// std::from_chars takes no plus sign, so one is removed first; "+-5" keeps its plus and therefore
// fails.
template <class Number>
bool ParseWith(std::string_view text, Number& out)
{
	out = 0;
	text = Trim(text);
	if (text.starts_with('+') && text.size() > 1 && text[1] != '-')
		text.remove_prefix(1);
	Number read{};
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
	if (error != std::errc() || end != text.data() + text.size())
		return false;
	out = read;
	return true;
}

/// Words such as "inf" and "nan", and numbers too large to hold, are not numbers here.
template <class Number>
bool ParseReal(std::string_view text, Number& out)
{
	out = 0;
	// std::from_chars would accept "inf" and "nan"; their letters are refused here, before it sees
	// them.
	if (text.find_first_not_of("0123456789+-.eE \t\n\v\f\r") != std::string_view::npos)
		return false;
	if (ParseWith(text, out))
		return true;
	// Too small to hold is a fine way to write zero, and from_chars does not tell it from too large.
	double wide = 0;
	const std::string_view trimmed = Trim(text);
	const auto [end, error] = std::from_chars(trimmed.data(), trimmed.data() + trimmed.size(), wide);
	// Not even a double can hold it, so the sign of the exponent decides: "1e-400" counts as 0,
	// "1e400" fails.
	if (error == std::errc::result_out_of_range && end == trimmed.data() + trimmed.size())
		return trimmed.find("e-") != std::string_view::npos || trimmed.find("E-") != std::string_view::npos;
	// Here only a float was too narrow: "1e-50" is below 1 and passes with `out` still 0, while
	// "1e50" fails.
	return error == std::errc() && end == trimmed.data() + trimmed.size() && std::abs(wide) < 1;
}

} // namespace

// Removes at least one byte on every call, also when the bytes are broken, so loops that run until
// the text is empty come to an end. The first byte is read without a check, hence the text must
// not be empty.
char32_t TakeCharacter(std::string_view& text)
{
	const unsigned char first = static_cast<unsigned char>(text[0]);
	if (first < 0x80)
	{
		text.remove_prefix(1);
		return first;
	}
	utf8proc_int32_t character = 0;
	const auto length = utf8proc_iterate(
		reinterpret_cast<const utf8proc_uint8_t*>(text.data()), static_cast<utf8proc_ssize_t>(text.size()), &character);
	text.remove_prefix(length > 0 ? static_cast<size_t>(length) : 1);
	return length > 0 ? static_cast<char32_t>(character) : kReplacement;
}

void AppendCharacter(std::string& text, char32_t character)
{
	// Halves of surrogate pairs and values past the last code point have no valid UTF-8 form. What
	// remains fits into the four bytes below.
	if (character > 0x10FFFF || (character >= 0xD800 && character < 0xE000))
		character = kReplacement;
	utf8proc_uint8_t bytes[4];
	const auto length = utf8proc_encode_char(static_cast<utf8proc_int32_t>(character), bytes);
	text.append(reinterpret_cast<const char*>(bytes), static_cast<size_t>(length));
}

std::u16string ToUtf16(std::string_view text)
{
	std::u16string out;
	out.reserve(text.size());
	while (!text.empty())
	{
		const char32_t character = TakeCharacter(text);
		if (character < 0x10000)
			out += static_cast<char16_t>(character);
		else
		{
			// 0xD7C0 is 0xD800 less 0x10000 >> 10, which saves subtracting 0x10000 first. U+1F600
			// gives 0xD7C0 + 0x7D = 0xD83D, then 0xDC00 + 0x200 = 0xDE00.
			out += static_cast<char16_t>(0xD7C0 + (character >> 10));
			out += static_cast<char16_t>(0xDC00 + (character & 0x3FF));
		}
	}
	return out;
}

std::string ToUtf8(std::u16string_view text)
{
	std::string out;
	out.reserve(text.size());
	for (size_t i = 0; i < text.size(); i++)
	{
		const char32_t unit = text[i];
		// A half without its partner is no pair and goes on alone to AppendCharacter, which
		// replaces it. The bounds test has to come before the look at the next unit.
		const bool pair = unit >= 0xD800 && unit < 0xDC00 && i + 1 < text.size() && text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000;
		AppendCharacter(out, pair ? ((unit - 0xD800) << 10) + (text[++i] - 0xDC00u) + 0x10000 : unit);
	}
	return out;
}

std::string FromUtf32Bytes(std::string_view bytes)
{
	std::string out;
	out.reserve(bytes.size() / 4);
	for (size_t i = 0; i + 4 <= bytes.size(); i += 4)
	{
		char32_t character = 0;
		for (size_t k = 0; k < 4; k++)
			character |= static_cast<char32_t>(static_cast<unsigned char>(bytes[i + k])) << (8 * k);
		// Only a mark at the very start is dropped; further on, U+FEFF is kept as a character. One
		// to three bytes left over at the end become a single replacement character.
		if (i > 0 || character != 0xFEFF)
			AppendCharacter(out, character);
	}
	if (bytes.size() % 4 != 0)
		AppendCharacter(out, kReplacement);
	return out;
}

std::string ToValidUtf8(std::string_view text)
{
	return ChangeEach(text, [](utf8proc_int32_t character) { return character; });
}

int Utf16Length(std::string_view text)
{
	int units = 0;
	while (!text.empty())
		units += TakeCharacter(text) < 0x10000 ? 1 : 2;
	return units;
}

// Stops before the first character that does not fit: a letter and an emoji cut to 2 units leave
// only the letter, as the emoji needs 2 and 1 is left. The result is a view into `text`, with
// broken bytes unchanged.
std::string_view CutToUtf16(std::string_view text, int units)
{
	std::string_view rest = text;
	while (!rest.empty())
	{
		std::string_view next = rest;
		units -= TakeCharacter(next) < 0x10000 ? 1 : 2;
		if (units < 0)
			break;
		rest = next;
	}
	return text.substr(0, text.size() - rest.size());
}

// Joins characters until the Unicode rules allow a break between two neighbours. `state` must live
// through the whole loop, because some breaks, such as those between flags, depend on more than
// the last two characters. An empty text gives an empty view.
std::string_view TakeVisibleCharacter(std::string_view& text)
{
	const std::string_view whole = text;
	utf8proc_int32_t state = 0;
	char32_t last = text.empty() ? 0 : TakeCharacter(text);
	while (!text.empty())
	{
		std::string_view next = text;
		const char32_t character = TakeCharacter(next);
		if (utf8proc_grapheme_break_stateful(
				static_cast<utf8proc_int32_t>(last), static_cast<utf8proc_int32_t>(character), &state))
			break;
		last = character;
		text = next;
	}
	return whole.substr(0, whole.size() - text.size());
}

int CountVisibleCharacters(std::string_view text)
{
	int count = 0;
	for (; !text.empty(); count++)
		TakeVisibleCharacter(text);
	return count;
}

std::string ToNormalForm(std::string_view text)
{
	// utf8proc_map refuses broken UTF-8, so the text is repaired first. That repaired text is also
	// the answer if the mapping fails.
	const std::string valid = ToValidUtf8(text);
	utf8proc_uint8_t* normal = nullptr;
	const auto length = utf8proc_map(reinterpret_cast<const utf8proc_uint8_t*>(valid.data()),
		static_cast<utf8proc_ssize_t>(valid.size()), &normal, static_cast<utf8proc_option_t>(UTF8PROC_STABLE | UTF8PROC_COMPOSE));
	// The library allocates the result with malloc, so it has to be released with free, not
	// delete.
	const std::unique_ptr<utf8proc_uint8_t, decltype(&std::free)> keeper(normal, &std::free);
	return length < 0 ? valid : std::string(reinterpret_cast<const char*>(normal), static_cast<size_t>(length));
}

std::string ToLower(std::string_view text) { return ChangeEach(text, utf8proc_tolower); }
std::string ToUpper(std::string_view text) { return ChangeEach(text, utf8proc_toupper); }

bool IsControl(char32_t character) { return utf8proc_category(static_cast<utf8proc_int32_t>(character)) == UTF8PROC_CATEGORY_CC; }
bool IsOtherSymbol(char32_t character)
{
	return utf8proc_category(static_cast<utf8proc_int32_t>(character)) == UTF8PROC_CATEGORY_SO;
}

eScript ScriptOf(char32_t character)
{
	struct Block
	{
		char32_t first, last;
		eScript script;
	};
	static constexpr Block kBlocks[] = {
		{ 0x0000, 0x007F, eScript::BasicLatin },
		{ 0x0080, 0x00FF, eScript::Latin1Supplement },
		{ 0x3040, 0x309F, eScript::Hiragana },
		{ 0x30A0, 0x30FF, eScript::Katakana },
		{ 0x4E00, 0x9FFF, eScript::CjkIdeographs },
		{ 0xAC00, 0xD7AF, eScript::HangulSyllables },
	};
	for (const Block& block : kBlocks)
		if (character >= block.first && character <= block.last)
			return block.script;
	return eScript::Other;
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b)
{
	while (!a.empty() && !b.empty())
		if (utf8proc_tolower(static_cast<utf8proc_int32_t>(TakeCharacter(a))) !=
			utf8proc_tolower(static_cast<utf8proc_int32_t>(TakeCharacter(b))))
			return false;
	// Both must end together, or "ab" would equal "abc".
	return a.empty() && b.empty();
}

bool ContainsIgnoreCase(std::string_view text, std::string_view part)
{
	return ToLower(text).find(ToLower(part)) != std::string::npos;
}

std::vector<std::string_view> Split(std::string_view text, char separator)
{
	std::vector<std::string_view> pieces;
	pieces.reserve(static_cast<size_t>(std::count(text.begin(), text.end(), separator)) + 1);
	ForEachPiece(text, separator, [&](std::string_view piece) { pieces.push_back(piece); });
	return pieces;
}

std::string_view Trim(std::string_view text)
{
	// For blanks only, `start` is the size and the length wraps around or is 0; substr cuts it to
	// what is left, so the result is empty.
	const size_t start = std::min(text.find_first_not_of(kBlanks), text.size());
	return text.substr(start, text.find_last_not_of(kBlanks) + 1 - start);
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to)
{
	std::string out;
	// An empty `from` would be found at the front forever. The search continues behind each match,
	// so a `to` that contains `from` is not replaced again.
	if (!from.empty())
		for (size_t at = text.find(from); at != std::string_view::npos; at = text.find(from))
		{
			out.append(text.substr(0, at)).append(to);
			text.remove_prefix(at + from.size());
		}
	return out.append(text);
}

std::string Join(const std::vector<std::string>& pieces, std::string_view separator)
{
	std::string out;
	// The first piece is known by its address, not its content, so equal or empty pieces still get
	// their separators.
	for (const std::string& piece : pieces)
		out.append(&piece == pieces.data() ? std::string_view() : separator).append(piece);
	return out;
}

bool TryParseInt(std::string_view text, int& out) { return ParseWith(text, out); }
bool TryParseLong(std::string_view text, int64_t& out) { return ParseWith(text, out); }
bool TryParseUnsignedLong(std::string_view text, uint64_t& out) { return ParseWith(text, out); }
bool TryParseFloat(std::string_view text, float& out) { return ParseReal(text, out); }
bool TryParseDouble(std::string_view text, double& out) { return ParseReal(text, out); }

int ParseInt(std::string_view text)
{
	int value = 0;
	if (!TryParseInt(text, value))
		throw NumberError("'" + std::string(text) + "' is not a whole number.");
	return value;
}

int64_t ParseLong(std::string_view text)
{
	int64_t value = 0;
	if (!TryParseLong(text, value))
		throw NumberError("'" + std::string(text) + "' is not a whole number.");
	return value;
}

float ParseFloat(std::string_view text)
{
	float value = 0;
	TryParseFloat(text, value);
	return value;
}

double ParseDouble(std::string_view text)
{
	double value = 0;
	TryParseDouble(text, value);
	return value;
}

bool TryParseWhole(std::string_view text, int64_t& out)
{
	if (TryParseLong(text, out))
		return true;
	double value = 0;
	// From 2^53 on, a double can no longer tell neighbouring whole numbers apart, so larger ones
	// are refused here. Plain digits were read exactly above and may use the full 64 bits. "1e3"
	// arrives here and gives 1000.
	if (!TryParseDouble(text, value) || value != std::trunc(value) || std::abs(value) >= 9007199254740992.0)
		return false;
	out = static_cast<int64_t>(value);
	return true;
}
