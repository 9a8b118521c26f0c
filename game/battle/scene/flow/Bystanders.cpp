/*
 * Keeps a shot clear by moving units to a hidden layer for as long as it lasts. StartShot gathers
 * the cast, meaning the attackers who are away from their place and whoever they strike, then
 * tests the other active units against every lens of the shot. OnLateFrame adds attackers on their
 * way back during the shot. Both record whom they hid in one list, which EndShot empties and
 * restores.
 */
#include "game/battle/scene/flow/Bystanders.h"

#include "game/battle/scene/effects/EffectManager.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/flow/PictureFrame.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/units/UnitAction.h"

#include <set>

void SetVisible(BattleUnit& unit, bool visible)
{
	// Also brings somebody back who is marked as a target.
	const eLayer layer = !visible ? eLayer::HideUnit : unit.IsPlayer() ? eLayer::Player : eLayer::Enemy;
	// Somebody already on that layer is left alone, shadow and effects included.
	if (unit.IsOnLayer(layer))
		return;
	unit.SetUnitLayer(layer);
	unit.VisibleShadow(visible);
	unit.VisibleEffectBone(visible);
	EffectManager::Instance().VisibleBuffEffect(unit, visible);
	unit.SetUnitBuffEffectLayer(visible ? eLayer::Effect : eLayer::HideUnit);
}

/// Whoever is seen from the front and close by, while she gathers strength, has the picture to herself.
static bool IsPortrait(const Lens& lens, const BattleUnit& attacker)
{
	constexpr float kClose = 4, kFromFront = -0.3f;
	// The second test needs her to face the camera: below -0.3 the two directions are more than
	// about 107 degrees apart.
	return attacker.IsPlayer() && glm::distance(lens.position, attacker.Position()) < kClose &&
		dot(lens.rotation * kForward, attacker.Owner().Forward()) < kFromFront;
}

/// Like a building, a boss may reach beyond the edges behind a fight: whoever is so big would be missed.
static bool IsBackdrop(const Lens& lens, const BattleUnit& unit, const std::set<const BattleUnit*>& cast)
{
	constexpr float kFillsPicture = 6; // metres, from the camera
	const FramedFigure figure = FigureOf(unit);
	const auto depth = [&lens](const FramedFigure& other) { return dot(lens.rotation * kForward, other.feet - lens.position); };
	return unit.IsBoss && std::ranges::none_of(cast, [&](const BattleUnit* other) {
		const FramedFigure actor = FigureOf(*other);
		// With a half width of 1, a boss at depth 4 stands before an actor at 5.5 (4 + 1 < 5.5)
		// and is no backdrop; at depth 7 only Covers can rule him out.
		const bool isBefore = depth(figure) < kFillsPicture && depth(figure) + figure.halfWidth < depth(actor);
		return isBefore || Covers(lens, figure, actor);
	});
}

void Bystanders::StartShot(const std::vector<Lens>& shot)
{
	// Whoever the last shot hid must be visible again first, since units on the hidden layer are
	// skipped below.
	EndShot();
	_isShot = true;
	BattleManager& battle = BattleManager::Instance();
	std::set<const BattleUnit*> cast;
	bool isPortrait = false;
	for (const BattleUnit* unit : battle.Units().ActiveUnitList())
		if (unit->Action().IsAway())
		{
			cast.insert(unit);
			for (const BattleUnit* struck : unit->Action().Struck())
				cast.insert(struck);
			isPortrait |= IsPortrait(shot.front(), *unit);
		}
	for (BattleUnit* unit : battle.Units().ActiveUnitList())
	{
		const auto showsWhole = [&, figure = FigureOf(*unit)](const Lens& lens) {
			const auto isCovered = [&](const BattleUnit* other) {
				// Only cast members of the other side count as covering somebody.
				return other->IsPlayer() != unit->IsPlayer() && Covers(lens, figure, FigureOf(*other));
			};
			return IsBackdrop(lens, *unit, cast) || (IsWhole(lens, figure) && std::ranges::none_of(cast, isCovered));
		};
		// Units hidden by others are passed over and so never enter the list, and EndShot will not
		// bring them back. A portrait hides the remaining allies even if they would fit.
		if ((cast.contains(unit) && !unit->IsDead()) || unit->IsOnLayer(eLayer::HideUnit) ||
			(!(isPortrait && unit->IsPlayer()) && std::ranges::all_of(shot, showsWhole)))
			continue;
		Hide(*unit);
	}
}

void Bystanders::Hide(BattleUnit& unit)
{
	SetVisible(unit, false);
	_hidden.emplace_back(&unit);
}

void Bystanders::OnLateFrame()
{
	const Camera* camera = Camera::FindMain(GetWorld());
	if (!_isShot || camera == nullptr)
		return;
	for (BattleUnit* unit : BattleManager::Instance().Units().ActiveUnitList())
		if (unit->Action().IsGoingBack() && !unit->IsOnLayer(eLayer::HideUnit) && !IsWhole(Lens::Of(*camera), FigureOf(*unit)))
			Hide(*unit);
}

void Bystanders::EndShot()
{
	_isShot = false;
	for (const Ref<BattleUnit>& unit : std::exchange(_hidden, {}))
		if (unit)
		{
			SetVisible(*unit, true);
			// SetVisible has just switched the shadow on, so this has to follow it.
			unit->VisibleShadow(!unit->IsDead()); // whoever has just fallen dissolves without one
		}
}
