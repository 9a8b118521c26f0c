/// The player's choice of a target: cursors and markers for the selected action, raycasts of taps against the figures, and
/// the focus target of automatic play. The first tap on a unit marks it; a second tap, or the same button again, commits.
#pragma once

#include "engine/scene/Object.h"
#include "schema/BattleEnums.h"

class BattleManager;
class BattleUnit;
class Fighter;

/// The marker under the focus target. It clears the focus when its unit dies or automatic play ends.
class AutoPickUnit : public Component
{
	COMPONENT(AutoPickUnit)

public:
	void UpdatePickUnit(BattleUnit& parent);
	void HidePickUnit();

private:
	void OnFrame() override;

	Ref<Component> _parent;
};

class TargetPicker
{
public:
	explicit TargetPicker(BattleManager& battle) : _battle(battle) {}

	/// An action button was pressed. Ignored unless that unit's turn is waiting for a choice. False if the action has no target.
	bool ShowActionCursor(eBattleAction action, BattleUnit& sender);
	/// NONE while nothing is being picked.
	eBattleAction PickingAction() const { return _uiBattleAction; }
	/// Picks it as a tap would.
	void SetPickUnit(BattleUnit& unit);
	/// The card of one of the player's own was tapped, which aims as he himself does. False if the chosen action isn't for him.
	bool OnTapCard(BattleUnit& ally);
	/// Moves the marker to an enemy, and ignores taps until the next button.
	void SetEnemyMarkerByUnit(BattleUnit& unit);
	/// Ends the picking: cursors, markers and action buttons go.
	void PickUpSelectEnded();

	/// Null, or the same unit again, clears it.
	void SetAutoPickUnit(BattleUnit* unit);
	BattleUnit* FocusTarget() const;
	void SetAutoPickObj(AutoPickUnit* marker) { _autoPickObj = marker; }

	/// The primary pointer went down at this pixel.
	void OnTap(const Vec2& pixel);

private:
	/// False if the action has nobody to choose.
	bool ShowTargets(BattleUnit& sender);
	void ShowAllyTargets(BattleUnit& sender);
	void ShowEnemyTargets(BattleUnit& sender);
	/// The first enemy who can be seen, unless the marked one can be still.
	void ChooseEnemyMarker();
	void ShowDeadTargets();
	void PickUnit(BattleUnit& tapped);
	void Commit(BattleUnit* target);
	bool IsRanked(const BattleUnit& unit) const;
	void Mark(const BattleUnit& unit);
	bool IsMarked(const BattleUnit& unit) const;
	void HideAllActionMarker();
	void HideAllActionCursor();
	void ReturnDeadUnit() const;
	bool PicksAlly() const;
	BattleUnit* Raycast(const Vec2& pixel, LayerMask layers) const;
	/// Beside a thin figure a tap still aims at the reticle around it.
	BattleUnit* FindByMarker(const Vec2& pixel) const;

	BattleManager& _battle;
	eBattleAction _uiBattleAction = eBattleAction::NONE;
	eActionCursorType _cursorType = eActionCursorType::NONE;
	std::vector<int64_t> _marked;
	bool _acceptsTaps = false;
	int64_t _enemyMarkerID = 0;   // stays from turn to turn
	std::vector<int64_t> _ranked; // whom the selected action reaches, whatever the player would choose
	Ref<Component> _autoPickUnit;
	Ref<AutoPickUnit> _autoPickObj;
};
