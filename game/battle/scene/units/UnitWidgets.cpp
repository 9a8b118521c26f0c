/*
 * Creates a unit's widgets and passes requests on to those that exist, while damage numbers and
 * texts go straight to the shared HUD. Since bosses share one HP bar, the bar's current owner is
 * checked before its status or visibility is changed.
 */
#include "game/battle/scene/units/UnitWidgets.h"

#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/widgets/Cursors.h"
#include "game/battle/scene/widgets/HUDResMgr.h"
#include "game/battle/scene/widgets/UIHpBar.h"

Task UnitWidgets::LoadHUD()
{
	_hpBar = UIHpBar::CreateFor(_unit);
	_marker = UIActionMarker::CreateFor(_unit);
	// Players' units get no cursor, so for them VisibleCursor does nothing and IsVisibleCursor is
	// false.
	if (!_unit.IsPlayer())
		_cursor = UIActionCursor::CreateFor(_unit);
	// Nothing is awaited; this only makes the function a coroutine.
	co_return;
}

void UnitWidgets::Redraw() const
{
	// The shared bar may be showing another boss, whose status this unit would overwrite.
	if (!_hpBar || _hpBar->OwnerUnit() != &_unit)
		return;
	_hpBar->SetSprHp(_unit.IsDead());
	_hpBar->UpdateBuffDebuff();
}

void UnitWidgets::VisibleHpBar(bool visible) const
{
	if (!_hpBar || _unit.IsPlayer()) // an ally's belongs to the HUD, and comes and goes with it
		return;
	// All bosses share one bar. It belongs to the one of the round that is on.
	if (visible && !_unit.IsDead() && _hpBar->OwnerUnit() != &_unit)
		_hpBar->Init(_unit, true);
	// A boss that does not own the bar cannot hide it from the one that does, and a dead boss
	// cannot claim it.
	if (_hpBar->OwnerUnit() == &_unit)
		_hpBar->Show(visible);
}

void UnitWidgets::VisibleTurnRoot(std::optional<eBattleTurnOrder> order) const
{
	if (_hpBar)
		_hpBar->VisibleTurnRoot(order);
}

void UnitWidgets::VisibleCursor(bool visible, eBattleActionType kind) const
{
	if (_cursor)
		_cursor->Show(visible, kind);
}

void UnitWidgets::VisibleMarker(bool visible) const
{
	if (_marker && visible)
		_marker->Show(_unit.UnitType);
	else if (_marker)
		_marker->Hide();
}

bool UnitWidgets::IsVisibleCursor() const { return _cursor && _cursor->IsShow(); }
bool UnitWidgets::IsVisibleMarker() const { return _marker && _marker->IsShow(); }
bool UnitWidgets::IsInMarker(const Vec2& pixel) const { return _marker && _marker->Surrounds(pixel); }

void UnitWidgets::ShowDamage(int amount, eBattleActionType kind) const { HUDResMgr::Instance().ShowDamage(_unit, amount, kind); }

void UnitWidgets::ShowText(const std::string& key) const
{
	if (!_unit.IsOnLayer(eLayer::HideUnit)) // it would float over nobody
		HUDResMgr::Instance().ShowBuffTextEffect(_unit, key);
}

void UnitWidgets::ShowBuffText(eBuffType type) const { HUDResMgr::Instance().ShowBuffTextEffect(_unit, type); }
