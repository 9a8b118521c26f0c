/// The result of every battle but those of arena and tower: stars, experience and rewards count up one after the other, and a
/// tap skips the show. Then the player goes on, tries again or leaves, or the run of repeated battles goes on by itself.
///
/// It reads GameInfo and the battle that has just ended, and empties `RewardList`. Every way out loads a scene.
#pragma once

#include "game/ui/autobattle/RepeatLoopPanel.h"
#include "game/ui/common/UIGuerrillaCampaignUnit.h"
#include "game/ui/common/widgets/PriceUnits.h"
#include "game/ui/result/BattleOutcome.h"
#include "game/ui/result/ResultSlots.h"

/// The account's level and experience gauge on the result screen.
class ResultUserExpPanel : public FUnit
{
	FIELDS(ResultUserExpPanel, kUserLevelLabel, kUserExpGauge, kUserExpUpGauge, kUserGetExpLabel, kUserLevelUpObj)

public:
	void ShowBefore(const ExpData& gain);
	/// Ends with the final values, at once when skipped.
	Task CountUp(ExpData gain, std::function<bool()> isSkipped);

private:
	void Show(const ExpData& gain, int level, int exp);

	Label *kUserLevelLabel = nullptr, *kUserGetExpLabel = nullptr;
	Sprite *kUserExpGauge = nullptr, *kUserExpUpGauge = nullptr; // what was there, in front of what has come
	Object* kUserLevelUpObj = nullptr;
};

class UIBattleResultPopup : public FComponent
{
	FIELDS(UIBattleResultPopup, kStageNameRoot, kStageNameLabel, kMissionRoot, kClearMissionSprList, kChallStarRoot,
		kChallStarSprList, kBlocks, kUserExpRoot, kUnitExpRoot, kResultUnitList, kUnitExpBonusLabel, kRewardRoot, kRewardItemList,
		kRewardScollView, kRewardGrid, kGoldObjRoot, kLateObjList, kGoldLabel, kGoldBonusLabel, kBossTotalDmgRoot,
		kBossTotalDmgTitle, kBossTotalDmgLabel, kTacticsRankRoot, kTacticsRankSpr, kWinSpr, kLoseSpr, kFinishSpr, kWinLineObj,
		kLoseLineObj, kChallLineObj, kStageBtnsRoot, kNextBtn, kNextTicketUnit, kReplayBtn, kReplayTicketUnit, kReplayBtn_Noitem,
		kRepeatLoop, kExitBtn, kBackLobbyObj, kBlockBtn, kGuerrillaCampaignUnits)
	OPERATIONS(UIBattleResultPopup, OnAnimSound_Star, OnAnimSound_ChallStar, OnClick_SkipBtn, OnClick_NextBtn, OnClick_ReplayBtn,
		OnClick_LobbyBtn, OnClick_ExitBtn, OnClick_ShowBattleStatisticsPopup)

public:
	/// The show is over and the buttons are there.
	bool IsResultFinished() const { return _isFinished; }

	void InitComponent() override;
	void Renewal() override;
	void OnOpenAniEnd() override { _sequence.Start(PlayResult()); }
	bool IsBackButton() override { return false; }
	void CloseUI() override;

protected:
	void OnFrame() override;

private:
	/// Whether the mode has stars and experience.
	bool IsLesson() const;
	void SetRootUI();
	void SetBattleUI();
	void ShowGains();
	void ShowBonus(Label& label, eAccountOptionType type) const;
	void UpdateRewardList(size_t count);
	Task PlayResult();
	Task PlayExperience();
	Task ShowRankUp();
	void ShowButtons();
	int NextMultiple(const StageRow& next) const;
	void Send_StageStart(int stageId, int multiple);
	void GoToLobby();
	void PlayStarSound(eStarType type, int index) const;

	void OnAnimSound_Star(int index) { PlayStarSound(eStarType::YELLOW_STAR, index); }
	void OnAnimSound_ChallStar(int index) { PlayStarSound(eStarType::PURPLE_STAR, index); }
	void OnClick_SkipBtn();
	void OnClick_NextBtn() { Send_StageStart(_nextStage->ID, NextMultiple(*_nextStage)); }
	void OnClick_ReplayBtn() { Send_StageStart(_stage->ID, _playMultipleIndex); }
	void OnClick_LobbyBtn();
	void OnClick_ExitBtn() { CloseUI(); }
	void OnClick_ShowBattleStatisticsPopup() { Manager().ShowUI(eScreen::BattleStatisticsPopup); }

	Object *kStageNameRoot = nullptr, *kMissionRoot = nullptr, *kChallStarRoot = nullptr, *kUnitExpRoot = nullptr;
	Object *kRewardRoot = nullptr, *kGoldObjRoot = nullptr, *kBossTotalDmgRoot = nullptr;
	Object *kTacticsRankRoot = nullptr, *kWinSpr = nullptr, *kLoseSpr = nullptr, *kFinishSpr = nullptr;
	Object *kWinLineObj = nullptr, *kLoseLineObj = nullptr, *kChallLineObj = nullptr;
	Object *kNextBtn = nullptr, *kReplayBtn = nullptr, *kReplayBtn_Noitem = nullptr, *kExitBtn = nullptr;
	Object *kBackLobbyObj = nullptr, *kBlockBtn = nullptr;
	Label *kStageNameLabel = nullptr, *kUnitExpBonusLabel = nullptr, *kGoldLabel = nullptr, *kGoldBonusLabel = nullptr;
	Label *kBossTotalDmgTitle = nullptr, *kBossTotalDmgLabel = nullptr;
	std::vector<Object*> kClearMissionSprList, kChallStarSprList;
	std::vector<Object*> kLateObjList; // the rows that are shown once the experience has been counted
	Table *kBlocks = nullptr, *kStageBtnsRoot = nullptr;
	ResultUserExpPanel* kUserExpRoot = nullptr;
	std::vector<UIBattleResultUnitSlot*> kResultUnitList;
	std::vector<UIBattleResultItemListSlot*> kRewardItemList;
	ScrollView* kRewardScollView = nullptr;
	Grid* kRewardGrid = nullptr;
	Sprite* kTacticsRankSpr = nullptr;
	UITicketUnit *kNextTicketUnit = nullptr, *kReplayTicketUnit = nullptr;
	RepeatLoopPanel* kRepeatLoop = nullptr;
	std::vector<UIGuerrillaCampaignUnit*> kGuerrillaCampaignUnits;

	eBattleType _battleType = eBattleType::QUEST_NONE;
	BattleResultData _result;
	const StageRow *_stage = nullptr, *_nextStage = nullptr;
	BattleRewards _rewards;
	int _playMultipleIndex = 1;
	int64_t _shownTickets = 0; // that the costs were coloured for
	bool _isSkipped = false;
	bool _isFinished = false;
	TaskSlot _sequence, _start;
};
