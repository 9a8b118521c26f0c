/// In-app purchases: sells the products that cost real money.
///
/// Only the game server grants goods. A payment's receipt goes to the server, and the purchase is consumed at the store only
/// once the server has taken it. Until then it is pending: the store still lists it, and every lobby start sends it again.
#pragma once

#include "engine/scene/Singleton.h"
#include "game/services/AppStore.h"

#include <memory>

class DateTime;
struct PktMsgUserProdPack;
struct Reply;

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

	/// Before IAPInit.
	void SetStore(std::unique_ptr<AppStore> store) { _store = std::move(store); }
	AppStore& Store() const { return *_store; }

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

protected:
	void OnCreated() override;

private:
	Task FindOwnedPurchases();
	Task FetchPrices();
	Task Resend();
	Task Purchase(std::string productID, Answer<bool> isDelivered);
	TaskOf<bool> Deliver(PendingItem item);
	void SetCofirmPurchase(PendingItem item);

	std::unique_ptr<AppStore> _store;
	bool _isInit = false;
	AppStore::Prices GProductlist;
	std::vector<PendingItem> GPendingList; // in the order of arrival
	std::vector<PendingItem> _dmmPendingList;
	std::optional<PendingItem> _sending;
	TaskHandle _resend;
};
