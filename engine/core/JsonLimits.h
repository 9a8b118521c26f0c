/// Limits for JSON from outside, to be checked before a parser sees it: a parsed tree takes many times the text's memory, and
/// copying or printing it recurses.
#pragma once

#include <string>
#include <string_view>

inline constexpr size_t kLongestJson = 16 << 20;
inline constexpr int kDeepestJson = 64;

/// Why the text must not be parsed, as the end of a sentence about its file: "is longer than...". Empty if it may be.
std::string JsonOverLimit(std::string_view json);
