/// Spawns characters: instantiates a model under its root, puts the tree on a layer and adds the unit component. All give
/// null, and log why, when the model or its root is missing. The caller owns the unit.
///
/// The asynchronous forms read models on worker threads and create objects only after their last wait, so cancelling one
/// leaves nothing behind. A new kind of unit needs no more than:
///
///     AllyUnit* ally = co_await CreateOwnerAsync<AllyUnit>(FigureSource(row, weaponTID), eLayer::Player);
#pragma once

#include "game/characters/model/DravixUnit.h"
#include "schema/AppEnums.h"

/// The names from which a character's addresses follow.
struct FigureSource
{
	explicit FigureSource(const UnitRow& row, int weaponTID = 0);
	explicit FigureSource(const BossRow& row);
	/// A story character has only a model path.
	explicit FigureSource(std::string modelPath);

	std::string model; // without ".prefab"
	std::string bundle;
	std::string aniEvent;
	std::string weapon; // stem of the pieces to preload
};

/// A built tree that has no unit component yet.
struct SpawnedFigure
{
	Object* root = nullptr;
	std::string assetPath;

	template <class Unit>
	Unit* Add() const
	{
		if (root == nullptr)
			return nullptr;
		Unit& unit = root->Add<Unit>();
		unit.AssetPath = assetPath;
		return &unit;
	}
};

SpawnedFigure SpawnFigure(const FigureSource& source, eLayer layer);
TaskOf<SpawnedFigure> SpawnFigureAsync(FigureSource source, eLayer layer);
/// Loads a template and the models that it shows into the scene's load group. Releasing the address releases both.
Task PreloadFigure(std::string address);
/// The same into another group: with `Any` it outlasts a scene change, and the next scene takes it over when it asks for it.
Task PreloadFigure(std::string address, eResourceLoadType group);
/// Loads all that SpawnFigureAsync would wait for.
Task PreloadCharacter(FigureSource source, eResourceLoadType group);

template <class Unit>
Unit* CreateOwner(const FigureSource& source, eLayer layer)
{
	return SpawnFigure(source, layer).Add<Unit>();
}

template <class Unit>
TaskOf<Unit*> CreateOwnerAsync(FigureSource source, eLayer layer)
{
	const SpawnedFigure figure = co_await SpawnFigureAsync(std::move(source), layer);
	co_return figure.Add<Unit>();
}

// Plain display characters on the layer Player. Rows must outlive their units, as those of loaded tables do.

DravixUnit* CreateDravixUnit(const UnitRow& row, int weaponTID, bool loadEffect);
DravixUnit* CreateDravixUnit(const BossRow& row, bool loadEffect = false);
TaskOf<DravixUnit*> CreateDravixUnitAsync(const UnitRow& row, int weaponTID, bool loadEffect);
TaskOf<DravixUnit*> CreateDravixUnitAsync(const BossRow& row, bool loadEffect = false);
