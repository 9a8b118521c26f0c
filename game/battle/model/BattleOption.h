/// A unit's battle options: the effect rules of its skills, aura, artifact sets, challenge missions and relation skill.
/// They fire in the order in which they were added, and every query keeps that order.
#pragma once

#include "game/rules/BattleOptions.h"

#include <vector>

class GameTable;

/// The result of a query. Valid until the unit's next option is added, which never happens within an engine request.
using OptionList = std::vector<const BattleOptionData*>;

class BattleOption
{
public:
	std::vector<BattleOptionData> BattleOptionList;

	/// One entry per row, whoever adds it first. Null for 0, for a row already held, and (with a logged error) for a missing row.
	const BattleOptionData* AddBattleOption(const GameTable& table, int tableId, int skillId = 0);
	void DeleteBattleOption(int tableId);

	bool HasBattleOption(eBOCheckTimingType timing, eBOFuncType function) const;
	OptionList GetBattleOption(int tableId) const;
	OptionList GetBattleOption(eBOCheckTimingType timing) const;
	OptionList GetBattleOption(int skillId, eBOCheckTimingType timing) const;
	OptionList GetBattleOption(eBOFuncType function) const;

	template <class Match>
	OptionList GetAllBattleOptionData(const Match& match) const
	{
		OptionList found;
		for (const BattleOptionData& option : BattleOptionList)
			if (match(option))
				found.push_back(&option);
		return found;
	}
};
