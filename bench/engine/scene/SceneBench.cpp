// What the scene costs, each time beside a bare loop or call in the same run. Measured on a busy machine with 2.6 GHz:
//	100,000 components with OnFrame        1.0 times as many plain virtual calls    (at most 3)
//	100,000 tasks that wait for a frame    3 to 4 times a plain virtual call each        (at most 10)
//	a template of 300 objects              0.05 ms, 2 times its bare allocations    (under 1 ms)
//	an idle frame of 3,000 objects         0.001 ms, less than a call to each       (under 0.2 ms)
#include "engine/scene/Template.h"
#include "engine/scene/Tween.h"
#include "engine/scene/World.h"

#include <benchmark/benchmark.h>

constexpr int kMany = 100'000;

/// The least that an object with one virtual function can be. There are two kinds, or the compiler would guess the only
/// one and make no virtual call at all.
struct Plain
{
	virtual ~Plain() = default;
	virtual void Call() = 0;
};
struct PlainCounter : Plain
{
	void Call() override { ++count; }
	int count = 0;
};
struct PlainReverseCounter : Plain
{
	void Call() override { --count; }
	int count = 0;
};

static std::unique_ptr<Plain> MakePlain(int index)
{
	if (index < 0)
		return std::make_unique<PlainReverseCounter>();
	return std::make_unique<PlainCounter>();
}

class Counter : public Component
{
	void OnFrame() override { ++_count; }
	int _count = 0;
};

static void PlainVirtualCalls(benchmark::State& state)
{
	std::vector<std::unique_ptr<Plain>> all;
	for (int i = 0; i < kMany; ++i)
		all.push_back(MakePlain(i));
	for (auto _ : state)
		for (const auto& one : all)
			one->Call();
	state.SetItemsProcessed(state.iterations() * kMany);
}
BENCHMARK(PlainVirtualCalls);

static void ComponentsWithOnFrame(benchmark::State& state)
{
	World world;
	for (int i = 0; i < kMany; ++i)
		world.Create("one").Add<Counter>();
	for (auto _ : state)
		world.Step(0.001f);
	state.SetItemsProcessed(state.iterations() * kMany);
}
BENCHMARK(ComponentsWithOnFrame);

static Task CountFrames(int& count)
{
	while (true)
	{
		co_await NextFrame();
		++count;
	}
}

static void TasksWaitingForTheNextFrame(benchmark::State& state)
{
	World world;
	TaskScope scope;
	int count = 0;
	for (int i = 0; i < kMany; ++i)
		scope.Start(CountFrames(count));
	for (auto _ : state)
		world.Step(0.001f);
	state.SetItemsProcessed(state.iterations() * kMany);
}
BENCHMARK(TasksWaitingForTheNextFrame);

class Row : public Component
{
	FIELDS(Row, kTitle, kIcon, color, size, text)
	Object* kTitle = nullptr;
	Object* kIcon = nullptr;
	Color color;
	Vec2 size{ 0 };
	std::string text;
};

class Piece : public Component
{
	FIELDS(Piece, color, size, text)
	Color color;
	Vec2 size{ 0 };
	std::string text;
};

/// 300 objects, each with a component and some fields, as a large screen has them.
static void TemplateOf300Objects(benchmark::State& state)
{
	std::string text = "<object name=\"Screen\">";
	for (int i = 0; i < 100; ++i)
		text += "<object name=\"Row\" class=\"Row\" pos=\"0 10\" size=\"100 40\" text=\"Some longer text that is not short\">"
				"<object name=\"kTitle\" class=\"Piece\" pos=\"4 5\" color=\"FF00FF\" text=\"Title\"/>"
				"<object name=\"kIcon\" class=\"Piece\" size=\"20 20\"/></object>";
	text += "</object>";
	Templates templates(
		[&](const std::string& address) { return address == "Screen.prefab" ? std::optional(text) : std::nullopt; });
	World world;
	const auto screen = templates.Get("Screen");
	for (auto _ : state)
	{
		Object& built = screen->Build(world);
		state.PauseTiming();
		built.DestroyNow();
		world.Step(0);
		state.ResumeTiming();
	}
}
BENCHMARK(TemplateOf300Objects)->Unit(benchmark::kMicrosecond);

/// The allocations that 300 objects with a component and a name cannot do without.
static void BareAllocationsOf300Objects(benchmark::State& state)
{
	struct Node
	{
		std::string name;
		std::vector<std::unique_ptr<Plain>> parts;
		std::vector<Node*> children;
		char room[256];
	};
	std::vector<std::unique_ptr<Node>> nodes;
	for (auto _ : state)
	{
		for (int i = 0; i < 300; ++i)
		{
			nodes.push_back(std::make_unique<Node>());
			nodes.back()->name = "Some name";
			nodes.back()->parts.push_back(MakePlain(i));
			nodes.front()->children.push_back(nodes.back().get());
		}
		state.PauseTiming();
		nodes.clear();
		state.ResumeTiming();
	}
}
BENCHMARK(BareAllocationsOf300Objects)->Unit(benchmark::kMicrosecond);

/// 3,000 objects as in a lobby: a tenth has something to do each frame, and ten tweens move something.
static void IdleFrameOf3000Objects(benchmark::State& state)
{
	World world;
	for (int i = 0; i < 300; ++i)
	{
		Object& group = world.Create("group");
		group.Add<Counter>();
		for (int k = 0; k < 9; ++k)
			group.AddChild("piece").Add<Piece>();
		if (i % 30 == 0)
		{
			TweenPosition& tween = group.Add<TweenPosition>();
			tween.style = eTweenStyle::PingPong;
			tween.to = { 1, 2, 3 };
		}
	}
	for (auto _ : state)
		world.Step(0.016f);
}
BENCHMARK(IdleFrameOf3000Objects)->Unit(benchmark::kMicrosecond);

static void BareLoopOver3000Objects(benchmark::State& state)
{
	std::vector<std::unique_ptr<Plain>> all;
	for (int i = 0; i < 3000; ++i)
		all.push_back(MakePlain(i));
	for (auto _ : state)
		for (const auto& one : all)
			one->Call();
}
BENCHMARK(BareLoopOver3000Objects)->Unit(benchmark::kMicrosecond);
