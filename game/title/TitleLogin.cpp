/*
 * Joins the servers, signs the player in and leaves the title for the lobby or the tutorial
 * battle. One slot, _running, holds the login, so starting a task there ends the one before.
 * Online, Run sends its requests and then only waits, until Finish puts EnterGame in its place;
 * offline it goes on to EnterGame itself. A refused login ends in Refuse, which makes the title
 * touchable again.
 */
#include "game/title/TitleLogin.h"

#include "game/core/AppMgr.h"
#include "game/requests/AccountRequests.h"
#include "game/requests/LoginRequests.h"
#include "game/requests/ProgressRequests.h"
#include "game/requests/ServerErrors.h"
#include "game/rules/UnLock.h"
#include "game/screens/CommonUIManager.h"
#include "game/services/AnalyticsManager.h"
#include "game/title/TitleUIManager.h"
#include "game/ui/lobby/ContentNews.h"
#include "game/ui/lobby/LobbyPreload.h"

/// From the accepted login to the complete account. Each request on the way has its own time-out, but the server's notice
/// that starts them has none.
static constexpr float kLongestSync = 60;

// Connection ---------------------------------------------------------------------------------------------------------

TaskOf<Reply> ConnectServer()
{
	GameInfo::Mutable().DoInitGame(AppMgr::Instance().ConfigData._network);
	// The login server is tried only after the gate has answered well; a failure at the gate goes
	// back to the caller as it is.
	const Reply gate = co_await SvrConnect_Gate();
	if (!gate)
		co_return gate;
	co_return co_await SvrConnect_Login();
}

Task TitleLogin::ShowAccounts()
{
	// A standing connection is kept, since ConnectServer would run DoInitGame again.
	if (const GameInfo& info = GameInfo::Instance(); !info.NetFlag || !info.IsConnect)
	{
		// Lives only in this scope, so the block is gone before the popup opens.
		const auto block = CommonUIManager::Instance().HoldBlock(eBlockType::Wait);
		const Reply connected = co_await ConnectServer();
		if (!connected)
			co_return;
	}
	_title.ShowUI(eScreen::AccountCodePopup);
}

// Login --------------------------------------------------------------------------------------------------------------

void TitleLogin::Start(std::optional<AccountLink> link)
{
	_title.Popup().ShowTouchToLoading();
	_running.Start(Run(std::move(link), false));
}

void TitleLogin::StartAnew()
{
	_title.Popup().ShowTouchToLoading();
	_running.Start(Run({}, true));
}

Task TitleLogin::Run(std::optional<AccountLink> link, bool wantsNewAccount)
{
	const auto block = CommonUIManager::Instance().HoldBlock();
	// Has to count as a success while it is fresh: without a link the first request is left out,
	// and the login must still be sent.
	Reply reply;
	if (link)
		reply = co_await Send_ReqGetUserInfoFromAccountLink(link->type, link->linkId, link->password);
	if (reply)
		reply = co_await Send_ReqAccountAuthLogin(wantsNewAccount);
	if (!reply)
		co_return Refuse(reply);
	// Offline no notice from a server will come, so nothing would call Finish.
	if (!GameInfo::Instance().NetFlag)
		co_return co_await EnterGame();
	co_await RealSeconds(kLongestSync); // Finish replaces this task
	CommonUIManager::Instance().ShowSystemConfirm(Text("Msg_Network_TimeOut"), [] { GameInfo::Mutable().MoveToTitle(); });
}

// Both ends belong to it: 110047 is unknown, 110048 is not.
static bool IsUnknownAccount(int result) { return result >= 110041 && result <= 110047; }

/// Only another account helps then. After anything else the next touch may succeed, and a guest who takes a new account
/// instead has lost his own.
static bool IsAccountGone(int result)
{
	const auto error = static_cast<eZAVErr>(result);
	return IsUnknownAccount(result) || error == eZAVErr::SVR_USER_ERR_ALREADY_DELETE_USER_INFO ||
		error == eZAVErr::SVR_COM_ERR_NOT_FIND_ACCOUNT_UUID;
}

std::string LoginErrorText(int result)
{
	// A deleted or missing account is gone too, but keeps the server's own text.
	return IsUnknownAccount(result) ? Text("Msg_Not_Detecting_Account") : GetServerErrorText(static_cast<uint64_t>(result));
}

void TitleLogin::Refuse(const Reply& reply)
{
	// Comes before the test, so that the title takes touches again after every kind of failure.
	_title.Ready_StartToTouch();
	if (reply.end != eRequestEnd::Refused) // the request has told the player
		return;
	const bool isGone = IsAccountGone(reply.result);
	const std::string why = LoginErrorText(reply.result);
	const std::string text = isGone ? why : Text("Msg_Login_TryAgain", why);
	// The title may have ended by the time the player confirms, hence the Ref and its test.
	CommonUIManager::Instance().ShowSystemConfirm(text, [title = Ref<TitleUIManager>(&_title), isGone] {
		if (title && isGone)
			title->ShowUI(eScreen::AccountCodePopup);
	});
}

Task TitleLogin::EnterGame()
{
	// A block of its own, because the one in Run goes when Finish replaces that task.
	const auto block = CommonUIManager::Instance().HoldBlock();
	const GameInfo& info = GameInfo::Instance();
	AnalyticsManager::Instance().LogEvent(eAnalyticsLogEvent::LOADING_01_START, "", true);
	if (IsTutorial(info) && info.UserData.TutorialStep == eTutorialStep::Start)
	{
		const Reply begun = co_await Send_ReqSetTutorialVal(eTutorialStep::Battle_10001);
		if (!begun) // a new title, because the connection is past the login server
			co_return CommonUIManager::Instance().ShowSystemConfirm(
				Text("Msg_Network_Unstable"), [] { GameInfo::Mutable().MoveToTitle(); });
	}
	// A player who was at Start reaches the battle only if the request has moved the step in
	// GameInfo by now; info is a reference, so the change shows here.
	if (!IsTutorial(info) || info.UserData.TutorialStep != eTutorialStep::Battle_10001)
	{
		QueueMissedContents(info);
		AppMgr::Instance().StartTask(PreloadLobby());
		co_return AppMgr::Instance().LoadScene(eSceneType::Lobby);
	}
	GameInfo::Notes().BattleOrder = { .BattleType = eBattleType::QUEST_TUTORIAL, .SelectStageTableId = 1 };
	AppMgr::Instance().LoadScene(eSceneType::Stage);
}
