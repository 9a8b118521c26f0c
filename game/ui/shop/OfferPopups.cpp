/*
 * Fills three popups: the odds of a step-up package, a surprise package with a deadline, and a
 * product proposed when tokens run short. In the two that sell, InitComponent picks the Store row
 * and hands it to ProductPopup with ShowPurchase as the callback, and Renewal draws from
 * _tableData, which is null when no row was found. The surprise popup also writes its deadline to
 * the settings store, where IsSurpriseUnseen compares it later. The odds popup needs its group
 * from SetData before Renewal looks it up.
 */
#include "game/ui/shop/OfferPopups.h"

#include "engine/core/Settings.h"
#include "game/base/FSaveData.h"
#include "game/base/Formats.h"
#include "game/rules/Pictures.h"
#include "game/rules/Rewards.h"
#include "game/rules/Store.h"
#include "game/rules/TimeTexts.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/shop/ShopSlots.h"
#include "game/ui/shop/UIShopPopup.h"

// Step-up odds -------------------------------------------------------------------------------------------------------

void UIStepUpPackInfoListSlot::UpdateSlot(int step, const std::vector<RewardInfoData>& rewards, bool isShowRate)
{
	kNameLabel->SetKey(Format("StepUPS_Reward_Name_{0}", step));
	ShowTexture(kBoxTex, GetRewardIconTexture(Format("Item_StepUPS_Reward_{0:D2}", step)));
	FillRows(kRewardList, rewards.size(),
		[&](UIItemListSlot& slot, size_t i) { slot.UpdateSlot_RewardInfo(static_cast<int>(i), rewards[i], isShowRate); });
}

void UIStepUpPackInfoPopup::OnAwake()
{
	kRateToggle->EventCallBack = [this](int, SelectEvent cause) {
		if (cause == SelectEvent::Click)
			Renewal();
		return true;
	};
}

void UIStepUpPackInfoPopup::Renewal()
{
	// The group number doubles as the ID of a Store row. That row's ProductIndex leads to the list
	// of boxes, and each box's own ProductIndex leads to the rewards inside it.
	const GameInfo& info = GameInfo::Instance();
	const StoreRow* head = info.GameTable->FindStore(_groupId);
	const RandomRows boxes = head ? info.GameTable->FindAllRandom(head->ProductIndex) : RandomRows();
	int number = 0;
	for (UIStepUpPackInfoListSlot* slot : kSlotList)
	{
		// Slots are matched by step number, not by position in the list. With boxes of Value 1 and
		// 3, the first and third slots are filled and the second is hidden.
		const auto box = std::ranges::find(boxes, ++number, &RandomRow::Value);
		slot->SetActive(box != boxes.end());
		if (box != boxes.end())
			slot->UpdateSlot(number, GetRewardInfoList(info.GameTable->FindAllRandom((*box)->ProductIndex), eREWARDTYPE::RANDOM),
				kRateToggle->State() == FToggle::ON);
	}
}

// The surprise package -----------------------------------------------------------------------------------------------

static std::string SeenKey(const GameInfo& info) { return "SeenSurprise." + std::to_string(info.UserData.UUID); }

// The store keeps one deadline per user, so a later offer with another deadline counts as unseen
// without any reset.
bool IsSurpriseUnseen(const GameInfo& info)
{
	const DateTime end = info.UserData.SuddenPackageBuyEndTime; // no two offers end at the same time
	return GetCurrentServerTime(info) < end && info.Settings.Store().GetText(SeenKey(info)) != end.ToText();
}

void UISurprisePackagePopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	// Marks the offer as seen as soon as the popup is set up, whether or not the player buys and
	// even if its row is not found.
	info.Settings.Store().SetText(SeenKey(info), info.UserData.SuddenPackageBuyEndTime.ToText());
	_tableData = info.GameTable->FindStore(info.UserData.SuddenPackageTID);
	if (_tableData)
		SetData(*_tableData, ShowPurchase);
	else
		ShowTimeOutMessage(info);
}

// Renewal starts the countdown again, which OnDeactivated cancels.
void UISurprisePackagePopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

void UISurprisePackagePopup::Renewal()
{
	if (!_tableData)
		return;
	const GameInfo& info = GameInfo::Instance();
	ShowTexture(kMainTex, GetEventTexture(_tableData->Icon));
	kTitleLabel->SetText(GetProductName(info, *_tableData));
	SetLabel_IsNullOrEmpty(kDescLabel, _tableData->ProductDesc);
	ShowRewards(kItemSlotArr, GetContents(info, *_tableData));
	ShowChip(kSaleLabel, _tableData->BeforePrice > 0 ? Text("Store_BeforePrice", ToCount(_tableData->BeforePrice)) : "");
	ShowTerms();
	_timer.Start(TimerTask());
}

Task UISurprisePackagePopup::TimerTask()
{
	const GameInfo& info = GameInfo::Instance();
	for (;;)
	{
		// Read anew on each pass, so the label follows a deadline that changes while the popup is
		// open. The loop has no end of its own and runs until the timer is cancelled.
		const DateTime end = info.UserData.SuddenPackageBuyEndTime;
		kRemainTimeLabel->SetText(GetRemainTime(info, eTimeFormatStyle::MaxSeconds, end, true));
		if (end < GetCurrentServerTime(info))
			SetActive(kYesBtn, false);
		co_await RealSeconds(1);
	}
}

void UISurprisePackagePopup::OnClick_YesBtn()
{
	const GameInfo& info = GameInfo::Instance();
	// The timer looks only once a second, so the button can still be active just after the
	// deadline; the click therefore checks the time itself.
	if (!_tableData || GetCurrentServerTime(info) > info.UserData.SuddenPackageBuyEndTime)
		return ShowTimeOutMessage(info);
	const StoreRow& row = *_tableData;
	if (IsRealMoney(row))
		return Buy(1);
	if (!IsCheckStorePayment(info, row, 1))
		return;
	// A shelf's price opens a window like this one. Here nobody has tapped a price yet.
	const std::string question = Text("Ask_BuyItem", GetProductName(info, row));
	const RewardData price(row.PurchaseType, row.PurchaseIndex, row.PurchaseValue);
	// The popup may be gone by the time the player answers, so the callback holds a Ref and tests
	// it before buying.
	const auto buy = [self = Ref(this)] {
		if (self)
			self->Buy(1);
	};
	Manager().ShowUI<UIBuyConfirmPopup>([=](UIBuyConfirmPopup& popup) { popup.SetData(question, price, buy); });
}

// Missing tokens -----------------------------------------------------------------------------------------------------

static int TokensIn(const GameInfo& info, const StoreRow& row)
{
	// Only the first reward is counted, so a token product has to list its tokens first. A product
	// without contents counts as 0.
	const std::vector<RewardData> contents = GetContents(info, row);
	return contents.empty() ? 0 : contents.front().Value;
}

// Takes the shelf in its given order without sorting. With products of 100, 500 and 1000 tokens, a
// lack of 300 proposes 500, and a lack of 5000 proposes 1000.
const StoreRow* ProposeTokens(const GameInfo& info, int64_t lack)
{
	const StoreRows products = GetShelf(info, eStoreMainType::Shop, eStoreSubType::Shop_TCash);
	for (const StoreRow* row : products)
		if (TokensIn(info, *row) >= lack)
			return row;
	return products.empty() ? nullptr : products.back();
}

void UITCashLackPopup::InitComponent()
{
	_tableData = ProposeTokens(GameInfo::Instance(), _lackValue);
	// The base class must be named here, because this class's own SetData, which takes the lack,
	// hides it.
	if (_tableData)
		ProductPopup::SetData(*_tableData, ShowPurchase);
}

void UITCashLackPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	kLackDescLabel->SetText(Text("Store_Buy_TCash_Lack", ToCount(_lackValue)));
	// Without a product the popup still tells how many tokens are missing; only the product part
	// is hidden.
	kProductObj->SetActive(_tableData != nullptr);
	if (!_tableData)
		return;
	ShowTexture(kIconTex, GetStoreTexture(_tableData->Icon));
	kNameLabel->SetText(GetProductName(info, *_tableData));
	kAmountLabel->SetText(ToCount(TokensIn(info, *_tableData), true));
	ShowTerms();
}

void UITCashLackPopup::OnClick_GoTCashShop()
{
	CloseUI();
	Manager().ShowUI<UIShopPopup>([](UIShopPopup& shop) { shop.SetData(eStoreSubType::Shop_TCash); });
}
