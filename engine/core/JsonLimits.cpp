#include "engine/core/JsonLimits.h"

#include <algorithm>

/// The position behind the string or comment that begins at `at`, or behind the one character there.
static size_t Skip(std::string_view json, size_t at)
{
	const auto behind = [&](size_t found, size_t length) { return found == json.npos ? json.size() : found + length; };
	if (json[at] == '"')
	{
		for (++at; at < json.size() && json[at] != '"'; ++at)
			at += json[at] == '\\';
		return at + 1;
	}
	// Settings may have comments, and a quote in one must not hide the brackets behind it.
	if (json[at] == '/' && json.substr(at).starts_with("//"))
		return behind(json.find_first_of("\r\n", at), 1);
	if (json[at] == '/' && json.substr(at).starts_with("/*"))
		return behind(json.find("*/", at + 2), 2);
	return at + 1;
}

std::string JsonOverLimit(std::string_view json)
{
	if (json.size() > kLongestJson)
		return "is longer than the allowed " + std::to_string(kLongestJson >> 20) + " MB";
	int depth = 0;
	for (size_t at = 0; at < json.size(); at = Skip(json, at))
	{
		if (json[at] == ']' || json[at] == '}')
			depth = std::max(depth - 1, 0);
		else if ((json[at] == '[' || json[at] == '{') && ++depth > kDeepestJson)
			return "is nested more than " + std::to_string(kDeepestJson) + " deep";
	}
	return {};
}
