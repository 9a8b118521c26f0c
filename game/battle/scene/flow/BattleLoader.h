/// The battle's state Load: makes the model from what the player has prepared, then loads level, effects, both teams,
/// background, music and directors. Without its level or a team the battle is aborted; all else may be missing.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/task/Task.h"

#include <string>

class BattleManager;
class Fighter;

class BattleLoader
{
public:
	explicit BattleLoader(BattleManager& battle) : _battle(battle) {}

	Task Load();
	bool IsLoaded() const { return _isLoaded; }
	/// When the battle was entered, by the server's clock. It has the bonuses of that day, also after midnight.
	static DateTime BeginOf(const BattleManager& battle);

private:
	void CreateModel() const;
	Task CreateStageLevelAsync(std::string name) const;
	Task CreateBackgroundAsync(std::string name) const;
	Task CreateEffectAsync() const;
	Task CreateUnit(const Fighter& fighter) const;

	BattleManager& _battle;
	bool _isLoaded = false;
	DateTime _begin;
};
