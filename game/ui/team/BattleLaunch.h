/// From a prepared battle into the battle scene: what a failed start check tells the player, and the requests of each mode.
#pragma once

#include "game/rules/BattlePlan.h"

eBattleStartCheckType StartTypeChecker(const GameInfo& info, const BattlePlan& plan);
/// Explains a result that the check itself has not.
void StageStartFailed(const GameInfo& info, const BattlePlan& plan, eBattleStartCheckType result);
/// The same on the result screen, from where no lobby screen can be reached.
void StageRestartFailed(const GameInfo& info, const BattlePlan& plan, eBattleStartCheckType result);
/// Runs `start` for a passed check, and after the player's yes for a warning. False if the check has failed.
bool ConfirmStart(eBattleStartCheckType result, std::function<void()> start);

/// Its mode's stage list will open there.
void RememberStage(ScreenNotes& notes, const BattlePlan& plan);
/// Leaves the plan in GameInfo, where the battle and its end request look for it.
void RememberBattle(ScreenNotes& notes, const BattlePlan& plan);
/// Sends the mode's start, after a changed deck where the start carries none, and loads the battle. Holds the input block
/// meanwhile. False if a request failed, or if a scene is loading already.
TaskOf<bool> SendBattleStart(BattlePlan plan, bool usesAutoTicket);
/// Only for a campaign stage that has never been cleared; else null. The answer keeps the screens under the story dark, which
/// would appear once more before the battle loads.
TaskOf<std::shared_ptr<void>> PlayOpeningStory(BattlePlan plan);
/// Story and start, one after the other.
Task LaunchBattle(BattlePlan plan, bool usesAutoTicket);
/// Starts and ends the stage with all stars, without a battle. The result is in GameInfo.
TaskOf<bool> SendInstantClear(BattlePlan plan, bool usesAutoTicket);
