/*
 * Checks how rewards are merged, previewed, announced and explained to the player. Most tests put
 * a few rows into the tables and compare the result with a list, a text or the screen that opens.
 * The rules for news and introductions expect the rewards to be booked in info already and work
 * out what was there before by taking them off again.
 */
#include "TestGame.h"
#include "game/rules/Rewards.h"
#include "game/rules/SummonRules.h"

struct Rewards : TestGame
{
	using enum eREWARDTYPE;
};

TEST_F(Rewards, AreMergedByKind)
{
	const std::vector<RewardData> given{ { GOODS, 1, 100 }, { GOODS, 1, 50 }, { UNIT, 5, 1 }, { UNIT, 5, 1 }, { ITEM, 7, 2 },
		{ GOODS, 2, 9 } };
	// Amounts of the same type and index are summed at the place of the first one. Units stay
	// apart, since each is a thing of its own.
	const std::vector<RewardData> merged{ { GOODS, 1, 150 }, { UNIT, 5, 1 }, { UNIT, 5, 1 }, { ITEM, 7, 2 }, { GOODS, 2, 9 } };
	EXPECT_EQ(GetMergeRewardList(given), merged);
	EXPECT_EQ(given[0].Value, 100) << "merging twice must not double anything";
}

TEST_F(Rewards, PreviewOfABox)
{
	// The last row has a kind that no preview shows, and its 900 must not count towards the total
	// either. The others add up to 100.
	const RandomRow rows[] = { { .ProductType = eREWARDTYPE::GOODS, .ProductIndex = 1, .ProductValue = 100, .Prob = 30 },
		{ .ProductType = eREWARDTYPE::GOODS, .ProductIndex = 1, .ProductValue = 300, .Prob = 10 },
		{ .ProductType = eREWARDTYPE::ITEM, .ProductIndex = 5, .ProductValue = 1, .Prob = 60 },
		{ .ProductType = eREWARDTYPE::SCHCLUBOPTION, .ProductIndex = 1, .ProductValue = 1, .Prob = 900 } };
	const std::vector<const RandomRow*> list{ &rows[0], &rows[1], &rows[2], &rows[3] };
	const auto text = [&](eREWARDTYPE kind) {
		std::string text;
		for (const RewardInfoData& line : GetRewardInfoList(list, kind))
			text += Format("{0}/{1}: {2} to {3}, {4:0}%; ", line.Type, line.Index, line.MinValue, line.MaxValue, line.RateValue);
		return text;
	};
	// Drawn at random, equal things share a line with their range and their summed chance, 30 + 10
	// = 40. In a package each row is given for certain, so each keeps its own line at 100%.
	EXPECT_EQ(text(RANDOM), "1/1: 100 to 300, 40%; 3/5: 1 to 1, 60%; ");
	EXPECT_EQ(text(PACKAGE), "1/1: 100 to 100, 100%; 1/1: 300 to 300, 100%; 3/5: 1 to 1, 100%; ");
	EXPECT_TRUE(GetRewardInfoList({}, RANDOM).empty());
}

TEST_F(Rewards, SayWhoseLastPieceWasAmongThem)
{
	for (const int id : { 1, 2, 3 })
	{
		tables->Units.Add({ .ID = id, .Name = "Name" + std::to_string(id) });
		tables->PortalFragments.Add({ .ID = id, .TargetUnitID = id, .PreVisible = -1 });
		UnitPieceData& pieces = info.UnitPieceList.FindOrAdd(id);
		pieces.PieceID = id;
		// 60 pieces are needed. The first had 65 - 6 = 59 before and has just crossed the line,
		// the second is still at 59, and the third already had 65 - 5 = 60.
		pieces.Count = id == 2 ? 59 : 65;
	}
	info.GameConfig.PortalFragmentReqCnt = 60;
	texts.Add({ { "Result_CanJoin", "{0} can join" }, { "Name1", "Ada" }, { "Name3", "Cleo" } });
	EXPECT_EQ(
		GetJoinNews(info, std::vector<RewardData>{ { UNITFRAGMENT, 1, 6 }, { UNITFRAGMENT, 2, 9 }, { UNITFRAGMENT, 3, 5 } }),
		"Ada can join");
	EXPECT_EQ(GetJoinNews(info, std::vector<RewardData>{ { UNIT, 1, 6 } }), "");
}

TEST_F(Rewards, ExplainThemselves)
{
	// This unit gets the UID 1, by which the case with the unknown index 99 is still found.
	AddUnit();
	tables->Units.Add({ .ID = 5, .Rarity = eRarityType::Rarity_Rare });
	tables->ArtifactsCreates.Add({ .PTID = 6 });
	tables->UnitWeapons.Add({ .ID = 7 });
	tables->Monthlys.Add({ .ID = 8, .ApplyDay = 0 });
	tables->Monthlys.Add({ .ID = 9, .ApplyDay = 30 });
	const struct
	{
		RewardData reward;
		// A thing with a UID is looked up among what is owned. A unit that is gone falls back to
		// its row in the table, as with 77 and ID 5, and without a row nothing opens. Among the
		// passes only the one with no days of its own has a popup.
		eScreen screen;
	} cases[] = {
		{ { GOODS, 1, 1 }, eScreen::ItemSimpleInfoPopup },
		{ { UNITFRAGMENT, 1, 1 }, eScreen::ItemInfoPopup },
		{ { SELECT, 1, 1 }, eScreen::RewardListPopup },
		{ { 1, UNIT, 99, 1, false }, eScreen::UnitInfoPopup },
		{ { 77, UNIT, 5, 1, false }, eScreen::UnitInfoPopup }, // sold meanwhile
		{ { 77, UNIT, 99, 1, false }, eScreen::None },
		{ { ARTIFACTCREATE, 6, 1 }, eScreen::CoreCreateInfoPopup },
		{ { ARTIFACTCREATE, 7, 1 }, eScreen::None },
		{ { 3, ARTIFACT, 6, 1, false }, eScreen::None },
		{ { UNITWEAPON, 7, 1 }, eScreen::WeaponInfoPopup },
		{ { MONTHLY, 8, 1 }, eScreen::ItemSimpleInfoPopup },
		{ { MONTHLY, 9, 1 }, eScreen::None },
		{ { PASS, 1, 1 }, eScreen::None },
	};
	for (const auto& c : cases)
		EXPECT_EQ(GetRewardInfoScreen(info, c.reward), c.screen) << c.reward.ToText();

	EXPECT_TRUE(IsShowInfoPopupBottomUI(eScreen::ForgePopup));
	EXPECT_FALSE(IsShowInfoPopupBottomUI(eScreen::MailPopup));
	// Only the indexes from 300 to 399 have their own icon; the rest share icon 1.
	for (const auto& [index, icon] : { std::pair(299, 1), { 300, 300 }, { 399, 399 }, { 400, 1 } })
		EXPECT_EQ(GetCustomeBoxIconId(index), icon);
}

TEST_F(Rewards, RareUnitsIntroduceThemselves)
{
	tables->Units.Add({ .ID = 2, .Rarity = eRarityType::Rarity_Uncommon });
	tables->Units.Add({ .ID = 3, .Rarity = eRarityType::Rarity_Rare });
	const std::vector<RewardData> rewards{ { UNIT, 2, 1 }, { UNIT, 3, 1 }, { ITEM, 3, 1 }, { UNIT, 99, 1 }, { UNIT, 3, 1 } };
	const std::vector<RewardData> introduced = GetUnitsToIntroduce(info, rewards);
	// Of five rewards only unit 3 is left, and only once: 2 is not rare enough, 99 has no row, and
	// the item merely has the same number.
	ASSERT_EQ(introduced.size(), 1u);
	EXPECT_EQ(introduced[0].Index, 3);

	// Two of these three copies are the rewards themselves, so one was owned before and unit 3 is
	// no longer new.
	for (int copies = 0; copies < 3; copies++)
		info.UnitList.Add().TableID = 3;
	EXPECT_TRUE(GetUnitsToIntroduce(info, rewards).empty()) << "one was there before these two";
}
