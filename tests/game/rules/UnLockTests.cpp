#include "TestGame.h"
#include "game/rules/UnLock.h"
#include "game/state/BookData.h"
#include "game/state/ItemData.h"
#include "game/state/ProgressData.h"
#include "game/state/ShopData.h"
#include "game/state/TowerData.h"

struct UnLock : TestGame
{
	const DateTime past = DateTime(2025, 5, 30, 11);
	const DateTime future = DateTime(2025, 5, 30, 13);

	UnLock()
	{
		texts.Add({ { "UnLock_Rank_Msg", "From level {0} on" }, { "UnLock_ChapterClear_Msg", "After chapter {0}" },
			{ "Pack", "Starter pack" }, { "UnLock_OpenCond_Lock", "Coming soon" }, { "UnLock_OpenCond_OpenTime", "Opens in {0}" },
			{ "Day", "d" }, { "Hour", "h" }, { "Min", "m" } });
		info.UserData.Level = 20;
	}

	/// Buys a product that is sold only so often.
	void Buy(int id, eStoreSaleKind kind, int64_t count, const DateTime& reset)
	{
		tables->StoreSales.Add({ .TableID = id, .LimitType = kind });
		info.StoreList.Add({ id, count, reset });
	}
	void Own(eREWARDTYPE group, int id)
	{
		BookData& entry = info.BookDataList.Add();
		entry.GroupType = group;
		entry.TableID = id;
		entry.Flag = true;
	}
};

TEST_F(UnLock, Conditions)
{
	info.StageClearList.Add().TableID = 31;
	for (const auto& [id, end] : { std::pair(1, future), std::pair(2, past) })
	{
		info.MonthlyFeeList.Add().TableID = id;
		info.MonthlyFeeList.Look(id)->EndTime = end;
	}
	info.UnitPieceList.Add().PieceID = 7;
	info.UnitPieceList.Look(7)->Count = 89;
	AddItem(301, 1);
	Own(eREWARDTYPE::UNITWEAPON, 501);
	Own(eREWARDTYPE::UNIT, 101);
	Buy(90, eStoreSaleKind::LimitCnt, 1, past);
	info.TowerData->TowerPrevRank = 3;
	info.TowerData->UserEndTime = future;
	const struct
	{
		const char* type;
		int value;
		bool isOpen;
	} cases[] = {
		{ "", 99, true },
		{ "UnLock_Rank", 20, true },
		{ "UnLock_Rank", 21, false },
		{ "unlock_itemid", 20, true }, // no such condition: read as a level
		{ "unlock_itemid", 21, false },
		{ "UnLock_ChapterClear", 31, true },
		{ "UnLock_ChapterClear", 32, false },
		{ "UnLock_StoreID", 90, true },
		{ "UnLock_MonthlyID", 1, true },
		{ "UnLock_MonthlyID", 2, false },
		{ "UnLock_FragID8089", 7, true },
		{ "UnLock_FragID9099", 7, false },
		{ "UnLock_FragID6079", 8, false },
		{ "UnLock_NotWeaponID", 501, false },
		{ "UnLock_NotWeaponID", 101, true },
		{ "UnLock_HaveWeaponID", 501, true },
		{ "UnLock_HaveUnitID", 101, true },
		{ "UnLock_HaveUnitID", 501, false },
		{ "UnLock_HaveItemID", 301, true },
		{ "UnLock_HaveItemID", 302, false },
		{ "UnLock_TowerPreRank", 3, true },
		{ "UnLock_TowerPreRank", 2, false },
	};
	for (const auto& c : cases)
		EXPECT_EQ(IsCheckUnLock(info, c.type, c.value), c.isOpen) << c.type << " " << c.value;
	info.TowerData->UserEndTime = past;
	EXPECT_FALSE(IsCheckUnLock(info, "UnLock_TowerPreRank", 3)) << "that season is over";
}

TEST_F(UnLock, MaterialsOfGrade5AreCountedExactly)
{
	const UnitRow common{ .ID = 1, .Rarity = eRarityType::Rarity_Epic }, best{ .ID = 2, .Rarity = eRarityType::Rarity_Legend };
	for (int i = 0; i < 3; i++)
		AddUnit(5).TableData = &common;
	AddUnit(5).TableData = &best;
	AddUnit(5, 2).TableData = &common;
	AddUnit(5); // its row is gone
	AddItem(103004, 1);
	EXPECT_FALSE(IsCheckUnLock(info, "UnLock_Grade5MatCnt", 3));
	EXPECT_TRUE(IsCheckUnLock(info, "UnLock_Grade5MatCnt", 4));
}

TEST_F(UnLock, OffersOfOneScreenShowThereOnly)
{
	constexpr int kUnitScreen = 2;
	ports.top = eScreen::UnitPopup;
	EXPECT_FALSE(IsCheckUnLock(info, "UnLock_UIIndex", kUnitScreen)) << "outside the lobby";
	app.SceneType = eSceneType::Lobby;
	EXPECT_TRUE(IsCheckUnLock(info, "UnLock_UIIndex", kUnitScreen));
	EXPECT_FALSE(IsCheckUnLock(info, "UnLock_UIIndex", 1));
	ports.top = eScreen::None;
	EXPECT_FALSE(IsCheckUnLock(info, "UnLock_UIIndex", 99)) << "no screen is not an unknown one";
}

TEST_F(UnLock, LimitedProducts)
{
	Buy(1, eStoreSaleKind::CycleMinute, 0, future);
	Buy(2, eStoreSaleKind::CycleMinute, 1, past);
	Buy(3, eStoreSaleKind::ResetDaily, 1, future);
	Buy(4, eStoreSaleKind::ResetDaily, 1, past);
	Buy(5, eStoreSaleKind::ResetWeekly, 0, future);
	Buy(6, eStoreSaleKind::LimitCnt, 2, DateTime());
	info.StoreList.Add({ 7, 1, future }); // has no limit
	const bool expected[] = { true, false, true, false, false, true, false, false };
	for (int id = 1; id <= 8; id++)
		EXPECT_EQ(IsHaveStoreData(info, id), expected[id - 1]) << id;
}

TEST_F(UnLock, TextsSayWhatIsAsked)
{
	tables->Stages.Add({ .ID = 31, .Chapter = 4 });
	tables->Stores.Add({ .ID = 90, .ProductName = "Pack" });
	EXPECT_EQ(GetUnLockString(info, "UnLock_Rank", 1200, false), "1,200");
	EXPECT_EQ(GetUnLockString(info, "UnLock_Rank", 12, true), "From level 12 on");
	EXPECT_EQ(GetUnLockString(info, "UnLock_ChapterClear", 31, true), "After chapter 4");
	EXPECT_EQ(GetUnLockString(info, "UnLock_StoreID", 90, false), "Starter pack");
	EXPECT_EQ(GetUnLockString(info, "UnLock_StoreID", 91, false), "") << "no such product";
	EXPECT_EQ(GetUnLockString(info, "", 5, true), "");
}

TEST_F(UnLock, Screens)
{
	auto& screens = clientTables->ContentOpenConds;
	screens.Add({ .Prefab = "ArenaPopup", .UserRank = 20 });
	screens.Add({ .Prefab = "TowerPopup", .UserRank = 21 });
	screens.Add({ .Prefab = "RoguelitePopup", .UserRank = 999 });
	screens.Add({ .Prefab = "TacticsPopup", .UserRank = 99, .OpenCkDate = "2025053114" });
	screens.Add({ .Prefab = "PassPopup", .UserRank = 1, .OpenCkDate = "2025053012" });
	const struct
	{
		const char* screen;
		bool isOpen;
		Shown shown;
	} cases[] = {
		{ "ArenaPopup", true, {} },
		{ "TowerPopup", false, { "From level 21 on" } },
		{ "RoguelitePopup", false, { "Coming soon" } },
		{ "TacticsPopup", false, { "Opens in 1d 2h" } },
		{ "PassPopup", true, {} }, // since this very moment
		{ "MailPopup", true, {} },
	};
	for (const auto& c : cases)
	{
		EXPECT_EQ(IsCheckContentOpen(info, c.screen, true), c.isOpen) << c.screen;
		EXPECT_EQ(ports.Take(), c.shown) << c.screen;
	}
	EXPECT_FALSE(IsCheckContentOpen(info, "TowerPopup", false));
	EXPECT_EQ(ports.Take(), Shown()) << "nobody asked why";
	app.IsReview = true;
	EXPECT_TRUE(IsCheckContentOpen(info, "RoguelitePopup", true)) << "for the testers of a store";
}
