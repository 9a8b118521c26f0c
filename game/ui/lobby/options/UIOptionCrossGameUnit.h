/// The other-games tab of the options: a carousel of store pages. The first visit to each is rewarded.
#pragma once

#include "engine/widget/Image.h"
#include "game/screens/FSlot.h"
#include "game/ui/common/UIScaleOnCenter.h"
#include "game/ui/lobby/options/OptionPage.h"

#include <vector>

class Label;
struct CrossGameStoreLinkRow;

class UICrossGameSlot : public FSlot
{
	FIELDS(UICrossGameSlot, kBGTex, kDescLabel)

public:
	void UpdateSlot(const CrossGameStoreLinkRow& link);

private:
	Picture* kBGTex = nullptr;
	Label* kDescLabel = nullptr;
};

class UIOptionCrossGameUnit : public OptionPage
{
	FIELDS(UIOptionCrossGameUnit, kCrossScrollView, kCrossGrid, kCrossListSlot, kCrossLeftObj, kCrossRightObj,
		kCrossIndicatorGrid, kCrossIndicatorObjList, kCrossSelectIndicator, kCrossRewardObj)
	OPERATIONS(UIOptionCrossGameUnit, OnClick_LeftArrow, OnClick_RightArrow, OnClick_GoTo_CrossGameURL)

public:
	/// Collects the links of this store that run now, unless it has some already. False if there are none.
	bool SetCrossGameLinkTable();
	void Renewal() override;

private:
	UIScaleOnCenter& Carousel() const { return *kCrossGrid->Owner().Find<UIScaleOnCenter>(); }
	int LastIndex() const { return static_cast<int>(_crossGameStoreTableList.size()) - 1; }
	void RefreshCrossGameUI();
	void MoveBy(int step);
	void OnClick_LeftArrow() { MoveBy(-1); }
	void OnClick_RightArrow() { MoveBy(1); }
	void OnClick_GoTo_CrossGameURL();
	Task Visit(const CrossGameStoreLinkRow* link);

	ScrollView* kCrossScrollView = nullptr;
	Grid* kCrossGrid = nullptr;
	std::vector<UICrossGameSlot*> kCrossListSlot;
	Object* kCrossLeftObj = nullptr;
	Object* kCrossRightObj = nullptr;
	Grid* kCrossIndicatorGrid = nullptr;
	std::vector<Object*> kCrossIndicatorObjList;
	Object* kCrossSelectIndicator = nullptr;
	Object* kCrossRewardObj = nullptr;
	std::vector<const CrossGameStoreLinkRow*> _crossGameStoreTableList;
	int _selIndex = 0;
	bool _isSetUp = false;
	TaskSlot _visit;
};
