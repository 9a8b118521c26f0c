/*
 * Checks dates, spans, their texts and the clocks that hand them out. A date is a count of ticks
 * from the start of the year 1, and the count 0 doubles as "not set". That is why failed parsing
 * gives an empty date, and why arithmetic and constructors stay within the valid range instead of
 * throwing.
 */
#include "engine/core/Clock.h"
#include "engine/core/DateTime.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(DateTime, CountsFromTheYearOne)
{
	EXPECT_EQ(DateTime().Ticks(), 0);
	EXPECT_FALSE(DateTime().IsSet());
	EXPECT_EQ(DateTime().ToText("yyyy-MM-dd"), "0001-01-01");
	EXPECT_EQ(DateTime(2000, 1, 1).Ticks(), 630822816000000000);
	EXPECT_EQ(DateTime(1970, 1, 1).Ticks(), DateTime::kUnixEpochTicks);
	// A tick is 100 nanoseconds, so 10000 make a millisecond. The division drops the last ticks,
	// which the constructor cannot express.
	EXPECT_EQ(DateTime(9999, 12, 31, 23, 59, 59, 999).Ticks() / 10000, DateTime::kMaxTicks / 10000);

	const DateTime time(2024, 2, 29, 13, 14, 15, 167);
	EXPECT_EQ(time.Year(), 2024);
	EXPECT_EQ(time.Month(), 2);
	EXPECT_EQ(time.Day(), 29);
	EXPECT_EQ(time.Hour(), 13);
	EXPECT_EQ(time.Minute(), 14);
	EXPECT_EQ(time.Second(), 15);
	EXPECT_EQ(time.Millisecond(), 167);
	// Days of the week count from Sunday as 0.
	EXPECT_EQ(time.DayOfWeek(), 4) << "a Thursday";
	EXPECT_EQ(time.Date(), DateTime(2024, 2, 29));
	// The 167 milliseconds are dropped.
	EXPECT_EQ(time.ToUnixSeconds(), 1709212455);
}

TEST(DateTime, Arithmetic)
{
	const DateTime start(2024, 1, 31, 23, 0, 0);
	EXPECT_EQ(start.AddHours(1), DateTime(2024, 2, 1));
	EXPECT_EQ(start.AddSeconds(-0.5), DateTime(2024, 1, 31, 22, 59, 59, 500));
	EXPECT_EQ(start.AddMonths(1), DateTime(2024, 2, 29, 23, 0, 0)) << "February has no 31st";
	// Two months back crosses the year, and November has only 30 days.
	EXPECT_EQ(start.AddMonths(-2), DateTime(2023, 11, 30, 23, 0, 0));
	EXPECT_EQ(DateTime::DaysInMonth(2023, 2), 28);
	EXPECT_EQ(DateTime::DaysInMonth(2000, 2), 29);

	const TimeSpan span = start.AddDays(1.5) - start;
	// 36 hours are 1 day and 12 hours: Days and Hours are parts of the span, TotalHours is all of
	// it. A negative span has negative parts.
	EXPECT_EQ(span.Days(), 1);
	EXPECT_EQ(span.Hours(), 12);
	EXPECT_EQ(span.TotalHours(), 36);
	EXPECT_EQ((-span).Hours(), -12);
	EXPECT_LT(-span, TimeSpan());

	// Whatever a server sends, a date stays a date.
	EXPECT_EQ(DateTime().AddDays(-1), DateTime());
	EXPECT_EQ(start.AddDays(1e300).Ticks(), DateTime::kMaxTicks);
	// Not a number leaves the date as it was, while too large a number ends at the last possible
	// date.
	EXPECT_EQ(start.AddDays(std::nan("")), start);
	EXPECT_EQ(start.AddMonths(2147483647).Ticks(), DateTime::kMaxTicks);
	EXPECT_EQ(DateTime(2023, 2, 31), DateTime(2023, 2, 28));
	// Each part is brought into its own range without carrying over: month 99 becomes 12, day 0
	// becomes 1, hour -1 becomes 0, and minute and second 70 become 59.
	EXPECT_EQ(DateTime(-5, 99, 0, -1, 70, 70), DateTime(1, 12, 1, 0, 59, 59));
}

TEST(DateTime, PackedFormKeepsTheKind)
{
	for (const eDateTimeKind kind : { eDateTimeKind::Unspecified, eDateTimeKind::Utc, eDateTimeKind::Local })
	{
		const DateTime time = DateTime(2025, 6, 7, 8, 9, 10).WithKind(kind);
		const DateTime read = DateTime::FromBinary(time.ToBinary());
		EXPECT_EQ(read, time);
		EXPECT_EQ(read.Kind(), kind);
	}
	// The kind is kept in the highest bits beside the ticks, so a local time comes out negative.
	// Code that stores the number must keep its sign.
	EXPECT_LT(DateTime(2025, 1, 1).WithKind(eDateTimeKind::Local).ToBinary(), 0);
	EXPECT_EQ(DateTime::FromBinary(-1).Ticks(), DateTime::kMaxTicks) << "nonsense is still a date";
}

TEST(DateTime, Texts)
{
	const DateTime time(2025, 3, 4, 15, 6, 7, 89);
	struct Case
	{
		const char* pattern;
		const char* expected;
	};
	// An empty pattern means the general form, and a single letter such as D or T stands for a
	// whole format. Quotes and a backslash keep letters from being read as parts of the pattern.
	const Case cases[] = {
		{ "", "03/04/2025 15:06:07" },
		{ "yyyyMMddHH", "2025030415" },
		{ "yyyy/MM/dd HH:mm:ss", "2025/03/04 15:06:07" },
		{ "yyyyMMddHHmmssfff", "20250304150607089" },
		{ "D", "Tuesday, 04 March 2025" },
		{ "T", "15:06:07" },
		{ "d MMM yy, h:m tt", "4 Mar 25, 3:6 PM" },
		{ "ddd 'at' H\\h", "Tue at 15h" },
	};
	for (const Case& c : cases)
		EXPECT_EQ(time.ToText(c.pattern), c.expected) << c.pattern;
}

TEST(DateTime, ExactParse)
{
	struct Case
	{
		const char* text;
		const char* pattern;
		DateTime expected;
	};
	// An empty expected date means that parsing must fail. The failures cover text too short or
	// too long, 30 February, hour 24, a leading space and a letter among the digits.
	const Case cases[] = {
		{ "2025030415", "yyyyMMddHH", DateTime(2025, 3, 4, 15) },
		{ "202503041506", "yyyyMMddHHmm", DateTime(2025, 3, 4, 15, 6) },
		{ "20250304150607089", "yyyyMMddHHmmssfff", DateTime(2025, 3, 4, 15, 6, 7, 89) },
		{ "4 Mar 25, 12:06 AM", "d MMM yy, h:mm tt", DateTime(2025, 3, 4, 0, 6) },
		{ "", "yyyyMMddHH", {} },
		{ "0", "yyyyMMddHH", {} },
		{ "20250304", "yyyyMMddHH", {} },
		{ "20250304150", "yyyyMMddHH", {} },
		{ "2025023015", "yyyyMMddHH", {} },
		{ "2025030424", "yyyyMMddHH", {} },
		{ " 2025030415", "yyyyMMddHH", {} },
		{ "202x030415", "yyyyMMddHH", {} },
	};
	for (const Case& c : cases)
	{
		// Starts with a real date, so that a failed parse is seen to clear it and not merely to
		// leave it alone.
		DateTime read(2000, 1, 1);
		EXPECT_EQ(DateTime::TryParseExact(c.text, c.pattern, read), c.expected.IsSet()) << c.text;
		EXPECT_EQ(read, c.expected) << c.text;
	}
}

TEST(DateTime, TolerantParse)
{
	const DateTime date(2025, 3, 4), time(2025, 3, 4, 15, 6, 7);
	struct Case
	{
		const char* text;
		DateTime expected;
	};
	// With slashes the month comes first unless the text starts with the year. An offset is taken
	// off: 00:06:07 on the 5th at +09:00 is 15:06:07 on the 4th. Fractions may have more digits
	// than a tick can hold. Mixed separators, trailing words and 13:00 PM are refused.
	const Case cases[] = {
		{ "03/04/2025 15:06:07", time },
		{ " 3/4/2025 ", date },
		{ "2025-03-04", date },
		{ "2025/03/04 15:06:07", time },
		{ "2025-03-04T15:06:07.5", time.AddSeconds(0.5) },
		{ "2025-03-04T15:06:07.500000000Z", time.AddSeconds(0.5) },
		{ "2025-03-04T15:06:07Z", time },
		{ "2025-03-05T00:06:07+09:00", time },
		{ "3/4/25 3:06:07 PM", time },
		{ "03/04/2025 15:06", DateTime(2025, 3, 4, 15, 6) },
		{ "", {} },
		{ "soon", {} },
		{ "13/13/2025", {} },
		{ "2025-03-04 25:00", {} },
		{ "2025-03/04", {} },
		{ "03/04/2025 15:06:07 and more", {} },
		{ "2025-03-04 13:00 PM", {} },
	};
	for (const Case& c : cases)
	{
		DateTime read(2000, 1, 1);
		EXPECT_EQ(DateTime::TryParse(c.text, read), c.expected.IsSet()) << c.text;
		EXPECT_EQ(read, c.expected) << c.text << " gave " << read.ToText();
	}
	// What the settings store writes, it must read.
	DateTime read;
	EXPECT_TRUE(DateTime::TryParse(time.ToText(), read) && read == time);
}

TEST(Clock, ManualClockMovesOnlyByHand)
{
	ManualClock clock(DateTime(2025, 1, 1), TimeSpan::FromHours(9));
	clock.Advance(90);
	EXPECT_EQ(clock.UtcNow(), DateTime(2025, 1, 1, 0, 1, 30));
	EXPECT_EQ(clock.LocalNow(), DateTime(2025, 1, 1, 9, 1, 30));
	EXPECT_EQ(clock.LocalNow().Kind(), eDateTimeKind::Local);
	clock.SetUtc(DateTime(2030, 1, 1));
	EXPECT_EQ(clock.UtcNow(), DateTime(2030, 1, 1));
	// Date and running time are separate counts: Advance moves both, SetUtc only the date.
	EXPECT_EQ(clock.Seconds(), 90) << "a changed date does not move the running time";
}

TEST(Clock, RealClockAgreesWithTheMachine)
{
	const Clock clock;
	// Read before the clock and again after it, so the clock's answer has to lie between the two.
	const std::time_t earliest = std::time(nullptr);
	const auto now = clock.UtcNow().ToUnixSeconds();
	EXPECT_GE(now, earliest);
	EXPECT_LE(now, std::time(nullptr) + 1) << "time() may lag by a tick";
	EXPECT_EQ(clock.UtcNow().Kind(), eDateTimeKind::Utc);
	// No zone is more than 14 hours from UTC; the rest is slack, since the two times are read one
	// after the other.
	EXPECT_LE(std::abs((clock.LocalNow() - clock.UtcNow()).TotalHours()), 14.5);
	const double before = clock.Seconds();
	EXPECT_GE(clock.Seconds(), before);
}
