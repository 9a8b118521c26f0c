/*
 * Sells larger storage in steps taken from a price ladder. OfferMoreSlots answers with a toast if
 * the storage is at its limit and otherwise opens the popup with the storage type, which
 * InitComponent needs to choose the ladder. Renewal shows the chosen rung with its two prices, and
 * a price button leads to Buy, directly for gold and through a confirmation for the rest.
 */
#include "game/ui/artifact/UISlotBuyPopup.h"

#include "game/base/Application.h"
#include "game/requests/UserRequests.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/shop/BuyPopups.h"

void OfferMoreSlots(eSlotType type)
{
	const GameInfo& info = GameInfo::Instance();
	const bool isForUnits = type == eSlotType::UNIT;
	if (isForUnits ? info.UserData.MaxUnitSlot >= info.HaveUnitMaxSlot
				   : info.UserData.MaxArtifactSlot >= info.HaveArtifactMaxSlot)
		return ShowToast(Text(isForUnits ? "OnAck_CharSlotMax" : "OnAck_ArtifactSlotMax"));
	FManager::Instance().ShowUI<UISlotBuyPopup>([type](UISlotBuyPopup& popup) { popup.SetData(type); });
}

void UISlotBuyPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	_groupID = IsForUnits() ? info.GameConfig.UnitSlotSelectGroup : info.GameConfig.ArtifactSlotSelectGroup;
	// Taken once on opening: the shown sizes and the ladder all start from this figure.
	_curCount = IsForUnits() ? info.UserData.MaxUnitSlot : info.UserData.MaxArtifactSlot;
	_rungs = GetSlotRungs(info, _groupID, _curCount);
	// Counts rungs from 1, so the chosen rung is at _selectCount - 1.
	_selectCount = 1;
}

void UISlotBuyPopup::Renewal()
{
	kDescLabel->SetText(Text(IsForUnits() ? "Popup_CharSlotPlus" : "Popup_ArtifactSlotPlus"));
	kIconSpr->SetSprite(IsForUnits() ? "icon_team" : "icon_bag");
	kHaveCntLabel->SetText(
		GetCurrentMaxString(GameInfo::Instance(), _curCount, _rungs.empty() ? _curCount : _rungs.back()->Index));
	// A rung's Index is the total size it leads to, not what it adds. With 100 places, a first
	// rung of 110 and a count of 3, this shows 3 * (110 - 100) = 30, which presumes evenly spaced
	// rungs.
	kSelectCntLabel->SetText(Text("Common_PlusCnt", _rungs.empty() ? 0 : _selectCount * (_rungs.front()->Index - _curCount)));
	kMinusBtn->SetEnabled(_selectCount > 1);
	// OnClick_Count does not clamp, so these two buttons keep the count between 1 and the number
	// of rungs. With no rungs both are off, as 1 < 0 is false.
	kPlusBtn->SetEnabled(_selectCount < std::ssize(_rungs));
	const auto prices = GetSlotPrices(_rungs, _selectCount);
	kCostUnit_1->UpdateSlot_RewardData(prices[0]);
	kCostUnit_2->UpdateSlot_RewardData(prices[1]);
}

void UISlotBuyPopup::OnClick_Count(int step)
{
	_selectCount += step;
	Renewal();
}

void UISlotBuyPopup::OnClick_CostBtn(int priceIndex)
{
	// With nothing left to buy, the press goes to OfferMoreSlots, which tells the player when the
	// limit is reached.
	if (_rungs.empty())
		return OfferMoreSlots(_slotType);
	const RewardData price = GetSlotPrices(_rungs, _selectCount).at(static_cast<size_t>(priceIndex));
	if (!IsCheckCost(GameInfo::Instance(), price, true))
		return;
	const int size = _rungs[static_cast<size_t>(_selectCount) - 1]->Index;
	if (price.Type == eREWARDTYPE::GOODS && price.Index == static_cast<int>(eGOODSTYPE::GOLD)) // this window was the question
		return static_cast<void>(StartTask(Buy(size, priceIndex)));
	const std::string question = Text(IsForUnits() ? "Popup_CharSlotPlusAsk" : "Popup_ArtifactSlotPlusAsk");
	// The popup may be gone by the time the player confirms, hence the Ref. Size and price index
	// are copied, so the purchase is the one the question was about.
	const auto buy = [self = Ref<UISlotBuyPopup>(this), size, priceIndex] {
		if (self)
			self->StartTask(self->Buy(size, priceIndex));
	};
	Manager().ShowUI<UIBuyConfirmPopup>([=](UIBuyConfirmPopup& popup) { popup.SetData(question, price, buy); });
}

Task UISlotBuyPopup::Buy(int size, int priceIndex)
{
	// Held until the coroutine ends, and so across the wait for the server.
	const auto block = CommonUIManager::Instance().HoldBlock();
	const Reply reply = co_await Send_ReqUserSlotCountUp(_groupID, size, priceIndex);
	// After a failed request the popup stays open with the same choice.
	if (!reply)
		co_return;
	CloseUI();
	ShowToast(Text("OnAck_SlotUpgrade"));
}
