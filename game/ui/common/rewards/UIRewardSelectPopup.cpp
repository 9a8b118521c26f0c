/*
 * Offers a list of rewards and reports the one picked. A SetData method fills _rewardList and the
 * callback, InitComponent clears the selection, and a tap on a row stores its index and calls
 * Renewal, which redraws the rows and enables the buttons. OnClick_OKBtn closes the popup and then
 * passes the choice on. _shopTableData is null unless the choice is for a shop product, and it
 * decides the title, the button and the price.
 */
#include "game/ui/common/rewards/UIRewardSelectPopup.h"

#include "game/rules/Names.h"
#include "game/rules/Portal.h"
#include "game/rules/Store.h"
#include "game/ui/shop/Products.h"

void UIRewardSelectListSlot::UpdateSlot(const RewardData& reward, bool isSelect, std::function<void()> callback)
{
	const GameInfo& info = GameInfo::Instance();
	const bool isCollected = reward.Type == eREWARDTYPE::UNIT || reward.Type == eREWARDTYPE::UNITWEAPON;
	// Without the UID, which here is the choice's key and could be mistaken for an owned unit.
	kItemSlot->UpdateSlot(0, reward.Type, reward.Index, reward.Value);
	_callback = callback;
	kItemSlot->SetCallBack([callback](UIItemListSlot&) { callback(); });
	kItemSlot->SetPressCallBack(&UIItemListSlot::OpenItemInfoPopup);
	kItemSlot->SetSelect(isSelect);
	// Only units and weapons are looked up in the book; other rewards never get the mark.
	kItemSlot->SetNotHave(isCollected && !info.CheckBook(reward.Type, reward.Index));
	kNameLabel->SetText(GetRewardName(info, reward.Type, reward.Index));
}

void UIRewardSelectPopup::SetData(int randomGroup, Callback callback)
{
	_callBack = std::move(callback);
	_shopTableData = nullptr;
	_rewardList.clear();
	const GameTable& tables = *GameInfo::Instance().GameTable;
	// The row's Value goes in as the UID, so the callback can tell which row was picked.
	for (const RandomRow* row : tables.FindAllRandom(randomGroup))
		_rewardList.emplace_back(row->Value, row->ProductType, row->ProductIndex, row->ProductValue, false);
}

void UIRewardSelectPopup::SetData_PortalID(int portalId, Callback callback)
{
	_callBack = std::move(callback);
	_shopTableData = nullptr;
	_rewardList.clear();
	for (const UnitRow* unit : GetPortalUnitList(GameInfo::Instance(), portalId, static_cast<int>(eRarityType::Rarity_Legend)))
		_rewardList.emplace_back(eREWARDTYPE::UNIT, unit->ID, 1);
}

void UIRewardSelectPopup::SetData_Shop(const StoreRow& product, Callback callback)
{
	// SetData clears _shopTableData, so the product is set after it. Only its address is kept: the
	// row must outlive its use here.
	SetData(product.ProductIndex, std::move(callback));
	_shopTableData = &product;
}

void UIRewardSelectPopup::OnAwake()
{
	kRewardFList->Connect([this] { return _rewardList.size(); },
		[this](UIRewardSelectListSlot& row, int index) {
			const auto place = static_cast<size_t>(index);
			// With nothing selected the comparison is false for every row.
			row.UpdateSlot(_rewardList[place], _selected == place, [this, place] {
				_selected = place;
				Renewal();
			});
		});
}

void UIRewardSelectPopup::InitComponent()
{
	_selected.reset();
	kRewardFList->RefreshAllItem();
}

void UIRewardSelectPopup::Renewal()
{
	const bool isSoldOut = _shopTableData && IsSoldOut(GameInfo::Instance(), *_shopTableData);
	kRewardFList->RefreshNotMoveAllItem();
	kTitleLabel->SetKey(_shopTableData ? "Popup_Product_Select_Desc" : "Popup_SelectReward_Txt");
	kLockObj->SetActive(isSoldOut);
	// A sold-out product shows neither button.
	SetActive(kGetBtn, !_shopTableData);
	SetActive(kBuyBtn, _shopTableData && !isSoldOut);
	kGetBtn->SetEnabled(_selected.has_value());
	kBuyBtn->SetEnabled(_selected.has_value());
	if (_shopTableData)
		kPriceUnit->UpdateSlot_Store(*_shopTableData);
}

void UIRewardSelectPopup::OnClick_OKBtn()
{
	if (!_selected)
		return;
	// Copied, because the callback may fill this popup anew.
	const RewardData choice = _rewardList[*_selected];
	// Taken out before closing, so it runs at most once each time it is set, and a callback that
	// opens the popup again can set a new one.
	Callback callback = std::exchange(_callBack, nullptr);
	CloseUI();
	Notify(std::move(callback), choice);
}
