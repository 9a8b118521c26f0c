/// Tells the time: universal time, the player's local time, and seconds since the program started.
#pragma once

#include "engine/core/DateTime.h"

class Clock
{
public:
	Clock();
	virtual ~Clock() = default;

	virtual DateTime UtcNow() const;
	virtual DateTime LocalNow() const;
	/// Real seconds since this clock was made. Never jumps when the player changes the device's time.
	virtual double Seconds() const;

private:
	int64_t _start; // nanoseconds of the steady clock
};

/// A clock for tests and replays: it stands still until somebody moves it.
class ManualClock : public Clock
{
public:
	explicit ManualClock(const DateTime& utc = DateTime(2025, 1, 1), TimeSpan localOffset = TimeSpan())
		: _start(utc), _localOffset(localOffset)
	{
	}

	DateTime UtcNow() const override { return (_start + TimeSpan::FromSeconds(_seconds)).WithKind(eDateTimeKind::Utc); }
	DateTime LocalNow() const override { return (UtcNow() + _localOffset).WithKind(eDateTimeKind::Local); }
	double Seconds() const override { return _seconds; }

	void Advance(double seconds) { _seconds += seconds; }
	/// Changes the date without touching the running seconds, as a player does who changes the device's time.
	void SetUtc(const DateTime& utc) { _start = utc - TimeSpan::FromSeconds(_seconds); }

private:
	DateTime _start;
	TimeSpan _localOffset;
	double _seconds = 0;
};
