/*
 * Signs the player in and moves the connection from server to server. The gate's answer chooses a
 * login server, the account login loads the user, and the notice of changes that follows asks for
 * the move to the lobby. A move is only asked for here: it starts when the server grants it with
 * its own notice. The account id saved in the settings decides who logs in, and it is compared
 * with the answer to notice a change of account.
 */
#include "game/requests/LoginRequests.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/base/Application.h"
#include "game/base/DeviceId.h"
#include "game/base/FSaveData.h"
#include "game/base/Platform.h"
#include "game/ports/ScreenPort.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/BattleMessages.h"
#include "game/protocol/GateMessages.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/LoginMessages.h"
#include "game/requests/GameConnection.h"
#include "game/requests/Sending.h"
#include "game/state/ServerTime.h"

#include <charconv>
#include <stdexcept>

/// A release build ignores the test account of the configuration.
static bool UsesTestAccount()
{
#ifdef NDEBUG
	return false;
#else
	return Application::Instance().ConfigData._newworkTestUUID;
#endif
}

/// The id that this account answers to. 0 is one that the server has yet to make: it will answer to what it is told now.
static PktMsgStr DeviceID(int64_t uuid)
{
	if (UsesTestAccount())
		return { Application::Instance().ConfigData._testDeviceUniqueIdentifier };
	const std::string& present = Platform::Inst().GetDeviceUniqueID();
	// A known account looks up its own id by its number as text, with the present device id handed
	// in beside it.
	return { uuid == 0 ? present : DeviceIdOfAccount(Info().Settings.Store(), std::to_string(uuid), present) };
}

/// 0 if this device has no account yet.
static int64_t SavedUUID()
{
	const std::string saved = Info().Settings.GetValueToString(eSAVETYPE::User_AccountUUID);
	// Stays 0 when the saved text is empty, does not start with a number or is too large, because
	// from_chars then leaves the value untouched.
	int64_t uuid = 0;
	std::from_chars(saved.data(), saved.data() + saved.size(), uuid);
	return uuid;
}

/// 0 asks the server for a new account.
static int64_t AccountUUID() { return UsesTestAccount() ? Application::Instance().ConfigData._testAccountUUID : SavedUUID(); }

static PktMsgVersion ClientVersion()
{
	const Config& config = Application::Instance().ConfigData;
	PktMsgVersion version;
	version.DoSet(config._serverversionmain, config._serverversionsub);
	return version;
}

Request SvrConnect_Gate()
{
	if (IsOffline())
		return Request::Ended(Local().Proc_Gate());
	return GameConnection::Current().JoinGate();
}

void RecvAckLoginSvrList(const PktMsgServerStateInfo& pkt)
{
	GameInfo& info = Info();
	// Without a server in the list, the choice is cleared and the common data is not applied.
	if (pkt.infos_.empty())
		return GameConnection::Current().SetLoginServer(nullptr);
	info.ServerData.SetPktLoginCommonInfo(info, pkt.common_);
	// Any entry may be chosen, which spreads players over the login servers.
	GameConnection::Current().SetLoginServer(&pkt.infos_[info.Random.Range(0, static_cast<int>(pkt.infos_.size()))].info_);
}

// Offline there is no server to join, so this already logs in. Online it only joins, and the
// account login is a separate call.
Request SvrConnect_Login() { return IsOffline() ? Send_ReqAccountAuthLogin() : GameConnection::Current().JoinLogin(); }

Request Send_ReqAccountAuthLogin(bool wantsNewAccount)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_Login());
	PktMsgAuthLogin login;
	login.ver_ = ClientVersion();
	// Decided before the device id, which depends on it: a new account goes out with 0 and the
	// present id of the device.
	const int64_t uuid = wantsNewAccount ? 0 : AccountUUID();
	login.accountID_ = DeviceID(uuid);
	login.uuid_ = uuid;
	login.country_.str_ = Platform::Inst().GetRegion();
	login.lang_ = Info().Texts.Language();
	login.platform_ = ePlatformKind::ANDROID;
	return Enqueue(&PacketLogin::ReqAccountAuthLogin, login);
}

void RecvAckLoginAndUserInfo(const PktMsgDetailUser& account)
{
	// Thrown before anything has changed. Receive catches it and reports the message as broken, so
	// the old account stays whole.
	if (account.user_.uuid_ == 0)
		throw std::invalid_argument("It names no account.");
	// Whoever begins anew leaves the old account only now: until another one has come, this device leads back to it.
	const int64_t saved = SavedUUID();
	// With 7 saved, an answer for 7 only reloads it, while one for 9 removes the data of 7 first.
	// With nothing saved there is nothing to remove, yet the account still counts as another one.
	const bool isOther = saved != static_cast<int64_t>(account.user_.uuid_);
	if (saved != 0 && isOther)
		Info().RemoveAccountData(false);
	// Must follow the removal, which would otherwise hit the account that was just loaded.
	Info().SetPktMsgDetailUser(account);
	if (isOther) // the copy leads to the old one, or to none
		Info().Settings.Store().KeepCopy();
}

void RecvAckErrLoginUserBlock(const PktMsgTime& blockTime)
{
	Platform::Inst().DoLogAckErrLoginUserBlock(blockTime);
	// This message counts as a notice and ends no request by itself, so the waiting login has to
	// be ended here.
	EndRefusedLogin();
	Screens().ShowSystemConfirm(Info().Texts.GetText("Msg_Network_AccountBlock", TimeParse(blockTime.tm_).ToText()));
}

void RecvNotiUserLoginChangeData(const PktMsgUserDataChange& pkt)
{
	GameInfo& info = Info();
	// The post-login sync reads this to decide whether to ask for all achievement groups.
	info.IsNewUser = pkt.new_;
	info.SetPktMsgProductPack(pkt.product_, false);
	info.SetDepartmentData(pkt.dtmt_, true);
	info.SetAccountModData(pkt.delInfo_, true);
	// Comes last, so that the changes are in the account before the lobby is asked for.
	SvrConnect_LoginToLobby();
}

void SvrConnect_LoginToLobby() { GameConnection::Current().AskToMove(Serialize(&PacketLogin::ReqMoveToLobby)); }
void SvrConnect_LobbyToBattle() { GameConnection::Current().AskToMove(Serialize(&PacketLobby::ReqMoveToBattle)); }
void SvrConnect_BattleToLobby() { GameConnection::Current().AskToMove(Serialize(&PacketBattle::ReqMoveToLobby)); }

void RecvNotiMoveUserInSvrToSvr(const PktMsgUserServerMoveInfo& pkt)
{
	Platform::Inst().DoNotiMoveUserInSvrToSvr(pkt);
	// A grant carries the address and the key for the next server. A refusal goes to whoever asked
	// for the move, and is only logged if nobody did.
	if (pkt.err_ == eZAVErr::SUCCESS_OK)
		GameConnection::Current().MoveTo(pkt.info_, pkt.key_);
	else if (const auto error = static_cast<uint64_t>(pkt.err_); !GameConnection::Current().RefuseMove(error))
		Log::Warning("The server refused a move that nobody had asked for, with the error " + std::to_string(error) + ".");
}

void RecvAckLogOnCreditKey(const PktMsgUserServerMoveAck& pkt) { Platform::Inst().DoLogAckLogOnCreditKey(pkt); }
void RecvAckLogOut() { Platform::Inst().DoTestAckLogOut(); }

Request Send_ReqReConnectUserInfo()
{
	if (IsOffline())
		return Request::Ended(eRequestEnd::Unserved);
	const int64_t uuid = Info().UserData.UUID;
	const PktMsgReconnectUserInfoReq user{ ClientVersion(), DeviceID(uuid), static_cast<uint64_t>(uuid) };
	// Goes to the head of the queue, since requests already waiting there need a signed-in user.
	return Queue().AddFirst(Serialize(&PacketGlobal::ReqReConnectUserInfo, user));
}

void RecvAckReConnectUserInfo(const PktMsgReconnectUserInfoAck& pkt) { Info().SetPktMsgGoodsAll(pkt.nowGoods_); }
void RecvAckRefrashUserInfo(const PktMsgRefreahUserInfo& pkt) { Info().SetPktMsgGoodsAll(pkt.nowGoods_); }

void Send_ReqPing()
{
	// Sent directly, so no request waits for the reply, and AckPing is handled as a notice.
	if (!IsOffline() && Queue().IsProtocolEmpty())
		GameConnection::Current().Send(Serialize(&PacketGlobal::ReqPing));
}

// There is nothing to apply, and Receive does not count this message as a change of the account.
void RecvAckPing(const PktMsgTime&) {}
