/// Durations as the player reads them: "2 days 5 hours", "05:12:40", "3 minutes ago".
#pragma once

#include "engine/core/DateTime.h"
#include "schema/ScreenEnums.h"

#include <string>

class GameInfo;

std::string TimeStringFormat(const GameInfo& info, eTimeFormatStyle style, TimeSpan duration);
/// In the style MaxMinute.
std::string GetFixTimeString(const GameInfo& info, int minutes);

// `isFramed` puts "... left" or "... ago" around the time. Empty for what is further away than any date that matters, and
// "-" for what lies on the wrong side of now.

std::string GetRemainTime(const GameInfo& info, eTimeFormatStyle style, const DateTime& target, bool isFramed);
/// Until the window of this CheckTime row closes. Empty for row 0, which never does, and for one that is missing.
std::string GetRemainTime_TableID(const GameInfo& info, int checkTimeId);
/// "Mon, Wed, Fri", of bits from Sunday on.
std::string GetWeekdayNames(const GameInfo& info, int weekdays);
std::string GetElapseTime(const GameInfo& info, eTimeFormatStyle style, const DateTime& past, bool isFramed);
