// The rules over the whole sample game: what designers wrote has to work, not only to be spelled right.
#include "TestGame.h"
#include "engine/core/Files.h"
#include "game/rules/Artifacts.h"
#include "game/rules/School.h"
#include "game/rules/StageEnemies.h"
#include "game/rules/StageProgress.h"
#include "game/rules/UnitStats.h"
#include "game/tables/CsvTable.h"

struct SampleGame : TestGame
{
	SampleGame()
	{
		info.GameTable = Open<GameTable>();
		info.GameClientTable = Open<GameClientTable>();
		Load(info.GameConfig, "GameConfig.json");
		Load(info.BattleConfig, "BattleConfig.json");
		info.BuildStatusRates();
	}

	/// The rows lie in the packed bytes, which therefore stay.
	template <class Table>
	static std::shared_ptr<const Table> Open()
	{
		static const std::vector<std::byte> bytes = [] {
			TableFaults faults;
			return CsvTable(Table::Info, DRAVIX_SOURCE_DIR "/content/tables", faults).Pack();
		}();
		return OpenTable<Table>(bytes, std::string(Table::Info.name));
	}
	template <class Settings>
	static void Load(Settings& settings, const std::string& name)
	{
		settings.Load(MappedFile::Open(DRAVIX_SOURCE_DIR "/content/settings/" + name)->View(), name);
	}
};

TEST_F(SampleGame, EveryFighterHasPower)
{
	for (const UnitRow& unit : info.GameTable->Units)
		EXPECT_GE(GetUnitPower(info, GetUnitStat(info, unit, 1, 0), static_cast<int>(unit.Rarity), 0), 1) << unit.ID;
	int previewed = 0;
	for (const StageRow& stage : info.GameTable->Stages)
		if (const auto enemies = GetStageTopMonsterList(info, stage); !enemies.empty())
		{
			previewed++;
			EXPECT_GE(GetStageBattlePower(info, stage), static_cast<int>(enemies.size())) << stage.ID;
		}
	EXPECT_GT(previewed, 10);
}

TEST_F(SampleGame, EveryChapterCanBeBegun)
{
	for (const StageChapterRow& chapter : info.GameClientTable->StageChapters)
	{
		const bool isCampaign = chapter.Type == eBattleType::QUEST_CAMPAIGN;
		EXPECT_TRUE(!isCampaign || GetFirstStageData(info, chapter.Episode)) << chapter.ID;
	}
	EXPECT_EQ(GetLastClearChapter(info), 1);
}

TEST_F(SampleGame, EveryCoreGrowsUntilItsHighestLevel)
{
	const int top = static_cast<int>(info.GameConfig.ArtifactsOptSlotCntByLevel.size());
	for (const ArtifactsRow& row : info.GameTable->Artifactss)
		for (int grade = 1; grade <= 6; grade++)
		{
			const ArtifactData core(info, 1, row.ID, 0, 1, grade);
			ASSERT_TRUE(core.MainOpt) << row.ID << " of grade " << grade;
			EXPECT_GT(GetArtifactLevelMainOptValue(info, core, top), core.MainOpt->OptValue) << row.ID << " of grade " << grade;
			EXPECT_GT(GetArtifactLevelUpCost(info, core, 1, false), GetArtifactLevelUpCost(info, core, 0, false));
		}
}

TEST_F(SampleGame, SchoolsAreWorthCheeringFor)
{
	for (const SchoolCheeringSlotRow& row : info.GameTable->SchoolCheeringSlots)
		EXPECT_GT(GetMaxDepartmentDeckOptStats(info, row.OptType), 0) << row.DeckID;
	EXPECT_TRUE(GetRaidRewardData(info, 0));
}
