/*
 * Walks through a page once, tag by tag, and counts the open elements by name. A start tag beyond
 * a limit is dropped, and so is the next end tag of that name, so the remaining pairs still match.
 * A "<" that begins neither a copied tag nor a doctype is escaped or dropped. The contents of
 * style elements go through ToShallowCss on the way.
 */
#include "engine/widget/ShallowHtml.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <array>
#include <map>

static constexpr int kDeepest = 128;
static constexpr int kDeepestTables = 6;
static constexpr int kDeepestRules = 16;
/// Whatever stands in these is not shown.
static constexpr std::array<std::string_view, 6> kLeftOut{ "script", "svg", "math", "select", "textarea", "object" };

static bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

/// These hold nothing, or end by themselves where the next of their kind begins.
static bool Nests(std::string_view name)
{
	static constexpr std::array<std::string_view, 31> kOthers{ "area", "base", "body", "br", "col", "colgroup", "dd", "dt",
		"embed", "head", "hr", "html", "img", "input", "li", "link", "meta", "optgroup", "option", "p", "param", "source",
		"tbody", "td", "tfoot", "th", "thead", "tr", "track", "wbr", "style" };
	return std::ranges::find(kOthers, name) == kOthers.end();
}

/// The place behind `end`, in letters of any case, or the end of the page.
static size_t Behind(std::string_view html, std::string_view end, size_t from)
{
	// Letters alone are compared without the bit 0x20; for other characters it would make "@"
	// equal to "`".
	const auto found = std::search(html.begin() + static_cast<std::ptrdiff_t>(from), html.end(), end.begin(), end.end(),
		[](char a, char b) { return a == b || (IsLetter(a) && IsLetter(b) && (a | 0x20) == (b | 0x20)); });
	return found == html.end() ? html.size() : static_cast<size_t>(found - html.begin()) + end.size();
}

/// Behind the ">" of a tag. One within quotes belongs to a value.
static size_t BehindTag(std::string_view html, size_t at)
{
	// A quote opens a value if the last character that was no space is "=", so a stray apostrophe
	// in a tag does not hide its ">".
	char quote = 0, before = 0;
	for (; at < html.size(); ++at)
	{
		const char c = html[at];
		if (quote != 0)
			quote = c == quote ? '\0' : quote;
		else if (c == '>')
			return at + 1;
		else if ((c == '"' || c == '\'') && before == '=')
			quote = c;
		if (c != ' ' && c != '\t' && c != '\n' && c != '\r')
			before = c;
	}
	return at;
}

std::string ToShallowCss(std::string_view css)
{
	std::string shallow;
	int depth = 0;
	while (!css.empty())
	{
		const std::string_view rules = css.substr(0, css.find("/*"));
		for (const char c : rules)
		{
			// A stray "}" does not push the depth below zero, where it would make room for deeper
			// rules later. The depth carries on across comments.
			depth += (c == '{') - (c == '}' && depth > 0);
			if (depth > kDeepestRules)
				return {};
		}
		shallow += rules;
		const size_t end = css.find("*/", std::min(rules.size() + 2, css.size()));
		if (rules.size() == css.size() || end == std::string_view::npos)
			break;
		shallow += ' ';
		css.remove_prefix(end + 2);
	}
	return shallow;
}

std::string ToShallowHtml(std::string_view html)
{
	struct Open
	{
		int kept = 0, dropped = 0;
	};
	std::map<std::string, Open, std::less<>> open;
	int depth = 0;
	std::string shallow;
	shallow.reserve(html.size());
	const auto copy = [&shallow](std::string_view part) {
		for (const char c : part)
			c == '<' ? shallow += "&lt;" : shallow += c;
	};
	for (size_t at = 0; at < html.size();)
	{
		const size_t start = std::min(html.find('<', at), html.size());
		shallow += html.substr(at, start - at);
		const bool isEnd = html.substr(start).starts_with("</");
		const size_t nameStart = start + (isEnd ? 2 : 1);
		if (nameStart >= html.size())
			break;
		if (!IsLetter(html[nameStart]))
		{
			const bool isMarkup = isEnd || html[nameStart] == '!' || html[nameStart] == '?';
			if (html.substr(start).starts_with("<!--"))
				at = Behind(html, "-->", start + 2);
			else if (isMarkup)
				at = BehindTag(html, nameStart);
			else
				at = nameStart;
			if (!isMarkup)
				copy("<");
			else if (EqualsIgnoreCase(html.substr(start, 9), "<!doctype"))
				shallow += '<', copy(html.substr(nameStart, at - nameStart));
			continue;
		}
		const size_t nameEnd = std::min(html.find_first_of(" \t\r\n\f/>", nameStart), html.size());
		const std::string name = ToLower(html.substr(nameStart, nameEnd - nameStart));
		at = BehindTag(html, nameEnd);
		if (std::ranges::find(kLeftOut, name) != kLeftOut.end())
		{
			if (!isEnd)
				at = BehindTag(html, Behind(html, "</" + name, at));
			continue;
		}
		if (Nests(name))
		{
			Open& same = open[name];
			// With six tables open, a seventh is dropped and noted in `dropped`. The next
			// "</table>" is taken for its end and dropped too; the six after it close the kept
			// ones.
			const bool isTooDeep = depth >= kDeepest || (name == "table" && same.kept >= kDeepestTables);
			if (isEnd ? same.dropped > 0 : isTooDeep)
			{
				same.dropped += isEnd ? -1 : 1;
				continue;
			}
			if (!isEnd || same.kept > 0)
			{
				same.kept += isEnd ? -1 : 1;
				depth += isEnd ? -1 : 1;
			}
		}
		shallow += '<';
		copy(html.substr(start + 1, at - start - 1));
		if (name == "style" && !isEnd)
		{
			// Behind returns the place after "</style", so its 7 characters are taken off again.
			// The end tag is written here even if the page has none.
			const size_t end = Behind(html, "</style", at);
			copy(ToShallowCss(html.substr(at, end - at - (end < html.size() ? 7 : 0))));
			shallow += "</style>";
			at = BehindTag(html, end);
		}
	}
	return shallow;
}
