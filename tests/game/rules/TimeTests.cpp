#include "TestGame.h"
#include "game/rules/TimeTexts.h"
#include "game/state/ServerTime.h"

struct Times : TestGame
{
	Times()
	{
		texts.Add({ { "Day", "d" }, { "Hour", "h" }, { "Min", "m" }, { "Sec", "s" }, { "Now", "just now" },
			{ "BeforeTime", "{0} ago" }, { "RemainTime", "{0} left" } });
	}
};

TEST_F(Times, OfTheServer)
{
	const ManualClock east(DateTime(2025, 5, 30, 12), TimeSpan::FromHours(9));
	GameInfo there{ { east, random, settings, texts } };
	there.ServerData.ServerTimeGap = 3600;
	there.ServerData.ClientToServerTimeGap = TimeSpan::FromSeconds(-30);
	EXPECT_EQ(GetCurrentServerTime(there), DateTime(2025, 5, 30, 21)) << "without a network";
	there.NetFlag = true;
	EXPECT_EQ(GetCurrentServerTime(there), DateTime(2025, 5, 30, 12, 59, 30));
}

TEST_F(Times, AsNumbers)
{
	const struct
	{
		uint64_t packed;
		DateTime time;
		uint64_t back;
	} cases[] = {
		{ 20250531235958123, DateTime(2025, 5, 31, 23, 59, 58, 123), 20250531235958123 },
		{ 20240231101112000, DateTime(2024, 2, 29, 10, 11, 12), 20240229101112000 },
		{ 0, DateTime(), 10101000000000 },
		{ UINT64_MAX, DateTime(9999, 12, 31, 23, 59, 51, 615), 99991231235951615 },
	};
	for (const auto& c : cases)
	{
		EXPECT_EQ(TimeParse(c.packed), c.time) << c.packed;
		EXPECT_EQ(ConvertDateTime(c.time), c.back) << c.packed;
	}
	EXPECT_EQ(TimeParse_Hour(2025053123), DateTime(2025, 5, 31, 23));
	EXPECT_EQ(TimeParse_Min("202505312359"), DateTime(2025, 5, 31, 23, 59));
	EXPECT_EQ(TimeParse_Min("soon"), DateTime());
}

TEST_F(Times, InTables)
{
	EXPECT_EQ(ParseTableTime("2025053123", true), DateTime(2025, 5, 31, 23));
	EXPECT_EQ(ParseTableTime("2025053123", false), DateTime(2025, 5, 31, 23, 59, 59));
	for (const char* wrong : { "", "2025-05-31", "2025053124", "202505312", "20250531230" })
		EXPECT_EQ(ParseTableTime(wrong, false), DateTime()) << wrong;

	tables->CheckTimes.Add({ .ID = 1, .StartTime = "2025053100", .EndTime = "2025053123" });
	tables->CheckTimes.Add({ .ID = 2, .StartTime = "always", .EndTime = "2025053123" });
	tables->CheckTimes.Add({ .ID = 3, .StartTime = "2025053100", .EndTime = "never" });
	const struct
	{
		const char* name;
		int row;
		DateTime now;
		bool isOpen;
	} cases[] = {
		{ "the first moment does not count", 1, DateTime(2025, 5, 31), false },
		{ "right after it", 1, DateTime(2025, 5, 31, 0, 0, 0, 1), true },
		{ "the last second", 1, DateTime(2025, 5, 31, 23, 59, 59, 999), true },
		{ "midnight after it", 1, DateTime(2025, 6, 1), false },
		{ "an unreadable start is long past", 2, DateTime(2001, 1, 1), true },
		{ "so is an unreadable end", 3, DateTime(2025, 5, 31, 12), false },
		{ "no row", 4, DateTime(2025, 5, 31, 12), false },
		{ "row 0", 0, DateTime(2025, 5, 31, 12), true },
	};
	for (const auto& c : cases)
	{
		clock.SetUtc(c.now);
		EXPECT_EQ(IsServerTimeInRange(info, c.row), c.isOpen) << c.name;
	}
}

TEST_F(Times, WhenProductsComeBack)
{
	using enum eStoreSaleKind;
	const struct
	{
		eStoreSaleKind kind;
		DateTime now;
		DateTime expected;
	} cases[] = {
		{ ResetHour, DateTime(2025, 5, 30, 10, 59, 59), DateTime(2025, 5, 30, 11) },
		{ ResetHour, DateTime(2025, 5, 30, 11), DateTime(2025, 5, 30, 12) },
		{ ResetHour, DateTime(2025, 12, 31, 23, 5), DateTime(2026, 1, 1) },
		{ ResetDaily, DateTime(2025, 5, 31, 10), DateTime(2025, 6, 1) },
		{ ResetWeekly, DateTime(2025, 6, 2, 10), DateTime(2025, 6, 9) }, // a Monday
		{ ResetWeekly, DateTime(2025, 6, 1, 23), DateTime(2025, 6, 2) },
		{ ResetWeekly, DateTime(2025, 6, 3), DateTime(2025, 6, 9) },
		{ ResetMonthly, DateTime(2025, 1, 31, 5), DateTime(2025, 2, 1) },
		{ LimitCnt, DateTime(2025, 1, 31, 5), DateTime() },
	};
	for (const auto& c : cases)
	{
		clock.SetUtc(c.now);
		EXPECT_EQ(GetSaleKindEndTime(info, c.kind), c.expected) << EnumName(c.kind) << " " << c.now.ToText();
	}
}

TEST_F(Times, Weekdays)
{
	constexpr int kMonday = 1 << 1, kFriday = 1 << 5;
	EXPECT_TRUE(IsTodayOnDayOFWeek(info, 0));
	EXPECT_TRUE(IsTodayOnDayOFWeek(info, kMonday | kFriday));
	EXPECT_FALSE(IsTodayOnDayOFWeek(info, kMonday));
	EXPECT_FALSE(IsOnDayOfWeek(-1, 31));
	EXPECT_FALSE(IsOnDayOfWeek(-1, 32));
	EXPECT_EQ(GetRemainDayOfWeek(5, 1), 3);
	EXPECT_EQ(GetRemainDayOfWeek(1, 1), 0);
}

TEST_F(Times, DurationsInWords)
{
	using enum eTimeFormatStyle;
	const TimeSpan day = TimeSpan::FromSeconds(86400 + 2 * 3600 + 3 * 60 + 4);
	const struct
	{
		eTimeFormatStyle style;
		TimeSpan time;
		const char* expected;
	} cases[] = {
		{ MaxMinute, day, "1d 2h" },
		{ MaxMinute, TimeSpan::FromMinutes(65), "1h 5m" },
		{ MaxSeconds, day, "26:03:04" },
		{ MaxSeconds, TimeSpan::FromHours(1000), "1000:00:00" },
		{ Dynamic, day, "1d 2h 3m 4s" },
		{ Dynamic, TimeSpan::FromDays(1), "1d 0h 0m 0s" },
		{ Dynamic, TimeSpan::FromHours(2), "2h 0m 0s" },
		{ Dynamic, TimeSpan::FromMinutes(3), "3m 0s" },
		{ Dynamic, TimeSpan::FromSeconds(59), "59s" },
		{ Dynamic, TimeSpan(), "0s" },
		{ static_cast<eTimeFormatStyle>(9), day, "" },
	};
	for (const auto& c : cases)
		EXPECT_EQ(TimeStringFormat(info, c.style, c.time), c.expected);
	EXPECT_EQ(GetFixTimeString(info, 90), "1h 30m");
}

TEST_F(Times, LeftAndGone)
{
	const DateTime now = clock.LocalNow();
	const struct
	{
		int seconds;
		const char* left;
		const char* framed;
		const char* ago;
	} cases[] = {
		{ 30, "0h 0m", "0h 0m left", "just now" },
		{ 7 * 60, "0h 7m", "0h 7m left", "7m ago" },
		{ 3600, "1h 0m", "1h 0m left", "1h 0m ago" },
		{ -1, "-", "-", "-" },
		{ 999 * 86400, "999d 0h", "999d 0h left", "999d 0h ago" },
		{ 1000 * 86400, "", "", "" },
	};
	for (const auto& c : cases)
	{
		EXPECT_EQ(GetRemainTime(info, eTimeFormatStyle::MaxMinute, now.AddSeconds(c.seconds), false), c.left) << c.seconds;
		EXPECT_EQ(GetRemainTime(info, eTimeFormatStyle::MaxMinute, now.AddSeconds(c.seconds), true), c.framed) << c.seconds;
		EXPECT_EQ(GetElapseTime(info, eTimeFormatStyle::MaxMinute, now.AddSeconds(-c.seconds), true), c.ago) << c.seconds;
	}
	tables->CheckTimes.Add({ .ID = 1, .StartTime = "2025053000", .EndTime = "2025053013" });
	EXPECT_EQ(GetRemainTime_TableID(info, 1), "1h 59m left");
	EXPECT_EQ(GetRemainTime_TableID(info, 0), "");
}
