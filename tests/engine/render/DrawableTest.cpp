/*
 * Checks without a GPU what is worked out before drawing: skinned vertices, bounds, the order of a
 * draw list, particles, and objects built from templates. Each test makes its own World and moves
 * time on by hand with Step() or Simulate(). Where drawing itself is checked, the list gets its
 * camera through Begin() before Draw() fills it, and the test then reads the list.
 */
#include "engine/render/DrawList.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/scene/Template.h"

#include <gtest/gtest.h>

/// A stick of two bones, one unit each, whose upper end can grow by a blend shape.
static MeshPtr MakeStick()
{
	ModelMesh mesh;
	mesh.vertices.resize(3);
	for (int i = 0; i < 3; ++i)
	{
		mesh.vertices[i].position = { 0, i, 0 };
		// The vertices stand at heights 0, 1 and 2. Only the top one hangs on the second bone, and
		// the weight of 255 makes it follow that bone entirely.
		mesh.vertices[i].bones[0] = i == 2 ? 1 : 0;
		mesh.vertices[i].weights[0] = 255;
	}
	mesh.indices = { 0, 1, 2 };
	mesh.bones.resize(2);
	// The second bone rests at height 1, so its inverse bind takes 1 off: the top vertex is at
	// height 1 as seen from the bone.
	mesh.bones[1].inverseBind[3] = { 0, -1, 0, 1 };
	// At full weight the shape lifts vertex 2 by one unit and leaves the others alone.
	mesh.blendShapes.push_back({ "Grow", { { 2, { 0, 1, 0 }, Vec3(0) } } });
	return std::make_shared<Mesh>(std::move(mesh));
}

TEST(SkinnedRenderers, FollowBonesAndShapes)
{
	World world;
	Object& root = world.Create("root");
	Object& tip = root.AddChild("tip");
	tip.SetLocalPosition({ 0, 1, 0 });
	SkinnedRenderer& skin = root.Add<SkinnedRenderer>();
	skin.SetMesh(MakeStick());
	skin.bones = { root, tip };

	EXPECT_TRUE(skin.UpdateSkin());
	EXPECT_FALSE(skin.UpdateSkin()) << "nothing moved";
	EXPECT_EQ(skin.WorldBounds().highest.y, 2);

	// Seen from the tip, the top vertex is at (0, 1, 0). The quarter turn takes it to (-1, 0, 0),
	// and the tip's own height of 1 makes that (-1, 1, 0).
	tip.SetLocalRotation(AxisAngle(kForward, 90));
	EXPECT_TRUE(skin.UpdateSkin());
	EXPECT_LT(glm::distance(skin.Skin()[2].position, Vec3(-1, 1, 0)), 1e-5f);

	// Weights count in hundredths, so 50 adds half a unit. The shape acts before the bones: (0,
	// 1.5, 0) is turned to (-1.5, 0, 0) and then raised by 1.
	skin.SetBlendShapeWeight(skin.FindBlendShape("Grow"), 50);
	EXPECT_TRUE(skin.UpdateSkin());
	EXPECT_LT(glm::distance(skin.Skin()[2].position, Vec3(-1.5f, 1, 0)), 1e-5f);
	// The mesh has no such shape. Whatever the search returns for it must be harmless as an index.
	skin.SetBlendShapeWeight(skin.FindBlendShape("Nothing"), 50);

	Object& copy = root.Clone();
	copy.SetPosition({ 10, 0, 0 });
	SkinnedRenderer& other = *copy.Find<SkinnedRenderer>();
	EXPECT_EQ(other.BlendShapeWeight(0), 50);
	// The leftmost vertex should now be near 10 - 1.5 = 8.5. Bones shared with the original would
	// leave it near -1.5.
	EXPECT_GT(other.WorldBounds().lowest.x, 5) << "the copy has bones of its own";

	tip.DestroyNow();
	skin.UpdateSkin(); // a lost bone must not hurt
}

TEST(DrawLists, GoByQueueThenOrderThenDistance)
{
	World world;
	Camera& camera = world.Create("Camera").Add<Camera>();
	struct Case
	{
		const char* name;
		int queue;
		int order;
		float distance;
	};
	// The queue outranks the order, and the order outranks the distance: the ordered solid at 5
	// comes after the far one at 9. Solids go from near to far, so that hidden ones can be skipped
	// by depth, and glass from far to near, so that it blends over what lies behind it.
	const Case cases[] = {
		// in the order in which they must be drawn
		{ "near solid", 2000, 0, 1 },
		{ "far solid", 2000, 0, 9 },
		{ "ordered solid", 2000, 1, 5 },
		{ "far glass", 3000, 0, 9 },
		{ "near glass", 3000, 0, 1 },
		{ "over a widget", 3101, 0, 5 },
	};
	DrawList list;
	list.Begin(camera);
	const MeshPtr mesh = Mesh::Box(Vec3(1));
	std::vector<MeshRenderer*> renderers;
	for (const Case& c : cases)
	{
		MeshRenderer& renderer = world.Create(c.name).Add<MeshRenderer>();
		renderer.Owner().SetPosition({ 0, 0, c.distance });
		renderer.SetMesh(mesh);
		renderer.SetSharedMaterial(std::make_shared<Material>("Unlit"));
		renderer.SharedMaterial()->SetQueue(c.queue);
		renderer.sortingOrder = c.order;
		renderers.push_back(&renderer);
	}
	// Each index appears once but out of order, so the list is right only if Sort() puts it right.
	for (const int index : { 4, 2, 0, 5, 3, 1 })
		renderers[index]->Draw(list);
	list.Sort();
	for (std::size_t i = 0; i < std::size(cases); ++i)
		EXPECT_EQ(list.items[i].owner->Owner().Name(), cases[i].name);
}

TEST(Particles, BurstOnceForEachRound)
{
	struct Case
	{
		const char* name;
		float delay;
		float burstTime;
		bool loops;
		float seconds;
		std::size_t expected;
	};
	const Case cases[] = {
		{ "at the very start", 0, 0, false, 0.02f, 5 },
		{ "not again when it is over", 0, 0, false, 3, 5 },
		{ "before its delay", 0.5f, 0, false, 0.4f, 0 },
		{ "after its delay", 0.5f, 0, false, 0.6f, 5 },
		{ "later in the round", 0, 0.3f, false, 0.2f, 0 },
		{ "anew with the second round", 0, 0, true, 1.1f, 10 },
	};
	for (const Case& c : cases)
	{
		World world;
		ParticleSystem& system = world.Create("Burst").Add<ParticleSystem>();
		// Without a steady rate, bursts are the only source of particles.
		system.rate = 0;
		system.burst = 5;
		system.duration = 1;
		// Longer than the longest case of 3 seconds, so no particle dies and the count is the
		// number ever emitted.
		system.lifetime = { 10, 10 };
		system.startDelay = c.delay;
		system.burstTime = c.burstTime;
		system.loops = c.loops;
		// With rounds of 1 second, 1.1 seconds reach the bursts at 0 and at 1 in the looping case,
		// which makes 2 * 5 = 10.
		system.Simulate(c.seconds);
		EXPECT_EQ(system.ParticleCount(), c.expected) << c.name;
	}
}

TEST(Particles, CanBeMeshes)
{
	World world;
	Object& object = world.Create("Shards");
	object.SetLocalPosition({ 10, 0, 0 });
	ParticleSystem& shards = object.Add<ParticleSystem>();
	shards.mesh = eMeshShape::Box;
	shards.rate = 0;
	shards.burst = 2;
	// Without speed and from a single point, both boxes lie exactly on the object, so their common
	// bounds are those of one box with sides of 4.
	shards.speed = { 0, 0 };
	shards.size = { 4, 4 };
	shards.shape = eParticleShape::Point;
	world.Step(0.02f);
	DrawList list;
	list.Begin(world.Create("Camera").Add<Camera>());
	shards.Draw(list);
	Bounds bounds;
	for (const std::uint32_t index : list.indices)
		bounds.Add(list.vertices.at(index).position);
	// A box has 6 faces of 2 triangles with 3 corners each, 36 indices for each particle.
	EXPECT_EQ(list.indices.size(), 2u * 36);
	EXPECT_LT(glm::distance(bounds.Center(), Vec3(10, 0, 0)) + glm::distance(bounds.Size(), Vec3(4)), 0.001f);
}

TEST(Particles, PlayStopAndShowAnyMoment)
{
	World world;
	Object& object = world.Create("Sparks");
	// Kept inactive while it is set up, so that neither system starts playing with other settings.
	object.SetActive(false);
	ParticleSystem& sparks = object.Add<ParticleSystem>();
	ParticleSystem& smoke = object.AddChild("Smoke").Add<ParticleSystem>();
	for (ParticleSystem* system : { &sparks, &smoke })
	{
		system->rate = 20;
		system->loops = false;
		system->duration = 1;
		system->lifetime = { 0.5f, 0.5f };
		system->seed = 7;
	}
	object.SetActive(true);
	EXPECT_TRUE(sparks.IsPlaying()) << "showing it starts it";
	// These steps make 0.75 seconds. At 20 particles a second, each living 0.5 seconds, about 10
	// are alive at once.
	for (int i = 0; i < 15; ++i)
		world.Step(0.05f);
	EXPECT_NEAR(static_cast<double>(sparks.ParticleCount()), 10, 2);

	// Counts from the start and not on from 0.75 seconds: 20 * 0.25 = 5 particles. The call on the
	// parent reaches the child as well.
	sparks.Simulate(0.25f);
	EXPECT_NEAR(static_cast<double>(smoke.ParticleCount()), 5, 1) << "what lies below does the same";
	EXPECT_FLOAT_EQ(smoke.Time(), 0.25f);
	const Bounds before = sparks.WorldBounds();
	sparks.Simulate(0.25f);
	EXPECT_EQ(sparks.WorldBounds().highest, before.highest) << "one seed, one picture";

	sparks.Stop();
	EXPECT_TRUE(sparks.IsAlive()) << "the last ones still fly";
	// 0.75 seconds are longer than the 0.5 a particle lives, so the last ones are gone and none
	// has followed them.
	for (int i = 0; i < 15; ++i)
		world.Step(0.05f);
	EXPECT_FALSE(sparks.IsAlive());
	sparks.SetTime(0);
	world.Step(0.2f);
	EXPECT_FALSE(sparks.IsAlive()) << "rewinding what has been stopped starts nothing";
}

TEST(Renderers, KnowTheirSettingsWithoutAGpu)
{
	World world;
	Renderer& renderer = world.Get<Renderer>();
	EXPECT_FALSE(renderer.IsDrawing());
	// Levels past the highest are brought down to it, here from 9 to 3.
	renderer.SetQualityLevel(9);
	EXPECT_EQ(renderer.QualityLevel(), 3);
	// The lower end of the dynamic resolution is a scale of 0.5, unless the player chose less:
	// 0.25 stays 0.25 at both ends.
	for (const auto& [chosen, lowest] : { std::pair(1.5f, 0.5f), std::pair(0.75f, 0.5f), std::pair(0.25f, 0.25f) })
	{
		renderer.SetActiveQuality({ .renderScale = chosen });
		renderer.SetDynamicResolution(0);
		EXPECT_EQ(renderer.RenderScale(), lowest);
		renderer.SetDynamicResolution(1);
		EXPECT_EQ(renderer.RenderScale(), chosen);
	}

	Object& scenery = world.Create("Effects");
	PostEffects& effects = scenery.Add<PostEffects>();
	effects.overridesVignette = true;
	effects.vignette = 0.9f;
	EXPECT_EQ(renderer.CombinedPostLook().vignette, 0.9f);
	// The mask admits only effects on the Director layer. The scenery is not on it, so the
	// vignette falls back to its default.
	EXPECT_EQ(renderer.CombinedPostLook(MaskOf(eLayer::Director)).vignette, PostLook().vignette)
		<< "a cut-scene leaves out the scenery's";

	const std::unique_ptr<CanvasCall> call = renderer.MakeCanvasCall();
	EXPECT_EQ(renderer.CanvasCalls().size(), 1u);
	// With a canvas call registered, a step must still get through although nothing can be drawn.
	world.Step(0.1f);
}

TEST(MeshRenderers, AreMadeByTemplates)
{
	World world;
	// Makes a tiny texture named after the address, so no picture file is needed and the name
	// shows below which address was asked for.
	world.Get<Renderer>().loadPicture = [](const std::string& address) {
		auto picture = std::make_shared<Texture>(2, 2);
		picture->SetName(address);
		return picture;
	};
	// Takes the place of the files: the template Floor is looked up as Floor.prefab, and other
	// addresses are reported as not found.
	Templates templates{ [](const std::string& address) -> std::optional<std::string> {
		if (address != "Floor.prefab")
			return std::nullopt;
		return R"(<object name="Floor" class="MeshRenderer" shape="Plane" size="8 0 4" picture="Stage/Floor.png" tiles="4" color="#808080"/>)";
	} };
	const MeshRenderer& floor = *templates.Get("Floor")->Build(world).Find<MeshRenderer>();
	EXPECT_EQ(floor.WorldBounds().Size(), Vec3(8, 0, 4));
	EXPECT_EQ(floor.SharedMaterial()->GetTexture("_MainTex")->Name(), "Stage/Floor.png");
	// The markup names no shader, so this is the one a MeshRenderer gets by default.
	EXPECT_EQ(floor.SharedMaterial()->ShaderName(), "Lit");
}
