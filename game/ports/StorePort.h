/// In-app purchases, as the model needs them. The running game implements it, and model tests replace it.
#pragma once

#include "game/base/Singleton.h"

struct PktMsgUserProdPack;

class StorePort : public Singleton<StorePort>
{
public:
	StorePort() = default;
	virtual ~StorePort() = default;

	/// Purchases that were paid for and not delivered, as the login tells them.
	virtual void TakePendingOrders(const PktMsgUserProdPack& pack) = 0;
	/// Whether an order was paid for at the app store and has not been delivered.
	virtual bool HasPendingPurchase() const = 0;
	/// The server has delivered that order already.
	virtual void AlreadyPending() = 0;
};
