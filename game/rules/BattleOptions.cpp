/*
 * Turns the text columns of a battle option row into typed values, reports what in a row would not
 * work, and lists the buffs and units that a skill's options mention. Cells are split into a name
 * and a value behind a slash, and ValueKindOf decides by the name how the value is read. Reading
 * and checking share these rules, so a change to one of the groups of functions or conditions
 * affects both. CreateBattleOptionData reports nothing and turns a value that it can't read into
 * 0; CheckBattleOptionRow returns the messages.
 */
#include "game/rules/BattleOptions.h"

#include "engine/core/Format.h"
#include "engine/core/Suggest.h"
#include "engine/core/Text.h"
#include "game/base/Utility.h"
#include "game/state/GameInfo.h"

#include <optional>

namespace
{
/// "Name/Value/...": the pieces of a cell, of which only the first must be there.
struct Piece
{
	// For "A/b/c" the name is A, the value b and the last c. "A/" has an empty value, while "A"
	// has none, and the checks tell these apart.
	std::string_view name;
	std::optional<std::string_view> value;
	std::string_view last; // the value, unless there are more

	// The pieces are views into the given text, which must outlive them.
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
	// The caller can't tell a text that is no number from a 0, so CheckValue calls TryParseInt
	// itself.
	int number = 0;
	TryParseInt(text, number);
	return number;
}

/// What may stand behind the name of a function or condition.
struct ValueKind
{
	const EnumIndex* names = nullptr;
	bool takesNumber = false;

	/// 0 for anything else.
	int Read(std::string_view text) const
	{
		const EnumEntry* member = names ? names->FindName(text) : nullptr;
		// A name goes first, and a number is tried only where the kind allows one. A number behind
		// a function that takes only names therefore reads as 0.
		return member ? static_cast<int>(member->value) : takesNumber ? ReadNumber(text) : 0;
	}
};

constexpr ValueKind kNumber{ nullptr, true };

template <NamedEnum E>
ValueKind NamesOf()
{
	return { &IndexOf<E>() };
}

/// Whether the value lies between two members, both included.
template <class E>
bool IsIn(E value, E first, E last)
{
	// The ranges rest on the order in which an enumeration declares its members. A member put
	// between two others joins the ranges that span that place, so the callers must be looked
	// through when one is added.
	return first <= value && value <= last;
}

template <class Use>
void ForEachCondition(std::string_view conditions, const Use& use)
{
	// "A&&B/2" gives A without a value and B with 2. Empty text gives nothing, and neither does
	// the end behind a last "&&". Spaces are not removed.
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
	// Decides both how the value of a function is read and whether GetSkillBuffTypeList takes it
	// for a buff of the skill.
	return IsIn(function, eBOFunc_AddBuff, eBOFunc_DeBuffTurn) || function == eBOFunc_DmgRateDeBuffCnt ||
		function == eBOFunc_RndAddGroupBuff || function == eBOFunc_RndAddGroupDeBuff || function == eBOFunc_ImmuneDeBuff ||
		IsIn(function, eBOFunc_BuffSnatch, eBOFunc_ImmuneDotDmg) || function == eBOFunc_DmgRateDeBuffValue;
}

static ValueKind ValueKindOf(eBOFuncType function)
{
	if (TakesBuff(function))
		return NamesOf<eBuffType>();
	switch (function)
	{
	case eBOFuncType::eBOFunc_Heal:
	case eBOFuncType::eBOFunc_HealSender:
		return NamesOf<eBOHealType>();
	case eBOFuncType::eBOFunc_DmgRate:
		return NamesOf<eBODmgRateType>();
	case eBOFuncType::eBOFunc_DmgRateByStatGap:
		return NamesOf<eBattleStats>();
	case eBOFuncType::eBOFunc_CoolTimeClear:
	case eBOFuncType::eBOFunc_CoolTimeTurn:
		// Cool times can be given by name or as a number; the other kinds here allow only one of
		// the two.
		return { NamesOf<eBOCoolTime>().names, true };
	case eBOFuncType::eBOFunc_JoinUseSkill:
		return NamesOf<eBOTargetType>();
	case eBOFuncType::eBOFunc_ImmuneSkill:
		return NamesOf<eBOFuncType>();
	default:
		return kNumber;
	}
}

/// Whether the battle asks for this function at this time.
static bool WorksAt(eBOFuncType function, eBOCheckTimingType timing)
{
	using enum eBOFuncType;
	// Functions are grouped by the phase of a battle that asks for them. One that is in no group
	// works at the ordinary times of the default case below, so a new function that belongs to a
	// calculation has to be added to a group.
	const bool isStat = IsIn(function, eBOFunc_HpRate, eBOFunc_CriRateByCriRes) || function == eBOFunc_RelationGaugeRate ||
		function == eBOFunc_RelationGaugeSet;
	const bool isPassive = function == eBOFunc_FixMaxHPByHPBaseDmg || function == eBOFunc_ImmuneDotDmg ||
		IsIn(function, eBOFunc_ImmuneDeBuff, eBOFunc_DeBuffTakeRateDown);
	const bool isDamageRate = IsIn(function, eBOFunc_DmgRate, eBOFunc_DmgRateByStatGap) || function == eBOFunc_DmgRateDeBuffValue;
	const bool isModifier = isDamageRate || function == eBOFunc_ForceKill || function == eBOFunc_FixMaxDmgByOneShot ||
		IsIn(function, eBOFunc_DefPenetrate, eBOFunc_HealRate);
	const bool hasNoEffect = function == eBOFunc_DmgMaxHpDown || function == eBOFunc_DmgAddShield;
	switch (timing)
	{
	case eBOCheckTimingType::eBOTiming_CalcAura:
	case eBOCheckTimingType::eBOTiming_CalcStat:
		return isStat;
	case eBOCheckTimingType::eBOTiming_JoinSkill:
		return function == eBOFunc_JoinUseSkill || function == eBOFunc_ActionSkill;
	case eBOCheckTimingType::eBOTiming_OnPassive:
		return isPassive;
	case eBOCheckTimingType::eBOTiming_OnActionCalc:
	case eBOCheckTimingType::eBOTiming_OnAttackCalc:
		// FixMaxDmgByOneShot is a modifier but belongs to the side that is hit, so it is left out
		// here and let in at OnHitCalc.
		return (isModifier && function != eBOFunc_FixMaxDmgByOneShot) || function == eBOFunc_CriRate ||
			function == eBOFunc_CriDmg || IsIn(function, eBOFunc_CriRateBySpdRate, eBOFunc_CriRateByCriRes);
	case eBOCheckTimingType::eBOTiming_OnHitCalc: // asked of whoever is hit or healed
		return isDamageRate || function == eBOFunc_HealRate || function == eBOFunc_FixMaxDmgByOneShot ||
			function == eBOFunc_CriDmg || function == eBOFunc_CriRes;
	case eBOCheckTimingType::eBOTiming_TurnEnded:
	case eBOCheckTimingType::eBOTiming_GameEnd:
		return false;
	default:
		// The last blow has been struck by then, and another skill would take the place of the one that is about to begin.
		if ((timing == eBOCheckTimingType::eBOTiming_ActionLast && function == eBOFunc_AddAttack) ||
			(timing == eBOCheckTimingType::eBOTiming_ActionBefore &&
				(function == eBOFunc_JoinUseSkill || function == eBOFunc_ActionSkill)))
			return false;
		// What belongs to a calculation is refused at the ordinary times, as are the two functions
		// without an effect.
		return !isStat && !isPassive && !isModifier && !hasNoEffect;
	}
}

static int ReadTargetCount(const Piece& target)
{
	if (!target.value)
		return 1;
	// "Name/3" gives 3 and "Name/all" gives kAttackAll, in capitals or not. Without a value it is
	// one target, as above.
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
	// The further ranges ask about buffs among allies or enemies. Their values are buff names too,
	// but AddBOCondSkillBuff leaves them out of a skill's list.
	return AsksForBuff(condition) || IsIn(condition, eBOCond_IsAllyUseBuff, eBOCond_IsEnemyHasBuff) ||
		IsIn(condition, eBOCond_AllyHasBuffUnitCnt1, eBOCond_EnemyHasBuffUnitCnt4) ||
		IsIn(condition, eBOCond_AllyHasBuffMoreCnt3, eBOCond_EnemyHasBuffMoreCnt5);
}

static ValueKind ValueKindOf(eBOConditionType condition)
{
	if (TakesBuff(condition))
		return NamesOf<eBuffType>();
	switch (condition)
	{
	case eBOConditionType::eBOCond_StageMode:
		return NamesOf<eBattleType>();
	case eBOConditionType::eBOCond_IsDmgTypeByJudge:
	case eBOConditionType::eBOCond_IsDmgTypeByAction:
	case eBOConditionType::eBOCond_IsDmgTypeByTurn:
		return NamesOf<eBattleDmgCondiType>();
	case eBOConditionType::eBOCond_IsAllyUnitAttr:
	case eBOConditionType::eBOCond_IsUnitAttr:
	case eBOConditionType::eBOCond_IsNotUnitAttr:
		return NamesOf<eUnitAttributeType>();
	case eBOConditionType::eBOCond_IsUnitClass:
	case eBOConditionType::eBOCond_IsNotUnitClass:
		return NamesOf<eClassType>();
	case eBOConditionType::eBOCond_IsUnitDisposition:
	case eBOConditionType::eBOCond_IsNotUnitDisposition:
		return NamesOf<eUnitDispositionType>();
	case eBOConditionType::eBOCond_IsBattleActionType:
		return NamesOf<eBattleActionType>();
	case eBOConditionType::eBOCond_IsLessStatCompareUnit:
	case eBOConditionType::eBOCond_IsMoreStatCompareUnit:
		return NamesOf<eBattleStats>();
	default:
		return kNumber;
	}
}

static std::vector<BOCondiTypeData> ReadConditions(std::string_view text)
{
	std::vector<BOCondiTypeData> conditions;
	ForEachCondition(text, [&](const Piece& piece) {
		const auto type = EnumFromName<eBOConditionType>(piece.name);
		// The type has to be known first, as it decides how the value is read. A missing value and
		// one that can't be read both become 0.
		conditions.push_back({ type, piece.value ? ValueKindOf(type).Read(*piece.value) : 0 });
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
	// Depends on BOFuncType, which must have been set already.
	option.BOFuncTypeValue = function.value ? ValueKindOf(option.BOFuncType).Read(*function.value) : 0;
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

// Faults of a row -----------------------------------------------------------------------------------------------------

/// The limits and the "none" of an enumeration read as members, but do nothing.
static bool IsPlaceholder(std::string_view name) { return name.starts_with('_') || EqualsIgnoreCase(name, "none"); }

static std::string SuggestMember(std::string_view word, const EnumIndex& names)
{
	std::vector<std::string> allowed;
	for (const EnumEntry& member : names.Entries())
		if (!IsPlaceholder(member.name))
			allowed.emplace_back(member.name);
	return Suggest(word, std::move(allowed), "Write one of: ");
}

/// Empty if the call is sound.
template <NamedEnum E>
static std::string CheckName(std::string_view name)
{
	const EnumIndex& names = *NamesOf<E>().names;
	return names.FindName(name) && !IsPlaceholder(name) ? std::string()
														: Format("'{0}' does nothing. {1}", name, SuggestMember(name, names));
}

static std::string CheckValue(const Piece& call, const ValueKind& kind)
{
	// A missing value passes here; CheckFunction and CheckCondition ask for it beforehand where
	// one is needed.
	if (!call.value)
		return {};
	const std::string_view value = *call.value;
	// Compares where the two views start, not what they say. In "A/b" both start at b; in "A/b/b"
	// the last one starts later, although the texts are equal.
	if (value.data() != call.last.data())
		return Format("{0} takes one value, not more.", call.name);
	// Unlike the name of a function, a value may be "none" if the enumeration has it; only limits
	// with a leading underscore are refused.
	if (int number = 0; (kind.takesNumber && TryParseInt(value, number)) ||
		(kind.names && kind.names->FindName(value) && !value.starts_with('_')))
		return {};
	return Format("{0} does not take '{1}'. {2}", call.name, value,
		kind.names ? SuggestMember(value, *kind.names) : "Write a whole number.");
}

template <NamedEnum E>
static std::string CheckCall(const Piece& call)
{
	const std::string fault = CheckName<E>(call.name);
	// The name decides what value is allowed, so the value is checked only behind a good one.
	return fault.empty() ? CheckValue(call, ValueKindOf(EnumFromName<E>(call.name))) : fault;
}

static std::string DemandValue(const Piece& call, const ValueKind& kind)
{
	return Format(
		"{0} needs a value behind a '/'. {1}", call.name, kind.names ? SuggestMember("", *kind.names) : "Write a whole number.");
}

static std::string CheckFunction(const Piece& call)
{
	using enum eBOFuncType;
	const auto function = EnumFromName<eBOFuncType>(call.name);
	const ValueKind kind = ValueKindOf(function);
	// A missing name would be read as 0, so functions that take names must have a value.
	// ActionSkill takes a number but has to have it too.
	if ((kind.names || function == eBOFunc_ActionSkill) && !call.value)
		return DemandValue(call, kind);
	const std::string fault = CheckCall<eBOFuncType>(call);
	const bool givesBuff = function == eBOFunc_AddBuff || function == eBOFunc_AddDeBuff;
	// The name of a group can be read, but only the members from HealTurn to Absorb can be put on
	// a unit. Following the value relies on both functions taking names, for which a missing value
	// has returned above.
	const bool isBuff =
		givesBuff && fault.empty() && IsIn(EnumFromName<eBuffType>(*call.value), eBuffType::HealTurn, eBuffType::Absorb);
	return givesBuff && fault.empty() && !isBuff ? Format("Nobody can have '{0}', which stands for several.", *call.value)
												 : fault;
}

static std::string CheckCondition(const Piece& call)
{
	using enum eBOConditionType;
	const auto condition = EnumFromName<eBOConditionType>(call.name);
	const ValueKind kind = ValueKindOf(condition);
	// Some conditions that take a number need it as well; for the rest a missing value is accepted
	// and read as 0.
	const bool needsValue =
		kind.names || IsIn(condition, eBOCond_HasUnitTID, eBOCond_MoreTurn) || condition == eBOCond_IsDeckSlot;
	return needsValue && !call.value ? DemandValue(call, kind) : CheckCall<eBOConditionType>(call);
}

static std::string CheckTiming(eBOFuncType function, std::string_view timing)
{
	const std::string fault = CheckName<eBOCheckTimingType>(timing);
	// For the function None nothing is said about the time, as CheckFunction already reports such
	// a name.
	if (!fault.empty() || function == eBOFuncType::None || WorksAt(function, EnumFromName<eBOCheckTimingType>(timing)))
		return fault;
	std::vector<std::string> better;
	// Asks WorksAt about each time, so the advice names only those at which this function would do
	// something.
	for (const EnumEntry& member : NamesOf<eBOCheckTimingType>().names->Entries())
		if (!IsPlaceholder(member.name) && WorksAt(function, static_cast<eBOCheckTimingType>(member.value)))
			better.emplace_back(member.name);
	return Format("{0} does nothing at {1}. {2}", EnumName(function), timing, Suggest("", std::move(better), "Write one of: "));
}

/// At these times nobody has been picked or struck.
static bool HasNoHitTarget(eBOCheckTimingType timing)
{
	using enum eBOCheckTimingType;
	return timing == eBOTiming_RoundStart || timing == eBOTiming_TurnStart || timing == eBOTiming_ActionLast ||
		timing == eBOTiming_EtcActionAfter || timing == eBOTiming_OnActionLast;
}

static std::string CheckTarget(const Piece& target, std::string_view timing)
{
	const std::string fault = CheckName<eBOTargetType>(target.name);
	const auto type = EnumFromName<eBOTargetType>(target.name);
	if (fault.empty() && type == eBOTargetType::eBOTarget_HitTarget && HasNoHitTarget(EnumFromName<eBOCheckTimingType>(timing)))
		return Format("{0} is nobody at {1}. Name another target.", target.name, timing);
	// "all" counts only as the sole value, by the same comparison of starts as in CheckValue.
	// "Name/2/all" goes on to CheckValue, which reports that there is more than one.
	const bool isAll = target.value && target.value->data() == target.last.data() && EqualsIgnoreCase(target.last, "all");
	return fault.empty() && !isAll ? CheckValue(target, kNumber) : fault;
}

/// The attacker's accuracy raises every rate above 0, so the most accurate debuffs would be resisted most.
static std::string CheckRate(eBOFuncType function, int rate)
{
	const bool isImmunity = function == eBOFuncType::eBOFunc_ImmuneDeBuff || function == eBOFuncType::eBOFunc_ImmuneSkill;
	// Rates of 0 and below pass. A rate of 30 is answered with the advice to write -30.
	return isImmunity && rate > 0
		? Format("{0} would work better against accurate attackers. Write -{1} for {1}% against everybody.", EnumName(function),
			  rate)
		: std::string();
}

std::vector<std::string> CheckBattleOptionRow(const BattleOptionRow& row)
{
	const auto function = EnumFromName<eBOFuncType>(Piece(row.BOFuncType).name);
	std::vector<std::string> faults;
	const auto add = [&](std::string_view column, const std::string& fault) {
		// The checks return empty text for a sound cell, which must not become an entry. A fault
		// is preceded by its column.
		if (!fault.empty())
			faults.push_back(std::string(column) + ": " + fault);
	};
	add("CheckTimingType", CheckTiming(function, row.CheckTimingType));
	add("BOFuncType", CheckFunction(Piece(row.BOFuncType)));
	add("BOFuncRate", CheckRate(function, row.BOFuncRate));
	// Passives and damage modifiers never look for targets.
	if (!row.BOTarType.empty() || EnumFromName<eBOCheckTimingType>(row.CheckTimingType) < eBOCheckTimingType::eBOTiming_OnPassive)
		add("BOTarType", CheckTarget(Piece(row.BOTarType), row.CheckTimingType));
	// Each condition of a cell is checked by itself, so one cell can bring several faults and an
	// empty one brings none.
	ForEachCondition(row.BOSelfCondType, [&](const Piece& call) { add("BOSelfCondType", CheckCondition(call)); });
	ForEachCondition(row.BOTarCondType, [&](const Piece& call) { add("BOTarCondType", CheckCondition(call)); });
	return faults;
}

// What skills say about themselves ------------------------------------------------------------------------------------

/// Groups and limits are no buffs that anybody could look up.
static void AddBuff(std::vector<eBuffType>& buffs, std::string_view name)
{
	const auto buff = EnumFromName<eBuffType>(name);
	// Different shields share the entry Shield, so a skill that gives two kinds of them lists one.
	// Names outside the range are dropped without a message.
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

// The list follows the options in their order, and within each the function goes before its own
// side's conditions and those of the target. Option numbers without a row are passed over.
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
	// Only the first condition of a cell is read: in "A&&B" a unit named by B is not found.
	const Piece first(conditions.substr(0, conditions.find("&&")));
	const auto type = EnumFromName<eBOConditionType>(first.name);
	if (!first.value || (type != eBOConditionType::eBOCond_HasUnitTID && type != eBOConditionType::eBOCond_IsUnitTID))
		return;
	const int id = ReadNumber(*first.value);
	// A condition that names the skill's own unit adds nothing, nor does a number for which there
	// is no unit.
	if (const UnitRow* unit = id == ownerId ? nullptr : info.GameTable->FindUnit(id))
		AddUnique(units, unit);
}

// The owner's number is the skill's without its last two digits: 100123 / 100 = 1001. It keeps the
// unit itself out of the list of others that its skill mentions.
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
	// Taken over as written: unlike in AddBuff, groups stay, repeated names are entered again and
	// shields keep their own types.
	if (!boss.WeakDebuff.empty())
		ForEachPiece(boss.WeakDebuff, '/', [&](std::string_view name) { weaknesses.push_back(EnumFromName<eBuffType>(name)); });
	return weaknesses;
}
