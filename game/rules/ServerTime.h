/// The server's clock, and times as tables and server write them.
#pragma once

#include "engine/core/DateTime.h"
#include "schema/ItemEnums.h"

#include <cstdint>
#include <string_view>

class GameInfo;

/// Now, for everything that the game counts down. Without a network it is the device's own time.
DateTime GetCurrentServerTime(const GameInfo& info);

/// The digits of the number read yyyyMMddHHmmssfff. 0 is a time that is not set; no number ever fails.
DateTime TimeParse(uint64_t packed);
/// yyyyMMddHH
DateTime TimeParse_Hour(uint64_t packed);
/// "yyyyMMddHHmm"
DateTime TimeParse_Min(std::string_view text);
/// A cell "yyyyMMddHH": the start of that hour, or its last second. Not set for anything else.
DateTime ParseTableTime(std::string_view text, bool isStartTime);

/// Strictly between.
bool CheckTime(const GameInfo& info, const DateTime& start, const DateTime& end);
/// Whether the window of this CheckTime row is open. Row 0 always is; one that is missing never.
bool IsServerTimeInRange(const GameInfo& info, int checkTimeId);

/// Midnight after this day.
DateTime GetTomorrowTime(const DateTime& time);
/// When a product that resets so can be bought again. Not set for one that does not reset.
DateTime GetSaleKindEndTime(const GameInfo& info, eStoreSaleKind kind);
