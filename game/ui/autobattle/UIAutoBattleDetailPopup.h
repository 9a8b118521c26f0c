/// Sets up a run of repeated battles and starts its first: how many, with or without auto-battle tickets, when to stop, and who
/// waits to replace units that reach their level cap.
#pragma once

#include "game/rules/BattlePlan.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "game/ui/slots/UIItemListSlot.h"

// Needs SetData before it opens, because InitComponent and the redraws dereference `_plan` without
// a test. Ticket use, item use and the level-cap stop live in the shared run data; only the count
// and the mode tab are kept here.
class UIAutoBattleDetailPopup : public FComponent
{
	FIELDS(UIAutoBattleDetailPopup, kEffectDescLabel, kUnitFList, kTicketUseToggle, kTicketUseEff, kAutoModeToggle,
		kMaxLVCheckSpr, kAPRoot, kAPCheckSpr, kAPItemUseLabel, kAPItemNoneUseLabel, kAPEffectObj, kAPItemListSlot, kRemainAPLabel,
		kRemainAutoBattleCountLabel, kRemainCountPlusBtn, kAutoBattleCountLabel, kAutoBattlePlusBtn, kAutoBattlePlusMultBtn,
		kAutoBattleMinusBtn, kAutoBattleMinusMultBtn, kCostGoodsUnit, kTotalCostGoodsUnit)
	OPERATIONS(UIAutoBattleDetailPopup, OnClick_AutoBattleMax, OnClick_AutoBattleMin, OnClick_AutoBattleCountPlus,
		OnClick_AutoBattleCountMinus, OnClick_MaxLVCheck, OnClick_APCheck, OnClick_MonthlyShopBtn, OnClick_Start)

public:
	/// For a stage. The run takes a copy of the deck.
	void SetData(PlanRef plan) { _plan = std::move(plan); }

	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnAwake() override;

private:
	void SetAutoBattleData();
	void ShowAPItem();
	// Worked out anew at each call, as switching ticket use changes it.
	int Limit() const;
	// Counts in steps of the plan's multiple, not in battles: with a multiple of 3, one step means
	// 3.
	void SetCount(int steps);
	void OnCallback_ClickUnit();
	// Passes the limit as a number of steps, which is at least as far as the top; StepRunCount
	// gets the bound.
	void OnClick_AutoBattleMax() { SetCount(Limit()); }
	// Goes down by as many steps as the count itself, which would pass the lower end if nothing
	// held it.
	void OnClick_AutoBattleMin() { SetCount(-_autoBattleCount); }
	void OnClick_AutoBattleCountPlus(int steps) { SetCount(steps); }
	void OnClick_AutoBattleCountMinus(int steps) { SetCount(-steps); }
	void OnClick_MaxLVCheck();
	void OnClick_APCheck();
	void OnClick_MonthlyShopBtn();
	void OnClick_Start();
	Task StartRun();

	Label *kEffectDescLabel = nullptr, *kRemainAPLabel = nullptr, *kRemainAutoBattleCountLabel = nullptr;
	Label* kAutoBattleCountLabel = nullptr;
	FList* kUnitFList = nullptr;
	FToggle* kTicketUseToggle = nullptr;
	FTab* kAutoModeToggle = nullptr; // full, then semi-automatic
	Object *kTicketUseEff = nullptr, *kMaxLVCheckSpr = nullptr, *kAPRoot = nullptr, *kAPCheckSpr = nullptr;
	Object *kAPItemUseLabel = nullptr, *kAPItemNoneUseLabel = nullptr, *kAPEffectObj = nullptr, *kRemainCountPlusBtn = nullptr;
	UIItemListSlot* kAPItemListSlot = nullptr;
	Button *kAutoBattlePlusBtn = nullptr, *kAutoBattlePlusMultBtn = nullptr;
	Button *kAutoBattleMinusBtn = nullptr, *kAutoBattleMinusMultBtn = nullptr;
	UIGoodsUnit *kCostGoodsUnit = nullptr, *kTotalCostGoodsUnit = nullptr;
	PlanRef _plan;
	// Includes the multiple, so it is the factor for the total cost, while a single battle costs
	// the multiple alone.
	int _autoBattleCount = 1;
	// Holds the running StartRun; OnClick_Start tests it to ignore a second confirmation.
	TaskSlot _start;
};
