/*
 * Replaces a double particle, such as 을(를), by the form that fits the letter before it.
 * ChooseParticles finds the pair, LastSpoken takes the last letter that counts from the text in
 * front, and FinalOf tells how its sound ends. Where FinalOf gives nothing, the pair stays.
 */
#include "game/base/KoreanParticles.h"

#include "engine/core/Text.h"

#include <optional>
#include <string_view>

enum class eFinal
{
	None,
	Rieul, // the sound ㄹ, after which 으로 loses its first syllable
	Other,
};

/// Digits are read as Sino-Korean numbers, Latin letters as an English word ends.
static std::optional<eFinal> FinalOf(char32_t letter)
{
	// Unicode orders the syllables so that each run of 28 differs only in the final consonant, 0
	// being none: 길 is 0xAE38, 568 after the first, and 568 % 28 = 8, a ㄹ.
	constexpr char32_t kFirstSyllable = 0xAC00, kFinals = 28, kRieul = 8;
	if (letter >= kFirstSyllable && ScriptOf(letter) == eScript::HangulSyllables)
	{
		const char32_t final = (letter - kFirstSyllable) % kFinals;
		return final == 0 ? eFinal::None : final == kRieul ? eFinal::Rieul : eFinal::Other;
	}
	if (letter >= '0' && letter <= '9')
	{
		using enum eFinal;
		static constexpr eFinal kDigits[] = { Other, Rieul, None, Other, None, None, Other, Rieul, Rieul, None };
		return kDigits[letter - '0'];
	}
	const char32_t latin = letter | 0x20;
	if (letter == '%')
		return eFinal::None;
	if (latin < 'a' || latin > 'z')
		return {};
	return latin == 'l' ? eFinal::Rieul : latin == 'm' || latin == 'n' ? eFinal::Other : eFinal::None;
}

static bool CutEnd(std::string_view& text, std::string_view end)
{
	const bool found = text.ends_with(end);
	if (found)
		text.remove_suffix(end.size());
	return found;
}

/// The last letter that is spoken: colours, quotes and a remark in brackets are not.
static char32_t LastSpoken(std::string_view text)
{
	// Each cut can bare another ending: "길 (A)" loses "(A)", then the blank, and leaves 길.
	for (bool isCut = true; isCut;)
	{
		isCut = false;
		for (const std::string_view quote : { "’", "”", "'", "\"", "」", "』", "》", " " })
			isCut |= CutEnd(text, quote);
		for (const auto& [open, close] : { std::pair{ '(', ')' }, std::pair{ '[', ']' } })
			if (const size_t start = text.rfind(open); text.ends_with(close) && start != std::string_view::npos && start > 0)
			{
				text = text.substr(0, start);
				isCut = true;
			}
	}
	size_t start = text.size();
	// Steps back over UTF-8 continuation bytes to the first byte of the last character.
	while (start > 0 && (static_cast<unsigned char>(text[--start]) & 0xC0) == 0x80)
		;
	text.remove_prefix(start);
	return text.empty() ? 0 : TakeCharacter(text);
}

std::string ChooseParticles(std::string text)
{
	static constexpr struct
	{
		std::string_view both, afterFinal, afterVowel;
	} kPairs[] = {
		{ "이(가)", "이", "가" },
		{ "을(를)", "을", "를" },
		{ "은(는)", "은", "는" },
		{ "과(와)", "과", "와" },
		{ "(으)로", "으로", "로" },
	};
	for (const auto& pair : kPairs)
		for (size_t at = text.find(pair.both); at != std::string::npos; at = text.find(pair.both, at + 1))
			if (const std::optional<eFinal> final = FinalOf(LastSpoken(std::string_view(text).substr(0, at))))
			{
				// ㄹ counts as a vowel before 로 alone: 서울(으)로 becomes 서울로, but 서울을(를) becomes 서울을.
				const bool isVowel = *final == eFinal::None || (*final == eFinal::Rieul && pair.afterVowel == "로");
				text.replace(at, pair.both.size(), isVowel ? pair.afterVowel : pair.afterFinal);
			}
	return text;
}
