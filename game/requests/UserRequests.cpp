/*
 * Changes the player's nickname, profile marks, login bonus and slot counts, and takes over the
 * server's answers. Each Send function either lets the offline server do the work at once and
 * returns a request that has already ended, or queues a packet. In the second case it changes no
 * game state itself: the matching RecvAck function later copies the answer into GameInfo. Code
 * that needs the new values therefore has to wait for the request.
 */
#include "game/requests/UserRequests.h"

#include "game/protocol/AccountRecords.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/ProductMessages.h"
#include "game/requests/Sending.h"
#include "game/rules/Names.h"
#include "game/state/ServerTime.h"

Request Send_ReqUserSetNick(const std::string& changeName, int selectCostIndex)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_NickNameChange(changeName, selectCostIndex));
	return Enqueue(&PacketLobby::ReqUserSetNick, { .nick_ = { changeName }, .selCost_ = static_cast<uint8_t>(selectCostIndex) });
}

void RecvAckUserSetNick(const PktMsgUserNickAck& pkt)
{
	Info().ApplyPktMsgMaterItemGoods(pkt.consume_);
	// The name comes from the answer and not from the request, so the client keeps the spelling
	// that the server sent back.
	Info().UserData.NickName = pkt.nick_.str_;
}

Request Send_ReqUserSetMark(int unitID, int userMarkID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_UserMarkChange(unitID, userMarkID));
	// Both ids travel as 16 bits, so they have to lie between 0 and 65535.
	return Enqueue(
		&PacketLobby::ReqUserSetMark, { .mark1_ = static_cast<uint16_t>(unitID), .mark2_ = static_cast<uint16_t>(userMarkID) });
}

void RecvAckUserSetMark(const PktMsgUserSetMark& pkt)
{
	GameInfo& info = Info();
	info.UserData.UserMainCharID = GetUserMarkID(info, eREWARDTYPE::UNIT, pkt.mark1_);
	info.UserData.UserMarkID = GetUserMarkID(info, eREWARDTYPE::USERMARK, pkt.mark2_);
}

void RecvAckUserSetCountryAndLangCode(const PktMsgCountryLangCode&) {}

Request Send_ReqReflashLoginBonus()
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqReflashLoginBonus());
	return Enqueue(&PacketGlobal::ReqReflashLoginBonus);
}

void RecvAckReflashLoginBonus(const PktMsgLoginBonus& pkt)
{
	GameInfo& info = Info();
	info.SetAchieveData(pkt.achv_, true);
	info.SetPktMsgTickets(pkt.goods_.tickets_);
	info.SetPktMsgGoods(pkt.goods_.goods_);
	UserData& user = info.UserData;
	user.LoginBonusRecentDate = TimeParse(pkt.lastLgnRwdTM_.tm_);
	user.LoginTotalCount = pkt.GetTotalLgnCnt();
	user.LoginContinuityCount = pkt.GetConLgnCnt();
	user.LoginBonusGroupID = pkt.GetLgnRwdID();
	user.LoginBonusGroupCnt = pkt.GetLgnRwdStep();
	info.SetPktGuerrillaLogin(pkt.gllaLoginInfo_, false);
}

Request Send_ReqUserSlotCountUp(int slotGroupID, int nextSlotCnt, int selectCostIndex)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqUserSlotCountUp(slotGroupID, nextSlotCnt, selectCostIndex));
	PktMsgUserSlotCntReq slots;
	// The packet takes a list of slot groups, and this request fills one entry. The count is the
	// total to reach, not the number of slots to add.
	slots.req_.infos_.push_back({ static_cast<uint32_t>(slotGroupID), static_cast<uint32_t>(nextSlotCnt) });
	slots.selCost_ = selectCostIndex;
	return Enqueue(&PacketProduct::ReqUserSlotCountUp, slots);
}

void RecvAckUserSlotCountUp(const PktMsgUserSlotCntAck& pkt)
{
	GameInfo& info = Info();
	info.ApplyPktMsgMaterItemGoods(pkt.consume_);
	// The answer carries both totals, so both are taken over, whichever group was bought.
	info.UserData.MaxUnitSlot = pkt.GetUnitSlotCnt();
	info.UserData.MaxArtifactSlot = pkt.GetAtftSlotCnt();
}
