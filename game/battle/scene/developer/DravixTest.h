/// `dravix --scene DravixTest`: a battle without title and lobby, with a team that the scene's template describes, or from a
/// replay file. Nobody is logged in, no request is sent and no setting is saved.
///
/// The environment overrides the template: DRAVIX_STAGE=101006, DRAVIX_TEAM=7,19,21,49, DRAVIX_LEVEL=30, DRAVIX_REPLAY=file.
/// F1 starts again, F2 and F3 open the guides for a lost stage, F11 shakes, F12 places the action camera, O opens the options.
#pragma once

#include "game/core/SceneParts.h"
#include "schema/ItemEnums.h"
#include "schema/StageEnums.h"

class GameInfo;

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
	FIELDS(TestUnitInfo, TableID, Level, Grade, EvoGrade, SkillLevels, UnitWeaponID, Artifacts)

	int TableID = 0;
	int Level = 0; // 0 leaves its place in the deck empty
	int Grade = 0;
	int EvoGrade = 0;
	std::vector<int> SkillLevels = {};
	int UnitWeaponID = 0;
	std::vector<TestArtifactInfo> Artifacts = {}; // by slot
};

/// Outlives its own scene, and prepares the battle scene too.
class DravixTest : public PreparesScene, public LeavesScene
{
public:
	FIELDS(DravixTest, ReplayFileName, AllyUnitInfoList, ChallengeMissionSlotList, StageTableID)

	Task Init() override;

	std::string ReplayFileName; // path of a replay as plain JSON; with "Arena_" in it, of the arena
	std::vector<TestUnitInfo> AllyUnitInfoList;
	std::vector<int> ChallengeMissionSlotList;
	int StageTableID = 0; // the battle's mode is that of the stage

private:
	void OnFrame() override;
	void OnLeaveScene(eSceneType next) override;
	void ReadEnvironment();
	void MakeTeam(GameInfo& info) const;
	void ReadReplay(GameInfo& info) const;
	Task StartTestScene();
};
