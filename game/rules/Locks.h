/// What may not be sold or used up, what should not be without a warning, and which places for cores are still closed.
#pragma once

#include "schema/UnitEnums.h"

#include <string_view>

class ArtifactData;
class GameInfo;
class UnitData;

/// Whether nothing holds the unit. Otherwise the player is told what does: `messageKey` names a text with a place for it.
bool IsCheckUnitLockState(const GameInfo& info, eUnitLockFlag flags, std::string_view messageKey);
bool IsCheckArtifactSellLockState(const GameInfo& info, eArtifactLockFlag flags);
/// The evolution that opens the place for this part; -1 when it is open.
int IsCheckArtifactSlotLock(const GameInfo& info, int evolution, eArtifactType part);

bool IsCheckValuableUnit(const UnitData& unit);
bool IsCheckValuableArtifact(const ArtifactData& core);
/// Whether anything was spent on it.
bool IsCheckTrainedUnit(const UnitData& unit);
