// Where banners, missions and the information cards lead.
#include "LobbyPlayer.h"
#include "game/rules/Rewards.h"
#include "game/ui/common/info/RewardInfo.h"
#include "game/ui/lobby/LobbyEntry.h"
#include "game/ui/result/BattleOutcome.h"
#include "tests/support/game/Rivals.h"

using enum eScreen;

class Links : public testing::Test
{
protected:
	// Waits for the screen to become active, lets the stage come to rest and only then reads the
	// top one, so a popup that settles over the destination fails the check. It hides the screens
	// again at the end because the tests call it in loops with one player.
	void ExpectOpens(eScreen screen)
	{
		player.WaitUntil([screen] { return Stage().IsActiveUI(screen); }, EnumName(screen));
		player.Settle();
		EXPECT_EQ(player.TopScreen(), screen);
		Stage().HideAll(MainPopup);
		player.Settle();
	}

	Player player{ { .account = Account::Seasoned(), .scene = "Lobby", .now = DateTime(2027, 3, 6, 12) } };
	// A reference into the player above it, so the player has to be declared first.
	GameInfo& info = player.Info();
};

TEST_F(Links, EveryDestinationOpensWithoutAPreset)
{
	// Done once before the loop, so that a season is already open at whatever point the tower's
	// turn comes.
	OpenTowerSeason(info, 0);
	for (const EnumEntry& member : MembersOf<eScreen>())
		if (const auto screen = static_cast<eScreen>(member.value); LobbyUIManager::IsDestination(screen))
		{
			Stage().DirectMoveUI(screen);
			ExpectOpens(screen);
		}
}

TEST_F(Links, EveryBannerOfTheSampleLeadsSomewhere)
{
	for (const BannerRow& banner : info.GameClientTable->Banners)
	{
		if (banner.StoreID == 0 && banner.AcquisitionID == 0) // of another game, which its own button opens
			continue;
		SCOPED_TRACE(banner.ID);
		// The banner's AcquisitionID is matched with the GroupID of a row, not with its ID. That
		// row's Value1 names the expected screen; without a row the shop is expected.
		const AcquisitionRow* place =
			info.GameClientTable->FindAcquisition([&](const AcquisitionRow& row) { return row.GroupID == banner.AcquisitionID; });
		Stage().DirectMoveUI(banner);
		ExpectOpens(place ? place->Value1 : ShopPopup);
	}
}

TEST_F(Links, OverTheInventoryACardsButtonsLeadOn)
{
	using enum eREWARDTYPE;
	const UnitRef unit = *info.UnitList.begin();
	const ArtifactRef core = *info.ArtifactList.begin();
	// The card is given the UID of a unit the account owns, as selling and levelling act on that
	// one unit and not on its kind.
	const RewardData pupil(unit->UnitUID, UNIT, unit->TableID, 1, false);
	const RewardData artifact(core->ArtifactUID, ARTIFACT, core->TableID, 1, false);
	struct Case
	{
		RewardData reward;
		const char* button;
		eScreen next;
	};
	const Case cases[] = { { { ITEM, 101003, 1 }, "ItemInfoPopup/kMergeBtn", ItemMergePopup },
		{ { ITEM, 101003, 1 }, "ItemInfoPopup/kFList/0", DungeonStageListPopup },
		{ { ITEM, 105021, 1 }, "ItemInfoPopup/kFList/0", DispositionStageListPopup },
		{ { ITEM, 120001, 1 }, "ItemInfoPopup/kUseItemBtn", APChargePopup },
		{ { UNITFRAGMENT, 12, 1 }, "ItemInfoPopup/kRecruitBtn", RecruitPopup },
		{ { UNITFRAGMENT, 12, 1 }, "ItemInfoPopup/kItemSlot", UnitInfoPopup }, { pupil, "UnitInfoPopup/kPlaceList", PortalPopup },
		{ pupil, "UnitInfoPopup/BookBtn", BookUnitDetailPopup }, { pupil, "UnitInfoPopup/kLevelUpBtn", UnitPopup },
		{ pupil, "UnitInfoPopup/kSellBtn", SellConfirmPopup }, { artifact, "CoreInfoPopup/LevelUpBtn", CoreLevelUpPopup },
		{ artifact, "CoreInfoPopup/SellBtn", SellConfirmPopup } };
	for (const Case& each : cases)
	{
		SCOPED_TRACE(each.button);
		// The inventory is opened again for each case, since ExpectOpens has hidden it after the
		// last one.
		Stage().ShowUI(InventoryPopup);
		player.Settle();
		ShowRewardInfo(each.reward);
		player.Tap(each.button);
		if (each.next == DungeonStageListPopup)
			player.Tap("kYesBtn"); // on another day than the bonus days
		ExpectOpens(each.next);
	}
}
