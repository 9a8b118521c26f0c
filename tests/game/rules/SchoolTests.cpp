#include "TestGame.h"
#include "game/rules/School.h"
#include "game/state/SchoolData.h"

struct SchoolRules : TestGame
{
	const DateTime now{ 2025, 5, 30, 12 };
};

TEST_F(SchoolRules, UnitsCheer)
{
	using enum eArtifactsOptType;
	tables->SchoolCheeringSlots.Add({ .DeckID = 21, .OptType = ATK_RATE, .Rarity = "3/4/5", .OptValue = "10/20/30" });
	EXPECT_EQ(GetDepartmentDeckOptStats(info, ATK_RATE), 0) << "no deck yet";
	for (const int rarity : { 5, 5, 3, 1 })
		AddUnit().Rarity = rarity;
	DeckData& deck = info.DeckDataList.Add();
	deck.DeckID = 21;
	deck.UnitUIDList = { 1, 2, 3, 0 };
	EXPECT_EQ(GetDepartmentDeckOptStats(info, ATK_RATE), 70);
	deck.UnitUIDList = { 1, 4, 77, 0 };
	EXPECT_EQ(GetDepartmentDeckOptStats(info, ATK_RATE), 30) << "one is too common, one is gone";
	EXPECT_EQ(GetDepartmentDeckOptStats(info, HP_RATE), 0);
	EXPECT_EQ(GetMaxDepartmentDeckOptStats(info, ATK_RATE), 120);
	EXPECT_EQ(GetMaxDepartmentDeckOptStats(info, HP_RATE), 0);
}

TEST_F(SchoolRules, Departments)
{
	EXPECT_EQ(GetDepartmentState(info, nullptr), eDepartmentState::Lock);
	DepartmentSlotData slot;
	EXPECT_EQ(GetDepartmentState(info, &slot), eDepartmentState::Wait);
	slot.EndTime = now.AddSeconds(1);
	EXPECT_EQ(GetDepartmentState(info, &slot), eDepartmentState::Progress);
	slot.EndTime = now;
	EXPECT_EQ(GetDepartmentState(info, &slot), eDepartmentState::Complete);

	const auto conditions = GetDepartmentCondiList({ .CondiType = "1/3", .CondiValue = "6/4" });
	ASSERT_EQ(conditions.size(), 2u);
	EXPECT_EQ(conditions[1].Type, eDepartmentCondiType::Use_Rare);
	EXPECT_EQ(conditions[1].Value, 4);
	EXPECT_FALSE(conditions[1].IsOn);
	EXPECT_TRUE(GetDepartmentCondiList({ .CondiType = "1/3" }).empty());
}

TEST_F(SchoolRules, RaidRewards)
{
	EXPECT_EQ(GetRaidRewardData(info, 0), nullptr);
	for (int rank = 0; rank < 3; rank++)
		tables->SchoolRaidRwds.Add({ .RwdRank = rank, .SchoolReqScore = 100 * (rank + 1) });
	const auto rank = [this](float score) {
		const SchoolRaidRwdRow* row = GetRaidRewardData(info, score);
		return row ? row->RwdRank : -1;
	};
	EXPECT_EQ(rank(0), 0);
	EXPECT_EQ(rank(99.5f), -1) << "less than nothing at all";
	EXPECT_EQ(rank(200), 1);
	EXPECT_EQ(rank(1e9f), 2);
}

TEST_F(SchoolRules, BoostsAndTheirSponsors)
{
	texts.Add({ { "School_MembershipExitedMember", "left" }, { "School_ContentsBoosterItemTime", "again in {0}" },
		{ "Market_Remain_BuyCnt", "{0} of {1}" }, { "Day", " d" }, { "Hour", " h" }, { "Min", " min" } });
	info.SchoolData->MemberList = { { .UserUID = 1, .UserName = "Ada" }, { .UserUID = 2, .UserName = "Bea" },
		{ .UserUID = 3, .UserName = "[b]Cy" } };
	const struct
	{
		const char* name;
		int days;
		std::vector<int64_t> buyers;
		const char* current;
		const char* next;
		const char* remain;
	} cases[] = {
		{ "bought twice", 20, { 1, 2 }, "Ada", "Bea", "again in 5 d" },
		{ "the second period", 10, { 1, 2 }, "Bea", "-", "1 of 2" },
		{ "exactly one period left", 15, { 1 }, "Ada", "-", "1 of 2" },
		{ "two periods by one member", 20, { 1 }, "Ada", "-", "again in 5 d" },
		{ "whose buyer has left", 10, { 9 }, "[676A6AFF]left[-]", "-", "1 of 2" },
		{ "a name is no markup", 10, { 3 }, "［b］Cy", "-", "1 of 2" },
		{ "over", 0, { 1 }, "", "", "2 of 2" },
	};
	for (const auto& c : cases)
	{
		SchoolAccountOptionData boost{ .TableID = 80100, .EndTime = now.AddDays(c.days), .MemberUIDList = c.buyers };
		EXPECT_EQ(GetSponsorName(info, &boost, true), c.current) << c.name;
		EXPECT_EQ(GetSponsorName(info, &boost, false), c.next) << c.name;
		EXPECT_EQ(GetSchoolBoostRemainString(info, &boost).substr(0, 12), c.remain) << c.name;
		info.SchoolData->SchoolAccountOptionList = { boost };
		EXPECT_EQ(GetSchoolAccountOption(info, 80100) != nullptr, c.days > 0) << c.name;
	}
	EXPECT_EQ(GetSponsorName(info, nullptr, true), "");
	EXPECT_EQ(GetSchoolAccountOption(info, 80200), nullptr);
}

TEST_F(SchoolRules, WhereBoostsAreSold)
{
	EXPECT_EQ(GetSchoolBoostOptionID(info, eDepartmentType::Membership), 90000);
	EXPECT_EQ(GetSchoolBoostOptionID(info, eDepartmentType::Cheering), 80300);
	EXPECT_EQ(GetSchoolBoostOptionID(info, 302002), 80200);
	EXPECT_EQ(GetSchoolBoostOptionID(info, 1), 0);
	EXPECT_EQ(GetTacticsRankBSpr(3), "ico_Rank3_B");
	EXPECT_EQ(GetTacticsRankSSpr(12), "ico_Rank12_S");
}
