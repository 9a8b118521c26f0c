/// Dates and durations in steps of 100 nanoseconds, counted from midnight of 1 January of the year 1.
///
/// Nothing here converts between time zones: a DateTime only remembers what kind of time it was taken as. The smallest
/// value means "not set". Results outside the years 1 to 9999 stop at the nearest end.
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

class TimeSpan
{
public:
	static constexpr int64_t kTicksPerSecond = 10'000'000;

	constexpr TimeSpan() = default;
	constexpr explicit TimeSpan(int64_t ticks) : _ticks(ticks) {}
	static TimeSpan FromDays(double days);
	static TimeSpan FromHours(double hours);
	static TimeSpan FromMinutes(double minutes);
	static TimeSpan FromSeconds(double seconds);

	constexpr int64_t Ticks() const { return _ticks; }

	// Parts: what is left after the larger units. All carry the sign of the whole.
	constexpr int Days() const { return static_cast<int>(_ticks / (kTicksPerSecond * 86400)); }
	constexpr int Hours() const { return static_cast<int>(_ticks / (kTicksPerSecond * 3600) % 24); }
	constexpr int Minutes() const { return static_cast<int>(_ticks / (kTicksPerSecond * 60) % 60); }
	constexpr int Seconds() const { return static_cast<int>(_ticks / kTicksPerSecond % 60); }
	constexpr int Milliseconds() const { return static_cast<int>(_ticks / (kTicksPerSecond / 1000) % 1000); }

	constexpr double TotalDays() const { return static_cast<double>(_ticks) / (kTicksPerSecond * 86400.0); }
	constexpr double TotalHours() const { return static_cast<double>(_ticks) / (kTicksPerSecond * 3600.0); }
	constexpr double TotalMinutes() const { return static_cast<double>(_ticks) / (kTicksPerSecond * 60.0); }
	constexpr double TotalSeconds() const { return static_cast<double>(_ticks) / kTicksPerSecond; }

	friend TimeSpan operator+(TimeSpan a, TimeSpan b);
	friend TimeSpan operator-(TimeSpan a, TimeSpan b);
	friend TimeSpan operator-(TimeSpan a) { return TimeSpan() - a; }
	friend constexpr auto operator<=>(TimeSpan, TimeSpan) = default;

private:
	int64_t _ticks = 0;
};

enum class eDateTimeKind
{
	Unspecified,
	Utc,
	Local
};

class DateTime
{
public:
	static constexpr int64_t kMaxTicks = 3'155'378'975'999'999'999;
	static constexpr int64_t kUnixEpochTicks = 621'355'968'000'000'000;

	/// The smallest value, which means "not set".
	constexpr DateTime() = default;
	explicit DateTime(int64_t ticks, eDateTimeKind kind = eDateTimeKind::Unspecified);
	/// Parts outside their range are moved to its nearest end: 31 February is the last day of February.
	DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0,
		eDateTimeKind kind = eDateTimeKind::Unspecified);

	constexpr int64_t Ticks() const { return _ticks; }
	constexpr eDateTimeKind Kind() const { return _kind; }
	constexpr bool IsSet() const { return _ticks != 0; }
	DateTime WithKind(eDateTimeKind kind) const { return DateTime(_ticks, kind); }
	int64_t ToUnixSeconds() const;

	int Year() const;
	int Month() const;
	int Day() const;
	int Hour() const { return static_cast<int>(_ticks / (TimeSpan::kTicksPerSecond * 3600) % 24); }
	int Minute() const { return static_cast<int>(_ticks / (TimeSpan::kTicksPerSecond * 60) % 60); }
	int Second() const { return static_cast<int>(_ticks / TimeSpan::kTicksPerSecond % 60); }
	int Millisecond() const { return static_cast<int>(_ticks / (TimeSpan::kTicksPerSecond / 1000) % 1000); }
	/// 0 is Sunday.
	int DayOfWeek() const;
	/// Midnight of the same day.
	DateTime Date() const;
	static int DaysInMonth(int year, int month);

	DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }
	DateTime AddHours(double hours) const { return *this + TimeSpan::FromHours(hours); }
	DateTime AddMinutes(double minutes) const { return *this + TimeSpan::FromMinutes(minutes); }
	DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }
	/// Keeps the day where the new month has it, else takes that month's last.
	DateTime AddMonths(int months) const;

	/// 62 bits of ticks below 2 bits of kind. Survives a round trip through any text or store for whole numbers.
	int64_t ToBinary() const { return static_cast<int64_t>(static_cast<uint64_t>(_ticks) | static_cast<uint64_t>(_kind) << 62); }
	static DateTime FromBinary(int64_t packed);

	/// The general form: "12/31/2025 09:05:00".
	std::string ToText() const;
	/// By pattern: yyyy yy MM M dd d HH H hh h mm m ss s fff ff f tt dddd ddd MMMM MMM, 'literal' and \x. The patterns
	/// "D" and "T" are the long date and the long time.
	std::string ToText(std::string_view pattern) const;

	/// Reads text that matches the pattern exactly. False, and the smallest value, for anything else.
	static bool TryParseExact(std::string_view text, std::string_view pattern, DateTime& out);
	/// Reads the usual ways to write a date, with or without a time: month/day/year, year-month-day, with T or a blank
	/// between date and time, fractions, AM and PM, a time zone. False, and the smallest value, for anything else.
	static bool TryParse(std::string_view text, DateTime& out);

	friend DateTime operator+(const DateTime& time, TimeSpan span);
	friend DateTime operator-(const DateTime& time, TimeSpan span) { return time + -span; }
	friend TimeSpan operator-(const DateTime& a, const DateTime& b) { return TimeSpan(a._ticks - b._ticks); }
	friend constexpr auto operator<=>(const DateTime& a, const DateTime& b) { return a._ticks <=> b._ticks; }
	friend constexpr bool operator==(const DateTime& a, const DateTime& b) { return a._ticks == b._ticks; }

private:
	int64_t _ticks = 0;
	eDateTimeKind _kind = eDateTimeKind::Unspecified;
};
