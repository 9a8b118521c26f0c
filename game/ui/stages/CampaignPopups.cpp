/*
 * Runs the story's stage list and the picker that changes its episode. InitComponent chooses the
 * chapter, section and mode to open on, and Renewal rebuilds the lists from that selection and
 * redraws; later taps change the selection and go through Renewal again. The picker needs SetData
 * before InitComponent, follows its carousel and reports the choice when it closes. The two
 * refresh flags ask the next Renewal to scroll a list, and it clears them at its end.
 */
#include "game/ui/stages/CampaignPopups.h"

#include "game/rules/Achievements.h"
#include "game/rules/Notices.h"
#include "game/rules/StageChoice.h"
#include "game/rules/StageProgress.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/lobby/ContentNews.h"

using enum eBattleType;

// The text gets the chapter before the locked one: a tap on locked chapter 5 passes 4.
static void TellChapterIsLocked(int chapter) { ShowToast(Text("OnAck_LockCampaignChapter", chapter - 1)); }

void UICampaignStageListPopup::OnAwake()
{
	// The lambdas read the vectors at each draw, so Renewal can replace their contents without
	// connecting the lists again.
	kChapterFList->Connect([this] { return _chapterDataList.size(); },
		[this](UICampaignChapterListSlot& row, int index) {
			const StageChapterRow& chapter = *_chapterDataList[static_cast<size_t>(index)];
			row.UpdateSlot(index, chapter, chapter.Chapter == _selChapter,
				[this](int tapped, bool isLock) { OnCallback_ClickChapterBtn(tapped, isLock); });
			// Has to follow UpdateSlot, which turns the red dot off.
			row.SetNotice(IsShowCampaignNotice(GameInfo::Instance(), chapter.Chapter));
		});
	kStageFList->Connect([this] { return _stageDataList.size(); },
		[this](UICampaignStageListSlot& row, int index) { row.UpdateSlot(index, *_stageDataList[static_cast<size_t>(index)]); });
	kModeTabs->Connect([this](bool isChallenge) { OnCallback_ChangeMode(isChallenge); });
}

void UICampaignStageListPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	// The wanted stage is used up here, so the next opening without a new SetData goes back to
	// where the player was.
	const StageRow* wanted = info.GameTable->FindStage(std::exchange(_wantedStage, 0));
	const StageRow* focus = wanted ? wanted : GetOpeningStage(info, QUEST_CAMPAIGN, info.LastCampaignStageTableID, -1);
	_selChapter = focus ? focus->Chapter : 1;
	_selSection = focus ? focus->Section : 1;
	// A wanted challenge stage opens the popup directly in challenge mode.
	_isChallMode = focus && focus->Type == QUEST_CHAL_CAM;
	const StageChapterRow* chapter = info.GameClientTable->FindStageChapter(QUEST_CAMPAIGN, _selChapter);
	_selEpisode = chapter ? chapter->Episode : 1;
	_isRefreshChapter = _isRefreshSection = true;
	kNewEffObj->SetActive(info.GameConfig.IsNewCampaign);
}

void UICampaignStageListPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	_chapterDataList = GetChapters(info, QUEST_CAMPAIGN);
	// Only the chosen episode's chapters stay, so a row's index is not its chapter number: in an
	// episode that starts at chapter 11, index 0 is chapter 11.
	std::erase_if(_chapterDataList, [this](const StageChapterRow* row) { return row->Episode != _selEpisode; });
	_stageDataList = GetChapterStages(info, QUEST_CAMPAIGN, _selChapter);
	const std::vector<const StageRow*> challenges = GetChapterStages(info, QUEST_CHAL_CAM, _selChapter);
	// The challenge side shows a single stage per chapter, the first one. Null means that the
	// chapter has none.
	_chalStageData = challenges.empty() ? nullptr : challenges.front();

	const StageEpisodeRow* episode = info.GameClientTable->FindStageEpisode(_selEpisode);
	kEpisodeTitleLabel->SetText(episode ? Text(episode->Name) : "");
	kEpisodeNumLabel->SetText(std::to_string(_selEpisode));
	ShowMode();
	ShowLists();
	_isRefreshChapter = _isRefreshSection = false;
}

void UICampaignStageListPopup::ShowMode()
{
	const GameInfo& info = GameInfo::Instance();
	// The mode that the tabs return replaces the requested one. This has to come first, because
	// everything below reads _isChallMode.
	_isChallMode = kModeTabs->Show(_chalStageData ? FindGate(info, *_chalStageData) : nullptr, _isChallMode,
		IsCheckAchieveProgressReward(info, eAchieveType::Campaign_Chal_Progress, _selChapter));
	if (_isChallMode)
		kStarRewards->ShowChapter(QUEST_CHAL_CAM, eAchieveType::Campaign_Chal_Progress, _selChapter);
	else
		kStarRewards->ShowChapter(QUEST_CAMPAIGN, eAchieveType::Campaign_Progress, _selChapter);
	kNormalObj->SetActive(!_isChallMode);
	kChallengeObj->SetActive(_isChallMode);
	// After an opening or a change of chapter the layout goes straight to the end of its mode's
	// clip. A mode change leaves the flag off and plays the clip itself.
	if (_isRefreshSection)
		SetAnimationLastKey(ModeClip());

	const BossRow* boss = _isChallMode ? GetStageBoss(info, _chalStageData) : nullptr;
	ShowBoss(boss, {});
	kBossInfo->Show(boss);
	kNoChallengeObj->SetActive(!_chalStageData);
	kChallReadyBtn->SetActive(_chalStageData != nullptr);
}

void UICampaignStageListPopup::ShowLists()
{
	const int chapter = IndexWhere(_chapterDataList, [this](const StageChapterRow* row) { return row->Chapter == _selChapter; });
	kChapterTitleLabel->SetText(_chapterDataList.empty() ? "" : Text(_chapterDataList[static_cast<size_t>(chapter)]->Name));
	kChapterFList->RefreshNotMoveAllItem();
	// The refresh above keeps the scroll position, so the list moves only when the flag asks for
	// it.
	if (_isRefreshChapter)
		kChapterFList->SpringSetFocus(chapter, 0, true);
	kStageFList->RefreshNotMoveAllItem();
	if (_isRefreshSection)
		kStageFList->SpringSetFocus(
			IndexWhere(_stageDataList, [this](const StageRow* row) { return row->Section == _selSection; }), 0, true);
}

void UICampaignStageListPopup::SelectChapter(int chapter)
{
	const StageRow* cleared = GetLastClearStageTable(GameInfo::Instance(), QUEST_CAMPAIGN, chapter);
	_selChapter = chapter;
	// The chapter opens on its last cleared section, or on section 1 when nothing in it is
	// cleared. Only the stage list is told to scroll; a tapped chapter card stays where it is.
	_selSection = cleared ? cleared->Section : 1;
	_isRefreshSection = true;
	Renewal();
}

void UICampaignStageListPopup::OnClick_Episode()
{
	// The picker's callback may run after this popup is gone, so it holds a Ref and tests it
	// before the call.
	Manager().ShowUI<UICampaignEpisodeListPopup>(
		[self = Ref<UICampaignStageListPopup>(*this), episode = _selEpisode](UICampaignEpisodeListPopup& picker) {
			picker.SetData(episode, [self](const StageEpisodeRow& chosen) {
				if (self)
					self->OnCallback_EpisodeSelect(chosen);
			});
		});
}

void UICampaignStageListPopup::OnCallback_EpisodeSelect(const StageEpisodeRow& episode)
{
	const StageRow* first = GetFirstStageData(GameInfo::Instance(), episode.Episode);
	if (!first || episode.Episode == _selEpisode)
		return;
	// The episode has to be set before SelectChapter, whose Renewal filters the chapters by it. A
	// new episode also drops challenge mode and scrolls the chapter list.
	_selEpisode = episode.Episode;
	_isChallMode = false;
	_isRefreshChapter = true;
	SelectChapter(first->Chapter);
	PlayAnimtion("TAP_CampaignEpisodeChange");
}

void UICampaignStageListPopup::OnCallback_ClickChapterBtn(int index, bool isLock)
{
	const int chapter = _chapterDataList[static_cast<size_t>(index)]->Chapter;
	// Tested before the lock, so a tap on the chapter already shown does nothing at all.
	if (chapter == _selChapter)
		return;
	if (isLock)
		return TellChapterIsLocked(chapter);
	SelectChapter(chapter);
	PlayAnimtion("TAP_CampaignStageListPopup");
}

void UICampaignStageListPopup::OnCallback_ChangeMode(bool isChallenge)
{
	_isChallMode = isChallenge;
	Renewal();
	// Played after Renewal, so that the clip matches the mode the tabs settled on.
	PlayAnimtion(ModeClip());
	if (isChallenge)
		IntroduceContent(GameInfo::Instance(), "ChallengeContentsOpen");
}

void UICampaignStageListPopup::OnClick_TutorialFirstStage(int slotIndex)
{
	// Rows without an object are skipped and do not count. With slotIndex 1 and only rows 3 and 4
	// present, row 3 lowers the count to 0 and row 4 is pressed.
	for (int index = 0; index < kStageFList->TotalItemCount(); index++)
		if (Object* row = kStageFList->FindRow(index); row && slotIndex-- == 0)
			return row->Find<UICampaignStageListSlot>()->OnClick_StartBtn();
}

// The episode picker -------------------------------------------------------------------------------------------------------

void UICampaignEpisodeListPopup::SetData(int episode, Callback callback)
{
	_episodeDataList = GameInfo::Instance().GameClientTable->FindAllStageEpisode([](const StageEpisodeRow&) { return true; });
	// Both indices start on the same episode, so closing without moving the carousel reports no
	// choice.
	_prevIdx = _selIdx = IndexWhere(_episodeDataList, [episode](const StageEpisodeRow* row) { return row->Episode == episode; });
	_selectCallback = std::move(callback);
}

void UICampaignEpisodeListPopup::InitComponent()
{
	GrowRows(kEpisodeSlotList, _episodeDataList.size(), [this](UICampaignEpisodeListSlot& row, size_t i) {
		row.UpdateSlot(static_cast<int>(i), *_episodeDataList[i], [this](int tapped) { OnCallback_Slot(tapped); });
	});
	kGrid->Reposition();
	Object& last = kLastTex->Owner();
	// Puts the closing picture one cell after the last episode: three episodes in cells 200 wide
	// give x = 600.
	last.SetLocalPosition(Vec3(kGrid->cell.x * static_cast<float>(_episodeDataList.size()), last.LocalPosition().y, 0));
	kScrollView->ResetPosition();
	Carousel().Init([this](int index) {
		_selIdx = index;
		Renewal();
	});
	Carousel().SetDragAlpha(0.6f, 0.4f);
	Carousel().SetDragPosY(0, 100);
	Carousel().MoveIndex(_selIdx, true);
}

void UICampaignEpisodeListPopup::Renewal()
{
	// EpisodeAt throws for an index outside the list, so SetData must have filled it before this
	// runs.
	kCurrentObj->SetActive(_selIdx != _prevIdx);
	kEpisodeNumLabel->SetText(std::to_string(EpisodeAt(_prevIdx).Episode));
	kCurTitleLabel->SetText(Text(EpisodeAt(_prevIdx).Name));
	kSelTitleLabel->SetText(Text(EpisodeAt(_selIdx).Name));
}

void UICampaignEpisodeListPopup::OnCallback_Slot(int index)
{
	// A tap on the middle episode confirms it by closing; a tap on another one only brings it to
	// the middle.
	if (index == _selIdx)
		CloseUI();
	else
		Carousel().MoveIndex(index);
}

void UICampaignEpisodeListPopup::CloseUI()
{
	const GameInfo& info = GameInfo::Instance();
	FComponent::CloseUI();
	const StageEpisodeRow& chosen = EpisodeAt(_selIdx);
	const StageRow* first = GetFirstStageData(info, chosen.Episode);
	// An unchanged episode, or one without stages, closes silently. A locked one gives a toast and
	// never reaches the callback, so the stage list keeps its selection.
	if (_selIdx == _prevIdx || !first)
		return;
	if (IsCheckStageOpen(info, *first))
		Notify(_selectCallback, chosen);
	else
		TellChapterIsLocked(first->Chapter);
}
