/*
 * Lets the player pick an item of a fusion group and turn owned material into it. SetData chooses
 * the item and gathers its group, Renewal looks up the recipes of the choice, and the two lists
 * draw from these vectors by index. A tap at the left comes back through Choose, which looks up
 * the recipes again. Each recipe row keeps its own count, sends its own request and leaves the
 * result to UIRewardGetPopup.
 */
#include "game/ui/common/info/UIItemMergePopup.h"

#include "game/base/Formats.h"
#include "game/requests/ItemRequests.h"
#include "game/rules/Goods.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"

void UIMergeItemListSlot::UpdateSlot(
	int index, const ItemTbLRow& targetItem, bool isSelect, std::function<void(const ItemTbLRow&)> callback)
{
	_targetItem = &targetItem;
	_callBack = std::move(callback);
	kTargetItemSlot->UpdateSlot(index, eREWARDTYPE::ITEM, targetItem.ID, 0);
	kTargetItemSlot->SetCounter(false);
	kTargetItemSlot->SetCallBack([this](UIItemListSlot&) { OnClick_Slot(); });
	kTargetItemCountLabel->SetText(ToCount(GetHaveCount(GameInfo::Instance(), eREWARDTYPE::ITEM, targetItem.ID)));
	kSelSpr->SetActive(isSelect);
}

void UIMergeExchangeListSlot::UpdateSlot(const ItemTbLRow& target, const ItemReqListRow& recipe, bool isFromStart)
{
	// The chosen count survives a redraw of the same recipe, but a row reused for another recipe
	// or item must not inherit it.
	if (isFromStart || _targetItemTable != &target || _recipe != &recipe)
		_selectCnt = 1;
	_targetItemTable = &target;
	_recipe = &recipe;
	RefreshCount();
}

void UIMergeExchangeListSlot::RefreshCount()
{
	const GameInfo& info = GameInfo::Instance();
	const int64_t owned = GetHaveCount(info, eREWARDTYPE::ITEM, _recipe->ItemID1);
	// With 25 owned and 10 needed, 2 merges are possible and the count is held between 1 and 2.
	// With 9 owned none is possible, yet the count stays 1, so the row still shows what one would
	// take. A recipe that needs 0 counts as impossible, which also avoids dividing by zero.
	const int possible = _recipe->Count1 > 0 ? static_cast<int>(owned / _recipe->Count1) : 0;
	_selectCnt = std::clamp(_selectCnt, 1, std::max(possible, 1));
	kNeedItemSlot->UpdateSlot_NeedCount(_recipe->ItemID1, _selectCnt * _recipe->Count1);
	kTargetItemSlot->UpdateSlot(0, eREWARDTYPE::ITEM, _targetItemTable->ID, _selectCnt);
	kSelectCntLabel->SetText(ToCount(_selectCnt));
	kCounter->SetRange(_selectCnt, possible);
	kExchangeBtn->SetEnabled(possible > 0 && IsCheckReqItem(info, *_recipe, _selectCnt, false));
	// Widened before multiplying, so that a high count times a high cost does not overflow int.
	kGoodsUnit->InitGoodsUnit(static_cast<int>(_recipe->CostType), int64_t{ _selectCnt } * _recipe->CostValue, true);
}

void UIMergeExchangeListSlot::OnClick_Count(int step)
{
	_selectCnt += step;
	RefreshCount();
}

Task UIMergeExchangeListSlot::OnClick_MergeBtn()
{
	const GameInfo& info = GameInfo::Instance();
	const int made = _targetItemTable->ID;
	if (!IsCheckReqItem(info, *_recipe, _selectCnt, true) || !IsCheckLimit(info, eREWARDTYPE::ITEM, made, _selectCnt, true))
		co_return;
	// A local, so that it lasts through the wait and is released on either way out.
	const auto block = CommonUIManager::Instance().HoldBlock();
	const Reply reply = co_await Send_ReqItemFusion(made, _selectCnt, _recipe->Level);
	if (!reply)
		co_return;
	FManager::Instance().ShowUI<UIRewardGetPopup>();
}

void UIItemMergePopup::SetData(const ItemTbLRow& selectItem)
{
	const GameInfo& info = GameInfo::Instance();
	_targetItem = &selectItem;
	_targetItemList.clear();
	const auto* own =
		info.GameClientTable->FindItemFusionGroup([&](const ItemFusionGroupRow& row) { return row.ItemID == selectItem.ID; });
	// An item without a fusion group is offered alone.
	if (!own)
		return _targetItemList.push_back(&selectItem);
	for (const auto* member :
		info.GameClientTable->FindAllItemFusionGroup([own](const ItemFusionGroupRow& row) { return row.Group == own->Group; }))
		if (const ItemTbLRow* item = info.GameTable->FindItemTbL(member->ItemID))
			_targetItemList.push_back(item);
}

void UIItemMergePopup::OnAwake()
{
	// The callbacks read the vectors when a row is drawn, so a changed vector needs a refresh of
	// its list.
	kTargetFList->Connect([this] { return _targetItemList.size(); },
		[this](UIMergeItemListSlot& row, int index) {
			const ItemTbLRow* item = _targetItemList[static_cast<size_t>(index)];
			row.UpdateSlot(index, *item, item == _targetItem, [this](const ItemTbLRow& tapped) { Choose(tapped); });
		});
	kMergeFList->Connect([this] { return _reqItemList.size(); },
		[this](UIMergeExchangeListSlot& row, int index) {
			row.UpdateSlot(*_targetItem, *_reqItemList[static_cast<size_t>(index)], IsFromStart());
		});
}

void UIItemMergePopup::InitComponent()
{
	const auto chosen = std::ranges::find(_targetItemList, _targetItem);
	kTargetFList->RefreshAllItem();
	kTargetFList->SpringSetFocus(chosen == _targetItemList.end() ? 0 : static_cast<int>(chosen - _targetItemList.begin()));
	_reqItemList.clear();
	kMergeFList->RefreshAllItem();
}

void UIItemMergePopup::Renewal()
{
	_reqItemList = GameInfo::Instance().GameTable->FindAllItemReqList(
		[this](const ItemReqListRow& row) { return row.Group == _targetItem->ItemReqID; });
	// Stable, so recipes of equal level keep the order in which they were found.
	std::ranges::stable_sort(_reqItemList, {}, &ItemReqListRow::Level);
	kTargetFList->RefreshNotMoveAllItem();
	kMergeFList->RefreshNotMoveAllItem();
	kEmpty->SetActive(_reqItemList.empty());
}

void UIItemMergePopup::Choose(const ItemTbLRow& item)
{
	// The exchange stores the new choice and returns the old one, so tapping the chosen item again
	// ends here.
	if (std::exchange(_targetItem, &item) == &item)
		return;
	Renewal();
	kMergeFList->RefreshAllItem();
}
