/*
 * Sends the account requests and writes their answers into `Info().UserData`. The senders test
 * `IsOffline()` first: offline they end the request on the spot, some of them as `Unserved`, and
 * online they enqueue a message whose answer arrives later in the matching `RecvAck` function.
 * Some answers do not bring the value that was sent, and their handlers are empty or set no more
 * than a flag. For these the requester calls `KeepAccountPassword`, `ForgetAccountLink` or
 * `KeepBirthday` after success, or the local copy stays out of date.
 */
#include "game/requests/AccountRequests.h"

#include "engine/core/Codecs.h"
#include "engine/core/Log.h"
#include "game/base/DeviceId.h"
#include "game/base/FSaveData.h"
#include "game/base/Platform.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/PktMsgType.h"
#include "game/requests/Sending.h"

#include <algorithm>
#include <stdexcept>

Request Send_ReqAccountCode()
{
	if (IsOffline())
		return Request::Ended();
	return Enqueue(&PacketGlobal::ReqAccountCode);
}

void RecvAckAccountCode(const PktMsgStr& code, const PktMsgStr& password)
{
	UserData& user = Info().UserData;
	user.AccountCode = code.str_;
	user.AccountPassword = password.str_;
	// An empty password in the answer means that none has been set yet, so the flag follows from
	// the text itself.
	user.PasswordSet = !password.str_.empty();
}

Request Send_ReqAccountSetPassword(const std::string& password)
{
	if (IsOffline())
		return Request::Ended();
	return Enqueue(&PacketGlobal::ReqAccountSetPassword, { password });
}

void RecvAckAccountSetPassword()
{
	// The exchange sets the flag and yields its former value in one step, so the warning appears
	// if the flag was still false. The answer counts as success either way.
	if (!std::exchange(Info().UserData.PasswordSet, true))
		Log::Warning("The account had no password until now.");
}

/// In the form in which the server tells it.
void KeepAccountPassword(const std::string& password) { Info().UserData.AccountPassword = Md5(password); }

Request Send_ReqAccountDelete()
{
	if (IsOffline())
		return Request::Ended(eRequestEnd::Unserved);
	return Enqueue(&PacketGlobal::ReqAccountDelete);
}

void RecvAckAccountDelete(const PktMsgAccountDelete&) {}

Request Send_ReqAccountRwdTake(eAccountRwdFlag flag)
{
	if (!IsOffline())
		return Enqueue(&PacketGlobal::ReqAccountRwdTake, static_cast<uint8_t>(flag));
	// Offline the mask in the user data is the record itself, so it is changed through a reference
	// and saved at once. The flag's number serves as the index of the bit, not as a mask.
	uint64_t& taken = Info().UserData.AccountRwdFlag;
	taken = PktMsgType::DoOnBitIdx_Func(taken, static_cast<int>(flag));
	Local().SaveLocalData();
	return Request::Ended();
}

void RecvAckAccountRwdTake(const PktMsgAccountRwdAck& pkt)
{
	// The server sends the whole mask, which replaces the local one instead of being merged with
	// it.
	Info().UserData.AccountRwdFlag = pkt.userRwdFlag_;
	Info().SetPktMsgProductPack(pkt.rwd_, true);
}

Request Send_ReqLinkAccountList()
{
	if (IsOffline())
		return Request::Ended();
	return Enqueue(&PacketGlobal::ReqLinkAccountList);
}

void RecvAckLinkAccountList(const PktMsgAccountLinkList& pkt)
{
	std::vector<AccountLinkData>& links = Info().UserData.AccountLinkList;
	// The answer is the full list, so links that it no longer names have to go. An empty answer
	// leaves no links.
	links.clear();
	for (const PktMsgAccountLinkInfo& link : pkt.infos_)
		links.push_back({ link.type_, link.linkID_.str_ });
}

Request Send_ReqAddLinkAccountAuth(eAccountType type, const std::string& linkID, bool updateFlag)
{
	if (IsOffline())
		return Request::Ended();
	return Enqueue(&PacketGlobal::ReqAddLinkAccountAuth, { .linkID_ = { linkID }, .type_ = type, .updateFlag_ = updateFlag });
}

void RecvAckAddLinkAccountAuth(const PktMsgAccountLinkInfo& pkt)
{
	std::vector<AccountLinkData>& links = Info().UserData.AccountLinkList;
	// Type and ID must both match for a link to count as known, so a repeated answer adds no
	// duplicate.
	if (std::ranges::none_of(
			links, [&](const AccountLinkData& link) { return link.Type == pkt.type_ && link.LinkID == pkt.linkID_.str_; }))
		links.push_back({ pkt.type_, pkt.linkID_.str_ });
}

Request Send_ReqDelLinkAccountAuth(eAccountType type)
{
	if (IsOffline())
		return Request::Ended(eRequestEnd::Unserved);
	return Enqueue(&PacketGlobal::ReqDelLinkAccountAuth, { .vals_ = { static_cast<uint8_t>(type) } });
}

void RecvAckDelLinkAccountAuth(const PktMsgUInt8List&) {}

void ForgetAccountLink(eAccountType type)
{
	// Removes all links of the type, whatever their IDs, and does nothing if there is none.
	std::erase_if(Info().UserData.AccountLinkList, [type](const AccountLinkData& link) { return link.Type == type; });
}

Request Send_ReqGetUserInfoFromAccountLink(eAccountType type, const std::string& linkid, const std::string& password)
{
	if (IsOffline())
		return Request::Ended();
	// The device's own ID travels as `accountID_`, beside the link and password that name the
	// account sought.
	return Enqueue(&PacketGlobal::ReqGetUserInfoFromAccountLink,
		{ .linkID_ = { linkid },
			.password_ = { password },
			.accountID_ = { Platform::Inst().GetDeviceUniqueID() },
			.type_ = type });
}

void RecvAckGetUserInfoFromAccountLink(const PktMsgUserInfoFromLinkAck& pkt)
{
	// Saving 0 would make this device forget its account.
	if (pkt.uuid_ == 0)
		throw std::invalid_argument("It names no account.");
	// The check for 0 has thrown before this point, so a bad answer leaves the settings untouched.
	// `Save` comes last so that it covers both the new number and what `ForgetOldAccount` does to
	// the store.
	Info().Settings.SetValue(eSAVETYPE::User_AccountUUID, std::to_string(pkt.uuid_));
	ForgetOldAccount(Info().Settings.Store());
	Info().Settings.Save();
}

Request Send_ReqPushNotifiTokenSet(const std::string& token)
{
	if (IsOffline())
		return Request::Ended(eRequestEnd::Unserved);
	return Enqueue(&PacketGlobal::ReqPushNotifiTokenSet, { .token_ = { token } });
}

void RecvAckPushNotifiTokenSet(const PktMsgPushNotiSetToken& pkt)
{
	// The digest is enough to tell a new token from it.
	Info().Settings.Store().SetText("FCM_PUSH_TOKEN_SERVER", Sha256(pkt.token_.str_));
}

Request Send_ReqUserPlatformInfoSet(const PktMsgUserPlatformInfo::Piece& platform)
{
	if (IsOffline())
		return Request::Ended();
	return Enqueue(&PacketGlobal::ReqUserPlatformInfoSet, platform);
}

void RecvAckUserPlatformInfoSet(const PktMsgUserPlatformInfo::Piece&) {}
void KeepBirthday(uint64_t birthday) { Info().UserData.Birthday = birthday; }

void RecvAckGetUserProfile(const PktMsgUserProfileAck&) {}
