/*
 * Checks how JSON text is laid over settings that already hold defaults. Loading replaces the
 * members that the text names and leaves the rest, a text with faults ends in one SettingsError
 * that lists them by place, and entries of the lists are then looked up by key. Each test builds
 * its own objects and loads literals, so the tests share no state and can run in any order.
 */
#include "game/tables/BattleConfig.h"
#include "game/tables/Config.h"
#include "game/tables/DisplayInfo.h"
#include "game/tables/GameConfig.h"
#include "game/tables/SettingsError.h"

#include <gtest/gtest.h>

TEST(Settings, AFileChangesOnlyWhatItNames)
{
	GameConfig game;
	EXPECT_EQ(game.InitSlotCount, 13107300);
	EXPECT_EQ(game.UnitSellPriceByGrade.size(), 7u);
	game.Load(
		R"({ "AccountMaxLevel": 60, "RankColor": ["#FF0000", "#00FF0080"], "InitMailList": [{ "kRewardType": "ITEM", "kRewardValue": 3 }] })",
		"game.json");
	EXPECT_EQ(game.AccountMaxLevel, 60);
	EXPECT_EQ(game.MaxSelCnt, 50);
	// Six digits leave alpha at 1. With eight the last pair is alpha, so 80 gives 128 / 255.
	EXPECT_EQ(game.RankColor, (std::vector<Color>{ { 1, 0, 0, 1 }, { 0, 1, 0, 128 / 255.0f } }));
	ASSERT_EQ(game.InitMailList.size(), 1u);
	EXPECT_EQ(game.InitMailList[0].kRewardType, eREWARDTYPE::ITEM);

	BattleConfig battle;
	EXPECT_EQ(battle.LobbyWeaponChangeAni, eAnimation::WeaponChange);
	EXPECT_FLOAT_EQ(battle.BattleCameraOffsetCurve.At(0.25f), 0.25f);
	battle.Load(
		R"({ "BattleCameraOffset": [[1, 2, 3], [4, 5, 6.5]], "LobbyTouchAniList": ["Run"], "CAM_TWEEN_CURVE": [[0, 2, 0, 0]] })",
		"battle.json");
	EXPECT_EQ(battle.BattleCameraOffset[1], Vec3(4, 5, 6.5f));
	// The text gives a single key, so the curve is constant and At(1) is that key's 2.
	EXPECT_EQ(battle.CAM_TWEEN_CURVE.At(1), 2);
}

TEST(Settings, AllFaultsAreNamed)
{
	Config config;
	try
	{
		config.Load(R"({
			"_network": "no",
			"_serviceType": "Globe", // remarks are fine
			"ServerPort": [1, 2, 3,
				70000, 5],
			"_storeVersion": 9, "_verison": "1.0"
		})",
			"config.json");
		FAIL();
	}
	catch (const SettingsError& error)
	{
		// The lines are counted from the opening brace: 70000 stands on the fifth, although its
		// list begins on the fourth. The faults do not come in the order of the lines, and only
		// the beginning is compared because a list of setting names follows.
		const std::string beginning =
			"config.json:5: ServerPort[3]: Must be a whole number that fits, not 70000.\n"
			"config.json:3: _serviceType: Must be one of Global, Steam, not \"Globe\".\n"
			"config.json:2: _network: Must be true or false, not \"no\".\n"
			"config.json:6: _verison: There is no such setting. Did you mean '_version'? Write one of: ";
		EXPECT_EQ(std::string(error.what()).substr(0, beginning.size()), beginning);
	}
	EXPECT_THROW(config.Load("{", "config.json"), SettingsError);
}

TEST(Settings, FiguresAreFoundByTheirKeys)
{
	GachaUnitInfo scenes;
	scenes.Load(R"({ "kGachaUnitList": [{ "UnitTID": 7, "MiddleData": { "Scale": 2 } }, { "UnitTID": 7 }] })", "scenes.json");
	const cGachaUnitInfo* pupil = scenes.FindUnit(7);
	ASSERT_TRUE(pupil);
	EXPECT_EQ(scenes.FindUnit(8), nullptr);
	// The text names only MiddleData, which is index 1, so index 0 must still hold its defaults.
	EXPECT_EQ(pupil->GetInfoData(0)->BeforeAnim, eAnimation::TurnStart);
	EXPECT_EQ(pupil->GetInfoData(0)->AfterAnim, eAnimation::BattleIdle);
	EXPECT_EQ(pupil->GetInfoData(1)->Scale, 2) << "the first entry counts";
	EXPECT_EQ(pupil->GetInfoData(2), nullptr);

	UnitSkillColorInfo colors;
	// UnitTID and IsBoss form the key together, so these two are no duplicates. The boss entry
	// names no colour and keeps white.
	colors.Load(
		R"({ "UnitSkillColors": [{ "UnitTID": 7, "TopColor": "#FF0000" }, { "UnitTID": 7, "IsBoss": true }] })", "colors.json");
	EXPECT_EQ(colors.FindUnit(7, false)->TopColor, Color(1, 0, 0, 1));
	EXPECT_EQ(colors.FindUnit(7, true)->TopColor, Color(1, 1, 1, 1));
}
