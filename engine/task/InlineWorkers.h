/// While one of these lives, work for worker threads runs at once on the thread that asks for it. Its result still arrives
/// in the next task phase, and now always in the same frame and order: for whoever steps the clock by hand.
#pragma once

class InlineWorkers
{
public:
	InlineWorkers() { ++_living; }
	~InlineWorkers() { --_living; }
	InlineWorkers(const InlineWorkers&) = delete;
	InlineWorkers& operator=(const InlineWorkers&) = delete;

	static bool AreWanted() { return _living > 0; }

private:
	inline static thread_local int _living = 0;
};
