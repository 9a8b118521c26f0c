/// Skills of units and bosses, and where auras work.
#pragma once

#include "game/state/UnitData.h"
#include "schema/StageEnums.h"
#include "schema/UnitEnums.h"

#include <string>
#include <vector>

class GameInfo;
struct BossRow;
struct UnitRow;

/// The skills of a row, without empty places. Levels that are not given are 1.
std::vector<UnitSkillData> GetUnitSkillList(
	const GameInfo& info, const UnitRow& row, int weaponTableId, const std::vector<int>& levels);
std::vector<UnitSkillData> GetBossSkillList(const GameInfo& info, const BossRow& row, int level);
/// What one level of a skill brings. Empty for a kind without a text.
std::string GetSkillLevelText(const GameInfo& info, const SkillLevelUpData& step);
/// With all that its level has brought, since the text of the row tells the values of level 1. `label` is the colour around it.
std::string GetSkillDesc(const GameInfo& info, const UnitSkillData& skill, const Color& label);
/// Until it is ready again, at its level; 0 if it always is.
int GetSkillTurns(const UnitSkillData& skill);

/// Whether the aura works in such a battle.
bool GetAuraSkillActive(const GameInfo& info, int auraId, eBattleType battle);
/// What is meant for one kind of battle, an aura or a mission, also holds for the challenges of that kind.
bool IsBOCondiAuraStageMode(eBattleType battle, eBattleType named);

/// The element to bring against this one.
eUnitAttributeType GetWeakAttributeType(eUnitAttributeType element);
