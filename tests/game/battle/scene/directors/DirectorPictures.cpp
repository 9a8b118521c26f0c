// The battle's great moments as rows of pictures, in build/shots/directors. Without a display they only have to play through.
#include "StagedBattle.h"
#include "game/battle/scene/directors/BossIntroPath.h"
#include "game/battle/scene/directors/DravixSkillCutScene.h"
#include "game/battle/scene/directors/SkillTimePath.h"
#include "game/battle/scene/directors/WinDirector.h"

using enum eBattleAction;

// Plays one battle for the whole team and films the third skill of each member in turn. The order
// of the three calls matters: the scene exists only after the skill was ordered, and filming has
// to wait until it is active. The id in the name keeps the pictures of one member from replacing
// those of another.
static void FilmSkills(const std::vector<int>& team)
{
	std::string ids;
	for (const int id : team)
		ids += std::to_string(id) + ",";
	StagedBattle staged(StagedBattle::kFirstStage, ids);
	for (const int id : team)
	{
		staged.Order(id, Skill_3);
		staged.WaitForActive<DravixSkillCutScene>();
		staged.Film("cutscene-" + std::to_string(id), 10, 0.4f);
	}
}

TEST(DirectorPictures, CutScenesOfTheFirstYears) { FilmSkills({ 7, 19, 13, 15 }); }
TEST(DirectorPictures, CutScenesOfTheSecondYears) { FilmSkills({ 18, 1, 54, 3 }); }
TEST(DirectorPictures, CutScenesOfTheThirdYears) { FilmSkills({ 21, 2, 49, 12 }); }

TEST(DirectorPictures, SkillCamerasAndAJointAttack)
{
	StagedBattle staged(StagedBattle::kFirstStage, "7,19,54,18");
	staged.TurnOf(7);
	staged.Battle().View().SetViewType(eDravixViewType::ActionView);
	for (const int id : { 7, 19, 18 })
	{
		staged.Order(id, Skill_2);
		staged.WaitForActive<SkillTimePath>();
		staged.Film("path-" + std::to_string(id), 10, 0.3f);
	}
	const int partners[] = { 19, 54 };
	staged.TurnOf(19);
	// Sets the gauge for 19 and 54 directly, so that the relation skill can be ordered without
	// playing until it is charged.
	staged.Battle().SetUnitRelationSkillGauge(true, partners, 19, 1000);
	staged.Order(19, Skill_Relation);
	staged.WaitForActive<RelationTimePath>();
	staged.Film("relation", 10, 0.36f);
}

TEST(DirectorPictures, ABossFromItsEntranceToTheVictory)
{
	StagedBattle staged(StagedBattle::kBossStage, "7,19,21,2");
	staged.WaitForActive<BossIntroPath>();
	staged.Film("boss-intro", 10, 0.42f);
	staged.Order(21, Skill_3);
	staged.WaitForActive<DravixSkillCutScene>();
	staged.Film("boss-struck", 10, 0.45f);
	// Makes 7 the current unit, which the next line hands over together with the enemy.
	staged.TurnOf(7);
	staged.Battle().EVENT_QuestAction(Skill_3, staged.Enemy(), staged.Battle().CurrentUnit());
	staged.WaitForActive<DravixSkillCutScene>();
	staged.Film("boss-cutscene", 10, 0.45f);

	staged.TurnOf(21);
	// 21 has used Skill_3 before, so its cool-time is switched off, and the raised damage makes
	// this strike the last one. The boss's death is filmed through the same class as its entrance,
	// and the victory follows it.
	staged.Battle().SetQASwitches({ .isEnableSkillCoolTime = false, .isSuperDmg = true });
	staged.Order(21, Skill_3);
	staged.WaitForActive<BossIntroPath>();
	staged.Film("boss-death", 10, 0.33f);
	staged.WaitForActive<WinDirector>();
	staged.Film("victory", 10, 0.35f);
}
