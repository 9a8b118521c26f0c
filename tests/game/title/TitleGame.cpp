/*
 * Brings up the title scene without a window and plays it against a local patch server.
 * Surroundings fills that server with version files, tables and three small bundles, and outlives
 * the game. TitleGame builds the services, points the settings at the server and loads the scene.
 * From then on the world moves only inside RunUntil, on which Press and Continue are built, so a
 * test has to go through one of these for anything to happen.
 */
#include "TitleGame.h"

#include "game/services/SoundManager.h"
#include "game/ui/framework/CommonUIManager.h"
#include "tests/support/Errors.h"

#include <chrono>
#include <fstream>
#include <sstream>
#include <thread>

// A file that cannot be opened gives an empty text, not an error.
static std::string ReadMade(const std::string& path)
{
	std::ifstream file(DRAVIX_BUILD_DIR "/game/patch/" + path, std::ios::binary);
	return (std::ostringstream() << file.rdbuf()).str();
}

Surroundings::Surroundings()
{
	for (const char* fault : { "bundle", "catalog" })
		AllowErrors(fault);
	// The last part is the bundle version that the server's values name below, so the two have to
	// change together.
	const std::string content = "live/GALAXY/0.0.1/";
	server.Put("version.json", R"({ "version-live": "1.0.0", "version-qa": "9.9.9" })");
	PutServer(R"({ "galaxy_store_version": 1, "galaxy_server": true, "galaxy_bundle_version": "0.0.1" })");
	for (const char* file : { "AssetBundles/Android", "AssetBundles/system" })
		server.Put(content + file, ReadMade(content + file));

	// Three small bundles, where the real ones would take their time.
	CatalogWriter catalog;
	int seed = 0;
	for (const std::string label : { "UI_Common", "SoundUI", "LocalUnit" })
	{
		BundleWriter writer;
		writer.Add("Test/" + label + ".txt", "this is " + label);
		// Each bundle gets a seed of its own, so that their contents differ.
		writer.Add("Test/" + label + ".bytes", SampleContent::Noise(200'000, ++seed));
		// The hash goes into the catalog and into the name of the file, so the bytes must be final
		// here.
		const std::string bytes = writer.Finish(), hash = Sha256(bytes);
		const int bundle = catalog.AddBundle(label, hash, bytes.size());
		catalog.AddAsset("Test/" + label + ".txt", bundle, { label });
		catalog.AddAsset("Test/" + label + ".bytes", bundle, { label });
		bundles[label] = content + "Addressables/" + CatalogWriter::FileOf(label, hash);
		server.Put(bundles[label], bytes);
		// The local text of the same name hides the member, hence the this.
		this->bytes += static_cast<int64_t>(bytes.size());
	}
	PutCatalog(std::move(catalog));
}

void Surroundings::PutCatalog(CatalogWriter catalog)
{
	// Labels are entered even when no asset bears them, because the patch asks for them by name.
	// Those with an ending for the platform are added for both platforms.
	for (const std::string& label : AddressableMgr().DownLoadLabelList)
		catalog.AddLabel(label);
	for (const char* label : { "UIIcon_AOS", "LocalUnit_AOS", "Temp_AOS", "UIIcon_iOS", "LocalUnit_iOS", "Temp_iOS" })
		catalog.AddLabel(label);
	const std::string json = catalog.Finish();
	// The hash is taken of this very text, so the two files always have to be put together.
	server.Put("live/GALAXY/0.0.1/Addressables/catalog_0.0.1.json", json);
	server.Put("live/GALAXY/0.0.1/Addressables/catalog_0.0.1.hash", Sha256(json));
}

TitleGame::TitleGame(Surroundings& around, const std::function<void(Config&)>& configure)
{
	world.Put(std::make_unique<Host>(world, around.device));
	world.Put(std::make_unique<Assets>(
		world, AssetFolders{ DRAVIX_BUILD_DIR "/game/packaged", around.folder.Path() / "content", { 1, 0, 1 } }));
	world.Get<Assets>().Initialize();
	world.Get<GameContent>();
	world.Get<UIEvents>();
	Config& config = AppMgr::Instance().ConfigData;
	CommonUIManager::Instance();
	SoundManager::Instance();
	// Set before the scene is loaded, and the caller's changes come last so that they can override
	// these values.
	config._network = config._updateBundle = true;
	config._patchServerAddr = around.server.Address();
	if (configure)
		configure(config);
	AppMgr::Instance().LoadScene(eSceneType::Title);
	// The manager and its popup appear only some steps after the request, so both are tested for
	// null.
	RunUntil([] { return TitleUIManager::Instance() != nullptr && TitleUIManager::Instance()->TitlePopup() != nullptr; });
}

bool TitleGame::RunUntil(const std::function<bool()>& happened)
{
	// The limit is in real time, because the server answers in real time, however far the game's
	// own clock has run.
	const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
	while (!happened())
	{
		if (std::chrono::steady_clock::now() > end)
			return false;
		// Each round gives the game 50 ms but waits only 0.3 ms, so game time can run far ahead of
		// the clock. The pause leaves the transfers some time to get on.
		world.Step(0.05f);
		std::this_thread::sleep_for(std::chrono::microseconds(300));
	}
	return true;
}

static bool TryPress(World& world, const std::string& path)
{
	// Press throws when the widget cannot be pressed. That becomes false here, so that the callers
	// can simply try again after the next step.
	try
	{
		world.Get<UIEvents>().Press(path);
		return true;
	}
	catch (const std::exception&)
	{
		return false;
	}
}

bool TitleGame::Press(const std::string& path)
{
	return RunUntil([&] { return TryPress(world, path); });
}

std::string TitleGame::Message()
{
	const Object* label = world.Find("SystemMessageUnit/kTextLabel");
	return label != nullptr ? label->Find<Label>()->Text() : std::string();
}

bool TitleGame::Continue()
{
	// Presses at most one button in a round and then returns false, so that the world takes a step
	// and the title can react. The buttons of a message come before those of the title, and
	// readiness is looked at first so that a finished title is not touched again.
	return RunUntil([this] {
		if (IsReady())
			return true;
		for (const char* button : { "SystemMessageUnit/kYesBtn", "SystemMessageUnit/kOkBtn", "TitlePopup/kBtnStart",
				 "TitlePopup/kBtnProgress", "TitlePopup/kVideoSkipBtn" })
			if (TryPress(world, button))
				break;
		return false;
	});
}
