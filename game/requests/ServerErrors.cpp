// How a server refuses a request: not with an answer, but with a notice that carries an error number.
#include "game/requests/ServerErrors.h"

#include "game/base/Application.h"
#include "game/base/Platform.h"
#include "game/ports/ScreenPort.h"
#include "game/ports/StorePort.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/GlobalMessages.h"
#include "game/requests/GameConnection.h"
#include "game/requests/Sending.h"

#include <algorithm>

namespace
{
// The ways to deal with an error number. ActionOf picks one and ActOn carries it out, except for
// the errors that end the session.
enum class eErrorAction
{
	CallBackAndConfirm,
	CallBack, // the requester explains it, or it needs no words
	CallBackOrConfirm,
	Confirm,
	ToTitle, // the server has no session for the player any more
	Nothing,
	NoAccount,
	SamePassword,
	OverLimit,
	ReceiptUsed,
	SandboxReceipt,
};

// One action and the errors that lead to it. The first rule that lists an error wins, so an error
// belongs in one rule only.
struct ErrorRule
{
	eErrorAction action;
	std::vector<eZAVErr> errors;
};

/// The request that the error is about, if one was in flight.
struct Refusal
{
	std::optional<Request> request;
	uint64_t errNum;

	bool HasCallBack() const { return request && request->HasListener(); }
	// Does nothing if no request was in flight, so callers need not check. The requester gets the
	// error number as the result.
	void End(eRequestEnd end) const
	{
		if (request)
			request->End({ .end = end, .result = static_cast<int>(errNum) });
	}
	void CallBack() const { End(eRequestEnd::Refused); }
	// With nobody listening for the outcome of a purchase, the store is told in the requester's
	// place.
	void CallBackOrAlreadyPending() const { HasCallBack() ? CallBack() : StorePort::Instance().AlreadyPending(); }
	void Confirm() const { Screens().ShowSystemConfirm(GetServerErrorText(errNum)); }
};
} // namespace

static eErrorAction ActionOf(eZAVErr error)
{
	using enum eZAVErr;
	// Static, so the table is built on the first call and kept.
	static const ErrorRule kRules[] = {
		{ eErrorAction::CallBack,
			{ SVR_USER_ERR_NOT_OVER_TIME_LOGIN_BONUS, SVR_CLUB_CRE_ERR_EXIST_CLUB_NAME, SVR_CLUB_CRE_ERR_EXIST_CLUB_TAG,
				SVR_CLUB_JOIN_ERR_CANT_CANCEL_NOT_IN_CLUB_JOIN, SVR_ARENA_RVG_ERR_INVALID_TARGET } },
		{ eErrorAction::CallBackOrConfirm,
			{ SVR_DB_FUNC_ERR_ALREADY_EXIST_ACCOUNT_LINK, SVR_USER_ERR_ALREADY_DELETE_USER_INFO,
				SVR_USER_LOGIN_ERR_INVALID_ACCOUNT_TYPE, SVR_USER_LOGIN_ERR_EMPTY_ACCOUNT_ID,
				SVR_USER_LOGIN_ERR_NOT_INPUT_KEEP_ON_ID, SVR_USER_LOGIN_ERR_NOT_INPUT_KEEP_ON_PW,
				SVR_USER_LOGIN_ERR_NOT_INPUT_KEEP_ON_ACCOUNT_ID, SVR_USER_LOGIN_ERR_INVALID_KEEP_ON_KIND,
				SVR_USER_LOGIN_ERR_NOT_FIND_UUID_IN_KEEP_ON, SVR_USER_RELOGIN_ERR_ALREADY_CONNECT_USER } },
		{ eErrorAction::Confirm,
			{ SVR_DB_FUNC_ERR_ALREADY_EXIST_RELOCATE_USER, SVR_DB_FUNC_ERR_ALREADY_EXIST_ID, SVR_DB_FUNC_ERR_NOT_FIND_ID_FOR_INFO,
				SVR_DB_FUNC_ERR_ALREADY_COMPLATE_RELOCATE_USER, SVR_DB_FUNC_ERR_NOT_SAME_PASSWORD } },
		{ eErrorAction::ToTitle,
			{ SVR_SESION_ERR_NOT_EXIST, SVR_USER_ERR_USER_SHIFT_SESSION_ABOUT_RECONNECT, SVR_USER_ERR_EMPTY_USER_SHIFT_SESSION,
				SVR_STOR_INAPP_ERR_STEAM_INITTXN_FAILURE, SVR_STOR_INAPP_ERR_STEAM_FINALIZETXN_FAILURE,
				COM_ERR_FORCE_ALL_USER_KICK, COM_ERR_NOT_FIND_USER, COM_ERR_FORCE_USER_KICK } },
		{ eErrorAction::Nothing, { SVR_USER_RELOGIN_ERR_NOT_FIND_INFO } },
		{ eErrorAction::NoAccount, { SVR_COM_ERR_NOT_FIND_ACCOUNT_UUID } },
		{ eErrorAction::SamePassword, { COM_ERR_SAME_INPUT_TO_TARGET_INFO } },
		{ eErrorAction::OverLimit, { SVR_STOR_PUC_ERR_ALREADY_OVER_LIMIT_COUNT } },
		{ eErrorAction::ReceiptUsed, { SVR_STOR_INAPP_ERR_ALREADY_USE_RECEIPT_INFO } },
		{ eErrorAction::SandboxReceipt, { SVR_STOR_INAPP_ERR_NOT_USE_SENDBOX } },
	};
	for (const ErrorRule& rule : kRules)
		if (std::ranges::find(rule.errors, error) != rule.errors.end())
			return rule.action;
	// An error that no rule lists is shown and also handed to the requester, so a new number needs
	// no entry here to be noticed.
	return eErrorAction::CallBackAndConfirm;
}

// Prefers a text written for this very error: for 1234 the label is "Sys_Msg_1234". If there is
// none, the general text is used with the number filled in.
std::string GetServerErrorText(uint64_t errNum, std::string_view generalKey)
{
	const FLocalizeString& texts = Info().Texts;
	const std::string number = std::to_string(errNum);
	const std::string& own = texts.GetText_Label("Sys_Msg_" + number); // empty if missing
	return !own.empty() ? own : texts.GetText(generalKey, number);
}

/// In a step of the sign-in the player may still choose another account.
static bool EndsSession(eErrorAction action)
{
	// A missing account ends the session outside the title scene. Within it, ActOn hands the error
	// to the requester instead.
	return action == eErrorAction::ToTitle || (action == eErrorAction::NoAccount && !IsScene(eSceneType::Title));
}

static void ActOn(eErrorAction action, const Refusal& refusal)
{
	switch (action)
	{
	case eErrorAction::CallBackAndConfirm:
		refusal.Confirm(); // first, because the requester's own message may take its place
		return refusal.CallBack();
	case eErrorAction::CallBack:
	case eErrorAction::NoAccount:
		return refusal.CallBack();
	case eErrorAction::CallBackOrConfirm:
		return refusal.HasCallBack() ? refusal.CallBack() : refusal.Confirm();
	case eErrorAction::Confirm:
		return refusal.Confirm();
	// RecvNotiCommonErr gives up the connection for these errors before it would come here, so
	// nothing is left to do.
	case eErrorAction::ToTitle:
	case eErrorAction::Nothing:
		return;
	case eErrorAction::SamePassword:
		// The toast belongs to the popup in which the password was entered. If that is closed,
		// nothing is shown, and the request just ends as dropped.
		if (IsScene(eSceneType::Lobby) && Screens().IsActiveUI(eScreen::ContinueCodePopup))
			Screens().ShowSystemToast(Info().Texts.GetText("Msg_Continue_SamePassward"));
		return;
	case eErrorAction::OverLimit:
		// The limit concerns the store's flow only while a purchase is pending; otherwise a plain
		// message is enough.
		return StorePort::Instance().HasPendingPurchase() ? refusal.CallBackOrAlreadyPending() : refusal.Confirm();
	case eErrorAction::ReceiptUsed:
		return refusal.CallBackOrAlreadyPending();
	case eErrorAction::SandboxReceipt:
		refusal.Confirm();
		return refusal.CallBackOrAlreadyPending();
	}
}

void RecvNotiCommonErr(uint64_t errNum)
{
	Platform::Inst().DoLogNotiCommonErr(errNum);
	Screens().SetLockHideBlock(false);
	Screens().HideBlock();
	GameConnection& connection = GameConnection::Current();
	// A refused move is dealt with by the connection itself, and the requests in the queue are
	// left alone.
	if (connection.RefuseMove(errNum))
		return;
	const eErrorAction action = ActionOf(static_cast<eZAVErr>(errNum));
	// Admission is settled first: an error that would end a running session goes to the requester
	// while the connection is still waiting to be admitted.
	const bool isAboutAdmission = connection.AwaitsAdmission();
	if (!isAboutAdmission && EndsSession(action))
		return connection.GiveUp(GetServerErrorText(errNum), static_cast<int>(errNum));
	// Taken out of the queue before DropRequests, so that this request can still end as refused
	// with its error number instead of being dropped with the others.
	const Refusal refusal{ connection.Queue().TakeInFlight(), errNum };
	// The requester alone handles a failed admission. No message is shown here and the queue is
	// not emptied.
	if (isAboutAdmission)
		return refusal.CallBack();
	// Must precede ActOn, whose callback may queue a new request that would otherwise be dropped
	// as well.
	connection.DropRequests();
	ActOn(action, refusal);
	// If the error was not handed to the requester, it has been dealt with here, and the requester only stops waiting.
	refusal.End(eRequestEnd::Dropped);
}

void RecvNotiEmbargoWordErr(const PktMsgStr& pkt)
{
	// The requester is not told which word was refused. His request is dropped and the message
	// names the word.
	GameConnection::Current().DropRequests();
	Screens().ShowSystemConfirm(Info().Texts.GetText("Msg_Network_EmbargoWord", pkt.str_));
}

void RecvNotiCheckVersionErr(const PktMsgVersion& pkt)
{
	// Ends the waiting sign-in first, so that no time-out covers the message. The text then sets
	// the versions from the client's configuration against those in the notice.
	EndRefusedLogin();
	const Config& config = Application::Instance().ConfigData;
	Screens().ShowSystemQuit(Info().Texts.GetText(
		"OnAck_VersionErrToApp", config._serverversionmain, config._serverversionsub, pkt.verMain_, pkt.verSub_));
}
