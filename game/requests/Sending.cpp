#include "game/requests/Sending.h"

#include "game/base/Application.h"
#include "game/base/CommonUI.h"
#include "game/requests/GameConnection.h"

bool MessageCapture::Send(std::span<const HostId>, const SendContext& context, const MessageBuffer& message)
{
	captured.context = context;
	captured.bytes = MessageBuffer(message.Bytes());
	captured.bytes.Read(captured.id);
	captured.bytes.SetPosition(0);
	return true;
}

RequestQueue& Queue() { return GameConnection::Current().Queue(); }

bool CompleteByNotice(uint16_t requestId)
{
	const uint16_t answerId = AnswerOf(requestId);
	const bool isInFlight = Queue().IsAwaited(answerId);
	Queue().RecvProtocolData(answerId, {});
	return isInFlight;
}

bool IsScene(eSceneType scene) { return Application::Instance().SceneType == scene; }

bool CanRefreshNetworkUI()
{
	return !IsScene(eSceneType::Title) && !IsScene(eSceneType::None) && !Application::Instance().IsLoadingScene();
}

void ConfirmAndMoveToTitle(const std::string& text)
{
	CommonUI::Instance().ShowSystemConfirm(text, [] { Info().MoveToTitle(); });
}

BattleResultData& BeginBattleResult(GameInfo& info, int stageId)
{
	info.BattleResultData.Init();
	info.BattleResultData.StageID = stageId;
	return info.BattleResultData;
}

void RenewalInLobby(eScreen screen)
{
	if (IsScene(eSceneType::Lobby))
		Screens().Renewal(screen);
}
