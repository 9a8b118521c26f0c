#include "game/tables/BattleConfig.h"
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
	EXPECT_EQ(battle.CAM_TWEEN_CURVE.At(1), 2);
}

TEST(Settings, AllFaultsAreNamed)
{
	BattleConfig battle;
	try
	{
		battle.Load(
		    R"({ "LOOK_CAM_TEST": "no", "Cam_Shake_Type": "Sideways", "AggroValueByClass": [1, 2.5], "Buff_LIMT_CNT": 9, "Cam_Shake_Factor": [1] })",
		    "battle.json");
		FAIL();
	}
	catch (const SettingsError& error)
	{
		EXPECT_STREQ(error.what(),
		    "battle.json: Cam_Shake_Type: Must be one of Default, Axis_X, Axis_Y, Axis_Z, _MAX_, not \"Sideways\".\n"
		    "battle.json: Cam_Shake_Factor: Must be 2 numbers in brackets, not [1].\n"
		    "battle.json: AggroValueByClass[1]: Must be a whole number that fits, not 2.5.\n"
		    "battle.json: LOOK_CAM_TEST: Must be true or false, not \"no\".\n"
		    "battle.json: Buff_LIMT_CNT: There is no such setting.");
	}
	EXPECT_THROW(battle.Load("{", "battle.json"), SettingsError);
}
