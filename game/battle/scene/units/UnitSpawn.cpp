/*
 * Builds a fighter's figure, adds the unit component that fits it, and waits for its
 * initialization before handing it out. Until then a local guard owns the object, so a task that
 * ends early takes it along.
 */
#include "game/battle/scene/units/UnitSpawn.h"

#include "game/battle/scene/units/BossUnit.h"
#include "game/battle/scene/units/UnitMotion.h"
#include "game/characters/Spawn.h"
#include "game/state/GameInfo.h"

static FigureSource SourceOf(const Fighter& fighter)
{
	return fighter.IsBoss ? FigureSource(*fighter.BossTableData) : FigureSource(*fighter.UnitTableData, fighter.WeaponTID);
}

static BattleUnit& AddUnit(Object& root, const Fighter& fighter, UnitStage& stage)
{
	// Tested before the side, so a boss becomes a BossUnit whichever side it fights for.
	if (fighter.IsBoss)
		return root.Add<BossUnit>(fighter, stage);
	if (fighter.IsPlayer())
		return root.Add<AllyUnit>(fighter, stage);
	return root.Add<EnemyUnit>(fighter, stage);
}

TaskOf<BattleUnit*> CreateBattleUnitAsync(const Fighter& fighter, UnitStage& stage)
{
	const eLayer layer = fighter.IsPlayer() ? eLayer::Player : eLayer::Enemy;
	FigureSource source = SourceOf(fighter);
	const SpawnedFigure figure = co_await SpawnFigureAsync(std::move(source), layer);
	Object& root = figure.root != nullptr ? *figure.root : World::Current().Create("Unit");
	root.SetLayer(layer);

	/// A cancelled spawn leaves nothing behind.
	struct Unfinished
	{
		Ref<Object> root;
		~Unfinished()
		{
			if (root)
				root->Destroy();
		}
	} unfinished{ root };
	const Ref<BattleUnit> unit = AddUnit(root, fighter, stage);
	unit->AssetPath = figure.assetPath;
	co_await Follow(unit->StartTask(unit->Init()));
	// Disarms the guard. Without this, leaving the function would destroy the finished unit.
	unfinished.root = nullptr;
	co_return unit.Get();
}
