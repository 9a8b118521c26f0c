#include "TestGame.h"
#include "game/rules/BookLists.h"
#include "game/rules/StageEnemies.h"
#include "game/rules/StageNames.h"
#include "game/rules/StageProgress.h"
#include "game/rules/Stages.h"

/// A campaign of two chapters with three stages each. Stage 201 is the first of chapter 2 and opens after 103.
struct StageRules : TestGame
{
	static constexpr int kCampaign = 1;

	StageRules()
	{
		clientTables->StageChapters.Add(
			{ .ID = 1, .Type = eBattleType::QUEST_CAMPAIGN, .Episode = 1, .Chapter = 1, .Name = "One" });
		clientTables->StageChapters.Add(
			{ .ID = 2, .Type = eBattleType::QUEST_CAMPAIGN, .Episode = 2, .Chapter = 2, .Name = "Two" });
		clientTables->StageChapters.Add(
			{ .ID = 3, .Type = eBattleType::QUEST_DUNGEON, .Episode = 0, .Chapter = 1, .Name = "Mine" });
		int before = 0;
		for (const int id : { 101, 102, 103, 201, 202, 203 })
		{
			tables->Stages.Add({ .ID = id,
				.Type = static_cast<eBattleType>(kCampaign),
				.Chapter = id / 100,
				.Section = id % 100,
				.StarType = static_cast<eStarType>(id / 100),
				.LimitStage = before,
				.NextStage = id % 100 == 3 ? 0 : id + 1 });
			before = id;
		}
	}

	void Clear(int id, int stars = 3) { info.StageClearList.Add({ info, id, stars }); }
	static int IdOf(const StageRow* stage) { return stage ? stage->ID : 0; }
};

TEST_F(StageRules, HowFarThePlayerIs)
{
	using enum eBattleType;
	EXPECT_EQ(IdOf(GetFirstStageData(info, 2)), 201);
	EXPECT_EQ(IdOf(GetFirstStageData(info, 3)), 0);
	EXPECT_EQ(GetLastClearChapter(info), 1) << "the first chapter is open from the start";
	EXPECT_EQ(IdOf(GetLastClearFocusStageTable(info, QUEST_CAMPAIGN, -1)), 0);

	Clear(102, 2);
	Clear(101);
	EXPECT_TRUE(IsCheckStageOpen(info, *tables->FindStage(103)));
	EXPECT_FALSE(IsCheckStageOpen(info, *tables->FindStage(201)));
	EXPECT_TRUE(IsStageClear(info, tables->FindStage(102)));
	EXPECT_FALSE(IsStageClear(info, tables->FindStage(103)));
	EXPECT_FALSE(IsStageClear(info, nullptr));
	EXPECT_EQ(IdOf(GetLastClearStageTable(info, QUEST_CAMPAIGN, -1)), 102);
	EXPECT_EQ(IdOf(GetLastClearFocusStageTable(info, QUEST_CAMPAIGN, 1)), 103);
	EXPECT_EQ(IdOf(GetLastClearFocusStageTable(info, QUEST_CAMPAIGN, 2)), 0);

	Clear(103);
	EXPECT_EQ(IdOf(GetLastClearFocusStageTable(info, QUEST_CAMPAIGN, 1)), 103) << "nothing follows";
	EXPECT_EQ(GetLastClearChapter(info), 2);

	EXPECT_EQ(GetStageStarCount(info, QUEST_CAMPAIGN, 1), 8);
	EXPECT_EQ(GetStageStarCount(info, QUEST_CAMPAIGN, 2), 0);
	EXPECT_EQ(GetMaxStageStarCount(info, QUEST_CAMPAIGN, 1), 9);
	EXPECT_EQ(GetMaxStageStarCount(info, QUEST_CAMPAIGN, 2), 27) << "purple stars count three times";
	EXPECT_EQ(GetMaxStageStarCount(info, QUEST_DUNGEON, 1), -1);
	EXPECT_EQ(IdOf(GetFocusStageTable(info, QUEST_CAMPAIGN, 201, -1)), 201);
	EXPECT_EQ(IdOf(GetFocusStageTable(info, QUEST_CAMPAIGN, 201, 1)), 0);
	EXPECT_EQ(IdOf(GetFocusStageTable(info, QUEST_DUNGEON, 201, -1)), 0);
}

TEST_F(StageRules, Names)
{
	texts.Add({ { "CampaignStageName_Tag", "{0}-{1}" }, { "Mine", "Old mine" }, { "DungeonChall_Diff_2", "hard" },
		{ "DungeonDifficulty3", "Very hard" }, { "CTbl_StageChapter_Name_304", "Thursday" }, { "TowerName_Tag", "Floor {0}" },
		{ "ChapterName_Tag", "Chapter {0}" }, { "Challenge_Step", "step {0}" }, { "Challenge_Select_Title", "<{0}>" } });
	const struct
	{
		int type;
		int chapter;
		int section;
		const char* expected;
	} cases[] = {
		{ 1, 3, 4, "3-4" },
		{ 2, 1, 2, "Old mine hard" },
		{ 2, 9, 2, "" },
		{ 3, 4, 2, "Thursday 2" },
		{ 5, 1, 12, "Floor 12" },
		{ 6, 3, 1, "Chapter 3 · step 5" },
		{ 7, 1, 2, "<Old mine hard>" },
		{ 9, 1, 1, "" },
	};
	int id = 1000;
	for (const auto& c : cases)
	{
		tables->Stages.Add({ .ID = ++id, .Type = static_cast<eBattleType>(c.type), .Chapter = c.chapter, .Section = c.section });
		EXPECT_EQ(GetStageName(info, StageInfoData(info, id), 5), c.expected) << c.type;
	}
	EXPECT_EQ(GetStageName(info, StageInfoData(info, 1006), 0), "<Chapter 3>") << "without handicaps";
	EXPECT_EQ(GetStageName(info, StageInfoData(info, 4711), 5), "");
	EXPECT_EQ(GetDungeonDifficultyString(info, 3), "Very hard");
	EXPECT_EQ(GetDungeonDifficultyString(info, 4), "");
	EXPECT_EQ(GetChallengeIcon(2), "ico_BattleChallenge_02");
	EXPECT_EQ(GetStageStories({ .StoryEndID = "End" }).size(), 1u);
	EXPECT_TRUE(GetStageStories({}).empty());
}

// Enemies -------------------------------------------------------------------------------------------------------------

struct Enemies : StageRules
{
	/// Power follows attack alone: 10 times the level.
	Enemies()
	{
		info.StatusRateMin = { 0 };
		info.StatusRateGap = { 1 };
		info.BattleConfig.PowerBattleStatsMag = { 0, 1, 0, 1, 0, 0, 0, 0, 0 };
		info.BattleConfig.PowerRarityMag = { 0, 1, 1, 1, 1, 1, 2 };
		for (int id = 1; id <= 8; id++)
			tables->Units.Add({ .ID = id, .Rarity = eRarityType::Rarity_Common, .ATK = 10, .SPD = 1 });
		tables->Bosss.Add({ .ID = 50, .ATK = 7, .SPD = 1 });
	}

	void Place(int stage, int monster, int level, int isBoss = 0)
	{
		tables->StageMonsters.Add({ .StageID = stage, .MonsterID = monster, .IsBoss = isBoss, .Grade = 1, .Level = level + 1 });
	}
	std::vector<int> Preview(const StageRow& stage)
	{
		std::vector<int> levels;
		for (const StageMonsterRow* monster : GetStageTopMonsterList(info, stage))
			levels.push_back(monster->IsBoss ? -monster->MonsterID : monster->Level - 1);
		return levels;
	}
};

TEST_F(Enemies, OfASingleRoundAreAllShown)
{
	for (int level = 1; level <= 7; level++)
		Place(101, 1, level, level == 3 ? 1 : 0);
	EXPECT_EQ(Preview({ .ID = 101, .Round = 1 }), (std::vector{ -1, 1, 2, 4, 5, 6, 7 }));
}

TEST_F(Enemies, OfSeveralRoundsTheStrongestAreShown)
{
	for (int unit = 1; unit <= 8; unit++)
		Place(101, unit, unit);
	Place(101, 2, 9); // the second kind is shown by its first row, but counts as this strong
	Place(101, 50, 1, 1);
	Place(101, 51, 1, 1); // a boss without a row
	const StageRow stage{ .ID = 101, .Round = 3 };
	EXPECT_EQ(Preview(stage), (std::vector{ -50, -51, 2, 8, 7 }));
	EXPECT_EQ(GetStageBattlePower(info, stage), 14 + 20 + 80 + 70);
	EXPECT_EQ(GetStageBattlePower(info, { .ID = 102, .Round = 3 }), 0);
}

TEST_F(Enemies, AChallengeHasAPercentageMorePowerForEachHandicap)
{
	Place(601, 1, 10);
	for (const auto& [group, slot, percent] : { std::array{ 7, 1, 10 }, { 7, 2, 15 }, { 7, 3, 40 }, { 8, 1, 80 } })
		clientTables->ChallengeMissions.Add({ .Group = group, .SlotIdx = slot, .BattlePowerRate = percent });
	StageRow stage{ .ID = 601, .Type = eBattleType::QUEST_CHAL_CAM, .StarGroupID = 7 };
	EXPECT_EQ(GetStageBattlePower(info, stage, std::array{ 1, 2 }), 125);
	stage.Type = eBattleType::QUEST_CAMPAIGN;
	EXPECT_EQ(GetStageBattlePower(info, stage, std::array{ 1, 2 }), 100);
}

// Entering ------------------------------------------------------------------------------------------------------------

TEST_F(StageRules, CostAndLimits)
{
	StageRow stage{ .ID = 1, .Type = eBattleType::QUEST_CAMPAIGN, .CostTicket = eTICKETTYPE::AP, .CostValue = 9 };
	EXPECT_EQ(GetStageCost(info, stage), 9);
	tables->AccountOptions.Add({ .ID = 1, .Type = "AODn_Stage_APCost", .Value = 0.25f });
	info.AccountBuffList.Add({ 1, DateTime(2025, 5, 31), tables->FindAccountOption(1) });
	EXPECT_EQ(GetStageCost(info, stage), 7) << "6.75 is rounded up";
	stage.CostTicket = eTICKETTYPE::DISPOSITION;
	EXPECT_EQ(GetStageCost(info, stage), 9) << "only energy gets cheaper";

	EXPECT_EQ(GetStageLimitCheckDic({ .LimitType = "111/4/111", .LimitValue = "2/1/3" }), (StageLimits{ { 111, 2 }, { 4, 1 } }));
	EXPECT_EQ(GetStageLimitCheckDic({ .LimitType = "/3/", .LimitValue = "1/" }), (StageLimits{ { 3, 1 } }));
	EXPECT_EQ(GetStageLimitCheckDic({}), StageLimits());
}

TEST_F(StageRules, SkillPreview)
{
	info.BattleOrder.SelectMultipleIndex = 3;
	GoToSkillPreview(info, std::array{ 7, 8 });
	EXPECT_EQ(info.BattleOrder.SelectMultipleIndex, 3) << "no such stage";
	EXPECT_EQ(app.SceneType, eSceneType::None);

	tables->Stages.Add({ .ID = 9901, .Type = eBattleType::QUEST_PREVIEW });
	info.SkillPreviewTIDList = { 1 };
	GoToSkillPreview(info, std::array{ 7, 8 });
	EXPECT_EQ(info.BattleOrder.BattleType, eBattleType::QUEST_PREVIEW);
	EXPECT_EQ(info.BattleOrder.SelectStageTableId, 9901);
	EXPECT_EQ(info.BattleOrder.SelectMultipleIndex, 0);
	EXPECT_EQ(info.SkillPreviewTIDList, (std::vector{ 7, 8 }));
	EXPECT_EQ(app.SceneType, eSceneType::Stage);
}
