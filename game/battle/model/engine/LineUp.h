/// Stat bonuses that no battle option gives: those of a side's line-up, recorded at battle start.
#pragma once

#include "game/battle/model/engine/BOContext.h"

/// For a full side whose dispositions are all the same or all different. `maxCnt` is the size of a full side.
void CheckDispositionSkill(BOContext& context, const FighterList& side, int maxCnt);
/// For a full side of different attributes, for a full side's worth of one attribute, and for several `Balance` units.
void CheckAttributeUnit(BOContext& context, const FighterList& side, int maxCnt);
