/// The team that trial fights begin with: whoever has the most power and suits the enemies.
#pragma once

#include "game/rules/BattlePlan.h"

/// The largest team for which the player may still win all the stage's stars, or 0 if none of them asks for a small one.
int GetOpenStarLimit(const GameInfo& info, const StageRow* stage);
/// The highest among the enemies. 0 while nobody is known.
int GetEnemyLevel(const GameInfo& info, const BattlePlan& plan);
/// Whether a team of this power should grow first. Whether it can win all the same: see GetOdds.
bool IsTooWeak(int teamPower, int enemyPower);

/// The eligible ones, without beginners if enough others are trained for a whole team.
std::vector<UnitRef> ListTrainedUnits(const GameInfo& info, const BattlePlan& plan);
/// Whoever stays keeps the settings for automatic play, at any place.
void ReplaceTeam(DeckData& deck, const std::array<int64_t, DeckData::kPlaces>& units);
/// Whoever stands there makes room for friends if he has no bond in the team, or the least power.
void AddTogether(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& friends);
void FillWithBest(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates);
/// Whether there is nothing to fill: no place is free, or an open star wants no more pupils than it has.
bool IsDeckComplete(const GameInfo& info, const BattlePlan& plan);
/// The same, up to as few as the open star wants.
void FillForStar(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates);
/// How many more filling would bring, of those whom the player has.
int CountFreePlaces(const GameInfo& info, const BattlePlan& plan);
/// Those who stand beside a friend.
int CountBound(const GameInfo& info, const BattlePlan& plan);
/// Whether in the other team a beginner takes the place of somebody whom the player has trained.
bool BenchesTheTrained(const GameInfo& info, const BattlePlan& plan, const BattlePlan& other);
/// Worth more in this battle.
bool IsBetterTeam(const GameInfo& info, const BattlePlan& plan, const BattlePlan& other);
/// Whether a team that is filled anew would be stronger, because somebody has joined or grown since.
bool HasFallenBehind(const GameInfo& info, const BattlePlan& plan);
/// Chooses among all, or among these, whoever stood there before.
void FillAnew(const GameInfo& info, BattlePlan& plan);
void FillAnew(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates);
/// Puts the strongest team in the place of a complete one. False if that would be no gain.
bool StrengthenDeck(const GameInfo& info, BattlePlan& plan);
/// The most powerful of those whose aura has an effect here. Gives whether there is one.
bool ChooseLeader(const GameInfo& info, BattlePlan& plan);
