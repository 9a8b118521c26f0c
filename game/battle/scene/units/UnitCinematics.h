/// A battle unit's authored camera work: the camera paths of its skills and their cut-scenes. All are optional.
#pragma once

#include "game/battle/model/Fighter.h"
#include "game/battle/scene/units/UnitStage.h"

#include <map>

class UnitCinematics
{
public:
	explicit UnitCinematics(BattleUnit& unit) : _unit(unit) {}

	Task Load();

	/// Makes the path for that skill the current one, if there is one. `addPath` asks for the variant with extra hits.
	bool SetSkillPath(eBattleAction action, bool addPath);
	/// A boss's own path for being attacked takes the current one's place.
	void UseBossOnlyPath(const BattleUnit& boss, eBattleAction action);
	SkillTimePath* CurSkillTimePath() const;
	void PlaySkillPath(const BattleUnitSkillParameter& skill, BattleUnit& mainTarget) const;
	void StopSkillPath() const;
	/// Also forgets it.
	void HideSkillPath();

	/// NONE at once if the skill has no cut-scene.
	TaskOf<eCutSceneType> PlayCutScene(const AppliedGroup& group, eBattleAction action);
	/// A cut-scene needs no such call: it ends with the task that plays it.
	void Abort() { HideSkillPath(); }

private:
	BattleUnit& _unit;
	std::vector<Ref<Object>> _skillTimePathList;
	Ref<Object> _curSkillTimePath;
	std::map<eBattleAction, Ref<Object>> _dicSkillCutScene;
};
