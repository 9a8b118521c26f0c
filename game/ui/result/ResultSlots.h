/// Rows of the screens after a battle: a unit's experience, and a reward that is revealed.
#pragma once

#include "engine/scene/Tween.h"
#include "game/state/ProgressData.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UIItemListSlot.h"

/// An owned unit with its experience gauge; hidden for a unit that is not owned. Template: Slot/BattleResultUnitSlot.
class UIBattleResultUnitSlot : public FSlot
{
	FIELDS(UIBattleResultUnitSlot, kCharListSlot, kExpGaugeUnit, kLevelUpOb)

public:
	/// As it was before the gain.
	void UpdateSlot_Init(int index, const ExpData& gain);
	/// As it is after the gain.
	void UpdateSlot(int index, const ExpData& gain, bool isShowLevelUp);
	/// Counts the gain up. A run that is stopped, or whose row is hidden, never calls back.
	void StartLevelUpAsyncTask(float duration, std::function<void()> callback);
	/// Shows the final state.
	void StopLevelupAsyncTask();

private:
	void OnDeactivated() override { _levelUp.Cancel(); }
	bool Take(int index, const ExpData& gain);
	const LevelUpTbLRow* LevelRow(int level) const;
	void Show(int level, int exp);
	void RestartLevelUpMark();
	void SetResult();
	Task LevelUpAsyncTask(float duration, std::function<void()> callback);

	UICharListSlot* kCharListSlot = nullptr;
	UIGaugeUnit* kExpGaugeUnit = nullptr;
	Object* kLevelUpOb = nullptr;
	int _index = 0;
	UnitRef _unitdata;
	ExpData _gain;
	TaskSlot _levelUp;
};

/// A reward that stays hidden until it is revealed. Template: Slot/BattleResultItemListSlot, 96 x 96.
class UIBattleResultItemListSlot : public FSlot
{
	FIELDS(UIBattleResultItemListSlot, kItemSlot, kTweenList, kEffectObj, kFirstObj)

public:
	void InitSlot(int index, const RewardData& reward, bool isForFirstVictory = false);
	/// Calls back half-way, when the next may begin. A reveal that is stopped never does.
	void StartEffectPlay(std::function<void()> callback);
	/// Shows the end of the reveal.
	void StopEffectPlay();

private:
	void OnDeactivated() override { _reveal.Cancel(); }
	void SetShown(bool isShown);
	Task Reveal(std::function<void()> callback);

	UIItemListSlot* kItemSlot = nullptr;
	std::vector<Tween*> kTweenList;
	Object *kEffectObj = nullptr, *kFirstObj = nullptr;
	TaskSlot _reveal;
};

/// Reveals the active rows one after the other, and leaves them all shown. Await it in a task of the rows' screen.
Task RevealRewards(std::vector<UIBattleResultItemListSlot*> rows, std::function<bool()> isSkipped);
/// Keeps `shield` over the buttons that have just appeared: whoever taps to skip taps once too often, and must neither begin nor
/// pay for the next battle with it.
Task HoldBackTaps(Object& shield, float seconds = 0.8f);
