/// What the lobby's main screen works out from the account: the running event, its own red dots, touch reactions.
#pragma once

#include "game/state/GameInfo.h"
#include "schema/AnimationEnums.h"

#include <string>

/// Null while none runs.
std::shared_ptr<const EventData> FindRunningEvent(const GameInfo& info);
/// Opens its hub, or tells the player that it is over.
void ShowRunningEvent(const GameInfo& info);
/// Once, after a club has accepted the player's application.
void TellOfClub(const GameInfo& info);
/// "12.3%" for a gauge from 0 to 1.
std::string GetExpPercentText(float gauge);
/// The first win of a certain stage has come, and the review's reward has not been taken.
bool IsReviewDue(const GameInfo& info);
/// What a unit does when touched in that idle.
eAnimation GetTouchReaction(const GameInfo& info, int unitId, eAnimation idle);
/// Text keys of what this pupil has to say about the hour and the last lesson. Nobody speaks of everything.
std::vector<std::string> GetTopicalLines(const GameInfo& info, int unitId);
/// With which this pupil greets on the first days of the year, and only once. Otherwise empty.
std::string TakeNewYearLine(const GameInfo& info, int unitId);

/// The album's rewards.
bool IsShowBookNotice(const GameInfo& info);
/// What the shop gives away today and the player has not taken yet. Null if there is nothing.
const StoreRow* FindFreeProduct(const GameInfo& info);
bool IsShowRecruitNotice(const GameInfo& info);
/// A gate has been opened so often that its reward waits.
bool IsShowPortalNotice(const GameInfo& info);
/// The season's reward or a defence's waits.
bool IsShowArenaNotice(const GameInfo& info);
bool IsShowBattleNotice(const GameInfo& info);
bool IsShowSchoolNotice(const GameInfo& info);
