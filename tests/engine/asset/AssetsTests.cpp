/*
 * Loads assets from a small web server of the test's own and from packaged folders, and checks
 * what is downloaded, kept, refused and let go. The fixture serves sample content and keeps a
 * cache in a temporary folder. A test first loads the catalog, then asks for assets by address,
 * while the server can be told to answer wrongly, late or not at all. Await steps the world until
 * a coroutine has ended, and the number of requests shows what came from the cache.
 */
#include "SampleContent.h"
#include "WebServer.h"

#include "engine/asset/Assets.h"
#include "tests/support/Errors.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

namespace
{

class AssetsTest : public testing::Test
{
protected:
	AssetsTest() { Serve(SampleContent()); }

	void Serve(const SampleContent& content)
	{
		// Also called with a second version of the content, whose files then take the place of
		// those with the same path.
		for (const auto& [path, bytes] : content.files)
			server.Put(path, bytes);
	}

	/// Steps the world until the task has ended; gives its result.
	template <class T>
	T Await(TaskOf<T> task)
	{
		std::optional<T> result;
		// The lambda is gone after this statement while its coroutine goes on. Therefore the task
		// and the result are parameters, which the coroutine keeps, and not captures. The
		// reference to result stays good because the loop below does not leave before the task has
		// ended.
		const TaskHandle handle = tasks.Start(
			[](TaskOf<T> task, std::optional<T>& result) -> Task { result.emplace(co_await task); }(std::move(task), result));
		while (handle.IsRunning())
			world.Step(0.001f);
		// A task that ended without a result gives an empty T, which is null for the pointers used
		// here.
		return result ? std::move(*result) : T();
	}

	bool LoadCatalog()
	{
		auto catalog = Await(assets.LoadCatalog(place + "catalog.json?t=1", place + "catalog.hash?t=2"));
		// A catalog that could not be read comes back as null and must not be added.
		if (catalog)
			assets.AddCatalog(catalog);
		return catalog != nullptr;
	}

	WebServer server;
	std::string place = server.Address() + "Addressables/";
	TestFolder folder;
	World world;
	// The first number of patience is how often a bundle is asked for before a load gives up: the
	// counts of requests below rely on two.
	Assets assets{ world, { .cache = folder.Path(), .patience = { 2, 0, 60 } } };
	// Declared last and so destroyed first, while the assets and the world that its tasks use
	// still exist.
	TaskScope tasks;
};

} // namespace

TEST_F(AssetsTest, LoadsByAddress)
{
	EXPECT_EQ(assets.Load<std::string>("Icon/1.txt"), nullptr) << "no catalog yet";
	ASSERT_TRUE(LoadCatalog());
	EXPECT_GT(assets.DownloadSize(std::vector<std::string>{ "Icons" }), 600'000u);
	const auto icon = assets.Load<std::string>("Icon/1.txt");
	ASSERT_TRUE(icon);
	EXPECT_EQ(*icon, "icon one, version 1");
	// Loading one icon has brought whole bundles into the cache, so nothing is left to download
	// for these labels.
	EXPECT_EQ(assets.DownloadSize(std::vector<std::string>{ "Icons", "Common", "Empty" }), 0u);
	EXPECT_EQ(server.Requests(), 4) << "catalog, hash and the two bundles that the icon needs";

	// Compares pointers, not texts: the second load must give the very same object.
	EXPECT_EQ(Await(assets.LoadAsync<std::string>("Icon/1.txt")), icon) << "never in memory twice";
	EXPECT_EQ(Await(assets.LoadAsync<AssetBytes>("Sound/1.ogg"))->View(), SampleContent::Noise(300'000, 3));
	EXPECT_EQ(Await(assets.LoadAsync<std::string>("Icon/2.txt")), nullptr);
	EXPECT_EQ(Await(assets.LoadAll("Icons")).size(), 2u);
	// An unknown label and a type without a reader throw, while an unknown address, as above, only
	// gives null.
	EXPECT_THROW(assets.DownloadSize(std::vector<std::string>{ "Nobody" }), AssetError);
	EXPECT_THROW(assets.Load<int>("Icon/1.txt"), AssetError) << "nobody knows how to read an int";
}

TEST_F(AssetsTest, LowPriorityLeavesTimeForTheFrame)
{
	ASSERT_TRUE(LoadCatalog());
	std::vector<uint64_t> frames; // in which each asset was made
	// Takes 3 ms for each asset, so that one is enough to use up what a frame has for loading at
	// low priority. The other two must then wait for later frames.
	assets.AddReader<int>({}, [&](const AssetFile&) {
		frames.push_back(world.FrameCount());
		std::this_thread::sleep_for(std::chrono::milliseconds(3));
		return std::make_shared<int>();
	});
	assets.SetLoadingPriority(eLoadingPriority::Low);
	// Has a name because the coroutines reach assets through the lambda, which must still exist
	// when they run.
	const auto load = [&](std::string address) -> Task { co_await assets.LoadAsync<int>(std::move(address)); };
	for (const char* address : { "Icon/1.txt", "Common/Frame.txt", "Sound/1.ogg" })
		tasks.Start(load(address));
	while (frames.size() < 3)
		world.Step(0.001f);
	EXPECT_LT(frames[0], frames[1]);
	EXPECT_LT(frames[1], frames[2]);
}

TEST_F(AssetsTest, AFailedLoadGivesNoneAndCanBeTriedAgain)
{
	ExpectError("The bundle Sounds is damaged");
	ExpectError("Icon/1.txt: no number");
	ASSERT_TRUE(LoadCatalog());
	const std::string sounds = SampleContent().bundleFiles["Sounds"];
	// Four wrong answers are two loads with two attempts each. The third load meets a server that
	// behaves again.
	server.Misbehave(sounds, eMischief::WrongBytes, 4);
	EXPECT_EQ(assets.Load<AssetBytes>("Sound/1.ogg"), nullptr);
	EXPECT_EQ(Await(assets.LoadAsync<AssetBytes>("Sound/1.ogg")), nullptr);
	EXPECT_NE(assets.Load<AssetBytes>("Sound/1.ogg"), nullptr);

	// What a reader throws does not reach the caller: it is logged with the address, and the load
	// gives null.
	assets.AddReader<int>({}, [](const AssetFile&) -> std::shared_ptr<int> { throw AssetError("no number"); });
	EXPECT_EQ(assets.Load<int>("Icon/1.txt"), nullptr);
}

TEST_F(AssetsTest, AServerThatDoesNotAnswerIsAskedOnlyOnce)
{
	ASSERT_TRUE(LoadCatalog());
	const std::string sounds = SampleContent().bundleFiles["Sounds"];
	server.Misbehave(sounds, eMischief::ServerError);
	// Loads that hold up the frame would wait for the server again and again. After the first has
	// failed, the other four return null without a request.
	for (int i = 0; i < 5; ++i)
		EXPECT_EQ(assets.Load<AssetBytes>("Sound/1.ogg"), nullptr);
	EXPECT_EQ(server.Requests(sounds), 2) << "the two attempts of the first load";
	server.Misbehave(sounds, eMischief::None);
	EXPECT_NE(Await(assets.LoadAsync<AssetBytes>("Sound/1.ogg")), nullptr) << "who can wait may try at any time";
	EXPECT_NE(assets.Load<AssetBytes>("Sound/1.ogg"), nullptr);
}

TEST_F(AssetsTest, ADamagedCatalogIsNotTaken)
{
	ExpectError("content catalog");
	struct Case
	{
		const char* name;
		const char* file;
		eMischief mischief;
	};
	const Case cases[] = {
		{ "cut-off JSON", "Addressables/catalog.json", eMischief::CutOff },
		{ "wrong JSON", "Addressables/catalog.json", eMischief::WrongBytes },
		{ "no catalog", "Addressables/catalog.json", eMischief::ServerError },
		{ "wrong hash", "Addressables/catalog.hash", eMischief::WrongBytes },
		{ "no hash", "Addressables/catalog.hash", eMischief::ServerError },
	};
	for (const Case& c : cases)
	{
		// One fault spoils the load, although the next answer would be good: the catalog's files
		// are not asked for twice.
		server.Misbehave(c.file, c.mischief, 1);
		EXPECT_FALSE(LoadCatalog()) << c.name;
	}
	// None of the damaged files may have been kept, or this load would meet them again.
	EXPECT_TRUE(LoadCatalog());
	const int requests = server.Requests("Addressables/catalog.json");
	EXPECT_TRUE(LoadCatalog());
	EXPECT_EQ(server.Requests("Addressables/catalog.json"), requests) << "the hash says that it is the same";
}

TEST_F(AssetsTest, ANewCatalogBringsNewContent)
{
	ASSERT_TRUE(LoadCatalog());
	const auto old = assets.Load<std::string>("Icon/1.txt");
	Serve(SampleContent("2"));
	// The old catalog has to go first, so that the address leads to the new bundle.
	assets.RemoveAllCatalogs();
	ASSERT_TRUE(LoadCatalog());
	// Drops the bundles that the new catalog does not name. Common is the same in both versions
	// and has to survive this.
	assets.ClearUnusedCache();
	// Counted after the catalog was fetched, so the difference is made of bundles alone.
	const int requests = server.Requests();
	EXPECT_EQ(*assets.Load<std::string>("Icon/1.txt"), "icon one, version 2");
	EXPECT_EQ(server.Requests() - requests, 1) << "the other bundle is still good";
	EXPECT_EQ(*old, "icon one, version 1");
}

TEST_F(AssetsTest, CancellingALoadIsQuiet)
{
	ASSERT_TRUE(LoadCatalog());
	// The server never answers, so the load is surely still waiting when it is stopped.
	server.Misbehave(SampleContent().bundleFiles["Sounds"], eMischief::Silence);
	std::shared_ptr<AssetBytes> sound;
	const TaskHandle load = tasks.Start([](Assets& assets, std::shared_ptr<AssetBytes>& sound) -> Task {
		sound = co_await assets.LoadAsync<AssetBytes>("Sound/1.ogg");
	}(assets, sound));
	for (int i = 0; i < 20; ++i)
		world.Step(0.001f);
	load.Stop();
	// Gives the cancelled load time to wind up. No error is announced in this test, because none
	// should be logged.
	for (int i = 0; i < 20; ++i)
		world.Step(0.001f);
	EXPECT_EQ(load.End(), eTaskEnd::Cancelled);
	EXPECT_EQ(sound, nullptr);
}

TEST_F(AssetsTest, GroupsLetGoTogether)
{
	enum
	{
		Lobby = 1,
		Game = 2,
		Any = 4
	};
	ASSERT_TRUE(LoadCatalog());
	// Weak pointers do not keep an asset, so they show whether its group still does.
	std::weak_ptr<std::string> icon = assets.Load<std::string>("Icon/1.txt", Lobby);
	std::weak_ptr<std::string> frame = assets.Load<std::string>("Common/Frame.txt", Any);
	std::shared_ptr<AssetBytes> sound = assets.Load<AssetBytes>("Sound/1.ogg", Lobby);
	EXPECT_FALSE(icon.expired());
	EXPECT_EQ(assets.Groups().Records().size(), 3u);

	// The address keeps a single record, which moves from Lobby to Game. Letting go of Lobby
	// therefore no longer frees the icon.
	assets.Load<std::string>("Icon/1.txt", Game); // the battle wants it, too: now it is the battle's
	assets.Groups().Release({ Lobby });
	EXPECT_FALSE(icon.expired());
	EXPECT_EQ(sound->View().size(), 300'000u) << "whoever uses it keeps it";
	// Any is a group like the others, not a wildcard: the frame stays until it is released by its
	// address.
	assets.Groups().Release({ Lobby, Game });
	EXPECT_TRUE(icon.expired());
	EXPECT_FALSE(frame.expired());
	assets.Groups().Release("Common/Frame.txt");
	EXPECT_TRUE(frame.expired());
}

TEST_F(AssetsTest, WhatComesWithTheGame)
{
	ExpectError("leads out of the data folder");
	ExpectError("catalog.json is missing");
	const TestFolder packaged;
	SampleContent().WriteTo(packaged.Path());
	BundleWriter resources;
	resources.Add("Font/KOR.txt", "a font");
	Files(packaged.Path()).Write("Resources.bundle", resources.Finish());
	Files(packaged.Path()).Write("LastArena.json", "{}");

	Assets offline(world, { .packaged = packaged.Path() });
	// Built-in assets are asked for without their ending, while ReadFile below wants the full
	// name.
	EXPECT_EQ(*offline.LoadBuiltIn<std::string>("Font/KOR"), "a font");
	EXPECT_EQ(offline.LoadBuiltIn<std::string>("Font/JPN"), nullptr);
	EXPECT_EQ(offline.ReadPackagedText("LastArena.json"), "{}");
	EXPECT_EQ(offline.ReadPackagedText("../LastArena.json"), "");
	EXPECT_EQ(offline.ReadFile("Font/KOR.txt"), "a font");
	EXPECT_EQ(offline.ReadFile("Icon/1.txt"), std::nullopt) << "not before the catalog is read";
	// Reads the catalog in the packaged folder. From here on addresses work and their bundles
	// count as present, so nothing is to be downloaded and the server is never asked.
	ASSERT_TRUE(offline.Initialize());
	EXPECT_EQ(*offline.Load<std::string>("Icon/1.txt"), "icon one, version 1");
	EXPECT_EQ(offline.DownloadSize(std::vector<std::string>{ "Icons" }), 0u);
	EXPECT_EQ(server.Requests(), 0);

	const TestFolder empty;
	EXPECT_FALSE(Assets(world, { .packaged = empty.Path() }).Initialize());
}

TEST_F(AssetsTest, APackagedBundleIsCheckedWhenItIsReadNotWhenItIsNeeded)
{
	ExpectError("The bundle Common is damaged");
	SampleContent content;
	// A single flipped bit, which the hash of the bundle must bring to light.
	content.files[content.bundleFiles["Common"]][1000] ^= 1;
	const TestFolder packaged;
	content.WriteTo(packaged.Path());

	Assets offline(world, { .packaged = packaged.Path() });
	ASSERT_TRUE(offline.Initialize());
	// The icon needs Common too, but nothing is read from it, so the damage goes unnoticed until
	// the next line asks for the frame.
	EXPECT_NE(offline.Load<std::string>("Icon/1.txt"), nullptr);
	EXPECT_EQ(offline.Load<std::string>("Common/Frame.txt"), nullptr);
	// Once found damaged, the packaged bundle no longer counts as present and is added to what has
	// to be downloaded.
	EXPECT_GT(offline.DownloadSize(std::vector<std::string>{ "Icons" }), 0u) << "the title still learns of it";
}

TEST_F(AssetsTest, BundlesByNameAndHash)
{
	ExpectError("The bundle system");
	BundleWriter writer;
	writer.Add("game.asset", "tables");
	const std::string bytes = writer.Finish();
	server.Put("AssetBundles/system", bytes);
	// Describes a bundle without any catalog. The hash decides whether the bytes are accepted and
	// whether a cached copy will do.
	const BundleInfo system{ "system", Sha256(bytes), bytes.size(), server.Address() + "AssetBundles/system?t=1" };
	const auto bundle = Await(assets.OpenBundle(system));
	ASSERT_TRUE(bundle);
	EXPECT_EQ(assets.Read<AssetBytes>(*bundle, "game.asset")->View(), "tables");
	EXPECT_EQ(assets.Read<AssetBytes>(*bundle, "other.asset"), nullptr);
	ASSERT_TRUE(Await(assets.OpenBundle(system)));
	EXPECT_EQ(server.Requests(), 1);

	BundleInfo newer = system;
	// The name is the same, but the cached copy does not fit this hash, and neither do the bytes
	// that the server sends. The result is null, not the older bundle.
	newer.hash = std::string(64, 'b');
	EXPECT_EQ(Await(assets.OpenBundle(newer)), nullptr) << "the server has another one than promised";
}
