/*
 * Lists the story chapters and shows the selected one with a picture, a tab for each story and a
 * button that plays the chosen story. InitComponent loads the chapters and resets the selection;
 * Renewal draws from _selectIndex and _selectTab, which the two tap callbacks set before they
 * renew from the start. A locked tab, or a locked chapter that has stories, answers with a toast
 * and leaves the selection as it was.
 */
#include "game/ui/book/UIBookScenarioRecordPopup.h"

#include "game/rules/Pictures.h"
#include "game/rules/StageNames.h"
#include "game/rules/StageProgress.h"
#include "game/screens/director/DirectorUIManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/stages/CampaignSlots.h"
#include "game/ui/story/ScenarioMgr.h"
#include "game/ui/summon/GachaPlays.h"

// The prologue test comes first. A story that is neither prologue nor epilogue is named by its
// stage's chapter and section numbers.
static std::string NameOf(const ChapterStories& chapter, const StageStory& story)
{
	return chapter.IsPrologue(story) ? Text("Book_Prologue")
		: chapter.IsEpilogue(story)  ? Text("Book_Epilogue")
									 : Text("CampaignStageName_Tag", story.stage->Chapter, story.stage->Section);
}

// isAfter picks the wording; both texts receive the chapter and section of the story's own stage.
static void SayWhatUnlocks(const StageStory& story)
{
	ShowToast(Text(story.isAfter ? "Recording_OnAckChapterUnlock" : "Recording_ChapterOpensWith", story.stage->Chapter,
		story.stage->Section));
}

void UIBookScenarioRecordPopup::OnAwake()
{
	// The list reads size and rows through these lambdas, so a refresh picks up a new
	// _chapterDataList or _selectIndex without connecting again.
	kChapterFList->Connect([this] { return _chapterDataList.size(); },
		[this](UICampaignChapterListSlot& row, int index) {
			row.UpdateSlot(index, *_chapterDataList[static_cast<size_t>(index)].chapter, index == _selectIndex,
				[this](int tapped, bool isLocked) { OnCallback_ChapterSlot(tapped, isLocked); });
		});
}

void UIBookScenarioRecordPopup::InitComponent()
{
	_chapterDataList = GetChapterStories(GameInfo::Instance());
	// The old indices may lie beyond the end of the list just loaded.
	_selectIndex = 0;
	_selectTab = 0;
	kChapterFList->RefreshAllItem();
}

void UIBookScenarioRecordPopup::Renewal()
{
	kChapterFList->RefreshNotMoveAllItem();
	kDetailObj->SetActive(!_chapterDataList.empty());
	// Selected() indexes without a check, so an empty list has to leave here.
	if (_chapterDataList.empty())
		return;
	const ChapterStories& chapter = Selected();
	GrowRows(kRecordTabList, chapter.stories.size(), [&](UIRecordTabUnit& tab, size_t i) {
		// The index i is also what the tab hands back to OnCallback_Tab, so tabs and stories must
		// stay in the same order.
		const StageStory& story = chapter.stories[i];
		tab.UpdateUnit(
			static_cast<int>(i), NameOf(chapter, story), [this](int index) { OnCallback_Tab(index); },
			static_cast<int>(i) == _selectTab, IsStoryOpen(GameInfo::Instance(), story));
	});
	kTabGrid->Reposition();
	ShowTexture(kHeroTex, GetChapterTexture(chapter.chapter->Img));
	kHeroTitleLabel->SetText(Text(chapter.chapter->Name));
	kStoryBtn->SetEnabled(!chapter.stories.empty());
	// Story() needs at least one story in the chapter.
	if (!chapter.stories.empty())
		ShowStory();
	if (IsFromStart())
		kScrollView->ResetPosition();
}

void UIBookScenarioRecordPopup::ShowStory()
{
	const StageChapterRow& chapter = *Selected().chapter;
	const StageStory& story = Story();
	const bool isPrologue = Selected().IsPrologue(story), isEpilogue = Selected().IsEpilogue(story);
	// A lesson shows the first words of its scenario, while prologue and epilogue have a
	// description in the chapter row.
	const bool isOfLesson = !isPrologue && !isEpilogue;
	kHeroLineLabel->SetText(isOfLesson ? Text("ChapterStageName_Tag", chapter.Chapter, story.stage->Section) + " · " +
				GetLessonName(GameInfo::Instance(), *story.stage)
									   : Text("ChapterName_Tag", chapter.Chapter));
	kChapterDescLabel->SetText(isOfLesson ? ScenarioMgr::Instance().FirstWords(story.Id())
										  : Text(isPrologue ? chapter.PrologueDesc : chapter.EpilogueDesc));
	SetButtonText(*kStoryBtn,
		Text(isOfLesson      ? "Recording_ScenePlayBtn"
				: isPrologue ? "Recording_ProloguePlayBtn"
							 : "Recording_EpiloguePlayBtn"));
}

void UIBookScenarioRecordPopup::OnCallback_ChapterSlot(int index, bool isLocked)
{
	if (IsPlayAnimtion() || index == _selectIndex)
		return;
	// A locked chapter names the condition of its first story. Without stories there is none to
	// name, so the chapter is selected and Renewal disables kStoryBtn.
	if (const ChapterStories& chapter = _chapterDataList[static_cast<size_t>(index)]; isLocked && !chapter.stories.empty())
		return SayWhatUnlocks(chapter.stories.front());
	_selectIndex = index;
	// A tab index of the old chapter may not exist in the new one, so it is reset before the
	// renewal reads it.
	_selectTab = 0;
	RenewalFromStart();
	PlayAnimtion("TAP_BookScenarioRecordPopup");
}

void UIBookScenarioRecordPopup::OnCallback_Tab(int index)
{
	if (IsPlayAnimtion() || index == _selectTab)
		return;
	if (const StageStory& story = Selected().stories[static_cast<size_t>(index)]; !IsStoryOpen(GameInfo::Instance(), story))
		return SayWhatUnlocks(story);
	_selectTab = index;
	RenewalFromStart();
	PlayAnimtion("TAP_BookScenarioRecordPopup_Tab");
}

Task UIBookScenarioRecordPopup::OnClick_PrologueBtn()
{
	// The copy lives in the coroutine, so the id stays valid through the wait even if the
	// selection or the list changes.
	const std::string story = Story().Id();
	co_await DirectorUIManager::Instance().PlayScenario(story);
	PlayLobbyMusic();
}
