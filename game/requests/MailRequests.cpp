/*
 * Reads the mailbox in pages, takes mails, and has campaign and server mails delivered. The
 * handlers keep MailList in step with the server: they remove what it names as gone and then enter
 * what it sent. Mails that came by page are told apart from those that arrived ahead of it,
 * because the next page is asked for by the last mail read.
 */
#include "game/requests/MailRequests.h"

#include "game/base/Utility.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/MailRecords.h"
#include "game/protocol/RewardRecords.h"
#include "game/requests/Sending.h"
#include "game/state/MailData.h"

#include <set>

Request Send_ReqGetMailList(int viewCount, bool isForce)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqGetMailList());
	PktMsgMailListReq page;
	// The last match wins. With the mails 9 (ahead), 5 and 3 in the list, the next page is asked
	// for after 3.
	for (const auto& mail : Info().MailList)
		if (!mail->IsAhead)
			page.befoerUID_ = mail->MailUID;
	page.cnt_ = viewCount;
	page.reload_ = isForce;
	return Enqueue(&PacketLobby::ReqGetMailList, page);
}

void RecvAckGetMailList(const PktMsgMailListAck& pkt)
{
	for (const uint64_t uid : pkt.dels_.uids_)
		Info().MailList.Remove(uid);
	Info().SetPktMailList(pkt.mails_, true);
	// Relies on SetPktMailList having entered every mail of the page, as the result of Look is
	// used unchecked. Clearing IsAhead lets these mails mark the position for the next page.
	for (const PktMsgMail::Piece& mail : pkt.mails_.infos_)
		Info().MailList.Look(static_cast<int64_t>(mail.mailUID_))->IsAhead = false;
}

/// New mail goes to the front.
void RecvNotiAddMail(const PktMsgMail& pkt)
{
	// Must be collected before the new mails are entered, or they could not be told from the old
	// ones.
	std::set<uint64_t> held;
	for (const auto& mail : Info().MailList)
		held.insert(mail->MailUID);
	Info().SetPktMailList(pkt, true);
	// False sorts before true, so mails that were not held come first.
	Info().MailList.Sort(
		[&held](const MailData& a, const MailData& b) { return held.contains(a.MailUID) < held.contains(b.MailUID); });
}

Request Send_ReqMailTakeProduct(uint64_t mailUID, int selectIndex)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqMailTakeProduct(mailUID, selectIndex));
	return Enqueue(&PacketLobby::ReqMailTakeProduct, { .uid_ = mailUID, .val_ = static_cast<uint32_t>(selectIndex) });
}

Request Send_ReqMailTakeProductList(const std::vector<uint64_t>& mailUIDList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqMailTakeProductList(mailUIDList));
	return Enqueue(&PacketLobby::ReqMailTakeProductList, { .mailIDs_ = { mailUIDList } });
}

void RecvAckMailTakeProductList(const PktMsgMailProductTake& pkt)
{
	GameInfo& info = Info();
	// Taken mails go first, then the mails that came along are entered, then the rewards.
	for (const uint64_t uid : pkt.dels_.uids_)
		info.MailList.Remove(uid);
	info.SetPktMailList(pkt.mails_, true);
	info.SetPktMsgProductPack(pkt.product_, true);
}

Request Send_ReqGuerrillaMailReflash(const std::vector<int>& tidList)
{
	if (IsOffline())
		return Request::Ended();
	return Enqueue(&PacketLobby::ReqGuerrillaMailReflash, TIDsOf(tidList));
}

Request Send_ReqSvrRwdMailReflash()
{
	if (IsOffline())
		return Request::Ended();
	return Enqueue(&PacketGlobal::ReqSvrRwdMailReflash);
}

static void ApplyDelivery(const PktMsgMailReflashAck& pkt, std::vector<int>& delivered)
{
	Info().SetPktMailList(pkt.mails_, true);
	// The ids are remembered apart from the mails themselves. IsDue reads GllaMails, so a
	// delivered campaign mail is not asked for again even after it was taken.
	for (const uint32_t id : pkt.mailTIDs_.tids_)
		AddUnique(delivered, static_cast<int>(id));
}

void RecvAckGuerrillaMailReflash(const PktMsgMailReflashAck& pkt) { ApplyDelivery(pkt, Info().UserData.GllaMails); }
void RecvAckSvrRwdMailReflash(const PktMsgMailReflashAck& pkt) { ApplyDelivery(pkt, Info().UserData.SvrRwdMails); }
