/// The parts of the main screen that only show: the account's summary, the red dots, and the locks and marks of the menu.
#pragma once

#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/common/UIGuerrillaCampaignUnit.h"

class Picture;

// Renewal writes through these pointers without testing them, so they must be filled before its
// first call.
class MainAccountPanel : public FUnit
{
	FIELDS(MainAccountPanel, kPortraitTex, kNameLabel, kLevelLabel, kGaugeUnit)

public:
	void Renewal();

private:
	Picture* kPortraitTex = nullptr;
	Label* kNameLabel = nullptr;
	Label* kLevelLabel = nullptr;
	UIGaugeUnit* kGaugeUnit = nullptr;
};

// One Renewal sets all the dots and then puts some out again for a beginner. No dot follows the
// account by itself: after a change, Renewal has to be called again.
class MainNotices : public Component
{
	FIELDS(MainNotices, kUserInfoNoticeObj, kShopNoticeObj, kMarketNoticeObj, kRecruitNoticeObj, kPortalNoticeObj,
		kArenaNoticeObj, kUnitNoticeObj, kInventoryNoticeObj, kBookNoticeObj, kBookNewObj, kMissionNoticeObj, kQuestNoticeObj,
		kBattleNoticeObj, kSchoolNoticeObj, kResearchNoticeObj, kHotTimeNoticeObj, kHotTimeClearNoticeObj, kEventNoticeObj,
		kPassNoticeObj, kBattleGuerrillaCampaignUnit, kInvenGuerrillaCampaignUnit, kNewStageEff)

public:
	void Renewal();

private:
	/// A beginner sees only where something waits to be taken, or he would not know where to begin.
	void HideInvitations();

	Object* kUserInfoNoticeObj = nullptr;
	Object* kShopNoticeObj = nullptr;
	Object* kMarketNoticeObj = nullptr;
	Object* kRecruitNoticeObj = nullptr;
	Object* kPortalNoticeObj = nullptr;
	Object* kArenaNoticeObj = nullptr;
	Object* kUnitNoticeObj = nullptr;
	Object* kInventoryNoticeObj = nullptr;
	// The first stands for rewards to be taken, the second for new entries to look at. Both can
	// show at once, but only the first is hidden from a beginner.
	Object *kBookNoticeObj = nullptr, *kBookNewObj = nullptr;
	Object* kMissionNoticeObj = nullptr;
	Object* kQuestNoticeObj = nullptr;
	Object* kBattleNoticeObj = nullptr;
	Object* kSchoolNoticeObj = nullptr;
	Object* kResearchNoticeObj = nullptr;
	// Filled from the same answer as the next one: this tells that a hot time is active, the next
	// that something can be claimed.
	Object* kHotTimeNoticeObj = nullptr;
	Object* kHotTimeClearNoticeObj = nullptr;
	Object* kEventNoticeObj = nullptr;
	Object* kPassNoticeObj = nullptr;
	UIGuerrillaCampaignUnit* kBattleGuerrillaCampaignUnit = nullptr;
	UIGuerrillaCampaignUnit* kInvenGuerrillaCampaignUnit = nullptr;
	// May be absent, and is therefore tested before use, unlike the others.
	Optional<Object> kNewStageEff;
};

// School, research and arena each have an open and a locked object, of which exactly one is active
// after Renewal.
class MainLocks : public Component
{
	FIELDS(MainLocks, kArenaObj, kArenaLockObj, kArenaFirstStart, kArenaIng, kArenaArrange, kArenaReward, kSchoolObj,
		kSchoolLockObj, kResearchObj, kResearchLockObj)

public:
	void Renewal();

private:
	Object* kArenaObj = nullptr;
	Object* kArenaLockObj = nullptr;
	// Of this and the next three at most one is active, and none while the arena is locked.
	Object* kArenaFirstStart = nullptr;
	Object* kArenaIng = nullptr;
	Object* kArenaArrange = nullptr;
	Object* kArenaReward = nullptr;
	Object* kSchoolObj = nullptr;
	Object* kSchoolLockObj = nullptr;
	Object* kResearchObj = nullptr;
	Object* kResearchLockObj = nullptr;
};
