/*
 * Writes numbers through format patterns and then adapts the result to the language, with Spanish
 * as the one special case.
 */
#include "game/base/Formats.h"

#include "engine/core/Text.h"
#include "game/base/FLocalizeString.h"

std::string CountText(const FormatValue& value, std::string_view format)
{
	std::string text;
	value.AppendTo(text, format);
	// The format groups thousands with commas; no-break spaces in their place keep the number on
	// one line.
	return FLocalizeString::Instance().Language() == eLANGUAGE::ESP ? Replace(text, ",", "\u00a0") : text;
}

std::string ToDollar(int hundredths) { return FormatNumber(hundredths / 100.0, "0.##"); }

std::string PercentText(const FormatValue& value, std::string_view format, bool isPlus)
{
	std::string text(isPlus ? "+" : "");
	value.AppendTo(text, format);
	return text + (FLocalizeString::Instance().Language() == eLANGUAGE::ESP ? " %" : "%");
}
