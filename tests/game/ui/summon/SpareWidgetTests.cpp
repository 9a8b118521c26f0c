// The widgets that only the scene WidgetTest places.
#include "game/demo/TestComponents.h"
#include "game/ui/common/widgets/GaugeUnits.h"
#include "game/ui/common/widgets/IdleWidgets.h"
#include "game/ui/common/widgets/UIBattleToolTipUnit.h"
#include "game/ui/common/widgets/UIBookCardCinemaUnit.h"
#include "tests/support/game/Player.h"

// Runs seldom-used widgets inside one small scene and checks the texts, fills and visibility that
// a player would see. The fixture opens the scene anew for each test, so no test inherits the
// state of another. Tests reach a component below "Widgets" through Unit and call it directly,
// then let time pass on the player and read the screen by object path. Time matters here, as
// gauges, fades and the clock change over several frames.
struct SpareWidgets : testing::Test
{
	template <class T>
	T& Unit()
	{
		return *player.Find("Widgets")->FindInTree<T>(true);
	}
	float Fill(const char* path) { return player.Find(path)->Find<ImageWidget>()->FillAmount(); }

	Player player{ { .account = Account(), .scene = "WidgetTest" } };
};

TEST_F(SpareWidgets, TheGaugePreviewsChangesAndCountsItsBars)
{
	UIHPGaugeUnit& gauge = Unit<UIHPGaugeUnit>();
	gauge.InitUIGaugeUnit(50, 200);
	// 50 + 500 stops at the maximum of 200. The label tells the new amount at once, while the bar
	// still stands at the old 50 / 200 = 0.25.
	gauge.Add(500);
	EXPECT_EQ(player.Read("HPGauge/kLabel"), "200 / 200");
	EXPECT_EQ(Fill("HPGauge/kGaugeSpr"), 0.25f);
	player.Wait(1);
	gauge.Sub(100);
	// A loss works the other way round: the bar drops at once to 100 / 200, and the sprite behind
	// it still marks the old full value.
	EXPECT_EQ(Fill("HPGauge/kSubSpr"), 1);
	EXPECT_EQ(Fill("HPGauge/kGaugeSpr"), 0.5f);

	gauge.Set(300, 300, true);
	EXPECT_EQ(player.Read("HPGauge/kLabel"), "x 3");
	EXPECT_EQ(Fill("HPGauge/kGaugeSpr"), 1);
	// 300 - 175 leaves 125. With bars of 100 that is one full bar and a quarter, hence the fill of
	// 0.25 and no count.
	gauge.Sub(175);
	EXPECT_EQ(Fill("HPGauge/kGaugeSpr"), 0.25f);
	EXPECT_FALSE(player.Sees("HPGauge/kLabel"));
}

TEST_F(SpareWidgets, TheJoystickRestsAndThePackageButtonsActionRunsOnce)
{
	Object& root = player.Find("Widgets")->AddChild("Idle");
	const VirtualJoystick& stick = root.Add<VirtualJoystick>();
	for (const float share : { 0.1f, 0.9f })
	{
		player.TapAt(Vec2(share));
		player.Step();
		EXPECT_EQ(stick.IsInArea(), share < 0.3f);
		EXPECT_EQ(stick.Dir(), Vec3(0));
	}

	UISpecialPackageBtnUnit& button = root.Add<UISpecialPackageBtnUnit>();
	int runs = 0;
	button.Rendering = true;
	button.DisableAction = [&] { runs++; };
	player.Wait(0.2f);
	EXPECT_EQ(runs, 0);
	button.Rendering = false;
	player.Wait(0.2f);
	EXPECT_EQ(runs, 1);
}

TEST_F(SpareWidgets, AMilestoneGivesItsRewardOnlyWhileItIsDue)
{
	UIItemGaugeUnit& milestone = Unit<UIItemGaugeUnit>();
	std::vector<int> taken;
	milestone.SetCallback([&](int index) { taken.push_back(index); });
	int index = 0;
	// The milestone lies at 200, so 199 falls short, 200 is due, and the last is taken already.
	// Only index 1 may reach the callback.
	for (const auto& [score, isTaken] : { std::pair{ 199, false }, { 200, false }, { 200, true } })
	{
		milestone.InitGaugeUnit(index++, { eREWARDTYPE::GOODS, 0, 500 }, 100, 200, score, isTaken);
		player.Tap("ItemGauge/kItemSlot");
	}
	EXPECT_EQ(taken, std::vector{ 1 });
}

TEST_F(SpareWidgets, TheDeviceShowsItsClockAndItsCameras)
{
	player.Wait(25);
	EXPECT_EQ(player.Read("DeviceStatus"), "--:--");
	player.Wait(6);
	EXPECT_EQ(player.Read("DeviceStatus"), "12:00");

	player.Tap("CamStartBtn");
	player.Tap("CamSwitchBtn");
	EXPECT_TRUE(player.Sees("CameraPicture"));
	player.TakePicture("summon/spare-camera");
	player.Tap("CamEndBtn");
	EXPECT_FALSE(player.Sees("CameraPicture"));
}

TEST_F(SpareWidgets, TheRestShowsWhatItIsGiven)
{
	Unit<UIItemGaugeUnit>().InitGaugeUnit(1, { eREWARDTYPE::GOODS, 0, 500 }, 100, 200, 250, false);
	UIDispositionSkillBtnUnit& button = Unit<UIDispositionSkillBtnUnit>();
	button.Setup(3);
	button.SetGauge();
	EXPECT_FALSE(player.Sees("kMaxGaugeEffObjArr"));
	player.Wait(0.6f);
	EXPECT_TRUE(player.Sees("kMaxGaugeEffObjArr"));

	UIBookCardCinemaUnit& card = CreateBookCardUnit("Card", "Icon/Char/ListSlot/101_akane", *player.Find("kPanel"));
	// Kept from before the fade, because the old picture moves to BodyTex_1 and fades out there
	// while the current target shows the new one.
	const TexturePtr first = card.GetCurrentTaeget(eBookUnitTex::BODY)->GetTexture();
	card.CrossFadeUnitTexture("Icon/Char/ListSlot/ 102_lumi", 0.5f, eBookUnitTex::BODY);
	EXPECT_EQ(player.Find("BodyTex_1")->Find<Picture>()->GetTexture(), first);
	player.Wait(0.6f);
	EXPECT_EQ(player.Find("BodyTex_1")->Find<Picture>()->Alpha(), 0);
	EXPECT_EQ(card.GetCurrentTaeget(eBookUnitTex::BODY)->Alpha(), 1);

	for (const auto type : { eDispositionSkillType::None, eDispositionSkillType::Same, eDispositionSkillType::Other })
	{
		Unit<UIBattleToolTipUnit>().UpdateDisposition(type, 1, 0);
		player.Step();
	}
	player.TakePicture("summon/spare-widgets");
	player.Tap("EffectBtn");
	EXPECT_FALSE(player.Sees("BattleToolTip"));
	EXPECT_TRUE(player.Sees("Sparks"));
	player.WaitUntil([&] { return !player.Sees("Sparks"); }, "the effect to stop");
	EXPECT_NEAR(player.Find("Tilted")->LocalEuler().y, 5, 0.01f);
	Unit<ClippingTest>().StartClipping(true);
	player.TakePicture("summon/spare-clipping");
}
