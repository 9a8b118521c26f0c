#pragma once

#include <cmath>

/// A number that follows another one like a weight on a spring: quick, with a little overshoot, and then at rest.
struct Spring
{
	float value = 0;
	float speed = 0;

	/// True while it still moves. `stiffness` is about how many radians it swings in a second, `damping` 1 never overshoots.
	bool Follow(float target, float seconds, float stiffness = 32, float damping = 0.55f)
	{
		// Small steps stay stable however long a frame was.
		for (float left = seconds; left > 0; left -= 0.008f)
		{
			const float step = left < 0.008f ? left : 0.008f;
			speed += ((target - value) * stiffness - 2 * damping * speed) * stiffness * step;
			value += speed * step;
		}
		if (std::abs(target - value) > 0.001f || std::abs(speed) > 0.02f)
			return true;
		value = target;
		speed = 0;
		return false;
	}
};
