/*
 * Checks timers, tweens, ray casts, triggers and singletons against a World that is stepped by
 * hand. The tests build their own World, reach a service through Get, a component or a static
 * call, and let time pass in frames of 0.02 s. They then compare a trace of letters, a transform
 * or a hit distance with values worked out from the number of frames. What takes effect at once,
 * such as JumpToEnd, is checked without a step in between.
 */
#include "engine/core/Random.h"
#include "engine/scene/Physics.h"
#include "engine/scene/Singleton.h"
#include "engine/scene/Timers.h"
#include "engine/scene/Tween.h"

#include <gtest/gtest.h>

// Rounds to whole frames: 0.34 s gives 17. Without the added 0.5 a quotient that falls a hair
// below 17 would be cut to 16 and the timers would see a frame less.
static void Step(World& world, float seconds)
{
	for (int i = 0; i < static_cast<int>(seconds / 0.02f + 0.5f); ++i)
		world.Step(0.02f);
}

TEST(Timers, FireByTheirClock)
{
	World world;
	Timers& timers = world.Get<Timers>();
	std::string trace;
	Component& owner = world.Create("owner").Add<BoxCollider>();
	timers.Add(0.095f, [&] { trace += "a"; });
	const int twice = timers.Add(
		0.15f, [&] { trace += "b"; }, 2);
	timers.Add(
		0.35f, [&] { trace += "r"; }, 1, eClock::Real);
	timers.CallLater(owner, 0.05f, [&] { trace += "c"; });
	timers.CallLater(owner, 0.39f, [&] { trace += "never"; });
	// Within 0.34 s "a" is due at 0.095, 0.19 and 0.285, "b" at 0.15 and 0.30, and "c" at 0.05. In
	// order of time that spells "cabaab", and "b" has used up its two runs.
	Step(world, 0.34f);
	EXPECT_EQ(trace, "cabaab");
	EXPECT_FALSE(timers.IsAlive(twice));
	// With a time scale of 0 the scaled timers stay at 0.34 s, while the one on eClock::Real goes
	// on and passes its 0.35 s.
	world.SetTimeScale(0);
	Step(world, 1);
	EXPECT_EQ(trace, "cabaabr");
	// The call due at 0.39 s belongs to this owner, so it must vanish with it before scaled time
	// moves on.
	owner.Owner().DestroyNow();
	world.SetTimeScale(1);
	int last = 0;
	// Captures last by reference, because the id exists only after the next line. Both timers are
	// due in the same frame, and the earlier one removes the later. The final "a" is the repeating
	// timer at 0.38 s.
	timers.Add(0, [&] { timers.Remove(last); });
	last = timers.Add(0, [&] { trace += "removed before it fired"; });
	Step(world, 0.1f);
	EXPECT_EQ(trace, "cabaabra");
}

TEST(Tweens, Styles)
{
	struct Case
	{
		const char* name;
		eTweenStyle style;
		float delay;
		float seconds;
		float expected;
		bool isPlaying;
	};
	// One way from 0 to 10 takes 1 s here. Loop at 2.3 s is 0.3 into its third run, so x is 3;
	// PingPong at 1.3 s is 0.3 into the way back, so x is 10 - 3 = 7. With a delay of 0.5 s, 2.8 s
	// leave the same 2.3 s, which fails if the delay is repeated in later runs.
	const Case cases[] = {
		{ "halfway", eTweenStyle::Once, 0, 0.5f, 5, true },
		{ "after the end", eTweenStyle::Once, 0, 1.5f, 10, false },
		{ "still waiting", eTweenStyle::Once, 1, 0.5f, 0, true },
		{ "delay counts once", eTweenStyle::Loop, 0.5f, 2.8f, 3, true },
		{ "loop begins again", eTweenStyle::Loop, 0, 2.3f, 3, true },
		{ "on the way back", eTweenStyle::PingPong, 0, 1.3f, 7, true },
		{ "there again", eTweenStyle::PingPong, 0, 2.3f, 3, true },
	};
	for (const Case& c : cases)
	{
		World world;
		TweenPosition& tween = world.Create("moved").Add<TweenPosition>();
		int ends = 0;
		tween.to = { 10, 0, 0 };
		tween.style = c.style;
		tween.delay = c.delay;
		tween.finished.Add([&] { ++ends; });
		Step(world, c.seconds);
		EXPECT_NEAR(tween.Owner().LocalPosition().x, c.expected, 0.05f) << c.name;
		EXPECT_EQ(tween.IsPlaying(), c.isPlaying) << c.name;
		EXPECT_EQ(ends, c.isPlaying ? 0 : 1) << c.name;
	}
}

TEST(Tweens, OperationsFromCode)
{
	World world;
	Object& object = world.Create("moved");
	int ends = 0;
	TweenScale& scale = TweenScale::Begin(object, 0.5f, Vec3(3));
	scale.finished.AddOnce([&] { ++ends; });
	// 0.25 s rounds up to 13 frames, or 0.26 s, so the scale is about 1 + 2 * 0.52 = 2.04; the
	// tolerance has to leave room for that.
	Step(world, 0.25f);
	EXPECT_NEAR(object.LocalScale().x, 2, 0.05f);
	scale.JumpToEnd();
	EXPECT_EQ(object.LocalScale().x, 3);
	EXPECT_EQ(ends, 1);
	scale.PlayBackward();
	Step(world, 0.6f);
	EXPECT_EQ(object.LocalScale().x, 1);
	TweenRotation::Begin(object, 0, { 0, 90, 0 });
	EXPECT_NEAR(object.Forward().x, 1, 1e-5f) << "no duration: at once";
	object.SetActive(false);
	// 0.5 s is the length of the scale tween, the longer of the two on this object, and it is
	// returned although the object is inactive.
	EXPECT_EQ(RestartTweens(object), 0.5f);

	Object& parent = world.Create("parent");
	parent.SetLocalPosition({ 5, 0, 0 });
	Object& child = parent.AddChild("child");
	// The target is a world position. EaseOutCubic at half time gives 1 - 0.5^3 = 0.875 of the
	// way, and at the end the parent's x of 5 leaves a local x of 1 - 5 = -4.
	const TaskHandle way = world.Get<Tweens>().MoveTo(child, { 1, 2, 3 }, 0.2f, eEasing::EaseOutCubic);
	Step(world, 0.1f);
	EXPECT_NEAR(child.Position().y, 2 * 0.875f, 0.05f);
	Step(world, 0.15f);
	EXPECT_EQ(child.LocalPosition(), Vec3(-4, 2, 3));
	EXPECT_EQ(way.End(), eTaskEnd::Done);
}

TEST(Physics, RaysFindTheNearestOnTheirLayers)
{
	World world;
	Physics& physics = world.Get<Physics>();
	const auto place = [&](const char* name, const Vec3& position, eLayer layer) -> Object& {
		Object& object = world.Create(name);
		object.SetLocalPosition(position);
		object.SetLayer(layer);
		return object;
	};
	Object& box = place("box", { 0, 0, 10 }, eLayer::Player);
	box.Add<BoxCollider>().size = { 2, 2, 2 };
	Object& capsule = place("capsule", { 0, 0, 5 }, eLayer::Enemy);
	capsule.Add<CapsuleCollider>();
	// Reaches from y = -50 to 150, so the rays along y = 0 still meet it. Its near face lies at
	// 1000000 - 100 = 999900, which tests very long distances.
	Object& far = place("far", { 0, 50, 1e6f }, eLayer::Default);
	far.Add<BoxCollider>().size = Vec3(200);

	// Gives the name and the distance in rounded hundredths, so that a single string comparison
	// checks both: 4.5 becomes "450".
	const auto hit = [&](const Vec3& origin, const Vec3& direction, LayerMask mask) -> std::string {
		const auto found = physics.Cast({ origin, direction }, mask);
		return found ? found->Hit().Name() + " " + std::to_string(static_cast<int>(std::round(found->distance * 100)))
					 : "nothing";
	};
	EXPECT_EQ(hit({ 0, 0, 0 }, kForward, kAllLayers), "capsule 450");
	EXPECT_EQ(hit({ 0, 0, 0 }, kForward * 7.0f, MaskOf(eLayer::Player, eLayer::UI)), "box 900");
	EXPECT_EQ(hit({ 0, 0, 0 }, kForward, MaskOf(eLayer::Default)), "far 99990000");
	// The round end is centred at y = 0.5 with radius 0.5. At y = 0.9 the ray is 0.4 off that
	// centre, so it enters sqrt(0.25 - 0.16) = 0.3 before z = 5, at 4.7.
	EXPECT_EQ(hit({ 0, 0.9f, 0 }, kForward, MaskOf(eLayer::Enemy)), "capsule 470") << "the round end";
	EXPECT_EQ(hit({ 0, 1.01f, 0 }, kForward, MaskOf(eLayer::Enemy)), "nothing");
	EXPECT_EQ(hit({ 0, 0, 5 }, kForward, MaskOf(eLayer::Enemy)), "nothing") << "from inside";
	EXPECT_EQ(hit({ 0, 10, 5 }, -kUp, MaskOf(eLayer::Enemy)), "capsule 900");
	EXPECT_EQ(physics.CastAll({ { 0, 0, 0 }, kForward }).size(), 3u);
	// Turned by 45 degrees, the box points an edge at the ray, sqrt(2) = 1.414 before its centre:
	// 10 - 1.414 = 8.586. Twice the scale makes it 10 - 2.828 = 7.172.
	box.SetLocalEuler({ 0, 45, 0 });
	EXPECT_EQ(hit({ 0, 0, 0 }, kForward, MaskOf(eLayer::Player)), "box 859") << "its edge points here";
	box.SetLocalScale(Vec3(2));
	EXPECT_EQ(hit({ 0, 0, 0 }, kForward, MaskOf(eLayer::Player)), "box 717");
	box.SetLocalScale({ 0, 1, 1 });
	EXPECT_EQ(hit({ 30, 0, 0 }, kForward, MaskOf(eLayer::Player)), "nothing") << "a card seen from its edge covers nothing else";
	box.SetLocalScale(Vec3(1));
	box.Find<BoxCollider>()->SetEnabled(false);
	EXPECT_EQ(hit({ 0, 0, 0 }, kForward, MaskOf(eLayer::Player)), "nothing");
}

/// The wall of a capsule and the overlap of shapes against the plain definition: points within a distance of a line.
TEST(Physics, CapsulesAgreeWithTheirDefinition)
{
	World world;
	Random random(7);
	const auto anywhere = [&](float size) {
		return Vec3(random.Float(-size, size), random.Float(-size, size), random.Float(-size, size));
	};
	CapsuleCollider& capsule = world.Create("capsule").Add<CapsuleCollider>();
	int hits = 0;
	for (int i = 0; i < 60; ++i)
	{
		capsule.Owner().SetLocalPose(anywhere(2), FromEuler(anywhere(180)), Vec3(1.5f));
		capsule.radius = random.Float(0.1f, 1);
		capsule.height = random.Float(0, 5);
		// Half the line inside the capsule, in world units: half the height at scale 1.5 is 0.75 *
		// height, less the scaled radius. A capsule lower than its two round ends gets 0 and
		// becomes a sphere.
		const Vec3 along = capsule.Owner().Up() * std::max(capsule.height * 0.75f - capsule.radius * 1.5f, 0.0f);
		const auto distance = [&](const Vec3& point) {
			float least = 1e9f;
			for (int k = -100; k <= 100; ++k)
				least = std::min(least, glm::length(point - capsule.Owner().Position() - along * (static_cast<float>(k) / 100)));
			return least - capsule.radius * 1.5f;
		};
		// Starts 20 from the middle, well outside: the centre is at most about 3.5 away from it
		// and the capsule reaches no more than 3.75 further.
		const Ray ray{ Normalized(anywhere(1)) * 20.0f, {} };
		const Ray aimed{ ray.origin, anywhere(2) - ray.origin };
		// Walks along the ray in steps of 0.02 until a point lies inside. A grazing hit may fall
		// between two steps, so a hit found by Cast alone is accepted if its point lies on the
		// surface, but one found by the walk alone is a failure.
		float expected = -1;
		for (float t = 0; t < 40 && expected < 0; t += 0.02f)
			if (distance(aimed.origin + Normalized(aimed.direction) * t) < 0)
				expected = t;
		const auto found = world.Get<Physics>().Cast(aimed);
		if (found && expected >= 0)
		{
			EXPECT_NEAR(found->distance, expected, 0.05f);
			++hits;
		}
		else if (found)
			EXPECT_NEAR(distance(found->point), 0, 0.01f);
		else
			EXPECT_LT(expected, 0);
	}
	// Keeps the test from passing when hardly any ray hits.
	EXPECT_GT(hits, 10);
}

class Trap : public Component
{
public:
	std::string seen;

private:
	void OnTriggerEnter(Collider& other) override { seen += other.Owner().Tag() + ":" + other.Owner().Name() + " "; }
};

TEST(Physics, TriggersTellWhoEnters)
{
	World world;
	Object& trap = world.Create("trap");
	trap.Add<BoxCollider>().isTrigger = true;
	Trap& seen = trap.Add<Trap>();
	// Shares its place with the trap, but neither of the two has a KinematicBody, so no entry is
	// reported.
	Object& still = world.Create("still");
	still.Add<BoxCollider>();
	Object& walker = world.Create("walker");
	walker.SetTag("Player");
	walker.Add<KinematicBody>();
	walker.Add<CapsuleCollider>();
	walker.SetLocalPosition({ 5, 0, 0 });
	Step(world, 0.1f);
	EXPECT_EQ(seen.seen, "") << "two that stand still do not meet";
	// Five positions but two entries: one on the way from 1.01 to 0.8, and another at -0.9 after
	// leaving at 3.
	for (const float x : { 1.01f, 0.9f, 0.8f, 3.0f, -0.9f })
	{
		walker.SetLocalPosition({ x, 0, 0 });
		Step(world, 0.06f);
	}
	EXPECT_EQ(seen.seen, "Player:walker Player:walker ") << "once each time it comes in";
	// Switching the collider off and on forgets who is inside, so the walker counts as entering
	// again without having moved.
	trap.Find<BoxCollider>()->SetEnabled(false);
	trap.Find<BoxCollider>()->SetEnabled(true);
	Step(world, 0.02f);
	EXPECT_EQ(seen.seen, "Player:walker Player:walker Player:walker ");
}

class TestManager : public MonoSingleton<TestManager>
{
	COMPONENT(TestManager)

public:
	int value = 0;

protected:
	void OnCreated() override
	{
		// Comes first, because IsDuplicate is asked right after it. A duplicate must not be kept
		// across scenes.
		MonoSingleton::OnCreated();
		if (!IsDuplicate())
			KeepAcrossScenes();
	}
};

TEST(Singletons, AreFoundOrMadeAndLiveOn)
{
	// The second round shows that a new World starts without the instance of the previous one.
	for (int round = 0; round < 2; ++round)
	{
		World world;
		EXPECT_EQ(TestManager::Find(), nullptr);
		TestManager& manager = TestManager::Instance();
		EXPECT_EQ(manager.Owner().Name(), "TestManager");
		manager.value = 5;
		// A second manager is a duplicate: its whole object is gone after the next step, which the
		// Ref shows by turning false.
		const Ref<Object> second = world.Create("second");
		second->Add<TestManager>();
		world.Step(0.02f);
		EXPECT_FALSE(second);
		world.OpenScene("next");
		EXPECT_EQ(&TestManager::Instance(), &manager);
		manager.Owner().DestroyNow();
		EXPECT_EQ(TestManager::Instance().value, 0);
	}
}
