/*
 * Carries out a run's steps as coroutines that work on the stage and options in
 * `GameInfo::BattleOrder` and count into `AutoBattleData`. FinishAtOnce loops over FinishOnce,
 * which starts and ends the stage by two requests, and PrepareNextBattle, which pays through
 * PayAPItems and builds the next plan. An empty optional passed between them means that the run
 * cannot go on.
 */
#include "game/ui/autobattle/RunSteps.h"

#include "game/battle/scene/flow/StageEnd.h"
#include "game/requests/ItemRequests.h"
#include "game/requests/StageRequests.h"
#include "game/rules/RepeatRules.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/lobby/profile/UIUserRankUpPopup.h"
#include "game/ui/result/BattleOutcome.h"
#include "game/ui/team/BattleLaunch.h"

TaskOf<bool> PayAPItems()
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow* stage = info.GameTable->FindStage(info.BattleOrder.SelectStageTableId);
	const std::optional<int> items = stage ? CountAPItemsNeeded(info, *stage) : std::nullopt;
	// Covers two cases. No value, from a missing stage or an impossible payment, returns false; a
	// value of 0 returns true, as there is nothing to pay.
	if (items.value_or(0) == 0)
		co_return items.has_value();
	const auto block = CommonUIManager::Instance().HoldBlock();
	const Reply used = co_await Send_ReqItemUse(FindAPItem(info)->ID, *items);
	if (used)
		GameInfo::Notes().AutoBattleData.APItemCount += *items;
	co_return static_cast<bool>(used);
}

TaskOf<std::optional<BattlePlan>> PrepareNextBattle()
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow* stage = info.GameTable->FindStage(info.BattleOrder.SelectStageTableId);
	if (!stage || !info.GetDeckData(stage->DeckID))
		co_return std::nullopt;
	// Paid before the plan is made and RestartBattle is called, so a refused payment leaves the
	// run's data as it was.
	TaskOf<bool> payment = PayAPItems();
	const bool isPaid = co_await payment;
	if (!isPaid)
		co_return std::nullopt;
	BattlePlan plan = MakeStagePlan(info, stage->ID, info.BattleOrder.SelectChallengeMissionList);
	plan.multiple = info.BattleOrder.SelectMultipleIndex;
	GameInfo::Notes().AutoBattleData.RestartBattle(info, stage->MaxNum, plan.deck);
	co_return plan;
}

bool IsDoneAtOnce(const GameInfo& info, const StageRow& stage, eBattleAutoType mode)
{
	return mode == eBattleAutoType::FULL && IsStageSkip(info, stage);
}

/// Success if the run may go on; nothing if a request was refused.
static TaskOf<std::optional<eCanStartBattle>> FinishOnce(BattlePlan plan)
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow& stage = *plan.Row();
	plan = LetOthersLearn(info, std::move(plan));
	const Reply started = co_await Send_ReqStageStart(stage.ID, plan.multiple, plan.deck, info.AutoBattleData.IsUseTicket);
	if (!started)
		co_return std::nullopt;
	// Only after the server has accepted the start, and before EndStage reports the result of that
	// battle.
	RememberBattle(GameInfo::Notes(), plan);
	const Reply ended = co_await EndStage(stage.ID, true, 0, stage.StarMaxCnt);
	if (!ended)
		co_return std::nullopt;
	GameInfo::Notes().RewardList.clear(); // the run has counted them
	// Asked last, when the finished battle is already part of the state that decides about another
	// one.
	co_return info.AutoBattleData.CheckCanStart(info);
}

static void ShowSummary(int levelBefore)
{
	FManager& screens = FManager::Instance();
	screens.ShowUI(eScreen::AutoBattleResultPopup);
	// Opened second, so it comes after the summary. Skipped if the level has not risen.
	if (const int level = GameInfo::Instance().UserData.Level; levelBefore < level)
		screens.ShowUI<UIUserRankUpPopup>([=](UIUserRankUpPopup& popup) { popup.SetData(levelBefore, level); });
}

TaskOf<bool> FinishAtOnce(BattlePlan plan)
{
	const GameInfo& info = GameInfo::Instance();
	// Read before the first request, so that a rise over several battles is reported as one step
	// from the old level to the final one.
	const int levelBefore = info.UserData.Level;
	std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock(eBlockType::Wait);
	std::optional<BattlePlan> next = std::move(plan);
	std::optional<eCanStartBattle> verdict;
	// With the verdicts Success, Success, Fail_FinishCount the loop finishes three battles and
	// prepares two.
	for (bool isFirst = true; next; isFirst = false)
	{
		TaskOf<std::optional<eCanStartBattle>> finish = FinishOnce(*next);
		verdict = co_await finish;
		// Only a refusal in the first round returns false. Later ones end the loop and still lead
		// to the summary, since earlier battles have been won and counted.
		if (!verdict && isFirst)
			co_return false;
		next.reset();
		if (verdict == eCanStartBattle::Success)
		{
			TaskOf<std::optional<BattlePlan>> preparation = PrepareNextBattle();
			next = co_await preparation;
		}
	}
	// Releases the input block by hand before the closing popups, which the player must be able to
	// use.
	block.reset();
	QueueRankUpNotices(info, levelBefore, info.UserData.Level);
	const std::string reason = verdict ? GetStopMessage(info, *verdict) : "";
	if (reason.empty())
		ShowSummary(levelBefore);
	else
		ShowMessage(Text("NoticeTitle"), reason, [levelBefore] { ShowSummary(levelBefore); });
	co_return true;
}
