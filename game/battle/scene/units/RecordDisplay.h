/// Shows one applied record on its receiver: numbers and texts, bar, flash and shake, the reaction or death, and the effect.
#pragma once

#include "game/battle/scene/units/UnitStage.h"

/// Makes `applied.after` the receiver's shown status. The sender may be null.
void ShowRecord(BattleUnit& receiver, BattleUnit* sender, const AppliedRecord& applied, const HitLook& look);
