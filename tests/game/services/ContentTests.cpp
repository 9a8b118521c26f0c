/*
 * Runs the asset services on really packed files in a temporary folder. The fixture writes a small
 * game, lets Packer turn it into folder/game and points the patch address there, so a download is
 * a read from a file address. Start then applies the patch's catalog, and tests load through
 * AddressableMgr, which records loaded paths with their scene group, or through ResourceMgr.
 * Content that changes later needs another Pack before a catalog can offer it. Asynchronous work
 * goes through Await, which steps the world until the task has ended.
 */
#include "engine/asset/Assets.h"
#include "game/services/ContentPorts.h"

#include "engine/animation/Animation.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/Texture.h"
#include "game/base/Application.h"
#include "game/core/AppMgr.h"
#include "game/services/GameContent.h"
#include "game/tables/PackedTable.h"
#include "game/tables/SoundTable.h"
#include "tests/support/Errors.h"
#include "tests/support/model/NullPorts.h"
#include "tools/packer/Packer.h"

#include <gtest/gtest.h>

#include <unistd.h>

using enum eResourceLoadType;

namespace
{

/// A small game's content, packed, with the patch server's folder as the place that the game downloads from.
class ContentTest : public testing::Test
{
protected:
	ContentTest()
	{
		// mkdtemp replaces the six X in place, so it needs a writable string and not a path.
		std::string name = (std::filesystem::temp_directory_path() / "dravix-test-XXXXXX").string();
		folder = ::mkdtemp(name.data());
		content.emplace(folder / "content");
		content->Write("packing.xml", R"(<packing>
			<builtin files="System/** Scene/Title.prefab"/>
			<named name="system" files="table/** *.asset"/>
			<bundle name="Icons" labels="UIIcon" files="Icon/**"/>
			<bundle name="Rest" labels="UI_Common, Shader" files="**"/>
			<labels names="FixBundle"/>
		</packing>)");
		content->Write("patch/live/server.json", R"({"galaxy_bundle_version": "0.0.1"})");
		content->Write("System/Note.txt", "built in");
		content->Write("Icon/1.txt", "old icon");
		content->Write("Icon/2.txt", "second icon");
		content->Write("Clip/Page.anim", "<clips><clip name=\"IN_Page\" length=\"1\"/></clips>");
		content->Write("Update/Icon/1.txt", "new icon");
		content->Write("UI/Popup.prefab", "<object name=\"Popup\"><object name=\"Title\"/></object>");
		content->Write("UI/Spark.prefab", "<object name=\"Spark\" class=\"AddressableAutoRelease\"/>");
		content->Write("Scene/Title.prefab", "<object name=\"TitleRoot\"/>");
		content->Write("Scene/Lobby.prefab", "<object name=\"LobbyRoot\"/>");
		content->Write("Sound/UI/click.ogg", "OggS");
		content->Write("tables/SoundTable/Sound.csv", "ID,Type,Name,Path,Volume,Delay\n7,1,click,UI/click.ogg,1,0\n");
		Pack();

		world.Put(std::make_unique<Assets>(world, AssetFolders{ folder / "game/packaged", folder / "cache", { 1, 0, 1 } }));
		app.ConfigData._patchServerAddr = "file://" + (folder / "game/patch").string() + "/";
		app.ConfigData._updateBundle = true;
		app.ServerType = eDravixServerType::LIVE;
		// Start builds the catalog's file name from this version, so it has to match
		// galaxy_bundle_version in server.json.
		app.BundleVersion = "0.0.1";
	}
	~ContentTest() override { std::filesystem::remove_all(folder); }

	// May be called again after content has changed. A failed ASSERT leaves just this method, and
	// the test goes on.
	void Pack()
	{
		Packer packer({ { folder / "content", "" } }, folder / "game");
		ASSERT_TRUE(packer.Run()) << packer.Problems().ToText();
	}

	template <class T>
	T Await(TaskOf<T> task)
	{
		std::optional<T> result;
		// The typed task is wrapped in a plain one that stores its result. The lambda captures
		// nothing and takes the task by value, so the coroutine's frame owns it. The reference to
		// result stays valid because the inner Await returns after the wrapper has ended. A task
		// that ends without a result gives T(), which is null for a pointer.
		Await([](TaskOf<T> task, std::optional<T>& result) -> Task { result.emplace(co_await task); }(std::move(task), result));
		return result ? std::move(*result) : T();
	}
	void Await(Task task)
	{
		const TaskHandle handle = tasks.Start(std::move(task));
		while (handle.IsRunning())
			world.Step(0.01f);
	}

	/// What the title does before the patch.
	void Start()
	{
		ASSERT_TRUE(Await(AddressableMgr::Instance().InitAsync()));
		Await(ResourceMgr::Instance().LoadManifestAsync());
		// Drops the catalogs that are there so far, so that names are looked up in the patch's
		// catalog, which is applied next.
		world.Get<Assets>().RemoveAllCatalogs();
		const std::string path = AddressablePath::RemotePath() + "/Addressables/catalog_" + app.BundleVersion;
		Await(AddressableMgr::Instance().LoadAndApplyCatalog(path + ".json?t=1", path + ".hash?t=1"));
	}

	std::filesystem::path folder;
	std::optional<Files> content;
	World world;
	TestApplication app;
	// Declared last and so destroyed first, before the world in which its tasks run.
	TaskScope tasks;
};

} // namespace

TEST_F(ContentTest, TheNewestVersionIsLoadedAndKeptForItsScene)
{
	Start();
	AddressableMgr& assets = AddressableMgr::Instance();
	ASSERT_TRUE(assets.HasCatalog());
	EXPECT_EQ(*assets.LoadAsset<std::string>("Icon/1.txt", Lobby), "new icon");
	EXPECT_EQ(*Await(assets.LoadAssetAsync<std::string>("Icon/2.txt", Lobby)), "second icon");
	EXPECT_EQ(assets.LoadAsset<std::string>("Icon/3.txt", Lobby), nullptr);
	// The record has the path that was really loaded, with the Update folder. Icon/3.txt was not
	// found and leaves no record, which makes two.
	EXPECT_TRUE(assets.DicAddressableInfo().contains("Update/Icon/1.txt"));
	EXPECT_EQ(assets.DicAddressableInfo().size(), 2u);
	EXPECT_THROW(assets.LoadAsset<Texture>("Icon/2.txt", Lobby), AssetError) << "it is no picture";

	const auto groupOf = [&](const char* path) {
		return static_cast<eResourceLoadType>(assets.DicAddressableInfo().find(path)->second.group);
	};
	// The icon was loaded for Lobby. Finding it for VN leaves that group alone, while Game takes
	// it over, so from then on it is released with Game.
	assets.FindAsset<std::string>("Icon/2.txt", VN);
	EXPECT_EQ(groupOf("Icon/2.txt"), Lobby) << "a story only borrows";
	assets.FindAsset<std::string>("Icon/2.txt", Game);
	EXPECT_EQ(groupOf("Icon/2.txt"), Game);

	Await(assets.LoadAssetAsync("Shader"));
	// The list names Any as well, yet with false the Shader record stays. It takes true to release
	// that too.
	assets.ReleaseAsset(false, { Lobby, Game, VN, Any });
	EXPECT_EQ(assets.DicAddressableInfo().size(), 1u) << "what everybody needs stays";
	assets.ReleaseAsset(true, { Any });
	EXPECT_TRUE(assets.DicAddressableInfo().empty());
}

TEST_F(ContentTest, ObjectsAreMadeOfTemplates)
{
	Start();
	ResourceMgr& resources = ResourceMgr::Instance();
	Object* popup = resources.CreateAsset("UI/Popup.prefab", Lobby);
	ASSERT_NE(popup, nullptr);
	EXPECT_NE(popup->FindChild("Title"), nullptr);
	EXPECT_EQ(resources.CreateAsset("UI/Nothing.prefab", Lobby), nullptr);
	const size_t before = world.FindAll<Component>(true).size();
	// An object without the wanted component must not be left in the world, which the equal counts
	// before and after show.
	EXPECT_EQ(resources.CreateAsset<AudioSource>("UI/Popup.prefab", Lobby), nullptr) << "it has no sound, but it is there";
	EXPECT_EQ(world.FindAll<Component>(true).size(), before);

	const Ref<Object> placed = AddressableMgr::Instance().CreateAsset("UI/Popup.prefab", Vec3(1, 2, 3), Quat(1, 0, 0, 0), Game);
	EXPECT_EQ(placed->Position(), Vec3(1, 2, 3));
	AddressableMgr::Instance().ReleaseAsset(false, { Game });
	// Destruction is completed by a step. Spark's record below shows it: it is still there right
	// after Destroy and gone one step later.
	world.Step(0.01f);
	EXPECT_FALSE(placed) << "it belonged to the battle";
	const size_t records = AddressableMgr::Instance().DicAddressableInfo().size();
	AddressableMgr::Instance().CreateAsset("UI/Spark.prefab", Vec3(0), Quat(1, 0, 0, 0), Game)->Destroy();
	EXPECT_EQ(AddressableMgr::Instance().DicAddressableInfo().size(), records + 1);
	world.Step(0.01f);
	EXPECT_EQ(AddressableMgr::Instance().DicAddressableInfo().size(), records) << "it has ended by itself";
	EXPECT_FALSE(popup->IsDestroyed());
}

TEST_F(ContentTest, OnePictureOfAnAtlasCanBeLoaded)
{
	ExpectError("no picture 'Dawn'");
	const auto square = [](const char* color) {
		return std::string(R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"><rect width="8" height="8" fill=")") +
			color + R"("/></svg>)";
	};
	content->Write("BG/Hall.atlas/Day.svg", square("#ffff00"));
	content->Write("BG/Hall.atlas/Night.svg", square("#0000ff"));
	// The constructor has packed already, so the new pictures need another Pack before Start reads
	// the catalog. The folder Hall.atlas is then addressed as Hall.png, with the picture's name in
	// brackets.
	Pack();
	Start();
	world.Get<GameContent>();

	const auto night = ResourceMgr::Instance().LoadAsset<Texture>("BG/Hall.png[Night]", VN);
	ASSERT_NE(night, nullptr);
	EXPECT_EQ(night->Size(), Vec2(8, 8));
	EXPECT_EQ(night->Pixel(0, 0), (Color{ 0, 0, 1, 1 }));
	EXPECT_EQ(Await(world.Get<Assets>().LoadAsync<Texture>("BG/Hall.png[Night]")), night);
	EXPECT_EQ(Await(world.Get<Assets>().LoadAsync<Texture>("BG/Hall.png[Day]"))->Pixel(7, 7), (Color{ 1, 1, 0, 1 }));
	EXPECT_EQ(world.Get<Assets>().Load<Texture>("BG/Hall.png[Dawn]"), nullptr);
}

TEST_F(ContentTest, TablesComeFromTheirBundle)
{
	ResourceMgr& resources = ResourceMgr::Instance();
	EXPECT_EQ(Await(resources.LoadAssetBundleAsync<AssetBytes>("system", "table/sound.asset")), nullptr) << "no manifest yet";
	Start();
	ASSERT_TRUE(resources.HasManifest());
	EXPECT_NE(Await(resources.LoadAssetBundleAsync<AssetBytes>("system", "table/sound.asset")), nullptr);
	EXPECT_EQ(Await(resources.LoadAssetBundleAsync<AssetBytes>("system", "table/nothing.asset")), nullptr);
	EXPECT_EQ(Await(resources.LoadAssetBundleAsync<AssetBytes>("nothing", "table/sound.asset")), nullptr);

	SystemFiles files;
	// Open is no task and can't wait for a bundle, so Prepare has to finish first.
	Await(files.Prepare());
	const auto table = OpenTable<SoundTable>(files.Open("table/sound.asset"), "table/sound.asset");
	EXPECT_EQ(table->FindSound(7)->Path, "UI/click.ogg");
	EXPECT_TRUE(files.Open("table/nothing.asset").empty());

	// Without patches the copy beside the game is used, whatever the server has by now.
	resources.ReleaseAssetBundle();
	app.ConfigData._updateBundle = false;
	// Pack renews the packaged copy together with the server's folder. The present copy is
	// therefore set aside and put back afterwards, which leaves sound 7 beside the game and sound
	// 8 on the server. The newer copy is removed before the rename, because a folder can't be
	// renamed onto one that has files.
	std::filesystem::copy(folder / "game/packaged", folder / "older", std::filesystem::copy_options::recursive);
	content->Write("tables/SoundTable/Sound.csv", "ID,Type,Name,Path,Volume,Delay\n8,1,clack,UI/click.ogg,1,0\n");
	Pack();
	std::filesystem::remove_all(folder / "game/packaged");
	std::filesystem::rename(folder / "older", folder / "game/packaged");
	app.BundleVersion = "";
	app.ServerType = eDravixServerType::NONE;
	Await(resources.LoadManifestAsync());
	ASSERT_TRUE(resources.HasManifest());
	EXPECT_NE(Await(resources.LoadAssetBundleAsync<AssetBytes>("system", "table/sound.asset")), nullptr);
	EXPECT_EQ(*resources.LoadResourceFromCache<std::string>("System/Note"), "built in");
}

TEST_F(ContentTest, ANewVersionReplacesTheOldOne)
{
	ExpectError("nowhere.json");
	Start();
	AddressableMgr& assets = AddressableMgr::Instance();
	EXPECT_GT(assets.GetDownloadSize("UIIcon"), 0);
	Await(assets.DownloadDependenciesAsync("UIIcon"));
	EXPECT_EQ(assets.GetDownloadSizeByte("UIIcon"), "0 byte");

	const auto lengthOfPage = [&] { return world.Get<Animation>().Clips("Clip/Page.anim").front()->length; };
	// Read before the patch so that the clip is already in use. The check for 2 below would fail
	// if the old clip were kept.
	EXPECT_EQ(lengthOfPage(), 1);

	content->Write("Icon/2.txt", "newer icon");
	content->Write("Clip/Page.anim", "<clips><clip name=\"IN_Page\" length=\"2\"/></clips>");
	Pack();
	int calls = 0;
	Await(assets.CheckUpdateCatalog([&] { calls++; }));
	// This check finds nothing new and still calls back, so whoever waits for the callback can go
	// on.
	Await(assets.CheckUpdateCatalog([&] { calls++; }));
	EXPECT_EQ(calls, 2);
	EXPECT_EQ(*assets.LoadAsset<std::string>("Icon/2.txt", Lobby), "newer icon");
	EXPECT_EQ(lengthOfPage(), 2);

	Await(assets.AllAssetsCheck());
	EXPECT_EQ(assets.GetDownloadSize(std::vector<std::string>{ "UIIcon", "UI_Common" }), 0);
	// A catalog that can't be read doesn't leave the old one in force: afterwards there is none,
	// and loading gives null.
	Await(assets.LoadAndApplyCatalog("file:///nowhere.json", "file:///nowhere.hash"));
	EXPECT_FALSE(assets.HasCatalog());
	EXPECT_EQ(assets.LoadAsset<std::string>("Icon/1.txt", Lobby), nullptr);
}

TEST_F(ContentTest, OldFoldersAreCleanedUp)
{
	// The keyword is the file name in small letters, without its extension and the part behind the
	// last underscore. An underscore at the very start is no place to cut, since nothing would be
	// left.
	EXPECT_EQ(AddressableMgr::KeywordOf("http://x/UI_Common_assets_all_3f2a.bundle"), "ui_common_assets_all");
	EXPECT_EQ(AddressableMgr::KeywordOf("_whole.bundle"), "_whole");

	Start();
	AddressableMgr& assets = AddressableMgr::Instance();
	Await(assets.AllAssetsCheck());
	const Files cache(assets.GetPlatformCachePath());
	cache.Write("old_bundle/below/file", "old");
	cache.Write("icons_of_old/file", "a longer name that has a known one in it");
	cache.Write("outside/file", "not ours");
	// A clean-up that went through this link would delete the fixture's own content.
	std::filesystem::create_directory_symlink(folder / "content", cache.Folder() / "link");
	// A folder stays when its name contains a keyword of the catalog: icons_of_old has that of the
	// Icons bundle, old_bundle has none.
	Await(assets.CleanOldCachePhysical(world.Get<Assets>().Catalogs().front()));
	EXPECT_FALSE(cache.Exists("old_bundle"));
	EXPECT_TRUE(cache.Exists("icons_of_old/file"));
	EXPECT_TRUE(content->Exists("Icon/1.txt")) << "links are not followed";
	EXPECT_EQ(assets.GetDownloadSize("UIIcon"), 0);
	Await(assets.CleanOldCachePhysical(nullptr));
	EXPECT_EQ(assets.GetDownloadSize("UIIcon"), 0) << "no catalog is no reason to delete everything";
}

TEST_F(ContentTest, ScenesAreOpened)
{
	ExpectError("There is no scene 'Lobby'");
	ContentScenes scenes;
	ASSERT_TRUE(Await(AddressableMgr::Instance().InitAsync()));
	world.Get<Assets>().RemoveAllCatalogs();
	// The packing list has Title among the built-in files but Lobby in a bundle. Without a catalog
	// the first opens and the second fails, and a failed Open leaves the present scene standing.
	Await(scenes.Open("Title"));
	EXPECT_NE(world.Find("TitleRoot(Clone)"), nullptr) << "built in";
	Await(scenes.Open("Lobby"));
	EXPECT_EQ(world.SceneName(), "Title") << "nothing has been downloaded yet";
	Start();
	Await(scenes.Open("Lobby"));
	EXPECT_EQ(world.SceneName(), "Lobby");
	EXPECT_NE(world.Find("LobbyRoot(Clone)"), nullptr);
	scenes.Keep("Lobby", Lobby);
	EXPECT_TRUE(AddressableMgr::Instance().DicAddressableInfo().contains("Lobby"));
	scenes.Release({ Lobby });
	EXPECT_TRUE(AddressableMgr::Instance().DicAddressableInfo().empty());
}
