#include "LobbyPlayer.h"

#include "game/base/FSaveData.h"
#include "game/ui/common/UIInputFieldPopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"

/// The whole first visit by taps alone, on a machine that has never run the game.
TEST(Newcomer, SettlesInAndFindsEverythingAsItWasLeft)
{
	Player player;
	player.Tap("LanguageSelectPopup/ApplyBtn");
	player.Tap("LawPopup/OkBtn");
	player.Tap("kBtnStart");
	player.WaitFor<UIMainPopup>();
	DismissPopups(player);
	const DateTime bonusDay = player.Info().UserData.LoginBonusRecentDate;
	EXPECT_TRUE(bonusDay.IsSet());

	const size_t units = player.Info().UnitList.size();
	player.Tap("kMailBtn");
	player.Tap("kGetAllBtn");
	player.WaitFor<UIRewardGetPopup>();
	DismissPopups(player);
	EXPECT_GT(player.Info().UnitList.size(), units);

	player.Wait(6); // the greeting
	TouchPupil(player, 0);
	player.WaitFor("kCharTalkUnit");

	player.Tap("kAccountPanel");
	player.Tap("EditNameBtn");
	player.Type("kInput", "Bell");
	player.Tap("kPriceBtn");
	player.Tap("kYesBtn");
	player.WaitUntilGone<UIInputFieldPopup>();
	DismissPopups(player);
	EXPECT_EQ(player.Read("kAccountPanel/kNameLabel"), "Bell");

	player.Tap("BGChangeBtn");
	player.Tap("kDialogueToggle");
	player.Tap("UnitTab");
	player.Tap(player.Row("kCharacterFList", 4));
	player.Tap("LobbyEditPopup/CloseBtn");

	player.Tap("kOptionBtn");
	player.Tap("LanguageBtn");
	player.TapText("Español");
	player.Tap("kBaseOKBtn");
	player.Tap("MessagePopup/kOkBtn");
	DismissPopups(player);

	const UserData user = player.Info().UserData;
	const size_t allUnits = player.Info().UnitList.size();
	const auto places = Stage().GetCurrentThemaData().PosList;
	player.Restart();
	player.Tap("kBtnStart");
	player.WaitFor<UIMainPopup>();
	DismissPopups(player);
	player.TakePicture("lobby-second-visit");
	EXPECT_EQ(player.Read("kAccountPanel/kNameLabel"), "Bell");
	EXPECT_EQ(player.Read("BattleBtn"), "Batalla");
	EXPECT_EQ(player.Info().UserData.Goods, user.Goods);
	EXPECT_LT(std::abs((player.Info().UserData.LoginBonusRecentDate - bonusDay).TotalSeconds()), 1) << "one bonus a day";
	EXPECT_EQ(player.Info().UnitList.size(), allUnits);
	EXPECT_EQ(Stage().GetCurrentThemaData().PosList, places);
	EXPECT_FALSE(FSaveData::Instance().GetValueToBoolean(eSAVETYPE::LOBBY_DIALOGUE, true));
}
