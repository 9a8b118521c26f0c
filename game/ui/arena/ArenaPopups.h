/// The arena's windows: ranking, tier rewards, the end of a season, and a change of tier.
#pragma once

#include "engine/widget/Grid.h"
#include "game/ui/arena/RankingSlot.h"
#include "game/ui/slots/UIItemListSlot.h"

// A row of the ranking: the base shows rank and player, and this class adds score and tier.
class UIArenaRankingListSlot : public RankingSlot
{
	FIELDS(UIArenaRankingListSlot, kScoreLabel, kTierSpr, kTierLabel)

public:
	void UpdateSlot(int index, const ArenaMatchUserInfoData& player);

private:
	Label *kScoreLabel = nullptr, *kTierLabel = nullptr;
	Sprite* kTierSpr = nullptr;
};

class UIArenaRankingPopup : public RankingPopup
{
	COMPONENT(UIArenaRankingPopup)

public:
	void InitComponent() override;

protected:
	void OnAwake() override;

private:
	// The popup's own copy, filled at each opening. The list's rows are drawn from it by index, so
	// it has to stay as long as they do.
	std::vector<ArenaMatchUserInfoData> _rankingList;
};

// One tier with its entry score, the rewards for a battle and for the season, and its bonuses. The
// player's own tier is marked.
class UIArenaRewardListSlot : public FSlot
{
	FIELDS(UIArenaRewardListSlot, kTierSpr, kTierLabel, kScroeLabel, kScoreTitleLabel, kBattleReward1, kBattleReward2,
		kSeasonReward, kHpStatsLabel, kAtkStatsLabel, kMeObj)

public:
	void UpdateSlot(const ArenaPvPRow& tier, int ownTierId);

private:
	Sprite* kTierSpr = nullptr;
	Label *kTierLabel = nullptr, *kScroeLabel = nullptr, *kScoreTitleLabel = nullptr;
	Label *kHpStatsLabel = nullptr, *kAtkStatsLabel = nullptr;
	UIItemListSlot *kBattleReward1 = nullptr, *kBattleReward2 = nullptr, *kSeasonReward = nullptr;
	Object* kMeObj = nullptr;
};

class UIArenaRewardPopup : public FComponent
{
	FIELDS(UIArenaRewardPopup, kRewardFList)

public:
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	FList* kRewardFList = nullptr;
	std::vector<const ArenaPvPRow*> _arenaTableList; // the highest first
	// Set by Renewal before the rows are redrawn, as each compares its tier with it. It is 0 while
	// the player has no tier.
	int _ownTierId = 0;
};

/// First the finished season with its reward, then the new one's bans for whoever they concern. The first page closes only by
/// taking the reward.
class UIArenaNewSeasonPopup : public FComponent
{
	FIELDS(UIArenaNewSeasonPopup, kNewSeasonRoot, kRecordObj, kRankLabel, kTierSpr, kTierLabel, kTierScoreLabel, kNextTierLabel,
		kSeasonRewardSlot, kBanRoot, kBanLabel, kBanGrid, kBanSlotList)
	OPERATIONS(UIArenaNewSeasonPopup, OnClick_RewardBtn, OnClick_StartSeasonBtn)

public:
	// Takes the result of the finished season and has to be called before Renewal. A tier id that
	// is not in the table hides the whole record.
	void SetData(int score, int tierID, int rank) { _score = score, _tierID = tierID, _rank = rank; }
	void InitComponent() override;
	void Renewal() override;
	// The back button works only on the second page, in step with CloseUI, so the reward cannot be
	// passed over.
	bool IsBackButton() override { return kBanRoot->IsActiveSelf(); }
	void CloseUI() override;

private:
	Task HandOutReward();
	void ShowBans();
	void OnClick_RewardBtn();
	void OnClick_StartSeasonBtn();

	// Exactly one of kNewSeasonRoot and kBanRoot is active. The state of kBanRoot also serves as
	// the record of which page is open.
	Object *kNewSeasonRoot = nullptr, *kRecordObj = nullptr, *kBanRoot = nullptr;
	Label *kRankLabel = nullptr, *kTierLabel = nullptr, *kTierScoreLabel = nullptr, *kNextTierLabel = nullptr,
		  *kBanLabel = nullptr;
	Sprite* kTierSpr = nullptr;
	UIItemListSlot* kSeasonRewardSlot = nullptr;
	Grid* kBanGrid = nullptr;
	std::vector<UIItemListSlot*> kBanSlotList;
	// These describe the season that ended. The tier for the new one is read from ArenaInfoData
	// instead.
	int _score = 0, _tierID = 0, _rank = 0;
	// Holds the running hand-out, and through IsRunning keeps it from being started twice.
	TaskSlot _reward;
};

// Shows the tier and score before and after the change, with effect, sound and portrait chosen by
// its direction.
class UIArenaTierUpDownPopup : public FComponent
{
	FIELDS(UIArenaTierUpDownPopup, kBeforeTierSpr, kBeforeTierLabel, kBeforeScoreLabel, kAfterTierSpr, kAfterTierLabel,
		kAfterScoreLabel, kTierUpEff, kTierDownEff, kPupilTex)
	OPERATIONS(UIArenaTierUpDownPopup, OnClick_BGBtn)

public:
	void SetTierData(const ArenaPvPRow& before, const ArenaPvPRow& after, int beforeScore, int afterScore);
	void InitComponent() override;
	void Renewal() override;
	/// While it opens this skips to the end instead, except in the first quarter.
	void CloseUI() override;

private:
	// A higher id is the better tier: 4 to 5 is up, 5 to 4 is down. Equal ids count as down, so
	// this is meant for a real change. Both rows must be set.
	bool IsUp() const { return _beforeData->TierID < _afterData->TierID; }
	void OnClick_BGBtn() { CloseUI(); }

	Sprite *kBeforeTierSpr = nullptr, *kAfterTierSpr = nullptr;
	Label *kBeforeTierLabel = nullptr, *kBeforeScoreLabel = nullptr, *kAfterTierLabel = nullptr, *kAfterScoreLabel = nullptr;
	Object *kTierUpEff = nullptr, *kTierDownEff = nullptr;
	Picture* kPupilTex = nullptr;
	// Borrowed table rows, not owned. They are null until SetTierData, and InitComponent throws if
	// that was left out.
	const ArenaPvPRow *_beforeData = nullptr, *_afterData = nullptr;
	int _beforeScore = 0, _afterScore = 0;
};
