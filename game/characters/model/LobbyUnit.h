/// A character that is drawn between the widgets of a screen: no collider, no shadow, and it can be dimmed. Screens get
/// one through LobbyUnitManager.
#pragma once

#include "game/characters/model/DravixUnit.h"

class LobbyUnit : public DravixUnit
{
public:
	void InitBase(const UnitRow& row, int weaponTID, bool loadEffect) override;
	void SetShadow() override { VisibleShadow(false); }

	/// Gives its renderers widgets with depths from `Depth` on. Call it once the unit hangs below a panel, and again after
	/// a change of weapon.
	void SetUIKitRenderer() const;
	/// Dims body and weapons; 1 or more restores them.
	void SetBaseColorRatio(float value) const;
	void RestoreColor() const;
	/// Hair and skirts, which would fly about while the stage zooms.
	void EnableCloth(bool enable) const;

	int Depth = 0;
};

TaskOf<LobbyUnit*> CreateLobbyUnitAsync(const UnitRow& row, int depth, int weaponTID, bool loadEffect);
TaskOf<LobbyUnit*> CreateLobbyUnitAsync(const BossRow& row, int depth);
