/// Texts are UTF-8 throughout; these are the questions that bytes alone do not answer.
///
/// Broken UTF-8 never fails: each bad byte counts as the replacement character U+FFFD.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Characters ---------------------------------------------------------------------------------------------------------

/// Cuts the first character off a text that is not empty.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);

std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);
/// Reads the bytes of UTF-32 in little-endian order; a byte-order mark in front is dropped.
std::string FromUtf32Bytes(std::string_view bytes);
/// The text with every broken byte replaced.
std::string ToValidUtf8(std::string_view text);

/// Length in 16-bit units, in which all limits of names and messages are counted.
int Utf16Length(std::string_view text);
/// As much of the text's start as fits into that many 16-bit units, never half a character.
std::string_view CutToUtf16(std::string_view text, int units);
/// How many characters a reader sees: marks and joined signs belong to the one before them.
int CountVisibleCharacters(std::string_view text);
/// Cuts off the first character as a reader sees it.
std::string_view TakeVisibleCharacter(std::string_view& text);

/// Normal form C: one way to write each accented letter or syllable, so equal texts have equal bytes.
std::string ToNormalForm(std::string_view text);
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);

bool IsControl(char32_t character);     // category Cc
bool IsOtherSymbol(char32_t character); // category So: pictures, emoji and the like

enum class eScript
{
	Other,
	BasicLatin,
	Latin1Supplement,
	Hiragana,
	Katakana,
	CjkIdeographs,
	HangulSyllables
};
/// The block of characters that this one stands in, as far as rules for names ask for it.
eScript ScriptOf(char32_t character);

// Comparing and cutting ----------------------------------------------------------------------------------------------

bool EqualsIgnoreCase(std::string_view a, std::string_view b);
bool ContainsIgnoreCase(std::string_view text, std::string_view part);

/// The pieces between the separators, empty ones included: n separators give n + 1 pieces. Views into `text`.
std::vector<std::string_view> Split(std::string_view text, char separator);
/// Calls `use(piece)` for each piece, without a list.
template <class Use>
void ForEachPiece(std::string_view text, char separator, Use&& use)
{
	for (size_t end = text.find(separator); end != std::string_view::npos; end = text.find(separator))
	{
		use(text.substr(0, end));
		text.remove_prefix(end + 1);
	}
	use(text);
}
std::string_view Trim(std::string_view text);
std::string Replace(std::string_view text, std::string_view from, std::string_view to);
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);

// Numbers ------------------------------------------------------------------------------------------------------------

class NumberError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

/// A whole decimal number; blanks around it and a sign are allowed. Anything else throws a NumberError.
int ParseInt(std::string_view text);
int64_t ParseLong(std::string_view text);
/// The same without throwing: false, and 0, for anything else.
bool TryParseInt(std::string_view text, int& out);
bool TryParseLong(std::string_view text, int64_t& out);
bool TryParseUnsignedLong(std::string_view text, uint64_t& out);

/// A number with an optional sign, point and exponent, and blanks around it; 0 for anything else.
float ParseFloat(std::string_view text);
double ParseDouble(std::string_view text);
bool TryParseFloat(std::string_view text, float& out);
bool TryParseDouble(std::string_view text, double& out);
/// A whole number that may be written with point or exponent: "12.0" and "1e3" are, "12.5" is not.
bool TryParseWhole(std::string_view text, int64_t& out);
