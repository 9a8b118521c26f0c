/// Effects of skills, as the battle uses them, and what they say about themselves for the screens that explain skills.
///
/// A row writes an effect in short texts: "eBOFunc_AddBuff/Stun" is a function and its value, "eBOTarget_Enemy/All" a
/// target and how many of them, and conditions stand between "&&".
#pragma once

#include "schema/BattleEnums.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

class GameInfo;
class UnitSkillData;
struct BattleOptionRow;
struct BossRow;
struct UnitRow;

struct BOCondiTypeData
{
	eBOConditionType condiType = eBOConditionType::None;
	int condiValue = 0; // what it is depends on the condition: a buff, an element, a number

	bool operator==(const BOCondiTypeData&) const = default;
};

struct BattleOptionData
{
	/// As many targets as there are.
	static constexpr int kAttackAll = 100;

	int SkillID = 0; // whose effect it is; 0 for none. The battle sets it
	int BO_TableID = 0;
	eBOCheckTimingType BOCheckTimingType = eBOCheckTimingType::None;
	eBOFuncType BOFuncType = eBOFuncType::None;
	int BOFuncTypeValue = 0; // what it is depends on the function
	eBOTargetType BOTargetType = eBOTargetType::None;
	int BOTargetValue = 0; // how many, or which unit
	std::vector<BOCondiTypeData> SelfCondiList;
	std::vector<BOCondiTypeData> TargetCondiList;
	int BOFuncRate = 0;
	int BOFuncValue1 = 0;
	int BOFuncValue2 = 0;
	float BOFuncValue3 = 0;
	bool BOIgnoreCoolTime = false;
};

BattleOptionData CreateBattleOptionData(const BattleOptionRow& row);
/// For the packer: whatever the above would silently read as 0, such as a buff's name behind a heal. Each fault names its
/// column and the words allowed.
std::vector<std::string> CheckBattleOptionRow(const BattleOptionRow& row);

/// One of the four kinds of shields, which screens show as one.
constexpr bool IsShieldTypeBuff(eBuffType buff) { return eBuffType::Shield <= buff && buff <= eBuffType::ShieldDef; }

/// The buffs that these effects give or ask for, each once.
std::vector<eBuffType> GetSkillBuffTypeList(const GameInfo& info, std::span<const int> optionIds);
/// Adds those that the conditions ask for.
void AddBOCondSkillBuff(std::vector<eBuffType>& buffs, std::string_view conditions);

/// Other units that the skill works together with.
std::vector<const UnitRow*> GetSkillCharEffectList(const GameInfo& info, const UnitSkillData& skill);
/// Adds the unit that the first of the conditions names, but not the owner of the skill.
void AddBOCondSkillUnit(const GameInfo& info, std::vector<const UnitRow*>& units, int ownerId, std::string_view conditions);

std::vector<eBuffType> GetBossWeakDebuffList(const BossRow& boss);
