/// Tactics analysis: the season's boss, the attribute to bring against it, and the rewards by damage rank.
#pragma once

#include "game/ui/stages/StageWidgets.h"

class UITacticsRankRewardListSlot : public FSlot
{
	FIELDS(UITacticsRankRewardListSlot, kSelectSpr, kRankSpr, kRewardValueLabel)
	OPERATIONS(UITacticsRankRewardListSlot, OnClick_RewardBtn)

public:
	void UpdateSlot(const TacticsRewardRow& rank, bool isSelected);

private:
	void OnClick_RewardBtn();

	Object* kSelectSpr = nullptr;
	Sprite* kRankSpr = nullptr;
	Label* kRewardValueLabel = nullptr;
};

/// A mark on the ladder of ranks: passed, reached, or still ahead.
class UITacticsProgressRankSlot : public FSlot
{
	FIELDS(UITacticsProgressRankSlot, kPastObj, kCurObj, kRankSpr)

public:
	void SetSlot(int rank, bool isPast, bool isCurrent);

private:
	Object *kPastObj = nullptr, *kCurObj = nullptr;
	Sprite* kRankSpr = nullptr;
};

class UITacticsAnalysisPopup : public BossStagePopup
{
	FIELDS(UITacticsAnalysisPopup, kRemainTimeLabel, kCurRankSpr, kNoneRankSpr, kRankRewardFList, kProgressList, kBossInfo,
		kRecTypeLabel, kRecTypeSpr, kRecEffectSpr, kRecRingEffectSpr, kRecLabelColor, kRecEffectColor, kReadyNoticeObj)
	OPERATIONS(UITacticsAnalysisPopup, OnClick_ReadyBtn, OnClick_RewardBtn)

public:
	void InitComponent() override { _curTableID = GameInfo::Instance().ServerData.TacticsAnalysisStageTableID; }
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	void ShowRecommendation(const BossRow& boss);
	void ShowRank();
	void OnClick_ReadyBtn();
	void OnClick_RewardBtn();

	Label *kRemainTimeLabel = nullptr, *kRecTypeLabel = nullptr;
	Sprite *kCurRankSpr = nullptr, *kNoneRankSpr = nullptr, *kRecTypeSpr = nullptr;
	Sprite *kRecEffectSpr = nullptr, *kRecRingEffectSpr = nullptr;
	Object* kReadyNoticeObj = nullptr;
	FList* kRankRewardFList = nullptr;
	std::vector<UITacticsProgressRankSlot*> kProgressList;
	UIBossInfoUnit* kBossInfo = nullptr;
	std::vector<Color> kRecLabelColor, kRecEffectColor; // by attribute

	std::vector<const TacticsRewardRow*> _rankList; // the highest first
	int _rankIndex = -1;
	int _curTableID = 0; // the season's stage when the screen opened
};
