/// What was given, and what may be given, as the screens show it.
#pragma once

#include "game/state/RewardData.h"
#include "game/state/SelectionData.h"
#include "schema/ScreenNameEnums.h"

#include <span>
#include <vector>

class GameInfo;

/// One line for each kind, with everything of it summed. Units and cores stay apart.
std::vector<RewardData> GetMergeRewardList(std::span<const RewardData> rewards);
/// What a box may hold, with chances in percent. Of a package everything is given; of a random box, equal things stand in
/// one line with their smallest and largest amounts.
std::vector<RewardInfoData> GetRewardInfoList(std::span<const RandomRow* const> rows, eREWARDTYPE packageType);

/// Whether they are just what a page has promised: then nobody has to be told again.
bool IsOnly(std::span<const RewardData> rewards, eREWARDTYPE type, int index, int value);

/// What a bond gives once: its goods, and the sign that stands for its lasting bonus.
std::vector<RewardData> GetRelationRewards(const UnitRelationRow& relation);

/// The popup that explains the reward; None if nothing does.
eScreen GetRewardInfoScreen(const GameInfo& info, const RewardData& reward);
/// Whether such a popup offers to use what it explains: only above the screens where things are used.
bool IsShowInfoPopupBottomUI(eScreen below);

/// Pictures of boxes that players fill themselves.
int GetCustomeBoxIconId(int rewardIndex);

/// Units of note introduce themselves before the rewards are shown, each once: whom the player did not have yet, and legends.
std::vector<RewardData> GetUnitsToIntroduce(const GameInfo& info, std::span<const RewardData> rewards);
