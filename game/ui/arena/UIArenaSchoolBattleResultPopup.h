/// The result of an arena or tower battle, also of a replay: the score count-up or the floor, rewards, and the ways on.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/ScrollView.h"
#include "game/screens/Screen.h"
#include "game/state/ArenaData.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "game/ui/result/ResultSlots.h"

/// The score on its way across the tier gauge. A gain lengthens a bright bar; a loss eats into the gauge from its end.
class UIArenaScoreUnit : public FUnit
{
	FIELDS(
		UIArenaScoreUnit, kScoreGaugeUnit, kScoreUpGauge, kScoreDownGauge, kAddScoreLabel, kCurScoreLabel, kTierSpr, kTierLabel)

public:
	void Begin(const ArenaResultData& result);
	/// `share` runs from 0 to 1.
	void Count(float share);
	void Finish();
	/// Opens the popup that tells of a change of tier, if there was one, and ends when that is open.
	TaskHandle AnnounceTier() const;

private:
	bool IsRising() const { return _result.AfterScore >= _result.BeforeScore; }
	void ShowGauge(const ArenaPvPRow& tier, float value);

	UIGaugeUnit* kScoreGaugeUnit = nullptr;
	Sprite *kScoreUpGauge = nullptr, *kScoreDownGauge = nullptr, *kTierSpr = nullptr;
	Label *kAddScoreLabel = nullptr, *kCurScoreLabel = nullptr, *kTierLabel = nullptr;
	ArenaResultData _result;
	const ArenaPvPRow *_before = nullptr, *_after = nullptr;
};

class UIArenaSchoolBattleResultPopup : public FComponent
{
	FIELDS(UIArenaSchoolBattleResultPopup, kResultList, kArenaScoreRoot, kTowerRoot, kTowerFloorLabel, kTowerClearTurnRoot,
		kTowerClearTurnLabel, kRewardRoot, kNoRewardObj, kRewardScrollView, kRewardGrid, kRewardItemList, kBlockBtn,
		kArenaBtnRoot, kTowerBtnRoot, kReplayBtnRoot, kBackLobbyObj, kMatchingBtn, kTowerReplayBtn, kTowerReplayBtnLabel)
	OPERATIONS(UIArenaSchoolBattleResultPopup, OnClick_SkipBtn, OnClick_LobbyBtn, OnClick_HomeBtn, OnClick_ExitBtn,
		OnClick_MatchingBtn, OnClick_ShowBattleStatisticsPopup, OnClick_ReplayBtn, OnClick_TowerExitBtn, OnClick_TowerReplayBtn)

public:
	/// In place of the kind and the floor of the scene's battle, which InitData takes.
	void SetData(bool isTower, int floor) { _isTower = isTower, _towerFloor = floor; }
	void InitData() override;
	void InitComponent() override;
	void Renewal() override;
	void OnOpenAniEnd() override { _sequence.Start(PlayResult()); }
	bool IsBackButton() override { return false; }
	void CloseUI() override;

protected:
	void OnDeactivated() override { _sequence.Cancel(); }

private:
	ArenaResultData ArenaResult() const;
	const StageRow* TowerStage() const;
	void UpdateRewardList();
	Task PlayResult();
	void ShowButtons();
	void GoToLobby(eMoveToUI screen);
	void RetryFloor();

	void OnClick_SkipBtn();
	void OnClick_LobbyBtn();
	void OnClick_HomeBtn() { CloseUI(); }
	void OnClick_ExitBtn() { GoToLobby(eMoveToUI::Arena); }
	void OnClick_MatchingBtn() { GoToLobby(eMoveToUI::ArenaMatching); }
	void OnClick_ShowBattleStatisticsPopup() { Manager().ShowUI(eScreen::BattleStatisticsPopup); }
	void OnClick_ReplayBtn();
	void OnClick_TowerExitBtn() { GoToLobby(eMoveToUI::Tower); }
	void OnClick_TowerReplayBtn();

	std::vector<Object*> kResultList; // victory, defeat
	UIArenaScoreUnit* kArenaScoreRoot = nullptr;
	Object *kTowerRoot = nullptr, *kTowerClearTurnRoot = nullptr, *kRewardRoot = nullptr, *kBlockBtn = nullptr;
	Object *kArenaBtnRoot = nullptr, *kTowerBtnRoot = nullptr, *kReplayBtnRoot = nullptr, *kBackLobbyObj = nullptr;
	Object *kMatchingBtn = nullptr, *kTowerReplayBtn = nullptr, *kNoRewardObj = nullptr;
	Label *kTowerFloorLabel = nullptr, *kTowerClearTurnLabel = nullptr, *kTowerReplayBtnLabel = nullptr;
	ScrollView* kRewardScrollView = nullptr;
	Grid* kRewardGrid = nullptr;
	std::vector<UIBattleResultItemListSlot*> kRewardItemList;

	bool _isTower = false, _isReplay = false;
	int _towerFloor = 0;
	const StageRow* _battleStage = nullptr;
	std::vector<RewardData> _rewardList;
	bool _isTowerNextFloor = false;
	bool _onClickSkip = false;
	TaskSlot _sequence;
};
