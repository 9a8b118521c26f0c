/// How the game writes amounts, prices and percentages; the same on every screen.
#pragma once

#include "engine/core/Format.h"

#include <concepts>
#include <string>
#include <string_view>

template <class T>
concept Number = std::integral<T> || std::floating_point<T>;

std::string CountText(const FormatValue& value, std::string_view format);
/// 1,234,567, or 1 234 567 where a comma would begin the decimals; with `isPlus` gains carry their sign: +1,234,567.
std::string ToCount(std::integral auto value, bool isPlus = false)
{
	return CountText(value, isPlus && value > 0 ? "+#,##0" : "#,##0");
}
/// A price in hundredths: 150 is "1.5".
std::string ToDollar(int hundredths);

// A value is a percentage already: 12.34 is "12.3%", or "12.3 %" where the language wants a blank.

std::string PercentText(const FormatValue& value, std::string_view format, bool isPlus);
/// No more decimals than it needs, and one at most.
std::string ToPercent0(Number auto value, bool isPlus = false) { return PercentText(value, "0.#", isPlus && value > 0); }
/// One decimal, always.
std::string ToPercent(Number auto value, bool isPlus = false) { return PercentText(value, "0.0", isPlus && value > 0); }
/// One decimal, and a second where there is one.
std::string ToPercent2(Number auto value, bool isPlus = false) { return PercentText(value, "0.0#", isPlus && value > 0); }
/// Up to four decimals, for chances.
std::string ToPercent4(Number auto value) { return PercentText(value, "0.0###", false); }
