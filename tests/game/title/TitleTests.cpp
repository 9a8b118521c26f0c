/*
 * Plays the start of the game from the choice of language to the title that waits for a touch, and
 * breaks the server, the network, the disk or the process on the way. Most tests make Surroundings
 * first and a TitlePlayer on them second, so the server and the folder outlive the game and a
 * second player can find what the first one left. A typical test spoils something, waits for the
 * message that the player gets, mends it, and lets Continue show that the same game recovers. The
 * request counts of the server then tell whether anything was fetched twice or too early.
 */
#include "TitlePlayer.h"

#include "engine/asset/Assets.h"
#include "game/core/AppMgr.h"
#include "game/protocol/GateMessages.h"
#include "game/protocol/LoginMessages.h"
#include "game/screens/Widgets.h"
#include "game/title/DownloadProgress.h"
#include "game/title/TitleUIManager.h"
#include "game/title/UIAccountCodePopup.h"
#include "game/title/UILoadTipPopup.h"

#include <gtest/gtest.h>

#include <csignal>
#include <thread>

#include <sys/resource.h>
#include <sys/wait.h>

TEST(Title, TheFirstStartAsksForLanguageTermsAndDownload)
{
	Surroundings around;
	TitlePlayer player(around);
	player.TapText("Español");
	player.Tap("LanguageSelectPopup/ApplyBtn");
	// Closing the terms is no agreement: the next touch brings them back, and so does a restart.
	// The language is remembered by then, so the restart begins with the terms.
	player.Tap("LawPopup/CloseBtn");
	player.Tap("TitlePopup/kBtnProgress");
	player.WaitFor("LawPopup/OkBtn");
	player.Restart();
	player.Tap("LawPopup/LanguageBtn"); // he cannot read them
	player.TapText("English");
	player.Tap("LanguageSelectPopup/ApplyBtn");
	player.WaitForText("I agree");
	player.Tap("LawPopup/OkBtn");
	// The size in the question must be the sum of all three bundles, as nothing has been
	// downloaded yet.
	player.WaitForMessage(Text("Msg_Additional_Download_Data", FormatSize(around.bytes)));
	player.Continue();

	player.Restart();
	// Only waits and taps nothing, so a question of any kind would let this run out of time.
	player.WaitUntil(TitlePlayer::IsReady, "the second start, which asks nothing");
}

/// With all bundles and what they need of each other, where the other tests have three small ones.
TEST(Title, NothingIsDownloadedBeforeThePlayerAgrees)
{
	Surroundings around;
	const std::string folder = "live/GALAXY/0.0.1/Addressables";
	// The catalog and its hash belong together and are replaced as a pair. The bundles it lists
	// are not put on the server, since only the requests for them count here.
	for (const char* file : { "/catalog_0.0.1.json", "/catalog_0.0.1.hash" })
		around.server.Put(folder + file, ReadMade(folder + file));
	const auto catalog = Catalog::Parse(ReadMade(folder + "/catalog_0.0.1.json"), folder);
	// Counts the bundles that were asked for at least once, not the requests.
	const auto requested = [&] {
		return std::ranges::count_if(
			catalog->Bundles(), [&](const BundleInfo& bundle) { return around.server.Requests(bundle.url) > 0; });
	};
	TitlePlayer player(around);
	player.Tap("LanguageSelectPopup/ApplyBtn");
	player.Tap("LawPopup/OkBtn");
	player.Tap("SystemMessageUnit/kNoBtn");
	player.WaitFor("TitlePopup/kBtnProgress");
	EXPECT_EQ(requested(), 0);

	// The refusal is not remembered: the next start asks again, and only the yes lets requests go
	// out.
	player.Restart();
	player.Tap("SystemMessageUnit/kYesBtn");
	player.WaitUntil([&] { return requested() > 0; }, "the download");
}

TEST(Title, ItSurvivesWhateverTheServerDoes)
{
	for (const char* fault : { "content catalog", "list of bundles", "the bundle system", "is damaged" })
		ExpectError(fault);
	const std::string content = "live/GALAXY/0.0.1/";
	// One fault at one place: either the server misbehaves with the proper file, or it properly
	// serves a wrong one.
	struct Case
	{
		const char* name;
		std::string path; // a label stands for its bundle
		eMischief mischief;
		const char* replaced; // the file holds this instead
		const char* message;
	};
	// The message depends on how far the start had come and on the kind of damage. Tables that
	// arrive whole but wrong are reported as damaged, while the same file cut off counts as a bad
	// connection. For a bundle, wrong bytes and a lost connection are told apart in the same way.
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
		around.HasPlayedBefore();
		// Asked with contains first, because the index operator would add an empty entry for a
		// plain path, and the check at the end goes through all entries.
		const bool isBundle = around.bundles.contains(c.path);
		const std::string path = isBundle ? around.bundles[c.path] : c.path;
		if (c.replaced)
			around.server.Put(path, c.replaced);
		around.server.Misbehave(path, c.mischief);
		// Two real seconds instead of sixty, so that the test need not wait long. It must be set
		// before the player is made, which reads it once for the setup.
		if (c.mischief == eMischief::Silence)
			around.silence = 2;

		TitlePlayer player(around);
		// Bundles are fetched only after this question; the other faults show themselves before
		// it.
		if (isBundle)
			player.Tap("SystemMessageUnit/kYesBtn");
		player.WaitForMessage(Text(c.message));
		EXPECT_FALSE(player.IsReady());

		// Ending the mischief does not bring back a file that was replaced, so that one is written
		// again below.
		around.server.Misbehave(path, eMischief::None);
		if (c.path == "version.json")
			around.server.Put(path, R"({ "version-live": "1.0.0" })");
		else if (c.replaced)
			around.PutServer(R"({ "galaxy_store_version": 1, "galaxy_server": true, "galaxy_bundle_version": "0.0.1" })");
		player.Continue();

		// In the bundle cases UI_Common was already here when SoundUI failed, so the second
		// attempt must not ask for it again.
		EXPECT_EQ(around.server.Requests(around.bundles["UI_Common"]), 1) << "what was whole came twice";
		for (const auto& [label, bundle] : around.bundles)
			EXPECT_EQ(player.GetWorld().Get<Assets>().ReadFile("Test/" + label + ".txt"), "this is " + label);
	}
}

TEST(Title, NoServerAtAll)
{
	// With a network but no answer the server is to blame; without any network the device is, and
	// the message says so.
	const std::pair<eReachability, const char*> cases[] = {
		{ eReachability::LocalNetwork, "Msg_Network_ServerConnectionFailed" },
		{ eReachability::None, "Msg_Network_Disconnected" },
	};
	for (const auto& [reachability, message] : cases)
	{
		Surroundings around;
		around.HasPlayedBefore();
		around.device.reachability = reachability;
		// This runs after the usual settings and so replaces the address. Nothing is expected to
		// listen on port 1.
		TitlePlayer player(around, [](Config& config) { config._patchServerAddr = "http://127.0.0.1:1/"; });
		player.WaitForMessage(Text(message));
		// Changed in the running game, so the next attempt has to read the address again and not
		// keep the one it started with.
		AppMgr::Instance().ConfigData._patchServerAddr = around.server.Address();
		player.Continue();
	}
}

TEST(Title, APatchServerWithoutTlsNamesNoGameServer)
{
	Surroundings around;
	around.HasPlayedBefore();
	TitlePlayer player(around, [&](Config& config) { // the same server, by an address that is not this machine's own
		config._patchServerAddr = Replace(around.server.Address(), "127.0.0.1", "0.0.0.0");
	});
	player.WaitForMessage(Text("Msg_Network_ServerConnectionFailed"));
	// No request at all shows that the address itself was turned down, and not an answer from it.
	EXPECT_EQ(around.server.Requests("version.json"), 0);
}

/// No file can grow beyond half a bundle while it lives.
struct FullDisk
{
	// Limits the size of files for the whole process. The signal has to be ignored because by
	// default it ends the process; ignored, the write fails with an error that the game can
	// report.
	FullDisk()
	{
		::getrlimit(RLIMIT_FSIZE, &before);
		::signal(SIGXFSZ, SIG_IGN);
		// Only the soft limit is lowered. The hard one stays, since an ordinary process could not
		// raise it again afterwards.
		const rlimit full{ 100'000, before.rlim_max };
		::setrlimit(RLIMIT_FSIZE, &full);
	}
	~FullDisk() { ::setrlimit(RLIMIT_FSIZE, &before); }
	rlimit before;
};

TEST(Title, AFullDisk)
{
	Surroundings around;
	around.HasPlayedBefore();
	TitlePlayer player(around);
	// Waits for the question before the limit is set, so that only the download meets the full
	// disk and not the files written before it.
	player.WaitFor("SystemMessageUnit/kYesBtn");
	{
		// The limit ends with this block, so Continue finds room again.
		const FullDisk full;
		player.Tap("SystemMessageUnit/kYesBtn");
		player.WaitForMessage(Text("Msg_Patch_NoRoom"));
	}
	player.Continue();
}

static bool HasHalfOf(const std::filesystem::path& bundleFolder)
{
	// With the error code a folder that does not exist yet is simply empty; without it the
	// iterator would throw.
	std::error_code notYet;
	for (const auto& entry : std::filesystem::directory_iterator(bundleFolder, notYet))
		if (entry.path().extension() == ".part")
			return entry.file_size() > 90'000;
	return false;
}

// The game runs in a child process that can be killed, while the server stays in this one and
// keeps its counts. A second game, in this process, then has to go on from the files that the
// first one left.
TEST(Title, KilledInTheMiddleOfThePatch)
{
	Surroundings around;
	around.HasPlayedBefore();
	const std::string last = around.bundles["LocalUnit"];
	around.server.Misbehave(last, eMischief::Silence);
	const pid_t game = around.server.Fork();
	if (game == 0)
	{
		// An exception must not leave the child's part, or the child would go on as a second test
		// runner. With noexcept it ends the child at once, and the _exit below skips the exit
		// handlers that belong to the parent.
		[&]() noexcept {
			TitlePlayer player(around);
			player.Continue(); // hangs at the silent server
		}();
		::_exit(0);
	}
	ASSERT_GT(game, 0);
	while (!HasHalfOf(around.folder / "content/Shared/localunit"))
	{
		// With WNOHANG the call returns 0 as long as the child lives, so a child that ends early
		// fails the test instead of leaving this loop waiting forever.
		ASSERT_EQ(::waitpid(game, nullptr, WNOHANG), 0) << "it has ended by itself";
		std::this_thread::sleep_for(std::chrono::milliseconds(5));
	}
	::kill(game, SIGKILL);
	::waitpid(game, nullptr, 0);
	around.server.Misbehave(last, eMischief::None);
	// Taken after the kill, so that only the bytes for the second game are counted.
	const uint64_t sent = around.server.Sent();
	TitlePlayer player(around);
	player.Continue();
	EXPECT_EQ(around.server.Requests(around.bundles["UI_Common"]), 1);
	// The rest of the last bundle is about 100'000 bytes and the small files come on top. Starting
	// it from the beginning would take about 200'000 and break the limit.
	EXPECT_LT(around.server.Sent() - sent, 150'000u) << "half of the last bundle was here already";
	EXPECT_EQ(player.GetWorld().Get<Assets>().ReadFile("Test/LocalUnit.txt"), "this is LocalUnit");
}

// Describes the bundle with the hash and size of the bytes that the server has, so a copy that was
// already downloaded still fits. It holds no label but the one of its asset.
static CatalogWriter OnlyUICommon(const Surroundings& around)
{
	const std::string bytes = around.server.Content(around.bundles.at("UI_Common"));
	CatalogWriter catalog;
	catalog.AddAsset("Test/UI_Common.txt", catalog.AddBundle("UI_Common", Sha256(bytes), bytes.size()), { "UI_Common" });
	return catalog;
}

TEST(Title, ACatalogThatLacksWhatThePatchNeeds)
{
	Surroundings around;
	around.HasPlayedBefore();
	const std::string json = OnlyUICommon(around).Finish(), place = "live/GALAXY/0.0.1/Addressables/catalog_0.0.1.";
	// Written directly and not by PutCatalog, which would add the very labels that are to be
	// missing.
	around.server.Put(place + "json", json);
	around.server.Put(place + "hash", Sha256(json));
	TitlePlayer player(around);
	ExpectError("Measuring the download");
	player.WaitForMessage(Text("Msg_Patch_Missing"));
	EXPECT_FALSE(player.IsReady());
}

TEST(Title, TheServerGoesOnToANewVersion)
{
	Surroundings around;
	around.HasPlayedBefore();
	TitlePlayer player(around);
	player.Continue();

	BundleWriter system;
	const std::string before = around.server.Content("live/GALAXY/0.0.1/AssetBundles/system");
	const auto tables = Bundle::FromBytes(before);
	// Copies all entries and adds one, so the tables stay good while the bytes and the hash of the
	// bundle become new.
	for (size_t i = 0; i < tables->Count(); ++i)
		system.Add(std::string(tables->Name(i)), tables->ReadPacked(tables->Name(i)));
	system.Add("news.asset", "new");
	const std::string bytes = system.Finish();
	// A list with the one entry "system", holding the hash and size of whatever is passed in. So
	// it can announce the real bundle or a different one.
	const auto listOf = [](const std::string& bundle) {
		BundleManifest manifest;
		manifest.bundles["system"] = { Sha256(bundle), bundle.size() };
		BundleWriter list;
		list.Add(BundleManifest::kName, manifest.Write());
		return list.Finish();
	};
	// The catalog keeps its content and only moves to the new version, which leaves the system
	// bundle as the one thing that has changed.
	for (const char* kind : { "json", "hash" })
		around.server.Put(std::string("live/GALAXY/0.0.2/Addressables/catalog_0.0.2.") + kind,
			around.server.Content(std::string("live/GALAXY/0.0.1/Addressables/catalog_0.0.1.") + kind));
	around.server.Put("live/GALAXY/0.0.2/AssetBundles/system", bytes);
	// Announces the hash of another text, so the system bundle that arrives cannot match and is
	// reported as damaged.
	around.server.Put("live/GALAXY/0.0.2/AssetBundles/Android", listOf("an older one"));
	around.PutServer(R"({ "galaxy_store_version": 1, "galaxy_server": true, "galaxy_bundle_version": "0.0.2" })");

	ExpectError("bundle system");
	// Goes back to the title within the running game, where the files and the state of version
	// 0.0.1 are still present.
	AppMgr::Instance().LoadScene(eSceneType::Title);
	player.WaitForMessage(Text("Msg_Patch_Damaged"));
	around.server.Put("live/GALAXY/0.0.2/AssetBundles/Android", listOf(bytes));
	player.Continue();
	std::shared_ptr<AssetBytes> news;
	// The pointer is handed over as a parameter, because captures of the lambda would not last as
	// long as the coroutine.
	player.Await([](std::shared_ptr<AssetBytes>& news) -> Task {
		news = co_await ResourceMgr::Instance().LoadAssetBundleAsync<AssetBytes>("system", "news.asset");
	}(news));
	ASSERT_TRUE(news);
	EXPECT_EQ(news->View(), "new");
}

TEST(Title, TheServerChangesDuringThePatch)
{
	Surroundings around;
	around.HasPlayedBefore();
	// The catalog still lists the bundle, so the lack shows only when the download asks for it.
	around.server.Remove(around.bundles["SoundUI"]);
	TitlePlayer player(around);
	player.Tap("SystemMessageUnit/kYesBtn");
	player.WaitForMessage(Text("Msg_Patch_Missing"));
	// Unlike the bare catalog of the test above, this one has all labels, and SoundUI just has no
	// bundle any more. To get on, the game has to read the catalog anew and not merely repeat the
	// download.
	around.PutCatalog(OnlyUICommon(around)); // the new version does without it
	player.Continue();
}

TEST(Title, DownloadedDataCanBeClearedAndFetchedAgain)
{
	Surroundings around;
	around.HasPlayedBefore();
	TitlePlayer player(around);
	player.Continue();
	player.Tap("TitlePopup/kCacheClearBtn");
	player.Tap("SystemMessageUnit/kYesBtn");
	const std::string question = Text("Msg_Additional_Download_Data", FormatSize(around.bytes));
	// The full size is asked for again, so the clearing has removed all three bundles and not only
	// some.
	player.WaitForMessage(question);
	player.Continue();
	// Once before the clearing and once after it.
	EXPECT_EQ(around.server.Requests(around.bundles["UI_Common"]), 2);
}

TEST(Title, NobodySignsInWhileThePatchIsStillConnecting)
{
	Surroundings around;
	around.HasPlayedBefore();
	TitlePlayer player(around);
	// Possible only now, for the scripted server is made while the player is being built. Without
	// an answer to this request the connection stays at the gate.
	around.gameServers->Ignore(GateC2S::ReqLoginSvrList);
	player.Tap("SystemMessageUnit/kYesBtn");
	player.Tap("TitlePopup/kVideoSkipBtn");
	player.WaitUntil([&] { return around.gameServers->CountOf(GateC2S::ReqLoginSvrList) == 1; }, "the gate");
	player.Tap("TitlePopup/kAccountConnectBtn");
	TitleUIManager::Instance()->OnClick_Start(); // as an account popup does that was opened a moment earlier
	// Leaves time for a wrong popup or login request to turn up; checked at once, their absence
	// would prove nothing.
	player.Wait(1);
	EXPECT_FALSE(player.Sees("AccountCodePopup/NewUserBtn"));
	EXPECT_EQ(around.gameServers->CountOf(LoginC2S::ReqAccountAuthLogin), 0);
}

TEST(Title, TheServerDecidesWhoMayEnter)
{
	struct Case
	{
		const char* name;
		const char* json;
		const char* message; // none: the game is ready
	};
	// A missing store version counts like a wrong one, and a missing galaxy_server means closed.
	// The list of devices opens a closed server and takes the device's id either plainly or as a
	// digest. Only the cases that get in need a bundle version, since the others stop before the
	// patch.
	const Case cases[] = {
		{ "another store version", R"({ "galaxy_store_version": 7, "galaxy_server": true })", "Msg_UpdateNotice_Desc" },
		{ "no store version at all", R"({ "galaxy_server": true })", "Msg_UpdateNotice_Desc" },
		{ "closed without a reason", R"({ "galaxy_store_version": 1 })", "Msg_Network_ServerConnectionFailed" },
		{ "closed for a while", R"({ "galaxy_store_version": 1, "maintenance-type": "MaintenanceNoTime" })",
			"Msg_MaintenanceNoTime_Desc" },
		{ "closed, but open to this device",
			R"({ "galaxy_store_version": 1, "galaxy_bundle_version": "0.0.1", "nocheckdid": ["0123456789abcdef0123456789abcdef"] })",
			nullptr },
		{ "closed, but open to this device by its digest",
			R"({ "galaxy_store_version": 1, "galaxy_bundle_version": "0.0.1", "nocheckdid": ["3eb1bd439947eb762998e566ccc2e099c791118b2f40579cc4f7da2b5061b7f9"] })",
			nullptr },
	};
	for (const Case& c : cases)
	{
		SCOPED_TRACE(c.name);
		Surroundings around;
		around.HasPlayedBefore();
		around.PutServer(c.json);
		TitlePlayer player(around);
		if (c.message)
			player.WaitForMessage(Text(c.message));
		else
			player.Continue();
	}
}

TEST(Title, AsItComesTheGameNeedsNoServer)
{
	// A player without any setup gets the settings as they are delivered, so no server is made
	// here and no download is asked for.
	Player player;
	player.Tap("LanguageSelectPopup/ApplyBtn");
	player.Tap("LawPopup/OkBtn");
	player.WaitUntil(TitlePlayer::IsReady, "the title to be ready");
	EXPECT_TRUE(player.HasHeard("title"));
}

TEST(Title, SizesAndSpeed)
{
	EXPECT_EQ(FormatSize(0), "0 Bytes");
	EXPECT_EQ(FormatSize(500), "500.00 Bytes");
	// The units go by 1024, so 1536 is one and a half. Bytes have decimals too, except for a plain
	// zero.
	EXPECT_EQ(FormatSize(1536), "1.50 KB");
	EXPECT_EQ(FormatSize(1048576), "1.00 MB");
	DownloadProgress progress(2 << 20, 0);
	// Both updates report the same half of the 2 MB. After 0.4 seconds no speed is shown yet;
	// after a full second it is 1 MB in 1 s.
	progress.Update(1 << 20, 0.4);
	EXPECT_EQ(progress.Text(), "(1.00 MB / 2.00 MB) (0 Bytes/s)");
	progress.Update(1 << 20, 1);
	EXPECT_EQ(progress.Text(), "(1.00 MB / 2.00 MB) (1.00 MB/s)");
	EXPECT_EQ(progress.Share(), 0.5f);
}

TEST(Title, TheTipsStepRoundThreePupils)
{
	Player player({ .account = Account() });
	// The three portraits share one name, so they are gathered from the whole tree. Find below
	// gives the one that is shown, and its place in this list tells which.
	const std::vector<Object*> portraits = [&] {
		std::vector<Object*> found;
		for (Picture* picture : player.Open<UILoadTipPopup>().Owner().FindAllInTree<Picture>(true))
			if (picture->Owner().Name() == "kPortraitList")
				found.push_back(&picture->Owner());
		return found;
	}();
	ASSERT_EQ(portraits.size(), 3u);
	// From the first portrait, left wraps round to index 2, right wraps back to 0, and right again
	// goes to 1.
	for (const auto& [arrow, shown] : { std::pair{ "Arrow_LBtn", 2u }, { "Arrow_RBtn", 0u }, { "Arrow_RBtn", 1u } })
	{
		player.Tap(arrow);
		EXPECT_EQ(player.Find("kPortraitList"), portraits[shown]);
	}
	// The back key must leave this popup open, for the next line still taps its button.
	player.PressBack();
	player.Tap("LoadTipPopup/CloseBtn");
	player.WaitUntilGone<UILoadTipPopup>();
	player.Open<UILoadTipPopup>();
	// It was left at index 1, so the first portrait shows that opening starts afresh.
	EXPECT_EQ(player.Find("kPortraitList"), portraits[0]);
}

TEST(Title, TheBackKeyClosesWhatHasACross)
{
	Player newcomer;
	newcomer.WaitFor("LanguageSelectPopup/ApplyBtn");
	newcomer.Settle();
	newcomer.PressBack(); // which keeps the language of the device
	newcomer.Tap("LawPopup/OkBtn");
	newcomer.WaitUntil([] { return TitleUIManager::Instance()->IsWaitingForTouch(); }, "the title");
	EXPECT_FALSE(newcomer.Sees("kAccountConnectBtn")) << "offline there is nobody to sign in to";
	// Opened directly, because the button that leads to it is not shown offline.
	newcomer.Open<UIAccountCodePopup>();
	newcomer.PressBack();
	newcomer.WaitUntilGone<UIAccountCodePopup>();
	newcomer.Tap("kCacheClearBtn");
	newcomer.WaitForText(Text("ManageAccount_ClearCacheData_Desc"));
	newcomer.PressBack();
	EXPECT_FALSE(newcomer.Sees("SystemMessageUnit"));
}
