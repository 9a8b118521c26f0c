/*
 * Turns a span of time into localised text, and bit masks of weekdays into lists of names. The
 * functions for remaining and elapsed time subtract in opposite directions around the server's
 * current time, answer the too distant and the negative cases themselves, and pass the rest to
 * TimeStringFormat, which picks the layout by style. Framing comes last, around the finished text.
 */
#include "game/rules/TimeTexts.h"

#include "game/base/FLocalizeString.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

/// Whoever sets a date so far away means "for ever".
static constexpr int kUnlimitDay = 999;

static std::string DynamicTime(const GameInfo& info, TimeSpan time)
{
	std::string text;
	const auto add = [&](int number, std::string_view unit) {
		text.append(text.empty() ? "" : " ").append(std::to_string(number)).append(info.Texts.GetText(unit));
	};
	// Below the largest unit shown, the smaller ones appear even at zero: 1 day and 5 seconds
	// gives four parts, with 0 hours and 0 minutes between.
	const bool hasDays = time.Days() > 0;
	const bool hasHours = hasDays || time.Hours() > 0;
	if (hasDays)
		add(time.Days(), "Day");
	if (hasHours)
		add(time.Hours(), "Hour");
	if (hasHours || time.Minutes() > 0)
		add(time.Minutes(), "Min");
	// Unconditional, so that a span of zero still reads as 0 seconds instead of as an empty text.
	add(time.Seconds(), "Sec");
	return text;
}

static std::string TwoLargest(const GameInfo& info, int number1, std::string_view unit1, int number2, std::string_view unit2)
{
	return Format("{0}{1} {2}{3}", number1, info.Texts.GetText(unit1), number2, info.Texts.GetText(unit2));
}

std::string TimeStringFormat(const GameInfo& info, eTimeFormatStyle style, TimeSpan duration)
{
	switch (style)
	{
	case eTimeFormatStyle::MaxMinute:
		// The smaller rest is dropped: 2 days 5 hours 40 minutes shows days and hours, 45 minutes
		// shows 0 hours and 45 minutes.
		return duration.Days() >= 1 ? TwoLargest(info, duration.Days(), "Day", duration.Hours(), "Hour")
									: TwoLargest(info, duration.Hours(), "Hour", duration.Minutes(), "Min");
	case eTimeFormatStyle::MaxSeconds:
		// Total hours take the days in: 1 day 02:03:04 becomes "26:03:04".
		return Format("{0:D2}:{1:D2}:{2:D2}", static_cast<int>(duration.TotalHours()), duration.Minutes(), duration.Seconds());
	case eTimeFormatStyle::Dynamic:
		return DynamicTime(info, duration);
	}
	return {};
}

std::string GetFixTimeString(const GameInfo& info, int minutes)
{
	return TimeStringFormat(info, eTimeFormatStyle::MaxMinute, TimeSpan::FromMinutes(minutes));
}

std::string GetRemainTime(const GameInfo& info, eTimeFormatStyle style, const DateTime& target, bool isFramed)
{
	const TimeSpan left = target - GetCurrentServerTime(info);
	if (left.Days() > kUnlimitDay)
		return {};
	// Exactly zero is not negative and goes on to be formatted. The "-" gets no frame.
	if (left < TimeSpan())
		return "-";
	const std::string text = TimeStringFormat(info, style, left);
	return isFramed ? info.Texts.GetText("RemainTime", text) : text;
}

std::string GetRemainTime_TableID(const GameInfo& info, int checkTimeId)
{
	const CheckTimeRow* row = checkTimeId == 0 ? nullptr : info.GameTable->FindCheckTime(checkTimeId);
	return row ? GetRemainTime(info, eTimeFormatStyle::MaxMinute, ParseTableTime(row->EndTime, false), true) : std::string();
}

std::string GetElapseTime(const GameInfo& info, eTimeFormatStyle style, const DateTime& past, bool isFramed)
{
	const TimeSpan gone = GetCurrentServerTime(info) - past;
	if (gone.Days() > kUnlimitDay)
		return {};
	if (gone < TimeSpan())
		return "-";
	if (isFramed && gone < TimeSpan::FromMinutes(1))
		return info.Texts.GetText("Now");
	// Leaves out the leading "0 hours" that MaxMinute would write: 3 minutes past is just 3
	// minutes.
	const bool isShort = style == eTimeFormatStyle::MaxMinute && gone < TimeSpan::FromHours(1);
	const std::string text =
		isShort ? Format("{0}{1}", gone.Minutes(), info.Texts.GetText("Min")) : TimeStringFormat(info, style, gone);
	return isFramed ? info.Texts.GetText("BeforeTime", text) : text;
}

std::string GetWeekdayNames(const GameInfo& info, int weekdays)
{
	std::string names;
	// Counts in step with the keys, also past days that are not set, so the list has to start with
	// Sunday as bit 0.
	int day = 0;
	for (const char* key : { "Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat" })
		if (IsOnDayOfWeek(weekdays, day++))
			names += (names.empty() ? "" : ", ") + info.Texts.GetText(key);
	return names;
}
