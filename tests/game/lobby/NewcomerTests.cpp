/*
 * Follows new and seasoned accounts through what the lobby offers them. The long test walks from
 * the first start through bonus, mail, renaming, decorating and options, then restarts and
 * compares the second visit with values kept from the first. Its steps build on one another: the
 * bonus arrives by mail, and the mail is emptied before the gold is counted. The short test checks
 * which notice dots are shown at two levels.
 */
#include "LobbyPlayer.h"

#include "game/base/FSaveData.h"
#include "game/core/Host.h"
#include "game/rules/Goods.h"
#include "game/services/SoundManager.h"
#include "game/state/MailData.h"
#include "game/ui/common/UIInputFieldPopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/lobby/bonus/UIDailyLoginBonusPopup.h"
#include "game/ui/lobby/scenery/LobbyThema.h"

/// The whole first visit by taps alone, on a machine that has never run the game.
TEST(Newcomer, SettlesInAndFindsEverythingAsItWasLeft)
{
	Player player({ .servers = { .configure = [](Config& config) { config.TutorialFlag = false; } } });
	player.Tap("LanguageSelectPopup/ApplyBtn");
	player.Tap("LawPopup/OkBtn");
	player.Tap("kBtnStart");
	player.WaitFor("DailyLoginBonusPopup/kStampObj");
	player.Wait(1.2f); // it stays until the stamp has dried
	player.TakePicture("lobby-first-bonus");
	player.Tap("DailyLoginBonusPopup/CloseBtn");
	player.WaitUntilGone<UIDailyLoginBonusPopup>();
	DismissPopups(player);
	// Kept for the second visit, where an unchanged date shows that no further bonus was given.
	const DateTime bonusDay = player.Info().UserData.LoginBonusRecentDate;
	EXPECT_TRUE(bonusDay.IsSet());

	const size_t units = player.Info().UnitList.size();
	// Read before the mail is taken, as the bonus reaches the account only with it.
	const int64_t gold = GetHaveCount(player.Info(), eREWARDTYPE::GOODS, 0);
	EXPECT_TRUE(player.Sees("kMailBtn/kMailNotice")) << "before the mailbox was ever opened";
	player.Tap("kMailBtn");
	EXPECT_EQ(player.Read("kMailCountLabel"), Text("Mail_RemainCount", 4)) << "three pupils and the bonus";
	player.Tap("kGetAllBtn");
	// New pupils may be introduced before the rewards appear. Polled by the wait, this skips
	// whatever introduction is open and ends once the reward popup exists, however many came
	// before.
	const auto skipIntroductions = [&] {
		if (player.CanTap("kSkipBtn"))
			player.Tap("kSkipBtn");
		return player.Screen<UIRewardGetPopup>() != nullptr;
	};
	player.WaitUntil(skipIntroductions, "the rewards");
	player.WaitFor<UIRewardGetPopup>();
	EXPECT_EQ(player.Read("kMailCountLabel"), Text("Mail_RemainCount", 0));
	DismissPopups(player);
	EXPECT_EQ(GetHaveCount(player.Info(), eREWARDTYPE::GOODS, 0), gold + 10000) << "the first day's bonus";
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
	player.Tap(player.Row("kBGFList", 1));
	player.Tap("UnitTab");
	player.Tap(player.Row("kCharacterFList", 4));
	player.Tap("LobbyEditPopup/CloseBtn");

	player.Tap("kOptionBtn");
	// The first choice of this tab is the 30 frames checked after the restart.
	player.Tap(player.WaitFor("kFrameRateTab").Child(0));
	player.Tap("SoundBtn");
	// Switches off the second sound row, which the second visit reads as a music volume of 0.
	player.Tap(*player.WaitFor("kSoundRoot").Child(1).FindChild("kToggle"));
	player.Tap("LanguageBtn");
	player.TapText("Español");
	player.Tap("kBaseOKBtn");
	player.WaitForText(Text("MainOption_SaveDesc"));
	DismissPopups(player);

	// Copies, because the restart loads the account and the stage anew and the comparison needs
	// the values from before it.
	const UserData user = player.Info().UserData;
	const size_t allUnits = player.Info().UnitList.size();
	const auto places = Stage().GetCurrentThemaData().PosList;
	player.Restart();
	player.Tap("kBtnStart");
	player.WaitFor<UIMainPopup>();
	DismissPopups(player);
	player.TakePicture("lobby-second-visit");
	EXPECT_EQ(player.Read("kAccountPanel/kNameLabel"), "Bell");
	// The button's text shows that the chosen language was loaded again.
	EXPECT_EQ(player.Read("BattleBtn"), "Combate");
	EXPECT_EQ(player.Info().UserData.Goods, user.Goods);
	// Compared within a second instead of exactly; a second bonus would have moved the date by
	// more.
	EXPECT_LT(std::abs((player.Info().UserData.LoginBonusRecentDate - bonusDay).TotalSeconds()), 1) << "one bonus a day";
	EXPECT_EQ(player.Info().UnitList.size(), allUnits);
	EXPECT_TRUE(player.Info().MailList.empty());
	EXPECT_EQ(player.GetWorld().Get<Host>().FrameRate(), 30);
	EXPECT_EQ(SoundManager::Instance().GetVolume(eSndType::BGM), 0);
	EXPECT_EQ(Stage().GetThemaPrefData()->ThemaID, 2);
	EXPECT_EQ(Stage().GetCurrentThemaData().PosList, places);
	EXPECT_FALSE(FSaveData::Instance().GetValueToBoolean(eSAVETYPE::LOBBY_DIALOGUE, true));
}

TEST(Newcomer, SeesOnlyWhereSomethingWaitsToBeTaken)
{
	// The dot on the shop shows at both levels, while the one on the book shows at 24 and not at
	// 6, so it depends on the level.
	for (const auto& [level, isInvited] : { std::pair(24, true), std::pair(6, false) })
	{
		Player player(
			{ .account = Account::Seasoned().With([level](GameInfo& info) { info.UserData.Level = level; }), .scene = "Lobby" });
		EXPECT_TRUE(player.Sees("MainPopup/kShopNoticeObj"));
		EXPECT_EQ(player.Sees("MainPopup/kBookNoticeObj"), isInvited);
		player.TakePicture("lobby-dots");
	}
}
