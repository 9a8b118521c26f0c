/// Cores: lists, prices, options and sets.
#pragma once

#include "engine/core/Math.h"
#include "game/state/ArtifactData.h"
#include "game/state/SelectionData.h"
#include "schema/UnitEnums.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class GameInfo;
class UnitData;

// Lists ---------------------------------------------------------------------------------------------------------------

std::vector<ArtifactRef> FilterArtifactList(const GameInfo& info, std::span<const ArtifactRef> cores, const FilterData& filter);
/// The button that lets such an option through, also for weapons. None for an option that adds nothing.
eFilter GetSubOptionFilter(eArtifactsOptType type, int value);
/// The best first, or the other way round; parts go in their own order.
void SortArtifactList(eArtifactSortType type, std::vector<ArtifactRef>& cores, bool isAscending);

// Options -------------------------------------------------------------------------------------------------------------

std::string GetArtifactOptName(const GameInfo& info, const ArtifactOptData& option);
/// Empty for none.
std::string GetArtifactOptValueStr(const ArtifactOptData* option);
/// What the main option will be worth at a level.
int GetArtifactLevelMainOptValue(const GameInfo& info, const ArtifactData& core, int level);

// Prices, in gold -----------------------------------------------------------------------------------------------------

/// From this level to the next. One that cannot fail costs the more, the likelier it would have.
int GetArtifactLevelUpCost(const GameInfo& info, const ArtifactData& core, int level, bool isGuaranteed);
int GetUnEquipCost(const GameInfo& info, int grade);
int GetArtifactSellPrice(const GameInfo& info, const ArtifactData& core);

// Sets ----------------------------------------------------------------------------------------------------------------

/// The place of a part among UnitData::EquipArtifacts. Beyond their end if no unit wears such parts.
inline size_t GetArtifactSlot(eArtifactType part) { return static_cast<size_t>(part) - 1; }
/// Lists the sets of cores that the unit wears whole.
void SetUnitActiveArtifactSet(const GameInfo& info, UnitData& unit);
void SetUnitActiveArtifactSet(GameInfo& info, int64_t unitUid);
/// How many cores of the set the unit wears. The last place counts for no set.
int GetUnitArtifactSetCount(const GameInfo& info, eArtifactSetType set, const UnitData& unit);
int GetUnitArtifactSetCount(eArtifactSetType set, std::span<const ArtifactRef> cores);

// Pictures ------------------------------------------------------------------------------------------------------------

std::string GetArtifactSetTypeSprName(eArtifactSetType set);
std::string_view GetCorePartsSprName(eArtifactType part);
/// Of an empty place.
std::string_view GetArtifactDefaultSprName(eArtifactType part);
Color GetArtifactDefaultSprColor(eArtifactType part);
