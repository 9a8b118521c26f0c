/*
 * Checks how the application settles its server, version and group of assets, and how the one
 * Platform instance follows the device. The application tests set the fields of a TestApplication
 * by hand or from JSON and read the getters that combine them. The platform test releases and
 * creates the shared instance once for each system, and leaves none behind.
 */
#include "game/base/Application.h"
#include "game/base/Platform.h"
#include "tests/support/model/NullPorts.h"

#include <gtest/gtest.h>

TEST(Application, ServerOfTheTitleOrOfTheConfiguration)
{
	TestApplication app;
	app.ConfigData.ServerAddr[0] = "own";
	app.ServerPort = 7;
	EXPECT_EQ(app.GetServerAddr(), "own");
	// The 7 is ignored while ServerAddr is empty; it counts only once "told" is set below.
	EXPECT_EQ(app.GetServerPort(), 60008) << "a port without an address says nothing";
	app.ServerAddr = "told";
	EXPECT_EQ(app.GetServerAddr(), "told");
	EXPECT_EQ(app.GetServerPort(), 7);
	app.ServerAddr.clear();
	// With this flag the configured "own" no longer steps in for the empty ServerAddr.
	app.ConfigData._updateBundle = true;
	EXPECT_EQ(app.GetServerAddr(), "");
}

TEST(Application, ReadsWhatTheBuildSays)
{
	TestApplication app;
	app.ConfigData.Load(R"({ "_version": "1.0.10", "_serverSelectType": "CloudServer", "_patchServerAddr": "CgEcBA==",
		"_patchServerKey": "key" })",
		"Config.json");
	EXPECT_EQ(app.GetVersion(), 1010);
	EXPECT_EQ(app.GetServerAddr(), "----");
	EXPECT_EQ(app.GetServerPort(), 0);
	EXPECT_EQ(app.GetPath(), "adeo");
	// Without a key the address is returned as it stands, where above it was Base64 text that the
	// key turned into a path.
	app.ConfigData._patchServerKey.clear();
	app.ConfigData._patchServerAddr = "file:///content";
	EXPECT_EQ(app.GetPath(), "file:///content");
}

TEST(Application, ScenesHaveTheirGroupOfAssets)
{
	TestApplication app;
	const std::pair<eSceneType, eResourceLoadType> cases[] = {
		{ eSceneType::Title, eResourceLoadType::Lobby },
		{ eSceneType::Stage, eResourceLoadType::Game },
		{ eSceneType::VisualNovel, eResourceLoadType::VN },
		{ eSceneType::TestUI, eResourceLoadType::Lobby },
	};
	// The cases share one application, so their order counts: after TestUI, the scene before is
	// the VisualNovel of the third case.
	for (const auto& [scene, group] : cases)
	{
		app.SetSceneType(scene);
		EXPECT_EQ(app.ResType(), group) << EnumName(scene);
	}
	EXPECT_EQ(app.BeforeSceneType, eSceneType::VisualNovel);
}

TEST(Platform, FollowsTheSystemAndStays)
{
	TestApplication app;
	// The scene is set once and not again between the cases. The system that leads to Title has to
	// come last, or the later ones would find Title instead of Lobby.
	app.SetSceneType(eSceneType::Lobby);
	int logOuts = 0;
	const auto logOut = [&] { logOuts++; };
	const struct
	{
		eOperatingSystem system;
		Platform::Kind kind;
		eSceneType afterLogOut;
	} cases[] = {
		{ eOperatingSystem::Android, Platform::Kind::AOS, eSceneType::Lobby },
		{ eOperatingSystem::IPhone, Platform::Kind::IOS, eSceneType::Lobby },
		{ eOperatingSystem::Windows, Platform::Kind::WINOS, eSceneType::Lobby },
		{ eOperatingSystem::Other, Platform::Kind::_MAX_, eSceneType::Title },
	};
	for (const auto& c : cases)
	{
		Platform::Release();
		// After Release, Inst throws instead of making an instance by itself.
		EXPECT_THROW(Platform::Inst(), std::logic_error);
		Device device;
		device.system = c.system;
		device.uniqueId = "first";
		Platform::CreateStart(device, logOut);
		// A second CreateStart changes nothing: the instance keeps the ID "first".
		device.uniqueId = "second";
		Platform::CreateStart(device, logOut);
		EXPECT_EQ(Platform::Inst().GetDeviceUniqueID(), "first");
		EXPECT_EQ(Platform::Inst().GetKind(), c.kind);
		Platform::Inst().DoTestAckLogOut();
		EXPECT_EQ(app.SceneType, c.afterLogOut);
	}
	// The count runs over all four rounds, so just one of them may have called logOut.
	EXPECT_EQ(logOuts, 1);
	// A number outside the kinds tried above ends up as _MAX_.
	EXPECT_EQ(Platform::Create({}, static_cast<Platform::Kind>(7), {})->GetKind(), Platform::Kind::_MAX_);
	Platform::Release();
}
