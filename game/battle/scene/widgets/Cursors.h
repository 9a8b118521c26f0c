/// Cursors and markers of the player's choice: who can be targeted, who is chosen, and whose turn it is.
#pragma once

#include "engine/widget/Widget.h"
#include "schema/BattleEnums.h"
#include "schema/UnitEnums.h"

class BattleUnit;

/// Over an enemy while an attack is aimed: how well the attacker's attribute does against it. Template: UI/ActionCursor.
class UIActionCursor : public Component
{
	FIELDS(UIActionCursor, kNormalCursor, kStrongCursor, kWeakCursor)

public:
	/// Bound and hidden. Null without a HUD.
	static UIActionCursor* CreateFor(BattleUnit& unit);

	void Init(BattleUnit& parent);
	/// Every kind but Damage and WeakDamage has the strong look.
	void Show(bool show, eBattleActionType dmgText);
	bool IsShow() const;

private:
	void OnLateFrame() override;
	void StayUnder(float top);

	Object *kNormalCursor = nullptr, *kStrongCursor = nullptr, *kWeakCursor = nullptr;
	Ref<Component> _owner;
};

/// The reticle on the chosen target. Template: UI/ActionMaker.
class UIActionMarker : public Component
{
	FIELDS(UIActionMarker, kAllyTex, kEnemyTex)

public:
	/// Bound and hidden. Null without a HUD.
	static UIActionMarker* CreateFor(BattleUnit& unit);

	void Init(BattleUnit& owner);
	/// Also moves the unit to the layer that taps can hit; Hide leaves it there.
	void Show(eBattleUnitType unitType);
	void Hide();
	bool IsShow() const { return _isShow; }
	/// Whether it is shown around that pixel.
	bool Surrounds(const Vec2& pixel) const;
	BattleUnit* OwnerUnit() const;

private:
	void OnLateFrame() override;

	Object *kAllyTex = nullptr, *kEnemyTex = nullptr;
	Ref<Component> _ownerUnit;
	bool _isShow = false;
};

/// The ring at the feet of the unit whose turn it is; it stands in the world. Template: UI/TargetCursor.
class UITargetCursor : public Component
{
	FIELDS(UITargetCursor, kCursorEff)

public:
	void Show(BattleUnit& owner);
	void Hide();

private:
	void OnCreated() override { Hide(); }
	void OnLateFrame() override;

	Optional<Object> kCursorEff;
	Ref<Component> _owner;
};
