/*
 * Checks how much of a thing the player holds, whether that pays a price or a recipe, and whether
 * more of it fits under a limit. The fixture fills a small purse and the texts; the tests then
 * call the rules on info and compare what was shown by taking it out of ports. Taking empties the
 * list, so a message nobody takes would turn up in the next comparison. The flags at the end are
 * plain bit arithmetic and need no game.
 */
#include "TestGame.h"
#include "game/rules/Flags.h"
#include "game/rules/Goods.h"
#include "game/state/ItemData.h"

struct Goods : TestGame
{
	Goods()
	{
		texts.Add({ { "CheckLackMsg", "Not enough {0}" }, { "CheckLimitMsg", "No more than {1} {0}" },
			{ "GOODSTYPE_GOLD", "gold" }, { "TICKETTYPE_AP", "AP" }, { "Seed", "seeds" }, { "NoticeTitle", "Notice" },
			{ "Popup_CharSlotPlusNotice", "Make room?" }, { "OnAck_CharSlotMax", "No room is left" } });
		// The position in the list is the index that prices use: 900 gold at 0, and 30 at index 4.
		info.UserData.Goods = { 900, 20, 0, 0, 30 };
		info.UserData.Ticket[1] = 5;
		AddItem(301, 4);
		tables->ItemTbLs.Add({ .ID = 301, .Name = "Seed" });
	}
};

TEST_F(Goods, WhatIsOwned)
{
	info.UnitPieceList.Add().PieceID = 12;
	info.UnitPieceList.Look(12)->Count = 60;
	AddUnit();
	const struct
	{
		eREWARDTYPE type;
		int index;
		// An index or ID without an amount, such as goods 5 or -1, must give 0 rather than fail.
		int64_t expected;
	} cases[] = {
		{ eREWARDTYPE::GOODS, 0, 900 },
		{ eREWARDTYPE::GOODS, 5, 0 },
		{ eREWARDTYPE::GOODS, -1, 0 },
		{ eREWARDTYPE::TICKET, 1, 5 },
		{ eREWARDTYPE::TICKET, 8, 0 },
		{ eREWARDTYPE::ITEM, 301, 4 },
		{ eREWARDTYPE::ITEM, 302, 0 },
		{ eREWARDTYPE::UNITFRAGMENT, 12, 60 },
		{ eREWARDTYPE::UNIT, 4711, 1 },
		{ eREWARDTYPE::ARTIFACT, 0, 0 },
		{ eREWARDTYPE::PASS, 1, 0 },
	};
	for (const auto& c : cases)
		EXPECT_EQ(GetHaveCount(info, c.type, c.index), c.expected) << EnumName(c.type) << " " << c.index;
}

TEST_F(Goods, PricesNameWhatIsMissing)
{
	const struct
	{
		const char* name;
		RewardData cost;
		bool isPaid;
		// Index 4 holds 30, so a price of 100 opens the offer for the missing 70 instead of a
		// plain message. A unit is no means of payment and fails without a word, unless the price
		// is 0.
		Shown shown;
	} cases[] = {
		{ "exactly enough", { eREWARDTYPE::GOODS, 0, 900 }, true, {} },
		{ "one too few", { eREWARDTYPE::GOODS, 0, 901 }, false, { "Not enough gold" } },
		{ "bought currency is sold at once", { eREWARDTYPE::GOODS, 4, 100 }, false, { "Tokens: 70" } },
		{ "tickets", { eREWARDTYPE::TICKET, 1, 6 }, false, { "Not enough AP" } },
		{ "items", { eREWARDTYPE::ITEM, 301, 5 }, false, { "Not enough seeds" } },
		{ "nobody pays with units", { eREWARDTYPE::UNIT, 1, 1 }, false, {} },
		{ "nothing costs nothing", { eREWARDTYPE::UNIT, 1, 0 }, true, {} },
	};
	for (const auto& c : cases)
	{
		EXPECT_EQ(IsCheckCost(info, c.cost, true), c.isPaid) << c.name;
		EXPECT_EQ(ports.Take(), c.shown) << c.name;
		// Asked quietly, the answer must be the same and nothing may be shown.
		EXPECT_EQ(IsCheckCost(info, c.cost, false), c.isPaid) << c.name;
		EXPECT_EQ(ports.Take(), Shown()) << c.name;
	}
	// An item without an entry fails even when 0 are wanted, while ID 0 asks for no item and
	// passes with any count.
	EXPECT_FALSE(IsCheckItem(info, 302, 0, false)) << "never had";
	EXPECT_TRUE(IsCheckItem(info, 0, 1, false)) << "no item";
}

TEST_F(Goods, RecipesStopAtTheFirstThingMissing)
{
	const ItemReqListRow recipe{ .ItemID1 = 301, .Count1 = 2, .CostType = eGOODSTYPE::GOLD, .CostValue = 400 };
	EXPECT_TRUE(IsCheckReqItem(info, recipe, 2, true));
	// Three times the recipe needs 6 seeds of 4 and 1,200 gold of 900. Both are short, but the
	// gold is checked first and ends the check. Twice the recipe needs 4 and 800, which just fits.
	EXPECT_FALSE(IsCheckReqItem(info, recipe, 3, true));
	EXPECT_EQ(ports.Take(), Shown{ "Not enough gold" });
}

TEST_F(Goods, Limits)
{
	tables->Goodss.Add({ .ProductType = eREWARDTYPE::GOODS, .ProductIndex = 0, .Limit = 1000 });
	tables->Goodss.Add({ .ProductType = eREWARDTYPE::ITEM, .ProductIndex = 302, .Limit = 3 });
	// The row with index 0 serves items without a row of their own: 4 + 9,996 seeds are 10,000,
	// one above 9,999. Item 302 has its own row and keeps to 3.
	tables->Goodss.Add({ .ProductType = eREWARDTYPE::ITEM, .ProductIndex = 0, .Limit = 9999 });
	const struct
	{
		eREWARDTYPE type;
		int index;
		int64_t add;
		bool fits;
		// Item 302 has no row in ItemTbLs here, so its name is empty and the message ends in a
		// blank.
		Shown shown;
	} cases[] = {
		{ eREWARDTYPE::GOODS, 0, 100, true, {} },
		{ eREWARDTYPE::GOODS, 0, 200, false, { "No more than 1,000 gold" } },
		{ eREWARDTYPE::GOODS, 1, 1'000'000, true, {} }, // the row of gold says nothing about others
		{ eREWARDTYPE::ITEM, 301, 9996, false, { "No more than 9,999 seeds" } },
		{ eREWARDTYPE::ITEM, 302, 3, true, {} },
		{ eREWARDTYPE::ITEM, 302, 4, false, { "No more than 3 " } },
		{ eREWARDTYPE::PASS, 1, 4, true, {} },
	};
	for (const auto& c : cases)
	{
		EXPECT_EQ(IsCheckLimit(info, c.type, c.index, c.add, true), c.fits)
			<< EnumName(c.type) << " " << c.index << " + " << c.add;
		EXPECT_EQ(ports.Take(), c.shown) << EnumName(c.type) << " " << c.index << " + " << c.add;
	}
}

TEST_F(Goods, ARecipeNamesAllThatIsMissing)
{
	tables->ItemTbLs.Add({ .ID = 302, .Name = "Dust" });
	texts.Add({ { "Dust", "dust" } });
	const ItemReqListRow recipe{ .ItemID1 = 301, .Count1 = 3, .ItemID2 = 302, .Count2 = 1 };
	EXPECT_FALSE(IsCheckReqItem(info, recipe, 1, true));
	EXPECT_EQ(ports.Take(), Shown{ "Not enough dust" });
	// Twice the recipe needs 6 seeds of 4 and 2 dust of 0, so both names share one message. Once
	// needs only 3 seeds, which are there.
	EXPECT_FALSE(IsCheckReqItem(info, recipe, 2, true));
	EXPECT_EQ(ports.Take(), Shown{ "Not enough seeds, dust" });
}

TEST_F(Goods, AFullStorageOffersMorePlaces)
{
	info.UserData.MaxUnitSlot = 2;
	info.HaveUnitMaxSlot = 3;
	AddUnit();
	EXPECT_TRUE(IsCheckLimit(info, eREWARDTYPE::UNIT, 0, 5, true)) << "one place left is enough for all";
	AddUnit();
	EXPECT_FALSE(IsCheckLimit(info, eREWARDTYPE::UNIT, 0, 0, true));
	// Two units fill the 2 places, but up to 3 can be had, so more places are offered. The extra
	// parentheses keep the macro from splitting its arguments at the comma.
	EXPECT_EQ(ports.Take(), (Shown{ "Notice: Make room?", "Slots: UNIT" }));
	AddUnit();
	EXPECT_FALSE(IsCheckLimit(info, eREWARDTYPE::UNIT, 0, 0, true));
	EXPECT_EQ(ports.Take(), Shown{ "No room is left" });
}

TEST(Flags, PlacesWrapAfter32)
{
	uint32_t flags = 0;
	// The place is taken modulo 32: 33 sets bit 1, which is 2, and 31 sets the highest bit.
	DoOnBitIdx(flags, 33);
	DoOnBitIdx(flags, 31);
	EXPECT_EQ(flags, 0x80000002u);
	EXPECT_TRUE(IsOnBitIdx(flags, 1));
	DoOffBitIdx(flags, 1);
	EXPECT_EQ(flags, 0x80000000u);
}
