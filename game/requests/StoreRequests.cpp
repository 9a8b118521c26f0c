/*
 * Sends purchases and other store requests, and books what the answers say was paid, gained and
 * sold. Offline, the local procedures stand in for the server, except for receipts, which are
 * refused as unserved. Receipts of both app stores go through SendReceipt, which finds the Store
 * row by product id before it builds the order. The in-app answer is applied by the same code as
 * that of an ordinary purchase.
 */
#include "game/requests/StoreRequests.h"

#include "engine/core/Log.h"
#include "game/ports/ScreenPort.h"
#include "game/protocol/ProductMessages.h"
#include "game/protocol/ShopRecords.h"
#include "game/requests/Sending.h"
#include "game/state/ServerTime.h"

Request Send_ReqGetStoreList(const std::vector<std::shared_ptr<const MarketSlotData>>& targetList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqGetStoreList());
	PktMsgGetStoreListReq held;
	// Each slot is named together with the reset time that the client holds for it.
	for (const auto& slot : targetList)
		held.rndSlots_.infos_.push_back({ static_cast<uint64_t>(slot->TableID), ConvertDateTime(slot->ResetTime) });
	return Enqueue(&PacketProduct::ReqGetStoreList, held);
}

void RecvAckGetStoreList(const PktMsgGetStoreListAck& pkt) { Info().ServerData.SetPktRndSlot(Info(), pkt.rndSlots_, true); }

Request Send_ReqStorePurchaseCntReset(const std::vector<int>& resetList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqStorePurchaseCntReset());
	return Enqueue(&PacketProduct::ReqStorePurchaseCntReset, { .ids_ = TIDsOf(resetList) });
}

void RecvAckStorePurchaseCntReset(const PktMsgPurchaseResetAck& pkt)
{
	Info().ApplyPktMsgMaterItemGoods(pkt.consume_);
	Info().SetPktStoreList(pkt.sales_, true);
}

Request ReqStoreSuddenOpen(int storeID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_StoreSuddenOpen(storeID));
	return Enqueue(&PacketProduct::ReqStoreSuddenOpen, storeID);
}

void RecvAckStoreSuddenOpen(const PktMsgUserStoreSudden& pkt) { Info().UserData.SetPktMsgSuddenPackage(pkt); }

// The type is `auto` because the market slot and the Store row each bring a type field of their
// own; both are cast to the reward type of the wire.
static PktMsgProductOne ProductOf(auto type, int index, int value)
{
	return { .idx_ = static_cast<uint32_t>(index), .val_ = static_cast<uint32_t>(value), .tp_ = static_cast<eREWARDTYPE>(type) };
}

Request Send_ReqStorePurchase(const StoreRow& storeTable, int cnt, const std::vector<int>& selIDList)
{
	if (IsOffline())
	{
		const int result = Local().Proc_Purchase(storeTable, cnt, selIDList);
		// Any local failure shows the same toast, whatever its code. The code itself still reaches
		// the requester through the ended request.
		if (result != LocalResult::kSuccess)
			Screens().ShowToast(Info().Texts.GetText("Msg_Offline_NotForSale"));
		return Request::Ended(result);
	}
	PktMsgStorePurchaseReq purchase;
	purchase.storeID_ = storeTable.ID;
	// The caller has to keep the count within kMostAtOnce, as it is not limited here.
	purchase.cnt_ = cnt;
	purchase.pickList_ = TIDsOf(selIDList);
	// What the player saw there, in case the market has changed since.
	if (const MarketSlotData* slot = Info().ServerData.RandomMarketList.Look(storeTable.ID))
		purchase.info_ = ProductOf(slot->RewardType, slot->RewardIndex, slot->RewardValue);
	return Enqueue(&PacketProduct::ReqStorePurchase, purchase);
}

// `send` is the message to queue and `store` the kind written into the order; the two must belong
// to the same app store.
static Request SendReceipt(void (PacketProduct::*send)(const PktMsgStorePurchaseInAppReq&), eInAppKind store,
	const std::string& productID, const std::string& receipt)
{
	if (IsOffline())
		return Request::Ended(eRequestEnd::Unserved);
	const StoreRow* row =
		Info().GameTable->FindStore([&](const StoreRow& each) { return std::string_view(each.AOS_ID) == productID; });
	// An empty id is refused even when a row was found, because it would match the first row whose
	// AOS_ID is empty, and the receipt would be booked for the wrong product.
	if (!row || productID.empty())
	{
		Log::Error("No Store row has the product id \"" + productID + "\".");
		return Request::Ended(LocalResult::kMissing);
	}
	PktMsgStorePurchaseInAppReq order;
	order.receipt_.str_ = receipt;
	order.inappKind_ = store;
	order.req_.storeID_ = row->ID;
	// One receipt stands for one product, and its description is read from the table row instead
	// of being taken from the caller.
	order.req_.cnt_ = 1;
	order.req_.info_ = ProductOf(row->ProductType, row->ProductIndex, row->ProductValue);
	return Enqueue(send, order);
}

Request Send_ReqStorePurchaseInApp(const std::string& productID, const std::string& receipt)
{
	return SendReceipt(&PacketProduct::ReqStorePurchaseInApp, eInAppKind::GALAXY_STORE, productID, receipt);
}

Request Send_ReqStorePurchaseInAppDMM(const std::string& productID, const std::string& receipt)
{
	return SendReceipt(&PacketProduct::ReqStorePurchaseInAppDMM, eInAppKind::DMM_STORE, productID, receipt);
}

void RecvAckStorePurchase(const PktMsgStorePurchase& pkt)
{
	GameInfo& info = Info();
	info.ApplyPktMsgMaterItem(pkt.consume_);
	info.SetPktMsgProductPack(pkt.products_, true);
	info.SetPktStoreList(pkt.sales_, true);
	// An id of 0 means that the purchase brought no surprise package, so the one in the user data
	// is left as it is.
	if (pkt.sudden_.tid_ != 0)
		info.UserData.SetPktMsgSuddenPackage(pkt.sudden_);
}

void RecvAckStorePurchaseInApp(const PktMsgStorePurchase& pkt) { RecvAckStorePurchase(pkt); }
