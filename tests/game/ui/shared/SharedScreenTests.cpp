/*
 * Plays the popups that several screens share through a simulated player, then compares what they
 * showed with what the account holds afterwards. Tests open a popup directly or through its
 * manager, tap widgets by name, and read labels or counts. The account behind info is the one the
 * popups work on, so a case is often prepared by writing into it before the popup opens. Popups
 * appear and answer over several frames, which is why many checks follow a wait or a settling
 * step.
 */
#include "game/ports/ScreenPort.h"
#include "game/rules/Goods.h"
#include "game/rules/Levels.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/UIAssets.h"
#include "game/state/AccountChanges.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/common/info/UIItemMergePopup.h"
#include "game/ui/common/info/UISellConfirmPopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/rewards/UIRewardSelectPopup.h"
#include "game/ui/common/skills/ToolTips.h"
#include "game/ui/common/skills/UIActionBtnUnit.h"
#include "game/ui/common/skills/UISkillDetailPopup.h"
#include "game/ui/lobby/bonus/UIDailyLoginBonusPopup.h"
#include "game/ui/lobby/charge/UIAPChargePopup.h"
#include "game/ui/lobby/guide/UIGuidePopup.h"
#include "game/ui/shop/Shopping.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

using enum eREWARDTYPE;

class SharedScreens : public testing::Test
{
protected:
	int64_t Owned(eREWARDTYPE type, int index) { return GetHaveCount(info, type, index); }

	Player player{ { .account = Account::Seasoned() } };
	// Refers into player, and members are built in the order of their declaration, so this has to
	// stay below it.
	GameInfo& info = player.Info();
};

TEST_F(SharedScreens, NoLoadingPageRepeatsTheOneBefore)
{
	const TexturePtr ren = LoadTexture("Icon/Loading/ren.png");
	int pagesOnRen = 0;
	// Shows one loading page and returns its description together with the textures on it.
	// Textures are compared by address, which relies on a texture being one and the same object
	// however often it is loaded.
	const auto look = [&](eBattleType battle) {
		CommonUIManager::Instance().ShowSceneChange(battle);
		std::set<const void*> seen;
		for (const Picture* picture : player.Find("SceneChangeUnit")->FindAllInTree<Picture>())
			seen.insert(picture->GetTexture().get());
		EXPECT_EQ(seen.size(), 3u);
		if (player.Read("kLoadingTitleLabel") == Text("Unit_13_Name"))
		{
			pagesOnRen++;
			EXPECT_TRUE(seen.contains(ren.get())) << "A page speaks of somebody whom it does not show.";
		}
		return std::pair(player.Read("kLoadingDescLabel"), seen);
	};
	for (const eBattleType battle : { eBattleType(), eBattleType::QUEST_CAMPAIGN, eBattleType::QUEST_ARENA_BATTLE })
	{
		// The first page of a battle type has no predecessor to be compared with, so the 60 turns
		// that follow give 60 pairs per type.
		auto before = look(battle);
		for (int page = 0; page < 60; page++)
		{
			const auto now = look(battle);
			EXPECT_NE(now.first, before.first);
			for (const void* picture : now.second)
				EXPECT_FALSE(before.second.contains(picture));
			before = now;
		}
	}
	// Without this, the picture check in look() would also pass if the page with that title had
	// not come up at all.
	EXPECT_GT(pagesOnRen, 0);
	CommonUIManager::Instance().HideSceneChange();
}

TEST_F(SharedScreens, ATapOnAnyRewardExplainsIt)
{
	const std::pair<RewardData, eScreen> cases[] = { { { GOODS, 0, 5 }, eScreen::ItemSimpleInfoPopup },
		{ { ITEM, 101003, 1 }, eScreen::ItemInfoPopup }, { { UNITFRAGMENT, 12, 1 }, eScreen::ItemInfoPopup },
		{ { UNIT, 7, 1 }, eScreen::UnitInfoPopup }, { { UNITWEAPON, 101, 1 }, eScreen::WeaponInfoPopup },
		{ { ARTIFACTCREATE, 1, 1 }, eScreen::CoreCreateInfoPopup }, { { PACKAGE, 300, 1 }, eScreen::RewardListPopup } };
	for (const auto& [reward, screen] : cases)
	{
		// The popup takes its rewards from this list, so it is filled before opening. With a
		// single entry, the tap on the list lands on the reward of this round.
		info.RewardList = { reward };
		player.Open<UIRewardGetPopup>();
		player.WaitFor("kCloseLabel");
		player.Tap("kRewardList");
		player.Settle();
		EXPECT_EQ(player.TopScreen(), screen) << reward.ToText();
		// Clears the info screen and whatever lies below it, so that TopScreen() in the next round
		// cannot report a leftover.
		FManager::Instance().HideAll(eScreen::None);
		player.Settle();
	}
}

TEST_F(SharedScreens, RewardsAreMergedAndCannotBeClosedUnseen)
{
	int closed = 0;
	// The two entries of GOODS 0 have to come out as one of 1000 + 500, read below as 1,500,
	// although another reward stands between them.
	info.RewardList = { { GOODS, 0, 1000 }, { UNIT, 7, 1 }, { GOODS, 0, 500 } };
	FManager::Instance().ShowUI<UIRewardGetPopup>(
		[&closed](UIRewardGetPopup& popup) { popup.SetCallBack([&closed] { closed++; }); });
	player.WaitFor("kRewardList");
	UIRewardGetPopup& popup = *player.Screen<UIRewardGetPopup>();
	// Closing as soon as the list appears must not cut the reveal short: 0.3 seconds later the
	// close label is still missing. After the second attempt the label is in view, yet the popup
	// stays and the callback has not run. That takes the tap further down, and it must run exactly
	// once.
	popup.CloseUI();
	player.Wait(0.3f);
	EXPECT_FALSE(player.Sees("kCloseLabel"));
	popup.CloseUI();
	player.Wait(0.1f);
	EXPECT_TRUE(player.Sees("kCloseLabel"));
	EXPECT_TRUE(player.SeesText("1,500"));
	EXPECT_TRUE(info.RewardList.empty());
	EXPECT_EQ(closed, 0);
	player.TapAt({ 0.5f, 0.05f });
	player.WaitUntilGone<UIRewardGetPopup>();
	EXPECT_EQ(closed, 1);
}

TEST_F(SharedScreens, AChoiceGivesTheServersKey)
{
	int picked = 0;
	player.Open<UIRewardSelectPopup>([&picked](UIRewardSelectPopup& popup) {
		popup.SetData(9, [&picked](const RewardData& choice) { picked = static_cast<int>(choice.UID); });
	});
	EXPECT_FALSE(player.CanTap("kGetBtn"));
	// The second tap has to replace the first choice. Rows count from zero, so row 1 is the second
	// card and its key is 2; passing on the row number would give 1.
	player.Tap(*player.Row("kRewardFList", 2).FindBelow("kItemSlot"));
	player.Tap(*player.Row("kRewardFList", 1).FindBelow("NameBtn")); // the whole card answers
	player.Tap("kGetBtn");
	EXPECT_EQ(picked, 2);
}

TEST_F(SharedScreens, EveryChipOfARowIsNoFilter)
{
	FilterData applied;
	player.Open<UISortFilterPopup>([&](UISortFilterPopup& popup) {
		popup.SetData(UISortFilterPopup::eType::Book_Unit, {}, [&](const FilterData& edited) { applied = edited; });
	});
	// Two chips of the attribute row and the whole class row. The attributes come back as bits 2
	// and 4, that is 4 + 16 = 20, while a class row with every chip on means the same as one
	// without a choice.
	for (const char* key : { "Technique", "Balance", "Class_ATK", "Class_DEF", "Class_SPT" })
		player.TapText(Text(key));
	player.Tap("ConfirmBtn");
	EXPECT_EQ(static_cast<int>(applied.Attribute()), 1 << 2 | 1 << 4);
	EXPECT_EQ(applied.Class(), eFilter::None);
}

TEST_F(SharedScreens, MergingPaysWhatItShows)
{
	const ItemTbLRow* item = info.GameTable->FindItemTbL(101002);
	const ItemReqListRow& recipe = *info.GameTable->FindItemReqList(item->ItemReqID);
	const int64_t made = Owned(ITEM, item->ID), material = Owned(ITEM, recipe.ItemID1);
	player.Open<UIItemMergePopup>([item](UIItemMergePopup& popup) { popup.SetData(*item); });
	// One tap raises the amount from 1 to 2. The redraw that follows must keep the 2, or the merge
	// would make one item and use up one portion of material.
	player.Tap("kPlusBtn");
	++accountChanges; // some energy has come back, and the screen is drawn anew
	player.Step();
	player.Tap("kExchangeBtn");
	player.WaitFor<UIRewardGetPopup>();
	player.WaitFor("kCloseLabel");
	EXPECT_EQ(player.Read("kRewardList"), "2");
	EXPECT_EQ(Owned(ITEM, item->ID), made + 2);
	EXPECT_EQ(Owned(ITEM, recipe.ItemID1), material - 2 * recipe.Count1);
}

TEST_F(SharedScreens, ASaleBringsThePromisedGold)
{
	// The handle is copied because its UnitUID is still needed after the sale has taken the unit
	// out of the list. The list must not be empty, as std::prev on its end would then be
	// undefined.
	const UnitRef unit = *std::prev(info.UnitList.end());
	const int64_t gold = Owned(GOODS, 0);
	bool isSold = false;
	player.Open<UISellConfirmPopup>([&](UISellConfirmPopup& popup) { popup.SetData_Unit({ unit }, [&] { isSold = true; }); });
	// Kept as text, so the gain is later put into the same number format before the two are
	// compared.
	const std::string promised = player.Read("kGoldLabel");
	player.Tap("ConfirmBtn");
	player.WaitUntil([&] { return isSold; }, "the sale");
	EXPECT_EQ(FormatNumber(Owned(GOODS, 0) - gold, "#,##0"), promised);
	EXPECT_EQ(info.GetUnitData(unit->UnitUID), nullptr);
}

TEST_F(SharedScreens, APCanBeBought)
{
	const int64_t before = Owned(TICKET, 1);
	player.Open<UIAPChargePopup>();
	player.Tap("kBuyYesBtn");
	player.WaitFor<UIRewardGetPopup>();
	EXPECT_EQ(Owned(TICKET, 1), before + 60);
}

TEST_F(SharedScreens, APItemsGiveWhatThePopupPromises)
{
	const int64_t before = Owned(TICKET, 1), items = Owned(ITEM, 120001);
	ShowTicketBuyPopup(eTICKETTYPE::AP);
	// Raises the amount to two items, each worth one GetMaxTicket(). The gain is added to what the
	// account already has and is not cut off at that maximum.
	player.Tap("APChargePopup/kPlusBtn");
	const int promised = 2 * GetMaxTicket(info, eTICKETTYPE::AP);
	EXPECT_EQ(player.Read("APChargePopup/kDescLabel"), Text("Popup_APCharge_Txt", promised));
	player.Tap("kUseConfirmBtn");
	player.WaitForText(Text("OnAck_ApChargeMsg"));
	EXPECT_EQ(Owned(TICKET, 1), before + promised);
	EXPECT_EQ(Owned(ITEM, 120001), items - 2);
}

TEST_F(SharedScreens, TheLoginBonusStaysUntilItIsStamped)
{
	info.UserData.LoginBonusGroupCnt = 7;
	FManager::Instance().ShowUI<UIDailyLoginBonusPopup>([](UIDailyLoginBonusPopup& popup) { popup.SetData(true); });
	player.WaitFor("kBonusStampObj");
	// Back and a redraw both arrive while the stamping is under way. Neither may close the popup
	// or wipe the stamps; the same key closes it once the 1.2 seconds have passed.
	player.PressBack();
	FManager::Instance().Renewal();
	player.Wait(1.2f);
	EXPECT_NE(player.Screen<UIDailyLoginBonusPopup>(), nullptr);
	EXPECT_TRUE(player.Sees("kStampObj") && player.Sees("kBonusStampObj")) << "in spite of the redraw";
	player.PressBack();
	player.WaitUntilGone<UIDailyLoginBonusPopup>();
}

TEST_F(SharedScreens, TheGuideOpensAtTheScreensTopic)
{
	Screens().ShowGuide(eScreen::DravixPlayPopup);
	player.WaitFor<UIGuidePopup>();
	// Two steps from page 1 reach page 3, the last, where the button goes dead. Picking another
	// topic must begin at its first page and not carry the 3 over.
	player.Tap("kNextBtn");
	player.Tap("kNextBtn");
	EXPECT_EQ(player.Read("kPageLabel"), "3 / 3");
	EXPECT_FALSE(player.CanTap("kNextBtn"));
	player.TapText(Text("Guide_1_2_Name"));
	EXPECT_EQ(player.Read("kGuideDescLabel").empty(), false);
	EXPECT_EQ(player.Read("kPageLabel"), "1 / 3");
}

TEST_F(SharedScreens, ASkillButtonTakesOnlyTapsThatCanBePlayed)
{
	struct Case
	{
		const char* name;
		eBattleAction action;
		int coolTime;
		bool isBlocked, isPlayed;
	};
	// A cooldown or a block is enough on its own to refuse a tap. The basic attack has both set
	// and is still played, so neither may apply to Skill_1.
	const Case cases[] = { { "ready", eBattleAction::Skill_2, 0, false, true },
		{ "cooling", eBattleAction::Skill_2, 2, false, false }, { "blocked", eBattleAction::Skill_2, 0, true, false },
		{ "basic attack", eBattleAction::Skill_1, 2, true, true } };
	// The buff popup serves as a parent, so that the button sits on an open screen where it can be
	// tapped.
	Object& host = player.Open<UIBuffInfoPopup>([](UIBuffInfoPopup& popup) { popup.SetData(eBuffType::Stun); }).Owner();
	UIActionBtnUnit& button = *CreateUIObject("Widget/ActionBtn", eResourceLoadType::Lobby, host)->Find<UIActionBtnUnit>();
	button.SetActive(true);
	bool isPlayed = false;
	button.SetPlayPanelCallback([&](eBattleAction) { isPlayed = true; });
	for (const Case& each : cases)
	{
		BattleUnitSkillParameter skill(each.action, UnitSkillData(info, 102, 0, 1));
		skill.Skill_Cur_CoolTime = each.coolTime;
		button.InitSlot(&skill, each.isBlocked, false);
		// Set back before each tap, or a refused case would inherit the true of the one before it.
		isPlayed = false;
		player.Tap(button.Owner());
		EXPECT_EQ(isPlayed, each.isPlayed) << each.name;
	}
	player.Hold("ActionBtn", 1.3f);
	player.WaitFor<UISkillDetailPopup>();
}
