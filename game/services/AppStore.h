/// The app store behind IAPManager: payments, owned purchases and localised prices.
#pragma once

#include "engine/task/Task.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

/// Paid for, and owned until it is consumed. The purchase id is the receipt.
struct StorePurchase
{
	std::string productId;
	std::string purchaseId;
	bool isConsumable = true;
};

enum class ePayment
{
	Paid,
	Cancelled, // by the player, or refused by the store
	Disconnected,
};

struct Payment
{
	ePayment result;
	StorePurchase purchase = {};
};

class AppStore
{
public:
	/// By product id, as the store writes them.
	using Prices = std::map<std::string, std::string>;

	virtual ~AppStore() = default;

	/// In test mode nobody is charged.
	virtual void SetOperationMode(bool isTest) = 0;
	/// Empty if the store fails to tell.
	virtual TaskOf<std::vector<StorePurchase>> GetOwnedList() = 0;
	virtual TaskOf<Prices> GetProductsDetails() = 0;
	virtual TaskOf<Payment> StartPayment(std::string productId, std::string passThrough) = 0;
	virtual void ConsumePurchase(const std::string& purchaseId) = 0;
};

/// An order of a store that reports through a StoreController.
struct StoreOrder
{
	std::vector<std::string> cart; // product ids
	std::string receipt;
};

enum class ePurchaseFailure
{
	Unknown, // the store gives no reason
	UserCancelled,
	PaymentDeclined,
	ProductUnavailable,
};

/// A store's purchase kit that answers by events: it calls the handlers of IAPManager. No build has one at present.
class StoreController
{
public:
	/// Answers with OnPurchasesFetched; with `processPendingOrders` also with OnPurchasePending for each.
	virtual void FetchPurchases(bool processPendingOrders) = 0;

protected:
	~StoreController() = default;
};

/// The stand-in of builds without a store. It charges nothing, and can be told to fail. Like a real one it remembers what is
/// owned when the game is killed.
class LocalAppStore : public AppStore
{
public:
	explicit LocalAppStore(std::string folder);

	ePayment paymentResult = ePayment::Paid;
	bool failsToList = false;
	bool failsToConsume = false;
	Prices prices;

	const std::vector<StorePurchase>& Owned() const { return _owned; }

	void SetOperationMode(bool isTest) override { _isTest = isTest; }
	TaskOf<std::vector<StorePurchase>> GetOwnedList() override;
	TaskOf<Prices> GetProductsDetails() override { co_return prices; }
	TaskOf<Payment> StartPayment(std::string productId, std::string passThrough) override;
	void ConsumePurchase(const std::string& purchaseId) override;

private:
	void Save() const;

	std::string _folder;
	std::vector<StorePurchase> _owned;
	int _payments = 0; // ever made, so that no receipt comes twice
	bool _isTest = false;
};
