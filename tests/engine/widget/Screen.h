#pragma once

#include "engine/asset/Assets.h"
#include "engine/device/Window.h"
#include "engine/render/OgreRenderer.h"
#include "engine/scene/Template.h"
#include "engine/widget/UIEvents.h"
#include "engine/widget/UIKit.h"
#include "engine/widget/UIRoot.h"

#include <gtest/gtest.h>

#include <filesystem>

/// A world with one screen, the game's theme and a clock that the test moves. With a window it is really drawn.
struct Screen
{
	World world;
	Renderer& renderer;
	UIKit& kit = world.Get<UIKit>();
	UIRoot& root = UIRoot::Make(world);
	UIEvents& events = world.Get<UIEvents>();
	Input& input = world.Get<Input>();
	Assets assets{ world, { .packaged = DRAVIX_BUILD_DIR "/game/packaged" } };
	Templates templates{ [this](const std::string& address) { return assets.ReadFile(address); } };

	explicit Screen(const Window* window = nullptr) : renderer(MakeRenderer(world, window))
	{
		assets.Initialize();
		kit.SetContent([this](std::string_view path) { return assets.ReadBytes(path); });
	}

	void Run(float seconds)
	{
		for (float time = 0; time < seconds; time += 1.0f / 60)
			world.Step(1.0f / 60);
	}
	void Shoot(const std::string& name)
	{
		const std::string folder = DRAVIX_SOURCE_DIR "/build/shots";
		std::filesystem::create_directories(folder);
		EXPECT_TRUE(renderer.SaveScreenshot(folder + "/widgets-" + name + ".png"));
	}

	/// A widget of a class on a new object.
	template <class T>
	T& Add(const char* name, Vec2 position, int width, int height, Object* parent = nullptr)
	{
		Object& object = (parent != nullptr ? *parent : root.Owner()).AddChild(name);
		object.SetLocalPosition({ position, 0 });
		T& widget = object.Add<T>();
		widget.SetSize(width, height);
		return widget;
	}
	static Renderer& MakeRenderer(World& world, const Window* window)
	{
		if (window != nullptr)
			world.Put<Renderer>(std::make_unique<OgreRenderer>(world, window->Width(), window->Height()));
		return world.Get<Renderer>();
	}

	/// Where a place of the design is on the screen, in pixels.
	Vec2 Pixel(Vec2 place) const { return kit.ScreenSize() / 2.0f + place * kit.PixelsPerUnit(); }
};
