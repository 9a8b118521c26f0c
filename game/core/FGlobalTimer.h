/// Calls functions again and again while the game runs, whatever the scene: pings to the server, above all.
///
/// Callbacks may add, reset and remove timers. One that was added is counted in the same frame already; one that was
/// removed is gone from the next frame on. For work that belongs to a component, take the engine's Timers instead.
#pragma once

#include "engine/scene/Singleton.h"

#include <functional>
#include <vector>

class FGlobalTimer : public MonoSingleton<FGlobalTimer>
{
public:
	/// Fires each time that so many seconds have passed, at most once a frame: for ever, or `ticks` times. Real time also
	/// passes while the game stands still. Gives the timer's id, from 1 on.
	int AddTimer(float rate, std::function<void()> callBack, bool realTime)
	{
		return AddTimer(rate, 0, std::move(callBack), realTime);
	}
	int AddTimer(float rate, int ticks, std::function<void()> callBack, bool realTime);
	void ResetTimer(int id);
	bool GetIsLiveTimer(int id) const;
	void RemoveTimer(int id) { _removalPending.push_back(id); }
	void RemoveAllTimer();

protected:
	void OnCreated() override;
	void OnFrame() override;

private:
	struct Timer
	{
		int id;
		float rate;
		int ticks; // 0: for ever
		int ticksElapsed;
		float last; // seconds since it fired
		bool isRealTime;
		std::function<void()> callBack;
	};

	std::vector<Timer>::iterator Find(int id);
	void Tick(size_t index);

	std::vector<Timer> _timers;
	std::vector<int> _removalPending;
	int _idCounter = 0;
};
