/// Stats as the engine reads them, and the rolls made with them: hit, critical, and the landing rate of effects.
#pragma once

#include "game/battle/model/engine/BOContext.h"

struct UnitAttributeRow;

/// With the buffs of the engine's store. For the relation skill, the average over its members.
int GetBOStats(BOContext& context, const Fighter& unit, eBattleStats stat, eBattleAction action = eBattleAction::NONE);
/// As `GetBOStats`, for the action that the unit has in progress.
int GetActingStats(BOContext& context, const Fighter& unit, eBattleStats stat);
/// What `amount` adds to a stat: a percentage of `base` for HP, ATK, DEF and SPD, flat points for the rate stats.
float GetCalcAddStats(const BattleConfig& config, eBattleStats stat, float base, float amount);
/// The HP that HP-based damage on this unit is a share of. A passive can scale it down, as bosses' do.
float GetFixBaseHpByHPBaseDmg(const BOContext& context, const Fighter& unit, eBODmgRateType type);

/// The attribute chart's row, or null if the pair is neutral. A relation skill has no attribute.
const UnitAttributeRow* FindMatchUp(const BOContext& context, const Fighter& sender, const Fighter& receiver);

/// What a difference between evasion and accuracy leaves of a chance, as a factor.
float AccuracyFactor(BOContext& context, const Fighter& sender, eBattleAction senderAction, const Fighter& receiver);
/// The hit roll. A rate of 0 always hits without a draw; a negative one ignores accuracy and evasion.
bool IsBOAccRate(BOContext& context, float rate, const Fighter& sender, eBattleAction senderAction, const Fighter& receiver);
bool IsBOCriRate(BOContext& context, float receiverCriRes, float senderCriRate);

/// The landing rate of an option that is no attack, in percent.
float GetBOBuffDebuffRate(BOContext& context, const BattleOptionData& option, const Fighter& sender, const Fighter& receiver);
bool IsDebuffOption(const BattleOptionData& option);
