// Everything that may happen inside a hook, task, timer, tween or call does happen here, at random places: destroying,
// switching, re-parenting, cloning, changing the scene. The sanitizers watch the memory, the checks below the hooks.
#include "engine/core/Random.h"
#include "engine/scene/Physics.h"
#include "engine/scene/Template.h"
#include "engine/scene/Timers.h"
#include "engine/scene/Tween.h"
#include "tests/support/Errors.h"

#include <gtest/gtest.h>

// Holds the dice, the budget and what has been made so far for one run. Act picks an object and
// does something to it; that call may run hooks, tasks or timers, and those call Act again. The
// first broken rule is kept in broken and ends the run. All choices come from random, which is
// seeded with the number that a failure reports.
class Chaos
{
public:
	explicit Chaos(int seed) : random(static_cast<std::uint64_t>(seed)), throws(seed % 200 == 0) {}

	/// Does something random to somebody, now and then.
	void Act();
	Object* Pick();
	void Remember(Object& object);
	Task Wander(int depth);

	Random random;
	bool throws; // each error is logged: not in every run
	std::vector<Ref<Object>> objects;
	std::vector<TaskHandle> handles;
	std::vector<int> timers;
	int depth = 0;
	int left = 0;       // actions in this frame
	std::string broken; // the first rule that did not hold
	World world;        // goes first: its hooks still use the rest

	inline static Chaos* current = nullptr;
};

/// Acts in each of its hooks, and notices hooks that come at the wrong time.
class Imp : public Component
{
public:
	FIELDS(Imp, friend_, calls)
	OPERATIONS(Imp, Poke)
	Component* friend_ = nullptr;
	CallList calls;
	TaskSlot slot;

	void Poke(int) { Act(true, "Poke"); }

private:
	// The hooks work out fine and change their flags before they call this, since chaos.Act may
	// run further hooks of the same Imp or tear it down. For the same reason nothing touches the
	// Imp after that call.
	void Act(bool fine, const char* hook)
	{
		Chaos& chaos = *Chaos::current;
		if (!fine && chaos.broken.empty())
			chaos.broken = std::string(hook) + ": created " + std::to_string(_created) + " active " + std::to_string(_active) +
				" gone " + std::to_string(_gone);
		chaos.Act();
	}

	void OnCloned(const Component&) override { Act(!_created, "OnCloned"); }
	void OnLoaded() override { Act(!_created, "OnLoaded"); }
	void OnCreated() override
	{
		const bool fine = !_created && !_gone;
		_created = true;
		Act(fine, "OnCreated");
	}
	void OnActivated() override
	{
		const bool fine = _created && !_active && !_gone;
		_active = true;
		Act(fine, "OnActivated");
	}
	void OnSceneStart() override
	{
		const bool fine = _active && !_started;
		_started = true;
		Act(fine, "OnSceneStart");
	}
	// OnFrame and OnFixedStep have to wait for OnSceneStart; OnLateFrame, OnMoved and
	// OnTriggerEnter ask only for an active Imp.
	void OnFrame() override { Act(_active && _started, "OnFrame"); }
	void OnFixedStep() override { Act(_active && _started, "OnFixedStep"); }
	void OnLateFrame() override { Act(_active, "OnLateFrame"); }
	void OnMoved() override { Act(_active, "OnMoved"); }
	void OnTriggerEnter(Collider&) override { Act(_active, "OnTriggerEnter"); }
	void OnDeactivated() override
	{
		const bool fine = _active;
		_active = false;
		Act(fine, "OnDeactivated");
	}
	void OnTeardown() override
	{
		const bool fine = _created && !_active && !_gone;
		_gone = true;
		Act(fine, "OnTeardown");
	}
	void OnAppPause(bool) override { Act(!_gone, "OnAppPause"); }

	bool _created = false;
	bool _active = false;
	bool _started = false;
	bool _gone = false;
};

// One prefab for all runs: two Imps on the root, a child whose friend_ points back at the root,
// and a child that is switched off, so its Imp has to wait for its hooks. Other addresses have no
// text.
static Templates& SomeTemplates()
{
	static Templates templates([](const std::string& address) -> std::optional<std::string> {
		if (address != "Imps.prefab")
			return std::nullopt;
		return R"xml(<object name="Imps" class="Imp Imp" calls="Poke(1); Poke(2)"><object name="a" class="Imp" friend_="Imps" calls="Poke"/><object name="b" active="false" class="Imp"/></object>)xml";
	});
	return templates;
}

// Tries at most five times. A dead entry is overwritten by the last one and popped, which is cheap
// but does not keep the order. Null means that nothing living was found: Act then makes a new
// object, and SetParent takes it as no parent.
Object* Chaos::Pick()
{
	for (int tries = 0; tries < 5 && !objects.empty(); ++tries)
	{
		const std::size_t index = static_cast<std::size_t>(random.Range(0, static_cast<int>(objects.size())));
		if (Object* object = objects[index].Get())
			return object;
		objects[index] = objects.back();
		objects.pop_back();
	}
	return nullptr;
}

void Chaos::Remember(Object& object)
{
	object.Visit([&](Object& one) {
		objects.emplace_back(one);
		return true;
	});
}

// Runs one to three rounds of acting and waiting. Tasks may wait for further tasks of this kind,
// and level ends that nesting at 3. The world may have changed completely after each wait, so no
// object is held across it.
Task Chaos::Wander(int level)
{
	Chaos& self = *this;
	for (int i = self.random.Range(1, 4); i > 0; --i)
	{
		self.Act();
		switch (self.random.Range(0, 10))
		{
		case 0:
			co_await NextFrame();
			break;
		case 1:
			co_await Seconds(self.random.Float(0, 0.1f));
			break;
		case 2:
			co_await RealSeconds(0.01f);
			break;
		case 3:
			co_await FixedStep();
			break;
		case 4:
			co_await EndOfFrame();
			break;
		case 5:
			// The condition acts as well, so it may even stop the task that is waiting for it.
			co_await Until([&self] {
				self.Act();
				return self.random.Range(0, 3) == 0;
			});
			break;
		case 6:
			if (level < 3)
				co_await self.Wander(level + 1);
			break;
		case 7:
			if (level < 3)
			{
				std::vector<Task> tasks;
				tasks.push_back(self.Wander(level + 1));
				tasks.push_back(self.Wander(level + 1));
				co_await All(std::move(tasks));
			}
			break;
		case 8:
			if (level < 3)
				co_await First(self.Wander(level + 1), Seconds(0.03f), self.Wander(level + 1));
			break;
		case 9:
			if (!self.handles.empty())
			{
				// A copy, since handles may grow and move its elements while this waits. The task
				// waited for may be finished, stopped or this very one.
				const TaskHandle other =
					self.handles[static_cast<std::size_t>(self.random.Range(0, static_cast<int>(self.handles.size())))];
				co_await other;
			}
			break;
		}
	}
	if (self.throws && self.random.Range(0, 10) == 0)
		throw std::runtime_error("on purpose");
}

void Chaos::Act()
{
	// Bounds what would otherwise feed itself, as an action runs hooks and these act again. At
	// most thirteen acting calls are nested, since a depth of 12 still passes, and left limits the
	// actions of a frame. Of the calls that remain, about one in three does nothing.
	if (left <= 0 || depth > 12 || random.Range(0, 3) == 0)
		return;
	--left;
	++depth;
	// Lowers depth on each way out, the early return and exceptions included.
	struct Leave
	{
		int& depth;
		~Leave() { --depth; }
	} leave{ depth };

	Object* object = Pick();
	// With few entries left it makes an object instead, so a run does not die out.
	if (object == nullptr || objects.size() < 4)
	{
		Object& made = world.Create("new");
		made.Add<Imp>();
		Remember(made);
		return;
	}
	// Clones copy whole trees; without this bound their number could multiply.
	const bool isCrowded = objects.size() > 60;
	Component* component = object->Components().empty()
		? nullptr
		: object->Components()[static_cast<std::size_t>(random.Range(0, static_cast<int>(object->Components().size())))].get();
	Imp* imp = object->Find<Imp>();
	switch (random.Range(0, 32))
	{
	case 0:
		object->DestroyNow();
		break;
	case 1:
		object->Destroy();
		break;
	case 2:
	case 3:
	case 4:
		object->SetActive(!object->IsActiveSelf());
		break;
	case 5:
	case 6:
		// Pick may give null, the object itself or one of its descendants, and the call has to
		// cope with each.
		object->SetParent(Pick());
		break;
	case 7:
		object->SetParentLocally(Pick());
		break;
	case 8:
		if (!isCrowded)
			Remember(object->Clone(random.Range(0, 2) == 0 ? Pick() : nullptr));
		break;
	case 9:
		if (!isCrowded)
			Remember(SomeTemplates().Create("Imps", world, Pick()));
		break;
	case 10:
		if (random.Range(0, 10) == 0)
			world.OpenScene("next");
		break;
	case 11:
		if (random.Range(0, 5) == 0)
			Remember(world.AddScene("more"));
		break;
	case 12:
		object->Add<Imp>();
		break;
	case 13:
		if (component != nullptr)
			object->Remove(*component);
		break;
	case 14:
	case 15:
		if (component != nullptr)
			component->SetEnabled(!component->IsEnabled());
		break;
	case 16:
		if (component != nullptr)
			handles.push_back(component->StartTask(Wander(0)));
		break;
	case 17:
		if (component != nullptr)
			handles.push_back(component->StartRoutine(Wander(0)));
		break;
	case 18:
		if (imp != nullptr)
			handles.push_back(imp->slot.Start(Wander(0)));
		break;
	case 19:
		if (!handles.empty())
			handles[static_cast<std::size_t>(random.Range(0, static_cast<int>(handles.size())))].Stop();
		break;
	case 20:
		if (component != nullptr)
			component->StopRoutines();
		break;
	case 21:
		// The callback can hold this because the world, with its timers, is destroyed before the
		// other members.
		timers.push_back(world.Get<Timers>().Add(
			random.Float(0, 0.05f), [this] { Act(); }, random.Range(0, 3)));
		break;
	case 22:
		if (component != nullptr)
			world.Get<Timers>().CallLater(*component, 0.03f, [this] { Act(); });
		break;
	case 23:
		if (!timers.empty())
			world.Get<Timers>().Remove(timers[static_cast<std::size_t>(random.Range(0, static_cast<int>(timers.size())))]);
		break;
	case 24:
	{
		TweenPosition& tween = TweenPosition::Begin(*object, random.Float(0, 0.1f), { random.Float(-2, 2), 0, 0 });
		tween.style = static_cast<eTweenStyle>(random.Range(0, 3));
		if (random.Range(0, 2) == 0)
			tween.finished.Add([this] { Act(); });
		else
			tween.finished.Set([this] { Act(); });
		break;
	}
	case 25:
		RestartTweens(*object);
		break;
	case 26:
		world.Get<Tweens>().Run(*object, 0.05f, eEasing::EaseInBack, [this](float) { Act(); });
		break;
	case 27:
		object->Add<BoxCollider>().isTrigger = random.Range(0, 2) == 0;
		break;
	case 28:
		object->GetOrAdd<KinematicBody>();
		break;
	case 29:
		object->SetPosition({ random.Float(-2, 2), random.Float(-2, 2), 0 });
		break;
	case 30:
		if (imp != nullptr)
		{
			// The list may be running already: Poke acts, and can come back here for the same Imp
			// and add to it.
			if (random.Range(0, 2) == 0)
				imp->calls.Add(*imp, "Poke", 3);
			imp->calls.Run(*imp, 1);
		}
		break;
	case 31:
		object->SetSiblingIndex(static_cast<std::size_t>(random.Range(0, 4)));
		break;
	}
	if (throws && random.Range(0, 60) == 0)
		throw std::runtime_error("on purpose");
}

TEST(Fuzz, AnythingMayHappenInsideAnything)
{
	AllowErrors("on purpose");
	constexpr int runs = 2000;
	for (int seed = 1; seed <= runs; ++seed)
	{
		{
			Chaos chaos(seed);
			Chaos::current = &chaos;
			for (int frame = 0; frame < 12 && chaos.broken.empty(); ++frame)
			{
				chaos.left = 60;
				// Catches only the errors of the direct calls. Step stands outside, so an error
				// that escaped from it would fail the test.
				try
				{
					for (int i = 0; i < 5; ++i)
						chaos.Act();
				}
				catch (const std::runtime_error&)
				{
				}
				chaos.world.Step(chaos.random.Float(0, 0.05f));
				// Not lifted again, so the last five steps and the teardown come after the pause.
				if (frame == 6)
					chaos.world.Pause(true);
			}
			// Refilled for the hooks that run while the world is torn down.
			chaos.left = 60;
			const std::string broken = chaos.broken;
			if (!broken.empty())
				FAIL() << "seed " << seed << ": a hook came at the wrong time: " << broken;
		}
	}
}
