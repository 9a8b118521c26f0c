/*
 * Holds the parts shared by senders and handlers that need the connection, the screens or the
 * application, among them the capture of outgoing messages and the completion of requests by
 * notice.
 */
#include "game/requests/Sending.h"

#include "game/base/Application.h"
#include "game/ports/ScreenPort.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/LoginMessages.h"
#include "game/requests/GameConnection.h"

bool MessageCapture::Send(std::span<const HostId>, const SendContext& context, const MessageBuffer& message)
{
	captured.context = context;
	captured.bytes = MessageBuffer(message.Bytes());
	// Reading the id moves the position forward, so it is set back for the message to be read from
	// its start again.
	captured.bytes.Read(captured.id);
	captured.bytes.SetPosition(0);
	return true;
}

RequestQueue& Queue() { return GameConnection::Current().Queue(); }

bool CompleteByNotice(uint16_t requestId)
{
	const uint16_t answerId = AnswerOf(requestId);
	// Asked before RecvProtocolData, which ends the wait and would make the answer false.
	const bool isInFlight = Queue().IsAwaited(answerId);
	Queue().RecvProtocolData(answerId, {});
	return isInFlight;
}

void EndRefusedLogin()
{
	if (Queue().IsAwaited(LoginS2C::AckLoginAndUserInfo))
		GameConnection::Current().DropRequests();
}

bool IsScene(eSceneType scene) { return Application::Instance().SceneType == scene; }

void ConfirmAndMoveToTitle(const std::string& text)
{
	Screens().ShowSystemConfirm(text, [] { Info().MoveToTitle(); });
}

BattleResultData& BeginBattleResult(GameInfo& info, int stageId)
{
	info.BattleResultData.Init();
	info.BattleResultData.StageID = stageId;
	return info.BattleResultData;
}
