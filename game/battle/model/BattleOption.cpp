/*
 * Keeps a unit's battle options in one vector, at most one entry per table row, and answers
 * queries by filtering it in order. The queries hand out pointers into that vector, so adding or
 * deleting an option can invalidate earlier results.
 */
#include "game/battle/model/BattleOption.h"

#include "engine/core/Log.h"
#include "game/tables/GameTable.h"

#include <algorithm>

const BattleOptionData* BattleOption::AddBattleOption(const GameTable& table, int tableId, int skillId)
{
	// A row already held keeps its first SkillID: adding row 7 for skill 1 and then for skill 2
	// leaves one entry, with skill 1.
	if (tableId == 0 || std::ranges::count(BattleOptionList, tableId, &BattleOptionData::BO_TableID) > 0)
		return nullptr;
	const BattleOptionRow* row = table.FindBattleOption(tableId);
	if (!row)
	{
		Log::Error("Battle: there is no BattleOption row " + std::to_string(tableId));
		return nullptr;
	}
	// Growth may move the vector's storage, so the pointer returned below lasts only until the
	// next change of the list.
	BattleOptionData& option = BattleOptionList.emplace_back(CreateBattleOptionData(*row));
	option.SkillID = skillId;
	return &option;
}

void BattleOption::DeleteBattleOption(int tableId)
{
	// Later entries move up to close the gap; an id that isn't held changes nothing.
	std::erase_if(BattleOptionList, [&](const BattleOptionData& option) { return option.BO_TableID == tableId; });
}

bool BattleOption::HasBattleOption(eBOCheckTimingType timing, eBOFuncType function) const
{
	return std::ranges::any_of(BattleOptionList,
		[&](const BattleOptionData& option) { return option.BOCheckTimingType == timing && option.BOFuncType == function; });
}

OptionList BattleOption::GetBattleOption(int tableId) const
{
	return GetAllBattleOptionData([&](const BattleOptionData& option) { return option.BO_TableID == tableId; });
}

OptionList BattleOption::GetBattleOption(eBOCheckTimingType timing) const
{
	return GetAllBattleOptionData([&](const BattleOptionData& option) { return option.BOCheckTimingType == timing; });
}

OptionList BattleOption::GetBattleOption(int skillId, eBOCheckTimingType timing) const
{
	return GetAllBattleOptionData(
		[&](const BattleOptionData& option) { return option.SkillID == skillId && option.BOCheckTimingType == timing; });
}

OptionList BattleOption::GetBattleOption(eBOFuncType function) const
{
	return GetAllBattleOptionData([&](const BattleOptionData& option) { return option.BOFuncType == function; });
}
