/*
 * Checks objects by the hooks of a Recorder, which appends each one to the static trace, and by
 * their poses, clones and layer masks. The trace is shared, so a test that reads it clears it
 * first. The recorded names show order as well as number: parents come before children, and a
 * missing or doubled hook changes the list.
 */
#include "engine/scene/World.h"

#include <gtest/gtest.h>

static std::vector<std::string> trace;

class Recorder : public Component
{
	FIELDS(Recorder, number, friends, kTitle)
	OPERATIONS(Recorder, Count)

public:
	int number = 0;
	std::vector<Recorder*> friends;
	Object* kTitle = nullptr;
	void Count(int step) { number += step; }

private:
	void Note(const char* hook) { trace.push_back(Owner().Name() + "." + hook); }
	void OnCreated() override { Note("created"); }
	void OnActivated() override { Note("activated"); }
	void OnSceneStart() override { Note("started"); }
	void OnFrame() override { Note("frame"); }
	void OnDeactivated() override { Note("deactivated"); }
	void OnTeardown() override { Note("teardown"); }
};

TEST(Objects, HooksRunInsideTheCall)
{
	trace.clear();
	World world;
	Object& parent = world.Create("parent");
	// Switched off before the Recorders are added, so their creation has to wait for
	// SetActive(true).
	parent.SetActive(false);
	Object& child = parent.AddChild("child");
	parent.Add<Recorder>();
	child.Add<Recorder>();
	EXPECT_TRUE(trace.empty());

	parent.SetActive(true);
	EXPECT_EQ(trace, (std::vector<std::string>{ "parent.created", "parent.activated", "child.created", "child.activated" }));

	trace.clear();
	// Both are started before the first frame hook runs, and only once in the two steps.
	world.Step(0.01f);
	world.Step(0.01f);
	EXPECT_EQ(trace,
		(std::vector<std::string>{
			"parent.started", "child.started", "parent.frame", "child.frame", "parent.frame", "child.frame" }));

	trace.clear();
	const Ref<Object> ref = child;
	// Both are deactivated before either is torn down, so no teardown meets an active Recorder in
	// the tree.
	parent.DestroyNow();
	EXPECT_EQ(
		trace, (std::vector<std::string>{ "parent.deactivated", "child.deactivated", "parent.teardown", "child.teardown" }));
	EXPECT_FALSE(ref);
}

TEST(Objects, CloneKeepsWiresInside)
{
	World world;
	Object& original = world.Create("slot");
	Object& title = original.AddChild("title");
	Recorder& a = original.Add<Recorder>();
	Recorder& b = title.Add<Recorder>();
	a.number = 5;
	a.kTitle = &title;
	a.friends = { &b, &a };

	// Pointers into the copied tree have to lead to the copy: kTitle to the new child, friends to
	// the new Recorders in the same order.
	Object& copy = original.Clone();
	Recorder& c = *copy.Find<Recorder>();
	EXPECT_EQ(copy.Name(), "slot(Clone)");
	EXPECT_EQ(c.number, 5);
	EXPECT_EQ(c.kTitle, copy.FindChild("title"));
	EXPECT_EQ(c.friends, (std::vector<Recorder*>{ copy.FindChild("title")->Find<Recorder>(), &c }));

	c.Class().FindOperation("Count")->call(c, Argument(2));
	EXPECT_EQ(c.number, 7);
}

TEST(Objects, PoseFollowsTheParent)
{
	World world;
	Object& parent = world.Create("parent");
	Object& child = parent.AddChild("child");
	parent.SetLocalPosition({ 10, 0, 0 });
	parent.SetLocalEuler({ 0, 90, 0 });
	child.SetLocalPosition({ 0, 0, 2 });
	// The parent's turn lays the child's z along the world's x: 10 + 2 = 12. SetParent(nullptr)
	// keeps that place, so the local x becomes 12 too.
	EXPECT_NEAR(child.Position().x, 12, 1e-5);
	EXPECT_NEAR(child.Forward().x, 1, 1e-5);
	child.SetParent(nullptr);
	EXPECT_NEAR(child.LocalPosition().x, 12, 1e-5);
}

TEST(Objects, BelowAParentOfSizeZero)
{
	World world;
	Object& popup = world.Create("popup");
	popup.SetLocalPosition({ 10, 0, 0 });
	popup.SetLocalScale({ 0, 0, 1 });
	Object& row = world.Create("row");
	row.SetLocalPosition({ 4, 5, 6 });
	// The place in the world is kept where it can be, but x would need (4 - 10) / 0. Axes of size
	// zero give 0 instead, while z gives 6 / 1.
	row.SetParent(&popup);
	EXPECT_EQ(row.LocalPosition(), Vec3(0, 0, 6)) << "popups open from nothing, and their rows must still be there then";
	popup.SetLocalScale(Vec3(1));
	EXPECT_EQ(row.Position(), Vec3(10, 0, 6));
}

TEST(Objects, TurningForHoursKeepsTheSize)
{
	World world;
	Object& wheel = world.Create("wheel");
	for (int i = 0; i < 500'000; ++i)
		wheel.Turn(kUp, 1.3f);
	// Rounding errors add up over the turns and must not make the axis longer or shorter.
	EXPECT_NEAR(glm::length(wheel.ToWorld(kRight)), 1, 1e-5f);
}

TEST(Objects, ComponentsWakeWithTheirObjectAlsoWhenSwitchedOff)
{
	World world;
	Object& object = world.Create("a");
	object.SetActive(false);
	Recorder& recorder = object.Add<Recorder>();
	recorder.SetEnabled(false);
	trace.clear();
	object.SetActive(true);
	world.Step(0.01f);
	// A component that is switched off is created with its object, but neither activated nor
	// started.
	EXPECT_EQ(trace, std::vector<std::string>{ "a.created" });
	recorder.SetEnabled(true);
	EXPECT_EQ(trace, (std::vector<std::string>{ "a.created", "a.activated" }));
	recorder.SetEnabled(false);
	object.DestroyNow();
	EXPECT_EQ(trace, (std::vector<std::string>{ "a.created", "a.activated", "a.deactivated", "a.teardown" }));
}

TEST(Layers, AreNamedInMasks)
{
	struct Case
	{
		const char* text;
		LayerMask expected;
	};
	const Case cases[] = {
		{ "", 0 },
		{ "UI", MaskOf(eLayer::UI) },
		{ "Player Enemy 31", MaskOf(eLayer::Player, eLayer::Enemy, 31) },
		{ "all -UI", ~MaskOf(eLayer::UI) },
	};
	for (const Case& c : cases)
	{
		// The old value has to be replaced: the empty text must give 0, not 4.
		LayerMask mask = 4;
		ReadField(mask, c.text);
		EXPECT_EQ(mask, c.expected) << c.text;
	}
	LayerMask mask;
	EXPECT_THROW(ReadField(mask, "Playr"), EnumError);
}
