/// The tables once more, as binary table files: see game/tables/binary.
#pragma once

#include "game/tables/CsvTable.h"

inline constexpr std::string_view kTableKeyFile = "System/TableKey.json";

/// Contents by address: what a server publishes below "Tables/", the built-in table, and its key. Throws for a bad key.
std::map<std::string, std::string> MakeBinaryTables(std::span<const CsvTable> tables, const std::string& keyFile);
