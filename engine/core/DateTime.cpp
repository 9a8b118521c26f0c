/*
 * Does the arithmetic, the formatting and the parsing of dates held as one count of ticks.
 * Constructors force that count into the years 1 to 9999, and the calendar functions rely on it
 * never being negative. Writing and exact reading share one pattern language: Expand replaces the
 * short names, then NextPiece cuts off piece after piece. Readers consume text from the front of a
 * view and collect what they find in Parts, which is checked and turned into a DateTime only at
 * the end. Loose reading does without a pattern and takes date, time and zone in that order.
 */
#include "engine/core/DateTime.h"

#include "engine/core/Math.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <limits>

namespace
{

using std::chrono::year_month_day;

constexpr int64_t kTicksPerDay = TimeSpan::kTicksPerSecond * 86400;
// The division leaves no remainder: 719162 days from 1 January of the year 1 to 1 January 1970,
// where std::chrono starts to count.
constexpr int64_t kDaysToUnixEpoch = DateTime::kUnixEpochTicks / kTicksPerDay;
constexpr std::string_view kMonths[] = { "January", "February", "March", "April", "May", "June", "July", "August", "September",
	"October", "November", "December" };
// The order must match DayOfWeek, which indexes this table with 0 for Sunday.
constexpr std::string_view kDays[] = { "Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday" };
constexpr std::string_view kGeneral = "MM/dd/yyyy HH:mm:ss";

// A sum can only overflow when both numbers have the same sign, so the sign of b tells which end
// was passed.
int64_t AddClamped(int64_t a, int64_t b)
{
	int64_t sum = 0;
	if (!__builtin_add_overflow(a, b, &sum))
		return sum;
	return b > 0 ? std::numeric_limits<int64_t>::max() : std::numeric_limits<int64_t>::min();
}

TimeSpan FromUnits(double units, double ticksPerUnit)
{
	const double ticks = std::round(units * ticksPerUnit);
	// NaN has no meaningful integer value, so it becomes an empty span before the conversion.
	if (std::isnan(ticks))
		return TimeSpan();
	// The bound lies a little below the largest 64-bit integer, about 9.223e18, so what passes it
	// upwards still fits.
	if (ticks >= 9.2e18)
		return TimeSpan(std::numeric_limits<int64_t>::max());
	return TimeSpan(TruncateToLong(ticks));
}

// Ticks must not be negative: the division cuts towards zero, which is the start of the day only
// from zero upwards.
year_month_day CalendarOf(int64_t ticks)
{
	return std::chrono::sys_days(std::chrono::days(ticks / kTicksPerDay - kDaysToUnixEpoch));
}

// Pads but never shortens: 7 with two digits gives "07", 2025 with two digits stays "2025".
// Negative values are not provided for, as the zeros would come before the sign.
void AppendPadded(std::string& out, int value, int digits)
{
	const std::string text = std::to_string(value);
	out.append(std::max(digits - static_cast<int>(text.size()), 0), '0');
	out += text;
}

/// One piece of a pattern: a letter with its number of repeats, or plain text.
struct Piece
{
	char letter = 0;
	int count = 0;
	std::string_view literal;
};

/// Cuts the next piece off the front of a pattern.
Piece NextPiece(std::string_view& pattern)
{
	// The pattern must not be empty. At least one character is removed on each call, which lets
	// the loops of the callers end.
	const char c = pattern[0];
	Piece piece;
	if (c == '\'' || c == '"')
	{
		// Without a closing quote the literal runs to the end of the pattern. The literal is a
		// view, so the pattern's characters must outlive the piece.
		const size_t end = std::min(pattern.find(c, 1), pattern.size());
		piece.literal = pattern.substr(1, end - 1);
		pattern.remove_prefix(std::min(end + 1, pattern.size()));
	}
	else if (c == '\\' && pattern.size() > 1)
	{
		piece.literal = pattern.substr(1, 1);
		pattern.remove_prefix(2);
	}
	else if (std::string_view("yMdHhmsft").find(c) != std::string_view::npos)
	{
		piece.letter = c;
		piece.count = static_cast<int>(std::min(pattern.find_first_not_of(c), pattern.size()));
		pattern.remove_prefix(piece.count);
	}
	else
	{
		piece.literal = pattern.substr(0, 1);
		pattern.remove_prefix(1);
	}
	return piece;
}

// Short names count only when they are the whole pattern: "d" alone is the full numeric date,
// while the d in "d.M" is the day without padding.
std::string_view Expand(std::string_view pattern)
{
	if (pattern == "D")
		return "dddd, dd MMMM yyyy";
	if (pattern == "T")
		return "HH:mm:ss";
	if (pattern == "d")
		return "MM/dd/yyyy";
	if (pattern == "t")
		return "HH:mm";
	return pattern.empty() || pattern == "G" ? kGeneral : pattern;
}

/// What a reader has found so far. Nothing is checked before the whole text has been read.
struct Parts
{
	// The defaults stand in for whatever a pattern leaves out, so "HH:mm" reads a time on 1
	// January of the year 1. The fraction is counted in ticks.
	int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0, fraction = 0;
	bool twelveHours = false, afternoon = false;

	bool ToDateTime(DateTime& out, eDateTimeKind kind = eDateTimeKind::Unspecified) const
	{
		int realHour = hour;
		if (twelveHours)
		{
			if (hour < 1 || hour > 12)
				return false;
			// 12 counts as 0 before the half day is added: 12 AM becomes 0, 12 PM becomes 12 and 1
			// PM becomes 13.
			realHour = hour % 12 + (afternoon ? 12 : 0);
		}
		// These checks have to come before the constructor, which would silently move 31 February
		// to the end of the month instead of refusing it.
		if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > DateTime::DaysInMonth(year, month) ||
			realHour > 23 || minute > 59 || second > 59)
			return false;
		out = DateTime(DateTime(year, month, day, realHour, minute, second).Ticks() + fraction, kind);
		return true;
	}
};

/// Reads between `least` and `most` digits from the front.
bool TakeNumber(std::string_view& text, int least, int most, int& out)
{
	int count = 0, value = 0;
	most = std::min(most, 9); // more would not fit into an int
	while (count < most && count < static_cast<int>(text.size()) && text[count] >= '0' && text[count] <= '9')
		value = value * 10 + (text[count++] - '0');
	// On failure neither the text nor out has changed, so a caller can still try something else.
	if (count < least)
		return false;
	text.remove_prefix(count);
	out = value;
	return true;
}

// Scales the digits read to seven places, which are ticks: "25" becomes 2500000, a quarter of a
// second. Callers allow at most seven digits.
bool TakeFraction(std::string_view& text, int least, int most, int& ticks)
{
	const size_t before = text.size();
	if (!TakeNumber(text, least, most, ticks))
		return false;
	for (size_t digits = before - text.size(); digits < 7; digits++)
		ticks *= 10;
	return true;
}

bool TakeWord(std::string_view& text, std::string_view word)
{
	if (text.size() < word.size())
		return false;
	for (size_t i = 0; i < word.size(); i++)
		if ((text[i] | 32) != (word[i] | 32))
			return false;
	text.remove_prefix(word.size());
	return true;
}

// Gives the index of the first name that matches; short forms compare the first three letters,
// which differ between all months and all weekdays.
template <size_t N>
bool TakeName(std::string_view& text, const std::string_view (&names)[N], bool whole, int& index)
{
	for (size_t i = 0; i < N; i++)
		if (TakeWord(text, whole ? names[i] : names[i].substr(0, 3)))
		{
			index = static_cast<int>(i);
			return true;
		}
	return false;
}

bool TakeHalfOfDay(std::string_view& text, Parts& parts)
{
	parts.afternoon = TakeWord(text, "PM");
	return parts.afternoon || TakeWord(text, "AM");
}

// 49 becomes 2049, 50 becomes 1950.
int WholeYear(int twoDigits) { return twoDigits + (twoDigits < 50 ? 2000 : 1900); }

bool TakePiece(std::string_view& text, const Piece& piece, Parts& parts)
{
	// A single letter accepts one or two digits; repeated letters ask for exactly that many.
	const int most = piece.count == 1 ? 2 : piece.count;
	int weekday = 0;
	switch (piece.letter)
	{
	case 0:
		if (!text.starts_with(piece.literal))
			return false;
		text.remove_prefix(piece.literal.size());
		return true;
	case 'y':
		if (!TakeNumber(text, piece.count, std::max(most, 2), parts.year))
			return false;
		if (piece.count <= 2)
			parts.year = WholeYear(parts.year);
		return true;
	case 'M':
		if (piece.count <= 2)
			return TakeNumber(text, piece.count, most, parts.month);
		if (!TakeName(text, kMonths, piece.count > 3, parts.month))
			return false;
		// The table starts at 0, months at 1.
		parts.month++;
		return true;
	case 'd':
		// A weekday's name must be a valid one, but it is then dropped and not compared with the
		// date.
		return piece.count <= 2 ? TakeNumber(text, piece.count, most, parts.day)
								: TakeName(text, kDays, piece.count > 3, weekday);
	case 'h':
		parts.twelveHours = true;
		[[fallthrough]];
	case 'H':
		return TakeNumber(text, piece.count, most, parts.hour);
	case 'm':
		return TakeNumber(text, piece.count, most, parts.minute);
	case 's':
		return TakeNumber(text, piece.count, most, parts.second);
	case 'f':
		return piece.count <= 7 && TakeFraction(text, piece.count, piece.count, parts.fraction);
	case 't':
		return TakeHalfOfDay(text, parts);
	default:
		return false;
	}
}

std::string_view Trimmed(std::string_view text)
{
	const size_t start = std::min(text.find_first_not_of(" \t\r\n"), text.size());
	// For text of blanks only, find_last_not_of returns npos, and npos + 1 is 0. The length then
	// wraps around, but start is at the end, so the result is empty.
	return text.substr(start, text.find_last_not_of(" \t\r\n") + 1 - start);
}

// Wants three numbers with the same separator between them. The length of the first decides the
// order: "2025-12-31" starts with the year, "12/31/25" with the month, and a final year of one or
// two digits is completed by WholeYear.
bool TakeLooseDate(std::string_view& text, Parts& parts)
{
	int numbers[3] = {};
	size_t firstLength = 0, lastLength = 0;
	char separator = 0;
	for (int i = 0; i < 3; i++)
	{
		const size_t before = text.size();
		if (!TakeNumber(text, 1, 4, numbers[i]))
			return false;
		lastLength = before - text.size();
		if (i == 0)
			firstLength = lastLength;
		if (i == 2)
			break;
		if (text.empty() || std::string_view("/-.").find(text[0]) == std::string_view::npos ||
			(separator && text[0] != separator))
			return false;
		separator = text[0];
		text.remove_prefix(1);
	}
	if (firstLength > 2)
		parts.year = numbers[0], parts.month = numbers[1], parts.day = numbers[2];
	else
		parts.month = numbers[0], parts.day = numbers[1], parts.year = lastLength <= 2 ? WholeYear(numbers[2]) : numbers[2];
	return true;
}

bool TakeLooseTime(std::string_view& text, Parts& parts)
{
	if (!TakeNumber(text, 1, 2, parts.hour) || !text.starts_with(':'))
		return false;
	text.remove_prefix(1);
	if (!TakeNumber(text, 1, 2, parts.minute))
		return false;
	if (text.starts_with(':'))
	{
		text.remove_prefix(1);
		if (!TakeNumber(text, 1, 2, parts.second))
			return false;
		if (text.starts_with('.'))
		{
			text.remove_prefix(1);
			if (!TakeFraction(text, 1, 7, parts.fraction))
				return false;
			text.remove_prefix(std::min(text.find_first_not_of("0123456789"), text.size())); // finer than we can keep
		}
	}
	// Looks for AM or PM in a trimmed copy, so that text without them, such as a zone, is left as
	// it was.
	std::string_view rest = Trimmed(text);
	if (TakeHalfOfDay(rest, parts))
	{
		parts.twelveHours = true;
		text = rest;
	}
	return true;
}

/// "Z", "+09:00" or nothing. The offset is taken off, which leaves universal time.
bool TakeZone(std::string_view& text, bool& universal, TimeSpan& offset)
{
	// Any text left at this point has to be a zone, and each accepted zone leads to universal
	// time. Without one the time keeps the kind Unspecified.
	universal = !text.empty();
	if (text.empty() || TakeWord(text, "Z") || TakeWord(text, "GMT"))
		return true;
	const bool west = text[0] == '-';
	if (!west && text[0] != '+')
		return false;
	text.remove_prefix(1);
	int hours = 0, minutes = 0;
	if (!TakeNumber(text, 2, 2, hours))
		return false;
	if (text.starts_with(':'))
		text.remove_prefix(1);
	if (!text.empty() && !TakeNumber(text, 2, 2, minutes))
		return false;
	// The sign covers the minutes too: "-05:30" is -330 minutes. The colon is optional, and so are
	// the minutes.
	offset = TimeSpan::FromMinutes((hours * 60 + minutes) * (west ? -1 : 1));
	return hours <= 14 && minutes < 60;
}

} // namespace

TimeSpan TimeSpan::FromDays(double days) { return FromUnits(days, kTicksPerSecond * 86400.0); }
TimeSpan TimeSpan::FromHours(double hours) { return FromUnits(hours, kTicksPerSecond * 3600.0); }
TimeSpan TimeSpan::FromMinutes(double minutes) { return FromUnits(minutes, kTicksPerSecond * 60.0); }
TimeSpan TimeSpan::FromSeconds(double seconds) { return FromUnits(seconds, kTicksPerSecond); }

TimeSpan operator+(TimeSpan a, TimeSpan b) { return TimeSpan(AddClamped(a._ticks, b._ticks)); }

TimeSpan operator-(TimeSpan a, TimeSpan b)
{
	int64_t difference = 0;
	// Overflow needs operands of different sign, so a negative b means the result was too large.
	// Negating the smallest span thereby gives the largest one.
	if (__builtin_sub_overflow(a._ticks, b._ticks, &difference))
		difference = b._ticks < 0 ? std::numeric_limits<int64_t>::max() : std::numeric_limits<int64_t>::min();
	return TimeSpan(difference);
}

// Ticks from sums, stored numbers and callers pass through this clamp, on which the calendar
// functions depend.
DateTime::DateTime(int64_t ticks, eDateTimeKind kind) : _ticks(std::clamp<int64_t>(ticks, 0, kMaxTicks)), _kind(kind) {}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond, eDateTimeKind kind)
	: _kind(kind)
{
	year = std::clamp(year, 1, 9999);
	month = std::clamp(month, 1, 12);
	// Must follow the clamping of year and month, since the number of days depends on both.
	day = std::clamp(day, 1, DaysInMonth(year, month));
	const std::chrono::sys_days date = std::chrono::year(year) / month / day;
	const int64_t seconds = std::clamp(hour, 0, 23) * 3600 + std::clamp(minute, 0, 59) * 60 + std::clamp(second, 0, 59);
	_ticks = (date.time_since_epoch().count() + kDaysToUnixEpoch) * kTicksPerDay + seconds * TimeSpan::kTicksPerSecond +
		std::clamp(millisecond, 0, 999) * (TimeSpan::kTicksPerSecond / 1000);
}

int64_t DateTime::ToUnixSeconds() const
{
	// Dividing before subtracting rounds down on both sides of 1970: half a second before the
	// epoch gives -1, not 0.
	return _ticks / TimeSpan::kTicksPerSecond - kUnixEpochTicks / TimeSpan::kTicksPerSecond;
}

int DateTime::Year() const { return static_cast<int>(CalendarOf(_ticks).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(CalendarOf(_ticks).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(CalendarOf(_ticks).day())); }
// Day 0, 1 January of the year 1, is a Monday, hence the 1 added.
int DateTime::DayOfWeek() const { return static_cast<int>((_ticks / kTicksPerDay + 1) % 7); }
DateTime DateTime::Date() const { return DateTime(_ticks - _ticks % kTicksPerDay, _kind); }

int DateTime::DaysInMonth(int year, int month)
{
	const auto last = std::chrono::year(std::clamp(year, 1, 9999)) / std::clamp(month, 1, 12) / std::chrono::last;
	return static_cast<int>(static_cast<unsigned>(last.day()));
}

DateTime DateTime::AddMonths(int months) const
{
	const year_month_day date = CalendarOf(_ticks);
	// Months are counted from the year 0 in 64 bits, so even an extreme argument cannot overflow.
	// 31 January 2025 plus one month is 2025 * 12 + 0 + 1 = 24301, which splits into the year 2025
	// and the remainder 1, February.
	const int64_t total =
		static_cast<int64_t>(static_cast<int>(date.year())) * 12 + static_cast<unsigned>(date.month()) - 1 + months;
	if (total < 12)
		return DateTime(0, _kind);
	if (total >= 10000 * 12)
		return DateTime(kMaxTicks, _kind);
	// The constructor shortens the day to the month's last, here 28 February; the time of day is
	// added afterwards.
	const DateTime moved(
		static_cast<int>(total / 12), static_cast<int>(total % 12) + 1, static_cast<int>(static_cast<unsigned>(date.day())));
	return DateTime(moved._ticks + _ticks % kTicksPerDay, _kind);
}

DateTime DateTime::FromBinary(int64_t packed)
{
	const uint64_t bits = static_cast<uint64_t>(packed);
	const uint64_t kind = bits >> 62;
	// The two top bits hold the kind. There are four bit patterns for three kinds, and 3 is read
	// as Local. Ticks beyond the last year are clamped by the constructor.
	return DateTime(
		static_cast<int64_t>(bits & ~(uint64_t(3) << 62)), kind == 3 ? eDateTimeKind::Local : static_cast<eDateTimeKind>(kind));
}

// Clamps twice: AddClamped prevents overflow of the integer, the constructor then keeps the result
// within the calendar.
DateTime operator+(const DateTime& time, TimeSpan span) { return DateTime(AddClamped(time._ticks, span.Ticks()), time._kind); }

std::string DateTime::ToText() const { return ToText(kGeneral); }

std::string DateTime::ToText(std::string_view pattern) const
{
	const year_month_day date = CalendarOf(_ticks);
	const int year = static_cast<int>(date.year());
	const int month = static_cast<int>(static_cast<unsigned>(date.month()));
	const int day = static_cast<int>(static_cast<unsigned>(date.day()));
	std::string out;
	for (pattern = Expand(pattern); !pattern.empty();)
	{
		const Piece piece = NextPiece(pattern);
		const auto name = [&](std::string_view whole) { out += piece.count > 3 ? whole : whole.substr(0, 3); };
		switch (piece.letter)
		{
		case 0:
			out += piece.literal;
			break;
		case 'y':
			// One or two letters write the year within its century, 2025 as "25"; more letters pad
			// the whole year, 1 as "0001" for yyyy.
			AppendPadded(out, piece.count <= 2 ? year % 100 : year, piece.count);
			break;
		case 'M':
			piece.count > 2 ? name(kMonths[month - 1]) : AppendPadded(out, month, piece.count);
			break;
		case 'd':
			piece.count > 2 ? name(kDays[DayOfWeek()]) : AppendPadded(out, day, piece.count);
			break;
		case 'H':
			AppendPadded(out, Hour(), std::min(piece.count, 2));
			break;
		case 'h':
			AppendPadded(out, (Hour() + 11) % 12 + 1, std::min(piece.count, 2));
			// Maps 0 to 12, 12 to 12 and 13 to 1.
			break;
		case 'm':
			AppendPadded(out, Minute(), std::min(piece.count, 2));
			break;
		case 's':
			AppendPadded(out, Second(), std::min(piece.count, 2));
			break;
		case 't':
			out += std::string_view(Hour() < 12 ? "AM" : "PM").substr(0, piece.count);
			break;
		case 'f':
		{
			std::string fraction;
			// Padding to seven digits comes before the cut, otherwise leading zeros would be lost:
			// 50 milliseconds are "0500000" and fff gives "050". The rest is cut off, not rounded.
			AppendPadded(fraction, static_cast<int>(_ticks % TimeSpan::kTicksPerSecond), 7);
			out += fraction.substr(0, piece.count);
			break;
		}
		}
	}
	return out;
}

bool DateTime::TryParseExact(std::string_view text, std::string_view pattern, DateTime& out)
{
	// Reset first, because a failing reader returns without writing to it.
	out = DateTime();
	Parts parts;
	for (pattern = Expand(pattern); !pattern.empty();)
		if (!TakePiece(text, NextPiece(pattern), parts))
			return false;
	// Text left over after the last piece makes the reading fail.
	return text.empty() && parts.ToDateTime(out);
}

bool DateTime::TryParse(std::string_view text, DateTime& out)
{
	out = DateTime();
	text = Trimmed(text);
	Parts parts;
	if (!TakeLooseDate(text, parts))
		return false;
	// The outer blanks are already gone, so a blank here means that more follows, and it has to be
	// a time. A zone directly after the date skips this step.
	if (TakeWord(text, "T") || text.starts_with(' '))
	{
		text = Trimmed(text);
		if (!TakeLooseTime(text, parts))
			return false;
	}
	text = Trimmed(text);
	bool universal = false;
	TimeSpan offset;
	DateTime read;
	if (!TakeZone(text, universal, offset) || !text.empty() ||
		!parts.ToDateTime(read, universal ? eDateTimeKind::Utc : eDateTimeKind::Unspecified))
		return false;
	// Local time minus its offset is universal time: "2025-01-01T00:30+09:00" becomes 31 December
	// 2024, 15:30. Only here, after all checks, is the result handed out.
	out = read - offset;
	return true;
}
