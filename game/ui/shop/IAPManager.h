/// In-app purchases: sells the products that cost real money.
///
/// Only the game server grants goods. A payment's receipt goes to the server, and the purchase is consumed at the store only
/// once the server has taken it. Until then it is pending: the store still lists it, and every lobby start sends it again.
#pragma once

#include "engine/scene/Singleton.h"
#include "schema/AppEnums.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class AppStore;
class DateTime;
class StoreController;
enum class ePurchaseFailure;
struct PktMsgUserProdPack;
struct Reply;
struct StoreOrder;

/// Below 19 years. The birthday reads yyyyMMdd; 0 is no minor.
bool IsMinor(uint64_t birthday, const DateTime& now);

class IAPManager : public MonoSingleton<IAPManager>
{
public:
	struct PendingItem
	{
		std::string ProductID;
		std::string Receipt;

		bool operator==(const PendingItem&) const = default;
	};

	IAPManager();
	~IAPManager() override;

	/// Before IAPInit.
	void SetStore(std::unique_ptr<AppStore> store);
	AppStore& Store() const;

	/// Asks the store for its prices and for what is still owned, without waiting. Only the first call does anything.
	void IAPInit();
	/// Sends the pending receipts one by one. A resend that runs already is joined.
	Task Send_PendingOrder();
	/// True once it is paid for and delivered; a failure has been shown. The purchase outlives whoever awaits it.
	TaskOf<bool> BuyProductID(std::string productID);
	/// The store's own text, else the table's price in dollars; "-" for an unknown product.
	std::string GetProductPrice(const std::string& productID) const;

	int GetPendingListCount() const { return static_cast<int>(GPendingList.size()); }
	bool IsSendingReceipt() const { return _sending.has_value(); }
	/// The server has delivered the receipt in flight before.
	void AlreadyPending();

	// The PC store's pending orders are kept by the game server, which names them at the login.

	void SetPendingProduct(const PktMsgUserProdPack& pack);
	/// Those that are refused stay for a later resend.
	Task Send_PendingOrderDMM();
	/// The popup for an order that the server has refused.
	void OnError_AckStorePurchaseInAppDMM(eZAVErr error) const;

	// Paying at the PC stores. This build has neither store, so these end at once and never call back.

	enum class DmmError
	{
		None,
		FailGetPoint,
		LackPoint,
		FailTokenRefresh,
	};
	/// The premium currency before and after a purchase.
	struct ResultTCash
	{
		int64_t before = 0;
		int64_t after = 0;
	};
	using Callback = std::function<void()>;

	Task TryPurchaseDmmItemAsync(std::string productID, Callback callback);
	Task ExecutePurchaseDmmItemAsync(std::string productID, Callback callback);
	Task BuyProductIDforDmm(std::string productID, Callback callback);
	void BuyProductIDforSteam(const std::string& /*productID*/, const Callback&) {}
	DmmError LastDmmError = DmmError::None;
	ResultTCash LastTCash;

	void SetCallback(Callback callBack) { _callBack = std::move(callBack); }
	/// Runs it once. It may set the next one.
	void ExecCallback();
	void ClearCallBack() { _callBack = nullptr; }

	// The events of a StoreController. Whoever brings one also starts its product fetch and confirms its orders.

	void OnPurchasePending(const StoreOrder& order);
	void OnProductsFetched(StoreController& controller) const;
	void OnPurchasesFetched(std::vector<StoreOrder> pendingOrders);
	void OnProductsFetchFailed() const;
	void OnPurchaseFailed(ePurchaseFailure reason) const;
	void OnStoreDisconnected() const;
	void OnPurchaseConfirmed() const;
	const std::vector<StoreOrder>& PendingOrders() const { return _pendingOrders; }

protected:
	void OnCreated() override;

private:
	Task FindOwnedPurchases();
	Task FetchPrices();
	Task Resend();
	Task Purchase(std::string productID, Answer<bool> isDelivered);
	Task Send_ReqStorePurchaseInapp(PendingItem item);
	bool IsLineBusy() const;
	TaskOf<bool> Deliver(PendingItem item);
	TaskOf<bool> SendReceipt(PendingItem item);
	void SetCofirmPurchase(PendingItem item);

	std::unique_ptr<AppStore> _store;
	bool _isInit = false;
	std::map<std::string, std::string> GProductlist; // prices by product
	std::vector<PendingItem> GPendingList;           // in the order of arrival
	std::vector<PendingItem> _refused;               // since the last sign-in, so not to be sent again at each lobby start
	std::vector<PendingItem> _dmmPendingList;
	std::vector<StoreOrder> _pendingOrders; // of the StoreController
	Callback _callBack;
	std::optional<PendingItem> _sending;
	TaskHandle _resend;
};
