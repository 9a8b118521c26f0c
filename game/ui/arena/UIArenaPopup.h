/// The arena's home: the player's tier, the defence log with revenge, the season's bans, and the search for an opponent.
#pragma once

#include "game/requests/Request.h"
#include "game/ui/arena/RankingSlot.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/common/UIGoodsUnit.h"

/// An attack on the player's defence. It collects its reward and asks for revenge by itself.
class UIArenaDefenceListSlot : public PlayerSlot
{
	FIELDS(UIArenaDefenceListSlot, kWinObj, kLoseObj, kScoreLabel, kGoodsUnit, kTeamPowerLabel, kMinusMedal, kRevengeObj,
		kRevengeTimeLabel, kCollectBtn, kCollectLabel)
	OPERATIONS(UIArenaDefenceListSlot, OnClick_DeleteRec, OnClick_Revenge)

public:
	// Redraws the whole row for a record and keeps a copy for the buttons. The collect button
	// depends on the other records in the log too, so a change in the log calls for a refresh of
	// all rows.
	void UpdateSlot(const ArenaBattleLogInfoData& record);

private:
	// Collects the reward, which removes the record; asks first if a rematch would be lost.
	void OnClick_DeleteRec();
	void OnClick_Revenge();

	Object *kWinObj = nullptr, *kLoseObj = nullptr, *kRevengeObj = nullptr, *kCollectBtn = nullptr;
	Label *kScoreLabel = nullptr, *kTeamPowerLabel = nullptr, *kMinusMedal = nullptr, *kRevengeTimeLabel = nullptr,
		  *kCollectLabel = nullptr;
	UIGoodsUnit* kGoodsUnit = nullptr;
	ArenaBattleLogInfoData _data;
};

// WaitShowCheck fetches the data before the screen appears, InitComponent announces a new season
// and sets the starting state, and Renewal draws. OnOpenAniEnd comes last and may start the
// tutorial or a search.
class UIArenaPopup : public FComponent
{
	FIELDS(UIArenaPopup, kSeasonEndLabel, kTierSpr, kTierLabel, kScoreGaugeUnit, kFromScoreLabel, kNextScoreLabel, kHpStatsLabel,
		kAtkStatsLabel, kTopRankObj, kTopRankLabel, kLogCountLabel, kLogFList, kEmptyObj, kNoTeamObj, kReplayBtn, kDefPowerLabel,
		kDefUnitList, kGoodsUnit, kRankerObj, kRankerToggle, kHintObj, kHintLabel, kBanRoot, kBanLabel, kBanSlotList)
	OPERATIONS(UIArenaPopup, OnClick_FindBattleUser, OnClick_TopRankBtn, OnClick_MedalShop, OnClick_Info, OnClick_Replay,
		OnClick_DefenceTeam)

public:
	// Also the tap action of each slot in kDefUnitList.
	void OnClick_DefenceTeam();

	Task WaitShowCheck() override;
	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;
	void OnOpenAniEnd() override;

protected:
	void OnAwake() override;
	void OnDeactivated() override;

private:
	/// False if a request has failed.
	TaskOf<bool> CatchUp();
	void ShowRecord(const ArenaPvPRow& tier);
	void ShowDefence();
	void ShowBans();
	void ShowSearch(const ArenaPvPRow& tier);
	// Zero while a match is open. Reads _maxRankSearchFlag, so ShowSearch settles that first.
	int SearchPrice(const ArenaPvPRow& tier) const;
	Task ShowHint();

	void OnCallBack_MaxRankSearchToggle(bool isOn);
	void OnClick_FindBattleUser();
	void OnClick_TopRankBtn();
	void OnClick_MedalShop();
	void OnClick_Info() { Manager().ShowUI(eScreen::ArenaRewardPopup); }
	void OnClick_Replay();

	Label *kSeasonEndLabel = nullptr, *kTierLabel = nullptr, *kNextScoreLabel = nullptr, *kFromScoreLabel = nullptr,
		  *kHpStatsLabel = nullptr;
	Label *kAtkStatsLabel = nullptr, *kTopRankLabel = nullptr, *kLogCountLabel = nullptr, *kDefPowerLabel = nullptr;
	Label *kHintLabel = nullptr, *kBanLabel = nullptr;
	Sprite* kTierSpr = nullptr;
	UIGaugeUnit* kScoreGaugeUnit = nullptr;
	Object *kTopRankObj = nullptr, *kEmptyObj = nullptr, *kNoTeamObj = nullptr, *kReplayBtn = nullptr;
	Object *kRankerObj = nullptr, *kHintObj = nullptr, *kBanRoot = nullptr;
	FList* kLogFList = nullptr;
	UIGoodsUnit* kGoodsUnit = nullptr;
	FToggle* kRankerToggle = nullptr;
	std::vector<UICharListSlot*> kDefUnitList, kBanSlotList;

	// A copy of the log as last drawn. The rows index into it, so it must not change without a
	// refresh of kLogFList.
	std::vector<ArenaBattleLogInfoData> _logList;
	int _beforeScore = 0, _beforeTier = 0, _beforeRank = 0; // of the season that has ended
	// Survives a failed opening, so that the announcement can be made at the next one;
	// InitComponent clears it.
	bool _isNewSeason = false;
	bool _isFirstTutorial = false;
	// Starts from GameInfo at each opening, then follows the toggle, and falls back to false where
	// the tier does not offer the ranker search.
	bool _maxRankSearchFlag = false;
	TaskSlot _hint;
};
