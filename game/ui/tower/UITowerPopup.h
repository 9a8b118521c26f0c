/// The tower: the season's floors, the buffs that they unlock, and the selected floor's ranking or else the next boss.
#pragma once

#include "game/ui/common/UICharTalkUnit.h"
#include "game/ui/stages/StageWidgets.h"
#include "game/ui/tower/TowerSlots.h"

class UITowerPopup : public BossStagePopup
{
	FIELDS(UITowerPopup, kFloorFList, kRemainTimeLabel, kReadyBtnLabel, kCharTalkUnit, kViewObj, kViewCountLabel, kViewGoldLabel,
		kProgressGaugeUnit, kProgressLabel, kProgressRewardSlotList, kRankingObj, kRankingLabel, kRankingSlotList,
		kRankingNoneObj)
	OPERATIONS(UITowerPopup, OnClick_Ready, OnClick_MoveTopFloor, OnClick_Ranking, OnClick_RankingReward)

public:
	Task WaitShowCheck() override;
	/// Throws, which closes it, for a season without floors.
	void InitComponent() override;
	void Renewal() override;
	void OnOpenAniEnd() override;

protected:
	void OnAwake() override;
	void OnDeactivated() override { CancelTouchAction(); }

private:
	// False if a request has failed
	TaskOf<bool> CatchUp();
	TaskOf<bool> GetRankingList(int floor);

	const StageRow& Selected() const { return *_stageList.at(static_cast<size_t>(_floorIndex)); }
	int IndexOfFloor(int floor, int otherwise) const;
	void ShowProgress();
	void ShowRankingOrBoss(int floor);
	Task RedrawWithRanking(int floor);
	Task OpenRanking();
	Task OpenTowerBattle();
	Task Talk();
	void CancelTouchAction();

	void OnCallBack_FloorSlot(int index);
	void OnClick_Ready() { StartTask(OpenTowerBattle()); }
	void OnClick_MoveTopFloor();
	void OnClick_Ranking() { StartTask(OpenRanking()); }
	void OnClick_RankingReward() { Manager().ShowUI(eScreen::TowerRewardPopup); }

	FList* kFloorFList = nullptr;
	Label *kRemainTimeLabel = nullptr, *kReadyBtnLabel = nullptr, *kViewCountLabel = nullptr, *kViewGoldLabel = nullptr;
	Label *kProgressLabel = nullptr, *kRankingLabel = nullptr;
	UICharTalkUnit* kCharTalkUnit = nullptr;
	Object *kViewObj = nullptr, *kRankingObj = nullptr, *kRankingNoneObj = nullptr;
	UIGaugeUnit* kProgressGaugeUnit = nullptr;
	std::vector<UITowerFloorBuffSlot*> kProgressRewardSlotList;
	std::vector<UITowerRankingListSlot*> kRankingSlotList;

	std::vector<const StageRow*> _stageList; // the top floor first
	int _floorIndex = 0;
	bool _isRefreshScroll = false; // the next redraw selects and centres the floor to challenge
	DateTime _rankingUpdateTime;   // until then a ranking that has entries is not asked for again
	const BossRow* _bossData = nullptr;
	int _bossFloor = kTopFloor;
	int _curTouchStringIdx = -1;
	TaskSlot _talk;
	bool _isNewSeason = false, _isFirstTutorial = false;
	int _prevRank = 0, _prevFloor = 0;
};
