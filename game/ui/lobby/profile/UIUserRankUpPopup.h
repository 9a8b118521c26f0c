/// Celebrates an account level-up: levels and AP before and after, the energy refilled, the rewards of each level gained, and
/// what it unlocks.
#pragma once

#include "game/ui/common/rewards/RevealPopup.h"
#include "game/ui/slots/UIItemListSlot.h"

// Declares the level-up popup and the one-label row with which it lists opened contents. The
// caller hands over both levels through SetData, then InitComponent fills the labels and calls
// ShowRewards and ShowContents.
struct ContentOpenCondRow;

class UIOpenContentsListSlot : public FSlot
{
	FIELDS(UIOpenContentsListSlot, kLabel)

public:
	void UpdateSlot(const ContentOpenCondRow& content);

private:
	Label* kLabel = nullptr;
};

class UIUserRankUpPopup : public RevealPopup
{
	FIELDS(UIUserRankUpPopup, kPortraitTex, kBeforeLevelLabel, kAfterLevelLabel, kbeforeAPLabel, kAfterAPLabel, kRefillLabel,
		kRewardRoot, kRewardList, kMainTable, kContentsRoot, kOpenContentsTable, kContentsList)

public:
	// For the opened contents `prevLV` is exclusive and `curLV` inclusive, so several levels
	// gained at once fit in one popup.
	void SetData(int prevLV, int curLV);

	void InitComponent() override;

private:
	void ShowRewards(const std::vector<const RandomRow*>& rewards);
	void ShowContents();

	Picture* kPortraitTex = nullptr;
	Label* kBeforeLevelLabel = nullptr;
	Label* kAfterLevelLabel = nullptr;
	Label* kbeforeAPLabel = nullptr;
	Label* kAfterAPLabel = nullptr;
	Label* kRefillLabel = nullptr;
	Object* kRewardRoot = nullptr;
	std::vector<UIItemListSlot*> kRewardList;
	Arrangement* kMainTable = nullptr;
	Object* kContentsRoot = nullptr;
	Arrangement* kOpenContentsTable = nullptr;
	std::vector<UIOpenContentsListSlot*> kContentsList;
	// With both at 1, as before any SetData, the range of opened contents is empty.
	int _prevLV = 1;
	int _curLV = 1;
};
