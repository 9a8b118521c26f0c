/// The tower's windows: ranking, season rewards, a floor's restrictions, and the end of a season.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/ScrollView.h"
#include "game/state/ProgressData.h"
#include "game/state/TowerData.h"
#include "game/ui/common/skills/BuffIcons.h"
#include "game/ui/team/TeamSlots.h"
#include "game/ui/tower/TowerSlots.h"

TaskHandle ShowTowerBattleInfo(int stageId);

class UITowerRankingPopup : public RankingPopup
{
	COMPONENT(UITowerRankingPopup)

public:
	void InitComponent() override;

protected:
	void OnAwake() override;

private:
	std::vector<TowerRankingData> _rankingList;
};

/// What one bracket of ranks or floors earns. The template says which.
class UITowerRewardUnit : public FUnit
{
	FIELDS(UITowerRewardUnit, rank, floor, kCaptionLabel, kSlotList)

public:
	void Renewal();

private:
	int rank = 0;  // the last of the bracket; 0 for all who took part
	int floor = 0; // the first of the bracket; 0 for a bracket of ranks
	Label* kCaptionLabel = nullptr;
	std::vector<UIItemListSlot*> kSlotList;
};

class UITowerRewardPopup : public FComponent
{
	FIELDS(UITowerRewardPopup, kTab, kRankRewardScroll, kFloorRewardScroll, kRewardUnitList)

public:
	void InitComponent() override { kTab->SetTab(0); }
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	bool OnCallback_Tab(int index);

	FTab* kTab = nullptr;
	ScrollView *kRankRewardScroll = nullptr, *kFloorRewardScroll = nullptr;
	std::vector<UITowerRewardUnit*> kRewardUnitList;
};

class UITowerBattleInfoPopup : public FComponent
{
	FIELDS(UITowerBattleInfoPopup, kRestDescLabel, kTurnLimitLabel, kBattleLimitSlotList, kBuffInfoList)

public:
	void SetData(const StageInfoData& stageData) { _stageData = stageData; }
	/// Throws, which closes it, without a stage.
	void Renewal() override;

private:
	Label *kRestDescLabel = nullptr, *kTurnLimitLabel = nullptr;
	std::vector<UIBattleLimitListSlot*> kBattleLimitSlotList;
	std::vector<UIBuffUnit*> kBuffInfoList;
	std::optional<StageInfoData> _stageData;
};

/// Takes GameInfo::RewardList and empties it.
class UITowerNewSeasonPopup : public FComponent
{
	FIELDS(UITowerNewSeasonPopup, kRankObjList, kScoreTitleLabel, kScoreLabel, kStartLabel, kRewardGrid, kRewardSlotList)
	OPERATIONS(UITowerNewSeasonPopup, OnClick_RewardBtn)

public:
	/// A rank below 1 is none.
	void SetData(int rank, int floor) { _rank = rank, _floor = floor; }
	void InitComponent() override;
	void Renewal() override;

private:
	void OnClick_RewardBtn() { CloseUI(); }

	std::vector<Object*> kRankObjList; // by bracket
	Label *kScoreTitleLabel = nullptr, *kScoreLabel = nullptr, *kStartLabel = nullptr;
	Grid* kRewardGrid = nullptr;
	std::vector<UIItemListSlot*> kRewardSlotList;
	int _rank = 0, _floor = 0;
};
