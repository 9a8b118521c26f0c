/*
 * Fixes the conventions that the rest of the maths relies on: the direction and order of turns,
 * ranges of angles, rounding, edges of rectangles and results for input without a proper answer.
 * Most checks are tables of named cases. Rotations are compared by what they do to a vector,
 * because different angles can describe the same turn.
 */
#include "engine/core/Math.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace
{

void ExpectNear(const Vec3& actual, const Vec3& expected, const char* name, float tolerance = 1e-3f)
{
	// Measures the distance between the two points, not each coordinate alone.
	EXPECT_LT(glm::length(actual - expected), tolerance)
		<< name << ": (" << actual.x << ", " << actual.y << ", " << actual.z << ") instead of (" << expected.x << ", "
		<< expected.y << ", " << expected.z << ")";
}

} // namespace

TEST(Math, EulerAnglesTurnTheWorldAsDesignersExpect)
{
	struct Case
	{
		const char* name;
		Vec3 degrees, direction, expected;
	};
	// In the last case roll lifts right to up, pitch tips up over to forward, and yaw turns
	// forward to the right. Another order would end elsewhere.
	const Case cases[] = {
		{ "positive yaw turns forward to the right", { 0, 90, 0 }, kForward, kRight },
		{ "positive pitch looks down", { 90, 0, 0 }, kForward, -kUp },
		{ "positive roll lifts the right side", { 0, 0, 90 }, kRight, kUp },
		{ "roll first, then pitch, then yaw", { 90, 90, 90 }, kRight, kRight },
	};
	for (const Case& c : cases)
		ExpectNear(FromEuler(c.degrees) * c.direction, c.expected, c.name);
}

TEST(Math, EulerAnglesAreReadBackWithinOneCircle)
{
	struct Case
	{
		Vec3 set, read;
	};
	// Negative angles come back with 360 added, so -3 reads as 357. At a pitch of 90 or 270 yaw
	// and roll turn about the same axis, and the whole turn is expected as yaw.
	const Case cases[] = {
		{ { 0, 0, 0 }, { 0, 0, 0 } },
		{ { 62, 71, -3 }, { 62, 71, 357 } },
		{ { -10, 180, 45 }, { 350, 180, 45 } },
		{ { 90, 30, 0 }, { 90, 30, 0 } },
		{ { -90, 200, 0 }, { 270, 200, 0 } },
	};
	for (const Case& c : cases)
		ExpectNear(ToEuler(FromEuler(c.set)), c.read, "read back", 0.1f);

	// Any rotation comes back as the same rotation, whatever angles it takes.
	for (int i = 0; i < 1000; i++)
	{
		const Quat turn = FromEuler({ i * 37.7f, i * 91.3f, i * 13.1f });
		const Vec3 angles = ToEuler(turn);
		// A quaternion and its negative are the same rotation, so the sign of the product does not
		// matter.
		EXPECT_GT(std::abs(glm::dot(turn, FromEuler(angles))), 0.9999f) << i;
		for (int axis = 0; axis < 3; axis++)
			EXPECT_TRUE(angles[axis] >= 0 && angles[axis] < 360) << angles[axis];
	}
}

TEST(Math, LookRotationFacesTheDirection)
{
	// Straight up and down are the hard ones, as the usual up vector then gives no sideways
	// direction. The last one is short but still a direction.
	for (const Vec3& direction : { Vec3(1, 2, 3), Vec3(-4, 0, 1), kUp, -kUp, -kForward, Vec3(0, 0, 1e-3f) })
	{
		const Quat turn = LookRotation(direction);
		ExpectNear(turn * kForward, glm::normalize(direction), "forward");
		EXPECT_GE((turn * kUp).y, -1e-4f) << "never upside down";
	}
	EXPECT_EQ(LookRotation(Vec3()), Quat()) << "no direction, no turn";
	// Opposite directions have a cross product of zero, so it cannot supply the axis.
	ExpectNear(TurnBetween(kForward, -kForward) * kForward, -kForward, "half a turn");
	// The input is not of length one; the turn must ignore that and keep the length.
	ExpectNear(TurnBetween(Vec3(1, 1, 0), kUp) * Vec3(1, 1, 0), Vec3(0, std::sqrt(2.0f), 0), "eighth of a turn");
}

TEST(Math, RotationsBlendAlongTheShorterWay)
{
	// 20 degrees apart across zero, but 340 the other way, so halfway is 0 and not 180.
	const Quat from = FromEuler({ 0, 10, 0 }), to = FromEuler({ 0, 350, 0 });
	EXPECT_NEAR(glm::length(BlendNormalized(from, to, 0.3f)), 1, 1e-5f);
	ExpectNear(BlendNormalized(from, to, 0.5f) * kForward, kForward, "normalised");
	ExpectNear(BlendSpherical(from, to, 0.5f) * kForward, kForward, "spherical");
	ExpectNear(BlendSpherical(from, to, 7) * kForward, to * kForward, "clamped");
	// From 10 degrees, one and a half times the 20 degrees back ends at -20, which is 20 away from
	// forward. This blend is not perfectly even, hence the wide tolerance.
	EXPECT_NEAR(AngleBetween(BlendNormalized(from, to, 1.5f) * kForward, kForward), 20, 0.5f) << "a path may overshoot";
}

TEST(Math, ShortVectorsHaveNoDirection)
{
	// The limit itself still counts as too short; slightly above it the vector gets its full
	// length.
	EXPECT_EQ(Normalized(Vec3(1e-5f, 0, 0)), Vec3());
	EXPECT_EQ(Normalized(Vec3(1.1e-5f, 0, 0)), kRight);
	EXPECT_EQ(Normalized(Vec2(0, -3)), Vec2(0, -1));
	EXPECT_TRUE(Approximately(0.1f + 0.2f, 0.3f));
	EXPECT_TRUE(Approximately(0, 0));
	EXPECT_FALSE(Approximately(1, 1.0001f));
}

TEST(Math, WholeNumbersFromFloats)
{
	constexpr float kInfinity = std::numeric_limits<float>::infinity(), kNothing = std::numeric_limits<float>::quiet_NaN();
	// The shared answer for all that does not fit into an int, whether too large, infinite or not
	// a number.
	constexpr int kLowest = std::numeric_limits<int>::min();
	struct Case
	{
		const char* name;
		float value;
		int truncated, floored, raised, rounded;
	};
	// Floats just below 2147483648 lie 128 apart, so 2147483520 is the last one that fits. Halves
	// go to the even neighbour: 2.5 gives 2, but 3.5 gives 4.
	const Case cases[] = {
		{ "positive", 2.7f, 2, 2, 3, 3 },
		{ "negative", -2.7f, -2, -3, -2, -3 },
		{ "half goes to the even neighbour", 2.5f, 2, 2, 3, 2 },
		{ "also upwards", 3.5f, 3, 3, 4, 4 },
		{ "also below zero", -0.5f, 0, -1, 0, 0 },
		{ "largest that fits", 2147483520.0f, 2147483520, 2147483520, 2147483520, 2147483520 },
		{ "first that does not", 2147483648.0f, kLowest, kLowest, kLowest, kLowest },
		{ "smallest that fits", -2147483648.0f, kLowest, kLowest, kLowest, kLowest },
		{ "infinity", kInfinity, kLowest, kLowest, kLowest, kLowest },
		{ "minus infinity", -kInfinity, kLowest, kLowest, kLowest, kLowest },
		{ "not a number", kNothing, kLowest, kLowest, kLowest, kLowest },
	};
	for (const Case& c : cases)
	{
		EXPECT_EQ(TruncateToInt(c.value), c.truncated) << c.name;
		EXPECT_EQ(FloorToInt(c.value), c.floored) << c.name;
		EXPECT_EQ(CeilToInt(c.value), c.raised) << c.name;
		EXPECT_EQ(RoundToInt(c.value), c.rounded) << c.name;
		EXPECT_EQ(TruncateToInt(static_cast<double>(c.value)), c.truncated) << c.name;
	}
	EXPECT_EQ(TruncateToInt(2147483647.5), 2147483647) << "a double holds every int";
}

TEST(Math, ColorsFromText)
{
	struct Case
	{
		const char* text;
		Color expected;
	};
	// Six digits mean an opaque colour, and with eight the last pair is the alpha, so "#0000FF00"
	// is a blue that cannot be seen. Other lengths and letters give the default colour.
	const Case cases[] = {
		{ "FF0000", { 1, 0, 0, 1 } },
		{ "#00ff00", { 0, 1, 0, 1 } },
		{ "#0000FF00", { 0, 0, 1, 0 } },
		{ "", {} },
		{ "red", {} },
		{ "#12345", {} },
		{ "GG0000", {} },
	};
	for (const Case& c : cases)
		EXPECT_EQ(Color::FromHex(c.text), c.expected) << c.text;
}

TEST(Math, NeighbouringRectanglesShareNoPoint)
{
	// The edges at the smaller coordinates belong to a rectangle and those at the larger ones do
	// not, so x = 10 belongs to the right one alone.
	const Rect left{ 0, 0, 10, 10 }, right{ 10, 0, 10, 10 };
	EXPECT_TRUE(left.Contains(0, 0));
	EXPECT_FALSE(left.Contains(10, 0));
	EXPECT_TRUE(right.Contains({ 10, 0 }));
	EXPECT_FALSE(left.Overlaps(right));
	EXPECT_TRUE(left.Overlaps({ 9, 9, 1, 1 }));
	EXPECT_EQ(right.Center(), Vec2(15, 5));
}

TEST(Math, InverseOfSpaces)
{
	struct Case
	{
		const char* name;
		Vec3 scale, expected;
	};
	const Vec3 point(3, 4, 5);
	// An axis scaled to zero has lost its coordinate, which comes back as 0 while the others are
	// restored. The tiny space has a determinant of about 1e-18 and must still not be mistaken for
	// a flat one.
	const Case cases[] = {
		{ "a plain one", { 2, 4, 0.5f }, point },
		{ "flat", { 2, 4, 0 }, { 3, 4, 0 } },
		{ "a line", { 0, 4, 0 }, { 0, 4, 0 } },
		{ "a point", { 0, 0, 0 }, { 0, 0, 0 } },
		{ "tiny", { 1e-6f, 1e-6f, 1e-6f }, point },
	};
	for (const Case& c : cases)
	{
		// Scaling the columns after the rotation was made means that a point is scaled first and
		// then turned.
		Mat4 space = glm::mat4_cast(FromEuler({ 30, 40, 50 }));
		for (int i = 0; i < 3; i++)
			space[i] *= c.scale[i];
		const Vec3 inWorld(space * Vec4(point, 1));
		ExpectNear(Vec3(InverseOf(space) * Vec4(inWorld, 1)), c.expected, c.name);
	}
}
