#include "TitleGame.h"

#include "game/title/DownloadProgress.h"

#include <gtest/gtest.h>

#include <csignal>

#include <sys/resource.h>
#include <sys/wait.h>

using enum eSAVETYPE;

static void HasPlayedBefore(Surroundings& around)
{
	around.saved.SetValue(LANGUAGE, static_cast<int>(eLANGUAGE::ENG));
	around.saved.SetValue(TERMSOFUSE, true);
}

TEST(Title, TheFirstStartAsksForLanguageTermsAndDownload)
{
	Surroundings around;
	TitleGame game(around);
	ASSERT_TRUE(game.Press("LanguageSelectPopup/ApplyBtn"));
	ASSERT_TRUE(game.Press("LawPopup/OkBtn"));
	EXPECT_TRUE(around.saved.HasKey(LANGUAGE));
	ASSERT_TRUE(game.RunUntil([&] { return !game.Message().empty(); }));
	EXPECT_EQ(game.Message(), game.texts.GetText("Msg_Additional_Download_Data", FormatSize(around.bytes)));
	EXPECT_TRUE(game.Continue());
}

TEST(Title, ItSurvivesWhateverTheServerDoes)
{
	const std::string content = "live/GALAXY/0.0.1/";
	struct Case
	{
		const char* name;
		std::string path; // a label stands for its bundle
		eMischief mischief;
		const char* replaced; // the file holds this instead
		const char* message;
	};
	const Case cases[] = {
		{ "no versions", "version.json", eMischief::ServerError, nullptr, "Msg_Network_ServerConnectionFailed" },
		{ "versions are no JSON", "version.json", eMischief::None, "<html>", "Msg_Network_ServerConnectionFailed" },
		{ "versions never come", "version.json", eMischief::Silence, nullptr, "Msg_Network_ServerConnectionFailed" },
		{ "versions are cut off", "version.json", eMischief::CutOff, nullptr, "Msg_Network_ServerConnectionFailed" },
		{ "half of the server's values", Surroundings::kServerFile, eMischief::None, "{ \"galaxy_server\": tr",
			"Msg_Network_ServerConnectionFailed" },
		{ "values of a wrong kind", Surroundings::kServerFile, eMischief::None, "{ \"serverport\": \"many\" }",
			"Msg_Network_ServerConnectionFailed" },
		{ "a damaged catalog", content + "Addressables/catalog_0.0.1.json", eMischief::WrongBytes, nullptr,
			"Msg_Network_Unstable" },
		{ "half a list of bundles", content + "AssetBundles/Android", eMischief::CutOff, nullptr, "Msg_Network_Unstable" },
		{ "damaged tables", content + "AssetBundles/system", eMischief::WrongBytes, nullptr, "Msg_Patch_Damaged" },
		{ "half of the tables", content + "AssetBundles/system", eMischief::CutOff, nullptr, "Msg_Network_Unstable" },
		{ "a damaged bundle", "SoundUI", eMischief::WrongBytes, nullptr, "Msg_Patch_Damaged" },
		{ "the connection dies", "SoundUI", eMischief::CutOff, nullptr, "Msg_Patch_NoConnection" },
		{ "the server falls silent", "SoundUI", eMischief::Silence, nullptr, "Msg_Patch_NoConnection" },
	};
	for (const Case& c : cases)
	{
		SCOPED_TRACE(c.name);
		Surroundings around;
		HasPlayedBefore(around);
		const bool isBundle = around.bundles.contains(c.path);
		const std::string path = isBundle ? around.bundles[c.path] : c.path;
		if (c.replaced)
			around.server.Put(path, c.replaced);
		around.server.Misbehave(path, c.mischief);

		TitleGame game(around);
		if (isBundle)
		{
			ASSERT_TRUE(game.Press("SystemMessageUnit/kYesBtn"));
		}
		ASSERT_TRUE(game.RunUntil([&] { return game.Message() == game.texts.GetText(c.message); })) << game.Message();
		EXPECT_FALSE(game.IsReady());

		around.server.Misbehave(path, eMischief::None);
		if (c.path == "version.json")
			around.server.Put(path, R"({ "version-live": "1.0.0" })");
		else if (c.replaced)
			around.PutServer(R"({ "galaxy_store_version": 1, "galaxy_server": true, "galaxy_bundle_version": "0.0.1" })");
		EXPECT_TRUE(game.Continue()) << game.Message();

		EXPECT_EQ(around.server.Requests(around.bundles["UI_Common"]), 1) << "what was whole came twice";
		for (const auto& [label, bundle] : around.bundles)
			EXPECT_EQ(game.world.Get<Assets>().ReadFile("Test/" + label + ".txt"), "this is " + label);
	}
}

TEST(Title, NoServerAtAll)
{
	const std::pair<eReachability, const char*> cases[] = {
		{ eReachability::LocalNetwork, "Msg_Network_ServerConnectionFailed" },
		{ eReachability::None, "Msg_Network_Disconnected" },
	};
	for (const auto& [reachability, message] : cases)
	{
		Surroundings around;
		HasPlayedBefore(around);
		around.device.reachability = reachability;
		TitleGame game(around, [](Config& config) { config._patchServerAddr = "http://127.0.0.1:1/"; });
		EXPECT_TRUE(game.RunUntil([&] { return game.Message() == game.texts.GetText(message); })) << game.Message();
		AppMgr::Instance().ConfigData._patchServerAddr = around.server.Address();
		EXPECT_TRUE(game.Continue()) << game.Message();
	}
}

TEST(Title, AFullDisk)
{
	Surroundings around;
	HasPlayedBefore(around);
	TitleGame game(around);
	ASSERT_TRUE(game.RunUntil([&] { return game.world.Find("SystemMessageUnit/kYesBtn") != nullptr; }));
	rlimit before;
	::getrlimit(RLIMIT_FSIZE, &before);
	::signal(SIGXFSZ, SIG_IGN);
	const rlimit full{ 100'000, before.rlim_max };
	::setrlimit(RLIMIT_FSIZE, &full);
	ASSERT_TRUE(game.Press("SystemMessageUnit/kYesBtn"));
	const bool isTold = game.RunUntil([&] { return game.Message() == game.texts.GetText("Msg_Patch_NoRoom"); });
	::setrlimit(RLIMIT_FSIZE, &before);
	EXPECT_TRUE(isTold) << game.Message();
	EXPECT_TRUE(game.Continue()) << game.Message();
}

static bool HasHalfOf(const std::string& bundle, const std::filesystem::path& folder)
{
	for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
		if (entry.path().extension() == ".part" && entry.path().parent_path().filename() == bundle)
			return entry.file_size() > 90'000;
	return false;
}

TEST(Title, KilledInTheMiddleOfThePatch)
{
	Surroundings around;
	HasPlayedBefore(around);
	const std::string last = around.bundles["LocalUnit"];
	around.server.Misbehave(last, eMischief::Silence);
	const pid_t player = ::fork();
	if (player == 0)
	{
		TitleGame game(around);
		game.Press("SystemMessageUnit/kYesBtn");
		game.RunUntil([&] { return HasHalfOf("localunit", around.folder.Path()); });
		::kill(::getpid(), SIGKILL);
	}
	ASSERT_GT(player, 0);
	int end = 0;
	::waitpid(player, &end, 0);
	ASSERT_TRUE(WIFSIGNALED(end));
	around.server.Misbehave(last, eMischief::None);
	const uint64_t sent = around.server.Sent();
	TitleGame game(around);
	EXPECT_TRUE(game.Continue()) << game.Message();
	EXPECT_EQ(around.server.Requests(around.bundles["UI_Common"]), 1);
	EXPECT_LT(around.server.Sent() - sent, 150'000u) << "half of the last bundle was here already";
	EXPECT_EQ(game.world.Get<Assets>().ReadFile("Test/LocalUnit.txt"), "this is LocalUnit");
}

TEST(Title, ACatalogThatLacksWhatThePatchNeeds)
{
	Surroundings around;
	HasPlayedBefore(around);
	const std::string json = CatalogWriter().Finish(), place = "live/GALAXY/0.0.1/Addressables/catalog_0.0.1.";
	around.server.Put(place + "json", json);
	around.server.Put(place + "hash", Sha256(json));
	TitleGame game(around);
	EXPECT_TRUE(game.RunUntil([&] { return game.Message().starts_with(game.texts.GetText("Msg_Patch_Missing")); }))
		<< game.Message();
	EXPECT_FALSE(game.IsReady());
}

TEST(Title, TheServerGoesOnToANewVersion)
{
	Surroundings around;
	HasPlayedBefore(around);
	TitleGame game(around);
	ASSERT_TRUE(game.Continue());

	BundleWriter system;
	const std::string before = around.server.Content("live/GALAXY/0.0.1/AssetBundles/system");
	const auto tables = Bundle::FromBytes(before);
	for (size_t i = 0; i < tables->Count(); ++i)
		system.Add(std::string(tables->Name(i)), tables->ReadPacked(tables->Name(i)));
	system.Add("news.asset", "new");
	const std::string bytes = system.Finish();
	const auto listOf = [](const std::string& bundle) {
		BundleManifest manifest;
		manifest.bundles["system"] = { Sha256(bundle), bundle.size() };
		BundleWriter list;
		list.Add(BundleManifest::kName, manifest.Write());
		return list.Finish();
	};
	for (const char* kind : { "json", "hash" })
		around.server.Put(std::string("live/GALAXY/0.0.2/Addressables/catalog_0.0.2.") + kind,
			around.server.Content(std::string("live/GALAXY/0.0.1/Addressables/catalog_0.0.1.") + kind));
	around.server.Put("live/GALAXY/0.0.2/AssetBundles/system", bytes);
	around.server.Put("live/GALAXY/0.0.2/AssetBundles/Android", listOf("an older one"));
	around.PutServer(R"({ "galaxy_store_version": 1, "galaxy_server": true, "galaxy_bundle_version": "0.0.2" })");

	AppMgr::Instance().LoadScene(eSceneType::Title);
	ASSERT_TRUE(game.RunUntil([&] { return game.Message() == game.texts.GetText("Msg_Patch_Damaged"); })) << "halfway through";
	around.server.Put("live/GALAXY/0.0.2/AssetBundles/Android", listOf(bytes));
	EXPECT_TRUE(game.Continue()) << game.Message();
	std::shared_ptr<AssetBytes> news;
	TaskScope tasks;
	const TaskHandle loading = tasks.Start([](std::shared_ptr<AssetBytes>& news) -> Task {
		news = co_await ResourceMgr::Instance().LoadAssetBundleAsync<AssetBytes>("system", "news.asset");
	}(news));
	game.RunUntil([&] { return !loading.IsRunning(); });
	ASSERT_TRUE(news);
	EXPECT_EQ(news->View(), "new");
}

TEST(Title, TheServerChangesDuringThePatch)
{
	Surroundings around;
	HasPlayedBefore(around);
	around.server.Remove(around.bundles["SoundUI"]);
	TitleGame game(around);
	ASSERT_TRUE(game.Press("SystemMessageUnit/kYesBtn"));
	ASSERT_TRUE(game.RunUntil([&] { return game.Message() == game.texts.GetText("Msg_Patch_Missing"); })) << game.Message();
	around.PutCatalog({}); // the new version does without it
	EXPECT_TRUE(game.Continue()) << game.Message();
}

TEST(Title, DownloadedDataCanBeClearedAndFetchedAgain)
{
	Surroundings around;
	HasPlayedBefore(around);
	TitleGame game(around);
	ASSERT_TRUE(game.Continue());
	ASSERT_TRUE(game.Press("TitlePopup/kCacheClearBtn"));
	ASSERT_TRUE(game.Press("SystemMessageUnit/kYesBtn"));
	const std::string question = game.texts.GetText("Msg_Additional_Download_Data", FormatSize(around.bytes));
	ASSERT_TRUE(game.RunUntil([&] { return game.Message() == question; })) << game.Message();
	EXPECT_TRUE(game.Continue()) << game.Message();
	EXPECT_EQ(around.server.Requests(around.bundles["UI_Common"]), 2);
}

TEST(Title, TheServerDecidesWhoMayEnter)
{
	struct Case
	{
		const char* name;
		const char* json;
		const char* message; // none: the game is ready
	};
	const Case cases[] = {
		{ "another store version", R"({ "galaxy_store_version": 7, "galaxy_server": true })", "Msg_UpdateNotice_Desc" },
		{ "no store version at all", R"({ "galaxy_server": true })", "Msg_UpdateNotice_Desc" },
		{ "closed without a reason", R"({ "galaxy_store_version": 1 })", "Msg_Network_ServerConnectionFailed" },
		{ "closed for a while", R"({ "galaxy_store_version": 1, "maintenance-type": "MaintenanceNoTime" })",
			"Msg_MaintenanceNoTime_Desc" },
		{ "closed, but open to this device",
			R"({ "galaxy_store_version": 1, "galaxy_bundle_version": "0.0.1", "nocheckdid": ["0123456789abcdef0123456789abcdef"] })",
			nullptr },
	};
	for (const Case& c : cases)
	{
		SCOPED_TRACE(c.name);
		Surroundings around;
		HasPlayedBefore(around);
		around.PutServer(c.json);
		TitleGame game(around);
		if (c.message)
			EXPECT_TRUE(game.RunUntil([&] { return game.Message() == game.texts.GetText(c.message); })) << game.Message();
		else
			EXPECT_TRUE(game.Continue()) << game.Message();
		EXPECT_EQ(game.Message().find("[E]"), std::string::npos) << "a text is missing";
	}
}

/// As the game comes: no server, nothing to download.
TEST(Title, ContentOnTheDisk)
{
	Surroundings around;
	HasPlayedBefore(around);
	TitleGame game(around, [](Config& config) {
		config._network = config._updateBundle = false;
		config._patchServerAddr = "file://" DRAVIX_BUILD_DIR "/game/patch/";
	});
	EXPECT_TRUE(game.RunUntil([&] { return game.IsReady(); })) << game.Message();
	EXPECT_EQ(around.server.Requests(), 0);
}

TEST(Title, SizesAndSpeed)
{
	EXPECT_EQ(FormatSize(0), "0 Bytes");
	EXPECT_EQ(FormatSize(500), "500.00 Bytes");
	EXPECT_EQ(FormatSize(1536), "1.50 KB");
	EXPECT_EQ(FormatSize(1048576), "1.00 MB");
	DownloadProgress progress(2 << 20, 0);
	progress.Update(1 << 20, 0.4);
	EXPECT_EQ(progress.Text(), "(1.00 MB / 2.00 MB) (0 Bytes/s)");
	progress.Update(1 << 20, 1);
	EXPECT_EQ(progress.Text(), "(1.00 MB / 2.00 MB) (1.00 MB/s)");
	EXPECT_EQ(progress.Share(), 0.5f);
}
