#include "game/rules/BattleOptions.h"

#include "engine/core/Text.h"
#include "game/base/Utility.h"
#include "game/state/GameInfo.h"

#include <optional>

namespace
{
/// "Name/Value/...": the pieces of a cell, of which only the first must be there.
struct Piece
{
	std::string_view name;
	std::optional<std::string_view> value;
	std::string_view last; // the value, unless there are more

	explicit Piece(std::string_view text) : name(text.substr(0, text.find('/'))), last(GetStringLastIndexOf(text, '/'))
	{
		if (name.size() < text.size())
		{
			text.remove_prefix(name.size() + 1);
			value = text.substr(0, text.find('/'));
		}
	}
};

int ReadNumber(std::string_view text)
{
	int number = 0;
	TryParseInt(text, number);
	return number;
}

template <NamedEnum E>
int ReadName(std::string_view text)
{
	return static_cast<int>(EnumFromName<E>(text));
}

/// Whether the value lies between two members, both included.
template <class E>
bool IsIn(E value, E first, E last)
{
	return first <= value && value <= last;
}

template <class Use>
void ForEachCondition(std::string_view conditions, const Use& use)
{
	while (!conditions.empty())
	{
		const size_t end = conditions.find("&&");
		use(Piece(conditions.substr(0, end)));
		conditions = end == std::string_view::npos ? std::string_view() : conditions.substr(end + 2);
	}
}
} // namespace

// Functions -----------------------------------------------------------------------------------------------------------

static bool TakesBuff(eBOFuncType function)
{
	using enum eBOFuncType;
	return IsIn(function, eBOFunc_AddBuff, eBOFunc_DeBuffTurn) || function == eBOFunc_DmgRateDeBuffCnt ||
		function == eBOFunc_RndAddGroupBuff || function == eBOFunc_RndAddGroupDeBuff || function == eBOFunc_ImmuneDeBuff ||
		IsIn(function, eBOFunc_BuffSnatch, eBOFunc_ImmuneDotDmg) || function == eBOFunc_DmgRateDeBuffValue;
}

static int ReadCoolTime(std::string_view text)
{
	int turns = 0;
	return TryParseInt(text, turns) ? turns : ReadName<eBOCoolTime>(text);
}

static int ReadFunctionValue(eBOFuncType function, std::string_view text)
{
	if (TakesBuff(function))
		return ReadName<eBuffType>(text);
	switch (function)
	{
	case eBOFuncType::eBOFunc_Heal:
	case eBOFuncType::eBOFunc_HealSender:
		return ReadName<eBOHealType>(text);
	case eBOFuncType::eBOFunc_DmgRate:
		return ReadName<eBODmgRateType>(text);
	case eBOFuncType::eBOFunc_DmgRateByStatGap:
		return ReadName<eBattleStats>(text);
	case eBOFuncType::eBOFunc_CoolTimeClear:
	case eBOFuncType::eBOFunc_CoolTimeTurn:
		return ReadCoolTime(text);
	case eBOFuncType::eBOFunc_JoinUseSkill:
		return ReadName<eBOTargetType>(text);
	case eBOFuncType::eBOFunc_ImmuneSkill:
		return ReadName<eBOFuncType>(text);
	default:
		return ReadNumber(text);
	}
}

static int ReadTargetCount(const Piece& target)
{
	if (!target.value)
		return 1;
	return EqualsIgnoreCase(target.last, "all") ? BattleOptionData::kAttackAll : ReadNumber(*target.value);
}

// Conditions ----------------------------------------------------------------------------------------------------------

/// Buffs that a unit has, gets or loses: those that a player should know of to use the skill.
static bool AsksForBuff(eBOConditionType condition)
{
	using enum eBOConditionType;
	return IsIn(condition, eBOCond_IsAddBuffDebuff, eBOCond_HasNotGroupBuff) ||
		IsIn(condition, eBOCond_HasAllGroupBuff, eBOCond_IsSelfReceiveGroupBuff);
}

static bool TakesBuff(eBOConditionType condition)
{
	using enum eBOConditionType;
	return AsksForBuff(condition) || IsIn(condition, eBOCond_IsAllyUseBuff, eBOCond_IsEnemyHasBuff) ||
		IsIn(condition, eBOCond_AllyHasBuffUnitCnt1, eBOCond_EnemyHasBuffUnitCnt4) ||
		IsIn(condition, eBOCond_AllyHasBuffMoreCnt3, eBOCond_EnemyHasBuffMoreCnt5);
}

static int ReadConditionValue(eBOConditionType condition, std::string_view text)
{
	if (TakesBuff(condition))
		return ReadName<eBuffType>(text);
	switch (condition)
	{
	case eBOConditionType::eBOCond_StageMode:
		return ReadName<eBattleType>(text);
	case eBOConditionType::eBOCond_IsDmgTypeByJudge:
	case eBOConditionType::eBOCond_IsDmgTypeByAction:
	case eBOConditionType::eBOCond_IsDmgTypeByTurn:
		return ReadName<eBattleDmgCondiType>(text);
	case eBOConditionType::eBOCond_IsAllyUnitAttr:
	case eBOConditionType::eBOCond_IsUnitAttr:
	case eBOConditionType::eBOCond_IsNotUnitAttr:
		return ReadName<eUnitAttributeType>(text);
	case eBOConditionType::eBOCond_IsUnitClass:
	case eBOConditionType::eBOCond_IsNotUnitClass:
		return ReadName<eClassType>(text);
	case eBOConditionType::eBOCond_IsUnitDisposition:
	case eBOConditionType::eBOCond_IsNotUnitDisposition:
		return ReadName<eUnitDispositionType>(text);
	case eBOConditionType::eBOCond_IsBattleActionType:
		return ReadName<eBattleActionType>(text);
	case eBOConditionType::eBOCond_IsLessStatCompareUnit:
	case eBOConditionType::eBOCond_IsMoreStatCompareUnit:
		return ReadName<eBattleStats>(text);
	default:
		return ReadNumber(text);
	}
}

static std::vector<BOCondiTypeData> ReadConditions(std::string_view text)
{
	std::vector<BOCondiTypeData> conditions;
	ForEachCondition(text, [&](const Piece& piece) {
		const auto type = EnumFromName<eBOConditionType>(piece.name);
		conditions.push_back({ type, piece.value ? ReadConditionValue(type, *piece.value) : 0 });
	});
	return conditions;
}

BattleOptionData CreateBattleOptionData(const BattleOptionRow& row)
{
	const Piece function(row.BOFuncType);
	const Piece target(row.BOTarType);
	BattleOptionData option;
	option.BO_TableID = row.ID;
	option.BOCheckTimingType = EnumFromName<eBOCheckTimingType>(row.CheckTimingType);
	option.BOFuncType = EnumFromName<eBOFuncType>(function.name);
	option.BOFuncTypeValue = function.value ? ReadFunctionValue(option.BOFuncType, *function.value) : 0;
	option.BOTargetType = EnumFromName<eBOTargetType>(target.name);
	option.BOTargetValue = ReadTargetCount(target);
	option.SelfCondiList = ReadConditions(row.BOSelfCondType);
	option.TargetCondiList = ReadConditions(row.BOTarCondType);
	option.BOFuncRate = row.BOFuncRate;
	option.BOFuncValue1 = row.BOFuncValue1;
	option.BOFuncValue2 = row.BOFuncValue2;
	option.BOFuncValue3 = row.BOFuncValue3;
	option.BOIgnoreCoolTime = row.BOIgnoreCoolTime > 0;
	return option;
}

// What skills say about themselves ------------------------------------------------------------------------------------

/// Groups and limits are no buffs that anybody could look up.
static void AddBuff(std::vector<eBuffType>& buffs, std::string_view name)
{
	const auto buff = EnumFromName<eBuffType>(name);
	if (IsIn(buff, eBuffType::HealTurn, eBuffType::Absorb))
		AddUnique(buffs, IsShieldTypeBuff(buff) ? eBuffType::Shield : buff);
}

void AddBOCondSkillBuff(std::vector<eBuffType>& buffs, std::string_view conditions)
{
	ForEachCondition(conditions, [&](const Piece& piece) {
		if (piece.value && AsksForBuff(EnumFromName<eBOConditionType>(piece.name)))
			AddBuff(buffs, *piece.value);
	});
}

std::vector<eBuffType> GetSkillBuffTypeList(const GameInfo& info, std::span<const int> optionIds)
{
	std::vector<eBuffType> buffs;
	for (const int id : optionIds)
	{
		const BattleOptionRow* row = info.GameTable->FindBattleOption(id);
		if (!row)
			continue;
		if (const Piece function(row->BOFuncType); function.value && TakesBuff(EnumFromName<eBOFuncType>(function.name)))
			AddBuff(buffs, *function.value);
		AddBOCondSkillBuff(buffs, row->BOSelfCondType);
		AddBOCondSkillBuff(buffs, row->BOTarCondType);
	}
	return buffs;
}

void AddBOCondSkillUnit(const GameInfo& info, std::vector<const UnitRow*>& units, int ownerId, std::string_view conditions)
{
	const Piece first(conditions.substr(0, conditions.find("&&")));
	const auto type = EnumFromName<eBOConditionType>(first.name);
	if (!first.value || (type != eBOConditionType::eBOCond_HasUnitTID && type != eBOConditionType::eBOCond_IsUnitTID))
		return;
	const int id = ReadNumber(*first.value);
	if (const UnitRow* unit = id == ownerId ? nullptr : info.GameTable->FindUnit(id))
		AddUnique(units, unit);
}

std::vector<const UnitRow*> GetSkillCharEffectList(const GameInfo& info, const UnitSkillData& skill)
{
	// The first digits of a skill's number are those of its unit.
	const int ownerId = skill.TableID / 100;
	std::vector<const UnitRow*> units;
	for (const int id : skill.GetBattleOptionIDList())
		if (const BattleOptionRow* row = info.GameTable->FindBattleOption(id))
		{
			AddBOCondSkillUnit(info, units, ownerId, row->BOSelfCondType);
			AddBOCondSkillUnit(info, units, ownerId, row->BOTarCondType);
		}
	return units;
}

std::vector<eBuffType> GetBossWeakDebuffList(const BossRow& boss)
{
	std::vector<eBuffType> weaknesses;
	if (!boss.WeakDebuff.empty())
		ForEachPiece(boss.WeakDebuff, '/', [&](std::string_view name) { weaknesses.push_back(EnumFromName<eBuffType>(name)); });
	return weaknesses;
}
