/// Look-ups in four sheets of the rules' twin, for callers whose table may not have loaded: a null table has no rows.
#pragma once

#include "game/tables/binary/GameTable.h"

namespace Qorbel::TableSystem::GameTableExtensions
{

// Pastes the sheet's name into two functions: Achieve gives FindAchieve and FindAllAchieve, over
// AchieveRow. `keyOrTest` is passed on as it is, so the table's own Find decides what it accepts.
// A null from Find may mean that there is no table, which callers cannot tell from a row that was
// not found; FindAll gives an empty list then.
#define LOOK_UPS_OF(Sheet)                                                                                                       \
	inline const Sheet##Row* Find##Sheet(const Generated::GameTable* table, const auto& keyOrTest)                               \
	{                                                                                                                            \
		return table ? table->Find##Sheet(keyOrTest) : nullptr;                                                                  \
	}                                                                                                                            \
	inline std::vector<const Sheet##Row*> FindAll##Sheet(                                                                        \
		const Generated::GameTable* table, const RowTest<Sheet##Row> auto& match)                                                \
	{                                                                                                                            \
		return table ? table->FindAll##Sheet(match) : std::vector<const Sheet##Row*>();                                          \
	}

// Each name needs a Row type and both look-ups in GameTable, or this does not compile.
LOOK_UPS_OF(AccountOption)
LOOK_UPS_OF(Achieve)
LOOK_UPS_OF(UnitMaxLvReward)
LOOK_UPS_OF(UnitClassStat)

#undef LOOK_UPS_OF

} // namespace Qorbel::TableSystem::GameTableExtensions
