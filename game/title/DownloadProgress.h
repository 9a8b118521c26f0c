/// How far a download is, and how fast it goes.
#pragma once

#include <cstdint>
#include <string>

/// "1.50 KB"
std::string FormatSize(int64_t bytes);

class DownloadProgress
{
public:
	DownloadProgress(int64_t total, double now) : _total(total), _lastUpdate(now) {}

	/// The speed changes at most twice a second, or nobody could read it.
	void Update(int64_t received, double now);

	/// "(1.50 MB / 3.00 MB) (512.00 KB/s)"
	std::string Text() const;
	/// 0 to 1
	float Share() const;

private:
	int64_t _total;
	int64_t _received = 0;
	int64_t _lastReceived = 0;
	double _lastUpdate;
	std::string _speed = "0 Bytes/s";
};
