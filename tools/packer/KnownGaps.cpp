/*
 * Reads the listed gaps, keeps quiet about each reported one that has an entry, and marks that
 * entry as open. Entries left unmarked become faults themselves, so CheckAllAreOpen has to follow
 * the last Report.
 */
#include "tools/packer/KnownGaps.h"

#include "engine/core/Text.h"

KnownGaps::KnownGaps(std::string_view text, Faults& faults) : _faults(faults)
{
	int number = 0;
	for (const std::string_view line : Split(text, '\n'))
	{
		// Counted before blank lines and remarks are passed over, so that faults name the line as
		// an editor shows it.
		++number;
		const std::string gap(Trim(line));
		if (!gap.empty() && !gap.starts_with('#') && !_entries.emplace(gap, Entry{ number }).second)
			faults.Add({ kFile, number }, "'" + gap + "' stands twice. Delete this line.");
	}
}

void KnownGaps::Report(const std::string& gap, const Place& place, const std::string& fault)
{
	if (const auto entry = _entries.find(gap); entry != _entries.end())
		entry->second.isOpen = true;
	else
		_faults.Add(place, fault);
}

void KnownGaps::CheckAllAreOpen() const
{
	for (const auto& [gap, entry] : _entries)
		if (!entry.isOpen)
			_faults.Add({ kFile, entry.line }, "'" + gap + "' is no gap any more. Delete this line.");
}
