/*
 * Checks random numbers from two sides. A subclass whose Next() returns fixed bits pins the exact
 * ends of each range, while seeded generators are judged by the counts of many draws, which repeat
 * from run to run because the seeds are fixed. The last test changes the seed behind
 * Random::FromDevice() and leaves it unset.
 */
#include "engine/core/Random.h"

#include "engine/core/DeviceSeed.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <limits>
#include <numeric>

namespace
{

/// Always draws the same bits.
class FixedRandom : public Random
{
public:
	explicit FixedRandom(uint32_t bits) : Random(0), _bits(bits) {}
	uint32_t Next() override { return _bits; }

private:
	uint32_t _bits;
};

} // namespace

TEST(Random, SameSeedSameNumbers)
{
	Random a(42), b(42), other(43);
	EXPECT_EQ(a.Next(), 686809907u) << "stored seeds must replay in later versions too";
	// The check above took one number from a, so b skips one too. Otherwise the loop would compare
	// neighbouring numbers.
	b.Next();
	int equal = 0;
	for (int i = 0; i < 100; i++)
	{
		const int number = a.Range(0, 1000);
		EXPECT_EQ(number, b.Range(0, 1000));
		// Unrelated sequences agree about once in 1000 draws, so 100 draws should give hardly a
		// match.
		equal += number == other.Range(0, 1000);
	}
	EXPECT_LT(equal, 5);
}

TEST(Random, Bounds)
{
	constexpr int kLowest = std::numeric_limits<int>::min(), kHighest = std::numeric_limits<int>::max();
	FixedRandom lowest(0), highest(UINT32_MAX);
	EXPECT_EQ(lowest.Range(3, 6), 3);
	EXPECT_EQ(highest.Range(3, 6), 5);
	EXPECT_EQ(highest.Range(3, 3), 3);
	EXPECT_EQ(highest.Range(6, 3), 4) << "downwards too the far end is left out";
	EXPECT_EQ(lowest.IntInclusive(3, 6), 3);
	EXPECT_EQ(highest.IntInclusive(3, 6), 6);
	EXPECT_EQ(highest.IntInclusive(6, 3), 6);
	// This span holds 2^32 values, one more than a uint32_t can count: a width computed in 32 bits
	// would wrap to 0.
	EXPECT_EQ(lowest.IntInclusive(kLowest, kHighest), kLowest);
	EXPECT_EQ(highest.IntInclusive(kLowest, kHighest), kHighest);
	EXPECT_EQ(highest.Range(kLowest, kHighest), kHighest - 1);
	EXPECT_EQ(lowest.Float(0.5f, 1.5f), 0.5f);
	EXPECT_EQ(highest.Float(0.5f, 1.5f), 1.5f);
}

TEST(Random, EvenSpread)
{
	Random random(7);
	std::array<int, 6> dice{};
	for (int i = 0; i < 60000; i++)
		dice[static_cast<size_t>(random.IntInclusive(0, 5))]++;
	for (const int count : dice)
		EXPECT_NEAR(count, 10000, 500);

	int inner = 0;
	for (int i = 0; i < 10000; i++)
	{
		const float distance = glm::length(random.InUnitCircle());
		EXPECT_LE(distance, 1.00001f);
		inner += distance < 0.5f;
	}
	EXPECT_NEAR(inner, 2500, 250) << "a quarter of the area lies within half the radius";

	std::array<int, 10> cards, first{};
	for (int i = 0; i < 10000; i++)
	{
		// Sorted again for each round, so the first card depends on a single shuffle.
		std::iota(cards.begin(), cards.end(), 0);
		random.Shuffle(cards);
		first[static_cast<size_t>(cards[0])]++;
	}
	for (const int count : first)
		EXPECT_NEAR(count, 1000, 200);
}

TEST(Random, TheDeviceRepeatsItselfOnlyWhenSeeded)
{
	const auto draw = [](std::optional<uint64_t> seed) {
		SetDeviceSeed(seed);
		// Braces evaluate from left to right, so first really is the earlier of the two
		// generators.
		return std::pair{ Random::FromDevice().Next(), Random::FromDevice().Next() };
	};
	const auto seeded = draw(7);
	EXPECT_NE(seeded.first, seeded.second);
	EXPECT_EQ(draw(7), seeded);
	EXPECT_NE(draw(std::nullopt), draw(std::nullopt));
}
