/*
 * Builds the hint for a name that was not found, out of the names that do exist. Each known name
 * is measured against the unknown one in lower case, the ten nearest are kept, the best of them
 * may become a question, and the list is then put back in alphabetical order.
 */
#include "engine/core/Suggest.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <numeric>
#include <span>
#include <utility>

/// How many letters have to be added, taken away, changed or swapped with their neighbour.
static std::size_t Distance(std::string_view a, std::string_view b)
{
	// Three rows of the table are enough: a swap of neighbours looks back two rows, the other
	// changes one. Bytes are compared, so one accented letter can count twice.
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
	std::vector<std::pair<std::size_t, std::string>> byDistance;
	for (std::string& name : known)
		byDistance.emplace_back(Distance(wanted, ToLower(name)), std::move(name));
	constexpr std::size_t mostToRead = 10;
	const std::size_t shown = std::min(byDistance.size(), mostToRead);
	std::ranges::partial_sort(byDistance, byDistance.begin() + static_cast<std::ptrdiff_t>(shown));

	std::string text;
	// 'titel' may differ by 5 / 3 + 1 = 2, and 'title' is 1 away. The second test stops a
	// one-letter name from matching any other letter.
	if (const auto& [distance, name] = byDistance.front(); distance <= unknown.size() / 3 + 1 && distance < unknown.size())
		text = "Did you mean '" + name + "'? ";
	std::vector<std::string> near;
	for (const auto& [distance, name] : std::span(byDistance).first(shown))
		near.push_back(name);
	std::ranges::sort(near);
	text += std::string(introduction) + Join(near, ", ");
	return text + (shown < byDistance.size() ? " and " + std::to_string(byDistance.size() - shown) + " more." : ".");
}
