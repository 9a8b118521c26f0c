// A scene of a few hundred objects runs for 10,000 frames by hand, twice, and both times the same things happen.
#include "engine/core/Random.h"
#include "engine/scene/Physics.h"
#include "engine/scene/Singleton.h"
#include "engine/scene/Timers.h"
#include "engine/scene/Tween.h"

#include <gtest/gtest.h>

#include <cstring>

/// Everything that happens, as one number that changes with each event, and a count of them.
struct Happenings
{
	std::uint64_t sum = 14695981039346656037u;
	std::uint64_t count = 0;

	// Xor followed by a multiplication makes the sum depend on the order, so the same events
	// swapped give another number. The float goes in by its exact bits, so even the smallest
	// difference shows. Overflow wraps, as unsigned numbers do.
	void Note(std::string_view what, float value)
	{
		std::uint32_t bits = 0;
		std::memcpy(&bits, &value, sizeof bits);
		for (const char letter : what)
			sum = (sum ^ static_cast<unsigned char>(letter)) * 1099511628211u;
		sum = (sum ^ bits) * 1099511628211u;
		++count;
	}
	friend bool operator==(const Happenings&, const Happenings&) = default;
};

/// Wanders between random places, rests, meets others and multiplies now and then.
class Wanderer : public Component
{
	FIELDS(Wanderer, speed)

public:
	float speed = 1;

	// Set by RunScene before the world exists. Both are destroyed after the world, so hooks that
	// run in its destruction can still use them.
	inline static Happenings* happenings;
	inline static Random* random;

private:
	void Note(const char* what) { happenings->Note(Owner().Name() + what, Owner().Position().x); }
	// Braces are evaluated from left to right, which settles the order of the two draws.
	Vec3 Anywhere() { return { random->Float(-30, 30), 0, random->Float(-30, 30) }; }

	void OnActivated() override
	{
		Note("activated");
		StartRoutine(Wander());
	}
	void OnFixedStep() override
	{
		if (speed > 4)
			Owner().SetLocalEuler({ 0, Owner().LocalEuler().y + speed, 0 });
	}
	void OnTriggerEnter(Collider& other) override
	{
		Note("met");
		happenings->Note(other.Owner().Name(), other.Owner().Position().z);
	}
	void OnDeactivated() override { Note("deactivated"); }

	Task Wander()
	{
		while (true)
		{
			const TaskHandle way =
				GetWorld().Get<Tweens>().MoveTo(Owner(), Anywhere(), random->Float(0.2f, 3), eEasing::EaseInOutSine);
			// First gives the index of the winner, and 1 means that the two seconds ran out. A
			// move of 2.5 seconds is stopped then, one of 1.5 ends by itself.
			if (co_await First(AwaitEnd(way), Seconds(2)) == 1)
				way.Stop();
			Note("arrived");
			co_await Seconds(random->Float(0, 1));
			co_await Until([this] { return random->IntInclusive(0, 5) == 0; });
		}
	}
	static Task AwaitEnd(TaskHandle way) { co_await way; }
};

// All draws come from one Random, so a single hook out of turn shifts the draws after it, and the
// sums part.
static Happenings RunScene()
{
	Happenings happenings;
	Random random(2024);
	Wanderer::happenings = &happenings;
	Wanderer::random = &random;

	World world;
	for (int i = 0; i < 100; ++i)
	{
		Object& still = world.Create("post" + std::to_string(i));
		// A grid of ten by ten, six apart, from -30 to 24: post 37 stands at x 12, z -12.
		still.SetLocalPosition({ static_cast<float>(i % 10) * 6 - 30, 0, static_cast<float>(i / 10) * 6 - 30 });
		still.Add<BoxCollider>().isTrigger = true;
		if (i % 5 != 0)
			continue;
		TweenScale& tween = still.Add<TweenScale>();
		tween.to = Vec3(random.Float(1, 2));
		tween.style = eTweenStyle::PingPong;
	}
	for (int i = 0; i < 20; ++i)
	{
		Object& group = world.Create("group" + std::to_string(i));
		for (int k = 0; k < 7; ++k)
		{
			Object& one = group.AddChild("one" + std::to_string(k));
			one.Add<Wanderer>().speed = random.Float(0, 5);
			if (k > 1)
				continue;
			one.Add<KinematicBody>();
			one.Add<CapsuleCollider>();
		}
	}
	Timers& timers = world.Get<Timers>();
	timers.Add(1.5f, [&] {
		Object* group = world.Find("group" + std::to_string(random.IntInclusive(0, 19)));
		if (group == nullptr)
			return;
		Object& copy = group->Clone();
		// Otherwise the clone would be called something like "group7(Clone)", and a later Find
		// would miss it.
		copy.SetName(group->Name());
		group->Destroy();
	});
	timers.Add(
		0.7f,
		[&] {
			const std::vector<Wanderer*> all = world.FindAll<Wanderer>(true);
			// Picked by index, so FindAll has to list them in the same order in both runs.
			Object& one = all[static_cast<std::size_t>(random.Range(0, static_cast<int>(all.size())))]->Owner();
			one.SetActive(!one.IsActiveSelf());
		},
		0, eClock::Real);

	for (int frame = 0; frame < 10'000; ++frame)
	{
		// Normal speed for frames 0 to 999, 2.4 for the next two thousand, then the same again.
		if (frame % 1000 == 0)
			world.SetTimeScale(frame % 3000 == 0 ? 1 : 2.4f);
		world.Step(frame % 7 == 0 ? 0.033f : 0.016f);
		if (frame % 10 != 0)
			continue;
		const auto hit = world.Get<Physics>().Cast({ { -50, 0, random.Float(-30, 30) }, kRight });
		happenings.Note(hit ? hit->Hit().Name() : "nothing", hit ? hit->distance : 0);
	}
	return happenings;
}

TEST(Replay, TenThousandFramesGiveTheSameTraceTwice)
{
	const Happenings first = RunScene();
	// Other addresses the second time: an order that hangs on them would show.
	std::vector<std::unique_ptr<char[]>> between;
	for (std::size_t i = 0; i < 1000; ++i)
		between.push_back(std::make_unique<char[]>(i % 300 + 1));
	EXPECT_EQ(RunScene(), first);
	// Two runs in which nothing happens would be equal as well.
	EXPECT_GT(first.count, 30'000u);
}
