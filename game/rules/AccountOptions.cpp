/*
 * Works out what the account's bonuses are worth, from its buffs, school, passes, campaigns,
 * relations and tower, and adds those of a single battle. Most sources collect their rows in a
 * Bonus, which picks them by kind and condition and joins the amounts by the rule of the kind.
 * GetAccountOptionValue then asks the sources in turn and folds their results into a sum or a
 * price factor. Results are not kept: each call reads GameInfo again and, where a bonus can
 * expire, the server time.
 */
#include "game/rules/AccountOptions.h"

#include "engine/core/Text.h"
#include "game/base/FLocalizeString.h"
#include "game/base/Formats.h"
#include "game/state/BookData.h"
#include "game/state/GameInfo.h"
#include "game/state/ProgressData.h"
#include "game/state/SchoolData.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"
#include "game/state/TowerData.h"

#include <array>

// The direction is read from the name of the enum member, so a new kind that lowers a price needs
// "AODn_" in its name. A value without a name counts as raising.
bool IsUpAccountOption(eAccountOptionType type) { return EnumName(type).find("AODn_") == std::string_view::npos; }

float GetAccountOptionMultipleValue(float soFar, eAccountOptionType type, float value)
{
	// Amounts of a lowering kind multiply what is left: 0.5 and 0.5 give 1 - 0.5 * 0.5 = 0.75.
	// Amounts between 0 and 1 can therefore never take off more than the whole price. In both
	// cases 0 is the neutral start.
	return IsUpAccountOption(type) ? soFar + value : 1 - (1 - soFar) * (1 - value);
}

namespace
{
/// Looks for one kind of bonus for one condition, and puts together what it finds.
class Bonus
{
public:
	// Keeps a reference to `info`, so a Bonus must not outlive it. The name is looked up once
	// here, because rows store their kind as text and are compared with it many times.
	Bonus(const GameInfo& info, eAccountOptionType type, int condition)
		: _info(info), _type(type), _name(EnumName(type)), _condition(condition)
	{
	}

	float Value() const { return _value; }
	// Replaces the value instead of joining it, so it has to come before the first Add.
	void Start(float value) { _value = value; }

	bool IsMeant(const AccountOptionRow* row) const
	{
		// Without the test for an empty name, a kind that has none would match rows with an empty
		// Type.
		return row && !_name.empty() && row->Condition == _condition && row->Type == _name;
	}
	bool IsMeant(int optionId) const { return IsMeant(_info.GameTable->FindAccountOption(optionId)); }

	void Add(float value) { _value = GetAccountOptionMultipleValue(_value, _type, value); }
	/// Two cells that belong together by their places, such as "3/7" and "0.1/0.25".
	void AddList(std::string_view ids, std::string_view values)
	{
		if (ids.empty())
			return;
		// Both cells are walked in step. For "3/7" and "0.1/0.25", id 3 meets 0.1, then the values
		// are cut to "0.25" for id 7. The cut also happens after an id that is not meant, or the
		// following ids would get their neighbour's amount.
		ForEachPiece(ids, '/', [&](std::string_view piece) {
			const size_t end = values.find('/');
			int id = 0;
			TryParseInt(piece, id);
			if (IsMeant(id))
				Add(ParseFloat(values.substr(0, end)));
			values = end == std::string_view::npos ? std::string_view() : values.substr(end + 1);
		});
	}

private:
	const GameInfo& _info;
	eAccountOptionType _type;
	std::string_view _name;
	int _condition;
	float _value = 0;
};
} // namespace

// Sources -------------------------------------------------------------------------------------------------------------

float GetAccountOptionValue_Buff(const GameInfo& info, eAccountOptionType type, int condition)
{
	const Bonus bonus(info, type, condition);
	// An expired buff does not end the search, so a later one of the same kind that still runs can
	// count.
	for (const auto& buff : info.AccountBuffList)
		if (bonus.IsMeant(buff->TableData) && buff->EndTime > GetCurrentServerTime(info))
			return buff->TableData->Value;
	return 0;
}

/// The department that raises this kind: by the best member's level, and a little by those of all.
static float OfDepartment(const GameInfo& info, const Bonus& bonus)
{
	const SchoolDepartmentRow* row =
		info.GameTable->FindSchoolDepartment([&](const SchoolDepartmentRow& row) { return bonus.IsMeant(row.AOTID); });
	// Department types count from 1 and the level lists from 0. A missing row or a type of 0 gives
	// -1, which becomes the largest size_t and fails the range check below, so a null row is never
	// read. DepartmentTotalLevel is read at the same place and has to be as long as
	// DepartmentTopLevel.
	const auto place = static_cast<size_t>(row ? static_cast<int>(row->Type) - 1 : -1);
	const SchoolData& school = *info.SchoolData;
	if (place >= school.DepartmentTopLevel.size())
		return 0;
	// With effects of 0.01 and 0.001, a top level of 10 and a total of 40, this is 0.1 + 0.04 =
	// 0.14.
	return row->TopLvEffectValue * static_cast<float>(school.DepartmentTopLevel[place]) +
		row->AddLvEffectValue * static_cast<float>(school.DepartmentTotalLevel[place]);
}

float GetAccountOptionValue_School(const GameInfo& info, eAccountOptionType type, int condition)
{
	if (!info.UserData.IsJoin())
		return 0;
	Bonus bonus(info, type, condition);
	// The department's amount is the starting value; the school level and the running boosts are
	// joined to it.
	bonus.Start(OfDepartment(info, bonus));
	const int schoolLevel = info.SchoolData->SchoolLevel;
	if (const SchoolLevelRow* level = schoolLevel >= 1 ? info.GameTable->FindSchoolLevel(schoolLevel) : nullptr)
		bonus.AddList(level->AOTIDList, level->AOValueList);
	for (const SchoolAccountOptionData& boost : info.SchoolData->SchoolAccountOptionList)
		if (bonus.IsMeant(boost.TableData) && boost.EndTime > GetCurrentServerTime(info))
			bonus.Add(boost.TableData->Value);
	return bonus.Value();
}

float GetAccountOptionValue_Monthly(const GameInfo& info, eAccountOptionType type, int condition)
{
	Bonus bonus(info, type, condition);
	// Unlike buffs, several running passes are joined.
	for (const auto& pass : info.MonthlyFeeList)
		if (pass->TableData && pass->EndTime > GetCurrentServerTime(info))
			bonus.AddList(pass->TableData->AOTIDList, pass->TableData->AOValueList);
	return bonus.Value();
}

float GetAccountOptionValue_Guerrilla(const GameInfo& info, eAccountOptionType type, int condition)
{
	const std::string_view name = EnumName(type);
	const GuerrillaCampRow* campaign = info.GameTable->FindGuerrillaCamp([&](const GuerrillaCampRow& row) {
		const AccountOptionRow* option = info.GameTable->FindAccountOption(row.AOTID);
		// This does its own matching instead of using Bonus, because a negative condition has to
		// accept every row of the kind.
		return option && !name.empty() && option->Type == name && (condition < 0 || option->Condition == condition) &&
			IsServerTimeInRange(info, row.CkTimeID);
	});
	return campaign ? campaign->AOValue : 0;
}

float GetAccountOptionValue_Relation(const GameInfo& info, eAccountOptionType type, int condition)
{
	Bonus bonus(info, type, condition);
	// A relation counts only with its Flag set and while the book accepts its place in the order.
	for (const auto& relation : info.RelationList)
		if (relation->Flag && relation->TableData && info.IsEnableBookIndex(relation->TableData->Order))
			bonus.AddList(relation->TableData->AOTIDList, relation->TableData->AOValueList);
	return bonus.Value();
}

float GetAccountOptionValue_Tower(const GameInfo& info, eAccountOptionType type, int condition)
{
	Bonus bonus(info, type, condition);
	if (info.TowerData->UserEndTime < GetCurrentServerTime(info))
		return 0;
	// Every effect up to the reached floor counts, not just the highest: with effects at floors 5
	// and 10, floor 7 gives the first and floor 12 gives both.
	for (const TowerEffectRow& effect : info.GameTable->TowerEffects)
		if (effect.NeedFloor <= info.TowerData->Floor && bonus.IsMeant(effect.AOTID))
			bonus.Add(effect.AOValue);
	return bonus.Value();
}

float GetAccountOptionValue(const GameInfo& info, eAccountOptionType type, int condition)
{
	using Source = float (*)(const GameInfo&, eAccountOptionType, int);
	static constexpr Source kSources[] = { GetAccountOptionValue_Buff, GetAccountOptionValue_School,
		GetAccountOptionValue_Monthly, GetAccountOptionValue_Guerrilla, GetAccountOptionValue_Relation,
		GetAccountOptionValue_Tower };

	const bool isUp = IsUpAccountOption(type);
	// A sum starts at 0 and a price factor at 1. Lowering amounts of 0.5 and 0.2 give 1 * 0.5 *
	// 0.8 = 0.4, the part of the price still to pay. A source that gives 0 changes neither.
	float total = isUp ? 0 : 1;
	const auto apply = [&](float value) { total = isUp ? total + value : total * (1 - value); };
	for (const Source source : kSources)
	{
		apply(source(info, type, 0));
		// Condition 0 has been asked already, so asking again for 0 would count the general
		// bonuses twice.
		if (condition >= 1)
			apply(source(info, type, condition));
	}
	return total;
}

// Battles -------------------------------------------------------------------------------------------------------------

float GetChallengeOptionValue(const GameInfo& info, eAccountOptionType type, const StageRow& stage)
{
	// The row has to match the number of chosen challenges exactly; a number without a row gives
	// no bonus.
	const auto chosen = static_cast<int>(info.BattleOrder.SelectChallengeMissionList.size());
	const ChallengeRewardRow* reward = info.GameTable->FindChallengeReward(
		[&](const ChallengeRewardRow& row) { return row.Group == stage.StarGroupID && row.SelectCnt == chosen; });
	if (reward && type == eAccountOptionType::AOUp_Stage_Gold)
		return reward->AOValue2;
	return reward && type == eAccountOptionType::AOUp_Stage_UnitExp ? reward->AOValue1 : 0;
}

float GetAutoBattleOptionValue(const GameInfo& info, eAccountOptionType type)
{
	const std::vector<std::string_view> values = Split(info.GameConfig.AutoBattleAOValueList, '/');
	// The cell holds the amount for gold in second place. Every other kind reads the first, so
	// callers should ask only for gold or unit experience.
	const size_t place = type == eAccountOptionType::AOUp_Stage_Gold ? 1 : 0;
	return place < values.size() ? ParseFloat(values[place]) : 0;
}

float GetStageRewardBonus(const GameInfo& info, eAccountOptionType type, const StageRow& stage, const DateTime& day)
{
	// Plain addition fits only kinds that raise a value. For a lowering kind the first term would
	// be a price factor near 1 and not an amount.
	const float bonus = GetAccountOptionValue(info, type, static_cast<int>(stage.Type)) +
		GetChallengeOptionValue(info, type, stage) + GetStageBonusAccountOptionValue(info, type, stage, day);
	const AutoBattleData& run = info.AutoBattleData;
	return run.RunAutoBattle && run.IsUseTicket ? bonus + GetAutoBattleOptionValue(info, type) : bonus;
}

float GetStageBonusAccountOptionValue(const GameInfo& info, eAccountOptionType type, const StageRow& stage, const DateTime& day)
{
	// The weekday matters only for a DAY bonus with a BonusValue other than 0; otherwise the bonus
	// holds on every day.
	if (stage.BonusType == eStageBonusType::DAY && stage.BonusValue != 0 && !IsOnDayOfWeek(stage.BonusValue, day.DayOfWeek()))
		return 0;
	const AccountOptionRow* option = info.GameTable->FindAccountOption(stage.BonusAOTID);
	return option && option->Type == EnumName(type) ? stage.BonusAOValue : 0;
}

// Texts ---------------------------------------------------------------------------------------------------------------

std::string GetAccountOptionValueString(std::string_view type, float value)
{
	switch (EnumFromName<eAccountOptionType>(type))
	{
	// These kinds count whole things, so a fraction is cut off: 2.9 becomes 2.
	case eAccountOptionType::AOUp_TicketRegen_MaxCnt:
	case eAccountOptionType::AOUp_Stage_MultiMaxCnt:
	case eAccountOptionType::AOUp_TicketDaily_MaxCnt:
		return ToCount(TruncateToInt(value));
	default:
		return ToPercent2(value * 100);
	}
}

std::string GetAccountOptionDesc(const GameInfo& info, const AccountOptionRow& row, float customValue)
{
	const std::string value = GetAccountOptionValueString(row.Type, customValue > 0 ? customValue : row.Value);
	// The text key is built from the kind and the condition: AOUp_Stage_Gold with condition 3
	// looks for "AOUp_Stage_Gold_3_Desc".
	return info.Texts.GetText(Format("{0}_{1}_Desc", row.Type.View(), row.Condition), value);
}
