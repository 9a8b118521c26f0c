/*
 * Derives whole numbers, floats and points from the 32 bits of Next, so the seed and the order of
 * calls fix every result. An added or dropped draw shifts all later ones.
 */
#include "engine/core/Random.h"

#include "engine/core/DeviceSeed.h"

#include <atomic>
#include <cmath>
#include <random>

static std::atomic<bool> isDeviceSeeded;
static std::atomic<uint64_t> nextDeviceSeed;

void SetDeviceSeed(std::optional<uint64_t> seed)
{
	// Stored before the flag, so a thread that sees the flag finds the seed.
	nextDeviceSeed = seed.value_or(0);
	isDeviceSeeded = seed.has_value();
}

Random::Random(uint64_t seed) : _state(seed)
{
	Next(); // neighbouring seeds part only after the first step
}

Random Random::FromDevice()
{
	if (isDeviceSeeded)
		return Random(nextDeviceSeed++);
	std::random_device device;
	return Random(static_cast<uint64_t>(device()) << 32 | device());
}

// SplitMix64, upper half.
uint32_t Random::Next()
{
	_state += 0x9E3779B97F4A7C15u;
	uint64_t mixed = _state;
	mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9u;
	mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EBu;
	return static_cast<uint32_t>((mixed ^ (mixed >> 31)) >> 32);
}

// Scales the draw instead of taking a remainder: for a count of 6, 0x80000000 gives 3. A count of
// 0 gives 0.
uint32_t Random::Below(uint32_t count) { return static_cast<uint32_t>(static_cast<uint64_t>(Next()) * count >> 32); }

int Random::Range(int low, int high)
{
	if (low == high)
		return low;
	// Counts downwards: Range(5, 2) gives 5, 4 or 3. Unsigned arithmetic lets spans wider than an
	// int wrap without harm.
	if (low > high)
		return static_cast<int>(static_cast<uint32_t>(low) - Below(static_cast<uint32_t>(low) - static_cast<uint32_t>(high)));
	return static_cast<int>(static_cast<uint32_t>(low) + Below(static_cast<uint32_t>(high) - static_cast<uint32_t>(low)));
}

int Random::IntInclusive(int low, int high)
{
	if (low > high)
		std::swap(low, high);
	const uint32_t span = static_cast<uint32_t>(high) - static_cast<uint32_t>(low);
	// For the full range, span + 1 would wrap to 0.
	const uint32_t pick = span == UINT32_MAX ? Next() : Below(span + 1);
	return static_cast<int>(static_cast<uint32_t>(low) + pick);
}

float Random::Float(float low, float high)
{
	constexpr uint32_t kSteps = (1u << 24) - 1; // as fine as single precision can tell apart
	const float share = static_cast<float>(Next() >> 8) / static_cast<float>(kSteps);
	return share >= 1 ? high : low + (high - low) * share;
}

Vec2 Random::InUnitCircle()
{
	const float angle = Float(0, 2 * kPi);
	// The root evens out the area: half the points must lie beyond 0.707.
	return Vec2(std::cos(angle), std::sin(angle)) * std::sqrt(Float());
}
