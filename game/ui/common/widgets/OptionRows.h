/// Stat options of artifacts, research and the book as lines of name and value.
#pragma once

#include "game/state/ArtifactData.h"
#include "game/ui/common/widgets/StatUnits.h"

/// Hides the row for an option of no type.
void ShowOption(UITwoLabelUnit& row, const ArtifactOptData& option);
/// As far as there are rows; the rest are hidden.
void ShowOptions(const std::vector<UITwoLabelUnit*>& rows, std::span<const ArtifactOptData> options);
