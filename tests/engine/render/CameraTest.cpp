/*
 * Checks how a camera maps world points to the viewport and the screen and back, what it sees, and
 * how cameras are found and stacked. The expected numbers follow from a camera at z = -10 with a
 * field of view of 90 degrees, where half the height of the view equals the distance.
 */
#include "engine/render/Renderer.h"

#include <gtest/gtest.h>

static void ExpectNear(const Vec3& a, const Vec3& b, const char* name)
{
	EXPECT_LT(glm::distance(a, b), 1e-3f) << name << ": " << a.x << " " << a.y << " " << a.z << " instead of " << b.x << " "
										  << b.y << " " << b.z;
}

TEST(Cameras, PointsGoToTheScreenAndBack)
{
	World world;
	Camera& camera = world.Create("Camera").Add<Camera>();
	camera.Owner().SetPosition({ 0, 0, -10 });
	camera.fieldOfView = 90;

	struct Case
	{
		const char* name;
		Vec3 world;
		Vec3 viewport;
	};
	// At distance 10 the view reaches 10 up and, at 16:9, 10 * 16 / 9 = 160 / 9 to the side. The
	// third viewport number is the distance from the camera.
	const Case cases[] = {
		{ "straight ahead", { 0, 0, 0 }, { 0.5f, 0.5f, 10 } },
		{ "the upper edge", { 0, 10, 0 }, { 0.5f, 1, 10 } },
		{ "right is right", { 160 / 9.0f, 0, 0 }, { 1, 0.5f, 10 } },
	};
	for (const Case& c : cases)
	{
		ExpectNear(camera.WorldToViewport(c.world), c.viewport, c.name);
		ExpectNear(camera.ViewportToWorld(c.viewport), c.world, c.name);
		ExpectNear(camera.ScreenToWorld(camera.WorldToScreen(c.world)), c.world, c.name);
	}
	EXPECT_LT(camera.WorldToViewport({ 0, 0, -20 }).z, 0) << "behind the camera";

	// The middle of the upper edge of a 1280 by 720 screen, since y counts upwards.
	const ViewRay ray = camera.RayThroughScreen({ 640, 720 });
	ExpectNear(ray.direction, Normalized(Vec3(0, 1, 1)), "ray through the upper edge");
	EXPECT_TRUE(camera.Sees({ { -1, -1, -1 }, { 1, 1, 1 } }));
	// At z = 1 the view reaches 11 up, and this box starts at 20. The next box ends two units
	// behind the camera.
	EXPECT_FALSE(camera.Sees({ { -1, 20, -1 }, { 1, 22, 1 } }));
	EXPECT_FALSE(camera.Sees({ { -1, -1, -13 }, { 1, 1, -12 } }));

	camera.isOrthographic = true;
	// The size is half the height of the view, so y = -2 is the lower edge at any distance.
	camera.orthographicSize = 2;
	ExpectNear(camera.WorldToViewport({ 0, -2, 5 }), { 0.5f, 0, 15 }, "orthographic");
	ExpectNear(camera.ViewportToWorld({ 0.5f, 0, 15 }), { 0, -2, 5 }, "orthographic");
}

TEST(Cameras, SeeTheWholeSceneInATallWindow)
{
	World world;
	Camera& camera = world.Create("Camera").Add<Camera>();
	camera.Owner().SetPosition({ 0, 0, -10 });
	camera.fieldOfView = 90;
	const Vec3 beside(40 / 3.0f, 0, 0); // at the right edge of a 4:3 picture
	// 960 by 720 is 4:3 and the others are narrower. The same point must stay at the right edge,
	// so narrow windows do not cut off the sides.
	for (const int width : { 960, 720, 520 })
	{
		world.Get<Renderer>().SetScreenSize(width, 720);
		ExpectNear(camera.WorldToViewport(beside), { 1, 0.5f, 10 }, "the right edge");
		ExpectNear(camera.ScreenToWorld(camera.WorldToScreen({ 3, 4, 0 })), { 3, 4, 0 }, "there and back");
	}
}

TEST(Cameras, AreFoundAndStacked)
{
	World world;
	Camera& main = world.Create("Main").Add<Camera>();
	Camera& ui = world.Create("UI").Add<Camera>();
	// Bit 5 stands for layer 5, so this camera draws that layer alone.
	ui.cullingMask = 1u << 5;
	ui.order = 3;
	EXPECT_EQ(Camera::FindMain(world), nullptr);
	main.Owner().SetTag("MainCamera");
	EXPECT_EQ(Camera::FindMain(world), &main);
	EXPECT_EQ(Camera::FindForLayer(world, 5), &ui);

	main.AddToStack(ui);
	// Adding a camera twice must leave it in the stack once, or it would be drawn twice.
	main.AddToStack(ui);
	EXPECT_EQ(main.Stack(), (std::vector<Camera*>{ &ui }));
	ui.Owner().DestroyNow();
	EXPECT_TRUE(main.Stack().empty()) << "destroyed cameras drop out";
	main.Owner().SetActive(false);
	EXPECT_EQ(Camera::FindMain(world), nullptr);
}
