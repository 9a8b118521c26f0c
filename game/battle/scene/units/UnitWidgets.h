/// The HUD widgets that belong to one battle unit: HP bar, target cursor, action marker and floating texts. Any may be missing.
#pragma once

#include "engine/task/Task.h"
#include "schema/BattleEnums.h"

#include <string>

class BattleUnit;
class UIActionCursor;
class UIActionMarker;
class UIHpBar;

class UnitWidgets
{
public:
	explicit UnitWidgets(BattleUnit& unit) : _unit(unit) {}

	Task LoadHUD();
	/// From the unit's shown status.
	void Redraw() const;
	void VisibleHpBar(bool visible) const;
	void VisibleCursor(bool visible, eBattleActionType kind) const;
	bool IsVisibleCursor() const;
	bool IsVisibleMarker() const;
	bool IsInMarker(const Vec2& pixel) const;
	void VisibleMarker(bool visible) const;
	/// Without an order the badge is hidden.
	void VisibleTurnRoot(std::optional<eBattleTurnOrder> order) const;

	void ShowDamage(int amount, eBattleActionType kind) const;
	void ShowText(const std::string& key) const;
	void ShowBuffText(eBuffType type) const;

private:
	BattleUnit& _unit;
	Ref<UIHpBar> _hpBar;
	Ref<UIActionCursor> _cursor;
	Ref<UIActionMarker> _marker;
};
