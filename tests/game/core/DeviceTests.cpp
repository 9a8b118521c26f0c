/*
 * Runs a status display, a device camera view, a language switch and several free object helpers
 * inside a GameWorld and checks what they leave in the scene. Components are wired by hand through
 * their public fields, then GameWorld::Step moves the clock and the world on. The same call
 * carries on the coroutines started in a TaskScope, so a test has to step enough frames before it
 * looks at their results.
 */
#include "GameWorld.h"
#include "engine/widget/UIKit.h"
#include "game/core/DeviceBatteryAndDate.h"
#include "game/core/DeviceCameraScreenShot.h"
#include "game/core/Languages.h"
#include "game/core/ObjectTools.h"
#include "tests/support/Errors.h"

#include <gtest/gtest.h>

TEST(DeviceBatteryAndDate, ShowsTimeAndBattery)
{
	Device device;
	device.batteryLevel = 0.4f;
	device.isCharging = true;
	GameWorld game(device);
	game.clock->SetUtc(DateTime(2026, 3, 1, 9, 4, 30));
	Object& object = game.world.Create("Status");
	DeviceBatteryAndDate& status = object.Add<DeviceBatteryAndDate>();
	status.kTimeLabel = &object.AddChild("Time").Add<Label>();
	status.kBatteryGauge = &object.AddChild("Battery").Add<Sprite>();
	status.kChargingSprite = &object.AddChild("Charging").Add<Sprite>();
	// 119 steps of 0.25 s make 29.75 s, so the clock stands at 09:04:59.75 and the label has not
	// been written yet. One more step makes 30 s and 09:05:00.
	game.Step(119, 0.25f);
	EXPECT_EQ(status.kTimeLabel->Text(), "");
	game.Step(1, 0.25f);
	EXPECT_EQ(status.kTimeLabel->Text(), "09:05");
	// The expectations ask the host again instead of repeating 0.4, so they hold for whatever
	// level it reports. The colour line compares two truths: the gauge is green exactly when the
	// host says it is charging.
	EXPECT_EQ(status.kBatteryGauge->FillAmount(), game.host->ReadBattery().level);
	EXPECT_EQ(status.kBatteryGauge->GetColor() == (Color{ 0, 1, 0 }), game.host->ReadBattery().isCharging);
	EXPECT_EQ(status.kChargingSprite->Owner().IsActive(), game.host->ReadBattery().isCharging);
}

TEST(DeviceCamera, StartsSwitchesAndEnds)
{
	GameWorld game;
	Object& main = game.world.Create("Main");
	main.SetTag("MainCamera");
	const Camera& mainCamera = main.Add<Camera>();
	Object& object = game.world.Create("View");
	DeviceCameraScreenShot& view = object.Add<DeviceCameraScreenShot>();
	view.deviceCamera = &game.world.Create("Behind").Add<Camera>();
	view.background = &game.world.Create("Background").Add<Picture>();
	game.Step();
	EXPECT_FALSE(view.background->Owner().IsActive());

	// Starting changes the main camera from clearing with the sky to clearing depth, and CamEnd
	// has to put the sky back and hide the picture again.
	view.CamStart();
	EXPECT_TRUE(view.IsCamAvailable());
	EXPECT_EQ(mainCamera.clearMode, eClearMode::Depth);
	view.OnClick_SwitchCamra();
	EXPECT_EQ(view.background->Flip(), eFlip::Horizontal);
	view.OnClick_SwitchCamra();
	EXPECT_EQ(view.background->Flip(), eFlip::None);
	game.Step();
	view.CamEnd();
	EXPECT_FALSE(view.IsCamAvailable());
	EXPECT_EQ(mainCamera.clearMode, eClearMode::Sky);
	EXPECT_FALSE(view.background->Owner().IsActive());

	game.world.Get<DeviceCameras>().SetStandIns({ { "Selfie", true } });
	view.CamStart();
	EXPECT_FALSE(view.IsCamAvailable()) << "only the back camera starts";
	view.OnClick_SwitchCamra();
	EXPECT_FALSE(view.IsCamAvailable());
	EXPECT_TRUE(view.background->Owner().IsActive());
}

TEST(Languages, ChangeAsAWholeOrNotAtAll)
{
	TestApplication app;
	struct Source : TextSource
	{
		std::shared_ptr<const TitleStringTable> LoadTitle() override
		{
			auto table = std::make_shared<TitleStringTable>();
			// The key comes first, then Korean, Japanese, English, the two Chinese scripts and
			// Spanish.
			table->Strings.Add({ "Start", "시작", "スタート", "Start", "开始", "開始", "Empezar" });
			return table;
		}
		TaskOf<std::shared_ptr<const StringTable>> LoadGame() override
		{
			// The wait puts at least one frame between the request and the new table. This is what
			// lets the test see the old language while the new one is loading.
			co_await NextFrame();
			if (fails)
				throw std::runtime_error("no connection");
			auto table = std::make_shared<StringTable>();
			// "[&Start]" is replaced by the text of that key in the same language, here taken from
			// the title table: Spanish gives "Empezar ya", English "Start now".
			table->Strings.Add({ "Play", "놀다", "遊ぶ", "[&Start] now", "玩", "玩", "[&Start] ya" });
			co_return table;
		}
		bool fails = false;
	};
	GameWorld game;
	Source source;
	TaskScope tasks;
	const FLocalizeString& texts = game.texts;

	EXPECT_TRUE(InitLocalize_Title(eLANGUAGE::ESP));
	EXPECT_EQ(texts.GetText("Start"), "Empezar");
	tasks.Start(InitLocalize(eLANGUAGE::ESP, false));
	game.Step(2);
	EXPECT_EQ(texts.GetText("Play"), "Empezar ya");

	// The flag is read after the frame's wait, so it must be set before the step. The failed
	// change has to leave both the texts and the UIKit language at Spanish.
	source.fails = true;
	ExpectError("no connection");
	tasks.Start(InitLocalize(eLANGUAGE::CHT, true));
	game.Step(2);
	EXPECT_EQ(texts.GetText("Play"), "Empezar ya");
	EXPECT_EQ(game.world.Get<UIKit>().Language(), "es");

	source.fails = false;
	tasks.Start(InitLocalize(eLANGUAGE::ENG, true));
	EXPECT_EQ(texts.GetText("Start"), "Empezar") << "the old language stays until the new one is there";
	game.Step(2);
	EXPECT_EQ(texts.GetText("Play"), "Start now");
	EXPECT_EQ(game.world.Get<UIKit>().Language(), "en");
}

TEST(ObjectTools, Layers)
{
	GameWorld game;
	Object& root = game.world.Create("Root");
	Object& effect = root.AddChild("Effect");
	Object& below = effect.AddChild("Below");
	effect.SetLayer(eLayer::TransparentFX);
	// The effect stands on layer 1 and is passed over, but the walk still goes on to its child:
	// below becomes 7 while effect stays 1.
	SetLayer(root, 7, true, 12);
	EXPECT_EQ(root.Layer(), 7);
	EXPECT_EQ(effect.Layer(), 1);
	EXPECT_EQ(below.Layer(), 7);
	// This is the counterpart: it moves what is on layer 1 and leaves the root at 7. Afterwards
	// the effect is on 9 and no longer counts as a transparent one.
	ForceChangeTransparentFXLayer(root, 9, true);
	EXPECT_EQ(root.Layer(), 7);
	EXPECT_EQ(effect.Layer(), 9);
	SetLayer(root, 3, false);
	EXPECT_EQ(effect.Layer(), 9);
	ChangeLayersRecursively(root, "UI");
	EXPECT_EQ(below.Layer(), 5);
	// The object exists but has no camera yet, which gives null. Once it has one, it is found even
	// while its object is inactive.
	EXPECT_EQ(GetComponentInChildrenByName<Camera>(root, "Below"), nullptr);
	Camera& camera = below.Add<Camera>();
	below.SetActive(false);
	EXPECT_EQ(GetComponentInChildrenByName<Camera>(root, "Below"), &camera);
}

TEST(ObjectTools, CountersRunUpInWholeNumbers)
{
	const struct
	{
		float to, duration, last;
		// A target of 2.7 ends at 2, since fractions are cut off, and a duration of zero delivers
		// the target in a single call.
		size_t steps;
	} cases[] = { { 10, 1, 10, 50 }, { 2.7f, 1, 2, 50 }, { 5, 0, 5, 1 } };
	for (const auto& c : cases)
	{
		GameWorld game;
		TaskScope tasks;
		std::vector<float> values;
		tasks.Start(UpdateRoutineValue([&](float value) { values.push_back(value); }, 0, c.to, c.duration));
		// 30 frames of 0.05 s make 1.5 s, enough for a run of one second. About 50 values in that
		// time mean one per 0.02 s, so a single frame may deliver several.
		game.Step(30);
		EXPECT_NEAR(static_cast<double>(values.size()), static_cast<double>(c.steps), 1);
		EXPECT_TRUE(std::is_sorted(values.begin(), values.end()));
		EXPECT_EQ(values.back(), c.last);
	}
}

TEST(ObjectTools, PlacesOnTheScreen)
{
	GameWorld game;
	const Camera& world = game.world.Create("World").Add<Camera>();
	Object& screen = game.world.Create("Screen");
	Camera& ui = screen.Add<Camera>();
	ui.isOrthographic = true;
	ui.orthographicSize = 1;
	// The helper is given the layer and not this camera, so the mask is what lets it find the
	// right one.
	ui.cullingMask = MaskOf(eLayer::UI);
	ui.order = 5;
	screen.SetPosition({ 10, 0, -3 });
	const int layer = static_cast<int>(eLayer::UI);
	// The point lies in the middle of the world camera's view, so it lands in the middle of the UI
	// camera, at x 10. The depth is dropped: z is 0, not the camera's -3.
	const Vec3 middle = GetUIPosFrom3DPos(world, layer, { 0, 0, 5 });
	EXPECT_NEAR(middle.x, 10, 1e-4f);
	EXPECT_NEAR(middle.y, 0, 1e-4f);
	EXPECT_EQ(middle.z, 0);
	// This far-off place is the answer for points that cannot be seen: behind the camera, or well
	// outside its view.
	const Vec3 far(4000, 4000, 0);
	EXPECT_EQ(GetUIPosFrom3DPos(world, layer, { 0, 0, -5 }), far);
	EXPECT_EQ(GetUIPosFrom3DPos(world, layer, { 50, 0, 5 }), far);
	EXPECT_EQ(GetUIPosFrom3DPos(world, layer, { 0, 50, 5 }), far);
	EXPECT_NE(GetUIPosFrom3DPos(world, layer, { 0, -3.5f, 5 }), far) << "its head may still be seen";
	// Measured from the UI camera at (10, 0) with a half height of 1: 11 - 10 = 1 and 2 - 0 = 2,
	// with z set to 0.
	EXPECT_EQ(GetUIKitAbsoluteLocalPos(game.world, { 11, 2, 7 }), Vec3(1, 2, 0));
	EXPECT_NEAR(Get3DPos(world, { 640, 360 }, 5).z, 5, 1e-4f);
}
