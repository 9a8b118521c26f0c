/// The story record: replays all scenes of each chapter that the player has reached.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/ScrollView.h"
#include "game/rules/BookLists.h"
#include "game/screens/Screen.h"
#include "game/ui/common/widgets/AccountUnits.h"

// The selection is held as two indices, not as pointers, so the chapter list can be replaced
// without leaving a dangling selection.
class UIBookScenarioRecordPopup : public FComponent
{
	FIELDS(UIBookScenarioRecordPopup, kChapterFList, kDetailObj, kTabGrid, kRecordTabList, kScrollView, kHeroTex, kHeroTitleLabel,
		kHeroLineLabel, kChapterDescLabel, kStoryBtn)
	OPERATIONS(UIBookScenarioRecordPopup, OnClick_PrologueBtn)

public:
	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	// Unchecked: _chapterDataList must not be empty.
	const ChapterStories& Selected() const { return _chapterDataList[static_cast<size_t>(_selectIndex)]; }
	// Also needs a selected chapter with stories; Renewal tests this before it calls ShowStory.
	const StageStory& Story() const { return Selected().stories[static_cast<size_t>(_selectTab)]; }
	void ShowStory();
	void OnCallback_Tab(int index);
	void OnCallback_ChapterSlot(int index, bool isLocked);
	Task OnClick_PrologueBtn();

	FList* kChapterFList = nullptr;
	Object* kDetailObj = nullptr;
	Grid* kTabGrid = nullptr;
	std::vector<UIRecordTabUnit*> kRecordTabList;
	ScrollView* kScrollView = nullptr;
	Picture* kHeroTex = nullptr;
	Label *kHeroTitleLabel = nullptr, *kHeroLineLabel = nullptr, *kChapterDescLabel = nullptr;
	Button* kStoryBtn = nullptr;

	// Set by InitComponent. References from Selected() and Story() end when it is assigned again.
	std::vector<ChapterStories> _chapterDataList;
	int _selectIndex = 0;
	// Counts within the selected chapter, so it returns to 0 whenever another chapter is chosen.
	int _selectTab = 0;
};
