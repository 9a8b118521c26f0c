/// What a team lacks against the enemies of a lesson, before the battle and after a defeat.
#pragma once

#include "game/rules/BattlePlan.h"

#include <string>
#include <vector>

struct Forecast;

struct TeamAdvice
{
	enum class eCure
	{
		Team,   // others should go
		Skills, // automatic play kept them back
		Training,
		Levels,
		Cores,
	};

	eCure cure = eCure::Training;
	std::string text;
	std::vector<UnitRef> pupils = {}; // whom it trains, the most urgent first
	/// Of the guide's pages on defeats, the one that helps this team most: 1 for levels, 2 for cores, 3 for elements. 0 if none
	/// does, because others should come along or the skills should be used.
	int page = 0;
	std::string gain = {}; // what trial fights say of it, in a line, if they have been fought
};
/// `hasSavedSkills`: the team has lost, and automatic play has kept skills for a boss.
TeamAdvice GetTeamAdvice(const GameInfo& info, const BattlePlan& plan, bool hasSavedSkills = false);

/// That he should be trained, and then come along if he is at home.
std::string DescribeTraining(const GameInfo& info, const BattlePlan& plan, const UnitData& pupil);
/// What trial fights say of a change, in a line: victories or stars, whichever become more by more.
std::string DescribeGain(const GameInfo& info, const Forecast& now, const Forecast& later);

/// What would help those who have fallen in a battle that was won all the same, in a line. Empty if that isn't known.
std::string GetStarAdvice(const GameInfo& info, const BattlePlan& plan, const std::vector<int64_t>& fallen);

/// How to meet these enemies: what is said of those who are recommended against them, a line each.
std::string GetEnemyAdvice(const GameInfo& info, const BattlePlan& plan);

/// An element alone doesn't win, and whoever has trained somebody for nothing is angry.
bool WouldHelpOnceTrained(const GameInfo& info, const BattlePlan& plan, const UnitData& unit);

/// "Kai, Momo"
std::string NamesOf(const GameInfo& info, const std::vector<const UnitData*>& units);
/// Those of the team who have hardly learnt anything beside these enemies.
std::vector<const UnitData*> ListBeginners(const GameInfo& info, const BattlePlan& plan);
/// Those of the team who are weak against most of the enemies.
std::vector<const UnitData*> ListDisadvantaged(const GameInfo& info, const BattlePlan& plan);
