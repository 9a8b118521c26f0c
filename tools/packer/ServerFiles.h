/// Checks the two files that the game reads before anything else: which server a version belongs to, and how that server
/// is doing.
#pragma once

#include "tools/packer/Converter.h"

#include <optional>
#include <string>

void CheckVersionFile(const SourceFile& file, Faults& faults);
/// Gives the content version that the server names; none when there is a fault.
std::optional<std::string> CheckServerFile(const SourceFile& file, Faults& faults);
