/*
 * Checks motion that is worked out each frame instead of being read from clips: places along a
 * path, heads that turn to a target and strands that trail behind a figure. The tests put objects
 * somewhere, call the component or step the world, and compare angles and places. For heads and
 * springs it matters that a result does not build up or run away over many frames.
 */
#include "engine/animation/BezierPath.h"
#include "engine/animation/HeadLookAt.h"
#include "engine/animation/SpringBones.h"

#include <gtest/gtest.h>

TEST(Paths, GoThroughTheirPoints)
{
	World world;
	BezierPath& path = world.Create("Path").Add<BezierPath>();
	// Points are relative to the path's owner, while SetEnd and PositionAt speak of the world: the
	// first point, left at zero, is found at x = 100.
	path.Owner().SetPosition({ 100, 0, 0 });
	path.points.resize(3);
	path.points[1].position = { 0, 0, 10 };
	path.points[1].rotation = FromEuler({ 0, 90, 0 });
	path.SetEnd({ 100, 0, 30 });
	EXPECT_EQ(path.PositionAt(0), Vec3(100, 0, 0));
	// Each stretch takes an equal share of the way, whatever its length: the middle point is at
	// 0.5 although it is 10 from the start and 20 from the end.
	EXPECT_NEAR(path.PositionAt(0.5f).z, 10, 1e-4);
	EXPECT_NEAR(path.PositionAt(0.25f).z, 5, 1e-4);
	// Beyond 1 the path stays at its end.
	EXPECT_NEAR(path.PositionAt(2).z, 30, 1e-4);
	EXPECT_NEAR(ToEuler(path.RotationAt(0.25f)).y, 45, 0.01);
}

TEST(Heads, TurnAsFarAsANeckCan)
{
	World world;
	Object& figure = world.Create("Figure");
	Object& head = figure.AddChild("Bip001 Head");
	Object& target = world.Create("Target");
	HeadLookAt& look = figure.Add<HeadLookAt>();
	look.target = target;
	struct Case
	{
		const char* name;
		Vec3 target;
		float turn;
	};
	// The first target is at 45 degrees. The second is at about 101 and is cut to 65, the third at
	// about 174, where the head does not turn at all.
	const Case cases[] = {
		{ "to the right", { 1, 0, 1 }, 45 },
		{ "no further than it can", { 1, 0, -0.2f }, 65 },
		{ "not at what stands behind it", { 0.1f, 0, -1 }, 0 },
	};
	figure.SetLocalEuler({ 0, 180, 0 });
	for (const Case& c : cases)
	{
		// The targets are given as the figure sees them, so its half turn above must make no
		// difference.
		target.SetPosition(figure.ToWorld(c.target));
		head.SetLocalRotation(Quat());
		look.UpdateNow();
		EXPECT_NEAR(AngleBetween(head.Forward(), figure.Forward()), c.turn, 0.1) << c.name;
	}
}

/// The face shading asks for the head's final place each frame, and some figures have no clips that would turn it back.
TEST(Heads, HoldStillWithoutClips)
{
	World world;
	Object& figure = world.Create("Figure");
	Object& neck = figure.AddChild("Bip001 Neck");
	Object& head = neck.AddChild("Bip001 Head");
	HeadLookAt& look = figure.Add<HeadLookAt>();
	look.target = world.Create("Target");
	look.target->SetPosition({ 1, 0, 1 });
	// The head is turned twice a round, by the step and by the call, and nothing sets it back in
	// between. If a turn were added to the last one, the angle would grow beyond 45. The neck
	// takes 18 of these degrees, two fifths.
	for (int i = 0; i < 100; ++i)
	{
		world.Step(0.1f);
		look.UpdateNow();
		ASSERT_NEAR(AngleBetween(head.Forward(), kForward), 45, 0.1) << i;
		ASSERT_NEAR(AngleBetween(neck.Forward(), kForward), 18, 0.1) << i;
	}
	look.target = nullptr;
	look.UpdateNow();
	EXPECT_NEAR(AngleBetween(head.Forward(), kForward), 0, 0.1);
}

class Springs : public testing::Test
{
protected:
	Springs()
	{
		hair.SetLocalPosition({ 0, 2, 0 });
		// Without gravity only the figure's movement can make the strand lean, so at rest the
		// angle has to be 0.
		springs.gravity = 0;
	}
	void Step(int times, float seconds = 1.0f / 60)
	{
		for (int i = 0; i < times; ++i)
			world.Step(seconds);
	}
	/// How far the strand leans from where the clips have it.
	float Lean() const { return AngleBetween(hair.Rotation() * Vec3(0, -1, 0), figure.Rotation() * Vec3(0, -1, 0)); }

	World world;
	Object& figure = world.Create("Figure");
	Object& hair = figure.AddChild("Bone_HairBack");
	SpringBones& springs = figure.Add<SpringBones>();
};

TEST_F(Springs, SwingAfterTheFigureAndComeToRest)
{
	Step(5);
	EXPECT_NEAR(Lean(), 0, 0.01);
	for (int i = 0; i < 20; ++i)
	{
		// 0.05 in a sixtieth of a second is a run of 3 units per second.
		figure.SetPosition(figure.Position() + Vec3(0.05f, 0, 0));
		Step(1);
	}
	EXPECT_GT(Lean(), 5) << "it trails behind a run";
	// The run goes towards positive x, so a strand that trails has its end at a smaller x. The
	// angle alone would not tell the side.
	EXPECT_LT(hair.ToWorld({ 0, -1, 0 }).x, figure.Position().x);
	EXPECT_LT(Lean(), 80);
	Step(180);
	EXPECT_LT(Lean(), 0.5f);
	// A leap of 49 units within a frame, which at the speed of a run would swing the strand
	// wildly.
	figure.SetPosition({ 50, 0, 0 });
	Step(1);
	EXPECT_LT(Lean(), 0.5f) << "a leap to another place shakes nothing";
}

TEST_F(Springs, StayCalmInLongFrames)
{
	Step(2);
	for (int i = 0; i < 50; ++i)
	{
		// Throws the figure 40 degrees to and fro in frames 18 times as long as usual, where a
		// careless spring would gain swing with each frame.
		figure.SetLocalEuler({ 0, 0, i % 2 == 0 ? 20.0f : -20.0f });
		Step(1, 0.3f);
		ASSERT_LT(Lean(), 90) << i;
	}
}

TEST_F(Springs, KeepOutOfTheBody)
{
	SpringCollider& body = figure.AddChild("Body").Add<SpringCollider>();
	body.radius = 0.1f;
	// 0.12 below the root of the hair and 0.05 beside it: with a radius of 0.1 the strand would
	// hang right through the body if nothing pushed it away.
	body.Owner().SetLocalPosition({ 0, 1.88f, 0.05f });
	Step(60);
	const Vec3 tip = hair.ToWorld({ 0, -springs.tipLength, 0 });
	EXPECT_GT(glm::distance(tip, body.Owner().Position()), 0.1f);
}
