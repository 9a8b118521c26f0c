/*
 * Drives the two kinds of result rows, each with a TaskSlot for its animation. A unit row is
 * filled through Take, then either counts from the old experience to the new or is set straight to
 * the end by SetResult. A reward row is hidden by InitSlot, and RevealRewards starts the rows in
 * turn, using each callback as the signal for the next. Stopping cancels the task without a
 * callback and shows the final state, so whoever waits for a callback needs another way to end.
 */
#include "game/ui/result/ResultSlots.h"

#include "game/base/UISounds.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Levels.h"

static constexpr int kExpSound = 72, kLevelUpSound = 73, kRevealSound = 74;
static constexpr float kRestAfterReveal = 0.3f;

// The common start of both ways to fill the row. An earlier count is cancelled first, or it would
// go on drawing with the new unit and gain. False means that the unit was not found: the row is
// hidden, and the caller must not go on to use _unitdata.
bool UIBattleResultUnitSlot::Take(int index, const ExpData& gain)
{
	_levelUp.Cancel();
	_index = index;
	_gain = gain;
	_unitdata = GameInfo::Instance().GetUnitData(gain.UID);
	SetActive(_unitdata != nullptr);
	kLevelUpOb->SetActive(false);
	return _unitdata != nullptr;
}

const LevelUpTbLRow* UIBattleResultUnitSlot::LevelRow(int level) const
{
	const GameInfo& info = GameInfo::Instance();
	return GetLevelUpTblParam(info, ValueAt(info.GameConfig.UnitLevelUpIDByGrade, _unitdata->Grade), level);
}

void UIBattleResultUnitSlot::Show(int level, int exp)
{
	// AccumExp is the total at which a level ends, so the row below gives the start of this one.
	// With 300 below, 200 required and 350 reached, the gauge stands at 50 / 200 = 0.25. The check
	// of ReqExp also keeps the division from a zero.
	const LevelUpTbLRow *row = LevelRow(level), *below = LevelRow(level - 1);
	if (level >= ValueAt(GameInfo::Instance().GameConfig.UnitMaxLevelByGrade, _unitdata->Grade) || !row || row->ReqExp <= 0 ||
		row->AccumExp < 0)
		kExpGaugeUnit->InitGaugeUnit(1, Text("XP_Limit"));
	else
		kExpGaugeUnit->InitGaugeUnit(static_cast<float>(exp - (below ? below->AccumExp : 0)) / static_cast<float>(row->ReqExp),
			Format("+{0}", ToCount(exp - _gain.BeforeExp)));
	kCharListSlot->SetLevel(level);
}

void UIBattleResultUnitSlot::UpdateSlot_Init(int index, const ExpData& gain)
{
	if (!Take(index, gain))
		return;
	kCharListSlot->UpdateSlot_TID(index, _unitdata->TableID, gain.BeforeLv, _unitdata->Grade, _unitdata->Evolution);
	Show(gain.BeforeLv, gain.BeforeExp);
}

void UIBattleResultUnitSlot::UpdateSlot(int index, const ExpData& gain, bool isShowLevelUp)
{
	if (!Take(index, gain))
		return;
	SetResult();
	// SetResult lights the mark whenever the level has changed; the flag can only take it away
	// again.
	if (!isShowLevelUp)
		kLevelUpOb->SetActive(false);
}

void UIBattleResultUnitSlot::SetResult()
{
	// As before the count, so that no more leaders' marks appear.
	kCharListSlot->UpdateSlot_TID(_index, _unitdata->TableID, _gain.AfterLv, _unitdata->Grade, _unitdata->Evolution);
	Show(_gain.AfterLv, _gain.AfterExp);
	kLevelUpOb->SetActive(_gain.BeforeLv != _gain.AfterLv);
}

void UIBattleResultUnitSlot::RestartLevelUpMark()
{
	// On a second level-up the mark is already active, so it is switched off first to make it
	// start over.
	kLevelUpOb->SetActive(false);
	kLevelUpOb->SetActive(true);
}

void UIBattleResultUnitSlot::StartLevelUpAsyncTask(float duration, std::function<void()> callback)
{
	if (_unitdata)
		_levelUp.Start(LevelUpAsyncTask(duration, std::move(callback)));
	else
		Notify(callback);
}

void UIBattleResultUnitSlot::StopLevelupAsyncTask()
{
	_levelUp.Cancel();
	if (_unitdata)
		SetResult();
}

Task UIBattleResultUnitSlot::LevelUpAsyncTask(float duration, std::function<void()> callback)
{
	if (_gain.BeforeExp < _gain.AfterExp)
		UISounds::Instance().PlayUISnd(kExpSound);
	int level = _gain.BeforeLv;
	for (float elapsed = 0; elapsed < duration; elapsed += GetWorld().FrameTime())
	{
		const int exp =
			_gain.BeforeExp + TruncateToInt(elapsed / duration * static_cast<float>(_gain.AfterExp - _gain.BeforeExp));
		// One level per frame at most: a long frame that crosses two thresholds catches up in the
		// next. Levels left over when the time is up are set by SetResult.
		if (const LevelUpTbLRow* row = LevelRow(level); row && level < _gain.AfterLv && exp > row->AccumExp)
		{
			level++;
			UISounds::Instance().PlayUISnd(kLevelUpSound);
			RestartLevelUpMark();
		}
		Show(level, exp);
		co_await NextFrame();
	}
	SetResult();
	Notify(callback);
}

// Rewards -----------------------------------------------------------------------------------------------------------------

void UIBattleResultItemListSlot::SetShown(bool isShown)
{
	kItemSlot->SetActive(isShown);
	kEffectObj->SetActive(isShown);
}

void UIBattleResultItemListSlot::InitSlot(int index, const RewardData& reward, bool isForFirstVictory)
{
	// A reveal still under way would otherwise call back for the old reward.
	_reveal.Cancel();
	kFirstObj->SetActive(isForFirstVictory);
	kItemSlot->UpdateSlot_RewardData(index, reward);
	SetShown(false);
}

void UIBattleResultItemListSlot::StartEffectPlay(std::function<void()> callback) { _reveal.Start(Reveal(std::move(callback))); }

Task UIBattleResultItemListSlot::Reveal(std::function<void()> callback)
{
	SetShown(true);
	UISounds::Instance().PlayUISnd(kRevealSound);
	for (Tween* tween : kTweenList)
		tween->Restart();
	// The first tween sets the pace, so the list must not be empty: at 0.4 seconds the callback
	// comes after 0.2, while the tweens play on.
	co_await Seconds(kTweenList.front()->duration / 2);
	Notify(callback);
}

void UIBattleResultItemListSlot::StopEffectPlay()
{
	_reveal.Cancel();
	SetShown(true);
	for (Tween* tween : kTweenList)
		tween->JumpToEnd();
}

Task RevealRewards(std::vector<UIBattleResultItemListSlot*> rows, std::function<bool()> isSkipped)
{
	// Rows that are switched off would hold up the sequence, and StopEffectPlay must not touch
	// them. The vector is the task's own copy, so the screen's list keeps them.
	std::erase_if(rows, [](const UIBattleResultItemListSlot* row) { return !row->Owner().IsActiveSelf(); });
	for (UIBattleResultItemListSlot* row : rows)
	{
		if (isSkipped())
			break;
		const auto isDone = std::make_shared<bool>(false);
		row->StartEffectPlay([isDone] { *isDone = true; });
		co_await Until([&] { return *isDone || isSkipped(); });
	}
	if (!isSkipped())
		co_await RealSeconds(kRestAfterReveal);
	// After a skip this also shows the rows whose turn had not come; after a full show it ends
	// tweens that are still playing.
	for (UIBattleResultItemListSlot* row : rows)
		row->StopEffectPlay();
}

Task HoldBackTaps(Object& shield, float seconds)
{
	// The shield is held by reference across the wait and so must outlive this task.
	shield.SetActive(true);
	co_await RealSeconds(seconds);
	shield.SetActive(false);
}
