#pragma once

#include "CanvasPainter.h"
#include "engine/scene/Template.h"
#include "engine/widget/UIEvents.h"
#include "engine/widget/UIKit.h"
#include "engine/widget/UIRoot.h"

#include <fstream>
#include <sstream>

/// A world with one screen, the game's theme and a clock that the test moves.
struct Screen
{
	World world;
	UIKit& kit = world.Get<UIKit>();
	UIRoot& root = UIRoot::Make(world);
	UIEvents& events = world.Get<UIEvents>();
	Input& input = world.Get<Input>();
	Templates templates{ [](const std::string& address) { return Read(address); } };

	Screen()
	{
		kit.SetContent([](std::string_view path) { return Read(std::string(path)); });
	}

	static std::optional<std::string> Read(const std::string& path)
	{
		for (const std::string folder : { DRAVIX_BUILD_DIR "/content/", DRAVIX_SOURCE_DIR "/content/" })
			if (std::ifstream file(folder + path, std::ios::binary); file)
			{
				std::stringstream bytes;
				bytes << file.rdbuf();
				return bytes.str();
			}
		return std::nullopt;
	}

	void Run(float seconds)
	{
		for (float time = 0; time < seconds; time += 1.0f / 60)
			world.Step(1.0f / 60);
	}
	void Shoot(const std::string& name) { CanvasPainter(world.Get<Renderer>()).Save(DRAVIX_SOURCE_DIR "/build/shots/widgets-" + name + ".png"); }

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
	/// Where a place of the design is on the screen, in pixels.
	Vec2 Pixel(Vec2 place) const { return kit.ScreenSize() / 2.0f + place * kit.PixelsPerUnit(); }
};
