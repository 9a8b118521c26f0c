/// Counts the changes of the account. Open screens are redrawn when the number has moved: see FManager::OnLateFrame.
///
/// Each message of a server counts, and each commit of the offline server, so whoever changes the account there need not think
/// of the screens.
#pragma once

#include <cstdint>

inline constexpr uint64_t kNoChange = 0;
inline uint64_t accountChanges = kNoChange + 1;
