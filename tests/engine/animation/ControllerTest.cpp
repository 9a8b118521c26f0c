/*
 * Runs the controller that blends a figure's clips, from hand-made clips, from XML and from a
 * whole model. The fixture builds a unit with a figure and one arm, whose x tells which clip is
 * seen and how strongly. A test asks for a state by Play, CrossFade or a trigger, steps the world,
 * then compares the arm with the mix worked out by hand. The later tests build their own worlds to
 * follow states out of templates and models into objects and their copies.
 */
#include "engine/animation/AnimationController.h"
#include "engine/animation/Figure.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/scene/Template.h"
#include "tests/support/Errors.h"

#include <gtest/gtest.h>

/// Moves the arm to a place along x within a second.
static ClipPtr MakeClip(const char* name, float from, float to, bool loops = false)
{
	Clip clip;
	clip.name = name;
	clip.length = 1;
	clip.loops = loops;
	// Two keys at 0 and 1 with three numbers each, so Run, from 10 to 20, has the arm at 15 in its
	// middle.
	clip.tracks.push_back({ "arm", "", ClipTrack::Position, false, { 0, 1 }, { from, 0, 0, to, 0, 0 } });
	// Sits in the middle and hands over the clip's own name, so the counter tells which clips got
	// that far.
	clip.events.push_back({ 0.5f, "OnStep", name });
	return std::make_shared<Clip>(std::move(clip));
}

class StepCounter : public Component
{
	OPERATIONS(StepCounter, OnStep)

public:
	void OnStep(std::string clip) { steps += clip + " "; }
	std::string steps;
};

class Controllers : public testing::Test
{
protected:
	Controllers()
	{
		// The states take the names of their clips, and the first one, Idle, plays without being
		// asked.
		controller.SetController(
			MakeController({ MakeClip("Idle", 0, 0, true), MakeClip("Run", 10, 20), MakeClip("Win", 50, 50) }));
	}

	void Step(int times)
	{
		// An eighth is exact in binary, so sums of steps have no rounding error and the tests can
		// tell on which step a blend or a clip ends.
		for (int i = 0; i < times; ++i)
			world.Step(0.125f);
	}

	World world;
	Object& figure = world.Create("Unit").AddChild("Figure");
	Object& arm = figure.AddChild("arm");
	// On the parent of the figure, not beside the controller: an event has to find its operation
	// further up the tree.
	StepCounter& counter = figure.Parent()->Add<StepCounter>();
	AnimationController& controller = figure.Add<AnimationController>();
};

TEST_F(Controllers, BlendFromStateToState)
{
	Step(1);
	EXPECT_EQ(controller.Current().name, "Idle");
	EXPECT_TRUE(controller.CrossFade("Run", 0.5f));
	Step(1);
	EXPECT_EQ(arm.LocalPosition().x, 0) << "a blend begins where the figure stands";
	// The step before showed the blend at its start. These two make 0.25 s, half of a blend of 0.5
	// s, with Run at 10 + 0.25 * 10 = 12.5. Idle holds the arm at 0, so half of each gives 6.25.
	Step(2);
	EXPECT_EQ(controller.Current().name, "Idle");
	ASSERT_TRUE(controller.Next());
	EXPECT_EQ(controller.Next()->name, "Run");
	EXPECT_FLOAT_EQ(controller.Next()->normalizedTime, 0.25f);
	EXPECT_FLOAT_EQ(arm.LocalPosition().x, 6.25f);
	// Completes the 0.5 s: Run is now alone and in its own middle, at 15.
	Step(2);
	EXPECT_EQ(controller.Current().name, "Run");
	EXPECT_FALSE(controller.Next());
	EXPECT_FLOAT_EQ(arm.LocalPosition().x, 15);
	// Adds 8 * 0.125 = 1 to the 0.5. Run does not loop, so the arm stays at its last key, 20, and
	// the event in the middle is not called again.
	Step(8);
	EXPECT_FLOAT_EQ(controller.Current().normalizedTime, 1.5f) << "goes on counting after the end";
	EXPECT_EQ(arm.LocalPosition().x, 20);
	EXPECT_EQ(counter.steps, "Run ");

	EXPECT_FALSE(controller.Play("Fly"));
	EXPECT_FALSE(controller.Play("Run", 3));
	EXPECT_TRUE(controller.Play("Run", 0, 0.5f));
	// With no speed the state stays where Play put it, at half of Run, so the arm keeps to 15.
	controller.speed = 0;
	Step(3);
	EXPECT_EQ(arm.LocalPosition().x, 15);
}

/// A blend that is broken off goes on from what is seen, without a jump.
TEST_F(Controllers, ChangeTheirMindSmoothly)
{
	controller.Play("Run");
	Step(2);
	controller.CrossFadeInSeconds("Win", 1);
	Step(5);
	const float seen = arm.LocalPosition().x;
	controller.CrossFadeInSeconds("Idle", 1);
	Step(1);
	// Run is near 17 and Win at 50, so a step of their blend moves the arm by about 33 / 8 = 4,
	// and a little more as Run itself goes on. Seven allows for that, but not for a jump to Idle's
	// 0 or to Win's 50.
	EXPECT_NEAR(arm.LocalPosition().x, seen, 7) << "only the blend that goes on below moves it";
	// The new blend takes eight steps after its first, which is behind us, so nine end it and
	// leave Idle alone.
	Step(9);
	EXPECT_EQ(arm.LocalPosition().x, 0);
}

TEST_F(Controllers, ObeyTriggersAndGoOnByThemselves)
{
	// Hit borrows the clip Run and goes on to Idle at its end. Cheer only leads away from Idle, so
	// it has to wait while Hit plays. Fades of 0 make the changes sudden, so that the name tells
	// the state without a blend in between.
	controller.SetController(ReadController(R"(<controller><layer name="Body">
		<state name="Idle"/> <state name="Hit" clip="Run" next="Idle" fade="0"/> <state name="Win"/>
		<trigger name="Cheer" from="Idle" to="Win" fade="0"/>
	</layer></controller>)",
		controller.GetController()->clips));
	controller.Play("Hit");
	controller.SetTrigger("Cheer");
	// The first step shows the start and seven more reach 0.875, just short of the end of Hit.
	Step(8);
	EXPECT_EQ(controller.Current().name, "Hit") << "nobody cheers while being hit";
	// Passes the end at 1: Hit gives way to Idle, and there the waiting trigger takes hold at
	// once.
	Step(2);
	EXPECT_EQ(controller.Current().name, "Win") << "but the wish is not forgotten";
	EXPECT_THROW(ReadController("<controller><layer><state name='Fly'/></layer></controller>", {}), std::runtime_error);
}

/// Cut-scenes play with a copy of a figure that is in the middle of something.
TEST_F(Controllers, LeaveCopiesAtRest)
{
	// The place of rest is off the clip's path, which has y at 0, so a copy taken from the moving
	// arm would show it. The hand has no track and must keep its place below the arm.
	arm.SetLocalPosition({ 0, 7, 0 });
	Object& hand = arm.AddChild("hand");
	hand.SetLocalPosition({ 1, 0, 0 });
	controller.Play("Run");
	Step(3);
	EXPECT_GT(arm.LocalPosition().x, 10);
	Object& copy = figure.Clone();
	EXPECT_EQ(copy.FindChild("arm")->LocalPosition(), Vec3(0, 7, 0));
	EXPECT_EQ(copy.FindChild("arm/hand")->LocalPosition(), Vec3(1, 0, 0));
}

/// Things of the scenery have their states from files.
TEST(ControllerFiles, AreNamedByTemplates)
{
	World world;
	const std::map<std::string, std::string> files{
		{ "Stage/Gate.anim",
			"<clips><clip name='Shut' length='1'/><clip name='Open'><track target='Door' property='position' keys='0: 0 3 "
			"0'/></clip></clips>" },
		{ "Stage/Gate.controller", R"(<controller><layer name="Gate"><state name="Shut"/><state name="Open"/>
			<trigger name="AniTrigger" to="Open" fade="0"/></layer></controller>)" },
		{ "Gate.prefab",
			R"(<object name="Gate" class="AnimationController" files="Stage/Gate.anim" states="Stage/Gate.controller">
			<object name="Door"/></object>)" },
	};
	// Serves both the clips and the templates. Templates ask with the ending .prefab added, since
	// the test names only "Gate".
	const auto source = [&](const std::string& address) -> std::optional<std::string> {
		return files.contains(address) ? std::optional(files.at(address)) : std::nullopt;
	};
	world.Get<Animation>().SetSource(source);
	Templates templates(source);
	// A copy of the template's object, so the files and states must have come along with the
	// clone.
	Object& gate = templates.Create("Gate", world).Clone();
	// This trigger has no from, so it also leads away from Shut. With a fade of 0 a single step is
	// enough to see the door at 3.
	gate.Find<AnimationController>()->SetTrigger("AniTrigger");
	world.Step(0.1f);
	EXPECT_EQ(gate.Find<AnimationController>()->Current().name, "Open");
	EXPECT_EQ(gate.FindChild("Door")->LocalPosition().y, 3);
}

TEST_F(Controllers, FindNewBones)
{
	controller.Play("Win");
	Step(1);
	// The controller still has tracks bound to this arm, and the next step must get by without it.
	// The reference arm must not be used from here on.
	arm.DestroyNow();
	Step(1);
	// The same name is not enough: tracks keep to what they were bound to until Rebind looks the
	// names up anew.
	Object& other = figure.AddChild("arm");
	Step(1);
	EXPECT_EQ(other.LocalPosition().x, 0);
	controller.Rebind();
	Step(1);
	EXPECT_EQ(other.LocalPosition().x, 50);
}

TEST(Figures, BecomeObjects)
{
	ExpectError("has no picture '#Nothing'");
	Model model;
	model.name = "Hero";
	// The second value is the index of the parent, so the arm hangs below root. Indices into this
	// list also serve as bones: the mesh's only bone is 1, the arm.
	model.nodes = { { "root" }, { "arm", 0, { 1, 0, 0 } }, { "skin" } };
	model.nodes[2].mesh = 0;
	model.materials.push_back(
		{ "Face", "DravixToon", { { "_RampThreshold", 0.7f }, { "_MainTex", "#Nothing" } }, { "_MATCAP" } });
	ModelMesh& mesh = model.meshes.emplace_back();
	mesh.vertices.resize(3);
	mesh.indices = { 0, 1, 2 };
	mesh.parts = { { 0, 3, 0 } };
	mesh.bones = { { 1 } };
	mesh.blendShapes = { { "smile", {} } };
	Clip clip{ "Smile", 1 };
	clip.tracks.push_back({ "skin", "smile", ClipTrack::BlendShape, false, { 0 }, { 80 } });
	clip.tracks.push_back({ "root/arm", "", ClipTrack::Scale, false, { 0 }, { 2, 2, 2 } });
	model.clips.push_back(clip);

	World world;
	const Figure figure(std::move(model));
	Object& hero = figure.Build(world);
	EXPECT_EQ(hero.Name(), "Hero(Clone)");
	const SkinnedRenderer& skin = *hero.FindInTree<SkinnedRenderer>();
	EXPECT_EQ(skin.bones.at(0), hero.FindBelow("arm"));
	EXPECT_EQ(skin.SharedMaterial()->GetFloat("_RampThreshold"), 0.7f);
	EXPECT_EQ(skin.SharedMaterial()->GetTexture("_MainTex")->Name(), Texture::StandIn()->Name());
	// Nobody calls Play: the model's only clip begins by itself, and its single keys at 0 are seen
	// after one step.
	world.Step(0.02f);
	EXPECT_EQ(skin.BlendShapeWeight(0), 80);
	EXPECT_EQ(hero.FindBelow("arm")->LocalScale().y, 2);

	Object& twin = hero.Clone();
	world.Step(0.02f);
	EXPECT_EQ(twin.Find<AnimationController>()->Current().name, "Smile");
	EXPECT_EQ(twin.FindInTree<SkinnedRenderer>()->GetMesh(), skin.GetMesh()) << "meshes are shared";
}
