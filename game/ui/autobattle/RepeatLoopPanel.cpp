#include "game/ui/autobattle/RepeatLoopPanel.h"

#include "game/base/FSaveData.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/rules/BattleStart.h"
#include "game/rules/RepeatRules.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/autobattle/RunSteps.h"
#include "game/ui/common/Messages.h"
#include "game/ui/stages/StageWidgets.h"
#include "game/ui/team/BattleLaunch.h"

static constexpr int kCountDownSeconds = 2;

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
	_auto.Cancel();
	::SetActive(kAutoBattleCountDownLabel, false);
	ShowSummary();
}

Task RepeatLoopPanel::CountDown()
{
	::SetActive(kAutoBattleCountDownLabel, true);
	for (int seconds = kCountDownSeconds; seconds > 0; seconds--)
	{
		kAutoBattleCountDownLabel->SetText(Format("{0} {1}", seconds, Text("Sec")));
		co_await Seconds(1);
	}
	::SetActive(kAutoBattleCountDownLabel, false);
	const StageRow* stage = BattleManager::Find()->Stage();
	if (!stage || !MissesBonus(GameInfo::Instance(), *stage))
		co_return co_await Continue();
	const auto goOn = [self = Ref(this)] {
		if (self)
			self->_auto.Start(self->Continue());
	};
	AskAboutBonus(*stage, goOn, ShowSummary);
}

Task RepeatLoopPanel::Continue()
{
	const bool goesOn = co_await Send_AutoBattleStart();
	if (!goesOn)
		ShowSummary();
}

TaskOf<bool> RepeatLoopPanel::Send_AutoBattleStart()
{
	const GameInfo& info = GameInfo::Instance();
	const auto block = CommonUIManager::Instance().HoldBlock(); // ending the run now would waste the item
	TaskOf<std::optional<BattlePlan>> preparation = PrepareNextBattle();
	std::optional<BattlePlan> plan = co_await preparation;
	if (!plan)
		co_return false;
	const eBattleStartCheckType result = StartTypeChecker(info, *plan);
	if (result == eBattleStartCheckType::Success_Stage || result == eBattleStartCheckType::Warning_DayBonus)
	{
		const auto mode = static_cast<eBattleAutoType>(
			info.Settings.GetValueToInteger(eSAVETYPE::REPEATED_BATTLE_AUTO_MODE, static_cast<int>(eBattleAutoType::FULL)));
		TaskOf<bool> start = IsDoneAtOnce(info, *plan->Row(), mode) // this battle may have won the last star
			? FinishAtOnce(std::move(*plan))
			: SendBattleStart(std::move(*plan), info.AutoBattleData.IsUseTicket);
		co_await start;
	}
	else
		StageRestartFailed(info, *plan, result);
	co_return true; // a start that failed has been explained, and the button ends the run
}
