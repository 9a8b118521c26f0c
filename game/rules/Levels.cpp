/*
 * Turns experience totals into levels, gauges and caps, and finds the most tickets a player may
 * hold. A level's row holds in AccumExp the total at which that level ends, so a level starts at
 * the AccumExp of the one before. The examples below use a group whose levels 1 and 2 end at 100
 * and 300 and whose last level is 3.
 */
#include "game/rules/Levels.h"

#include "game/rules/AccountOptions.h"
#include "game/rules/ByIndex.h"
#include "game/state/GameInfo.h"

template <class Use>
static void ForEachLevel(const GameInfo& info, int group, const Use& use)
{
	for (const LevelUpTbLRow& row : info.GameTable->LevelUpTbLs)
		if (row.Group == group)
			use(row);
}

const LevelUpTbLRow* GetLevelUpTblParam(const GameInfo& info, int group, int level)
{
	return info.GameTable->FindLevelUpTbL([=](const LevelUpTbLRow& row) { return row.Group == group && row.Level == level; });
}

static int HighestLevel(const GameInfo& info, int group)
{
	int highest = 0;
	ForEachLevel(info, group, [&](const LevelUpTbLRow& row) { highest = std::max(highest, row.Level); });
	return highest;
}

int GetCurrentLevel(const GameInfo& info, int group, int exp, int maxLevel)
{
	const int highest = maxLevel == -1 ? HighestLevel(info, group) : maxLevel;
	// The lowest match is the one wanted: 150 fits levels 2 and 3 and means 2. A total of exactly
	// 100 is already level 2, and the top level matches whatever the total.
	const LevelUpTbLRow* reached = info.GameTable->FindLevelUpTbL(
		[=](const LevelUpTbLRow& row) { return row.Group == group && (row.Level >= highest || exp < row.AccumExp); });
	return reached ? reached->Level : 1;
}

int GetCurrentExp(const GameInfo& info, int group, int exp)
{
	int rest = exp;
	// The last matching row wins, so a group's rows must ascend: 350 is first 250 past level 1,
	// then 50 past level 2.
	ForEachLevel(info, group, [&](const LevelUpTbLRow& row) {
		if (0 < row.AccumExp && row.AccumExp <= exp)
			rest = exp - row.AccumExp;
	});
	return rest;
}

float GetExpGauge(const GameInfo& info, int group, int level, int exp)
{
	const LevelUpTbLRow* row = GetLevelUpTblParam(info, group, level);
	if (!row)
		return 0;
	if (row->ReqExp <= 0) // the last level
		return 1;
	// The level starts at AccumExp - ReqExp: for level 2 that is 100, so 150 gives 50 / 200, or
	// 0.25.
	return static_cast<float>(exp + row->ReqExp - row->AccumExp) / static_cast<float>(row->ReqExp);
}

int GetExpFromLevel(const GameInfo& info, int group, int level)
{
	const LevelUpTbLRow* before = level < 2 ? nullptr : GetLevelUpTblParam(info, group, level - 1);
	return before ? before->AccumExp : 0;
}

int GetMaxExp(const GameInfo& info, int group, int maxLevel)
{
	// For the account the configured maximum replaces the caller's maxLevel.
	if (group == info.GameConfig.AccountLevelUpGroup)
		maxLevel = info.GameConfig.AccountMaxLevel;
	int most = 0;
	ForEachLevel(info, group, [&](const LevelUpTbLRow& row) {
		if (maxLevel == -1 || row.Level <= maxLevel)
			most = std::max(most, row.AccumExp);
	});
	return most;
}

int GetMaxLevel(const GameInfo& info, int group)
{
	if (group == info.GameConfig.AccountLevelUpGroup)
		return info.GameConfig.AccountMaxLevel;
	// A ReqExp of -1 marks the last level; a group without such a row gives 0.
	const LevelUpTbLRow* last =
		info.GameTable->FindLevelUpTbL([group](const LevelUpTbLRow& row) { return row.Group == group && row.ReqExp == -1; });
	return last ? last->Level : 0;
}

int GetCurrentUnitEXP(const GameInfo& info, const UnitData& unit)
{
	return GetCurrentExp(info, ValueAt(info.GameConfig.UnitLevelUpIDByGrade, unit.Grade), unit.Exp);
}

float GetAccountLevelExpGauge(const GameInfo& info, int level, int exp)
{
	return level < info.GameConfig.AccountMaxLevel ? GetExpGauge(info, info.GameConfig.AccountLevelUpGroup, level, exp) : 1;
}

int64_t GetMaxTicket(const GameInfo& info, eTICKETTYPE type)
{
	const auto bonus = [&](eAccountOptionType option, int condition) {
		return TruncateToInt(GetAccountOptionValue(info, option, condition));
	};
	if (type == eTICKETTYPE::AP)
	{
		// Without a row for the account's level the result is 0, and the bonus is not added
		// either.
		const LevelUpTbLRow* level = GetLevelUpTblParam(info, info.GameConfig.AccountLevelUpGroup, info.UserData.Level);
		return level ? level->Value1 + bonus(eAccountOptionType::AOUp_TicketRegen_MaxCnt, 1) : 0;
	}
	const GoodsRow* ticket = info.GameTable->FindGoods(eREWARDTYPE::TICKET, static_cast<int>(type));
	return ticket ? ticket->Init + bonus(eAccountOptionType::AOUp_TicketDaily_MaxCnt, static_cast<int>(type)) : 0;
}
