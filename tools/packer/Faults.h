/// Everything that is wrong with the content. Nothing stops at the first fault: all are shown together.
#pragma once

#include <compare>
#include <mutex>
#include <set>
#include <string>
#include <string_view>

/// Where something went wrong. Line 0 means the file as a whole.
struct Place
{
	std::string file;
	int line = 0;
	auto operator<=>(const Place&) const = default;
};

/// May be used on several threads at once.
class Faults
{
public:
	/// The text says what is wrong, which word was found, and what would be right.
	void Add(Place place, std::string text);
	/// A message that begins with its place already.
	void Add(std::string message) { Add({}, std::move(message)); }
	/// For what is odd and works all the same. The content is packed.
	void Warn(Place place, std::string text);

	void Take(const Faults& others);

	/// Without the warnings.
	size_t Count() const;
	/// A line each, by file and line: "Icon/1.png: This is no PNG picture. Export it again."
	std::string ToText() const;
	std::string WarningsToText() const;

	/// The line in which a position of a text lies.
	static int LineAt(std::string_view text, size_t position);

private:
	using Lines = std::set<std::pair<Place, std::string>>;
	static std::string ToText(const Lines& lines, std::string_view mark);

	mutable std::mutex _mutex;
	Lines _faults, _warnings;
};
