/*
 * Decides after a battle whether the run goes on, and starts the next one. CheckCanStartAuto turns
 * the outcome into a verdict, then puts CountDown into the `_auto` slot, opens the summary, or
 * shows a stop message first. CountDown hands over to Send_AutoBattleStart, which uses items,
 * builds a new plan and requests the battle. EndRun cancels the slot, so it can break into this
 * sequence.
 */
#include "game/ui/autobattle/RepeatLoopPanel.h"

#include "game/requests/ItemRequests.h"
#include "game/rules/RepeatRules.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/team/BattleLaunch.h"

static constexpr int kCountDownSeconds = 5;

static void ShowSummary() { FManager::Instance().ShowUI(eScreen::AutoBattleResultPopup); }

void RepeatLoopPanel::SetAutoBattleUI()
{
	const GameInfo& info = GameInfo::Instance();
	const AutoBattleData& run = info.AutoBattleData;
	SetActive(run.RunAutoBattle);
	if (!run.RunAutoBattle)
		return;
	const bool goesOn = info.BattleResultData.bStageClear && run.CheckCanStart(info) == eCanStartBattle::Success;
	kAutoBattleBtn->SetEnabled(goesOn);
	kAutoBattleValueLabel->SetText(Text("AUTO_BATTLE_StraightBattleNumber", run.CurrentCount, run.AutoBattleCount));
	kAutoBattleStateLabel->SetText(
		goesOn ? Text("AUTO_BATTLE_Cnt_Doing") : Text("AUTO_BATTLE_Cnt_Stop", run.CurrentCount, run.AutoBattleCount));
	::SetActive(kAutoBattleCountDownLabel, _auto.IsRunning());
}

void RepeatLoopPanel::CheckCanStartAuto(bool stageFail)
{
	const GameInfo& info = GameInfo::Instance();
	// A failed stage outranks the other conditions: CheckCanStart is then not asked at all.
	const eCanStartBattle verdict = stageFail ? eCanStartBattle::Fail_StageFail : info.AutoBattleData.CheckCanStart(info);
	if (verdict == eCanStartBattle::Success)
		_auto.Start(CountDown());
	else if (verdict == eCanStartBattle::Fail_FinishCount)
		EndRun();
	else
		ShowMessage(Text("NoticeTitle"), GetStopMessage(info, verdict), ShowSummary);
}

void RepeatLoopPanel::EndRun()
{
	// Cancelled before the summary opens, or the countdown could still start a battle behind it. A
	// cancelled CountDown does not reach its own last lines, so the label has to be hidden here.
	_auto.Cancel();
	::SetActive(kAutoBattleCountDownLabel, false);
	ShowSummary();
}

Task RepeatLoopPanel::CountDown()
{
	::SetActive(kAutoBattleCountDownLabel, true);
	// Shows 5, 4, 3, 2, 1 with a second's wait after each, so the request goes out after about
	// five seconds.
	for (int seconds = kCountDownSeconds; seconds > 0; seconds--)
	{
		kAutoBattleCountDownLabel->SetText(Format("{0} {1}", seconds, Text("Sec")));
		co_await Seconds(1);
	}
	::SetActive(kAutoBattleCountDownLabel, false);
	const bool goesOn = co_await Send_AutoBattleStart();
	if (!goesOn)
		ShowSummary();
}

TaskOf<bool> RepeatLoopPanel::Send_AutoBattleStart()
{
	const GameInfo& info = GameInfo::Instance();
	AutoBattleData& run = GameInfo::Notes().AutoBattleData;
	const StageRow* stage = info.GameTable->FindStage(info.BattleOrder.SelectStageTableId);
	const std::optional<int> items = stage ? CountAPItemsNeeded(info, *stage) : std::nullopt;
	// Without a stage, `items` is empty and the test ends before `stage->DeckID` is read. Zero
	// items is another case: nothing to use, and the run goes on.
	if (!items || !info.GetDeckData(stage->DeckID))
		co_return false;
	const auto block = CommonUIManager::Instance().HoldBlock(); // ending the run now would waste the item
	if (*items > 0)
	{
		const Reply used = co_await Send_ReqItemUse(FindAPItem(info)->ID, *items);
		if (!used)
			co_return false;
		run.APItemCount += *items;
	}

	BattlePlan plan = MakeStagePlan(info, stage->ID, info.BattleOrder.SelectChallengeMissionList);
	plan.multiple = info.BattleOrder.SelectMultipleIndex;
	// Comes before the check, so that StartTypeChecker judges the deck as RestartBattle leaves it.
	run.RestartBattle(info, stage->MaxNum, plan.deck);
	const eBattleStartCheckType result = StartTypeChecker(info, plan);
	if (result == eBattleStartCheckType::Success_Stage || result == eBattleStartCheckType::Warning_DayBonus)
	{
		TaskOf<bool> start = SendBattleStart(std::move(plan), run.IsUseTicket);
		co_await start;
	}
	else
		StageRestartFailed(info, plan, result);
	co_return true; // a start that failed has been explained, and the button ends the run
}
