#include "game/battle/model/Odds.h"

#include "game/battle/model/BattleDriver.h"
#include "game/rules/DeckEditing.h"
#include "game/rules/Decks.h"
#include "game/rules/Growth.h"
#include "game/rules/Locks.h"
#include "game/rules/StageChoice.h"
#include "game/rules/StageLimits.h"
#include "game/rules/StageProgress.h"
#include "game/state/ArenaData.h"
#include "game/state/GameInfo.h"

#include <bit>
#include <cmath>
#include <limits>
#include <ranges>

using enum eBattleType;

constexpr int kBattles = 40;   // enough to sort out most teams
constexpr int kPatience = 8;   // battles that a team may lose from the start while others are still to be tried
constexpr int kMostPoints = 5; // a victory with all stars
constexpr int kMaxTurns = 100; // three times as many as a usual battle takes

static bool IsForVictory(const GameInfo& info, const BattlePlan& plan)
{
	if (plan.IsArena())
		return plan.setting != eBattleSettingType::ARENA_DEFENCE && info.ArenaInfoData->MatchTeamInfo;
	return !plan.IsRoguelite() && !GetStageEnemies(info, plan).boss;
}

bool IsForDamage(const GameInfo& info, const BattlePlan& plan)
{
	return !plan.IsArena() && !plan.IsRoguelite() && GetStageEnemies(info, plan).boss;
}

/// Whether trial fights tell one team from another.
static bool IsMeasured(const GameInfo& info, const BattlePlan& plan)
{
	return IsForVictory(info, plan) || IsForDamage(info, plan);
}

struct Outcome
{
	int wins = 0;
	int points = 0; // for victories, and more for those that bring a star which is still missing
	int full = 0;   // victories with all stars that a team of this size may win

	int MissedStars() const { return wins * kMostPoints - points; }
};

/// In as many battles as try out a team, half a per cent more damage is worth a point.
static int RateDamage(const BattleSetup& setup, int battles, int firstSeed)
{
	double damage = 0;
	for (int seed = 0; seed < battles; seed++)
	{
		BattleModel battle(setup, static_cast<uint64_t>(firstSeed + seed));
		FightBattle(battle, { .maxTurns = kMaxTurns });
		damage += battle.Field().RaidTotalDamage;
	}
	return static_cast<int>(std::log1p(damage / battles) * battles * kMostPoints);
}

/// Of the stars that a stage still has, one asks for fewer pupils than this team has.
static int CountTooLarge(const GameInfo& info, const BattlePlan& plan)
{
	const int most = GetOpenStarLimit(info, plan.Row());
	return most > 0 && GetDeckUnitCnt(plan.deck) > most ? 1 : 0;
}

/// Nothing as soon as there can't be more points than `least`, or if the first battles are all lost.
static Outcome Fight(const GameInfo& info, const BattlePlan& plan, int least = -1, int battles = kBattles, int firstSeed = 0,
	int patience = kPatience)
{
	if (!IsMeasured(info, plan))
		return { battles, battles * kMostPoints };
	if (GetDeckUnits(info, plan.deck).empty())
		return {};
	const BattleSetup setup = MakeBattleSetup(info, plan);
	if (IsForDamage(info, plan))
	{
		const int points = RateDamage(setup, battles, firstSeed);
		return points > least ? Outcome{ battles, points } : Outcome{};
	}
	const StageRow* stage = plan.Row();
	const bool lacksStars = stage && stage->StarType == eStarType::YELLOW_STAR && !IsStageSkip(info, *stage);
	const int tooLarge = CountTooLarge(info, plan);
	Outcome outcome;
	for (int seed = 0; seed < battles; seed++)
	{
		BattleModel battle(setup, static_cast<uint64_t>(firstSeed + seed));
		if (FightBattle(battle, { .maxTurns = kMaxTurns }) == eBattleEndFlag::BattleWin)
		{
			const int missed = lacksStars ? stage->StarMaxCnt - battle.GetStars() : 0;
			outcome.wins++;
			outcome.points += kMostPoints - missed;
			outcome.full += missed <= tooLarge;
		}
		const int fought = seed + 1;
		if ((outcome.wins == 0 && fought == patience) || outcome.points + (battles - fought) * kMostPoints <= least)
			return {};
	}
	return outcome;
}

static Outcome FightHundred(const GameInfo& info, const BattlePlan& plan)
{
	constexpr int kAll = 100; // to the last one: nobody should win what was called hopeless
	if (!IsForVictory(info, plan))
		return { kAll, kAll * kMostPoints, kAll };
	constexpr int kFresh = 1000; // the best team has been chosen for its luck in the first battles
	return Fight(info, plan, -1, kAll, kFresh, kAll);
}

static eOdds JudgeOutcome(const GameInfo& info, const BattlePlan& plan, const Outcome& outcome)
{
	constexpr int kMostlyWon = 85, kOftenWon = 40;
	const int wins = outcome.wins;
	if (wins >= kMostlyWon)
		return outcome.MissedStars() - wins * CountTooLarge(info, plan) > wins / 5 ? eOdds::Costly : eOdds::Good;
	if (wins >= kOftenWon)
		return eOdds::Close;
	return wins > 0 ? eOdds::Hard : eOdds::Hopeless;
}

Forecast GetForecast(const GameInfo& info, const BattlePlan& plan)
{
	const Outcome outcome = FightHundred(info, plan);
	return { JudgeOutcome(info, plan, outcome), outcome.wins, outcome.full };
}

bool IsWorthALook(const GameInfo& info, const BattlePlan& plan)
{
	const std::vector<const StageMonsterRow*> enemies = GetStageEnemies(info, plan).monsters;
	const bool hasGuardian = std::ranges::any_of(enemies, [](const StageMonsterRow* monster) { return monster->IsBoss > 0; });
	const bool isNew = !IsStageClear(info, plan.Row());
	const bool beginsChapter = plan.battleType == QUEST_CAMPAIGN && plan.Row()->Section == 1;
	const bool isStoreroom = plan.battleType == QUEST_DUNGEON; // whose grades lie far apart
	const Forecast forecast = GetForecast(info, plan);
	const bool isSafe = forecast.odds == eOdds::Good && forecast.wins == 100;
	return (isNew && !isSafe && (hasGuardian || beginsChapter)) ||
		forecast.odds >= (isNew && isStoreroom ? eOdds::Costly : eOdds::Hard);
}

// The best team -----------------------------------------------------------------------------------------------------------

/// Nearly always a victory, and mostly with all stars that a team of this size may win. Damage is never enough.
static int GetEnoughPoints(const GameInfo& info, const BattlePlan& plan)
{
	if (IsForDamage(info, plan))
		return std::numeric_limits<int>::max();
	constexpr float kNearlyAll = 0.95f;
	return static_cast<int>(kNearlyAll * static_cast<float>(kBattles * (kMostPoints - CountTooLarge(info, plan))));
}

/// The points of as many battles, from four times as many others: the best of many teams is often only the luckiest.
static int Rate(const GameInfo& info, const BattlePlan& plan)
{
	const int times = IsForDamage(info, plan) ? 1 : 4; // giants take their time, and damage depends less on luck
	return Fight(info, plan, -1, times * kBattles, kBattles).points / times;
}

static std::vector<UnitRef> ListEligible(const GameInfo& info, const BattlePlan& plan)
{
	return ListPickerUnits(info, plan, {}, true).eligible;
}

constexpr int kNoticed = 10; // points; less may be luck

/// Whether it is no worse against these enemies, or wins anyway.
static bool DoesAsWell(const GameInfo& info, const BattlePlan& other, const BattlePlan& plan)
{
	const int enough = GetEnoughPoints(info, plan);
	return Fight(info, other).points >= enough || Rate(info, other) >= std::min(Rate(info, plan), enough);
}

/// Less power must pay: whoever has trained somebody wants to see him fight.
static bool IsWorthTheChange(const GameInfo& info, const BattlePlan& other, const BattlePlan& plan)
{
	const bool costsPower = GetDeckPower(info, &other.deck) < GetDeckPower(info, &plan.deck);
	if (costsPower && IsMeasured(info, plan) && MayField(info, plan))
		return Rate(info, other) >= Rate(info, plan) + kNoticed;
	return DoesAsWell(info, other, plan);
}

/// Bonds are no reason to stay with a team that loses or misses a star where another one doesn't.
static bool IsSafer(const GameInfo& info, BattlePlan& other, const BattlePlan& plan)
{
	const eOdds odds = GetOdds(info, plan);
	if (odds == eOdds::Good)
		return false;
	FillAnew(info, other = plan);
	return MayField(info, other) && GetOdds(info, other) < odds;
}

static void KeepStrongest(const GameInfo& info, std::vector<UnitRef>& units, size_t count)
{
	std::ranges::stable_sort(units, std::greater(), [&info](const UnitRef& unit) { return unit->GetUnitPower(info); });
	units.resize(std::min(units.size(), count));
}

/// The best copy of each pupil who isn't in the team and may be.
static std::vector<UnitRef> ListNewcomers(const GameInfo& info, const BattlePlan& plan, const std::vector<UnitRef>& candidates)
{
	const std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	std::vector<UnitRef> newcomers = candidates;
	std::erase_if(newcomers, [&](const UnitRef& unit) {
		return unit != FindBestCopy(candidates, unit->TableID) || !MayField(info, plan, *unit) ||
			std::ranges::any_of(team, [&unit](const UnitData* member) { return member->TableID == unit->TableID; });
	});
	constexpr size_t kAgainstGiants = 6; // who make the battles long
	if (IsForDamage(info, plan))
		KeepStrongest(info, newcomers, kAgainstGiants);
	return newcomers;
}

/// Whoever has learnt too little for somebody's place: nobody would trust such a team. Not if another stays who has learnt no
/// more, nor in the place of a beginner.
static bool IsTooGreen(const GameInfo& info, const BattlePlan& plan, const UnitData& unit, const UnitData& leaving)
{
	const auto isNoBetter = [&](const UnitData* member) {
		return member->TableID != leaving.TableID && member->Level <= unit.Level;
	};
	return IsBeginner(info, unit, leaving.Level) && !IsBeginner(info, leaving, GetEnemyLevel(info, plan)) &&
		!(IsCheckTrainedUnit(unit) && std::ranges::any_of(GetDeckUnits(info, plan.deck), isNoBetter));
}

constexpr int kStarPoints = kBattles * (kMostPoints - 1); // one of five missed, on average

/// Whoever loses more than one in twenty has a doubt.
constexpr int kSafeWins = 95;
bool IsVictorySafe(const Forecast& forecast) { return forecast.wins >= kSafeWins; }
bool IsSafe(const Forecast& forecast) { return forecast.odds == eOdds::Good && IsVictorySafe(forecast); }

bool IsMostlyWon(const Forecast& forecast)
{
	constexpr int kMostly = 60;
	return forecast.wins >= kMostly;
}

/// Whether the star for a small team is the only one missing. Players then replay the lesson just for it.
static bool LacksOnlySmallTeam(const GameInfo& info, const StageRow* stage)
{
	return GetOpenStarLimit(info, stage) > 0 && GetStageStars(info, *stage) + 1 == stage->StarMaxCnt;
}

static int GetLeastStarPoints(const GameInfo& info, const BattlePlan& plan)
{
	return LacksOnlySmallTeam(info, plan.Row()) ? kBattles * kMostPoints / 2 : kStarPoints;
}

/// Nobody wants to lose a battle for a star that can wait, but many would try twice for it. For the
/// last one a lower chance is enough.
static bool WinsStarSafely(const GameInfo& info, const BattlePlan& plan)
{
	constexpr int kWorthATry = 60, kWorthAReturn = 50;
	const int least = GetLeastStarPoints(info, plan);
	if (Fight(info, plan, least - 1).points < least)
		return false;
	const Forecast forecast = GetForecast(info, plan);
	return LacksOnlySmallTeam(info, plan.Row()) ? forecast.stars >= kWorthAReturn
												: IsVictorySafe(forecast) && forecast.stars >= kWorthATry;
}

/// The same team, or the first one with another member that safely wins the open star. Gives whether there is any.
static bool FindStarWinners(
	const GameInfo& info, BattlePlan& team, const DeckData& staying, const std::vector<UnitRef>& candidates)
{
	constexpr size_t kOthers = 2; // to be tried in each place
	if (WinsStarSafely(info, team))
		return true;
	const BattlePlan first = team;
	std::vector<UnitRef> others = ListNewcomers(info, first, candidates);
	KeepStrongest(info, others, kOthers);
	for (int slot = 0; slot < first.maxCount; slot++)
		for (const UnitRef& unit : others)
		{
			const UnitRef leaving = first.UnitAt(info, slot);
			if (!leaving || std::ranges::count(staying.UnitUIDList, first.KeyOf(*leaving)) > 0 ||
				IsTooGreen(info, first, *unit, *leaving))
				continue;
			team = first;
			team.deck.ChangeUnit(slot, first.KeyOf(*unit));
			if (MayField(info, team) && WinsStarSafely(info, team))
				return true;
		}
	return false;
}

/// The same team with each of the others as its leader.
static std::vector<DeckData> ListLeaders(const GameInfo& info, const BattlePlan& plan)
{
	std::vector<DeckData> others;
	for (int slot = 1; slot < plan.maxCount; slot++)
		if (plan.UnitAt(info, slot))
		{
			others.push_back(plan.deck);
			SwapDeckUnits(others.back(), 0, slot);
		}
	return others;
}

/// Each choice of as many of them as the open star wants.
static std::vector<DeckData> ListSmallTeams(const GameInfo& info, const BattlePlan& plan, const std::vector<UnitRef>& pupils)
{
	const int most = GetOpenStarLimit(info, plan.Row());
	std::vector<DeckData> teams;
	for (unsigned chosen = 0; chosen < 1u << pupils.size(); chosen++)
	{
		if (std::popcount(chosen) != most)
			continue;
		std::vector<UnitRef> units;
		for (size_t i = 0; i < pupils.size(); i++)
			if ((chosen >> i & 1) != 0)
				units.push_back(pupils[i]);
		BattlePlan small = plan;
		SetDeckUnits(small, units);
		if (MayField(info, small))
			teams.push_back(small.deck);
	}
	return teams;
}

static std::vector<DeckData> ListSmallerTeams(const GameInfo& info, const BattlePlan& plan)
{
	std::vector<UnitRef> team;
	for (int slot = 0; slot < plan.maxCount; slot++)
		if (const UnitRef unit = plan.UnitAt(info, slot))
			team.push_back(unit);
	return ListSmallTeams(info, plan, team);
}

/// Whoever stays, the strongest of the trained, and of the others those first whose element has the advantage.
static std::vector<UnitRef> ListStarHopes(const GameInfo& info, const BattlePlan& staying, const std::vector<UnitRef>& candidates)
{
	constexpr size_t kStrongest = 5, kMost = 7; // or the trials would take too long
	const std::vector<UnitRef> trained = ListTrainedUnits(info, staying);
	std::vector<UnitRef> hopes = ListNewcomers(info, staying, candidates);
	std::erase_if(hopes, [&trained](const UnitRef& unit) { return std::ranges::count(trained, unit) == 0; });
	KeepStrongest(info, hopes, hopes.size());
	const std::vector<eUnitAttributeType> enemies = GetEnemyAttributes(info, staying);
	std::ranges::stable_partition(hopes | std::views::drop(kStrongest), [&](const UnitRef& unit) {
		const Matchup matchup = GetMatchup(info, unit->TableData->AttributeType, enemies);
		return matchup.strong > matchup.weak;
	});
	for (int slot = staying.maxCount - 1; slot >= 0; slot--)
		if (const UnitRef unit = staying.UnitAt(info, slot))
			hopes.insert(hopes.begin(), unit);
	hopes.resize(std::min(hopes.size(), kMost));
	return hopes;
}

/// Whether one of the teams wins the star. Each member is tried as its leader where it comes close.
static bool FindStarWinnersAmong(const GameInfo& info, BattlePlan& team, const std::vector<DeckData>& decks)
{
	const int least = GetLeastStarPoints(info, team);
	return std::ranges::any_of(decks, [&](const DeckData& deck) {
		team.deck = deck;
		if (Fight(info, team, least - 1).points < least)
			return false;
		std::vector<DeckData> led = ListLeaders(info, team);
		led.insert(led.begin(), deck);
		return std::ranges::any_of(led, [&](const DeckData& other) {
			team.deck = other;
			return WinsStarSafely(info, team);
		});
	});
}

/// As small as the open star wants it, if that would safely win the star. Whoever stands in a team that isn't complete stays.
/// Gives whether it has changed.
static bool ChooseSmallTeam(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates)
{
	const int most = GetOpenStarLimit(info, plan.Row()), size = GetDeckUnitCnt(plan.deck);
	if (most == 0 || size == most)
		return false;
	BattlePlan staying = plan;
	if (size > most)
		SetDeckUnits(staying, {});
	const auto keepsThem = [&](const DeckData& deck) {
		return std::ranges::all_of(
			staying.deck.UnitUIDList, [&deck](int64_t unit) { return std::ranges::count(deck.UnitUIDList, unit) > 0; });
	};
	BattlePlan small = staying;
	FillForStar(info, small, candidates);
	if (!FindStarWinners(info, small, staying.deck, candidates) &&
		!FindStarWinnersAmong(info, small, ListSmallerTeams(info, plan)))
	{
		std::vector<DeckData> others = ListSmallTeams(info, plan, ListStarHopes(info, staying, candidates));
		std::erase_if(others, std::not_fn(keepsThem));
		if (!FindStarWinnersAmong(info, small, others))
			return false;
	}
	plan.deck = small.deck;
	return true;
}

bool IsStarWithinReach(const GameInfo& info, const BattlePlan& plan)
{
	const int most = GetOpenStarLimit(info, plan.Row()), size = GetDeckUnitCnt(plan.deck);
	if (most > 0 && size == most && MayField(info, plan) && WinsStarSafely(info, plan))
		return true; // others would be chosen, and might not
	BattlePlan small = plan;
	if (size <= most)
		SetDeckUnits(small, {});
	return ChooseSmallTeam(info, small, ListEligible(info, plan));
}

int GetStarChance(const GameInfo& info, const BattlePlan& plan)
{
	BattlePlan small = plan;
	SetDeckUnits(small, {});
	FillForStar(info, small, ListEligible(info, plan));
	int most = GetForecast(info, small).stars;
	for (const DeckData& deck : ListSmallerTeams(info, plan))
	{
		small.deck = deck;
		most = std::max(most, GetForecast(info, small).stars);
	}
	return most;
}

bool IsTooSmallYet(const GameInfo& info, const BattlePlan& plan)
{
	return GetDeckUnitCnt(plan.deck) < plan.maxCount && IsDeckComplete(info, plan) && !IsStarWithinReach(info, plan);
}

/// The teams with somebody else in one place, the leader's last. Those of `staying` keep theirs.
static std::vector<DeckData> ListExchanges(
	const GameInfo& info, const BattlePlan& plan, const DeckData& staying, const std::vector<UnitRef>& newcomers)
{
	std::vector<DeckData> others;
	for (int slot = plan.maxCount - 1; slot >= 0; slot--)
	{
		const UnitRef leaving = plan.UnitAt(info, slot);
		if (!leaving || std::ranges::count(staying.UnitUIDList, plan.KeyOf(*leaving)) > 0)
			continue;
		for (const UnitRef& unit : newcomers)
		{
			BattlePlan other = plan;
			other.deck.ChangeUnit(slot, other.KeyOf(*unit));
			if (!IsTooGreen(info, plan, *unit, *leaving) && MayField(info, other))
				others.push_back(other.deck);
		}
	}
	return others;
}

/// Where one mostly wins anyway, a few victories or stars more save nothing.
static bool IsHardlyBetter(const Forecast& now, const Forecast& before)
{
	constexpr int kWonAnyway = 75, kFew = 10; // of a hundred battles
	return before.wins > kWonAnyway && now.wins < before.wins + kFew && now.stars < before.stars + kFew;
}

static bool IsGoodEnough(const GameInfo& info, const BattlePlan& plan)
{
	return !IsForDamage(info, plan) && IsSafe(GetForecast(info, plan));
}

/// Exchanges one pupil for another if the team does much better so, whatever power it has. Gives whether anybody has come.
static bool ExchangeOne(const GameInfo& info, BattlePlan& plan, const DeckData& staying, const std::vector<UnitRef>& newcomers)
{
	if (IsGoodEnough(info, plan))
		return false;
	const DeckData before = plan.deck;
	int most = Rate(info, plan);
	BattlePlan other = plan;
	for (const DeckData& deck : ListExchanges(info, plan, staying, newcomers))
	{
		other.deck = deck;
		if (Fight(info, other, most - kNoticed).points == 0)
			continue;
		const int points = Rate(info, other);
		const bool isGood = points > most - kNoticed && IsGoodEnough(info, other); // as the player sees it
		if (!isGood && points < most + kNoticed)
			continue;
		most = points;
		plan.deck = deck;
		if (isGood)
			break;
	}
	return plan.deck != before;
}

static void SeekBetterMatch(
	const GameInfo& info, BattlePlan& plan, const DeckData& staying, const std::vector<UnitRef>& candidates)
{
	while (ExchangeOne(info, plan, staying, ListNewcomers(info, plan, candidates)))
	{
	}
}

/// Lets somebody else of the team lead if it does much better so.
static void SeekLeader(const GameInfo& info, BattlePlan& plan)
{
	if (IsGoodEnough(info, plan))
		return;
	BattlePlan other = plan;
	int most = Rate(info, plan) + kNoticed - 1;
	for (const DeckData& deck : ListLeaders(info, plan))
	{
		other.deck = deck;
		if (const int points = Rate(info, other); points > most)
		{
			most = points;
			plan.deck = deck;
		}
	}
}

/// Lets whoever has more power take the place of somebody who isn't missed. Gives whether anybody has come.
static bool AddPower(const GameInfo& info, BattlePlan& plan)
{
	constexpr float kWorthABond = 1.05f; // nobody understands why a legend stays at home for it
	const BattlePlan before = plan;
	int most = GetDeckPower(info, &plan.deck);
	const float forABond = static_cast<float>(most) * kWorthABond;
	for (const UnitRef& unit : ListNewcomers(info, plan, ListEligible(info, plan)))
		for (int slot = 0; slot < plan.maxCount; slot++)
		{
			const UnitRef leaving = before.UnitAt(info, slot);
			if (!leaving || IsTooGreen(info, before, *unit, *leaving))
				continue;
			BattlePlan other = before;
			other.deck.ChangeUnit(slot, other.KeyOf(*unit));
			const int power = GetDeckPower(info, &other.deck);
			const bool partsFriends = CountBound(info, other) < CountBound(info, before);
			if (power <= most || (partsFriends && static_cast<float>(power) < forABond) || !MayField(info, other) ||
				!DoesAsWell(info, other, before))
				continue;
			most = power;
			plan.deck = other.deck;
		}
	return plan.deck != before.deck;
}

/// Whether somebody of the team has learnt far less than others who could come.
static bool HasBeginner(const GameInfo& info, const BattlePlan& plan, const std::vector<UnitRef>& trained)
{
	return std::ranges::any_of(GetDeckUnits(info, plan.deck),
		[&](const UnitData* unit) { return std::ranges::count(trained, unit->UnitUID, &UnitData::UnitUID) == 0; });
}

/// Beginners only come to save the battle, or its stars.
static void PreferTheTrained(const GameInfo& info, BattlePlan& plan)
{
	const std::vector<UnitRef> trained = ListTrainedUnits(info, plan);
	if (!IsForVictory(info, plan) || !HasBeginner(info, plan, trained))
		return;
	BattlePlan other = plan;
	FillAnew(info, other, trained);
	SeekBetterMatch(info, other, {}, trained);
	if (MayField(info, other) && IsHardlyBetter(GetForecast(info, plan), GetForecast(info, other)))
		plan.deck = other.deck;
}

/// Whoever has trained somebody wants to see him fight: he comes in the place of somebody far behind if hardly any power is lost.
static void FieldTheTrained(const GameInfo& info, BattlePlan& plan)
{
	constexpr int kMuch = 10; // levels
	constexpr float kNearlyAll = 0.98f;
	const float least = kNearlyAll * static_cast<float>(GetDeckPower(info, &plan.deck));
	for (const UnitRef& unit : ListNewcomers(info, plan, ListEligible(info, plan)))
		for (int slot = 0; slot < plan.maxCount; slot++)
		{
			const UnitRef leaving = plan.UnitAt(info, slot);
			if (!leaving || unit->Level < leaving->Level + kMuch)
				continue;
			BattlePlan other = plan;
			other.deck.ChangeUnit(slot, other.KeyOf(*unit));
			if (static_cast<float>(GetDeckPower(info, &other.deck)) < least || CountBound(info, other) < CountBound(info, plan) ||
				!MayField(info, other) || !DoesAsWell(info, other, plan))
				continue;
			plan.deck = other.deck;
			break;
		}
}

/// By the forecast that the player sees. It has other luck than the fights that chose the team.
static bool LooksWorse(const GameInfo& info, const BattlePlan& plan, const DeckData& before)
{
	BattlePlan other = plan;
	other.deck = before;
	if (GetDeckUnitCnt(before) != GetDeckUnitCnt(plan.deck) || !MayField(info, other))
		return false;
	if (IsForDamage(info, plan))
		return Rate(info, plan) < Rate(info, other);
	const Forecast now = GetForecast(info, plan), then = GetForecast(info, other);
	return now.odds >= then.odds && now.wins < then.wins;
}

/// Nobody understands why somebody trained stays at home for a few victories more, or why a team has less power.
static bool IsNoGain(const GameInfo& info, const BattlePlan& plan, const DeckData& before)
{
	BattlePlan other = plan;
	other.deck = before;
	if (LooksWorse(info, plan, before))
		return true;
	const bool isPuzzling = GetDeckPower(info, &plan.deck) <= GetDeckPower(info, &before) || BenchesTheTrained(info, other, plan);
	return isPuzzling && IsForVictory(info, plan) && GetDeckUnitCnt(before) == GetDeckUnitCnt(plan.deck) &&
		MayField(info, other) && IsHardlyBetter(GetForecast(info, plan), GetForecast(info, other));
}

void ChooseBestTeam(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates)
{
	if (IsTooSmallYet(info, plan))
		SetDeckUnits(plan, {}); // the star can wait, and the whole team wins sooner
	const DeckData staying = plan.deck;
	const bool wasComplete = IsDeckComplete(info, plan);
	if (!ChooseSmallTeam(info, plan, candidates) && !wasComplete)
		FillWithBest(info, plan, candidates);
	if (!wasComplete && !GetDeckUnits(info, staying).empty())
		return SeekBetterMatch(info, plan, staying, candidates);
	if (BattlePlan trained = plan; !IsGoodEnough(info, plan)) // from where the search finds other teams
	{
		const std::vector<UnitRef> learnt = ListTrainedUnits(info, plan);
		FillAnew(info, trained, learnt);
		if (MayField(info, trained) && Rate(info, trained) + (HasBeginner(info, plan, learnt) ? kNoticed : 0) > Rate(info, plan))
			plan.deck = trained.deck;
	}
	constexpr int kMostRounds = 4;
	DeckData before;
	for (int round = 0; round < kMostRounds && plan.deck != before; round++) // or the next tap would find a better one
	{
		before = plan.deck;
		BattlePlan stronger = plan;
		if ((StrengthenDeck(info, stronger) && IsWorthTheChange(info, stronger, plan)) || IsSafer(info, stronger, plan))
			plan.deck = stronger.deck;
		SeekBetterMatch(info, plan, {}, ListEligible(info, plan));
		SeekLeader(info, plan);
		while (IsForVictory(info, plan) && AddPower(info, plan))
		{
		}
	}
	PreferTheTrained(info, plan);
	FieldTheTrained(info, plan);
	if (BattlePlan fresh = plan; !IsMeasured(info, plan)) // power alone decides
	{
		FillAnew(info, fresh);
		if (GetDeckPower(info, &fresh.deck) > GetDeckPower(info, &plan.deck) || !MayField(info, plan))
			plan.deck = fresh.deck;
	}
	if (wasComplete && IsNoGain(info, plan, staying))
		plan.deck = staying;
	BattlePlan led = plan;
	if (!GetLeaderSkill(info, plan) && ChooseLeader(info, led) && !LooksWorse(info, led, plan.deck))
		plan.deck = led.deck;
}

void TakeAlong(const GameInfo& info, BattlePlan& plan, const UnitRef& unit)
{
	if (!IsDeckComplete(info, plan))
		return AddTogether(info, plan, { unit });
	const std::vector<int> advised = GetRecommendedIds(plan.recommended, eRecType::Unit);
	struct Option
	{
		DeckData deck;
		int points = 0, power = 0;
	};
	std::vector<Option> options;
	for (int slot = 0; slot < plan.maxCount; slot++)
	{
		const UnitRef leaving = plan.UnitAt(info, slot);
		if (!leaving || std::ranges::count(advised, leaving->TableID) > 0)
			continue;
		BattlePlan other = plan;
		other.deck.ChangeUnit(slot, plan.KeyOf(*unit));
		if (MayField(info, other))
			options.push_back({ other.deck, Fight(info, other).points, GetDeckPower(info, &other.deck) });
	}
	if (options.empty())
		return AddTogether(info, plan, { unit });
	const int most = std::ranges::max(options, {}, &Option::points).points;
	std::erase_if(options, [most](const Option& option) { return option.points <= most - kNoticed; });
	const auto replacesLeader = [&plan](const Option& option) { return option.deck.UnitUIDList[0] != plan.deck.UnitUIDList[0]; };
	if (!std::ranges::all_of(options, replacesLeader))
		std::erase_if(options, replacesLeader);
	plan.deck = std::ranges::max(options, {}, &Option::power).deck;
}

bool IsWorthTakingAlong(const GameInfo& info, const BattlePlan& plan, const UnitRef& unit)
{
	if (!IsDeckComplete(info, plan))
		return true;
	BattlePlan joined = plan;
	TakeAlong(info, joined, unit);
	return IsMeasured(info, plan) ? IsWorthTheChange(info, joined, plan)
								  : GetDeckPower(info, &joined.deck) >= GetDeckPower(info, &plan.deck);
}

/// For whoever has trained somebody for it.
static bool LooksMuchBetter(const GameInfo& info, const BattlePlan& plan, const Forecast& before)
{
	constexpr int kMuch = 5; // of a hundred battles
	const Forecast now = GetForecast(info, plan);
	return now.odds < before.odds || now.wins >= before.wins + kMuch;
}

bool WouldHelp(const GameInfo& info, const BattlePlan& plan, const UnitData& trained)
{
	const Forecast before = GetForecast(info, plan);
	const int own = Fight(info, plan).points, least = own + kNoticed;
	for (int slot = 0; slot < plan.maxCount && own > 0; slot++)
	{
		BattlePlan other = plan;
		other.deck.ChangeUnit(slot, plan.KeyOf(trained));
		other.trained = trained;
		if (MayField(info, other) && Fight(info, other, least - 1).points >= least && LooksMuchBetter(info, other, before))
			return true;
	}
	return own == 0;
}

std::vector<UnitData> ListTalents(const GameInfo& info, const BattlePlan& plan)
{
	constexpr size_t kTried = 3; // each of them in every place
	std::vector<UnitData> talents;
	for (const UnitRef& unit : ListNewcomers(info, plan, ListEligible(info, plan)))
	{
		UnitData trained = *unit;
		trained.Level = GetLevelAtHand(info, unit);
		if (trained.Level > unit->Level)
			talents.push_back(trained);
	}
	std::ranges::stable_sort(talents, std::greater(), [&info](const UnitData& unit) { return unit.GetUnitPower(info); });
	if (talents.size() > kTried)
		talents.erase(talents.begin() + kTried, talents.end());
	return talents;
}

/// What to expect once he has come along, trained like that.
static Forecast ForecastWith(const GameInfo& info, BattlePlan plan, const UnitData& trained)
{
	plan.trained = trained;
	TakeAlong(info, plan, info.GetUnitData(trained.UnitUID));
	return GetForecast(info, plan);
}

std::optional<Training> FindWorthTraining(const GameInfo& info, const BattlePlan& plan, const Forecast& now)
{
	constexpr int kMuch = 8; // victories and stars of a hundred battles
	if (IsSafe(now))
		return std::nullopt;
	std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	std::ranges::stable_sort(team, {}, &UnitData::Level);
	std::optional<Training> best;
	int most = now.wins + now.stars + kMuch - 1;
	for (const UnitData* member : team)
	{
		BattlePlan other = plan;
		other.trained = *member;
		other.trained->Level = GetLevelAtHand(info, info.GetUnitData(member->UnitUID));
		if (other.trained->Level <= member->Level)
			continue;
		const Forecast later = GetForecast(info, other);
		if (later.wins + later.stars > most)
		{
			most = later.wins + later.stars;
			best = { member, later };
		}
	}
	if (best) // somebody of the team would have to stay at home, trained as he is
		most += kMuch;
	for (const UnitData& talent : ListTalents(info, plan))
		if (const Forecast later = ForecastWith(info, plan, talent); later.wins + later.stars > most)
		{
			most = later.wins + later.stars;
			best = { info.UnitList.Look(talent.UnitUID), later };
		}
	return best;
}

std::optional<DeckData> FindBetterTeam(const GameInfo& info, const BattlePlan& plan, const Forecast& now)
{
	if (IsSafe(now))
		return std::nullopt;
	BattlePlan best = plan;
	ChooseBestTeam(info, best, ListEligible(info, plan));
	return best.deck != plan.deck && LooksMuchBetter(info, best, now) ? std::optional(best.deck) : std::nullopt;
}

Forecast TakeBetterTeam(const GameInfo& info, BattlePlan& plan)
{
	Forecast now = GetForecast(info, plan);
	const auto take = [&](const DeckData& deck) {
		BattlePlan other = plan;
		other.deck = deck;
		const Forecast forecast = GetForecast(info, other);
		if (std::pair(forecast.wins, forecast.stars) < std::pair(now.wins, now.stars))
			return;
		plan.deck = deck;
		now = forecast;
	};
	if (BattlePlan strongest = plan; !IsSafe(now) && StrengthenDeck(info, strongest))
		take(strongest.deck);
	if (const auto better = now.odds >= eOdds::Hard ? FindBetterTeam(info, plan, now) : std::nullopt)
		take(*better);
	return now;
}

/// Whether a stronger or a newly filled team would win as well or more often.
static bool WouldOthersDoBetter(const GameInfo& info, const BattlePlan& plan)
{
	BattlePlan other = plan;
	const bool alwaysWins = IsForVictory(info, plan) && GetForecast(info, plan).wins == 100; // more power would change nothing
	const bool hasPower =
		!alwaysWins && StrengthenDeck(info, other) && IsWorthTheChange(info, other, plan) && !IsNoGain(info, other, plan.deck);
	return hasPower || (IsSafer(info, other, plan) && !IsNoGain(info, other, plan.deck));
}

bool HasStrongerTeam(const GameInfo& info, const BattlePlan& plan)
{
	BattlePlan small = plan;
	return WouldOthersDoBetter(info, plan) || ChooseSmallTeam(info, small, ListEligible(info, plan));
}

MatchSearch::MatchSearch(const GameInfo& info, const BattlePlan& plan)
	: _info(info), _plan(plan), _own(plan.deck),
	  _others(ListExchanges(info, plan, {}, ListNewcomers(info, plan, ListEligible(info, plan))))
{
	std::ranges::move(ListLeaders(info, plan), std::back_inserter(_others));
	std::ranges::reverse(_others); // the last comes first
}

std::optional<bool> MatchSearch::Try()
{
	if (_least < 0)
		_least = Rate(_info, _plan) + kNoticed;
	else if (_others.empty())
		return false;
	else
	{
		_plan.deck = _others.back();
		_others.pop_back();
		if (Fight(_info, _plan, _least - 1).points > 0 && Rate(_info, _plan) >= _least && !IsNoGain(_info, _plan, _own))
			return true;
	}
	return std::nullopt;
}

std::optional<Trials> CompareWithStronger(const GameInfo& info, const BattlePlan& plan, const DeckData& before)
{
	if (!IsForVictory(info, plan) || !IsDeckComplete(info, plan))
		return {};
	BattlePlan stronger = plan;
	const int power = GetDeckPower(info, &plan.deck);
	if (GetDeckPower(info, &before) > power)
		stronger.deck = before;
	else if (!StrengthenDeck(info, stronger) || GetDeckPower(info, &stronger.deck) <= power)
		return {};
	const Trials trials{ GetForecast(info, plan), GetForecast(info, stronger) };
	const auto sum = [](const Forecast& forecast) { return forecast.wins + forecast.stars; };
	return sum(trials.own) > sum(trials.stronger) ? std::optional(trials) : std::nullopt;
}
