/*
 * Opens the profile, its name and picture editors and the rank-up popup, and checks what they
 * show, accept and refuse. The profile tests go through the screens with taps and typing, then
 * compare the player's data, in two cases after a restart so that only what was kept counts. The
 * rank-up test opens its popup directly with a range of levels.
 */
#include "game/core/Host.h"
#include "game/screens/Widgets.h"
#include "game/state/SchoolData.h"
#include "game/ui/common/UIInputFieldPopup.h"
#include "game/ui/lobby/profile/UIUserProfileEditPopup.h"
#include "game/ui/lobby/profile/UIUserProfilePopup.h"
#include "game/ui/lobby/profile/UIUserRankUpPopup.h"
#include "tests/support/game/Player.h"

TEST(Profile, TellsOnlyWhatThereIs)
{
	Player player({ .account = Account() });
	player.Open<UIUserProfilePopup>();
	player.TakePicture("profile-newcomer");
	for (const char* part : { "kUIDLabel", "kCopyBtn", "kArenaRankLabel" })
		EXPECT_FALSE(player.Sees(part)) << part;
}

TEST(Profile, OnlyASoundNewNameIsTakenAndPaidFor)
{
	Player player({ .account = Account() });
	// A copy, not a reference, so the name and goods from before can still be compared after the
	// changes.
	const UserData before = player.Info().UserData;
	player.Open<UIUserProfilePopup>();
	player.Tap("EditNameBtn");
	// One name for each complaint: his own, one with markup, and one of 17 letters where 16 are
	// allowed.
	const std::pair<std::string, std::string> refused[] = {
		{ before.NickName, Text("NameChange_Error_Equals") },
		{ "[FF0000]Red", Text("TextChange_Error_WrongWord") },
		{ std::string(17, 'a'), Text("TextChange_Error_Length", 16) },
	};
	for (const auto& [name, complaint] : refused)
	{
		player.Type("kInput", name);
		player.Tap("kPriceBtn");
		player.WaitForText(complaint);
		// The input is not used again until the toast has gone, so the next complaint is seen by
		// itself.
		player.WaitUntil([&] { return !player.SeesText(complaint); }, "the toast to go");
	}
	const auto rename = [&](const std::string& name) {
		player.Type("kInput", name);
		player.Tap("kPriceBtn");
		player.Tap("kYesBtn");
		player.WaitUntilGone<UIInputFieldPopup>();
		EXPECT_EQ(player.Read("kNickNameLabel"), name);
	};
	rename("Bell");
	EXPECT_EQ(player.Info().UserData.Goods, before.Goods) << "his first name is a gift";
	player.Tap("EditNameBtn");
	rename("Chime");
	player.Restart();
	EXPECT_EQ(player.Info().UserData.NickName, "Chime");
	// The second change has its price, so the goods must differ from those that the first one left
	// untouched.
	EXPECT_NE(player.Info().UserData.Goods, before.Goods);
}

TEST(Profile, ASchoolsNameIsNoMarkup)
{
	Player player({ .account = Account() });
	player.Info().UserData.SchoolUID = 1;
	player.Info().SchoolData->SchoolName = "[FF0000]Red[-]";
	player.Open<UIUserProfilePopup>();
	// The label must give back the brackets as they are, instead of turning them into a colour.
	EXPECT_EQ(player.Read("kSchoolNameLabel"), "[FF0000]Red[-]");
}

TEST(Profile, TheEditorSavesWhatIsUnlockedAndRefusesTheRest)
{
	Player player({ .account = Account().Level(10).Unit(2) });
	player.Open<UIUserProfilePopup>();
	EXPECT_TRUE(player.Sees("kUserMarkNotice"));
	player.Tap("EditMarkBtn");
	player.WaitFor<UIUserProfileEditPopup>();
	player.Tap(player.Row("kEditFList", 1));
	player.Tap("FrameTab");
	player.Tap(player.Row("kFrameFList", 1));
	// This tap must be refused without undoing the one before: the mark saved at the end is still
	// that of row 1.
	player.Tap(player.Row("kFrameFList", 2)); // the tower's
	player.PressBack();
	player.Tap("kNoBtn"); // he is asked before his choice is lost
	player.Tap("SaveBtn");
	player.WaitUntilGone<UIUserProfileEditPopup>();
	EXPECT_FALSE(player.Sees("kUserMarkNotice"));
	player.Restart();
	EXPECT_EQ(player.Info().UserData.UserMainCharID, 5002);
	EXPECT_EQ(player.Info().UserData.UserMarkID, 1402);
}

TEST(RankUp, ListsWhatTheNewLevelsOpenAndAnEarlyTapOnlySkips)
{
	// The list keeps pointers to the table's rows, so the loop must run over references; pointers
	// to copies would dangle.
	Player player({ .account = Account() });
	for (const ContentOpenCondRow& row : player.Info().GameClientTable->ContentOpenConds)
		player.Info().ContentsOpenList.push_back(&row);
	FManager::Instance().ShowUI<UIUserRankUpPopup>([](UIUserRankUpPopup& popup) { popup.SetData(9, 12); });
	player.WaitFor("kAfterLevelLabel");
	UIUserRankUpPopup& popup = *player.Screen<UIUserRankUpPopup>();
	// Closing during the animation must not remove the popup, which is why the reference is still
	// used after the step.
	popup.CloseUI();
	player.Step();
	EXPECT_TRUE(popup.IsPlayAnimtion());
	player.Wait(0.3f);
	// The first tap only brings the animation to its end, with the closing label on show. The
	// second one, below, closes.
	player.TapAt({ 0.5f, 0.5f });
	player.Wait(0.1f);
	EXPECT_TRUE(player.Sees("kCloseLabel"));
	// A vector, so the order of the three contents counts as well.
	EXPECT_EQ(player.ReadAll(player.WaitFor("kOpenContentsTable")),
		(std::vector{ Text("QUEST_ARENA_TOWER"), Text("Weapon_Forge"), Text("QUEST_TACTICS_ANALYSIS") }));
	player.TapAt({ 0.5f, 0.5f });
	player.WaitUntilGone<UIUserRankUpPopup>();
}
