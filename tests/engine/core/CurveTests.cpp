/*
 * Samples curves, gradients and easings at chosen times and compares them with values worked out
 * by hand. Besides the shapes it pins down the edges: times outside the keys, keys given out of
 * order, and curves without any keys.
 */
#include "engine/core/Curve.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

TEST(Curve, FollowsItsKeys)
{
	const Curve straight = Curve::Linear(1, 10, 3, 20), smooth = Curve::EaseInOut(0, 0, 1, 1);
	// A key is time, value, slope before and slope after. These are given in the wrong order on
	// purpose; the curve has to sort them.
	const Curve steps({ { 2, 5, 0, 0 }, { 0, 1, 0, std::numeric_limits<float>::infinity() } });
	struct Case
	{
		const char* name;
		const Curve& curve;
		float time, expected;
	};
	// Halfway examples: time 1.5 is a quarter of the way from 1 to 3, so 10 + 10 / 4 = 12.5. The
	// smooth curve is 3t² - 2t³, which is 0.84375 at 0.75.
	const Case cases[] = {
		{ "before the first key", straight, -5, 10 },
		{ "between two keys", straight, 1.5f, 12.5f },
		{ "behind the last key", straight, 99, 20 },
		{ "starts at rest", smooth, 0.25f, 3 * 0.0625f - 2 * 0.015625f },
		{ "and ends at rest", smooth, 0.75f, 0.84375f },
		{ "an infinite slope holds the value", steps, 1.9f, 1 },
		{ "until the next key", steps, 2, 5 },
	};
	for (const Case& c : cases)
		EXPECT_NEAR(c.curve.At(c.time), c.expected, 1e-5f) << c.name;
	EXPECT_EQ(Curve().At(1), 0);
	EXPECT_EQ(Curve::Constant(7).At(3), 7);

	Curve grown = straight;
	// The new key goes between the two others, so the end stays at 3.
	grown.Add({ 2, 100, 0, 0 });
	EXPECT_EQ(grown.At(2), 100);
	EXPECT_EQ(grown.EndTime(), 3);
}

TEST(Curve, GradientHasColourAndOpacityOfItsOwn)
{
	// Colours and opacities have keys at different times. At 0.75 the colour is halfway from its
	// key at 0.5 to the one at 1, while the opacity, running from 0 to 1, is already 0.75.
	const Gradient gradient({ { 1, { 1, 1, 1 } }, { 0.5f, { 0, 0, 0 } } }, { { 0, 0 }, { 1, 1 } });
	EXPECT_EQ(gradient.At(0), (Color{ 0, 0, 0, 0 }));
	EXPECT_EQ(gradient.At(0.75f), (Color{ 0.5f, 0.5f, 0.5f, 0.75f }));
	EXPECT_EQ(gradient.At(2), (Color{ 1, 1, 1, 1 }));
	EXPECT_EQ(Gradient().At(0.5f), Color());
	EXPECT_EQ(Gradient({ 1, 0, 0, 1 }, { 0, 0, 1, 0 }).At(0.5f), (Color{ 0.5f, 0, 0.5f, 0.5f }));
}

TEST(Curve, EveryEasingStartsAndArrives)
{
	// A new easing has to be counted here; the loop then checks it without further work.
	ASSERT_EQ(MembersOf<eEasing>().size(), 32u);
	for (const EnumEntry& entry : MembersOf<eEasing>())
	{
		const eEasing easing = static_cast<eEasing>(entry.value);
		EXPECT_NEAR(Ease(easing, 0), 0, 1e-5f) << entry.name;
		EXPECT_NEAR(Ease(easing, 1), 1, 1e-5f) << entry.name;
		// No jumps on the way, which a wrong constant in one of the pieces would make.
		for (int step = 1; step <= 1000; step++)
			EXPECT_LT(std::abs(Ease(easing, step / 1000.0f) - Ease(easing, (step - 1) / 1000.0f)), 0.05f)
				<< entry.name << " at " << step;
	}
	EXPECT_FLOAT_EQ(Ease(eEasing::EaseInQuad, 10, 20, 0.5f), 12.5f);
	EXPECT_FLOAT_EQ(Ease(eEasing::EaseOutQuad, 10, 20, 0.5f), 17.5f);
	// Below one half this is 4t³: 4 * 0.015625 = 0.0625.
	EXPECT_FLOAT_EQ(Ease(eEasing::EaseInOutCubic, 0.25f), 0.0625f);
	// Back and elastic easings leave the range from 0 to 1 on purpose, so results must not be
	// clamped.
	EXPECT_LT(Ease(eEasing::EaseInBack, 0.3f), 0);
	EXPECT_GT(Ease(eEasing::EaseOutElastic, 0.15f), 1);
	EXPECT_EQ(Ease(eEasing::Linear, Vec3(0), Vec3(2, 4, 6), 0.5f), Vec3(1, 2, 3));
}
