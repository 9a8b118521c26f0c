/// Weekday (disposition) dungeons: the week's chapters, and one chapter's path of stages. Chapter n belongs to disposition n.
#pragma once

#include "engine/widget/WidgetTweens.h"
#include "game/ui/common/TakesPreset.h"
#include "game/ui/stages/StageWidgets.h"
#include "game/ui/team/TeamSlots.h"

// A card keeps a pointer to its chapter row and hands that row back when tapped, so one handler
// can serve the whole list of cards.
class UIDispositionChapterSlot : public FSlot
{
	FIELDS(UIDispositionChapterSlot, kMainTex, kNameLabel, kLockObj, kEffObj, kDayLabel, kWeekdayLabel, kChapterSpr,
		kTotalStarLabel, kNoticeObj)
	OPERATIONS(UIDispositionChapterSlot, OnClick_Slot)

public:
	/// Open on every day. On its bonus days, which it names, the card is lit and stands higher.
	void UpdateSlot(const StageChapterRow& chapter, std::function<void(const StageChapterRow&)> callback);

private:
	// Dereferences the stored row without a check, so the card has to be filled by UpdateSlot
	// before it can be tapped.
	void OnClick_Slot() { Notify(_callBack, *_tableData); }

	Picture* kMainTex = nullptr;
	Object *kLockObj = nullptr, *kEffObj = nullptr, *kNoticeObj = nullptr;
	Label *kNameLabel = nullptr, *kDayLabel = nullptr, *kWeekdayLabel = nullptr, *kTotalStarLabel = nullptr;
	Sprite* kChapterSpr = nullptr;
	const StageChapterRow* _tableData = nullptr;
	std::function<void(const StageChapterRow&)> _callBack;
};

/// A node of the zigzag path. The low ones draw the lines to their neighbours.
class UIDispositionStageListSlot : public FSlot
{
	FIELDS(UIDispositionStageListSlot, kSlotTrans, kStageNameLabel, kStarsUnit, kDispositionSprite, kLockRoot, kSelectObj,
		kTopTween, kBottomTween, kOpacityWidget, kLeftLineObj, kRightLineObj)
	OPERATIONS(UIDispositionStageListSlot, OnClickSlot)

public:
	// What a node can't learn from its own stage row; the list has to supply it with each update.
	struct Place
	{
		bool isSelected = false;
		bool isLast = false;
		bool isNewSelection = false;
	};

	// The callback takes the node's position in the list, not a stage ID or section.
	void UpdateSlot(int index, const StageRow& stage, const Place& place, std::function<void(int index)> callback);

private:
	void OnClickSlot();

	Object *kSlotTrans = nullptr, *kLockRoot = nullptr, *kSelectObj = nullptr, *kLeftLineObj = nullptr, *kRightLineObj = nullptr;
	Label* kStageNameLabel = nullptr;
	UIStageStarsUnit* kStarsUnit = nullptr;
	Sprite *kDispositionSprite = nullptr, *kOpacityWidget = nullptr;
	TweenPosition *kTopTween = nullptr, *kBottomTween = nullptr;
	int _idx = 0;
	bool _isOpen = false;
	std::function<void(int)> _onClickCallback;
};

class UIDispositionDungeonPopup : public FComponent
{
	FIELDS(UIDispositionDungeonPopup, kChapterSlotList, kDescLabel, kStarRewards, kRoadNoticeObj, kRoadLockObj)
	OPERATIONS(UIDispositionDungeonPopup, OnClick_DispositionEnforce)

public:
	void Renewal() override;
	void ReEnable() override;
	// Public, so code outside this window can open a chapter without a tap on a card.
	void OpenChapter(const StageChapterRow& chapter);

private:
	void OnClick_DispositionEnforce();

	std::vector<UIDispositionChapterSlot*> kChapterSlotList;
	Label* kDescLabel = nullptr;
	UIStarRewardsUnit* kStarRewards = nullptr;
	Object *kRoadNoticeObj = nullptr, *kRoadLockObj = nullptr;
};

class UIDispositionStageListPopup : public FComponent, public TakesPreset
{
	FIELDS(UIDispositionStageListPopup, kChapterTex, kChapterNameLabel, kStageLabel, kPowerLabel, kMissionSlotList, kRewardFList,
		kStageFList, kBGTween)
	OPERATIONS(UIDispositionStageListPopup, OnClickStartBtn)

public:
	// Stores the number and loads nothing, so it has to be called before the window looks up the
	// chapter's stages.
	void SetData(int chapter) { _selChapter = chapter; }
	// Forwards to SetData, so a window opened through a preset starts in the same state as one
	// opened directly.
	void SetPreset(int chapter) override { SetData(chapter); }
	/// Throws, which closes it, for a chapter without stages.
	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnAwake() override;

private:
	// `at` throws for an index outside the list instead of reading past its end. With an empty
	// list even index 0 throws, and an index of -1 becomes a huge size_t and throws too.
	const StageRow& Selected() const { return *_stageList.at(static_cast<size_t>(_selIndex)); }
	void SetMissionList(const StageRow& stage);
	void OnClickStageSlotkCallback(int index);
	void OnClickStartBtn();

	Picture* kChapterTex = nullptr;
	Label *kChapterNameLabel = nullptr, *kStageLabel = nullptr, *kPowerLabel = nullptr;
	std::vector<UIBattleDetailMissionSlot*> kMissionSlotList;
	FList *kRewardFList = nullptr, *kStageFList = nullptr;
	TweenGradient* kBGTween = nullptr;

	// The chapter counts from 1, but the index counts from 0 into _stageList: the defaults 1 and 0
	// mean the first stage held for chapter 1.
	int _selChapter = 1, _selIndex = 0;
	const StageChapterRow* _stageChapterTable = nullptr;
	// Pointers to rows this window does not own. Selected() indexes it with _selIndex, so the two
	// have to change together: a shorter list with an old index makes Selected() throw.
	std::vector<const StageRow*> _stageList;
	std::vector<RewardInfoData> _rewardInfoList;
	bool _isChangeSelect = false, _isRefreshScroll = false; // for the next redraw
};
