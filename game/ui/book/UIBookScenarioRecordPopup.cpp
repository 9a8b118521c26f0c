#include "game/ui/book/UIBookScenarioRecordPopup.h"

#include "game/rules/Pictures.h"
#include "game/rules/StageProgress.h"
#include "game/screens/director/DirectorUIManager.h"
#include "game/services/SoundManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/stages/CampaignSlots.h"

using enum UIBookScenarioRecordPopup::eTabType;

static void SayWhatUnlocks(std::string_view text, const ChapterStories& stories, const StageRow* stage)
{
	ShowToast(Text(text, stories.chapter->Chapter, stage ? stage->Section : 0));
}

void UIBookScenarioRecordPopup::OnAwake()
{
	kChapterFList->Connect([this] { return _chapterDataList.size(); },
		[this](UICampaignChapterListSlot& row, int index) {
			row.UpdateSlot(index, *_chapterDataList[static_cast<size_t>(index)].chapter, index == _selectIndex,
				[this](int tapped, bool isLocked) { OnCallback_ChapterSlot(tapped, isLocked); });
		});
}

void UIBookScenarioRecordPopup::InitComponent()
{
	_chapterDataList = GetChapterStories(GameInfo::Instance());
	_selectIndex = 0;
	_selectTab = Prologue;
	kChapterFList->RefreshAllItem();
}

void UIBookScenarioRecordPopup::Renewal()
{
	kChapterFList->RefreshNotMoveAllItem();
	kDetailObj->SetActive(!_chapterDataList.empty());
	if (_chapterDataList.empty())
		return;
	const ChapterStories& stories = Selected();
	const bool isOpen[] = { stories.prologue != nullptr, IsStageClear(GameInfo::Instance(), stories.epilogue) };
	FillRows(kRecordTabList, std::size(isOpen), [&](UIRecordTabUnit& tab, size_t i) {
		tab.UpdateUnit(
			static_cast<int>(i), [this](int index) { OnCallback_Tab(index); }, static_cast<eTabType>(i) == _selectTab, isOpen[i]);
	});
	ShowTexture(kHeroTex, GetChapterTexture(stories.chapter->Img));
	kHeroTitleLabel->SetText(Text(stories.chapter->Name));
	kHeroLineLabel->SetText(Text("ChapterName_Tag", stories.chapter->Chapter));
	kChapterDescLabel->SetText(Text(_selectTab == Prologue ? stories.chapter->PrologueDesc : stories.chapter->EpilogueDesc));
	SetButtonText(*kStoryBtn, Text(_selectTab == Prologue ? "Recording_ProloguePlayBtn" : "Recording_EpiloguePlayBtn"));
	kStoryBtn->SetEnabled(!StoryId().empty());
	if (IsFromStart())
		kScrollView->ResetPosition();
}

std::string UIBookScenarioRecordPopup::StoryId() const
{
	const StageRow* stage = _selectTab == Prologue ? Selected().prologue : Selected().epilogue;
	return stage ? std::string((_selectTab == Prologue ? stage->StoryStartID : stage->StoryEndID).Str()) : "";
}

void UIBookScenarioRecordPopup::OnCallback_ChapterSlot(int index, bool isLocked)
{
	if (IsPlayAnimtion() || index == _selectIndex)
		return;
	if (const ChapterStories& stories = _chapterDataList[static_cast<size_t>(index)]; isLocked)
		return SayWhatUnlocks("Recording_ChapterOpensWith", stories, stories.prologue);
	_selectIndex = index;
	_selectTab = Prologue;
	RenewalFromStart();
	PlayAnimtion("TAP_BookScenarioRecordPopup");
}

void UIBookScenarioRecordPopup::OnCallback_Tab(int index)
{
	const auto tab = static_cast<eTabType>(index);
	if (IsPlayAnimtion() || tab == _selectTab)
		return;
	if (tab == Epilogue && !IsStageClear(GameInfo::Instance(), Selected().epilogue))
		return SayWhatUnlocks("Recording_OnAckChapterUnlock", Selected(), Selected().epilogue);
	_selectTab = tab;
	RenewalFromStart();
	PlayAnimtion("TAP_BookScenarioRecordPopup_Tab");
}

Task UIBookScenarioRecordPopup::OnClick_PrologueBtn()
{
	const std::string story = StoryId();
	co_await DirectorUIManager::Instance().PlayScenario(story);
	if (const LobbyUIManager* lobby = LobbyUIManager::Instance())
		SoundManager::Instance().PlayUIBgmByTID(lobby->GetCurrentBGMID());
}
