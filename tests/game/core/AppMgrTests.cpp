/*
 * Wakes an AppMgr inside a GameWorld and checks what it does to the renderer, the host, the input,
 * the saved data and the session. What the app should find on waking, such as a device, stored
 * values or assets, has to be in place before AppMgr::Instance() is first called. After that the
 * tests change settings, log errors or pause the world, and read the results from the parts that
 * GameWorld holds. Each round of a loop builds a new GameWorld, so no app is carried over between
 * cases.
 */
#include "GameWorld.h"
#include "engine/asset/Assets.h"
#include "engine/core/Files.h"
#include "engine/device/Input.h"
#include "engine/render/Renderer.h"
#include "engine/widget/UIKit.h"
#include "game/base/Utility.h"
#include "game/core/AppMgr.h"
#include "game/core/Notifications.h"
#include "tests/support/Errors.h"

#include <gtest/gtest.h>

#include <unistd.h>

using enum eSAVETYPE;

TEST(AppMgr, FixesEverythingWhenItWakes)
{
	GameWorld game;
	game.saved.Store().SetText("INITUUID", "old");
	Object& camera = game.world.Create("Camera");
	camera.SetTag("MainCamera");
	camera.Add<Camera>();
	AppMgr& app = AppMgr::Instance();

	EXPECT_EQ(app.Owner().Name(), "AppMgr");
	EXPECT_EQ(&Application::Instance(), &app) << "rules know it by another name";
	EXPECT_FALSE(game.saved.Store().Has("INITUUID"));
	EXPECT_EQ(game.host->FrameRate(), 60);
	EXPECT_EQ(game.world.Get<Renderer>().QualityLevel(), 2);
	EXPECT_TRUE(camera.Find<Camera>()->hasPostEffects);
	EXPECT_FALSE(game.world.Get<Input>().HasMultiTouch());
	EXPECT_EQ(app.ServerType, eDravixServerType::NONE);
	EXPECT_EQ(Platform::Inst().GetKind(), Platform::Kind::AOS);
	// Level 2 above is therefore a default in use and not a stored choice.
	EXPECT_FALSE(game.saved.HasKey(GRAPHIC_QUALITY_LEVEL)) << "nobody has chosen yet";

	// Comparing addresses shows that the same object survives, not a new one with equal values.
	game.world.OpenScene("Lobby");
	EXPECT_EQ(&AppMgr::Instance(), &app) << "it lives on in the next scene";
}

TEST(AppMgr, ShapeOfTheScreen)
{
	// The new height keeps the shape at a width of 1280: 1000 / 1500 * 1280 gives 853. Screens
	// narrower than 16:9 widen the view by 16/9 over their own ratio, so 1.5 gives 1.185, while
	// 4:3 would give 1.333 and is held at 1.2. A ratio of 2.22 is not yet wide, 2.26 is.
	const struct
	{
		int width, height;
		float fieldOfView;
		bool isWide;
		int newHeight;
	} cases[] = {
		{ 1280, 720, 1, false, 720 },
		{ 2400, 1080, 1, false, 576 },
		{ 1500, 1000, 1.1851852f, false, 853 },
		{ 1024, 768, 1.2f, false, 960 },
		{ 2000, 1000, 1, false, 640 },
		{ 2260, 1000, 1, true, 566 },
	};
	for (const auto& c : cases)
	{
		Device device;
		device.screenWidth = c.width;
		device.screenHeight = c.height;
		GameWorld game(device);
		const AppMgr& app = AppMgr::Instance();
		SCOPED_TRACE(c.width);
		EXPECT_EQ(app.DeviceWidth, c.width);
		EXPECT_FLOAT_EQ(app.FieldOfViewRatio, c.fieldOfView);
		EXPECT_EQ(app.IsWideScreen, c.isWide);
		EXPECT_EQ(game.world.Get<Renderer>().ScreenWidth(), 1280);
		EXPECT_EQ(game.world.Get<Renderer>().ScreenHeight(), c.newHeight);
	}
}

TEST(AppMgr, ScreensLearnOfTheNotch)
{
	Device device;
	device.screenWidth = 2560;
	device.screenHeight = 1440;
	// The width shrinks from 2560 to 1280, so the margins are halved too.
	device.notch = { 100, 40, 0, 0 };
	GameWorld game(device);
	AppMgr::Instance();
	EXPECT_EQ(game.world.Get<UIKit>().SafeMargins(), Vec4(50, 20, 0, 0)) << "in pixels of the new resolution";
}

TEST(AppMgr, WeakDevicesDoWithoutHdr)
{
	// The first two rows fix the limit at exactly 4000 megabytes. The last two show that plenty of
	// memory does not help if the graphics name does not qualify.
	const struct
	{
		int memory;
		const char* graphics;
		bool hdr;
	} cases[] = {
		{ 4000, "Adreno (TM) 740", true },
		{ 3999, "Adreno (TM) 740", false },
		{ 8000, "Mali-G78", false },
		{ 8000, "Adreno(TM) 640", false },
	};
	for (const auto& c : cases)
	{
		Device device;
		device.memoryMegabytes = c.memory;
		device.graphicsName = c.graphics;
		GameWorld game(device);
		Renderer& renderer = game.world.Get<Renderer>();
		// HDR is switched on everywhere first, so that a false afterwards can only come from the
		// app.
		for (int level = 0; level < 4; level++)
			renderer.QualityOf(level).hdr = true;
		AppMgr::Instance();
		EXPECT_EQ(renderer.QualityOf(3).hdr, c.hdr) << c.memory << c.graphics;
		EXPECT_EQ(renderer.ActiveQuality().hdr, c.hdr);
	}
}

TEST(AppMgr, TheFirstRunLooksBetterThanWhatItStores)
{
	GameWorld game;
	game.saved.Store().SetInt("_ShaderWarmUp", 1); // there is no configuration, so the version is empty
	AppMgr& app = AppMgr::Instance();
	Renderer& renderer = game.world.Get<Renderer>();
	EXPECT_EQ(renderer.QualityLevel(), 2);
	// The 9 would come back if nothing were stored, so a 1 proves that waking has written the
	// value.
	EXPECT_EQ(game.saved.GetValueToInteger(GRAPHIC_QUALITY_LEVEL, 9), 1);
	EXPECT_EQ(game.saved.GetValueToInteger(GRAPHIC_FRAME_RATE_LEVEL, 9), 1);
	app.SetQualityLevel();
	EXPECT_EQ(renderer.QualityLevel(), 1);

	// Saved values have no effect until SetQualityLevel is called. Frame rate level 0 then means
	// 30 frames, no anti-aliasing means one sample, and light level 2 means four lights per
	// object.
	game.saved.SetValue(GRAPHIC_QUALITY_LEVEL, 3);
	game.saved.SetValue(GRAPHIC_FRAME_RATE_LEVEL, 0);
	game.saved.SetValue(GRAPHIC_ANTI_ALIANCING, false);
	game.saved.SetValue(GRAPHIC_LIGHT_EFFECT_LEVEL, 2);
	app.SetQualityLevel();
	EXPECT_EQ(game.host->FrameRate(), 30);
	const Quality& quality = renderer.ActiveQuality();
	EXPECT_EQ(quality.samples, 1);
	EXPECT_EQ(quality.lightsPerObject, 4);
	EXPECT_EQ(quality.shadowDistance, 25);
	EXPECT_EQ(quality.upscaling, eUpscaling::Sharp);

	game.saved.SetValue(GRAPHIC_QUALITY_LEVEL, 77);
	app.SetQualityLevel();
	EXPECT_EQ(renderer.QualityLevel(), 3) << "a damaged setting";
}

TEST(AppMgr, EachStartFindsWhatTheLastOneLeft)
{
	ExpectError("The settings file was damaged");
	// The process number keeps test runs at the same time out of each other's folder.
	const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("dravix-start-" + std::to_string(getpid()));
	BundleWriter builtIn;
	builtIn.Add("System/Config.json", R"({ "_version": "1.2.3", "_network": false })");
	const Files files(folder);
	files.Write("Resources.bundle", builtIn.Finish());

	// Each call plays one whole run of the game. The store is local, so it is closed before the
	// next start or before the file is overwritten.
	const auto start = [&](int expectedQuality) {
		GameWorld game;
		Settings store(folder / "settings.db");
		FSaveData saved(store, folder / "device.key");
		// Has to happen before the app wakes, since it takes its configuration from the bundle in
		// this folder.
		game.world.Put<Assets>(std::make_unique<Assets>(game.world, AssetFolders{ folder, {} }));
		AppMgr& app = AppMgr::Instance();
		EXPECT_FALSE(app.ConfigData._network);
		EXPECT_EQ(game.world.Get<Renderer>().QualityLevel(), expectedQuality);
		// The key begins with the version from the configuration, here 1.2.3.
		store.SetInt("1.2.3_ShaderWarmUp", 1); // the title screen has done it
		app.SetQualityLevel();
		game.world.Quit();
	};
	start(2);
	start(1);
	files.Write("settings.db", std::string(9000, '?'));
	// A fresh start would show level 2, so the 1 proves that the earlier settings were recovered.
	start(1); // from the last good copy
	std::filesystem::remove_all(folder);
}

TEST(AppMgr, ErrorsShowInQaBuildsOnly)
{
	ExpectError("hidden");
	ExpectError("seen");
	ExpectError("too late");
	GameWorld game;
	AppMgr& app = AppMgr::Instance();
	app.SetEvent_ErrorMessageEvent();
	Log::Error("hidden");
	// Lets the first error pass while IsQA is still false. Without this step it could still be
	// waiting when the flag changes.
	game.Step();
	app.IsQA = true;
	Log::Error("seen");
	Log::Warning("harmless");
	game.Step();
	// ASSERT stops the test here, because the lines below read the first message.
	ASSERT_EQ(game.ui.messages.size(), 1u);
	// Only the first line is compared. What follows it is left open.
	EXPECT_EQ(game.ui.messages[0].substr(0, 5), "seen\n");
	EXPECT_EQ(game.host->LastCopied(), game.ui.messages[0]);
	app.RemoveEvent_ErrorMessageEvent();
	Log::Error("too late");
	game.Step();
	EXPECT_EQ(game.ui.messages.size(), 1u);
}

TEST(AppMgr, RestsAndComesBack)
{
	EmptyScenes scenes;
	// Coming back leads to a message only after 1200 seconds or more, in a network game, outside
	// the title and without a connection. Each row after the second changes one of these
	// conditions.
	const struct
	{
		const char* name;
		eSceneType scene;
		bool network;
		double seconds;
		bool message;
		bool isConnected = false;
	} cases[] = {
		{ "just in time", eSceneType::Lobby, true, 1199, false },
		{ "too late", eSceneType::Lobby, true, 1200, true },
		{ "long gone, but the game has run on", eSceneType::Lobby, true, 5000, false, true },
		{ "offline, nobody waits", eSceneType::Lobby, false, 5000, false },
		{ "the title has no connection", eSceneType::Title, true, 5000, false },
	};
	for (const auto& c : cases)
	{
		SCOPED_TRACE(c.name);
		GameWorld game;
		AppMgr& app = AppMgr::Instance();
		app.ConfigData._network = c.network;
		app.SetSceneType(c.scene);
		game.session.isConnected = c.isConnected;
		// One end that lies after the server's time gives exactly one notification to schedule.
		game.session.facts.departmentEnds = { DateTime(2026, 1, 1, 1) };
		game.session.facts.serverTime = DateTime(2026, 1, 1);

		game.world.Pause(true);
		const bool plays = c.scene != eSceneType::Title;
		EXPECT_EQ(game.session.saves, plays ? 1 : 0);
		EXPECT_EQ(game.world.Get<Notifications>().Scheduled().size(), plays ? 1u : 0u);
		game.clock->Advance(c.seconds);
		// Stopped on purpose, so that the check for 1 below shows that the way back to the title
		// sets time running again.
		game.world.SetTimeScale(0);
		game.world.Pause(false);
		EXPECT_EQ(game.ui.messages.size(), c.message ? 1u : 0u);
		if (c.message)
		{
			game.ui.confirmed();
			game.Step(5);
			EXPECT_EQ(app.SceneType, eSceneType::Title);
			EXPECT_EQ(game.world.TimeScale(), 1);
		}
		// Clears the save made by the pause, so that the one made by quitting is counted alone.
		game.session.saves = 0;
		game.world.Quit();
		EXPECT_EQ(game.session.saves, 1) << "a window may close without having rested";
		EXPECT_EQ(game.session.disconnects, 1);
	}
}

TEST(AppMgr, ComingBackWithoutHavingRested)
{
	GameWorld game;
	AppMgr::Instance().SetSceneType(eSceneType::Lobby);
	// No pause came before, so there is no time of rest to measure and no message may appear.
	game.world.Pause(false);
	EXPECT_TRUE(game.ui.messages.empty());
}
