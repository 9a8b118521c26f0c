/*
 * Sends requests to forge, fuse and use items, and applies the answers to the account. Offline, a
 * request is worked out at once by its local counterpart and returned as already ended. Online it
 * is queued as a message, and a RecvAck handler later books the result. The handlers take off what
 * was consumed before they add the products.
 */
#include "game/requests/ItemRequests.h"

#include "game/protocol/LobbyMessages.h"
#include "game/protocol/ProductMessages.h"
#include "game/protocol/RewardRecords.h"
#include "game/protocol/ShopRecords.h"
#include "game/requests/Sending.h"

#include <algorithm>

Request Send_ReqProductForge(const ForgeRow& forgeData, int charmItemID, int forgeCount, bool charmSelect)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqProductForge(&forgeData, charmItemID, forgeCount, charmSelect));
	PktMsgComProductReq forge;
	forge.tid_ = forgeData.ID;
	// The count travels beside the charm, also when there is none.
	forge.items_.infos_.push_back({ static_cast<uint32_t>(charmSelect ? charmItemID : 0), static_cast<uint16_t>(forgeCount) });
	return Enqueue(&PacketLobby::ReqProductForge, forge);
}

void RecvAckProductForge(const PktMsgComProductAck& pkt)
{
	Info().ApplyPktMsgMaterItem(pkt.consume_);
	Info().SetPktMsgProductPack(pkt.product_, true);
}

Request Send_ReqItemFusion(int makeItemID, int selectCount, int level)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqItemFusion(makeItemID, selectCount, level));
	return Enqueue(&PacketProduct::ReqItemFusion, ItemRequest(makeItemID, selectCount, level));
}

void RecvAckItemFusion(const PktMsgItemProductAck& pkt)
{
	Info().ApplyPktMsgMaterItemGoods(pkt.consume_);
	Info().SetPktMsgProductPack(pkt.product_, true);
}

Request Send_ReqItemUse(int itemTID, int count)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqItemUse(itemTID, count));
	// The 0 fills the place where Send_ReqPityRwdTake puts its selected id in the same message.
	return Enqueue(&PacketProduct::ReqItemUse, ItemRequest(itemTID, count, 0));
}

void RecvAckItemUseProduct(const PktMsgItemProductAck& pkt)
{
	GameInfo& info = Info();
	info.ApplyPktMsgMaterItemGoods(pkt.consume_);
	// Plain use and a pity claim arrive as the same answer, so the consumed items tell them apart:
	// a single one of type Pity_Material makes it a claim. An id without a table row does not
	// count.
	const bool isPityClaim = std::ranges::any_of(pkt.consume_.items_.infos_, [&](const PktMsgDelCnt::Piece& used) {
		const ItemTbLRow* item = info.GameTable->FindItemTbL(static_cast<int>(used.tid_));
		return item && static_cast<eITEMTYPE>(item->Type) == eITEMTYPE::Pity_Material;
	});
	info.SetPktMsgProductPack(pkt.product_, isPityClaim);
}
