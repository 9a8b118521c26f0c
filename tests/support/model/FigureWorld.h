/// A world with the sample content and tables, and a clock that the test steps. With a window it is really drawn.
#pragma once

#include "engine/asset/Assets.h"
#include "engine/device/Window.h"
#include "engine/render/OgreRenderer.h"
#include "engine/widget/Panel.h"
#include "engine/widget/TouchArea.h"
#include "engine/widget/UIEvents.h"
#include "engine/widget/UIRoot.h"
#include "game/base/FSaveData.h"
#include "game/characters/Spawn.h"
#include "game/services/GameContent.h"
#include "game/state/GameInfo.h"
#include "game/tables/CsvTable.h"
#include "game/tables/PackedTable.h"
#include "tests/support/model/NullPorts.h"

#include <thread>

// The constructor builds everything down to a bare screen with a panel; the test then adds
// controllers below it and moves time on with Run or Await.
struct FigureWorld
{
	static constexpr float kFrame = 0.02f;

	explicit FigureWorld(const Window* window = nullptr)
	{
		if (window != nullptr)
			world.Put<Renderer>(std::make_unique<OgreRenderer>(world, window->Width(), window->Height()));
		TableFaults faults;
		// The rows lie in these bytes, so they are static and outlive each world; packing also
		// happens just once.
		static const std::vector<std::byte> packed =
			CsvTable(GameTable::Info, DRAVIX_SOURCE_DIR "/content/tables", faults).Pack();
		info.GameTable = OpenTable<GameTable>(packed, "GameTable");
		world.Put(std::make_unique<Assets>(world, AssetFolders{ .packaged = DRAVIX_BUILD_DIR "/game/packaged" }));
		world.Get<Assets>().Initialize();
		world.Get<GameContent>();
		world.Get<UIEvents>();
		screen = &UIRoot::Make(world).Owner().AddChild("Screen");
		screen->Add<Panel>();
	}

	const UnitRow& Row(int id) const { return *info.GameTable->FindUnit(id); }
	void Run(float seconds)
	{
		// Rounds up to whole frames: Run(0.05f) steps at 0, 0.02 and 0.04, so 0.06 seconds pass.
		for (float time = 0; time < seconds; time += kFrame)
			world.Step(kFrame);
	}
	/// No game time passes meanwhile.
	void Await(const TaskHandle& task)
	{
		// Yielding between the empty steps leaves the processor to the threads that the task may
		// be waiting for.
		for (; task.IsRunning(); std::this_thread::yield())
			world.Step(0);
	}
	template <class Controller>
	Controller& AddController(float x = 0)
	{
		Object& object = screen->AddChild("Stage");
		object.SetLocalPosition({ x, 0, 0 });
		object.Add<TouchArea>().SetSize(400, 700);
		return object.Add<Controller>();
	}

	// Built from here down and destroyed in reverse: the ports are in place before the GameInfo
	// and the world, and outlast both.
	FSaveData saved;
	NullPorts ports;
	GameInfo info;
	World world;
	Object* screen = nullptr;
};
