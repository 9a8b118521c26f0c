/// Bonuses for the whole account: more experience or gold, more tickets, lower prices.
///
/// They come from six sources at once. Some kinds raise a value, and their amounts add up: 0.1 is a tenth more. The others
/// lower a price, and each source takes its part of what the others have left: 0.1 and 0.2 make 0.28 off. The condition
/// says what a bonus applies to, such as a kind of stage or ticket; 0 is a bonus for everything.
#pragma once

#include "engine/core/DateTime.h"
#include "schema/ItemEnums.h"

#include <string>
#include <string_view>

class GameInfo;
struct AccountOptionRow;
struct StageRow;

/// Whether the kind raises a value.
bool IsUpAccountOption(eAccountOptionType type);
/// Everything for this condition and for everything: what to add, or else what to multiply a price with.
float GetAccountOptionValue(const GameInfo& info, eAccountOptionType type, int condition);

// What one source gives for exactly this condition. Also a lower price is an amount here, and 0 is nothing.

/// Of several buffs of one kind only the first works.
float GetAccountOptionValue_Buff(const GameInfo& info, eAccountOptionType type, int condition);
float GetAccountOptionValue_School(const GameInfo& info, eAccountOptionType type, int condition);
float GetAccountOptionValue_Monthly(const GameInfo& info, eAccountOptionType type, int condition);
/// Of the first campaign that runs. A condition below 0 accepts any.
float GetAccountOptionValue_Guerrilla(const GameInfo& info, eAccountOptionType type, int condition);
float GetAccountOptionValue_Relation(const GameInfo& info, eAccountOptionType type, int condition);
float GetAccountOptionValue_Tower(const GameInfo& info, eAccountOptionType type, int condition);
/// Two amounts of one source together.
float GetAccountOptionMultipleValue(float soFar, eAccountOptionType type, float value);

// Bonuses of a single battle

/// For the challenges that the player has chosen.
float GetChallengeOptionValue(const GameInfo& info, eAccountOptionType type, const StageRow& stage);
float GetAutoBattleOptionValue(const GameInfo& info, eAccountOptionType type);
/// The share of unit experience or gold that a clear brings on top: by the account, the challenges, a run's tickets, and the
/// day on which the battle began.
float GetStageRewardBonus(const GameInfo& info, eAccountOptionType type, const StageRow& stage, const DateTime& day);
/// The stage's own, on its weekdays.
float GetStageBonusAccountOptionValue(const GameInfo& info, eAccountOptionType type, const StageRow& stage, const DateTime& day);

/// "12.5%", or a plain number for the kinds that count. `type` is a member of eAccountOptionType by name.
std::string GetAccountOptionValueString(std::string_view type, float value);
/// With the value of the row, or with `customValue` above 0.
std::string GetAccountOptionDesc(const GameInfo& info, const AccountOptionRow& row, float customValue);
