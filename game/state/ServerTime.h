/// The server's clock, and times as tables and server write them. TimeTexts.h writes them for the player.
#pragma once

#include "engine/core/DateTime.h"
#include "schema/ItemEnums.h"

#include <cstdint>
#include <string_view>

class GameInfo;

/// Now, for everything that the game counts down. Without a network it is the device's own time.
DateTime GetCurrentServerTime(const GameInfo& info);

// Times as numbers and cells ------------------------------------------------------------------------------------------

/// The digits of the number read yyyyMMddHHmmssfff. 0 is a time that is not set; no number ever fails.
DateTime TimeParse(uint64_t packed);
/// yyyyMMddHH
DateTime TimeParse_Hour(uint64_t packed);
/// "yyyyMMddHHmm"; not set for anything else than a number.
DateTime TimeParse_Min(std::string_view text);
/// What TimeParse reads.
uint64_t ConvertDateTime(const DateTime& time);
/// A cell "yyyyMMddHH": the start of that hour, or its last second. Not set for anything else.
DateTime ParseTableTime(std::string_view text, bool isStartTime);

// Periods -------------------------------------------------------------------------------------------------------------

/// Strictly between.
bool CheckTime(const GameInfo& info, const DateTime& start, const DateTime& end);
/// Whether the window of this CheckTime row is open, its last second included. Row 0 always is; one that is missing never.
bool IsServerTimeInRange(const GameInfo& info, int checkTimeId);

// Days ----------------------------------------------------------------------------------------------------------------

/// Midnight after this day.
DateTime GetTomorrowTime(const DateTime& time);
DateTime GetTomorrowTime(const GameInfo& info);
/// Bit 0 is Sunday.
bool IsOnDayOfWeek(int weekdays, int day);
/// No weekday at all means every day.
bool IsTodayOnDayOFWeek(const GameInfo& info, int weekdays);
/// From one weekday to the next such one, 0 to 6.
constexpr int GetRemainDayOfWeek(int day, int target) { return target - day + (target < day ? 7 : 0); }
/// When a product that resets so can be bought again. Not set for one that does not reset.
DateTime GetSaleKindEndTime(const GameInfo& info, eStoreSaleKind kind);
