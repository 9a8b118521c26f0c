// Straight to one thing, on a data folder that is still empty.
#include "game/app/Openings.h"
#include "game/app/Shortcut.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/core/AppMgr.h"
#include "game/rules/Levels.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "schema/ScreenNameEnums.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

TEST(Shortcut, LeadsToStoriesLessonsAndScreens)
{
	// Find may still return null while the shortcut is starting up, and this is polled from the
	// first moment on, so it is asked before use.
	const auto isOpen = [](eScreen screen) { return FManager::Find() && FManager::Find()->IsActiveUI(screen); };
	// Each case holds the shortcut, a name for the wait and the picture, and the condition that
	// ends the wait. The battle also waits for loading to end, since its screen alone does not
	// show that the scene is ready.
	const std::tuple<Shortcut, const char*, std::function<bool(Player&)>> cases[] = {
		{ { .story = "Story_103002" }, "the story", [&](Player&) { return isOpen(eScreen::StoryPopup); } },
		{ { .stage = 102004 }, "the battle",
			[&](Player&) { return isOpen(eScreen::DravixPlayPopup) && !AppMgr::Instance().IsLoadingScene(); } },
		{ { .screen = "PortalPopup:3" }, "the portal",
			[&](Player& player) { return isOpen(eScreen::PortalPopup) && player.SeesText(Text("Portal_3_Desc")); } },
		{ { .screen = "BookUnitPopup" }, "the album", [&](Player&) { return isOpen(eScreen::BookUnitPopup); } },
	};
	for (const auto& [shortcut, what, isThere] : cases)
	{
		Player player;
		AppMgr::Instance().StartTask(TakeShortcut(shortcut));
		player.WaitUntil([&] { return isThere(player); }, what);
		player.Wait(1);
		// Skips the article: "the story" from its fifth character on is "story", which gives
		// "shortcut-story". A new case therefore needs a name that begins with "the ".
		player.TakePicture(std::string("shortcut-") + (what + 4));
	}
}

TEST(Shortcut, OpensEveryPageOrNamesTheWay)
{
	Player player;
	AppMgr::Instance().StartTask(TakeShortcut({ .screen = "MainPopup" }));
	const auto isThere = [](eScreen screen) { return FManager::Find() && FManager::Find()->IsActiveUI(screen); };
	player.WaitUntil([&] { return isThere(eScreen::MainPopup); }, "the lobby");
	const GameInfo& info = player.Info();
	const UnitData& pupil = *info.UnitList[0];
	// The grade serves as the index of the pupil's level curve.
	const int curve = info.GameConfig.UnitLevelUpIDByGrade[static_cast<size_t>(pupil.Grade)];
	// The stored level and the one worked out from the experience have to agree, for the account
	// here and for the pupil below.
	EXPECT_EQ(GetCurrentLevel(info, info.GameConfig.AccountLevelUpGroup, info.UserData.Exp), info.UserData.Level);
	EXPECT_EQ(GetCurrentLevel(info, curve, pupil.Exp), pupil.Level) << "a victory would count it anew";

	// Leaves out the first entry of eScreen and opens the others one after another in the same
	// lobby.
	for (const EnumEntry& page : IndexOf<eScreen>().Entries().subspan(1))
	{
		const std::string name(page.name);
		// An empty answer means that the page is opening and can be waited for. Otherwise the
		// answer is the way to it, and no page is awaited.
		const std::string way = OpenScreen(*LobbyUIManager::Instance(), name);
		if (way.empty())
			player.WaitUntil([&] { return isThere(static_cast<eScreen>(page.value)); }, name);
		player.Settle();
		player.TakePicture("open-" + name);
		EXPECT_TRUE(CheckErrors()) << name;
		// Clears the page away before the next one is opened, so that the pictures do not show one
		// over another.
		FManager::Instance().HideAll(eScreen::MainPopup);
		player.Settle();
	}
	// Wishes that cannot be met: a number the page does not know, a misspelt name and a word in
	// place of a number. Only a part of each answer is compared; "ShopPop" has to bring up the
	// right name.
	for (const auto& [wish, fault] :
		{ std::pair("PortalRatePopup:77", "It cannot show 77. "), std::pair("ShopPop", "'ShopPopup'"),
			std::pair("ShopPopup:gems", "a number"), std::pair("ShopPopup:7", "It cannot show 7. ") })
		EXPECT_NE(OpenScreen(*LobbyUIManager::Instance(), wish).find(fault), std::string::npos) << wish;
}
