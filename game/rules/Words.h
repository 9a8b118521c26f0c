/// What players may write: names, introductions, lines of a chat.
#pragma once

#include <string>
#include <string_view>

class GameInfo;

/// Whether the text may be used. Names must not be empty, and only letters and digits of our languages make them.
/// `showFail` tells the player what is wrong.
bool IsCheckInputWord(const GameInfo& info, std::string_view text, int maxLength, bool isName, bool showFail);
/// The first part that must not stand there; empty when all is well.
std::string CheckWrongWord(const GameInfo& info, std::string_view text, bool isName);
/// Whether it holds nothing but plain Latin letters and digits, like the codes that move an account.
bool CheckRegularExpressions(std::string_view text);

/// Sanitizes what another player wrote, as it comes in: one line of a bounded length, without control or bidi characters.
std::string ToPrintable(std::string_view text);
/// Without anything that a label would take for a colour or a style. For what the player sends to others, and for
/// everything that others wrote before it is shown.
std::string GetNeutralizeString(std::string_view text);
/// For input fields: the character to take, or 0 to refuse it.
char32_t GetInputFieldFilteredChar(std::string_view text, size_t place, char32_t typed);
