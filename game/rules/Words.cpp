/*
 * Judges and cleans what players type. IsCheckInputWord tests for an empty name, then the length,
 * then the words through CheckWrongWord, and can show the first failure as a toast. ToPrintable
 * and GetNeutralizeString refuse nothing but rewrite the text instead. Their loops take one
 * character at a time off the front of the view and end when it is empty.
 */
#include "game/rules/Words.h"

#include "engine/core/Text.h"
#include "game/base/FLocalizeString.h"
#include "game/ports/ScreenPort.h"
#include "game/state/GameInfo.h"

static bool IsPlain(char32_t c) { return (U'0' <= c && c <= U'9') || (U'a' <= c && c <= U'z') || (U'A' <= c && c <= U'Z'); }

static bool IsAllowedInNames(char32_t c)
{
	switch (ScriptOf(c))
	{
	case eScript::Latin1Supplement:
		return c > 0xA0 && c != 0xAD; // up to the no-break space, and the soft hyphen, they show nothing
	case eScript::Hiragana:
	case eScript::Katakana:
	case eScript::CjkIdeographs:
	case eScript::HangulSyllables:
		return true;
	case eScript::BasicLatin:
		return IsPlain(c);
	case eScript::Other:
		break;
	}
	return false;
}

static std::string FirstDisallowed(std::string_view name)
{
	std::string found;
	while (found.empty() && !name.empty())
		if (const char32_t c = TakeCharacter(name); !IsAllowedInNames(c))
			AppendCharacter(found, c);
	return found;
}

std::string CheckWrongWord(const GameInfo& info, std::string_view text, bool isName)
{
	// The checks below run on the normal form, so that one character written in two ways is judged
	// alike.
	const std::string normal = ToNormalForm(text);
	// FirstDisallowed would refuse a space too, but would give back a bare space that nobody can
	// see in a message.
	if (isName && normal.find(' ') != std::string::npos)
		return info.Texts.GetText("TextChange_Error_Empty");
	if (std::string found = isName ? FirstDisallowed(normal) : std::string(); !found.empty())
		return found;
	const std::string lower = ToLower(normal);
	// Both sides are lowered and matched anywhere in the text, so a banned "bad" also refuses
	// "Badge". Empty entries have to be skipped, since an empty string is found in any text.
	for (const std::string& banned : info.CommandCheckList)
		if (std::string word = ToLower(banned); !word.empty() && lower.find(word) != std::string::npos)
			return word;
	return {};
}

/// Why the text may not be used, in words; empty when it may.
static std::string WhyNot(const GameInfo& info, std::string_view text, int maxLength, bool isName)
{
	if (isName && text.empty())
		return info.Texts.GetText("TextChange_Error_Empty");
	// Counted in UTF-16 units, so a character above U+FFFF takes two.
	if (Utf16Length(text) > maxLength)
		return info.Texts.GetText("TextChange_Error_Length", maxLength);
	const std::string wrong = CheckWrongWord(info, text, isName);
	return wrong.empty() ? wrong : info.Texts.GetText("TextChange_Error_WrongWord") + "\n" + wrong;
}

bool IsCheckInputWord(const GameInfo& info, std::string_view text, int maxLength, bool isName, bool showFail)
{
	const std::string reason = WhyNot(info, text, maxLength, isName);
	if (showFail && !reason.empty())
		Screens().ShowToast(reason);
	return reason.empty();
}

bool CheckRegularExpressions(std::string_view text)
{
	// Empty text passes, since all_of holds for an empty range.
	return std::all_of(text.begin(), text.end(), [](char c) { return IsPlain(static_cast<unsigned char>(c)); });
}

/// Labels read these as the borders of colours and styles; the wide ones look alike and mean nothing.
static char32_t WithoutMeaning(char32_t c)
{
	switch (c)
	{
	case U'[':
		return U'［';
	case U']':
		return U'］';
	case U'<':
		return U'＜';
	case U'>':
		return U'＞';
	default:
		return c;
	}
}

/// Direction marks, embeddings, overrides and isolates, and the line and paragraph separators.
static bool IsLayoutControl(char32_t c)
{
	return c == 0x061C || c == 0x200E || c == 0x200F || (c >= 0x2028 && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069);
}

std::string ToPrintable(std::string_view text)
{
	constexpr int kLongest = 256; // above every limit that an honest client keeps
	std::string printable;
	// The cut comes before the filter, so characters that are dropped still count towards the
	// limit. A line break is caught before the control test, which would drop it and join two
	// words: "a\n\nb" becomes "a b", and a break at the start leaves nothing.
	for (text = CutToUtf16(text, kLongest); !text.empty();)
		if (const char32_t c = TakeCharacter(text); c == U'\n')
			printable += printable.empty() || printable.ends_with(' ') ? "" : " ";
		else if (!IsControl(c) && !IsLayoutControl(c))
			AppendCharacter(printable, c);
	return printable;
}

std::string GetNeutralizeString(std::string_view text)
{
	constexpr char32_t kBroken = 0xFFFD;
	std::string out;
	// A first guess: a wide bracket takes three bytes in UTF-8 where the plain one took one, so
	// the result can grow beyond it.
	out.reserve(text.size());
	while (!text.empty())
		if (const char32_t c = TakeCharacter(text); c != kBroken && !IsControl(c))
			AppendCharacter(out, WithoutMeaning(c));
	return out;
}

char32_t GetInputFieldFilteredChar(std::string_view, size_t, char32_t typed)
{
	return IsControl(typed) || IsOtherSymbol(typed) ? 0 : typed;
}
