/// Two popups on the way into the lobby: the carousel of large banners, and the notice that a feature has opened.
#pragma once

#include "game/screens/FComponent.h"
#include "game/ui/common/UIBannerRollingUnit.h"
#include "game/ui/common/UIScaleOnCenter.h"

struct ContentOpenCondRow;

// One page of the carousel. UpdateUnit has to come before a tap, which closes the popup and
// follows the banner set last.
class UIBannerLargeListSlot : public FSlot
{
	FIELDS(UIBannerLargeListSlot, kBannerTex, kTitleList, kDescLabel, kRemainTimeObj, kRemainTimeLabel)
	OPERATIONS(UIBannerLargeListSlot, OnClick_Banner)

public:
	void UpdateUnit(const BannerRow& banner);

private:
	void OnClick_Banner();

	Picture* kBannerTex = nullptr;
	std::vector<Label*> kTitleList;
	Label *kDescLabel = nullptr, *kRemainTimeLabel = nullptr;
	Object* kRemainTimeObj = nullptr;
	const BannerRow* _bannerData = nullptr;
};

// Turns its pages by timer, arrows, dots or drag. InitComponent builds the pages, while Renewal
// only adjusts dot and arrows and can therefore run at each page change.
class UIBannerPopup : public FComponent
{
	FIELDS(UIBannerPopup, kNextBannerTime, kScrollView, kGrid, kBannerLargeSlotList, kPrevBtn, kNextBtn, kIndicatorGrid,
		kSelectIndicator, kIndicatorObjList)
	OPERATIONS(UIBannerPopup, OnClick_Indicator, OnClick_PrevBtn, OnClick_NextBtn)

public:
	/// Starts at the banner with that id, or else at the first.
	void SetData(std::vector<const BannerRow*> banners, int focusId);

	void InitComponent() override;
	void Renewal() override;

protected:
	void OnFixedStep() override;

private:
	// The object of `kGrid` has to carry a UIScaleOnCenter, since the result is dereferenced.
	UIScaleOnCenter& Carousel() const { return *kGrid->Owner().Find<UIScaleOnCenter>(); }
	int Count() const { return static_cast<int>(_bannerDataList.size()); }
	void OnClick_Indicator(int index);
	// Needs no lower bound of its own: Renewal hides this button at index 0, as it hides the next
	// button on the last page.
	void OnClick_PrevBtn() { Carousel().MoveIndex(_selIndex - 1); }
	void OnClick_NextBtn() { Carousel().MoveIndex(_selIndex + 1); }

	float kNextBannerTime = 5;
	ScrollView* kScrollView = nullptr;
	Grid *kGrid = nullptr, *kIndicatorGrid = nullptr;
	std::vector<UIBannerLargeListSlot*> kBannerLargeSlotList;
	std::vector<FIndex*> kIndicatorObjList;
	Object *kPrevBtn = nullptr, *kNextBtn = nullptr, *kSelectIndicator = nullptr;
	// Rows are pointed to, not owned.
	std::vector<const BannerRow*> _bannerDataList;
	// The page in the centre. Between SetData and InitComponent it holds the page to start with.
	int _selIndex = 0;
	// Time since the last turn, grown by World::kFixedStep and held at zero during a drag.
	float _timer = 0;
};

// Presents the first entry of the list in full and the rest by name. The look button appears only
// if there is a way to that first content.
class UIContentsOpenPopup : public FComponent
{
	FIELDS(UIContentsOpenPopup, kBannerObj, kGuideTex, kContentNameLabel, kDescLabel, kOthersLabel, kLookBtn, kLaterBtn)
	OPERATIONS(UIContentsOpenPopup, OnClick_Look)

public:
	void SetData(const std::vector<const ContentOpenCondRow*>& opened);

private:
	void OnClick_Look();

	Object* kBannerObj = nullptr; // for what the guide has no page on
	Picture* kGuideTex = nullptr;
	Label* kContentNameLabel = nullptr;
	Label* kDescLabel = nullptr;
	Label* kOthersLabel = nullptr;
	Object* kLookBtn = nullptr;
	Button* kLaterBtn = nullptr;
	// Kept from SetData for the look button; not owned.
	const ContentOpenCondRow* _content = nullptr;
};
