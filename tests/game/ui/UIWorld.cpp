/*
 * Builds a game around the real tables and packaged content, starts a manager of screens and steps
 * frames until that manager is ready. The renderer is settled first, in the initialiser list, so
 * that a drawing one is in place before anything else asks the world for it; content and texts
 * follow, and the manager comes last.
 */
#include "UIWorld.h"

#include "engine/asset/Assets.h"
#include "game/tables/CsvTable.h"

#include <chrono>

template <class Table>
static std::shared_ptr<const Table> ReadTable()
{
	TableFaults faults;
	// One static for each table type: the CSV is packed on the first call, and the bytes stay in
	// place for the tables opened from them.
	static const std::vector<std::byte> bytes = CsvTable(Table::Info, DRAVIX_SOURCE_DIR "/content/tables", faults).Pack();
	return OpenTable<Table>(bytes, std::string(Table::Info.name));
}

std::shared_ptr<const TitleStringTable> SampleTexts::LoadTitle() { return ReadTable<TitleStringTable>(); }
TaskOf<std::shared_ptr<const StringTable>> SampleTexts::LoadGame() { co_return ReadTable<StringTable>(); }

static Renderer& MakeRenderer(World& world, const Window* window)
{
	if (window)
		world.Put<Renderer>(std::make_unique<OgreRenderer>(world, window->Width(), window->Height()));
	return world.Get<Renderer>();
}

UIWorld::UIWorld(const Window* window, eSceneType scene) : renderer(MakeRenderer(world, window)), step(window ? 0.05f : 1.0f / 60)
{
	info.GameTable = ReadTable<GameTable>();
	info.GameClientTable = ReadTable<GameClientTable>();
	info.UserData.Level = 12;
	info.UserData.Goods = { 128'400, 3'250, 640, 75, 12 };
	info.UserData.Ticket = { 0, 58, 3, 10 };
	world.Put(std::make_unique<Assets>(world, AssetFolders{ .packaged = DRAVIX_BUILD_DIR "/game/packaged" }));
	world.Get<Assets>().Initialize();
	world.Get<GameContent>();
	world.Get<UIEvents>();
	tasks.Start(InitLocalize(eLANGUAGE::ENG, true));

	app.SetSceneType(scene);
	UIRoot& root = UIRoot::Make(world);
	manager = &root.Owner().AddChild("Manager").Add<FManager>();
	Await(tasks.Start([](FManager& screens) -> Task { co_await Until([&] { return screens.IsInit(); }); }(*manager)));
}

// Has no limit of its own: a task that does not end keeps this loop going for ever.
void UIWorld::Await(const TaskHandle& task)
{
	while (task.IsRunning())
		world.Step(step);
}

void UIWorld::Shoot(const std::string& name)
{
	const std::string folder = DRAVIX_SOURCE_DIR "/build/shots";
	std::filesystem::create_directories(folder);
	renderer.SaveScreenshot(folder + "/screens-" + name + ".png");
}
