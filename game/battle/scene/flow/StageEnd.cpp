/*
 * Sends a stage's result to the server and, once the reply confirms a clear, logs it for the
 * analytics.
 */
#include "game/battle/scene/flow/StageEnd.h"

#include "game/requests/StageRequests.h"
#include "game/screens/FManager.h"
#include "game/services/AnalyticsManager.h"

static void LogClear(int stageId)
{
	// A first clear sends two events, one with the stage's row and one with its id; a repeat, or a
	// stage without a row, sends the second alone.
	const GameInfo& info = GameInfo::Instance();
	if (const StageRow* stage = info.GameTable->FindStage(stageId); stage && info.BattleResultData.IsFirstClear)
		AnalyticsManager::Instance().StageClearLogEvent(*stage);
	AnalyticsManager::Instance().StageClearLogEvent(stageId);
}

Request EndStage(int stageId, bool isCleared, int clearTime, int stars)
{
	const Request request = Send_ReqStageEnd(stageId, isCleared, clearTime, stars);
	if (isCleared)
		request.Then(FManager::Instance(), [stageId](const Reply& reply) {
			if (reply)
				LogClear(stageId);
		});
	return request;
}
