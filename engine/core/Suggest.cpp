#include "engine/core/Suggest.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <numeric>
#include <utility>

/// How many letters have to be added, taken away, changed or swapped with their neighbour.
static std::size_t Distance(std::string_view a, std::string_view b)
{
	std::vector<std::size_t> beforeLast;
	std::vector<std::size_t> last(b.size() + 1);
	std::iota(last.begin(), last.end(), std::size_t(0));
	for (std::size_t i = 1; i <= a.size(); ++i)
	{
		std::vector<std::size_t> row(b.size() + 1, i);
		for (std::size_t k = 1; k <= b.size(); ++k)
		{
			row[k] = std::min({ last[k] + 1, row[k - 1] + 1, last[k - 1] + (a[i - 1] != b[k - 1]) });
			if (i > 1 && k > 1 && a[i - 1] == b[k - 2] && a[i - 2] == b[k - 1])
				row[k] = std::min(row[k], beforeLast[k - 2] + 1);
		}
		beforeLast = std::exchange(last, std::move(row));
	}
	return last.back();
}

std::string Suggest(std::string_view unknown, std::vector<std::string> known, std::string_view introduction)
{
	std::sort(known.begin(), known.end());
	known.erase(std::unique(known.begin(), known.end()), known.end());
	if (known.empty())
		return std::string(introduction) + "nothing.";

	const std::string wanted = ToLower(unknown);
	std::size_t least = unknown.size() / 3 + 1;
	std::string text;
	for (const std::string& name : known)
		if (const std::size_t distance = Distance(wanted, ToLower(name)); distance <= least && distance < unknown.size())
		{
			text = "Did you mean '" + name + "'? ";
			least = distance == 0 ? 0 : distance - 1;
		}
	constexpr std::size_t mostToRead = 100; // the longest enumerations fit
	if (known.size() > mostToRead)
		return text.empty() ? "There are " + std::to_string(known.size()) + ", and none with a similar name."
							: text.substr(0, text.size() - 1);
	return text + std::string(introduction) + Join(known, ", ") + ".";
}
