/// The result of an arena or tower battle, also of a replay: the score count-up or the floor, rewards, and the ways on.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/ScrollView.h"
#include "game/screens/Screen.h"
#include "game/state/ArenaData.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "game/ui/result/ResultSlots.h"

struct BattlePlan;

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
		kTowerClearTurnLabel, kNewBonusLabel, kRewardRoot, kRewardHeading, kNoRewardObj, kNoRewardTex, kNoRewardLabel,
		kRewardScrollView, kRewardGrid, kRewardItemList, kBlockBtn, kArenaBtnRoot, kTowerBtnRoot, kReplayBtnRoot, kBackLobbyObj,
		kMatchingBtn, kMatchingBtnLabel, kNextPrice, kTowerReplayBtn, kTowerReplayBtnLabel)
	OPERATIONS(UIArenaSchoolBattleResultPopup, OnClick_SkipBtn, OnClick_LobbyBtn, OnClick_HomeBtn, OnClick_ExitBtn,
		OnClick_MatchingBtn, OnClick_ShowBattleStatisticsPopup, OnClick_ReplayBtn, OnClick_TowerExitBtn, OnClick_TowerReplayBtn)

public:
	/// In place of the kind and the floor of the scene's battle, which InitData takes.
	void SetData(bool isTower, int floor) { _isTower = isTower, _towerFloor = floor; }
	void InitData() override;
	void InitComponent() override;
	void Renewal() override;
	void OnOpenAniEnd() override { _sequence.Start(PlayResult()); }
	/// The back key would end a repeated run.
	bool IsBackButton() override { return !GameInfo::Instance().AutoBattleData.RunAutoBattle; }
	/// Skips the show first.
	void CloseUI() override;

protected:
	void OnFrame() override;
	void OnDeactivated() override { _sequence.Cancel(); }

private:
	ArenaResultData ArenaResult() const;
	const StageRow* TowerStage() const;
	/// What the whole academy gains by this floor; empty without a first victory there.
	std::string DescribeNewBonus(const StageRow* floor) const;
	/// Why Auto doesn't go on to the next floor, for a player who has been away meanwhile.
	std::string DescribeHalt() const;
	std::string DescribeNoRewards(bool hasWon) const;
	/// Fights that follow each other by themselves flash by: the rewards shown are those of all of them.
	void AddUpRun();
	void UpdateRewardList();
	Task PlayResult();
	Task LetTierPass();
	void ShowButtons();
	void GoToLobby(eMoveToUI screen);
	/// The next one, if the team that has won may meet it without another look at it.
	std::optional<BattlePlan> FindReadyFloor() const;
	/// That one, or the same floor again. Nothing if another team should be chosen first.
	std::optional<BattlePlan> FindNextFight() const;
	eBattleType BattleType() const { return _isTower ? eBattleType::QUEST_ARENA_TOWER : eBattleType::QUEST_ARENA_BATTLE; }
	bool IsOnAuto() const;
	/// Whoever has let Auto fight may leave the way up to it as well, or the next match.
	bool GoesOnByItself() const;
	/// Asks whether Auto may go on by itself. A yes does what the button says.
	void AskAboutRun(const std::string& question, void (UIArenaSchoolBattleResultPopup::*goOn)());
	/// Whoever has let Auto fight meets a rival whom his team will beat without another page. Others want a look first.
	Task MeetNextRival();
	/// In place of the rewards.
	void ShowNextRival(const ArenaMatchUserInfoData& rival);
	void FightOn(const BattlePlan& plan);

	void OnClick_SkipBtn();
	void OnClick_LobbyBtn();
	void OnClick_HomeBtn() { CloseUI(); }
	void OnClick_ExitBtn() { GoToLobby(eMoveToUI::Arena); }
	void OnClick_MatchingBtn();
	void OnClick_ShowBattleStatisticsPopup() { Manager().ShowUI(eScreen::BattleStatisticsPopup); }
	void OnClick_ReplayBtn();
	void OnClick_TowerExitBtn() { GoToLobby(_isTower ? eMoveToUI::Tower : eMoveToUI::Arena); }
	void OnClick_TowerReplayBtn();

	std::vector<Object*> kResultList; // victory, defeat
	UIArenaScoreUnit* kArenaScoreRoot = nullptr;
	Object *kTowerRoot = nullptr, *kTowerClearTurnRoot = nullptr, *kRewardRoot = nullptr, *kBlockBtn = nullptr;
	Object* kRewardHeading = nullptr;
	Object *kArenaBtnRoot = nullptr, *kTowerBtnRoot = nullptr, *kReplayBtnRoot = nullptr, *kBackLobbyObj = nullptr;
	Object *kMatchingBtn = nullptr, *kTowerReplayBtn = nullptr, *kNoRewardObj = nullptr;
	Picture* kNoRewardTex = nullptr;
	Label* kNoRewardLabel = nullptr; // after a defeat, what would help
	Label *kTowerFloorLabel = nullptr, *kTowerClearTurnLabel = nullptr, *kTowerReplayBtnLabel = nullptr;
	Label *kNewBonusLabel = nullptr, *kMatchingBtnLabel = nullptr;
	UIGoodsUnit* kNextPrice = nullptr;
	ScrollView* kRewardScrollView = nullptr;
	Grid* kRewardGrid = nullptr;
	std::vector<UIBattleResultItemListSlot*> kRewardItemList;

	bool _isTower = false, _isReplay = false;
	int _towerFloor = 0;
	const StageRow* _battleStage = nullptr;
	std::vector<RewardData> _rewardList;
	bool _isTowerNextFloor = false;
	bool _hasNextRival = false, _wasTapped = false; // the latter while he was sought
	float _secondsToGoOn = 0; // until the next floor or match begins by itself; 0 once the player has touched anything
	bool _onClickSkip = false;
	TaskSlot _sequence;
};
