// What the screens cost by themselves: one whole frame of a world that holds nothing but widgets, and no graphics card.
//
//	StillScreen          500 widgets, 100 of them texts: below 0.3 ms
//	ScrollList/n         a list of n rows runs past: n must not matter
//	NewLanguage          a page of 300 characters that nobody has seen yet: "longest" frame below 20 ms

#include "engine/core/Text.h"
#include "engine/render/Renderer.h"
#include "engine/widget/Button.h"
#include "engine/widget/Carousel.h"
#include "engine/widget/Label.h"
#include "engine/widget/UIKit.h"
#include "engine/widget/UIRoot.h"

#include <benchmark/benchmark.h>

#include <chrono>

struct Screen
{
	World world;
	UIRoot& root = UIRoot::Make(world);

	template <class T>
	T& Add(Object& parent, Vec2 place, int width, int height)
	{
		Object& object = parent.AddChild("Widget");
		object.SetLocalPosition({ place, 0 });
		T& widget = object.Add<T>();
		widget.SetSize(width, height);
		return widget;
	}
	/// A frame, a button with a text, and two pictures.
	void AddRow(Object& parent, Vec2 place, int index)
	{
		Picture& frame = Add<Picture>(parent, place, 120, 60);
		frame.SetTexture(Texture::White());
		frame.Owner().Add<Button>();
		for (const float x : { -40.0f, 0.0f, 40.0f })
			Add<Picture>(frame.Owner(), { x, 10 }, 30, 30).SetTexture(Texture::White());
		Add<Label>(frame.Owner(), { 0, -18 }, 110, 24).SetText("Item " + std::to_string(index));
	}
	/// With a mouse over it, which must be told what it points at.
	void Settle()
	{
		world.Get<UIEvents>();
		for (int x = 600; x < 640; ++x)
		{
			world.Get<Input>().Move(Input::kHover, { x, 360 });
			world.Step(0.016f);
		}
		for (int i = 0; i < 30; ++i)
			world.Step(0.016f);
	}
};

static void StillScreen(benchmark::State& state)
{
	Screen screen;
	for (int i = 0; i < 100; ++i)
		screen.AddRow(screen.root.Owner(), { (i % 10) * 125 - 560, (i / 10) * 65 - 300 }, i);
	screen.Settle();
	for (auto _ : state)
		screen.world.Step(0.016f);
}
BENCHMARK(StillScreen)->Unit(benchmark::kMicrosecond);

static void OneChangingNumber(benchmark::State& state)
{
	Screen screen;
	for (int i = 0; i < 100; ++i)
		screen.AddRow(screen.root.Owner(), { (i % 10) * 125 - 560, (i / 10) * 65 - 300 }, i);
	Label& label = screen.Add<Label>(screen.root.Owner(), { 0, 340 }, 200, 30);
	screen.Settle();
	for (int i = 0; auto _ : state)
	{
		label.SetText(std::to_string(++i));
		screen.world.Step(0.016f);
	}
}
BENCHMARK(OneChangingNumber)->Unit(benchmark::kMicrosecond);

static void ScrollList(benchmark::State& state)
{
	Screen screen;
	Object& list = screen.root.Owner().AddChild("List");
	Panel& panel = list.Add<Panel>();
	panel.SetClipping(eClipping::Hard);
	panel.SetBaseClipRegion({ 0, 0, 400, 600 });
	list.Add<ScrollView>();
	Object& content = list.AddChild("Content");
	WrapContent& rows = content.Add<WrapContent>();
	rows.itemSize = 65;
	rows.last = static_cast<int>(state.range(0)) - 1;
	rows.fill = [](Object& row, int index) { row.FindInTree<Label>()->SetText("Item " + std::to_string(index)); };
	for (int i = 0; i < 12; ++i)
		screen.AddRow(content, { 0, 0 }, i);
	screen.Settle();
	const float length = static_cast<float>(state.range(0)) * 65 - 700;
	float place = 0;
	for (auto _ : state)
	{
		place = std::fmod(place + 9, length);
		panel.ScrollTo({ 0, place });
		screen.world.Step(0.016f);
	}
}
BENCHMARK(ScrollList)->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);

static void NewLanguage(benchmark::State& state)
{
	double longest = 0;
	for (auto _ : state)
	{
		Screen screen;
		Label& label = screen.Add<Label>(screen.root.Owner(), { 0, 0 }, 1200, 700);
		label.SetText("Start");
		screen.Settle();
		std::string page;
		for (char32_t c = 0x4e00; c < 0x4e00 + 300; ++c)
			AppendCharacter(page, c);
		screen.world.Get<UIKit>().SetLanguage("zh-Hans");
		label.SetText(page);
		for (int i = 0; i < 12; ++i)
		{
			const auto start = std::chrono::steady_clock::now();
			screen.world.Step(0.016f);
			longest =
				std::max(longest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
		}
	}
	state.counters["longest_ms"] = longest;
}
BENCHMARK(NewLanguage)->Unit(benchmark::kMillisecond)->Iterations(5);
