/// What stands between damage and HP, in this order: blocks, an ally's protection, the shield, immortality.
#pragma once

#include "game/battle/model/engine/BOContext.h"

struct IncomingDamage
{
	float amount = 0;
	eBattleActionType shieldType = eBattleActionType::ShieldDamage; // the record's type if the shield holds
	bool allyProtectedCheck = false;                                // only attacks are shared with a protector
	float shieldPenetrate = 0;                                      // anything but 0 passes the shield
};

/// Fills in and adds the hit's record, with those of the buffs that it wears down. Returns the damage after the protector's
/// share and before the shield; 0 if it was blocked.
int DamageShieldCheck(
	BOContext& context, QuestUnitActionData& record, const Fighter& sender, const Fighter& receiver, IncomingDamage damage);

/// Whether the record of a hit leaves its receiver without HP. A worn-down shield can show 0 in the same field.
inline bool IsLethalHit(const QuestUnitActionData& hit) { return hit.AfterHP() < 1 && !IsShieldDamage(hit.ActionType); }
