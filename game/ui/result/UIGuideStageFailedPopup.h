/// Advice after a lost battle: the pages of one topic of the guide.
#pragma once

#include "engine/widget/Button.h"
#include "engine/widget/Image.h"
#include "engine/widget/ScrollView.h"
#include "game/screens/FComponent.h"

struct GuideRow;

class UIGuideStageFailedPopup : public FComponent
{
	FIELDS(UIGuideStageFailedPopup, kDescRoot, kTexture, kGuideTitleLabel, kGuideLongDescScroll, kGuideLongDescLabel,
		kLongScrollArrowObj, kPageLabel, kNextBtn, kPrevBtn)
	OPERATIONS(UIGuideStageFailedPopup, SetData, OnClick_NextBtn, OnClick_PrevBtn)

public:
	/// The first topic whose first page names this panel.
	void SetData(const std::string& panel);
	void Renewal() override;

protected:
	void OnFrame() override;

private:
	void TurnPage(int step);
	void OnClick_NextBtn() { TurnPage(1); }
	void OnClick_PrevBtn() { TurnPage(-1); }

	Object *kDescRoot = nullptr, *kLongScrollArrowObj = nullptr;
	Picture* kTexture = nullptr;
	Label *kGuideTitleLabel = nullptr, *kGuideLongDescLabel = nullptr, *kPageLabel = nullptr;
	ScrollView* kGuideLongDescScroll = nullptr;
	Button *kNextBtn = nullptr, *kPrevBtn = nullptr;
	std::vector<const GuideRow*> _pages;
	int _selectPage = 1;
};
