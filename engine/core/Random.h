/// A random number generator, handed to whoever needs it. The same seed gives the same numbers on every machine, so a battle can
/// be played again exactly. A test that needs one certain draw overrides `Next`.
#pragma once

#include "engine/core/Math.h"

#include <cstdint>
#include <utility>

class Random
{
public:
	explicit Random(uint64_t seed);
	virtual ~Random() = default;

	/// A generator that nobody can foretell, for everything that is never played again.
	static Random FromDevice();

	/// 32 even bits; everything else is made of them.
	virtual uint32_t Next();

	/// A whole number from `low` up to but without `high`; `low` when there is nothing between them.
	int Range(int low, int high);
	/// A whole number from `low` to `high`, both included; the bounds may come in either order.
	int IntInclusive(int low, int high);
	/// A number from `low` to `high`, both included.
	float Float(float low = 0, float high = 1);
	/// An even pick among all points whose distance from the centre is at most 1.
	Vec2 InUnitCircle();

	template <class List>
	void Shuffle(List& list)
	{
		for (int last = static_cast<int>(list.size()) - 1; last > 0; last--)
			if (const int other = IntInclusive(0, last); other != last)
				std::swap(list[static_cast<size_t>(last)], list[static_cast<size_t>(other)]);
	}

private:
	uint32_t Below(uint32_t count);

	uint64_t _state;
};
