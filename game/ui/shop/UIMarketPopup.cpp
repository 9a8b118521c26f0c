/*
 * Shows the stalls of the market as tabs, with the shelf of the selected one, and keeps drawn
 * offers up to date. Renewal rebuilds the tabs, shelf and buttons from GameInfo, and the connected
 * lists read `_tabList` and `_selStoreDataList` when they draw. CheckRandomMarket asks the server
 * for new offers before the page opens, on its return, on some tab changes and when RefreshTimer
 * is due. The gold stall can also be restocked for gems, through a popup that gathers the purchase
 * records anew.
 */
#include "game/ui/shop/UIMarketPopup.h"

#include "game/requests/StoreRequests.h"
#include "game/rules/Goods.h"
#include "game/rules/Notices.h"
#include "game/rules/Places.h"
#include "game/screens/Bars.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/shop/ShopSlots.h"
#include "game/ui/shop/Shopping.h"
#include "game/ui/slots/UITabListSlot.h"

using enum eStoreSubType;

// Accepts null, because both callers pass on a table row that may not have been found.
static bool IsGoldRow(const StoreRow* row)
{
	return row && row->StoreMainType == eStoreMainType::Market && row->StoreSubType == Market_Gold;
}

static const MarketSlotData* FindGoldSlot(const GameInfo& info)
{
	for (const auto& slot : info.ServerData.RandomMarketList)
		if (IsGoldRow(slot->TableData))
			return slot.get();
	return nullptr;
}

/// The gold stall's purchase records of this period.
static std::vector<const StoreData*> GetGoldPurchases(const GameInfo& info)
{
	// Records whose ResetTime has passed belong to an earlier period and must not count towards
	// the limit of resets.
	std::vector<const StoreData*> records;
	for (const auto& record : info.StoreList)
		if (IsGoldRow(info.GameTable->FindStore(record->TableID)) && record->ResetTime > GetCurrentServerTime(info))
			records.push_back(record.get());
	return records;
}

static std::vector<eStoreSubType> GetTabs(const GameInfo& info)
{
	std::vector<eStoreSubType> tabs = { Market_Gold, Market_Cash, Market_Mileage, Market_Medal, Market_School,
		Market_HonorMedal };
	// ShowReset reads the gold slot without a check, and relies on this tab being absent when
	// there is no slot.
	if (!FindGoldSlot(info))
		std::erase(tabs, Market_Gold);
	std::erase_if(tabs, [&info](eStoreSubType tab) { return !IsStallOpen(info, tab); });
	return tabs;
}

/// Renews the offers that have expired. False if the server would not.
static TaskOf<bool> CheckRandomMarket()
{
	const GameInfo& info = GameInfo::Instance();
	auto expired = info.ServerData.RandomMarketList.Items();
	// Works on a copy, so the list in GameInfo stays as it is until the server answers. An offer
	// whose ResetTime is exactly now counts as expired.
	std::erase_if(expired, [&info](const auto& slot) { return slot->ResetTime > GetCurrentServerTime(info); });
	if (expired.empty())
		co_return true;
	const Reply reply = co_await Send_ReqGetStoreList(expired);
	co_return static_cast<bool>(reply);
}

void UIMarketPopup::OnAwake()
{
	kTabFList->Connect([this] { return _tabList.size(); },
		[this](UITabListSlot& slot, int index) {
			const eStoreSubType tab = _tabList[static_cast<size_t>(index)];
			// The click keeps the tab itself and not its index, since Renewal may replace
			// `_tabList` in the meantime.
			slot.UpdateSlot_Store(static_cast<int>(eStoreMainType::Market), static_cast<int>(tab), tab == _selMarketTab,
				[this, tab](UITabListSlot&) { _tabChange.Start(OnClickTab(tab)); });
			slot.SetNotice(IsShowStallNotice(GameInfo::Instance(), tab));
		});
	kMarketFList->Connect([this] { return _selStoreDataList.size(); },
		[this](UIMarketListSlot& slot, int index) {
			slot.UpdateSlot(
				index, *_selStoreDataList[static_cast<size_t>(index)], [this](int, const StoreRow& row) { Buy(row); });
		});
}

Task UIMarketPopup::WaitShowCheck()
{
	// Runs before the page is shown; if the server refuses, the page is hidden instead of showing
	// expired offers.
	const bool isRenewed = co_await CheckRandomMarket();
	if (!isRenewed)
		Manager().HideUI(*this, false);
}

void UIMarketPopup::ReEnable()
{
	FComponent::ReEnable();
	StartRoutine(CatchUp());
}

/// The timer rests while another page covers the market, so the offers may have run out meanwhile.
Task UIMarketPopup::CatchUp()
{
	// The answer is not looked at: the page is redrawn with whatever GameInfo holds.
	co_await CheckRandomMarket();
	Renewal();
}

void UIMarketPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	_tabList = GetTabs(info);
	// The selected stall may have closed, or the gold slot may be gone, since the last draw.
	if (std::ranges::count(_tabList, _selMarketTab) == 0)
		_selMarketTab = _tabList.front();
	TopBarUnit()->ChangeTab(static_cast<int>(_selMarketTab), 0);
	_selStoreDataList = GetShelf(info, eStoreMainType::Market, _selMarketTab);
	ShowShelfHead(*kShelfTex, *kShelfLabel, eStoreMainType::Market, _selMarketTab);
	kEmptyObj->SetActive(_selStoreDataList.empty());
	kBuyAllBtn->SetActive(!GetRemainder(info, _selStoreDataList).rows.empty());
	kResetRoot->SetActive(_selMarketTab == Market_Gold);
	if (_selMarketTab == Market_Gold)
		ShowReset();
	Refresh(*kMarketFList);
	kTabFList->RefreshNotMoveAllItem();
	// The running timer is replaced only by an earlier change. If it waits for 15:00, a shelf that
	// changes at 18:00 leaves it alone, and one that changes at 12:00 restarts it.
	const DateTime next = GetNextChange(info, _selStoreDataList);
	// A fresh view drops the old timer, which belonged to another shelf.
	if (IsFromStart())
		_refresh.Cancel();
	// A redraw must not stop the timer in the moment in which it is due.
	if (next.IsSet() && (!_refresh.IsRunning() || !_nextChange.IsSet() || next < _nextChange))
		_refresh.Start(RefreshTimer(_nextChange = next));
}

void UIMarketPopup::ShowReset()
{
	const GameInfo& info = GameInfo::Instance();
	// Both values are gathered with max and |= below, so they must start afresh on each draw.
	_resetCount = 0;
	_isReset = false;
	for (const StoreData* record : GetGoldPurchases(info))
	{
		// The highest count stands for the whole stall: with 3 resets allowed and records at 1 and
		// 2, 1 is left.
		_resetCount = std::max(_resetCount, record->ResetCount);
		_isReset |= record->TypeVal > 0;
	}
	const int most = info.GameConfig.MarketClearPurchaseCnt;
	ShowChip(kTimerLabel, GetTimeToRestock(FindGoldSlot(info)->ResetTime));
	kResetLabel->SetText(Text("Market_Remain_ClearCnt", most - _resetCount, most));
}

Task UIMarketPopup::RefreshTimer(DateTime time)
{
	co_await UntilServerTime(time);
	// An open popup may be selling an offer that is about to be replaced.
	CloseBuyPopups();
	co_await CheckRandomMarket();
	// Cleared before Renewal, because this task still counts as running there, and the next timer
	// would otherwise not start if its time is later.
	_nextChange = {};
	Renewal();
}

Task UIMarketPopup::OnClickTab(eStoreSubType tab)
{
	if (tab == _selMarketTab)
		co_return;
	if (tab == Market_Gold || tab == Market_HonorMedal)
	{
		// The selection changes only after this succeeds, so a refusal leaves the player on the
		// old tab.
		const bool isRenewed = co_await CheckRandomMarket();
		if (!isRenewed)
			co_return;
	}
	_selMarketTab = tab;
	RenewalFromStart();
	PlayAnimtion("TAP_ShopPopup");
}

void UIMarketPopup::Buy(const StoreRow& row)
{
	// A second tap is ignored while a purchase runs. The callback may come after the page has
	// gone, hence the Ref.
	if (!_buying.IsRunning())
		_buying.Start(ShowShopBuyPopup(row, [market = Ref<UIMarketPopup>(this), &row] {
			if (market)
				market->StartTask(market->OnAck_BuyEnd(row));
		}));
}

Task UIMarketPopup::OnAck_BuyEnd(const StoreRow& row)
{
	// The box is opened before its contents are shown.
	if (row.StoreSubType == Market_Mileage && row.ProductType == eREWARDTYPE::RANDOM)
		co_await PlayBoxOpening();
	ShowPurchase();
}

// Counted anew at the click, since the player's goods may have changed after the last draw.
void UIMarketPopup::OnClick_BuyAll() { OfferRemainder(GetRemainder(GameInfo::Instance(), _selStoreDataList)); }

void UIMarketPopup::OnClick_ResetBtn()
{
	const GameInfo& info = GameInfo::Instance();
	// Relies on the values that ShowReset stored at the last draw of the gold stall.
	if (_resetCount >= info.GameConfig.MarketClearPurchaseCnt)
		ShowToast(Text("Market_ClearCnt_Err_Limit"));
	else if (!_isReset)
		ShowToast(Text("Market_ClearCnt_Err_NotBuy"));
	else
		Manager().ShowUI<UIMarketBuyResetPopup>();
}

void UIMarketBuyResetPopup::Renewal()
{
	const GameConfig& config = GameInfo::Instance().GameConfig;
	kDescLabel->SetText(Text("Market_ClearCnt_Msg", config.MarketClearPurchaseCnt));
	kGoodsUnit->InitGoodsUnit(static_cast<int>(eGOODSTYPE::CASH), config.MarketClearPurchaseGemValue);
}

Task UIMarketBuyResetPopup::OnClick_YesBtn()
{
	const GameInfo& info = GameInfo::Instance();
	if (!IsCheckGoods(info, eGOODSTYPE::CASH, info.GameConfig.MarketClearPurchaseGemValue, true))
		co_return;
	std::vector<int> ids;
	// Only records with something bought and resets left are sent.
	for (const StoreData* record : GetGoldPurchases(info))
		if (record->TypeVal > 0 && record->ResetCount < info.GameConfig.MarketClearPurchaseCnt)
			ids.push_back(record->TableID);
	// From here on the task uses only locals and GameInfo, so it does not need the popup any more.
	CloseUI();
	if (ids.empty())
		co_return ShowToast(Text("Market_ClearCnt_Err_NotBuy"));
	const Reply reply = co_await Send_ReqStorePurchaseCntReset(ids);
	if (reply)
		ShowToast(Text("OnAck_GetMarketList"));
}
