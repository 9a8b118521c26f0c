#include "game/battle/scene/units/UnitCinematics.h"

#include "game/battle/scene/units/BattleUnit.h"

Task UnitCinematics::Load() { co_return; }
bool UnitCinematics::SetSkillPath(eBattleAction, bool) { return false; }
void UnitCinematics::UseBossOnlyPath(const BattleUnit&, eBattleAction) {}
SkillTimePath* UnitCinematics::CurSkillTimePath() const { return nullptr; }
void UnitCinematics::PlaySkillPath(const BattleUnitSkillParameter&, BattleUnit&) const {}
void UnitCinematics::StopSkillPath() const {}
void UnitCinematics::HideSkillPath() { static_cast<void>(_unit); }
TaskOf<eCutSceneType> UnitCinematics::PlayCutScene(const AppliedGroup&, eBattleAction) { co_return eCutSceneType::NONE; }
void UnitCinematics::Abort() {}
