/*
 * Reads the system clock for dates and the steady clock for running seconds, and makes local time
 * from universal time with the system's time zone.
 */
#include "engine/core/Clock.h"

#include <chrono>
#include <ctime>

static int64_t SteadyNow()
{
	return std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

Clock::Clock() : _start(SteadyNow()) {}

DateTime Clock::UtcNow() const
{
	using Ticks = std::chrono::duration<int64_t, std::ratio<1, TimeSpan::kTicksPerSecond>>;
	// system_clock counts from 1970, DateTime from its own beginning, hence the ticks added below.
	const auto now = std::chrono::duration_cast<Ticks>(std::chrono::system_clock::now().time_since_epoch());
	return DateTime(now.count() + DateTime::kUnixEpochTicks, eDateTimeKind::Utc);
}

DateTime Clock::LocalNow() const
{
	const DateTime utc = UtcNow();
	const std::time_t seconds = utc.ToUnixSeconds();
	std::tm local{};
	localtime_r(&seconds, &local);
	// The offset is the one in force at that moment, summer time included.
	return (utc + TimeSpan::FromSeconds(static_cast<double>(local.tm_gmtoff))).WithKind(eDateTimeKind::Local);
}

double Clock::Seconds() const { return static_cast<double>(SteadyNow() - _start) / 1e9; }
