/*
 * Plays a store from one text file: the constructor reads the payment count and the owned
 * purchases, StartPayment adds a purchase, ConsumePurchase removes one, and both write the whole
 * file anew after a change.
 */
#include "game/services/AppStore.h"

#include "engine/core/Files.h"
#include "engine/core/Format.h"

#include <sstream>

static constexpr std::string_view kFile = "store-purchases.txt";

LocalAppStore::LocalAppStore(std::string folder) : _folder(std::move(folder))
{
	std::istringstream saved(Files(_folder).Read(kFile).value_or(""));
	// Without a file this read fails, the count stays 0 and the loop below ends at once.
	saved >> _payments;
	for (StorePurchase purchase; saved >> purchase.productId >> purchase.purchaseId;)
		_owned.push_back(purchase);
}

void LocalAppStore::Save() const
{
	std::string text = std::to_string(_payments) + "\n";
	for (const StorePurchase& purchase : _owned)
		text += purchase.productId + " " + purchase.purchaseId + "\n";
	Files(_folder).Write(kFile, text);
}

TaskOf<std::vector<StorePurchase>> LocalAppStore::GetOwnedList()
{
	std::vector<StorePurchase> listed;
	if (!failsToList)
		listed = _owned;
	co_return listed;
}

TaskOf<Payment> LocalAppStore::StartPayment(std::string productId, std::string /*passThrough*/)
{
	co_await NextFrame();
	Payment payment{ paymentResult };
	if (payment.result == ePayment::Paid)
	{
		// Counted up before it is written: after four payments the receipt is "local-5".
		payment.purchase = _owned.emplace_back(productId, Format(_isTest ? "local-test-{0}" : "local-{0}", ++_payments));
		Save();
	}
	co_return payment;
}

void LocalAppStore::ConsumePurchase(const std::string& purchaseId)
{
	// The file is written only when something was really erased.
	if (!failsToConsume && std::erase_if(_owned, [&](const StorePurchase& each) { return each.purchaseId == purchaseId; }) > 0)
		Save();
}
