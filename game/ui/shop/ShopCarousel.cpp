// The shop's carousel of large banners, in place of a shelf.
#include "game/ui/shop/UIShopPopup.h"

#include "game/ui/common/UIScaleOnCenter.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/shop/OfferPopups.h"
#include "game/ui/shop/ShopSlots.h"

UIScaleOnCenter& UIShopPopup::Carousel() const { return *kFullGrid->Owner().Find<UIScaleOnCenter>(); }

// The pages and dots must exist and be laid out before the carousel is set up and moved to
// _selIndex. The final refresh sets the dot and arrows without relying on the callback.
void UIShopPopup::ShowCarousel()
{
	GrowRows(kFullSlotList, _showTableList.size(), [this](UIShopFullListSlot& page, size_t i) {
		page.UpdateSlot(static_cast<int>(i), *_showTableList[i], std::bind_front(&UIShopPopup::OnCallBack_BuyProduct, this));
	});
	GrowRows(kIndicatorObjList, _showTableList.size(), [](FIndex& dot, size_t i) { dot.kIndex = static_cast<int>(i); });
	kFullGrid->Reposition();
	kIndicatorGrid->Reposition();
	kFullScrollView->ResetPosition();
	Carousel().Init([this](int index) {
		// Needs at least one row, since clamp requires an upper bound that is not below 0.
		_selIndex = std::clamp(index, 0, Count() - 1);
		RefreshFullUI();
	});
	Carousel().MoveIndex(_selIndex, true);
	RefreshFullUI();
}

void UIShopPopup::RefreshFullUI()
{
	kSelectIndicator->SetPosition(kIndicatorObjList[static_cast<size_t>(_selIndex)]->Owner().Position());
	kFullArrowLeftObj->SetActive(_selIndex > 0);
	kFullArrowRightObj->SetActive(_selIndex < Count() - 1);
}

void UIShopPopup::MoveCarousel(int index)
{
	// A step past either end stays on the last page there: with 3 pages, index 3 becomes 2.
	_selIndex = std::clamp(index, 0, Count() - 1);
	Carousel().MoveIndex(_selIndex);
}

void UIShopPopup::OnClick_StepUpDetail()
{
	// The group is copied at the click, so the popup does not depend on a later page change.
	Manager().ShowUI<UIStepUpPackInfoPopup>([group = _showTableList[static_cast<size_t>(_selIndex)]->UiGroup](
												UIStepUpPackInfoPopup& popup) { popup.SetData(group); });
}
