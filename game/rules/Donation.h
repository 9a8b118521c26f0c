/// What a member gets for giving to the school.
#pragma once

#include "game/state/RewardData.h"

#include <vector>

class GameInfo;
struct StoreRow;

bool IsDonation(const StoreRow& row);
/// For the school and for the giver, with the bonus that the club's page names.
std::vector<RewardData> GetDonationRewards(const GameInfo& info, const StoreRow& donation);
