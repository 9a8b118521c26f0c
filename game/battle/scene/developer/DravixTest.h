/// `dravix --scene DravixTest`: a battle without title and lobby, with a team that the scene's template describes, or from a
/// replay file. Nobody is logged in, no request is sent, and the settings are the scene's own, in memory.
///
/// The environment overrides the template: DRAVIX_STAGE=101006 (in that stage's mode), DRAVIX_MODE=QUEST_ARENA_BATTLE (the
/// mode that runs), DRAVIX_TEAM=7,19,21,49, DRAVIX_LEVEL=30, DRAVIX_REPLAY=name. The arena's opponent is made up.
/// F1 starts again, F2 and F3 open the guides for a lost stage, F11 shakes, F12 places the action camera, O opens the options.
#pragma once

#include "game/base/FSaveData.h"
#include "game/core/SceneParts.h"
#include "game/state/GameInfo.h"

#include <optional>

/// Loads tables, texts and sounds where the title has not. Logs out whoever is logged in, so that nothing can be saved.
Task PrepareDeveloperScene();

struct TestArtifactInfo
{
	FIELDS(TestArtifactInfo, SetType, MainOptType, MainOptValue, SubOptType, SubOptValue)

	eArtifactSetType SetType = eArtifactSetType::NONE;
	eArtifactsOptType MainOptType = eArtifactsOptType::NONE;
	int MainOptValue = 0;
	std::vector<eArtifactsOptType> SubOptType;
	std::vector<int> SubOptValue;
};

struct TestUnitInfo
{
	FIELDS(TestUnitInfo, TableID, Level, Grade, EvoGrade, Skill1_Level, Skill2_Level, Skill3_Level, Skill4_Level, UnitWeaponID,
		Artifacts)

	int TableID = 0;
	int Level = 0; // 0 leaves its place in the deck empty
	int Grade = 0;
	int EvoGrade = 0;
	int Skill1_Level = 1, Skill2_Level = 1, Skill3_Level = 1, Skill4_Level = 1;
	int UnitWeaponID = 0;
	std::vector<TestArtifactInfo> Artifacts = {}; // by slot
};

/// A monster or boss that is in no stage's table.
struct TestEnemyInfo
{
	FIELDS(TestEnemyInfo, RoundIdx, TableID, IsBoss, IntroPath, DiePath, Level, Grade, EvoGrade, UnitWeaponID)

	/// Fills TableParam, and gives it.
	const StageMonsterRow& CreateStageMonsterParam(int monKeyID);

	int RoundIdx = 0;
	int TableID = 0;
	bool IsBoss = false;
	std::string IntroPath = {}, DiePath = {}; // of a boss
	int Level = 1, Grade = 1, EvoGrade = 1;
	int UnitWeaponID = 0;
	StageMonsterRow TableParam = {};
};

/// Outlives its own scene, and prepares the battle scene too.
class DravixTest : public PreparesScene, public LeavesScene
{
public:
	FIELDS(DravixTest, ReplayFileName, AllyUnitInfoList, EnemyUnitInfoList, ChallengeMissionSlotList, BattleType, StageTableID)

	Task Init() override;

	/// ReplayData/NAME.json in the data folder, as plain JSON. With "Arena_" in its name it is of the arena, else of the tower.
	std::string ReplayFileName;
	std::vector<TestUnitInfo> AllyUnitInfoList;
	std::vector<TestEnemyInfo> EnemyUnitInfoList; // the battle takes its stage's enemies all the same
	std::vector<int> ChallengeMissionSlotList;
	eBattleType BattleType = eBattleType::QUEST_CAMPAIGN; // one lower than the mode that runs: this is a dungeon
	int StageTableID = 0;

private:
	void OnFrame() override;
	void OnLeaveScene(eSceneType next) override;
	void OnTeardown() override;
	void ReadEnvironment();
	void MakeTeam(GameInfo& info) const;
	void ReadReplay(GameInfo& info) const;
	Task StartTestScene();

	std::optional<FSaveData> _settings; // stands in for the player's while it lives
	int _frameRateBefore = 0;
};
