/*
 * Collects faults and warnings from several threads in two sets, which sort them by place and text
 * and keep equal messages once. Each public method that touches the sets locks the mutex itself.
 */
#include "tools/packer/Faults.h"

#include <algorithm>

void Faults::Add(Place place, std::string text)
{
	const std::lock_guard lock(_mutex);
	_faults.emplace(std::move(place), std::move(text));
}

void Faults::Warn(Place place, std::string text)
{
	const std::lock_guard lock(_mutex);
	_warnings.emplace(std::move(place), std::move(text));
}

void Faults::Take(const Faults& others)
{
	// Locks both at once, so two objects that take from each other cannot block one another.
	// `others` must be a different object.
	const std::scoped_lock lock(_mutex, others._mutex);
	_faults.insert(others._faults.begin(), others._faults.end());
	_warnings.insert(others._warnings.begin(), others._warnings.end());
}

size_t Faults::Count() const
{
	const std::lock_guard lock(_mutex);
	return _faults.size();
}

std::string Faults::ToText() const
{
	const std::lock_guard lock(_mutex);
	return ToText(_faults, "");
}

std::string Faults::WarningsToText() const
{
	const std::lock_guard lock(_mutex);
	return ToText(_warnings, "Warning: ");
}

std::string Faults::ToText(const Lines& lines, std::string_view mark)
{
	std::string text;
	for (const auto& [place, line] : lines)
	{
		text += place.file;
		if (place.line > 0)
			text += ":" + std::to_string(place.line);
		text.append(place.file.empty() ? "" : ": ").append(mark).append(line).append("\n");
	}
	return text;
}

int Faults::LineAt(std::string_view text, size_t position)
{
	// Counts line breaks before the position; one past the end counts as the end.
	return 1 + static_cast<int>(std::count(text.begin(), text.begin() + std::min(position, text.size()), '\n'));
}
