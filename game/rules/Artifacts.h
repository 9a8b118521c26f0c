/// Cores: lists, prices, options and sets.
#pragma once

class GameInfo;
class UnitData;

/// Lists the sets of cores that the unit wears whole.
void SetUnitActiveArtifactSet(const GameInfo& info, UnitData& unit);
