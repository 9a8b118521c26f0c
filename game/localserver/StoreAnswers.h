/// Offline store and market.
#pragma once

#include "game/localserver/Answers.h"

struct StoreRow;

class StoreAnswers : protected Answers
{
public:
	explicit StoreAnswers(const Answers& shared) : Answers(shared) {}

	int Proc_ReqGetStoreList();
	int Proc_ReqStorePurchaseCntReset();
	/// `picks` are the Values of the Random rows that the player chose. What cannot be granted offline is refused, unpaid.
	int Proc_Purchase(const StoreRow& row, int count, std::span<const int> picks);
	int Proc_StoreSuddenOpen(int storeId);

private:
	void Pay(const StoreRow& row, int64_t price);
	void CountPurchase(const StoreRow& row, int count);
};
