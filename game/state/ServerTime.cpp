/*
 * Tells the server's time and turns packed numbers and table cells into DateTime and back.
 * GetCurrentServerTime is the source for the checks of periods and weekdays and for the reset
 * times, so all of them follow the same clock. That clock is the device's local time offline, and
 * online universal time plus the two gaps that ServerData takes from the login message.
 */
#include "game/state/ServerTime.h"

#include "engine/core/Text.h"
#include "game/state/GameInfo.h"

DateTime GetCurrentServerTime(const GameInfo& info)
{
	if (!info.NetFlag)
		return info.Clock.LocalNow();
	return info.Clock.UtcNow().AddSeconds(info.ServerData.ServerTimeGap) + info.ServerData.ClientToServerTimeGap;
}

// Times as numbers and cells ------------------------------------------------------------------------------------------

DateTime TimeParse(uint64_t packed)
{
	if (packed == 0)
		return {};
	// Division cuts off the digits to the right, the remainder those to the left. For
	// 20240315123045678 the month is 202403 % 100 = 3.
	const auto digits = [packed](uint64_t unit, uint64_t count) { return static_cast<int>(packed / unit % count); };
	return DateTime(digits(10'000'000'000'000, 10'000'000), digits(100'000'000'000, 100), digits(1'000'000'000, 100),
		digits(10'000'000, 100), digits(100'000, 100), digits(1000, 100), digits(1, 1000), eDateTimeKind::Local);
}

// Seven zeros fill up minutes, seconds and milliseconds: 2024031512 becomes 20240315120000000.
DateTime TimeParse_Hour(uint64_t packed) { return TimeParse(packed * 10'000'000); }

DateTime TimeParse_Min(std::string_view text)
{
	uint64_t minutes = 0;
	TryParseUnsignedLong(text, minutes);
	return TimeParse(minutes * 100'000);
}

uint64_t ConvertDateTime(const DateTime& time)
{
	uint64_t packed = 0;
	// Shifts what is there by the width of the new part, so the order of the calls is the order of
	// the digits: 2024, 202403, 20240315. Anything finer than a millisecond is lost.
	const auto append = [&packed](int part, uint64_t unit) { packed = packed * unit + static_cast<uint64_t>(part); };
	append(time.Year(), 1);
	append(time.Month(), 100);
	append(time.Day(), 100);
	append(time.Hour(), 100);
	append(time.Minute(), 100);
	append(time.Second(), 100);
	append(time.Millisecond(), 1000);
	return packed;
}

DateTime ParseTableTime(std::string_view text, bool isStartTime)
{
	DateTime time;
	if (!DateTime::TryParseExact(text, "yyyyMMddHH", time))
		return {};
	// An end cell "2024031523" becomes 23:59:59 on that day.
	return isStartTime ? time : time + TimeSpan(TimeSpan::kTicksPerSecond * 3599);
}

// Periods -------------------------------------------------------------------------------------------------------------

bool CheckTime(const GameInfo& info, const DateTime& start, const DateTime& end)
{
	const DateTime now = GetCurrentServerTime(info);
	return start < now && now < end;
}

bool IsServerTimeInRange(const GameInfo& info, int checkTimeId)
{
	if (checkTimeId == 0)
		return true;
	const CheckTimeRow* row = info.GameTable->FindCheckTime(checkTimeId);
	if (!row)
		return false;
	// The last second belongs to the period as a whole: a sale until 23 o'clock lasts until midnight.
	const TimeSpan lastSecond(TimeSpan::kTicksPerSecond);
	// CheckTime leaves out its limits. With the added second an end cell "2024031522" closes at
	// 23:00:00, and 22:59:59 still counts.
	return CheckTime(info, ParseTableTime(row->StartTime, true), ParseTableTime(row->EndTime, false) + lastSecond);
}

// Days ----------------------------------------------------------------------------------------------------------------

DateTime GetTomorrowTime(const DateTime& time) { return time.Date().AddDays(1); }

DateTime GetTomorrowTime(const GameInfo& info) { return GetTomorrowTime(GetCurrentServerTime(info)); }

// The range check keeps the shift valid. A mask of 34 has bits 1 and 5, Monday and Friday.
bool IsOnDayOfWeek(int weekdays, int day) { return day >= 0 && day < 31 && (weekdays >> day & 1) != 0; }

bool IsTodayOnDayOFWeek(const GameInfo& info, int weekdays)
{
	return weekdays == 0 || IsOnDayOfWeek(weekdays, GetCurrentServerTime(info).DayOfWeek());
}

// At 23:15 this adds 24 hours to the date, which is midnight of the next day.
static DateTime NextFullHour(const DateTime& time) { return time.Date().AddHours(time.Hour() + 1); }

/// On a Monday that of next week.
static DateTime NextMonday(const DateTime& time)
{
	constexpr int kMonday = 1;
	// Wednesday gives 1 - 3 + 7 = 5 days. Monday gives 0, a midnight already past, hence the 7
	// below.
	const int days = GetRemainDayOfWeek(time.DayOfWeek(), kMonday);
	return time.Date().AddDays(days == 0 ? 7 : days);
}

// Goes back to the first before it adds the month, so January 31 never meets a shorter February.
static DateTime FirstOfNextMonth(const DateTime& time) { return time.Date().AddDays(1 - time.Day()).AddMonths(1); }

DateTime GetSaleKindEndTime(const GameInfo& info, eStoreSaleKind kind)
{
	const DateTime now = GetCurrentServerTime(info);
	switch (kind)
	{
	case eStoreSaleKind::ResetHour:
		return NextFullHour(now);
	case eStoreSaleKind::ResetDaily:
		return GetTomorrowTime(now);
	case eStoreSaleKind::ResetWeekly:
		return NextMonday(now);
	case eStoreSaleKind::ResetMonthly:
		return FirstOfNextMonth(now);
	default:
		return {};
	}
}
