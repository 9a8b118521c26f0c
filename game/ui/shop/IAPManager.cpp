/*
 * Takes a real-money purchase from the payment to the grant by the game server. Purchase pays at
 * the store and notes the receipt in GPendingList; Deliver waits for its turn, and SendReceipt
 * sends it and settles the outcome. What fails stays in the list, and Resend takes it through
 * Deliver again. The events of a StoreController bring receipts by a second way that joins the
 * first at SendReceipt. _sending holds the receipt in flight, and both ways wait until it is empty
 * and the request queue has drained.
 */
#include "game/ui/shop/IAPManager.h"

#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/base/Formats.h"
#include "game/base/Utility.h"
#include "game/protocol/RewardRecords.h"
#include "game/requests/GameConnection.h"
#include "game/requests/ServerErrors.h"
#include "game/requests/StoreRequests.h"
#include "game/screens/CommonUIManager.h"
#include "game/services/AppStore.h"
#include "game/ui/common/Messages.h"

bool IsMinor(uint64_t birthday, const DateTime& now)
{
	constexpr uint64_t kAdultAge = 19;
	const auto today = static_cast<uint64_t>(now.Year() * 10000 + now.Month() * 100 + now.Day());
	// Adding 190000 to a yyyyMMdd number moves it 19 years on and leaves month and day alone, so
	// the two compare as plain numbers. On the 19th birthday itself they are equal, which is no
	// longer a minor.
	return birthday != 0 && birthday + kAdultAge * 10000 > today;
}

static const StoreRow* FindProduct(std::string_view productID)
{
	// An empty ID is turned away, or it would match the first row that is not sold for real money.
	return GameInfo::Instance().GameTable->FindStore(
		[productID](const StoreRow& row) { return !productID.empty() && row.AOS_ID.View() == productID; });
}

static bool CanReachServer() { return GameInfo::Instance().NetFlag && GameConnection::Current().HasSession(); }
static bool IsQueueEmpty() { return GameConnection::Current().Queue().IsProtocolEmpty(); }
static void Toast(std::string_view key) { ShowToast(Text(key)); }

static void HideBlock() { CommonUIManager::Instance().HideBlock(); }

static void ShowPaySuccess()
{
	FManager::Instance().HideUI(eScreen::TCashLackPopup);
	Toast("Msg_Store_PaySuccess");
}

IAPManager::IAPManager() = default;

IAPManager::~IAPManager() = default;

AppStore& IAPManager::Store() const { return *_store; }

void IAPManager::SetStore(std::unique_ptr<AppStore> store) { _store = std::move(store); }

void IAPManager::OnCreated()
{
	MonoSingleton::OnCreated();
	// A payment or a resend may still be running when the scene changes.
	KeepAcrossScenes();
}

void IAPManager::IAPInit()
{
	const auto isSold = [](const StoreRow& row) { return !row.AOS_ID.empty(); };
	// The flag is set before the table is looked at, so a first call that finds nothing to sell
	// counts as well. The store must have been set by now.
	if (std::exchange(_isInit, true) || !GameInfo::Instance().GameTable->FindStore(isSold))
		return;
	_store->SetOperationMode(Application::Instance().IsQA);
	StartTask(FindOwnedPurchases());
	StartTask(FetchPrices());
}

Task IAPManager::FindOwnedPurchases()
{
	const std::vector<StorePurchase> owned = co_await _store->GetOwnedList();
	// Only a consumable with an ID and a known product can be sent. It may be in the list already
	// from a purchase in this session, hence the check for duplicates.
	for (const StorePurchase& purchase : owned)
		if (purchase.isConsumable && !purchase.purchaseId.empty() && FindProduct(purchase.productId))
			AddUnique(GPendingList, PendingItem{ purchase.productId, purchase.purchaseId });
	co_await _resend; // one that began before knows nothing of these
	co_await Send_PendingOrder();
}

Task IAPManager::FetchPrices() { GProductlist = co_await _store->GetProductsDetails(); }

std::string IAPManager::GetProductPrice(const std::string& productID) const
{
	if (const auto known = GProductlist.find(productID); known != GProductlist.end())
		return known->second;
	const StoreRow* row = FindProduct(productID);
	return row ? "$" + ToDollar(row->PurchaseValue) : "-";
}

// Buying -------------------------------------------------------------------------------------------------------------

TaskOf<bool> IAPManager::BuyProductID(std::string productID)
{
	if (!GameInfo::Instance().NetFlag)
	{
		Toast("Msg_Offline_NotForSale");
		co_return false;
	}
	// The payment runs as a task of its own and shares just this answer with the caller, so a
	// caller that goes away does not cut it off between paying and delivering.
	const Answer<bool> isDelivered;
	StartTask(Purchase(productID, isDelivered));
	co_return co_await isDelivered;
}

// Each way out has to set isDelivered, or BuyProductID would wait for good.
Task IAPManager::Purchase(std::string productID, Answer<bool> isDelivered)
{
	auto block = CommonUIManager::Instance().HoldBlock();
	TaskOf<Payment> paying = _store->StartPayment(productID, "optional_data");
	const Payment payment = co_await paying;
	block.reset(); // the request blocks by itself, and its errors have buttons
	if (payment.result != ePayment::Paid)
	{
		Toast(payment.result == ePayment::Disconnected ? "Msg_Store_PayFail" : "Msg_Store_PayCancel");
		co_return isDelivered.Set(false);
	}
	const PendingItem item{ payment.purchase.productId, payment.purchase.purchaseId };
	// Noted before it is sent: Deliver skips what is not in the list, and a receipt that fails to
	// arrive must be there for the next resend.
	GPendingList.push_back(item);
	const bool isTaken = co_await Deliver(item);
	if (isTaken)
		ShowPaySuccess();
	isDelivered.Set(isTaken);
}

bool IAPManager::IsLineBusy() const { return _sending || !IsQueueEmpty(); }

/// True if the server has granted it just now.
TaskOf<bool> IAPManager::Deliver(PendingItem item)
{
	// Looks again each frame, since another waiter may have taken the line. The list is checked
	// only afterwards, because it can change during the wait.
	while (IsLineBusy())
		co_await NextFrame();
	if (std::ranges::count(GPendingList, item) == 0) // a resend has been quicker
		co_return false;
	co_return co_await SendReceipt(item);
}

TaskOf<bool> IAPManager::SendReceipt(PendingItem item)
{
	// Offline or without a session the item simply stays pending, and no message is shown.
	if (!CanReachServer())
		co_return false;
	// Set for the whole request: it keeps other receipts back and tells AlreadyPending which one
	// is meant.
	_sending = item;
	const Reply reply = co_await Send_ReqStorePurchaseInApp(item.ProductID, item.Receipt);
	_sending.reset();

	// Whatever else went wrong, the player has paid and has got nothing: the purchase stays.
	const auto error = static_cast<eZAVErr>(reply.result);
	// A receipt that the server has used before is consumed too, or the store would go on listing
	// it. It still counts as not delivered, since nothing was granted this time.
	if (reply || error == eZAVErr::SVR_STOR_INAPP_ERR_ALREADY_USE_RECEIPT_INFO)
		SetCofirmPurchase(item);
	else if (error == eZAVErr::SVR_STOR_PUC_ERR_ALREADY_OVER_LIMIT_COUNT)
		CommonUIManager::Instance().ShowSystemConfirm(Text("Msg_Store_NotDelivered"));
	// Only an answer that refuses puts the item here. After a lost connection it stays open to the
	// next resend.
	if (reply.end == eRequestEnd::Refused)
		AddUnique(_refused, item);
	if (!reply)
		co_return false;
	GameInfo::Notes().RewardList.clear(); // no popup shows them
	co_return true;
}

void IAPManager::SetCofirmPurchase(PendingItem item)
{
	// Consumes only what was still in the list, so a second call for the same receipt does
	// nothing. The item comes by value, as erasing or resetting could otherwise destroy what it
	// refers to.
	if (std::erase(GPendingList, item) > 0)
		_store->ConsumePurchase(item.Receipt);
}

void IAPManager::AlreadyPending()
{
	// Works only while the request is in flight. When SendReceipt then settles the same item, it
	// finds it gone and does not consume it twice.
	if (_sending)
		SetCofirmPurchase(*_sending);
}

// Resending ----------------------------------------------------------------------------------------------------------

Task IAPManager::Send_PendingOrder()
{
	if (!_resend.IsRunning())
		_resend = StartTask(Resend());
	// Waits on a copy of the handle, since the member may be given a newer resend meanwhile.
	const TaskHandle running = _resend;
	co_await running;
}

Task IAPManager::Resend()
{
	// Works on a copy because Deliver removes items from the list during the loop. Purchases that
	// arrive later are not part of this run.
	std::vector<PendingItem> items = GPendingList;
	std::erase_if(items, [this](const PendingItem& item) { return std::ranges::count(_refused, item) > 0; });
	for (const PendingItem& item : items)
		co_await Deliver(item);
	_pendingOrders.clear(); // the controller's next fetch names those that are still open
	if (Application::GetStoreType() == eInAppKind::DMM_STORE)
		co_await Send_PendingOrderDMM();
}

void IAPManager::SetPendingProduct(const PktMsgUserProdPack& pack)
{
	// The server's new list replaces the old one, and refused receipts get another chance.
	_refused.clear();
	_dmmPendingList.clear();
	for (const PktMsgStoreInfoPack& store : pack.store_)
		for (const auto& order : store.inAppState_.infos_)
			if (!order.paymentID_.str_.empty() && !order.storeItemID_.str_.empty())
				_dmmPendingList.push_back({ order.storeItemID_.str_, order.paymentID_.str_ });
}

Task IAPManager::Send_PendingOrderDMM()
{
	// A copy again, as each success is erased from the member while the loop runs.
	const std::vector<PendingItem> orders = _dmmPendingList;
	for (const PendingItem& order : orders)
	{
		while (!IsQueueEmpty())
			co_await NextFrame();
		const Reply reply = co_await Send_ReqStorePurchaseInAppDMM(order.ProductID, order.Receipt);
		if (reply)
			std::erase(_dmmPendingList, order);
	}
}

// The PC stores ------------------------------------------------------------------------------------------------------

void IAPManager::OnError_AckStorePurchaseInAppDMM(eZAVErr error) const
{
	const GameInfo& info = GameInfo::Instance();
	// A text made for this very error goes first; the general server text is the fallback.
	const std::string own = info.Texts.GetText_Label("Sys_Msg_" + EnumText(error)); // empty if missing
	ShowMessage(Text("NoticeTitle"), !own.empty() ? own : GetServerErrorText(static_cast<uint64_t>(error)));
}

void IAPManager::ExecCallback()
{
	// Emptied before the call, so a callback that sets the next one does not have it wiped
	// afterwards.
	if (const Callback callBack = std::exchange(_callBack, nullptr))
		callBack();
}

// A store controller's events ----------------------------------------------------------------------------------------

void IAPManager::OnPurchasePending(const StoreOrder& order)
{
	// The first product of the cart is read below, which needs one to be there.
	if (order.cart.empty())
		return Log::Error("The store reports an order without a product");
	_pendingOrders.push_back(order);
	StartTask(Send_ReqStorePurchaseInapp({ order.cart.front(), order.receipt }));
}

// Does not use Deliver, which would skip the item: a controller's order is not put in
// GPendingList. For the same reason SendReceipt does not consume it at the AppStore, and the order
// is left to the controller to confirm.
Task IAPManager::Send_ReqStorePurchaseInapp(PendingItem item)
{
	while (IsLineBusy())
		co_await NextFrame();
	const bool isTaken = co_await SendReceipt(item);
	// Comes off whether or not the server took the receipt, so a failure does not leave the screen
	// blocked.
	HideBlock();
	if (isTaken)
		ShowPaySuccess();
}

void IAPManager::OnProductsFetched(StoreController& controller) const
{
	HideBlock();
	// Asked only once the products are known; the answer comes back through OnPurchasesFetched.
	controller.FetchPurchases(false);
}

void IAPManager::OnPurchasesFetched(std::vector<StoreOrder> pendingOrders)
{
	HideBlock();
	// Replaces the whole list, so orders closed since the last fetch drop out.
	_pendingOrders = std::move(pendingOrders);
}

void IAPManager::OnProductsFetchFailed() const { HideBlock(); }

void IAPManager::OnPurchaseFailed(ePurchaseFailure reason) const
{
	HideBlock();
	// An unknown reason ends without a message; the others read as a cancelled payment.
	if (reason != ePurchaseFailure::Unknown)
		Toast("Msg_Store_PayCancel");
}

void IAPManager::OnStoreDisconnected() const
{
	HideBlock();
	Toast("Msg_Store_PayFail");
}

void IAPManager::OnPurchaseConfirmed() const { HideBlock(); }

// An empty coroutine still gives the caller a Task to await, which ends without touching the
// callback.
Task IAPManager::TryPurchaseDmmItemAsync(std::string, Callback) { co_return; }
Task IAPManager::ExecutePurchaseDmmItemAsync(std::string, Callback) { co_return; }
Task IAPManager::BuyProductIDforDmm(std::string, Callback) { co_return; }
