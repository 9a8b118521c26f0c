/// The timelines that belong to a battle rather than to one figure: relation skills' and bosses' camera paths, and the
/// directors of victory and defeat. All are optional: without one, the ordinary camera serves.
#pragma once

#include "engine/task/Task.h"
#include "game/battle/scene/flow/BattleRoster.h"

#include <map>
#include <memory>
#include <string>

class Object;
class SkillTimePath;
class WinDirector;

class BattleDirectors
{
public:
	explicit BattleDirectors(BattleManager& battle) : _battle(battle) {}

	/// For the figures that exist.
	Task Load();

	/// Null if there is none of that name.
	SkillTimePath* GetBossOnlySkillPath(const std::string& name) const;
	/// Ends when the partners have been introduced; the path plays on for as long as the result is held. Null if the
	/// relation has no path.
	TaskOf<std::shared_ptr<void>> PlayRelationPath(int relationId, UnitList partners) const;

	/// Its own, or the common one.
	bool HasWinDirector(const BattleUnit& showcase) const;
	Task PlayWinDirector(BattleUnit& showcase) const;

private:
	template <class Director>
	void LoadOptional(const std::string& address);
	template <class Director>
	Director* Find(const std::string& address) const;
	WinDirector* FindWinDirector(const BattleUnit& showcase) const;

	BattleManager& _battle;
	std::map<std::string, Ref<Object>> _byAddress;
};
