/*
 * Fills the purchase popups and carries a confirmed purchase to the server. The opener calls
 * SetData first; Renewal then draws everything from the Store row kept there and runs again after
 * each change of quantity or pick. The product popups share ShowTerms for the quantity, price,
 * limits and lock, and Buy for the purchase, which runs one at a time. Success closes the popup
 * and runs the opener's callback, while failure leaves it as it is. The package to fill also
 * collects one pick for each place and does not buy while one is missing.
 */
#include "game/ui/shop/BuyPopups.h"

#include "game/base/Formats.h"
#include "game/requests/StoreRequests.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/Store.h"
#include "game/rules/TimeTexts.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIBannerRollingUnit.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/shop/Shopping.h"

void UIBuyConfirmPopup::SetData(const std::string& desc, const RewardData& price, std::function<void()> callback)
{
	_callback = std::move(callback);
	kDescLabel->SetText(desc);
	kPriceUnit->UpdateSlot_RewardData(price);
}

void UIBuyConfirmPopup::OnClick_OkBtn()
{
	// The callback is taken out of the member before it runs, so a second click cannot run it
	// again. It runs while this popup is still open.
	Notify(std::exchange(_callback, {}));
	CloseUI();
}

// What all product popups do -----------------------------------------------------------------------------------------

/// Sold by a banner in the shop's carousel, for as long as its period lasts.
static bool IsFeatured(const StoreRow& row)
{
	return row.StoreMainType == eStoreMainType::Shop &&
		(row.StoreSubType == eStoreSubType::Shop_Special || row.StoreSubType == eStoreSubType::Shop_Recommend);
}

void ProductPopup::SetData(const StoreRow& row, std::function<void()> callBack)
{
	// Keeps the address and no copy, so the row must live as long as the popup uses it. The count
	// goes back to 1, or the last product's quantity would carry over.
	_tableData = &row;
	_callBack = std::move(callBack);
	_curCnt = 1;
}

void ProductPopup::ShowQuantity()
{
	const bool hasQuantity = kMultiBuyObj && _tableData->BuyMaxCnt > 1;
	const int most = GetMostAtOnce(GameInfo::Instance(), *_tableData);
	// The upper bound is raised to at least 1, since most may be 0 and std::clamp needs its low
	// bound not above its high one. With a count of 6, a most of 5 gives 5 and a most of 0 gives
	// 1. This comes before the return below because the price needs the count even without a
	// counter.
	_curCnt = hasQuantity ? std::clamp(_curCnt, 1, std::max(most, 1)) : 1;
	if (!kMultiBuyObj)
		return;
	kMultiBuyObj->SetActive(hasQuantity);
	kMultiBuyObj->SetRange(_curCnt, most);
	kMultiCurCntLabel->SetText("+" + ToCount(_curCnt));
}

void ProductPopup::OnClick_Count(int step)
{
	// May leave the range for a moment: a step of -1 from 1 gives 0, and Renewal reaches
	// ShowQuantity, which brings it back to 1.
	_curCnt += step;
	Renewal();
}

void ProductPopup::ShowTerms()
{
	const GameInfo& info = GameInfo::Instance();
	const StoreRow& row = *_tableData;
	// Must come first, as it may correct the count that the price is worked out from.
	ShowQuantity();
	ShowPrice(*kPriceUnit, row, _curCnt);
	if (kYesBtn)
		kYesBtn->SetEnabled(!IsOnlineOnly(info, row));
	ShowChip(kBuyLimitedLabel.Get(), GetLimitText(info, row));
	// A featured product shows how long its offer still lasts; the others show when their limit
	// resets.
	ShowChip(kResetTimeLabel.Get(), IsFeatured(row) ? GetRemainTime_TableID(info, row.CkTimeID) : GetResetText(info, row));
	if (!kLockObj)
		return;
	// Without a lock object the method has ended above, so the button stays visible even when sold
	// out. A popup with a lock must have the lock's label too.
	kLockObj->SetActive(IsSoldOut(info, row));
	kLockLabel->SetKey(GetSoldOutKey(row));
	SetActive(kYesBtn, !IsSoldOut(info, row));
}

void ProductPopup::Buy(int count, std::vector<int> picks)
{
	// A press while a purchase is still running is dropped, so a double click does not buy twice.
	if (!_buying.IsRunning())
		_buying.Start(Purchase(count, std::move(picks)));
}

// Takes the picks by value because the coroutine outlasts the call that started it.
Task ProductPopup::Purchase(int count, std::vector<int> picks)
{
	const bool isBought = co_await BuyProduct_Shop(*_tableData, count, picks);
	if (!isBought)
		co_return;
	// The popup may have been closed while the server was answering. The callback runs in either
	// case, since the product is bought.
	if (Manager().IsActiveUI(Screen()))
		CloseUI();
	Notify(_callBack);
}

FList& RewardStrip::Set(std::vector<RewardData> rewards)
{
	FList& list = *Owner().Find<FList>();
	_rewards = std::move(rewards);
	// Connected on the first call alone. The functions read the member when the list draws, so
	// later calls only exchange the rewards, and the caller has to refresh the list.
	if (!std::exchange(_isConnected, true))
		list.Connect([this] { return _rewards.size(); },
			[this](UIItemListSlot& slot, int i) { slot.UpdateSlot_RewardData(i, _rewards[static_cast<size_t>(i)]); });
	return list;
}

// One product --------------------------------------------------------------------------------------------------------

void UIItemBuyPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const StoreRow& row = *_tableData;
	const RewardData reward = GetOffer(info, row).reward;
	ShowTerms();
	kTitleLabel->SetText(GetProductName(info, row));
	// Needs the count as ShowTerms has settled it. A reward of 10 bought 3 times reads ×30; a
	// total of 1 gets no suffix. Widened before multiplying, so a large product does not overflow
	// an int.
	const int64_t total = int64_t{ reward.Value } * _curCnt;
	kDescLabel->SetText(Text("Ask_BuyItem", kTitleLabel->Text() + (total > 1 ? Format(" ×{0}", ToCount(total)) : "")));
	const ItemTbLRow* item = reward.Type == eREWARDTYPE::ITEM ? info.GameTable->FindItemTbL(reward.Index) : nullptr;
	const GoodsRow* goods = info.GameTable->FindGoods(reward.Type, reward.Index);
	const bool isFragment = reward.Type == eREWARDTYPE::UNITFRAGMENT;
	kAboutLabel->SetText(item ? GetItemDesc(info, *item)
			: isFragment      ? GetFragmentDesc(info, reward.Index)
			: goods           ? Text(goods->Desc)
							  : "");
	const bool isCounted = item || isFragment; // the bar above tells the rest
	ShowText(kOwnedLabel, isCounted ? Text("HaveCnt", ToCount(GetHaveCount(info, reward.Type, reward.Index))) : "");
	// The slot first shows the reward of a single purchase; where several are allowed, the counter
	// below replaces that with the total.
	kItemListSlot->UpdateSlot_RewardBox(reward.Type, reward.Index, reward.Value, 0, row.Icon);
	ShowTexture(kBoostTex, reward.Type == eREWARDTYPE::SCHCLUBOPTION ? GetStoreTexture(row.Icon) : "");
	if (row.BuyMaxCnt > 1)
		kItemListSlot->SetCounter(
			true, GetRewardCntStrByType(info, reward.Type, reward.Index, int64_t{ _curCnt } * reward.Value));
}

// A package ----------------------------------------------------------------------------------------------------------

void UIPackageInfoPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const StoreRow& row = *_tableData;
	kTitleLabel->SetText(GetProductName(info, row));
	SetLabel_IsNullOrEmpty(kPackageDescLabel, row.ProductDesc);
	kContentsLabel->SetKey(row.ProductType == eREWARDTYPE::RANDOM ? "Store_OneOfThese" : "Store_MainProduct_List");
	Refresh(kPackageInfoFList->Set(GetContents(info, row)));
	// Banner and icon exclude each other: with a banner the icon gets an empty name, and a
	// featured row without one falls back to its icon.
	const BannerRow* banner = IsFeatured(row) ? GetShopBannerTable(info, row) : nullptr;
	SetActive(kBannerTex, banner != nullptr);
	if (banner)
		ShowBannerPicture(*kBannerTex, *banner, eBannerResType::Store_S);
	ShowTexture(kIconTex, banner ? "" : GetStoreTexture(row.Icon));
	ShowTerms();
}

// A package to fill --------------------------------------------------------------------------------------------------

void UIPackageSelectSlot::UpdateSlot(int index, const PackageSelectData& data)
{
	kItemListSlot->SetActive(data.TableData != nullptr);
	if (data.TableData)
		kItemListSlot->UpdateSlot_RandomTable(index, *data.TableData);
	kNoneSpr->SetActive(!data.TableData);
	kPinSpr->SetActive(data.IsFixReward);
	ShowChip(kNumLabel, data.IsFixReward ? "" : std::to_string(data.Num));
}

void UIPackageSelectListSlot::UpdateSlot(int num, const RandomRow* chosen, const RandomRows& candidates, const Callback& callBack)
{
	kNumLabel->SetText(std::to_string(num));
	FillRows(kRewardList, candidates.size(), [&](UIItemListSlot& slot, size_t i) {
		const RandomRow* row = candidates[i];
		slot.UpdateSlot_RandomTable(static_cast<int>(i), *row);
		slot.SetSelect(row == chosen);
		// Captures by copy, the callback included, because a click comes long after this call has
		// returned. Clicking the chosen candidate does nothing.
		slot.SetCallBack([=](UIItemListSlot&) {
			if (row != chosen)
				callBack(num, *row);
		});
	});
}

RandomRows UIPackageSelectPopup::Candidates(int num) const
{
	RandomRows rows = GameInfo::Instance().GameTable->FindAllRandom(_tableData->ProductIndex);
	std::erase_if(rows, [num](const RandomRow* row) { return row->Prob != num; });
	return rows;
}

void UIPackageSelectPopup::OnAwake()
{
	// Both functions look up the places at drawing time, so one connection serves each package
	// shown later.
	kPackageInfoFList->Connect([this] { return _groupNumList.size(); },
		[this](UIPackageSelectListSlot& slot, int index) {
			const int num = _groupNumList[static_cast<size_t>(index)];
			slot.UpdateSlot(num, Place(num).TableData, Candidates(num), [this](int place, const RandomRow& row) {
				Place(place).TableData = &row;
				Renewal();
			});
		});
}

void UIPackageSelectPopup::InitComponent()
{
	// Starts afresh, so no pick of an earlier opening survives. Places are added from 1 upwards
	// without gaps, because Place finds number n at index n - 1.
	_selectList.clear();
	_groupNumList.clear();
	for (int num = 1; num <= _tableData->ProductValue; num++)
	{
		const RandomRows candidates = Candidates(num);
		// A single candidate leaves nothing to choose. With rows whose Prob is 1, 1 and 2, place 1
		// offers two and is listed, while place 2 is filled at once and pinned.
		const bool isFixed = candidates.size() == 1;
		_selectList.push_back({ num, isFixed, isFixed ? candidates.front() : nullptr });
		if (!isFixed)
			_groupNumList.push_back(num);
	}
	kPackageInfoFList->RefreshAllItem();
}

void UIPackageSelectPopup::Renewal()
{
	kTitleLabel->SetText(GetProductName(GameInfo::Instance(), *_tableData));
	GrowRows(kSelectSlotList, _selectList.size(),
		[this](UIPackageSelectSlot& slot, size_t i) { slot.UpdateSlot(static_cast<int>(i), _selectList[i]); });
	kSelectGrid->Reposition();
	// Fixed places do not count: of 5 places with 2 fixed and 1 picked, the text gets 1 and 3.
	const auto chosen = std::ranges::count_if(_groupNumList, [this](int num) { return Place(num).TableData != nullptr; });
	kPackageDescLabel->SetText(Text("Store_SelectPackage_Desc", chosen, std::ssize(_groupNumList)));
	// Unlike the refresh at the start, this one leaves the list where the player has scrolled to,
	// as it follows each pick.
	kPackageInfoFList->RefreshNotMoveAllItem();
	ShowTerms();
}

void UIPackageSelectPopup::OnClick_YesBtn()
{
	std::vector<int> picks;
	for (const PackageSelectData& place : _selectList)
	{
		// One empty place stops the purchase before anything is sent. The picks go out in the
		// order of the places, fixed ones included.
		if (!place.TableData)
			return ShowMessage(Text("NoticeTitle"), Text("Store_SelectPackage_Err_NotSelected"));
		picks.push_back(place.TableData->Value);
	}
	Buy(1, picks);
}
