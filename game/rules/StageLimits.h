/// Entry limits of stages: what every unit must be, and how many units of a kind a deck needs.
#pragma once

#include "game/state/ProgressData.h"
#include "schema/StageEnums.h"

#include <string>

class DeckData;
class GameInfo;
class UnitData;

/// Whether the unit meets the limits that hold for each unit. `showFail` toasts the first that it breaks.
bool IsCheckStageLimitSelect(const GameInfo& info, const UnitData& unit, const StageLimits& limits, bool showFail);
/// Whether the deck meets all limits.
bool IsCheckStageLimitStartDeck(const GameInfo& info, const DeckData& deck, const StageLimits& limits, bool showFail);
/// Whether so many more units could still make the team meet every limit on the deck's composition.
bool CanMeetStageLimits(const std::vector<const UnitData*>& team, size_t freePlaces, const StageLimits& limits);

/// Tells the player about a broken limit. Empty for a type that is never checked.
std::string GetStageLimitString(const GameInfo& info, eStageLimitType type, int value);
/// The kind of unit that a composition limit counts; empty for other types.
std::string GetStageLimitUnitString(const GameInfo& info, eStageLimitType type);
