// The rules over the whole sample game: what designers wrote has to work, not only to be spelled right.
#include "TestGame.h"
#include "engine/core/Files.h"
#include "game/rules/Artifacts.h"
#include "game/rules/BattleOptions.h"
#include "game/rules/School.h"
#include "game/rules/StageEnemies.h"
#include "game/rules/StageProgress.h"
#include "game/rules/UnitStats.h"
#include "game/tables/CsvTable.h"

#include <set>

using enum eBOFuncType;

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

/// Whether a skill's level raises anything of this option.
static bool IsRaisedBy(eSkillLevelUpType step, const BattleOptionData& option)
{
	const eBOFuncType function = option.BOFuncType;
	const bool isAttack = function == eBOFunc_Attack || function == eBOFunc_AddAttack;
	switch (step)
	{
	case eSkillLevelUpType::Damage:
		return isAttack;
	case eSkillLevelUpType::Per:
		return !isAttack && option.BOFuncRate != 0;
	case eSkillLevelUpType::Buff:
		return (function == eBOFunc_AddBuff || function == eBOFunc_AddDeBuff) && option.BOFuncValue3 != 0;
	case eSkillLevelUpType::Heal:
		return function == eBOFunc_Heal || function == eBOFunc_HealSender;
	case eSkillLevelUpType::Turn:
	case eSkillLevelUpType::NONE:
	case eSkillLevelUpType::_MAX_:
		break;
	}
	return false;
}

TEST_F(SampleGame, PractisingASkillIsNeverInVain)
{
	for (const UnitSkillRow& row : info.GameTable->UnitSkills)
	{
		const UnitSkillData skill(info, row.ID, 0, 1);
		const std::vector<int> options = skill.GetBattleOptionIDList();
		for (const SkillLevelUpData& step : skill.SkillLevelInfoList)
		{
			const bool isRaised = std::ranges::any_of(options, [&](int id) {
				return IsRaisedBy(step.SkillLevelType, CreateBattleOptionData(*info.GameTable->FindBattleOption(id)));
			});
			EXPECT_TRUE(isRaised || (step.SkillLevelType == eSkillLevelUpType::Turn && row.Turn > 0))
				<< "skill " << row.ID << ", level " << step.Level;
		}
	}
}

TEST_F(SampleGame, SomebodyCanGiveEveryDebuffThatABossHates)
{
	std::set<eBuffType> given;
	for (const BattleOptionRow& row : info.GameTable->BattleOptions)
		if (const BattleOptionData option = CreateBattleOptionData(row); option.BOFuncType == eBOFunc_AddDeBuff)
			given.insert(static_cast<eBuffType>(option.BOFuncTypeValue));
	for (const BossRow& boss : info.GameTable->Bosss)
		for (const eBuffType debuff : GetBossWeakDebuffList(boss))
			EXPECT_TRUE(given.contains(debuff)) << "boss " << boss.ID << ": " << EnumText(debuff);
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
