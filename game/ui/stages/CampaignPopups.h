/// The story's stage list with its challenge mode, and the episode picker.
#pragma once

#include "engine/widget/ScrollView.h"
#include "game/ui/common/UIScaleOnCenter.h"
#include "game/ui/stages/CampaignSlots.h"

class UICampaignStageListPopup : public BossStagePopup
{
	FIELDS(UICampaignStageListPopup, kEpisodeTitleLabel, kEpisodeNumLabel, kChapterTitleLabel, kChapterFList, kStageFList,
		kNewEffObj, kModeTabs, kNormalObj, kChallengeObj, kBossInfo, kNoChallengeObj, kChallReadyBtn, kStarRewards)
	OPERATIONS(UICampaignStageListPopup, OnClick_Episode, OnClick_ChallReady)

public:
	/// Opens on that lesson, instead of where the player was.
	void SetData(int stageId) { _wantedStage = stageId; }
	void InitComponent() override;
	void Renewal() override;
	/// Presses the start button of that row among those in view.
	void OnClick_TutorialFirstStage(int slotIndex);

protected:
	void OnAwake() override;

private:
	void ShowMode();
	void ShowLists();
	std::string_view ModeClip() const { return _isChallMode ? "StoryModeChallengeModeChange" : "StoryModeNormalModeChange"; }
	void SelectChapter(int chapter);

	void OnClick_Episode();
	void OnClick_ChallReady() { PrepareChallenge(*_chalStageData, { 1 }); }
	void OnCallback_EpisodeSelect(const StageEpisodeRow& episode);
	void OnCallback_ClickChapterBtn(int index, bool isLock);
	void OnCallback_ChangeMode(bool isChallenge);

	Label *kEpisodeTitleLabel = nullptr, *kEpisodeNumLabel = nullptr, *kChapterTitleLabel = nullptr;
	FList *kChapterFList = nullptr, *kStageFList = nullptr;
	Object *kNewEffObj = nullptr, *kNormalObj = nullptr, *kChallengeObj = nullptr;
	Object *kNoChallengeObj = nullptr, *kChallReadyBtn = nullptr;
	UIModeTabsUnit* kModeTabs = nullptr;
	UIBossInfoUnit* kBossInfo = nullptr;
	UIStarRewardsUnit* kStarRewards = nullptr;

	std::vector<const StageChapterRow*> _chapterDataList;
	std::vector<const StageRow*> _stageDataList;
	const StageRow* _chalStageData = nullptr;
	int _wantedStage = 0; // 0: none
	int _selEpisode = 1, _selChapter = 1, _selSection = 1;
	bool _isChallMode = false;
	bool _isRefreshChapter = false, _isRefreshSection = false; // the next redraw scrolls that list to the selection
};

/// The episode in the middle of the carousel is chosen when the picker closes.
class UICampaignEpisodeListPopup : public FComponent
{
	FIELDS(UICampaignEpisodeListPopup, kSelTitleLabel, kCurrentObj, kCurTitleLabel, kEpisodeNumLabel, kScrollView, kGrid,
		kEpisodeSlotList, kLastTex)

public:
	using Callback = std::function<void(const StageEpisodeRow&)>;

	void SetData(int episode, Callback callback);
	void InitComponent() override;
	void Renewal() override;
	void CloseUI() override;

private:
	void OnCallback_Slot(int index);
	UIScaleOnCenter& Carousel() const { return *kGrid->Owner().Find<UIScaleOnCenter>(); }
	const StageEpisodeRow& EpisodeAt(int index) const { return *_episodeDataList.at(static_cast<size_t>(index)); }

	Label *kSelTitleLabel = nullptr, *kCurTitleLabel = nullptr, *kEpisodeNumLabel = nullptr;
	Object* kCurrentObj = nullptr; // names the episode to go back to while another one is in the middle
	ScrollView* kScrollView = nullptr;
	Grid* kGrid = nullptr;
	std::vector<UICampaignEpisodeListSlot*> kEpisodeSlotList;
	Picture* kLastTex = nullptr; // stands where the next episode will be

	std::vector<const StageEpisodeRow*> _episodeDataList;
	int _prevIdx = 0, _selIdx = 0;
	Callback _selectCallback;
};
