/*
 * Turns the recorded actions of a battle into one long text with colour markup. Renewal walks the
 * replay data and appends what DescribeActionForQA makes of each action: a headline with actor,
 * skill and target, a line for each effect record that has one, and the totals. RecordLine chooses
 * the wording by the record's type and adds to the totals as it goes, so the sums can be written
 * only after the records. The text is built anew at each redraw.
 */
#include "game/ui/battle/qa/UIQABattleLogPopup.h"

#include "game/battle/scene/flow/BattleManager.h"
#include "game/rules/BattleOptions.h"
#include "game/rules/BattleRules.h"
#include "game/ui/battle/hud/HudParts.h"

namespace
{
using enum eBattleActionType;

struct Totals
{
	float damage = 0;
	float heal = 0;
	float shield = 0;
};

// Looked up before the string table, so a type listed here never takes its text from there.
constexpr std::pair<eBattleActionType, std::string_view> kFixedTexts[] = {
	{ CriticalDamage, "치명타 데미지" },
	{ ShieldDamage, "실드 데미지" },
	{ AllyProtected, "아군 보호 데미지" },
	{ AllyProtectedShield, "아군 보호 데미지" },
	{ ReflectDamage, "반사 데미지" },
	{ ReflectShieldDamage, "반사 실드 데미지" },
	{ Recovery, "체력 회복" },
	{ AddBuffDebuff, "버프/디버프 추가" },
	{ RemoveBuffDebuff, "버프/디버프 제거" },
	{ BuffTurnValue, "버프 지속시간 증감" },
	{ UpdateBuffValue, "버프 값 갱신" },
	{ SkillCoolTimeClear, "스킬 쿨타임 클리어" },
	{ SkillCoolTimeUp, "스킬 쿨타임 증가" },
	{ SkillCoolTimeDown, "스킬 쿨타임 감소" },
	{ BuffValueExcute, "버프 효과 증폭" },
	{ RelationGaugeFix, "인연 게이지 고정" },
};
constexpr eBattleActionType kUnlogged[] = { NONE, UseSkillFlag, RelationGaugeUp, static_cast<eBattleActionType>(49) };

std::string Colored(eTextColor color, const std::string& text) { return FLocalizeString::Instance().GetColoredText(color, text); }

std::string UnitName(const Fighter* unit)
{
	if (unit == nullptr)
		return {};
	if (unit->IsPlayer())
		return Colored(eTextColor::Text_Blue, GetFighterName(*unit));
	// The ID tells enemies of one name apart, as in Name_(12); a boss goes without.
	return Colored(eTextColor::Text_Red,
		unit->IsBoss ? GetFighterName(*unit) : Format("{0}_({1})", GetFighterName(*unit), unit->BattleUnitID));
}

std::string ActionName(const Fighter* actor, eBattleAction action)
{
	const BattleUnitSkillParameter* skill = actor ? actor->GetUnitSkillParameter(action) : nullptr;
	// The lookup may answer with a skill of another action. The action's own enum text is used
	// then, except for Skill_Relation, where the mismatch is accepted.
	if (skill == nullptr || (skill->ActionType != action && action != eBattleAction::Skill_Relation))
		return EnumText(action);
	return Colored(eTextColor::Text_Cyan, Text(skill->Skill_TableData->Name));
}

std::string TypeText(eBattleActionType type)
{
	for (const auto& [fixedType, text] : kFixedTexts)
		if (fixedType == type)
			return std::string(text);
	const std::string name = EnumText(type);
	// Tries three keys and takes the first that has a label: for Damage these are Damage,
	// Common_Word_Skill_Damage and the ID from GetBattleActionStrID. If none has one, the bare
	// enum name is shown.
	for (const std::string& key : { name, Format("Common_Word_Skill_{0}", name), GetBattleActionStrID(type) })
		if (!FLocalizeString::Instance().GetText_Label(key).empty())
			return Text(key);
	return name;
}

std::string TickLine(const std::string& result, eBuffType buff, float value)
{
	if (buff == eBuffType::Burn)
		return Format("{0} ->[c][FF2727FF]{1} [화상] 피해를 입힘[-][/c]", result, value);
	if (buff == eBuffType::Bleeding)
		return Format("{0} -> [c][FF2727FF]{1} [출혈] 피해를 입힘[-][/c]", result, value);
	if (buff == eBuffType::Poison)
		return Format("{0} -> [c][FF2727FF]{1} [중독] 피해를 입힘[-][/c]", result, value);
	return {};
}

/// Empty for a record without a line.
std::string RecordLine(const BattleModel& model, const QuestUnitActionData& record, Totals& totals)
{
	const eBattleActionType type = record.ActionType;
	if (std::ranges::count(kUnlogged, type) > 0)
		return {};
	const std::string result = UnitName(model.FindFighter(record.SenderID)) + " 가 " +
		UnitName(model.FindFighter(record.ReceiverID)) + " 에게 " + Colored(eTextColor::Text_Orange, TypeText(type));
	const float value = record.Value3;
	const int turns = record.Value2;
	// Value1 is cast for every record, but only the buff branches use it; the name is therefore a
	// lambda, looked up only where it is printed.
	const auto buff = static_cast<eBuffType>(record.Value1);
	const auto buffName = [buff] { return Colored(eTextColor::Text_Cyan, Text(EnumText(buff))); };

	// The range follows the order of eBattleActionType, so a type inserted between its two ends
	// counts as damage.
	if ((Damage <= type && type <= ReflectShieldDamage) || type == DamageEVD)
	{
		totals.damage += value;
		return Format("{0} -> [c][FF2727FF]{1} 피해를 입힘[-][/c]", result, value);
	}
	if (type == Recovery)
	{
		totals.heal += value;
		return Format("{0} -> [c][6BEB00FF]{1} 회복[-][/c]", result, value);
	}
	// Has to come before the general AddBuffDebuff branch, which would catch shields too and leave
	// them out of the total.
	if (type == AddBuffDebuff && IsShieldTypeBuff(buff))
	{
		totals.shield += value;
		return Format("{0} ->  {1} [c][00C8FFFF] 쉴드 값 : {2}[-][/c] || 지속시간 : {3} 턴", result, buffName(), value, turns);
	}
	if (type == AddBuffDebuff)
		return Format("{0} ->   {1} || [c][00C8FFFF] 값 {2}[-][/c] || 지속시간 : {3} 턴", result, buffName(), value, turns);
	if (type == RemoveBuffDebuff)
		return Format("{0} ||  {1} || [c][00C8FFFF] 값 {2}[-][/c] || 지속시간 : {3} 턴", result, buffName(), value, turns);
	if (type == BuffTurnValue)
		return Format("{0} || [c][00C8FFFF] 증가 값: {1}[-][/c] || 지속시간 : {2} 턴", result, value, turns);
	if (type == AddDebuff_RES)
		return Format("{0} -> 버프 값 : {1} || 지속시간 : {2} 턴", result, value, turns);
	// A tick of any buff but the three in TickLine gives an empty string and so no line; the types
	// left over show the bare result.
	return type == BuffDataExecute ? TickLine(result, buff, value) : result;
}
} // namespace

std::string DescribeActionForQA(const BattleModel& model, const ActionData& action)
{
	const Fighter* actor = model.FindFighter(action.CurActionUnitID);
	std::string text = UnitName(actor) + " 가 " + ActionName(actor, action.BattleAction) + " 을 " +
		UnitName(model.FindFighter(action.MainTargetID)) + " 에게 사용\n";
	if (action.QuestUnitActionList.empty())
		return text;
	Totals totals;
	for (const QuestUnitActionData& record : action.QuestUnitActionList)
		if (const std::string line = RecordLine(model, record, totals); !line.empty())
			text += line + "\n";
	// Damage records of 100 and 50 give a total of 150; a total of 0 gets no line.
	if (totals.damage > 0)
		text += Format("[c][FA64F3FF]Total Damage : {0}[-][/c]\n", totals.damage);
	if (totals.heal > 0)
		text += Format("[c][6BEB00FF]Total Heal : {0}[-][/c]\n", totals.heal);
	if (totals.shield > 0)
		text += Format("[c][00C8FFFF]Total Shield : {0}[-][/c]\n", totals.shield);
	return text + "\n";
}

void UIQABattleLogPopup::Renewal()
{
	std::string log;
	if (const BattleManager& battle = BattleManager::Instance(); battle.HasModel())
		for (const auto& answer : battle.Model().BattleReplayData().listBattleActionData)
			for (const ActionData& action : answer->ActionList)
				log += DescribeActionForQA(battle.Model(), action);
	kLogLabel->SetText(log);
	// Only a draw from the start moves the scroll view; other redraws leave it where the tester
	// has put it.
	if (!IsFromStart())
		return;
	kScrollView->ResetPosition();
	kScrollView->SetDragAmount(0, 1);
}
