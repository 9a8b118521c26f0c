/// Cells of a row that was read from a sheet.
#pragma once

#include "game/tables/TableInfo.h"

#include <string>

/// Numbers without zeros that say nothing, flags as 0 and 1.
std::string CellText(const std::byte* row, const ColumnInfo& column);
