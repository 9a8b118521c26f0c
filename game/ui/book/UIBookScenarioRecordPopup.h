/// The story record: replays the prologue and the epilogue of each chapter that the player has reached.
#pragma once

#include "engine/widget/ScrollView.h"
#include "game/rules/BookLists.h"
#include "game/screens/Screen.h"
#include "game/ui/common/widgets/AccountUnits.h"

class UIBookScenarioRecordPopup : public FComponent
{
	FIELDS(UIBookScenarioRecordPopup, kChapterFList, kDetailObj, kRecordTabList, kScrollView, kHeroTex, kHeroTitleLabel,
		kHeroLineLabel, kChapterDescLabel, kStoryBtn)
	OPERATIONS(UIBookScenarioRecordPopup, OnClick_PrologueBtn)

public:
	enum class eTabType
	{
		Prologue,
		Epilogue,
	};

	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	const ChapterStories& Selected() const { return _chapterDataList[static_cast<size_t>(_selectIndex)]; }
	/// Empty if the chapter has none.
	std::string StoryId() const;
	void OnCallback_Tab(int index);
	void OnCallback_ChapterSlot(int index, bool isLocked);
	Task OnClick_PrologueBtn();

	FList* kChapterFList = nullptr;
	Object* kDetailObj = nullptr;
	std::vector<UIRecordTabUnit*> kRecordTabList;
	ScrollView* kScrollView = nullptr;
	Picture* kHeroTex = nullptr;
	Label *kHeroTitleLabel = nullptr, *kHeroLineLabel = nullptr, *kChapterDescLabel = nullptr;
	Button* kStoryBtn = nullptr;

	std::vector<ChapterStories> _chapterDataList;
	int _selectIndex = 0;
	eTabType _selectTab = eTabType::Prologue;
};
