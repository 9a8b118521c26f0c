#pragma once

#include "engine/scene/World.h"

#include <functional>
#include <vector>

enum class eClock
{
	Game, // follows the time scale
	Real,
};

/// Timers: call a function after a delay, once or repeatedly. They live on when the scene changes, unless they belong to a
/// component. Each fires at most once a frame, in the order in which they were added, and what the frame has run over the
/// period is not carried on: whoever counts seconds reads a clock.
class Timers : public Service
{
public:
	explicit Timers(World& world);

	/// Gives an id, from 1 on. Times 0: for ever.
	int Add(float period, std::function<void()> call, int times = 0, eClock clock = eClock::Game);
	/// Once, and never after that component has been destroyed.
	int CallLater(Component& owner, float seconds, std::function<void()> call, eClock clock = eClock::Game);

	bool IsAlive(int id) const;
	/// It does not fire again, not even later in this frame.
	void Remove(int id);

	void Run(ePhase phase) override;

private:
	struct Timer
	{
		int id;
		float period;
		float elapsed;
		int left; // 0: for ever
		eClock clock;
		bool hasOwner;
		Ref<Component> owner;
		std::function<void()> call;
	};
	Timer* Find(int id);

	World& _world;
	std::vector<Timer> _timers;
	int _lastId = 0;
	bool _hasHoles = false; // removed ones keep their place, with id 0, until nobody walks the list
};
