/*
 * Draws the shop and sees a purchase through. SetData only notes a tab and a wanted product; the
 * next Renewal settles both in ChooseProducts, then redraws the tabs and either the carousel or
 * the shelf from the lists built there. Renewal also keeps a timer for the next change in the
 * shown products, which calls Renewal again. A tap on a product opens the buy popup, whose
 * callback leads to OnAck_BuyEnd unless the product costs real money.
 */
#include "game/ui/shop/UIShopPopup.h"

#include "game/base/Application.h"
#include "game/base/FSaveData.h"
#include "game/rules/Store.h"
#include "game/services/AnalyticsManager.h"
#include "game/state/AchieveData.h"
#include "game/ui/event/GuerrillaPopups.h"
#include "game/ui/shop/ShopSlots.h"
#include "game/ui/shop/Shopping.h"
#include "game/ui/slots/UITabListSlot.h"

using enum eStoreSubType;

static bool IsCarousel(eStoreSubType tab) { return tab == Shop_Special || tab == Shop_Recommend; }

/// By its id, or else by its group. -1 for neither.
static int FindProduct(const StoreRows& rows, int storeId)
{
	// An exact id wins even if a row of that group stands earlier; a group gives its first row in
	// the list's order.
	auto found = std::ranges::find(rows, storeId, &StoreRow::ID);
	if (found == rows.end())
		found = std::ranges::find(rows, storeId, &StoreRow::UiGroup);
	return found == rows.end() ? -1 : static_cast<int>(found - rows.begin());
}

static void LogPurchase(const StoreRow& row)
{
	AnalyticsManager& analytics = AnalyticsManager::Instance();
	FSaveData& saved = FSaveData::Instance();
	analytics.LogEvent(eAnalyticsLogEvent::SHOP_BUY, "", false);
	// The saved flag lets the first-buy event go out once. With no stage saved, buying row 12
	// sends "0_12".
	if (saved.GetValueToBoolean(eSAVETYPE::Buy_CashShop, false))
		return;
	saved.SetValue(eSAVETYPE::Buy_CashShop, true);
	analytics.LogEvent(eAnalyticsLogEvent::SHOP_FIRST_BUY,
		Format("{0}_{1}", saved.GetValueToInteger(eSAVETYPE::LAST_STAGE_ID, 0), row.ID), true);
}

void UIShopPopup::OnAwake()
{
	kTabFList->Connect([this] { return _tabList.size(); },
		[this](UITabListSlot& slot, int index) {
			const eStoreSubType tab = _tabList[static_cast<size_t>(index)];
			slot.UpdateSlot_Store(static_cast<int>(eStoreMainType::Shop), static_cast<int>(tab), tab == _selShopTab,
				[this, tab](UITabListSlot&) { OnCallBack_ClickTab(tab); });
			slot.SetTimeLimit(tab == Shop_Special);
			// Looks through everything on sale, not just the shown products, so a tab that isn't
			// open can carry the dot too.
			slot.SetNotice(std::ranges::any_of(_enableTableList, [tab](const StoreRow* row) {
				return row->StoreSubType == tab && IsFree(*row) && !IsSoldOut(GameInfo::Instance(), *row);
			}));
		});
	const auto count = [this] { return _showTableList.size(); };
	const auto buy = std::bind_front(&UIShopPopup::OnCallBack_BuyProduct, this);
	kLargeFList->Connect(
		count, [=, this](UIShopLargeListSlot& slot, int i) { slot.UpdateSlot(i, *_showTableList[static_cast<size_t>(i)], buy); });
	kMonthlyFList->Connect(count,
		[=, this](UIShopMonthlyListSlot& slot, int i) { slot.UpdateSlot(i, *_showTableList[static_cast<size_t>(i)], buy); });
}

void UIShopPopup::InitData()
{
	SetData(Shop_Default);
	kDMMLawObj->SetActive(false);
	AnalyticsManager::Instance().LogEvent(eAnalyticsLogEvent::SHOP_OPEN, "", false);
}

void UIShopPopup::SetData(eStoreSubType tab, int storeId)
{
	_selShopTab = tab;
	_selStoreId = storeId;
	_selIndex = 0;
}

void UIShopPopup::ReEnable()
{
	FComponent::ReEnable();
	// Also starts the timer again that OnDeactivated cancelled.
	Renewal();
}

void UIShopPopup::ChooseProducts()
{
	const GameInfo& info = GameInfo::Instance();
	_enableTableList = GetEnableStoreTableList(
		info, info.GameTable->FindAllStore([](const StoreRow& row) { return row.StoreMainType == eStoreMainType::Shop; }));
	_tabList = { Shop_Special, Shop_Recommend, Shop_DailyPack, Shop_WeeklyPack, Shop_Monthly, Shop_Cash, Shop_Gold, Shop_TCash };
	// Offline the shelves that sell for real money would never be anything but empty.
	std::erase_if(_tabList, [&, this](eStoreSubType tab) {
		// Online, an empty Shop_Gold stays as an empty shelf, while an empty Shop_Special goes.
		return (IsCarousel(tab) || !info.NetFlag) && std::ranges::count(_enableTableList, tab, &StoreRow::StoreSubType) == 0;
	});

	// Taken once, so later redraws don't jump back to that product.
	const int wanted = std::exchange(_selStoreId, -1);
	if (const int found = FindProduct(_enableTableList, wanted); found >= 0)
		_selShopTab = _enableTableList[static_cast<size_t>(found)]->StoreSubType;
	if (std::ranges::count(_tabList, _selShopTab) == 0)
		SetData(_tabList.front());

	_showTableList = _enableTableList;
	std::erase_if(_showTableList, [this](const StoreRow* row) { return row->StoreSubType != _selShopTab; });
	// Sorted before the index is looked up, which must count in the order shown.
	if (IsCarousel(_selShopTab))
		SortByBanner(info, _showTableList);
	// A wanted product that isn't in the list gives -1 and so the first place. If 3 products are
	// left, an old index of 5 becomes 2; an empty list gives 0.
	_selIndex = std::clamp(wanted == -1 ? _selIndex : FindProduct(_showTableList, wanted), 0, std::max(Count() - 1, 0));
}

void UIShopPopup::Renewal()
{
	ChooseProducts();
	kTabFList->RefreshNotMoveAllItem();
	kFullRoot->SetActive(IsCarousel(_selShopTab));
	kShelfRoot->SetActive(!IsCarousel(_selShopTab));
	IsCarousel(_selShopTab) ? ShowCarousel() : ShowShelf();
	const DateTime next = GetNextChange(GameInfo::Instance(), _showTableList);
	// A start drops the old timer, which may belong to another tab. Otherwise a running timer
	// gives way only to an earlier time: set for 12:00, it restarts if a redraw finds 11:30 but
	// stays for 12:30, as its own Renewal will set that.
	if (IsFromStart())
		_refresh.Cancel();
	// A redraw must not stop the timer in the moment in which it is due.
	if (next.IsSet() && (!_refresh.IsRunning() || !_nextChange.IsSet() || next < _nextChange))
		_refresh.Start(RefreshTimer(_nextChange = next));
}

Task UIShopPopup::RefreshTimer(DateTime time)
{
	co_await UntilServerTime(time);
	CloseBuyPopups();
	// Unset before Renewal, which could otherwise see this task still running, find the next time
	// no earlier, and start no timer.
	_nextChange = {};
	Renewal();
}

void UIShopPopup::ShowShelf()
{
	ShowShelfHead(*kShelfTex, *kShelfLabel, eStoreMainType::Shop, _selShopTab);
	kEmptyObj->SetActive(_showTableList.empty());
	kDMMLawBtn->SetActive(Application::GetStoreType() == eInAppKind::DMM_STORE);
	FList* shown = _selShopTab == Shop_Monthly ? kMonthlyFList : kLargeFList;
	for (FList* list : { kMonthlyFList, kLargeFList })
		SetActive(list, list == shown);
	shown->View().contentPivot = shown->IsScroll() ? ePivot::Left : ePivot::Center; // few products stand in the middle
	Refresh(*shown);
	if (IsFromStart() && shown->IsScroll())
		shown->SpringSetFocus(_selIndex, 0, true);
}

// Input --------------------------------------------------------------------------------------------------------------

void UIShopPopup::OnCallBack_ClickTab(eStoreSubType tab)
{
	if (tab == _selShopTab)
		return;
	SetData(tab);
	RenewalFromStart();
	PlayAnimtion("TAP_ShopPopup");
}

void UIShopPopup::OnCallBack_BuyProduct(int index, const StoreRow& row)
{
	if (_buying.IsRunning())
		return;
	_selIndex = index;
	// The shop may be gone when the callback comes, hence the Ref. The row is held by reference:
	// it lives outside the shop's lists, which hold only pointers and may be rebuilt meanwhile.
	_buying.Start(ShowShopBuyPopup(row, [shop = Ref<UIShopPopup>(this), &row] {
		if (shop && !IsRealMoney(row)) // IAPManager has confirmed that one
			shop->StartTask(shop->OnAck_BuyEnd(row));
	}));
}

Task UIShopPopup::OnAck_BuyEnd(const StoreRow& row)
{
	if (row.StoreSubType == Shop_WeeklyPack && row.ProductType == eREWARDTYPE::ARTIFACTCREATE)
		co_await PlayBoxOpening();
	LogPurchase(row);
	const GameInfo& info = GameInfo::Instance();
	const bool isLoginBonus = row.ProductType == eREWARDTYPE::GRLLOGIN;
	if (isLoginBonus)
		GameInfo::Notes().RewardList.clear(); // its calendar shows in their place
	if (IsFree(row))
		Manager().ShowUI(eScreen::RewardGetPopup);
	else
		ShowPurchase();
	// An entry without its table row opens no calendar.
	if (const auto bonus = isLoginBonus ? info.GuerrillaLoginList.Find(row.ProductIndex) : nullptr; bonus && bonus->TableData)
		Manager().ShowUI<UIGuerrillaLoginPopup>([bonus](UIGuerrillaLoginPopup& popup) { popup.SetData(*bonus, true, {}); });
}
