/// What was given, and what may be given, as the screens show it.
#pragma once

#include "game/state/RewardData.h"
#include "game/state/SelectionData.h"
#include "schema/ScreenNameEnums.h"

#include <functional>
#include <span>
#include <vector>

class GameInfo;

/// One line for each kind, with everything of it summed. Units and cores stay apart.
std::vector<RewardData> GetMergeRewardList(std::span<const RewardData> rewards);
/// What a box may hold, with chances in percent. Of a package everything is given; of a random box, equal things stand in
/// one line with their smallest and largest amounts.
std::vector<RewardInfoData> GetRewardInfoList(std::span<const RandomRow* const> rows, eREWARDTYPE packageType);

/// Opens the screen that explains the reward, if there is one.
void ShowRewardInfo(const GameInfo& info, const RewardData* reward);
/// Whether such a screen offers to use what it explains: only when it was opened from where things are used. `asker` is the
/// screen itself.
bool IsShowInfoPopupBottomUI(const GameInfo& info, eScreen asker);

/// Pictures of boxes that players fill themselves.
int GetCustomeBoxIconId(int rewardIndex);

/// Units of note introduce themselves before the rewards are shown; `done` runs after the last of them.
void PlayUnitIntro(const GameInfo& info, std::span<const RewardData> rewards, std::function<void()> done);
