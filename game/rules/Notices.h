/// Red dots: where something waits for the player, to be claimed or to be done.
#pragma once

#include "schema/ItemEnums.h"

class GameInfo;

// Battles

bool IsShowCampaignNotice(const GameInfo& info, int chapter);
bool IsShowDungeonNotice(const GameInfo& info, int chapter);
bool IsShowDispositionNotice(const GameInfo& info);
/// The next level of some element's training can be paid for.
bool IsShowElementNotice(const GameInfo& info);
/// A step on the roads of some weekday can be paid for.
bool IsShowRoadNotice(const GameInfo& info);
bool IsShowTacticsAnalysisNotice(const GameInfo& info);
/// The last season's reward waits.
bool IsShowTowerNotice(const GameInfo& info);

// Missions

/// `subType` 0 stands for all missions.
bool IsShowMissionNotice(const GameInfo& info, int subType);
bool IsShowQuestNotice(const GameInfo& info);

struct HotTimeNotice
{
	bool isActive = false; // a mission counts at present
	bool isClaimable = false;

	bool operator==(const HotTimeNotice&) const = default;
};
HotTimeNotice IsShowHotTimeNotice(const GameInfo& info);

/// Of the event that runs.
struct EventNotice
{
	bool hasGroupReward = false;
	bool hasProgressReward = false;
	bool hasCoinsToSpend = false; // for all that they earn or that its shop renews, or for one reward while it is about to end

	bool operator==(const EventNotice&) const = default;
};
EventNotice IsShowEventNotice(const GameInfo& info);

// The stalls

/// Its coins pay for all that comes back each week.
bool IsShowStallNotice(const GameInfo& info, eStoreSubType stall);
/// That of any stall.
bool IsShowMarketNotice(const GameInfo& info);

// The school

/// Nobody is reminded on the day of joining.
bool IsShowDonationNotice(const GameInfo& info);
/// News that the player can still give a heart to, or the reward for all the hearts given.
bool IsShowChatHeartNotice(const GameInfo& info);
bool IsShowSchoolMissionNotice(const GameInfo& info);
/// The day's raid waits for him.
bool IsShowRaidNotice(const GameInfo& info);
/// Any of these.
bool IsShowClubNotice(const GameInfo& info);
