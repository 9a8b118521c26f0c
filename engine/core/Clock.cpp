#include "engine/core/Clock.h"

#include <ctime>

DateTime Clock::UtcNow() const
{
	using Ticks = std::chrono::duration<int64_t, std::ratio<1, TimeSpan::kTicksPerSecond>>;
	const auto now = std::chrono::duration_cast<Ticks>(std::chrono::system_clock::now().time_since_epoch());
	return DateTime(now.count() + DateTime::kUnixEpochTicks, eDateTimeKind::Utc);
}

DateTime Clock::LocalNow() const
{
	const DateTime utc = UtcNow();
	const std::time_t seconds = utc.ToUnixSeconds();
	std::tm local{};
	localtime_r(&seconds, &local);
	return (utc + TimeSpan::FromSeconds(static_cast<double>(local.tm_gmtoff))).WithKind(eDateTimeKind::Local);
}

double Clock::Seconds() const { return std::chrono::duration<double>(std::chrono::steady_clock::now() - _start).count(); }
