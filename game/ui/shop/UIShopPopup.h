/// The shop: a column of tabs, and for each a carousel of banners or a shelf of products.
#pragma once

#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/screens/Widgets.h"
#include "game/ui/common/TakesPreset.h"
#include "game/ui/shop/Products.h"

class UIScaleOnCenter;
class UIShopFullListSlot;

class UIShopPopup : public FComponent, public TakesPreset
{
	FIELDS(UIShopPopup, kTabFList, kShelfRoot, kShelfTex, kShelfLabel, kLargeFList, kMonthlyFList, kEmptyObj, kFullRoot,
		kFullScrollView, kFullGrid, kFullSlotList, kFullArrowLeftObj, kFullArrowRightObj, kIndicatorGrid, kIndicatorObjList,
		kSelectIndicator, kDMMLawBtn, kDMMLawObj)
	OPERATIONS(UIShopPopup, OnClick_LeftArrow, OnClick_RightArrow, OnClick_StepUpDetail, OnClick_DmmLaw)

public:
	/// A product that is on sale, by its id or its group, overrules the tab.
	void SetData(eStoreSubType tab, int storeId = -1);
	// A preset carries a product alone: the shop starts at Shop_Default, and ChooseProducts moves
	// to the product's own tab if it is on sale.
	void SetPreset(int storeId) override { SetData(eStoreSubType::Shop_Default, storeId); }

	void InitData() override;
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnAwake() override;
	// Otherwise the timer could redraw a shop that isn't active; the Renewal in ReEnable sets it
	// anew.
	void OnDeactivated() override { _refresh.Cancel(); }

private:
	// Must run before any drawing: it rebuilds the lists and fits the tab and the index to them.
	void ChooseProducts();
	void ShowShelf();
	void ShowCarousel();
	void RefreshFullUI();
	void MoveCarousel(int index);
	void OnCallBack_ClickTab(eStoreSubType tab);
	void OnCallBack_BuyProduct(int index, const StoreRow& row);
	Task OnAck_BuyEnd(const StoreRow& row);
	Task RefreshTimer(DateTime time);
	// From the first banner this passes -1, and the right arrow passes Count() from the last one.
	void OnClick_LeftArrow() { MoveCarousel(_selIndex - 1); }
	void OnClick_RightArrow() { MoveCarousel(_selIndex + 1); }
	void OnClick_StepUpDetail();
	void OnClick_DmmLaw() { kDMMLawObj->SetActive(true); }
	// Signed, so that Count() - 1 is -1 for an empty list and doesn't wrap round.
	int Count() const { return static_cast<int>(_showTableList.size()); }
	UIScaleOnCenter& Carousel() const;

	FList *kTabFList = nullptr, *kLargeFList = nullptr, *kMonthlyFList = nullptr;
	Object *kShelfRoot = nullptr, *kEmptyObj = nullptr, *kFullRoot = nullptr, *kSelectIndicator = nullptr;
	Object *kFullArrowLeftObj = nullptr, *kFullArrowRightObj = nullptr, *kDMMLawBtn = nullptr, *kDMMLawObj = nullptr;
	Picture* kShelfTex = nullptr;
	Label* kShelfLabel = nullptr;
	ScrollView* kFullScrollView = nullptr;
	Grid *kFullGrid = nullptr, *kIndicatorGrid = nullptr;
	std::vector<UIShopFullListSlot*> kFullSlotList;
	std::vector<FIndex*> kIndicatorObjList;

	eStoreSubType _selShopTab = eStoreSubType::Shop_Default;
	int _selStoreId = -1; // to bring into view at the next redraw
	int _selIndex = 0;
	std::vector<eStoreSubType> _tabList;
	// The first holds what is on sale in all tabs, the second the open tab's part of it, in the
	// order shown. Both point to rows they don't own.
	StoreRows _enableTableList, _showTableList;
	// While _buying runs, further taps on products are ignored.
	TaskSlot _buying, _refresh;
	DateTime _nextChange; // of what is shown
};
