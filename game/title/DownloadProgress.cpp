#include "game/title/DownloadProgress.h"

#include "engine/core/Format.h"

#include <algorithm>
#include <iterator>

static constexpr double kSpeedInterval = 0.5; // seconds

std::string FormatSize(int64_t bytes)
{
	static constexpr const char* kUnits[] = { "Bytes", "KB", "MB", "GB", "TB", "PB" };
	if (bytes <= 0)
		return "0 Bytes";
	size_t unit = 0;
	double value = static_cast<double>(bytes);
	for (; value >= 1024 && unit + 1 < std::size(kUnits); unit++)
		value /= 1024;
	return Format("{0:F2} {1}", value, kUnits[unit]);
}

void DownloadProgress::Update(int64_t received, double now)
{
	_received = std::clamp<int64_t>(received, 0, _total);
	const double passed = now - _lastUpdate;
	if (passed <= kSpeedInterval)
		return;
	const int64_t grown = std::max<int64_t>(_received - _lastReceived, 0);
	_speed = FormatSize(static_cast<int64_t>(static_cast<double>(grown) / passed)) + "/s";
	_lastUpdate = now;
	_lastReceived = _received;
}

std::string DownloadProgress::Text() const
{
	return "(" + FormatSize(_received) + " / " + FormatSize(_total) + ") (" + _speed + ")";
}

float DownloadProgress::Share() const
{
	return _total > 0 ? std::min(static_cast<float>(_received) / static_cast<float>(_total), 1.0f) : 1.0f;
}
