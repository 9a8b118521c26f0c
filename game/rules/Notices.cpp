/*
 * Answers, from the player's current state, whether something should be marked as waiting. Most
 * answers combine two kinds of question: whether an achievement reward can be claimed, and whether
 * the player holds the ticket, coins or material for the next step. Content that can be locked is
 * tested first, so a ticket for a locked mode lights nothing. Narrow notices feed the wide ones:
 * the market asks its stalls, the club asks the four school notices. Nothing is remembered between
 * calls, so an answer is as fresh as the GameInfo and server time it reads.
 */
#include "game/rules/Notices.h"

#include "game/rules/Achievements.h"
#include "game/rules/Goods.h"
#include "game/rules/Places.h"
#include "game/rules/ResearchPlans.h"
#include "game/rules/School.h"
#include "game/rules/StageDrops.h"
#include "game/rules/Store.h"
#include "game/rules/UnLock.h"
#include "game/state/AchieveData.h"
#include "game/state/GameInfo.h"
#include "game/state/SchoolData.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"

#include <algorithm>

static bool HasTicket(const GameInfo& info, eTICKETTYPE type)
{
	return GetHaveCount(info, eREWARDTYPE::TICKET, static_cast<int>(type)) >= 1;
}

// Battles -------------------------------------------------------------------------------------------------------------

bool IsShowCampaignNotice(const GameInfo& info, int chapter)
{
	// Both progress tracks are keyed by the same chapter number, and a reward on either one is
	// enough.
	return IsCheckAchieveProgressReward(info, eAchieveType::Campaign_Progress, chapter) ||
		IsCheckAchieveProgressReward(info, eAchieveType::Campaign_Chal_Progress, chapter);
}

bool IsShowDungeonNotice(const GameInfo& info, int chapter)
{
	return IsCheckAchieveProgressReward(info, eAchieveType::Dungeon_Progress, chapter) ||
		IsCheckAchieveProgressReward(info, eAchieveType::Dungeon_Chal_Progress, chapter);
}

bool IsShowDispositionNotice(const GameInfo& info)
{
	return IsCheckContentOpen(info, "DispositionDungeonPopup", false) &&
		(HasTicket(info, eTICKETTYPE::DISPOSITION) || IsCheckAchieveProgressReward(info, eAchieveType::Disposition_Progress, 0));
}

/// Any element, or any weekday.
template <class Type>
static bool CanAdvanceAny(const GameInfo& info)
{
	// Starts at 1, because 0 names no single weekday but all of them, and stops before _MAX_. The
	// values between must be contiguous.
	for (int type = 1; type < static_cast<int>(Type::_MAX_); type++)
		if (CanAdvance(info, static_cast<Type>(type)))
			return true;
	return false;
}

bool IsShowElementNotice(const GameInfo& info)
{
	return IsCheckContentOpen(info, "AttributeLevelUpPopup", false) && CanAdvanceAny<eUnitAttributeType>(info);
}

bool IsShowRoadNotice(const GameInfo& info)
{
	return IsCheckContentOpen(info, "DispositionLevelUpPopup", false) && CanAdvanceAny<eUnitDispositionType>(info);
}

bool IsShowTacticsAnalysisNotice(const GameInfo& info)
{
	if (!IsCheckContentOpen(info, "TacticsAnalysisPopup", false))
		return false;
	const TacticsAnalysisData& tactics = *info.TacticsAnalysisData;
	const bool isNewSeason = tactics.IsReset(info);
	// In a new season the stored rank and count still belong to the old one, so they are replaced
	// by rank 1 with nothing claimed. Otherwise an old count of 5 could hide the first rewards of
	// the new season.
	const int rank = isNewSeason ? 1 : tactics.MaxRank;
	const int claimed = isNewSeason ? 0 : tactics.RwdCnt;
	// Before the first battle there is no rank, and nothing to claim either.
	const TacticsRewardRow* best = info.GameTable->FindTacticsReward(rank);
	// With a limit of 3 for this rank, 2 claimed rewards light the notice and 3 do not. A rank
	// without a row gives false.
	return best && claimed < GetTacticsRewardLimit(info, *best);
}

/// Rewards of the last season wait, or this one is about to end and the player has not climbed a floor.
bool IsShowTowerNotice(const GameInfo& info)
{
	constexpr int kLastDays = 3;
	if (!IsCheckContentOpen(info, "TowerPopup", false))
		return false;
	const DateTime now = GetCurrentServerTime(info), end = info.ServerData.TowerSeasonEndTime;
	// Both comparisons are strict: exactly three days before the end the reminder is still off,
	// and at the end itself it is off again. A waiting reward counts whatever the floor.
	return info.TowerData->GetTowerState(info) == eArenaState::REWARD ||
		(info.TowerData->Floor == 0 && now < end && end < now.AddDays(kLastDays));
}

// Missions ------------------------------------------------------------------------------------------------------------

bool IsShowMissionNotice(const GameInfo& info, int subType)
{
	const int step = info.GetAchieveStepData(eAchieveType::Mission, eAchieveSubType::Mission_Step).Step;
	// Only a mission in the slot of the current step is considered, so later ones stay dark even
	// if already fulfilled. When no row has that slot, the progress reward alone decides.
	const AchieveRow* current = info.GameTable->FindAchieve([=](const AchieveRow& row) {
		return row.MainType == eAchieveType::Mission && (subType == 0 || row.SubType == subType) && row.AchieveSlot == step;
	});
	return (current && IsClearAchieve(info, *current)) ||
		IsCheckAchieveProgressReward(info, eAchieveType::Mission_Progress, subType);
}

bool IsShowQuestNotice(const GameInfo& info)
{
	// The pointer from get() is valid for this call because the temporary that owns it lives until
	// the end of the full expression.
	return IsCheckAchieveGroupReward(info, info.GetAchieveGroupInfo(eAchieveType::Quest, eAchieveSubType::Quest_Daily).get()) ||
		IsCheckAchieveProgressReward(info, eAchieveType::Quest, static_cast<int>(eAchieveSubType::Quest_Progress)) ||
		CountSpareStamps(info).earnReward;
}

HotTimeNotice IsShowHotTimeNotice(const GameInfo& info)
{
	const DateTime now = GetCurrentServerTime(info);
	HotTimeNotice notice;
	for (const HotTimeData& mission : info.ServerData.HotTimeList)
	{
		// A mission counts only while its time runs and while it is the current step of its own
		// group.
		if (!mission.IsEnable(now) || mission.SlotIdx != info.GetAchieveStepData(mission.GroupID).Step)
			continue;
		notice.isActive = true;
		notice.isClaimable = GetAchieveCurrentValue(info, mission.GroupID, mission.CkActionID, mission.ClearValue,
								 mission.SlotIdx, true) >= mission.ClearValue;
		// The flag is overwritten on each round, so the search must stop here: after a mission at
		// 5 of 5, another at 2 of 10 would set it back to false.
		if (notice.isClaimable)
			break;
	}
	return notice;
}

/// Whether the coins that the player still has would earn all the rewards for spending them, or while the event ends another one.
static bool IsSpendingDue(const GameInfo& info, const EventSetRow& event, bool isEnding)
{
	const int64_t coins = GetHaveCount(info, eREWARDTYPE::ITEM, event.EvtItemID);
	// Rewards already reached are left out of both counts. With 500 spent and 300 coins left, a
	// reward at 400 is skipped, one at 700 is earned and one at 1000 is missing, so the answer is
	// true only near the end. With 500 coins left both are earned, and it is true at any time.
	int earned = 0, missing = 0;
	for (const AchieveRow* reward :
		info.GameTable->FindAllAchieve([&event](const AchieveRow& row) { return row.GroupID == event.AchieveID2; }))
		if (const int64_t spent = GetAchieveCurrentValue(info, *reward, true); spent < reward->ClearValue)
			spent + coins >= reward->ClearValue ? earned++ : missing++;
	return earned > 0 && (isEnding || missing == 0);
}

/// Whether these coins pay for all goods that come back each week: whoever buys none of them loses this week's.
static bool CanEmptyShelf(const GameInfo& info, eStoreMainType place, eStoreSubType shelf, eREWARDTYPE type, int coins)
{
	int64_t price = 0;
	// Relies on the order of eStoreSaleKind, where ResetHour and all values after it count as
	// renewed. The price is widened before multiplying, and a negative remaining count adds
	// nothing.
	for (const StoreRow* good : GetEnableStoreTableList(info, info.GameTable->FindAllStore(place, shelf)))
		if (good->PurchaseType == type && good->PurchaseIndex == coins && good->SaleType >= eStoreSaleKind::ResetHour)
			price += int64_t{ good->PurchaseValue } * std::max(GetLimitedCnt(info, good->ID), 0);
	// Three left at 200 and one at 500 need 1100 coins. A price of 0 means there is nothing left
	// to buy, and without that test an empty purse would pass.
	return price > 0 && GetHaveCount(info, type, coins) >= price;
}

bool IsShowStallNotice(const GameInfo& info, eStoreSubType stall)
{
	const auto goods = info.GameTable->FindAllStore(eStoreMainType::Market, stall);
	// The first good decides which currency the stall takes, so the list must be known to have one
	// before front() is read. Goods at the stall with another currency are not added up.
	const bool takesCoins = stall != eStoreSubType::Market_Gold && stall != eStoreSubType::Market_Cash;
	return takesCoins && !goods.empty() && IsStallOpen(info, stall) &&
		CanEmptyShelf(info, eStoreMainType::Market, stall, goods.front()->PurchaseType, goods.front()->PurchaseIndex);
}

bool IsShowMarketNotice(const GameInfo& info)
{
	using enum eStoreSubType;
	return IsCheckContentOpen(info, "MarketPopup", false) &&
		std::ranges::any_of(std::array{ Market_Mileage, Market_Medal, Market_School, Market_HonorMedal },
			[&info](eStoreSubType stall) { return IsShowStallNotice(info, stall); });
}

EventNotice IsShowEventNotice(const GameInfo& info)
{
	constexpr int kLastDays = 7;
	const DateTime now = GetCurrentServerTime(info);
	for (const auto& event : info.EventList)
		if (event->EndTime > now)
		{
			const EventSetRow* row = event->TableData;
			// The values fill EventNotice by position and are all bool, so reordering its fields
			// would swap them without an error. Only the first event that has not ended is looked
			// at, and without a table row it gives all false.
			return row ? EventNotice{ IsCheckAchieveGroupReward(info, info.GetAchieveGroupInfo(row->AchieveID1).get()),
				IsCheckAchieveProgressReward(info, row->AchieveID2),
				IsSpendingDue(info, *row, event->EndTime < now.AddDays(kLastDays)) ||
					CanEmptyShelf(info, eStoreMainType::Etc, eStoreSubType::Etc_Event, eREWARDTYPE::ITEM, row->EvtItemID) }
					   : EventNotice();
		}
	return {};
}

// The school ----------------------------------------------------------------------------------------------------------

/// None for a player without a school.
static const SchoolMemberData* Me(const GameInfo& info)
{
	// Callers treat a null result as having no school, whether the player never joined or the
	// member list lacks him.
	return info.UserData.IsJoin() ? info.SchoolData->FindMember(info.UserData.UUID) : nullptr;
}

bool IsShowDonationNotice(const GameInfo& info)
{
	const SchoolMemberData* me = Me(info);
	if (!me || GetCurrentServerTime(info) < GetTomorrowTime(me->JoinTime))
		return false;
	// One gold donation without a store entry is enough; the notice goes out once each of them has
	// one.
	return info.GameTable->FindStore([&info](const StoreRow& row) {
		return row.StoreMainType == eStoreMainType::School && row.StoreSubType == eStoreSubType::School_DonationGold &&
			!IsHaveStoreData(info, row.ID);
	}) != nullptr;
}

bool IsShowChatHeartNotice(const GameInfo& info)
{
	if (!info.UserData.IsJoin())
		return false;
	// Asked before the ticket, since this reward can still wait after the last heart has been
	// given.
	if (IsCheckAchieveProgressReward(info, eAchieveType::School, static_cast<int>(eAchieveSubType::School_HeartRwd)))
		return true;
	return HasTicket(info, eTICKETTYPE::SCHOOL_HEART) &&
		std::ranges::any_of(
			info.SchoolData->SchoolChatList, [&info](const SchoolChatData& line) { return WaitsForHeart(info, line); });
}

static bool IsClaimable(const SchoolAchieveGroupData& mission)
{
	// A closed mission is ruled out by its marker, not by comparing its value with the goal. The
	// table row is checked before its goal is read.
	return mission.CurrentValue != AchieveGroupData::kClosed && !mission.bReward && mission.TableData &&
		mission.CurrentValue >= mission.TableData->ClearValue;
}

bool IsShowRaidNotice(const GameInfo& info) { return Me(info) && HasTicket(info, eTICKETTYPE::SCHOOL_RAID); }

bool IsShowSchoolMissionNotice(const GameInfo& info)
{
	const SchoolMemberData* me = Me(info);
	if (!me)
		return false;
	const auto& missions = info.SchoolData->SchoolAchieveGroupList;
	const bool isLeader = me->MemberType == eSchoolMemberType::President || me->MemberType == eSchoolMemberType::VicePresident;
	// A finished school mission lights up for the president and vice presidents only, while the
	// cooperation reward does so for each member.
	return (isLeader && std::any_of(missions.begin(), missions.end(), IsClaimable)) ||
		IsCheckAchieveProgressReward(info, eAchieveType::School, static_cast<int>(eAchieveSubType::School_CooperationRwd));
}

bool IsShowClubNotice(const GameInfo& info)
{
	// Each of the four returns false without a school, so membership needs no test of its own
	// here.
	return IsShowSchoolMissionNotice(info) || IsShowChatHeartNotice(info) || IsShowDonationNotice(info) || IsShowRaidNotice(info);
}
