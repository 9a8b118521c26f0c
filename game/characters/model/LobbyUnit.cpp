/*
 * Prepares a loaded figure for display among a screen's widgets: both creators await it on the UI
 * layer, store its depth and initialise it without a working main collider.
 */
#include "game/characters/model/LobbyUnit.h"

#include "game/characters/Spawn.h"
#include "game/characters/rendering/RendererWidgets.h"

void LobbyUnit::InitBase(const UnitRow& row, int weaponTID, bool loadEffect)
{
	// Runs before the search, which can find only colliders that exist by then.
	DravixUnit::InitBase(row, weaponTID, loadEffect);
	for (Collider* collider : Owner().FindAllInTree<Collider>())
		collider->SetEnabled(false);
}

void LobbyUnit::SetUIKitRenderer() const { AddRendererWidgets(Owner(), Depth); }

void LobbyUnit::SetBaseColorRatio(float value) const
{
	// Restoring first keeps an earlier ratio from carrying over. For 1 or more, or without a
	// model, it is all that happens.
	RestoreColor();
	if (value >= 1 || GetAniEvent() == nullptr)
		return;
	GetAniEvent()->Dim(value);
	for (const AttachObject* piece : AttachedPieces())
		piece->MultiplyShaderColor(value);
}

void LobbyUnit::RestoreColor() const
{
	if (AniEvent* model = GetAniEvent())
		model->RestoreOriginalColor();
	for (const AttachObject* piece : AttachedPieces())
		piece->SetOriginalAlphaRatio(1);
}

void LobbyUnit::EnableCloth(bool enable) const
{
	for (SpringBones* cloth : Owner().FindAllInTree<SpringBones>(true))
		cloth->SetEnabled(enable);
}

TaskOf<LobbyUnit*> CreateLobbyUnitAsync(const UnitRow& row, int depth, int weaponTID, bool loadEffect)
{
	LobbyUnit* unit = co_await CreateOwnerAsync<LobbyUnit>(FigureSource(row, weaponTID), eLayer::UI);
	if (unit != nullptr)
	{
		unit->Depth = depth;
		unit->InitBase(row, weaponTID, loadEffect);
	}
	co_return unit;
}

TaskOf<LobbyUnit*> CreateLobbyUnitAsync(const BossRow& row, int depth)
{
	LobbyUnit* unit = co_await CreateOwnerAsync<LobbyUnit>(FigureSource(row), eLayer::UI);
	if (unit != nullptr)
	{
		unit->Depth = depth;
		// InitBoss is not overridden here, so the collider is switched off separately below. A
		// null unit goes back to the caller as it is.
		unit->InitBoss(row, false);
		unit->MainCollider().SetEnabled(false);
	}
	co_return unit;
}
