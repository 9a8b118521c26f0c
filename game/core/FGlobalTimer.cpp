/*
 * Keeps a list of timers and advances them once a frame. RemoveTimer only notes an id, and the
 * next OnFrame erases it before the timers are advanced, so that a single removal never shifts the
 * list during the loop.
 */
#include "game/core/FGlobalTimer.h"

#include <algorithm>

void FGlobalTimer::OnCreated()
{
	MonoSingleton::OnCreated();
	if (!IsDuplicate())
		KeepAcrossScenes();
}

int FGlobalTimer::AddTimer(float rate, int ticks, std::function<void()> callBack, bool realTime)
{
	// A negative rate becomes 0, which fires every frame; a negative number of ticks becomes 0,
	// which means for ever.
	_timers.push_back({ ++_idCounter, std::max(rate, 0.0f), std::max(ticks, 0), 0, 0, realTime, std::move(callBack) });
	return _idCounter;
}

std::vector<FGlobalTimer::Timer>::iterator FGlobalTimer::Find(int id)
{
	return std::find_if(_timers.begin(), _timers.end(), [id](const Timer& timer) { return timer.id == id; });
}

void FGlobalTimer::ResetTimer(int id)
{
	if (const auto timer = Find(id); timer != _timers.end())
		timer->last = 0;
}

bool FGlobalTimer::GetIsLiveTimer(int id) const
{
	return std::any_of(_timers.begin(), _timers.end(), [id](const Timer& timer) { return timer.id == id; });
}

void FGlobalTimer::RemoveAllTimer()
{
	_timers.clear();
	_removalPending.clear();
}

void FGlobalTimer::OnFrame()
{
	for (const int id : _removalPending)
		if (const auto timer = Find(id); timer != _timers.end())
			_timers.erase(timer);
	_removalPending.clear();
	// Goes by index and reads the size anew each round, because a callback may add timers or clear
	// the list.
	for (size_t i = 0; i < _timers.size(); i++)
		Tick(i);
}

void FGlobalTimer::Tick(size_t index)
{
	Timer& timer = _timers[index];
	timer.last += timer.isRealTime ? GetWorld().RealFrameTime() : GetWorld().FrameTime();
	const bool isDone = timer.ticks > 0 && timer.ticksElapsed == timer.ticks;
	if (isDone || timer.last < timer.rate)
		return;
	timer.ticksElapsed++;
	// Time beyond the rate is dropped, not carried over. With a rate of 1 and frames of 0.4
	// seconds, it fires every 1.2 seconds.
	timer.last = 0;
	if (timer.ticks > 0 && timer.ticksElapsed == timer.ticks)
		RemoveTimer(timer.id);
	const std::function<void()> callBack = timer.callBack; // the call may add timers, and so move this one
	callBack();
}
