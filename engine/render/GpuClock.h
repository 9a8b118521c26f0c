#pragma once

/// Measures how long the GPU works on each frame. The answer comes a few frames late, since nobody waits for it.
class GpuClock
{
public:
	GpuClock();
	~GpuClock();
	GpuClock(const GpuClock&) = delete;
	GpuClock& operator=(const GpuClock&) = delete;

	void Begin();
	void End();
	/// Of the latest frame that is finished; 0 before the first.
	float Milliseconds() const { return _milliseconds; }

private:
	void TakeFinished();

	static constexpr int kQueries = 4;
	unsigned _queries[kQueries] = {};
	unsigned _begun = 0;
	unsigned _taken = 0;
	bool _isRunning = false;
	float _milliseconds = 0;
};
