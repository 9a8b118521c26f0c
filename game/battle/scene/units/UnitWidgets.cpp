#include "game/battle/scene/units/UnitWidgets.h"

#include "game/battle/scene/units/BattleUnit.h"

Task UnitWidgets::LoadHUD() { co_return; }
void UnitWidgets::Redraw() const { static_cast<void>(_unit); }
void UnitWidgets::VisibleHpBar(bool) const {}
void UnitWidgets::VisibleCursor(bool, eBattleActionType) const {}
bool UnitWidgets::IsVisibleCursor() const { return false; }
bool UnitWidgets::IsVisibleMarker() const { return false; }
void UnitWidgets::ShowDamage(int, eBattleActionType) const {}
void UnitWidgets::ShowText(const std::string&) const {}
void UnitWidgets::ShowBuffText(eBuffType) const {}

void UnitWidgets::VisibleMarker(bool) const {}

void UnitWidgets::VisibleTurnRoot(std::optional<eBattleTurnOrder>) const {}
