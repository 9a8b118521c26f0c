/*
 * Builds the six-fighter battle and translates in both directions: short option names into the
 * engine's option data, and the engine's records into text. Give and Hold put options and buffs
 * straight on a fighter, Note writes a record into the current answer, and Act then sends the
 * requests for A against X. Preparations have to come before Act, since the engine works from the
 * state it finds in the field, the fighters and that answer.
 */
#include "Ring.h"

#include <sstream>

BattleOptionData Option::Data() const
{
	BattleOptionRow row;
	row.CheckTimingType = "eBOTiming_" + timing;
	row.BOFuncType = "eBOFunc_" + function;
	row.BOTarType = "eBOTarget_" + target;
	row.BOSelfCondType = self.empty() ? "" : "eBOCond_" + self;
	row.BOTarCondType = other.empty() ? "" : "eBOCond_" + other;
	row.BOIgnoreCoolTime = ignoresCoolTime;
	row.BOFuncRate = rate;
	row.BOFuncValue1 = v1;
	row.BOFuncValue2 = v2;
	row.BOFuncValue3 = v3;
	BattleOptionData data = CreateBattleOptionData(row);
	data.SkillID = skill;
	// A misspelt name turns into None. Without this check such an option would do nothing, and a
	// test that expects no record would pass.
	EXPECT_TRUE(data.BOCheckTimingType != eBOCheckTimingType::None && data.BOFuncType != eBOFuncType::None &&
		data.BOTargetType != eBOTargetType::None)
		<< "misspelt: " << timing << " " << function << " " << target;
	return data;
}

uint32_t LoadedDice::Next()
{
	if (next.empty())
		return Random::Next();
	// A share must lie between 0 and 1, or the product doesn't fit the return type. 0.5 becomes
	// 2147483647, the middle of the range.
	const double share = next.front();
	next.pop_front();
	return static_cast<uint32_t>(share * UINT32_MAX);
}

static BattleUnitSkillParameter MakeSkill(eBattleAction action, int coolTime)
{
	BattleUnitSkillParameter skill;
	skill.ActionType = action;
	skill.Skill_ID = static_cast<int>(action) + 1;
	skill.Skill_AttackCount = 1;
	skill.Skill_CoolTime = coolTime;
	skill.DmgBase = ReadDamageBase("atk");
	return skill;
}

Ring::Ring()
{
	config.MinDmgRndRatio = config.MaxDmgRndRatio = 1;
	stage.Type = eBattleType::QUEST_CAMPAIGN;
	stage.MaxNum = 4;
	field.Stage = &stage;
	// The lists point at this Ring's own members, so a Ring has to stay where it was built.
	field.AllyUnitList = { &A, &B, &C };
	field.EnemyUnitList = { &X, &Y, &Z };
	field.ActiveUnitList = { &A, &B, &C, &X, &Y, &Z };
	field.CurrentUnit = &A;
	int id = 0;
	for (Fighter* unit : field.ActiveUnitList)
	{
		// The id is raised halfway through: X is reached with 3, which makes it a monster at
		// position 0, and leaves with battle id 4 and table id 104.
		unit->UnitType = id < 3 ? eBattleUnitType::Player : eBattleUnitType::Monster;
		unit->DeckPos = unit->PosIndex = id % 3;
		unit->BattleUnitID = ++id;
		unit->TableId = 100 + id;
		unit->MaxHp = 1000;
		unit->OriginStats = { 1000, 400, 0, 100 };
		unit->Aggro = 10;
		unit->SkillParList = { MakeSkill(eBattleAction::Skill_1, 0), MakeSkill(eBattleAction::Skill_2, 3),
			MakeSkill(eBattleAction::Skill_3, 4) };
	}
}

void Ring::Give(Fighter& unit, const char* timing, Option option)
{
	option.timing = timing;
	option.skill = 0;
	Give(unit, option);
}

void Ring::Bury(Fighter& unit)
{
	unit.SetHP(0);
	unit.IsDead = true;
	unit.SetActive(false);
}

void Ring::MakeBoss(Fighter& unit, eBattleUnitType type)
{
	unit.UnitType = type;
	unit.IsBoss = true;
}

void Ring::SetSkillLevel(Fighter& unit, const SkillLevelUpData& step)
{
	// SkillLevelInfoList refers to the step without owning it, so the step has to outlive the
	// fighter. A deque keeps its elements in place as it grows at the end; a vector would move
	// them and leave earlier fighters with dangling references.
	static std::deque<SkillLevelUpData> steps;
	UnitSkillData& skill = unit.SkillParList[0].SkillData;
	skill.Level = step.Level;
	skill.SkillLevelInfoList = { &steps.emplace_back(step), 1 };
}

void Ring::Hold(Fighter& unit, eBuffType type, float value, int turns, const Fighter* caster)
{
	caster = caster ? caster : &unit;
	unit.BuffMgr.AddBuff({ _nextBuffId++, type, caster->BattleUnitID, caster->TableId, turns, value, GetBuffExecuteType(type) });
}

void Ring::Note(eBattleActionType type, const Fighter& sender, const Fighter& receiver, int v1, int v2, float v3, int v4)
{
	context.answer.AddActionData(
		{ 0, 0, sender.BattleUnitID, receiver.BattleUnitID, eBOCheckTimingType::eBOTiming_Action, type, v1, v2, v3, v4 });
}

void Ring::Relate(Fighter& unit, std::vector<int> members)
{
	unit.RelationTableID = 1;
	unit.RelationUnitIDList = std::move(members);
	unit.RelationSkillPar = MakeSkill(eBattleAction::Skill_Relation, 0);
	unit.SetCurrentAction(eBattleAction::Skill_Relation);
}

const BattleActionData& Ring::Act(eBattleAction action)
{
	// Has to come first: options timed ActionBefore leave their records here, and these are part
	// of the answer returned below.
	engine.Proc_ReqUnitActionBefore(action, A, &X);
	return engine.Proc_ReqUnitAction(action, A, &X);
}

// Takes ids from 0 to 6. A record without a receiver has 0 and shows as "-".
std::string NameOf(int64_t id) { return std::string(1, "-ABCXYZ"[id]); }

static std::string Describe(const QuestUnitActionData& record)
{
	using enum eBattleActionType;
	const eBattleActionType type = record.ActionType;
	if (type == NONE)
		return EnumText(record.BattleEndFlag);
	const bool namesBuff = type == AddBuffDebuff || type == RemoveBuffDebuff || type == BuffTurnValue ||
		type == BuffDataExecute || type == BuffValueExcute;
	std::ostringstream text;
	text << EnumText(type) << ' ' << NameOf(record.ReceiverID) << ' ';
	if (namesBuff)
		text << EnumText(static_cast<eBuffType>(record.Value1));
	else
		text << record.Value1;
	// Adding 0 turns a negative zero into a plain one, which would otherwise print as "-0" and
	// escape the trimming below.
	if (type != RemoveBuffDebuff)
		text << ' ' << record.Value2 << ' ' << record.Value3 + 0.f;
	std::string line = text.str();
	// The space matters: "2 0" shrinks to "2", but 10 keeps its zero.
	while (line.ends_with(" 0"))
		line.resize(line.size() - 2);
	return line;
}

std::string Describe(const BattleActionData& answer)
{
	std::string text;
	for (const ActionData& group : answer.ActionList)
	{
		if (&group != &answer.ActionList.front())
			text += " | ";
		for (const QuestUnitActionData& record : group.QuestUnitActionList)
			text += (&record == &group.QuestUnitActionList.front() ? "" : ", ") + Describe(record);
	}
	return text;
}
