/// The list of content that is named but does not exist yet: content/KnownGaps.txt, a line for each.
///
///     screen MailPopup
///     file Icon/Item/101001.png
///
/// Whatever is missing and not listed is a fault. So is a line whose gap is closed, so that the list only shrinks.
#pragma once

#include "tools/packer/Faults.h"

#include <map>
#include <string>
#include <string_view>

class KnownGaps
{
public:
	static constexpr const char* kFile = "KnownGaps.txt";

	KnownGaps(std::string_view text, Faults& faults);

	/// Something is missing: a fault, unless the list has the line `gap`.
	void Report(const std::string& gap, const Place& place, const std::string& fault);
	/// After all checks: a fault for each line that nobody has reported.
	void CheckAllAreOpen() const;

private:
	struct Entry
	{
		int line;
		bool isOpen = false;
	};

	Faults& _faults;
	std::map<std::string, Entry> _entries;
};
