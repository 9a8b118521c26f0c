/*
 * Places three figures in front of a camera and reads from the direction of their heads where they
 * look. Run moves time on in small steps, and LooksTo returns the sideways part of a head's
 * direction. The tests steer the gazes with a moving pointer or by telling the Company whom to
 * watch.
 */
#include "engine/device/Input.h"
#include "game/characters/model/Gaze.h"

#include <gtest/gtest.h>

/// Three of them stand side by side and look at the camera.
struct Gazes : testing::Test
{
	Gazes()
	{
		Camera& camera = world.Create("Camera").Add<Camera>();
		camera.Owner().SetPosition({ 0, 1.4f, -6 });
		camera.cullingMask = ~0u;
		camera.fieldOfView = 40;
		for (const float x : { -1.0f, 0.0f, 1.0f })
		{
			Object& figure = group.Owner().AddChild("Figure");
			figure.SetPosition({ x, 0, 0 });
			// Half a turn makes the figure face the camera, which stands at negative z.
			figure.SetLocalEuler({ 0, 180, 0 });
			heads.push_back(&figure.AddChild("Bip001 Head"));
			heads.back()->SetLocalPosition({ 0, 1.4f, 0 });
			gazes.push_back(&figure.Add<Gaze>());
		}
	}
	void Run(float seconds)
	{
		for (float time = 0; time < seconds; time += 0.02f)
			world.Step(0.02f);
	}
	/// Below 0 to the left of the picture.
	float LooksTo(std::size_t who) const { return heads[who]->Forward().x; }

	World world;
	// Created from world, which therefore has to be declared first.
	Company& group = world.Create("Group").Add<Company>();
	std::vector<Object*> heads;
	std::vector<Gaze*> gazes;
};

TEST_F(Gazes, FollowAPointerOnlyWhileItMoves)
{
	Input& input = world.Get<Input>();
	Run(0.1f);
	for (const float side : { 1.0f, -1.0f })
	{
		input.Move(Input::kHover, Vec2(world.FindAll<Camera>().front()->WorldToScreen({ 1.5f * side, 1.4f, 0 })));
		Run(1.2f);
		// Multiplying by the side makes a look to the left positive too, so one check serves both
		// directions.
		EXPECT_GT(LooksTo(1) * side, 0.3f);
	}
	Run(4);
	EXPECT_NEAR(LooksTo(1), 0, 0.05f);
}

TEST_F(Gazes, AllLookAtWhoeverSpeaks)
{
	group.Watch(gazes[1]->Owner(), 2);
	Run(1);
	EXPECT_GT(LooksTo(0), 0.3f);
	EXPECT_NEAR(LooksTo(1), 0, 0.05f);
	EXPECT_LT(LooksTo(2), -0.3f);
}
