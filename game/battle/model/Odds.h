/// What a team may expect of a battle, before it begins: the battle is fought a few times, always with the same luck. Power alone
/// doesn't know, for elements, bonds and healers decide a battle, too.
#pragma once

#include "game/battle/model/BestTeam.h"

enum class eOdds
{
	Good,
	Costly, // it wins, but somebody falls, which costs a star that is still missing
	Close,
	Hard,    // it mostly loses
	Hopeless // it never wins
};
struct Forecast
{
	eOdds odds = eOdds::Good;
	int wins = 100;  // of a hundred battles on automatic play, which are always the same ones
	int stars = 100; // the victories among them with all stars that a team of this size may win
};
/// No player has a doubt.
bool IsSafe(const Forecast& forecast);
/// Whatever becomes of the stars.
bool IsVictorySafe(const Forecast& forecast);
/// Whoever loses all the same had bad luck, or didn't play as the trial fights do.
bool IsMostlyWon(const Forecast& forecast);
/// Whether the damage counts, as against giants who can't be beaten.
bool IsForDamage(const GameInfo& info, const BattlePlan& plan);
/// Takes some milliseconds. Good where there is nothing to win, as against giants that count damage.
Forecast GetForecast(const GameInfo& info, const BattlePlan& plan);
inline eOdds GetOdds(const GameInfo& info, const BattlePlan& plan) { return GetForecast(info, plan).odds; }
/// A new chapter, storeroom or guardian that isn't safely won, or enemies who are too strong, want a look before the team meets
/// them. Chosen handicaps make them so even where the team has won before.
bool IsWorthALook(const GameInfo& info, const BattlePlan& plan);

/// Whether a team as small as the open star wants it would safely win, and mostly with that star.
bool IsStarWithinReach(const GameInfo& info, const BattlePlan& plan);
/// In how many of a hundred battles the strongest team of that size, or the best part of this one, would win it.
int GetStarChance(const GameInfo& info, const BattlePlan& plan);
/// Whether places are free only for a star that so few can't win yet.
bool IsTooSmallYet(const GameInfo& info, const BattlePlan& plan);

/// Fills the free places, or puts a better team in the place of a complete one. Where it would lose or miss a star, others are
/// tried who suit these enemies better. Whoever stands in a team that isn't complete stays.
void ChooseBestTeam(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates);
/// One more, in a complete team for whoever is missed least. Those whom the lesson recommends stay.
void TakeAlong(const GameInfo& info, BattlePlan& plan, const UnitRef& unit);
/// Whether the team would do as well with him, and better if it had less power.
bool IsWorthTakingAlong(const GameInfo& info, const BattlePlan& plan, const UnitRef& unit);
/// Whether he, trained like that, would help the team much in somebody's place. Who knows, if it never wins?
bool WouldHelp(const GameInfo& info, const BattlePlan& plan, const UnitData& trained);
/// The strongest at home as they would be once trained with what is at hand.
std::vector<UnitData> ListTalents(const GameInfo& info, const BattlePlan& plan);
/// Whom one should train for these enemies, with what is at hand, and what that would bring: one of the team, or somebody at home
/// who would then take a place in it.
struct Training
{
	const UnitData* pupil = nullptr;
	Forecast later;
};
/// Nothing if nobody's training would bring clearly more victories, or stars.
std::optional<Training> FindWorthTraining(const GameInfo& info, const BattlePlan& plan, const Forecast& now);
/// The best team if it would do clearly better, as a player sees it.
std::optional<DeckData> FindBetterTeam(const GameInfo& info, const BattlePlan& plan, const Forecast& now);
/// Puts the strongest or the best team into the plan if its own isn't safe and does no better. Gives what to expect of it.
Forecast TakeBetterTeam(const GameInfo& info, BattlePlan& plan);
/// Why the best team isn't the most powerful one: what to expect of either.
struct Trials
{
	Forecast own, stronger;
};
/// Nothing if no team has more power, the one `before` among them, or if one that has more does as well.
std::optional<Trials> CompareWithStronger(const GameInfo& info, const BattlePlan& plan, const DeckData& before = {});
/// Whether somebody at home should take a place in a complete team, or a smaller team would win a star.
bool HasStrongerTeam(const GameInfo& info, const BattlePlan& plan);

/// Whether somebody at home would do much better in a complete team that may lose: one trial after the other, as all of them
/// together take too long for a frame.
class MatchSearch
{
public:
	MatchSearch(const GameInfo& info, const BattlePlan& plan);

	/// Tries one more team. Nothing while others are left.
	std::optional<bool> Try();

private:
	const GameInfo& _info;
	BattlePlan _plan;
	DeckData _own;
	std::vector<DeckData> _others;
	int _least = -1;
};
