/*
 * Puts together and judges teams for the player's deck. Candidates are first narrowed to those who
 * may fight, one per character. Complete then finds a team that meets the stage limits, and
 * SeekWorth exchanges its new members as long as TeamWorth rates the result higher. The public
 * functions fill free places, build anew or compare on copies of the plan, so a deck changes only
 * once the outcome is known to be wanted. Unit pointers serve as identities throughout, so the
 * units must stay in place during a call.
 */
#include "game/battle/model/BestTeam.h"

#include "game/rules/Arena.h"
#include "game/rules/DeckEditing.h"
#include "game/rules/Decks.h"
#include "game/rules/StageProgress.h"
#include "game/rules/UnitSkills.h"
#include "game/state/ArenaData.h"
#include "game/state/UnitStatSheet.h"

#include <cmath>

int GetOpenStarLimit(const GameInfo& info, const StageRow* stage)
{
	// Callers read 0 as no star limit to aim at, and so test for more than 0.
	return stage && !IsStageSkip(info, *stage) ? GetStarTeamLimit(info, *stage) : 0;
}

int GetEnemyLevel(const GameInfo& info, const BattlePlan& plan)
{
	int highest = 0;
	// The highest level counts, not the average. It stays 0 without enemies, which switches off
	// the training penalty in TeamWorth.
	for (const StageMonsterRow* monster : GetStageEnemies(info, plan).monsters)
		highest = std::max(highest, monster->Level);
	if (plan.setting == eBattleSettingType::ARENA_ATTACK && info.ArenaInfoData->MatchTeamInfo)
		for (const ArenaUnitInfoData& rival : info.ArenaInfoData->MatchTeamInfo->EnemyInfoList)
			highest = std::max(highest, rival.Level);
	return highest;
}

bool IsTooWeak(int teamPower, int enemyPower)
{
	// Against 10000, a team of 8400 is too weak and one of 8600 is not.
	constexpr float kEnough = 0.85f;
	return static_cast<float>(teamPower) < kEnough * static_cast<float>(enemyPower);
}

static int FindCharacter(const GameInfo& info, const BattlePlan& plan, int tableId)
{
	// Compares table rows, not keys, so another copy of the same character is found as well.
	for (int slot = 0; slot < DeckData::kPlaces; slot++)
		if (const UnitRef unit = plan.UnitAt(info, slot); unit && unit->TableID == tableId)
			return slot;
	return kNoSlot;
}

static int FindFreeSlot(const BattlePlan& plan)
{
	// An empty place holds 0. Places from maxCount on aren't open in this plan, so a gap there
	// doesn't count.
	const int slot = plan.SlotOf(0);
	return slot < plan.maxCount ? slot : kNoSlot;
}

void ReplaceTeam(DeckData& deck, const std::array<int64_t, DeckData::kPlaces>& units)
{
	// The old deck is needed because the loop overwrites it. A unit that moves from place 0 to
	// place 2 must take the setting that stood at 0 before, not what has been written there since.
	// Newcomers have no old setting to carry over.
	const DeckData before = deck;
	for (size_t place = 0; place < units.size(); place++)
	{
		deck.ChangeUnit(static_cast<int>(place), units[place]);
		const auto held = std::ranges::find(before.UnitUIDList, units[place]);
		if (units[place] > 0 && held != before.UnitUIDList.end())
			deck.DeckAutoSkill.UnitAutoSkillList.at(place) =
				before.DeckAutoSkill.UnitAutoSkillList.at(static_cast<size_t>(held - before.UnitUIDList.begin()));
	}
}

static bool IsAmong(const std::vector<UnitRef>& units, int tableId)
{
	return std::ranges::count(units, tableId, [](const UnitRef& unit) { return unit->TableID; }) > 0;
}

void AddTogether(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& friends)
{
	std::vector<const UnitData*> others = GetDeckUnits(info, plan.deck);
	// Members of the same table row as a friend aren't up for leaving, whichever copy they are.
	std::erase_if(others, [&friends](const UnitData* unit) { return IsAmong(friends, unit->TableID); });
	const auto partners = GetRelationPartners(info, plan);
	// False sorts before true, so units without a relation partner leave first, the weakest of
	// them first. Bound units go only when those run out. Partners are looked up by slot, so this
	// must happen before anybody is removed.
	std::ranges::sort(others, {}, [&](const UnitData* unit) {
		const auto slot = static_cast<size_t>(plan.SlotOf(plan.KeyOf(*unit)));
		return std::pair(!partners[slot].empty(), unit->GetUnitPower(info));
	});
	// Signed sizes keep the difference from wrapping below 0. With 4 others, 2 friends and 5
	// places, one has to leave.
	const auto leaving = std::max<std::ptrdiff_t>(std::ssize(others) + std::ssize(friends) - plan.maxCount, 0);
	for (const UnitData* unit : std::span(others).first(static_cast<size_t>(leaving)))
		plan.deck.ChangeUnit(plan.SlotOf(plan.KeyOf(*unit)), 0);
	AddDeckUnits(info, plan, friends);
}

/// Adds the first candidates with which the whole team meets the limits. Gives false, and no more units, if there are none.
static bool Complete(
	std::vector<const UnitData*>& team, size_t size, std::span<const UnitRef> candidates, const StageLimits& limits)
{
	// Gives up a branch early once the places still open can't satisfy the limits. The team must
	// not be larger than the size on entry, as the difference is unsigned.
	if (!CanMeetStageLimits(team, size - team.size(), limits))
		return false;
	if (team.size() == size)
		return true;
	for (size_t next = 0; next < candidates.size(); next++)
	{
		team.push_back(candidates[next].get());
		// Only later candidates are passed on, so no combination is tried twice: A, B, C for two
		// places gives AB, AC, BC. Earlier candidates are thus preferred.
		if (Complete(team, size, candidates.subspan(next + 1), limits))
			return true;
		// Undoing the step leaves the team as it was when the answer is false.
		team.pop_back();
	}
	return false;
}

/// What makes a pupil worth more in one battle than his power alone.
struct Advantages
{
	std::vector<eUnitAttributeType> enemies;
	std::vector<int> advised;
	int enemyLevel = 0;
};

static Advantages AdvantagesIn(const GameInfo& info, const BattlePlan& plan)
{
	return { GetEnemyAttributes(info, plan), GetRecommendedIds(plan.recommended, eRecType::Unit), GetEnemyLevel(info, plan) };
}

/// What teams are worth in one battle: their power, and a little more of it where their elements have the advantage, or where
/// they are advised. That outweighs some training, but makes no beginner strong.
class TeamWorth
{
public:
	// Ratings are remembered per unit for the object's lifetime, so it must not outlive a change
	// to a unit, and `info` must outlive it.
	TeamWorth(const GameInfo& info, Advantages advantages) : _info(info), _sheet(info), _advantages(std::move(advantages)) {}

	float Of(std::span<const UnitData* const> team)
	{
		float worth = 0;
		std::vector<const UnitRow*> rows;
		for (const UnitData* unit : team)
			if (unit && unit->TableData)
			{
				worth += OfUnit(*unit);
				rows.push_back(unit->TableData);
			}
		// The bonus depends on who stands together, so it is worked out for each team and never
		// remembered. Units worth 1000 and 2000 with a bonus of 0.1 give 3300.
		return worth * (1 + GetTeamBonus(_info, rows));
	}

private:
	float OfUnit(const UnitData& unit)
	{
		// The search asks for the same units over and over, so the rating is computed only on
		// first sight of an address.
		const auto [known, isNew] = _units.try_emplace(&unit);
		if (isNew)
			known->second = static_cast<float>(_sheet.PowerOf(unit)) * ElementRate(unit.TableData->AttributeType) *
				(std::ranges::count(_advantages.advised, unit.TableID) > 0 ? kAdviceRate : 1) * TrainingRate(unit.Level);
		return known->second;
	}
	/// Whoever is far below half the enemies' level falls before he has done much. A few levels are no matter.
	float TrainingRate(int level) const
	{
		constexpr float kLeast = 0.1f;
		constexpr int kFew = 10;
		// Enemies of level 100 ask for 40: level 40 counts fully, level 20 half, and level 2 still
		// a tenth. Against low enemies this is 0 or less, so everybody counts fully and the
		// division is never reached.
		const int needed = _advantages.enemyLevel / 2 - kFew;
		return level >= needed ? 1 : std::max(kLeast, static_cast<float>(level) / static_cast<float>(needed));
	}
	float DamageRate(eUnitAttributeType own, eUnitAttributeType other) const
	{
		const UnitAttributeRow* row = _info.GameTable->FindUnitAttribute(
			[=](const UnitAttributeRow& each) { return each.MyAttributeType == own && each.OtherAttributeType == other; });
		// A pair without a row counts as neutral. So does an AttrAccRate of 0, which would
		// otherwise make the divisor in ElementRate 0.
		return row && row->AttrAccRate != 0 ? row->AttrAtkDmgRate * row->AttrAccRate : 1;
	}
	/// An advantage counts when one strikes and when one is struck. In battles it decides only between teams that are about
	/// equal.
	float ElementRate(eUnitAttributeType own) const
	{
		constexpr float kElementWeight = 0.1f;
		float sum = 0;
		// Dealing 1.5 and taking 0.75 is a ratio of 2, which the small exponent flattens to about
		// 1.07.
		for (const eUnitAttributeType enemy : _advantages.enemies)
			sum += std::pow(DamageRate(own, enemy) / DamageRate(enemy, own), kElementWeight);
		// Without known enemies the average would be 0 divided by 0, so the element counts for
		// nothing.
		return _advantages.enemies.empty() ? 1 : sum / static_cast<float>(_advantages.enemies.size());
	}

	static constexpr float kAdviceRate = 1.2f;

	const GameInfo& _info;
	UnitStatSheet _sheet;
	Advantages _advantages;
	std::map<const UnitData*, float> _units;
};

/// Lets others in with whom the team is worth more. The first `staying` keep their places.
static void SeekWorth(const GameInfo& info, const BattlePlan& plan, const Advantages& advantages,
	std::vector<const UnitData*>& team, size_t staying, std::span<const UnitRef> candidates)
{
	TeamWorth worth(info, advantages);
	float best = worth.Of(team);
	// Each round makes one exchange and strictly raises `best`, so no team comes back and the loop
	// ends. It stops where no single exchange helps, even if exchanging two at once would.
	while (true)
	{
		// The best exchange of all: the first that gains something may shut out one that gains more.
		size_t bestPlace = team.size();
		const UnitData* newcomer = nullptr;
		for (size_t place = staying; place < team.size(); place++)
		{
			const UnitData* const leaving = team[place];
			for (const UnitRef& other : candidates)
			{
				// Skips those already in the team, who would otherwise stand in it twice.
				if (std::ranges::count(team, other.get()) > 0)
					continue;
				team[place] = other.get();
				// The limits are checked only for a team that would gain, and with no places left
				// to fill.
				if (const float now = worth.Of(team); now > best && CanMeetStageLimits(team, 0, plan.Limits()))
				{
					best = now;
					bestPlace = place;
					newcomer = other.get();
				}
				// Put back after each trial, so every trial differs from the current team by one
				// unit.
				team[place] = leaving;
			}
		}
		if (!newcomer)
			return;
		team[bestPlace] = newcomer;
	}
}

bool ChooseLeader(const GameInfo& info, BattlePlan& plan)
{
	int best = kNoSlot, most = 0;
	for (int slot = 0; slot < plan.maxCount; slot++)
	{
		// The leader skill is read from the first place, so each unit is tried there on a copy.
		// Among those who have one, the strongest wins; on a tie the lower slot stays, which
		// spares the present leader a needless swap.
		BattlePlan other = plan;
		SwapDeckUnits(other.deck, 0, slot);
		if (const int power = GetLeaderSkill(info, other) ? other.UnitAt(info, 0)->GetUnitPower(info) : 0; power > most)
		{
			best = slot;
			most = power;
		}
	}
	// A best slot of 0 means that the right unit leads already: nothing is swapped, but the answer
	// is still true.
	if (best > 0)
		SwapDeckUnits(plan.deck, 0, best);
	return best != kNoSlot;
}

std::vector<UnitRef> ListTrainedUnits(const GameInfo& info, const BattlePlan& plan)
{
	std::vector<UnitRef> units = ListPickerUnits(info, plan, {}, true).eligible;
	std::vector<int> levels;
	// Only the best copy of each character is counted, as several copies can't fill several
	// places.
	for (const UnitRef& unit : units)
		if (unit == FindBestCopy(units, unit->TableID))
			levels.push_back(unit->Level);
	const auto places = static_cast<size_t>(plan.maxCount);
	// With fewer characters than places, everybody is needed and nobody is sorted out.
	if (levels.size() < places)
		return units;
	std::ranges::sort(levels, std::greater());
	// The measure is the last level that would still get a place: with five places and levels 90,
	// 85, 80, 70, 60, 10 it is 60.
	std::erase_if(units, [&](const UnitRef& unit) { return IsBeginner(info, *unit, levels[places - 1]); });
	return units;
}

/// Adds the best of the candidates until the team has that size.
static void FillUpTo(
	const GameInfo& info, BattlePlan& plan, int size, const std::vector<UnitRef>& candidates, const Advantages& advantages)
{
	std::vector<const UnitData*> team;
	for (int slot = 0; slot < plan.maxCount; slot++)
		if (const UnitRef unit = plan.UnitAt(info, slot))
			team.push_back(unit.get());
	// These stand first in `team`, which is how SeekWorth knows whom it may not exchange.
	const size_t held = team.size();
	std::vector<UnitRef> fitting;
	for (const UnitRef& unit : candidates)
		// A recommended unit is a candidate even where it may not fight.
		if (MayField(info, plan, *unit) && FindCharacter(info, plan, unit->TableID) == kNoSlot &&
			std::ranges::none_of(fitting, [&](const UnitRef& other) { return other->TableID == unit->TableID; }))
			fitting.push_back(unit);

	// If not even all of them together meet the limits, a search through every team would only take long.
	std::vector<const UnitData*> everybody = team;
	for (const UnitRef& unit : fitting)
		everybody.push_back(unit.get());
	// With size 5, two held and two fitting, the goal is 4: a team that can't be filled is made as
	// large as possible.
	const size_t full = std::min(static_cast<size_t>(size), held + fitting.size());
	if (CanMeetStageLimits(everybody, 0, plan.Limits()) && Complete(team, full, fitting, plan.Limits()))
	{
		SeekWorth(info, plan, advantages, team, held, fitting);
		// Keeps only the chosen newcomers, as the deck gets its units from this list.
		std::erase_if(fitting, [&](const UnitRef& unit) { return std::ranges::count(team, unit.get()) == 0; });
	}
	// After a successful search the number is right already. This cuts the list only where no team
	// meets the limits, and then the first candidates are taken.
	fitting.resize(std::min(fitting.size(), full - held));
	AddDeckUnits(info, plan, fitting);
	// A team that already had members keeps its first place as it is.
	if (held == 0)
		ChooseLeader(info, plan);
}

/// Whoever suits the enemies, if that has power enough: elements alone don't make up for less than the lesson suggests.
void FillForStar(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates)
{
	const int size = GetOpenStarLimit(info, plan.Row());
	// The first attempt is made on a copy, so the second one starts from the untouched plan.
	BattlePlan suitable = plan;
	FillUpTo(info, suitable, size, candidates, AdvantagesIn(info, plan));
	if (GetDeckPower(info, &suitable.deck) >= GetStageEnemies(info, plan).power)
		plan.deck = suitable.deck;
	else
		FillUpTo(info, plan, size, candidates, {});
}

void FillWithBest(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates)
{
	if (FindFreeSlot(plan) != kNoSlot)
		FillUpTo(info, plan, plan.maxCount, candidates, AdvantagesIn(info, plan));
}

/// Whether it is just as large as a star wants it that is still missing.
static bool IsSmallForStar(const GameInfo& info, const BattlePlan& plan)
{
	const int most = GetOpenStarLimit(info, plan.Row());
	// Exactly as large: a smaller team isn't finished, and a larger one wasn't built for the star.
	return most > 0 && GetDeckUnitCnt(plan.deck) == most;
}

bool IsDeckComplete(const GameInfo& info, const BattlePlan& plan)
{
	const int most = GetOpenStarLimit(info, plan.Row());
	return FindFreeSlot(plan) == kNoSlot || (most > 0 && GetDeckUnitCnt(plan.deck) >= most);
}

int CountFreePlaces(const GameInfo& info, const BattlePlan& plan)
{
	if (IsDeckComplete(info, plan))
		return 0;
	// Fills a copy and counts the difference, so the result is what can be filled, not what is
	// empty. Two held, five places and one fitting candidate give 1.
	BattlePlan filled = plan;
	FillWithBest(info, filled, ListPickerUnits(info, plan, {}, true).eligible);
	return GetDeckUnitCnt(filled.deck) - GetDeckUnitCnt(plan.deck);
}

void FillAnew(const GameInfo& info, BattlePlan& plan) { FillAnew(info, plan, ListPickerUnits(info, plan, {}, true).eligible); }

void FillAnew(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates)
{
	// Must be asked before the deck is emptied, when its size still tells what the player was
	// aiming at.
	const bool staysSmall = IsSmallForStar(info, plan);
	SetDeckUnits(plan, {});
	if (staysSmall)
		FillForStar(info, plan, candidates);
	else
		FillUpTo(info, plan, plan.maxCount, candidates, AdvantagesIn(info, plan));
}

int CountBound(const GameInfo& info, const BattlePlan& plan)
{
	const auto partners = GetRelationPartners(info, plan);
	// Counts units, not relations: one relation of three adds three.
	return static_cast<int>(std::ranges::count_if(partners, [](const std::vector<int>& others) { return !others.empty(); }));
}

bool BenchesTheTrained(const GameInfo& info, const BattlePlan& plan, const BattlePlan& other)
{
	const std::vector<const UnitData*> before = GetDeckUnits(info, plan.deck), after = GetDeckUnits(info, other.deck);
	int trained = 0;
	// The measure is the highest level among those who leave. Units in both teams are passed over,
	// so a beginner who was there before doesn't count against the new team.
	for (const UnitData* unit : before)
		if (std::ranges::count(after, unit) == 0)
			trained = std::max(trained, unit->Level);
	return std::ranges::any_of(
		after, [&](const UnitData* unit) { return std::ranges::count(before, unit) == 0 && IsBeginner(info, *unit, trained); });
}

bool IsBetterTeam(const GameInfo& info, const BattlePlan& plan, const BattlePlan& other)
{
	constexpr float kNoticed = 1.02f; // less is no reason to exchange anybody
	constexpr float kWorthABond = 1.05f, kWorthTheTraining = 1.2f;
	// The strictest reason applies first. Against a team worth 1000, the other needs more than
	// 1200 if it benches the trained, more than 1050 if it only loses bonds, and more than 1020
	// otherwise.
	const float least = BenchesTheTrained(info, plan, other) ? kWorthTheTraining
		: CountBound(info, other) < CountBound(info, plan)   ? kWorthABond
															 : kNoticed;
	// One object rates both teams, by the same advantages.
	TeamWorth worth(info, AdvantagesIn(info, plan));
	return worth.Of(GetDeckUnits(info, other.deck)) > worth.Of(GetDeckUnits(info, plan.deck)) * least;
}

bool HasFallenBehind(const GameInfo& info, const BattlePlan& plan)
{
	// Tries it on a copy, so asking changes nothing.
	BattlePlan other = plan;
	return StrengthenDeck(info, other);
}

bool StrengthenDeck(const GameInfo& info, BattlePlan& plan)
{
	BattlePlan other = plan;
	FillAnew(info, other);
	// A team that may not fight is replaced even by one that is worth less.
	const bool isAllowed = MayField(info, plan);
	if (isAllowed && !IsBetterTeam(info, plan, other))
		return !plan.UnitAt(info, 0) && ChooseLeader(info, plan);
	const UnitRef leader = plan.UnitAt(info, 0);
	// Only a leader who has a leader skill and is in the new team keeps the lead. Place 0 needs no
	// swap, and otherwise the choice made by FillAnew stands.
	const int place = leader && GetLeaderSkill(info, plan) ? other.SlotOf(plan.KeyOf(*leader)) : kNoSlot;
	if (place > 0)
		SwapDeckUnits(other.deck, 0, place); // he leads on
	// Members who stay take their auto-skill settings along to their new places.
	ReplaceTeam(plan.deck, other.deck.UnitUIDList);
	return true;
}
