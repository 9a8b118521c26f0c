/// Makes bundle files unreadable for other programs by swapping their first and last block. Doing it twice undoes it.
#pragma once

#include <filesystem>
#include <string>

/// Data shorter than two blocks swaps its two halves.
std::string ScrambleBundle(std::string bytes);
/// Reads one file and writes the other. Throws a std::runtime_error when either cannot be done.
void ScrambleBundleFile(const std::filesystem::path& from, const std::filesystem::path& to);
