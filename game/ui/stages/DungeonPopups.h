/// Dungeons: the chapter cards, and one chapter's difficulties with boss, drops and challenge mode.
#pragma once

#include "game/ui/common/TakesPreset.h"
#include "game/ui/common/UIGuerrillaCampaignUnit.h"
#include "game/ui/slots/UIItemListSlot.h"
#include "game/ui/stages/StageWidgets.h"

// UpdateSlot fills the whole card and stores the row and callback that a later tap uses.
class UIDungeonChapterListSlot : public FSlot
{
	FIELDS(
		UIDungeonChapterListSlot, kMainTex, kDayObj, kDayLabel, kNameLabel, kGuerrillaCampaignUnit, kNoticeObj, kRewardSlotList)
	OPERATIONS(UIDungeonChapterListSlot, OnClick_Slot)

public:
	void UpdateSlot(const StageChapterRow& chapter, std::function<void(const StageChapterRow&)> callback);

private:
	// Needs a row, so UpdateSlot has to run before the first tap.
	void OnClick_Slot() { Notify(_callBack, *_tableData); }

	Picture* kMainTex = nullptr;
	Object *kDayObj = nullptr, *kNoticeObj = nullptr;
	Label *kDayLabel = nullptr, *kNameLabel = nullptr;
	UIGuerrillaCampaignUnit* kGuerrillaCampaignUnit = nullptr;
	std::vector<UIItemListSlot*> kRewardSlotList; // a drop of each stage
	// Not owned: the row passed to UpdateSlot has to outlive the card's use of it.
	const StageChapterRow* _tableData = nullptr;
	std::function<void(const StageChapterRow&)> _callBack;
};

class UIDungeonStageListSlot : public FSlot
{
	FIELDS(UIDungeonStageListSlot, kNameLabel, kIconObj, kSelObj, kLockObj, kNormalStarObj, kNormalStarLabel, kChallengeStarObj,
		kChallengeStarLabel)
	OPERATIONS(UIDungeonStageListSlot, OnClick_Slot)

public:
	// `isSelected` comes from the popup. The row doesn't mark itself on a tap but waits for the
	// redraw that the callback causes.
	void UpdateSlot(const StageRow& stage, bool isSelected, std::function<void(int section)> callback);

private:
	void OnClick_Slot();

	Label *kNameLabel = nullptr, *kNormalStarLabel = nullptr, *kChallengeStarLabel = nullptr;
	Object *kIconObj = nullptr, *kSelObj = nullptr, *kLockObj = nullptr, *kNormalStarObj = nullptr, *kChallengeStarObj = nullptr;
	const StageRow* _tableData = nullptr;
	// False until the first UpdateSlot, so an early tap stops here before _tableData, still null,
	// is read.
	bool _isOpen = false;
	std::function<void(int)> _callBack;
};

// Holds no chapter data of its own: each Renewal fetches the chapters again, so day marks and
// notices follow the current state.
class UIDungeonChapterPopup : public FComponent
{
	FIELDS(UIDungeonChapterPopup, kGrid, kChapterSlotList)

public:
	void Renewal() override;
	void ReEnable() override;
	// Asks the same bonus-day question whether a card or outside code calls it.
	void OpenChapter(const StageChapterRow& chapter);

private:
	Grid* kGrid = nullptr;
	std::vector<UIDungeonChapterListSlot*> kChapterSlotList;
};

// The selection is chapter, section and mode; the stage row and drops are derived from them in
// Renewal. To change the selection, set those fields and redraw rather than assigning
// _selectStage.
class UIDungeonStageListPopup : public BossStagePopup, public TakesPreset
{
	FIELDS(UIDungeonStageListPopup, kChapterNameLabel, kModeTabs, kBossInfo, kStageGrid, kStageSlotList, kRewardFList,
		kStarRewards, kReadyBtn, kChallReadyBtn)
	OPERATIONS(UIDungeonStageListPopup, OnClick_Ready)

public:
	// Has to come before InitComponent, which uses the chapter to find the opening stage.
	void SetData(int chapter) { _selChapter = chapter; }
	void SetPreset(int chapter) override { SetData(chapter); }
	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnAwake() override;

private:
	const StageRow* FindSelected(eBattleType type) const;
	// Returns views of string literals, so the result stays valid after the mode changes.
	std::string_view ModeClip() const
	{
		return _isChallMode ? "DungeonStageChallengeModeChange" : "DungeonStageNormalModeChange";
	}
	void OnCallBack_StageSlot(int section);
	void OnCallBack_ChallangeToggle(bool isChallenge);
	void OnClick_Ready();

	Label* kChapterNameLabel = nullptr;
	UIModeTabsUnit* kModeTabs = nullptr;
	UIBossInfoUnit* kBossInfo = nullptr;
	Grid* kStageGrid = nullptr;
	std::vector<UIDungeonStageListSlot*> kStageSlotList;
	FList* kRewardFList = nullptr;
	UIStarRewardsUnit* kStarRewards = nullptr;
	Object *kReadyBtn = nullptr, *kChallReadyBtn = nullptr;

	// A normal stage and its challenge share a section number, so switching modes stays at the
	// same difficulty: section 3 leads to the challenge of section 3.
	int _selChapter = 1, _selSection = 1;
	bool _isChallMode = false;
	bool _isRefreshBG = false; // the next redraw snaps to the mode's background
	// Null if the chapter has no stage for this section and mode; Renewal then shows no drops and
	// hides both ready buttons.
	const StageRow* _selectStage = nullptr;
	std::vector<RewardInfoData> _rewardDataList;
};
