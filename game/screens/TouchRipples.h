/// A ring spreads wherever the player touches the screen.
#pragma once

#include "game/screens/FUnit.h"

#include <vector>

class TouchRipples : public FUnit
{
	FIELDS(TouchRipples, kRipple, kPoolSize)

private:
	void OnCreated() override;
	void OnFrame() override;
	void ShowAt(const Vec2& pixel);
	Object& Resting();

	Object* kRipple = nullptr; // the original of all
	int kPoolSize = 10;        // made at the start; more follow when so many show at a time
	std::vector<Object*> _pool;
	size_t _next = 0;
};
