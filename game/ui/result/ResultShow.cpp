// What the result screen plays: experience that counts up, rewards that appear one by one, and the buttons at the end.
#include "game/ui/result/UIBattleResultPopup.h"

#include "game/base/UISounds.h"
#include "game/rules/Levels.h"
#include "game/ui/lobby/profile/UIUserRankUpPopup.h"
#include "game/ui/result/UIGuideStageFailedPopup.h"

using enum eBattleType;

static constexpr int kResultSound = 21, kStarSound = 69, kUserExpSound = 71, kButtonsSound = 75;
static constexpr float kUserExpSeconds = 1, kUnitExpSeconds = 1.5f, kBreath = 0.1f;

// The account's experience ------------------------------------------------------------------------------------------------

void ResultUserExpPanel::Show(const ExpData& gain, int level, int exp)
{
	const GameInfo& info = GameInfo::Instance();
	const bool isMax = level >= info.GameConfig.AccountMaxLevel;
	kUserLevelLabel->SetText(Text("RankNow", level));
	kUserLevelUpObj->SetActive(level > gain.BeforeLv);
	kUserExpUpGauge->SetFillAmount(isMax ? 1 : GetAccountLevelExpGauge(info, level, exp));
	// This gauge holds the experience from before the gain. After a level-up that amount lies
	// below the start of the new level, so the gauge is empty and the whole bar counts as new.
	kUserExpGauge->SetFillAmount(isMax ? 1 : level > gain.BeforeLv ? 0 : GetAccountLevelExpGauge(info, level, gain.BeforeExp));
	kUserGetExpLabel->SetText(isMax ? Text("ArtifactsCreate_BtnCntMax") : ToCount(exp - gain.BeforeExp, true));
}

void ResultUserExpPanel::ShowBefore(const ExpData& gain)
{
	Show(gain, gain.BeforeLv, gain.BeforeExp);
	// Show has just written a gain of 0, which is wiped until the count begins. At the maximum
	// level the label holds the text for the limit instead, and that stays.
	if (gain.BeforeLv < GameInfo::Instance().GameConfig.AccountMaxLevel)
		kUserGetExpLabel->SetText("");
}

// Both parameters are taken by value because the coroutine goes on using them after it has been
// suspended. The skip is polled once a frame, and a count that is skipped still reaches the final
// Show.
Task ResultUserExpPanel::CountUp(ExpData gain, std::function<bool()> isSkipped)
{
	const GameInfo& info = GameInfo::Instance();
	if (gain.BeforeExp < gain.AfterExp)
		UISounds::Instance().PlayUISnd(kUserExpSound);
	for (float elapsed = 0; elapsed < kUserExpSeconds && !isSkipped(); elapsed += GetWorld().FrameTime())
	{
		// Linear in time: from 100 to 300, a quarter of a second into the one second gives 100 +
		// 0.25 * 200 = 150.
		const int exp =
			gain.BeforeExp + TruncateToInt(elapsed / kUserExpSeconds * static_cast<float>(gain.AfterExp - gain.BeforeExp));
		// The level is looked up from the counted experience, then held between the levels before
		// and after the gain, so the count can't run past the result.
		const int level =
			std::max(gain.BeforeLv, std::min(GetCurrentLevel(info, info.GameConfig.AccountLevelUpGroup, exp), gain.AfterLv));
		if (level >= info.GameConfig.AccountMaxLevel)
			break;
		Show(gain, level, exp);
		co_await NextFrame();
	}
	Show(gain, gain.AfterLv, gain.AfterExp);
	// The last frame drawn lies short of the end, hence the final Show. The front gauge then
	// catches up with the one behind it, and the gain no longer stands out.
	kUserExpGauge->SetFillAmount(kUserExpUpGauge->FillAmount());
}

// The screen --------------------------------------------------------------------------------------------------------------

void UIBattleResultPopup::PlayStarSound(eStarType type, int index) const
{
	// The index counts from 0: with two stars, 0 and 1 sound and 2 stays silent.
	if (_result.bStageClear && _stage->StarType == type && index < _result.StarCount)
		UISounds::Instance().PlayUISnd(kStarSound);
}

// Cancels nothing itself: the running tasks poll the flag and jump to their final states. It stays
// set until InitComponent, so one tap skips the experience and the rewards alike.
void UIBattleResultPopup::OnClick_SkipBtn() { _isSkipped = true; }

Task UIBattleResultPopup::PlayResult()
{
	const GameInfo& info = GameInfo::Instance();
	const bool isLost = IsLesson() && !_result.bStageClear;
	kBlockBtn->SetActive(true);
	if (IsLesson() && _result.bStageClear)
		co_await PlayExperience();
	for (Object* row : kLateObjList)
		row->SetActive(true);
	Task reveal = RevealRewards(kRewardItemList, [this] { return _isSkipped; });
	co_await reveal;
	kBlockBtn->SetActive(false);
	if (isLost && _battleType != QUEST_TUTORIAL)
	{
		const TaskHandle guide =
			Manager().ShowUI<UIGuideStageFailedPopup>([](UIGuideStageFailedPopup& popup) { popup.SetData("StageFail"); });
		co_await guide; // so that a run's stop message opens above it
	}

	// Read after the waits above, so that it tells whether a run is on now and not when the show
	// began.
	const bool isRepeated = info.AutoBattleData.RunAutoBattle;
	kBackLobbyObj->SetActive(true);
	ShowButtons(); // also after a rank-up: what it has opened introduces itself when the player comes home
	_isFinished = true;
	if (isRepeated)
		kRepeatLoop->CheckCanStartAuto(isLost);
	constexpr float kAfterTaps = 0.8f, kAfterTheShow = 0.3f;
	Task look = HoldBackTaps(*kBlockBtn, _isSkipped ? kAfterTaps : kAfterTheShow);
	co_await look;
}

Task UIBattleResultPopup::PlayExperience()
{
	UISounds::Instance().PlayUISnd(kResultSound);
	Task counting = kUserExpRoot->CountUp(_result.UserExpData, [this] { return _isSkipped; });
	co_await counting;
	if (_result.UserExpData.BeforeLv < _result.UserExpData.AfterLv)
		co_await ShowRankUp();

	// The shorter list decides: five rows and three gains leave three rows to count. The span only
	// views the member list, which must keep its rows while this task waits.
	const std::span rows(kResultUnitList.data(), std::min(kResultUnitList.size(), _result.UnitExpDataList.size()));
	if (!_isSkipped)
	{
		co_await RealSeconds(kBreath);
		// Counts the rows that are still busy. The callbacks share its ownership, so it lives as
		// long as one of them does. A row without a unit calls back at once and doesn't hold up
		// the others, while a stopped row never does, which is why the wait below also ends on a
		// skip.
		const auto running = std::make_shared<size_t>(rows.size());
		for (UIBattleResultUnitSlot* row : rows)
			row->StartLevelUpAsyncTask(kUnitExpSeconds, [running] { --*running; });
		co_await Until([&] { return *running == 0 || _isSkipped; });
	}
	// Also done after a full count, where it merely sets the final state again; after a skip it is
	// what brings the rows there.
	for (UIBattleResultUnitSlot* row : rows)
		row->StopLevelupAsyncTask();
	if (!_isSkipped)
		co_await RealSeconds(kBreath);
}

Task UIBattleResultPopup::ShowRankUp()
{
	const GameInfo& info = GameInfo::Instance();
	const ExpData gain = _result.UserExpData;
	// Queued ahead of the check for a run, so that a repeated battle, which shows no popup, still
	// leaves its notices.
	QueueRankUpNotices(info, gain.BeforeLv, gain.AfterLv);
	if (info.AutoBattleData.RunAutoBattle)
		co_return;
	const TaskHandle opening =
		Manager().ShowUI<UIUserRankUpPopup>([gain](UIUserRankUpPopup& popup) { popup.SetData(gain.BeforeLv, gain.AfterLv); });
	co_await opening;
	// The units' count begins only once the popup is closed. Its opening is awaited first, or this
	// condition could hold before the popup is up.
	co_await Until([this] { return !Manager().IsActiveUI<UIUserRankUpPopup>(); });
}

void UIBattleResultPopup::ShowButtons()
{
	SetActive(kStageBtnsRoot, true);
	kStageBtnsRoot->Reposition();
	UISounds::Instance().PlayUISnd(kButtonsSound);
}
