/*
 * Fills the guide's copies of the ally HP bars, the turn order and the skill buttons from the
 * running battle, and switches its notes on or off.
 */
#include "game/ui/battle/info/UIDravixPlayGuidePopup.h"

#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/rules/UnLock.h"
#include "game/ui/common/widgets/Fill.h"

void UIDravixPlayGuidePopup::InitComponent()
{
	BattleManager& battle = BattleManager::Instance();
	UnitList allies = battle.Units().AllyUnitList();
	SortByPlace(allies); // each copy lies on the HUD's bar
	FillRows(kAllyHpBarList, allies.size(), [&](UIAllyHpBar& bar, size_t i) { bar.Init(*allies[i], false); });
	kAllyHpGrid->Reposition();

	const UnitList enemies = battle.Units().EnemyUnitList();
	const auto hasWeakPoints = [](const BattleUnit* enemy) { return !enemy->GetFighter().WeakBuffList.empty(); };
	kWeakPointNote->SetActive(std::ranges::any_of(enemies, hasWeakPoints));
	kSwitchesObj->SetActive(!IsTutorial(GameInfo::Instance())); // the HUD has them from the next battle on

	const UnitList order = GetTurnOrder();
	const bool leadsOrder = _isTutorial && !order.empty();
	// With the order A, B, C in the tutorial, A stands in for the current unit and the loop below
	// writes B and C into slots 1 and 2; an empty order falls back to the battle's current unit.
	const BattleUnit* current = leadsOrder ? order.front() : battle.CurrentUnit();
	ShowTurnSlots(kTurnOrderList, current, order, false);
	for (size_t i = 1; leadsOrder && i < std::min(order.size(), kTurnOrderList.size()); i++)
		kTurnOrderList[i]->UpdateUnit(*order[i], false);
	ShowSkillButtons(kActionBtnUnitList, current);
	kActionBtnGrid->Reposition();
}

void UIDravixPlayGuidePopup::CloseUI()
{
	FComponent::CloseUI();
	// The member is emptied before the call, so the callback may set a new one without losing it.
	Notify(std::exchange(_callBack, nullptr));
}
