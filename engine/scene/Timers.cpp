/*
 * Keeps a list of timers and, in the Tasks phase of each frame, adds the frame's time to each and
 * calls those that are due. Removal only sets the id to 0, and Run closes such holes after its
 * walk, so calls may add and remove timers freely.
 */
#include "engine/scene/Timers.h"

#include "engine/task/Fault.h"

#include <algorithm>

Timers::Timers(World& world) : _world(world) { world.Enter(ePhase::Tasks, *this); }

int Timers::Add(float period, std::function<void()> call, int times, eClock clock)
{
	_timers.push_back({ ++_lastId, std::max(period, 0.0f), 0, std::max(times, 0), clock, false, nullptr, std::move(call) });
	return _lastId;
}

int Timers::CallLater(Component& owner, float seconds, std::function<void()> call, eClock clock)
{
	_timers.push_back({ ++_lastId, std::max(seconds, 0.0f), 0, 1, clock, true, owner, std::move(call) });
	return _lastId;
}

Timers::Timer* Timers::Find(int id)
{
	const auto found = std::find_if(_timers.begin(), _timers.end(), [&](const Timer& timer) { return timer.id == id; });
	// Holes have id 0, so without the first test an id of 0 would find one.
	return id > 0 && found != _timers.end() ? &*found : nullptr;
}

bool Timers::IsAlive(int id) const { return const_cast<Timers*>(this)->Find(id) != nullptr; }

void Timers::Remove(int id)
{
	if (Timer* timer = Find(id))
	{
		timer->id = 0;
		_hasHoles = true;
	}
}

void Timers::Run(ePhase)
{
	// Timers added by a call lie beyond this count and wait for the next frame.
	const std::size_t count = _timers.size();
	for (std::size_t i = 0; i < count; ++i)
	{
		Timer& timer = _timers[i];
		if (timer.id == 0)
			continue;
		// hasOwner tells a timer whose owner is gone from one that never had any.
		if (timer.hasOwner && !timer.owner)
		{
			Remove(timer.id);
			continue;
		}
		timer.elapsed += timer.clock == eClock::Game ? _world.FrameTime() : _world.RealFrameTime();
		if (timer.elapsed < timer.period)
			continue;
		timer.elapsed = 0;
		// Taken out before the last call and copied before the others: the call may add timers and so move the list.
		const std::function<void()> call = timer.call;
		const Ref<Component> owner = timer.owner;
		// With left at 2, the first call leaves 1 and the second removes the timer; 0 from the
		// start is never counted down.
		if (timer.left > 0 && --timer.left == 0)
			Remove(timer.id);
		try
		{
			call();
		}
		catch (...)
		{
			LogFault("A timer", owner.Get(), std::current_exception());
		}
	}
	if (std::exchange(_hasHoles, false))
		std::erase_if(_timers, [](const Timer& timer) { return timer.id == 0; });
}
