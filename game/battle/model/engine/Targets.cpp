/*
 * Turns the target type of a battle option into a list of fighters. GetBOTarget settles the type,
 * packs the request into one Search and calls the rule that the table holds for it. Most rules
 * gather candidates first, such as the living allies or the enemies that are not hidden, and then
 * draw from them at random or rank them by a stat. The others look up particular units, for
 * example through the records of earlier hits.
 */
#include "game/battle/model/engine/Targets.h"

#include "game/battle/model/engine/Conditions.h"
#include "game/battle/model/engine/Lookup.h"

using enum eBOTargetType;

namespace
{
// One request, handed to each rule. GetBOTarget fills it by position, the aim first and then these
// members, so their order must match that call.
struct Search : BOAim
{
	BOContext& context;
	Fighter& sender;
	int count; // the option's target value
	bool heedsStealth;

	bool IsLiving(const Fighter* unit) const { return unit && !context.UnitDeadCheck(*unit); }
	FighterList IfLiving(Fighter* unit) const { return IsLiving(unit) ? FighterList{ unit } : FighterList{}; }
};

bool Contains(const FighterList& units, const Fighter* unit) { return std::ranges::find(units, unit) != units.end(); }

// Candidates ----------------------------------------------------------------------------------------------------------

FighterList Allies(const Search& s) { return s.context.LivingSide(s.sender.IsPlayer()); }

FighterList Enemies(const Search& s)
{
	// Going from back to front keeps the places still to be checked valid after an erase. Without
	// `heedsStealth` the loop starts at 0 and nobody is removed.
	FighterList enemies = s.context.LivingSide(!s.sender.IsPlayer());
	// When all hide, the first stays.
	for (size_t place = s.heedsStealth ? enemies.size() : 0; place-- > 0 && enemies.size() > 1;)
		if (s.context.buffs.HasBuff(*enemies[place], eBuffType::Stealth))
			enemies.erase(enemies.begin() + static_cast<ptrdiff_t>(place));
	return enemies;
}

FighterList Everybody(const Search& s)
{
	FighterList units = Allies(s);
	for (Fighter* enemy : Enemies(s))
		units.push_back(enemy);
	return units;
}

FighterList AlliesWithDead(const Search& s)
{
	FighterList units = s.context.field.ActiveUnitList;
	std::erase_if(units, [&](const Fighter* unit) { return unit->IsPlayer() != s.sender.IsPlayer(); });
	return units;
}

// Random draws --------------------------------------------------------------------------------------------------------

/// Draws from the whole list again and again, until `taken` holds `limit` units. Enough of them must pass.
template <class Test>
void DrawEvenly(const Search& s, const FighterList& units, int limit, FighterList& taken, const Test& passes)
{
	while (std::ssize(taken) < limit)
	{
		// Both bounds can be drawn, hence the size less 1. An empty list is not indexed as long as
		// the limit is 0 or less.
		Fighter* unit = units[static_cast<size_t>(s.context.random.IntInclusive(0, static_cast<int>(units.size()) - 1))];
		if (!Contains(taken, unit) && passes(unit))
			taken.push_back(unit);
	}
}

// A mark replaces the unit's own aggro instead of adding to it. Negative values count as 0, so
// they cannot shrink the total.
int AggroWeight(const Search& s, const Fighter& unit)
{
	const bool isMarked = s.context.buffs.HasBuff(unit, eBuffType::Target);
	return std::max(0, isMarked ? s.context.config.AggroValueByTargetDebuff : unit.GetAggro());
}

void DrawByAggro(const Search& s, FighterList units, int limit, FighterList& taken)
{
	std::erase_if(units, [&](const Fighter* unit) { return !s.IsLiving(unit) || Contains(taken, unit); });
	// Each round weighs only the units still left. With weights 10, 30 and 60, a draw of 35 falls
	// to 25 at the first unit and to -5 at the second, which is taken. If all weights are 0, the
	// first unit is taken.
	while (std::ssize(taken) < limit)
	{
		int total = 0;
		for (const Fighter* unit : units)
			total += AggroWeight(s, *unit);
		int draw = s.context.random.IntInclusive(0, total);
		auto unit = units.begin();
		while ((draw -= AggroWeight(s, **unit)) > 0 && unit + 1 != units.end())
			++unit;
		taken.push_back(*unit);
		units.erase(unit);
	}
}

enum class eDraw
{
	Even,
	ByAggro
};

// An eligible pick goes first and is returned even if the count is 0; the draw fills the other
// places. The limit includes the pick: with a count of 3 and two eligible units, one more is
// drawn.
FighterList GetRandomTarget(const Search& s, const FighterList& units, Fighter* pick, eDraw draw)
{
	const auto isEligible = [&](const Fighter* unit) { return (s.isJoin && unit == pick) || s.IsLiving(unit); };
	FighterList taken;
	if (Contains(units, pick) && isEligible(pick))
		taken.push_back(pick);
	if (std::ssize(taken) >= s.count)
		return taken;
	const int limit = std::min(s.count, static_cast<int>(std::ranges::count_if(units, isEligible)));
	if (draw == eDraw::ByAggro)
		DrawByAggro(s, units, limit, taken);
	else
		DrawEvenly(s, units, limit, taken, isEligible);
	return taken;
}

/// With nobody left to draw, the blows go on to the picked unit or to the one that was hit last.
FighterList DrawEnemies(const Search& s, Fighter* first)
{
	const FighterList enemies = Enemies(s);
	FighterList taken = GetRandomTarget(s, enemies, first, eDraw::ByAggro);
	if (!taken.empty())
		return taken;
	Fighter* fallback = s.pickUnit;
	if (const QuestUnitActionData* last = fallback ? nullptr : s.context.GetLastDamageActionData(s.sender, true, true))
		if (Fighter* hit = s.context.field.GetActiveUnit(last->ReceiverID); Contains(enemies, hit))
			fallback = hit;
	// A skill that keeps its target gets the fallback even if it is dead; otherwise a dead or
	// missing one gives an empty list.
	return fallback && s.isNowAtkTarget ? FighterList{ fallback } : s.IfLiving(fallback);
}

FighterList DrawOtherAllies(const Search& s)
{
	const FighterList allies = Allies(s);
	FighterList taken;
	// One place is held back for the sender, whom the test rejects: four allies give at most three
	// targets. Without this the draw could go on forever.
	const int limit = std::min(static_cast<int>(allies.size()) - 1, s.count);
	DrawEvenly(s, allies, limit, taken, [&](const Fighter* unit) { return unit != &s.sender; });
	return taken;
}

FighterList DrawDeadAllies(const Search& s)
{
	FighterList dead = AlliesWithDead(s);
	std::erase_if(dead, [&](const Fighter* unit) { return unit == &s.sender || s.IsLiving(unit); });
	FighterList taken;
	DrawEvenly(s, dead, std::min(static_cast<int>(dead.size()), s.count), taken, [](const Fighter*) { return true; });
	return taken;
}

// By rank -------------------------------------------------------------------------------------------------------------

/// Higher is better; the second number breaks ties.
using Rank = std::pair<double, int>;

// The share of HP decides before the amount: 50 of 100 and 500 of 1000 tie at 0.5, and the 500
// wins.
Rank MostHp(const Search& s, const Fighter& unit)
{
	const int hp = s.context.CurrentHp(unit);
	return { AsFloat(hp) / AsFloat(unit.GetMaxHp()), hp };
}

Rank LeastHp(const Search& s, const Fighter& unit)
{
	// Negating both numbers turns the whole order around, so in such a tie the unit with 50 HP
	// wins.
	const auto [ratio, hp] = MostHp(s, unit);
	return { -ratio, -hp };
}

// The second number stays 0 in these four, so equal units are told apart only by their place in
// the list.
Rank MostAtk(const Search&, const Fighter& unit) { return { unit.GetAtk(), 0 }; }
Rank MostDef(const Search&, const Fighter& unit) { return { unit.GetDef(), 0 }; }
Rank MostSpd(const Search&, const Fighter& unit) { return { unit.GetSpd(), 0 }; }
Rank MostGauge(const Search&, const Fighter& unit) { return { unit.CurrentSpd, 0 }; }

/// Each pick starts from the next free place of the list, and on a full tie that unit wins.
FighterList GetStatsLessTarget(
	const Search& s, FighterList units, Rank (*rankOf)(const Search&, const Fighter&), bool isSelfOther)
{
	// `isSelfOther` counts as 1 and holds back the sender's place. An empty list gives a limit of
	// 0 or less, so the modulo below is not reached.
	const int limit = std::min(static_cast<int>(units.size()) - isSelfOther, s.count);
	FighterList taken;
	const auto isFree = [&](const Fighter* unit) { return !(isSelfOther && unit == &s.sender) && !Contains(taken, unit); };
	// A pass whose starting unit is not free picks nobody. For attacks A 10, B 30 and C 20 with a
	// count of 2, pass 0 starts at A and takes B, pass 1 skips B, and pass 2 starts at C and takes
	// it.
	for (size_t pass = 0; std::ssize(taken) < limit; pass++)
	{
		Fighter* best = units[pass % units.size()];
		if (!isFree(best))
			continue;
		Rank bestRank = rankOf(s, *best);
		for (Fighter* unit : units)
			if (const Rank rank = rankOf(s, *unit); rank > bestRank && isFree(unit))
				std::tie(best, bestRank) = std::pair(unit, rank);
		taken.push_back(best);
	}
	return taken;
}

// Rank and candidates are template arguments so that each combination is a plain function with the
// signature that the table needs.
template <auto RankOf, auto Candidates>
FighterList Best(const Search& s)
{
	return GetStatsLessTarget(s, Candidates(s), RankOf, false);
}

template <auto RankOf>
FighterList BestOtherAlly(const Search& s)
{
	return GetStatsLessTarget(s, Allies(s), RankOf, true);
}

// Without a choice ----------------------------------------------------------------------------------------------------

FighterList OthersOfSameType(const Search& s)
{
	FighterList units = s.context.field.GetBattleUnitList(s.sender.UnitType);
	std::erase(units, &s.sender);
	return units;
}

// The picked unit goes first if it is dead and of the sender's type. The rest follow in field
// order, not by chance, until the count is reached.
FighterList DeadAllies(const Search& s)
{
	FighterList taken;
	if (s.count > 0 && s.pickUnit && s.pickUnit->UnitType == s.sender.UnitType && !s.IsLiving(s.pickUnit))
		taken.push_back(s.pickUnit);
	for (Fighter* unit : AlliesWithDead(s))
		if (std::ssize(taken) < s.count && unit->GetHP() < 1 && !Contains(taken, unit))
			taken.push_back(unit);
	return taken;
}

FighterList PreviousTargets(const Search& s)
{
	// Only units that are no longer on the field drop out; being dead is not checked here.
	FighterList units = s.context.PrevTargetList;
	std::erase_if(units, [&](const Fighter* unit) { return !Contains(s.context.field.ActiveUnitList, unit); });
	return units;
}

FighterList Attacker(const Search& s)
{
	// A recorded hit settles the matter: if its sender is dead, the list is empty. The picked unit
	// is considered only when no hit is found and its attack was evaded.
	if (const QuestUnitActionData* hit = s.context.GetLastDamageActionData(s.sender, false, true))
		return s.IfLiving(s.context.field.GetActiveUnit(hit->SenderID));
	const bool hasMissed =
		s.pickUnit && s.nowActionData && IsCondDmgType(eBattleDmgCondiType::EvdAtk, *s.pickUnit, *s.nowActionData);
	return s.IfLiving(hasMissed ? s.pickUnit : nullptr);
}

FighterList TurnOwner(const Search& s)
{
	// The first entry of the result names the owner, so later entries do not change the answer.
	const ActionData* first = s.context.answer.Result().FindActionData(0);
	return s.IfLiving(first ? s.context.field.GetActiveUnit(first->CurActionUnitID) : nullptr);
}

/// Always among the players, whoever asks. The target value is the Unit row.
FighterList PlayerByTableId(const Search& s)
{
	const FighterList players = s.context.LivingSide(true);
	const auto found = std::ranges::find(players, s.count, &Fighter::TableId);
	return s.IfLiving(found == players.end() ? nullptr : *found);
}

using TargetLookup = Lookup<_MAX_, FighterList(const Search&)>;

// The Ally and Enemy rows favour the picked unit; their Rnd versions pass null, so the pick gets
// no preference in the draw.
constexpr TargetLookup::Row kTargetRows[] = {
	{ eBOTarget_Self, [](const Search& s) { return FighterList{ &s.sender }; } },
	{ eBOTarget_SelfOther, OthersOfSameType },
	{ eBOTarget_Ally, [](const Search& s) { return GetRandomTarget(s, Allies(s), s.pickUnit, eDraw::Even); } },
	{ eBOTarget_AllyOther, DrawOtherAllies },
	{ eBOTarget_AllyDead, DeadAllies },
	{ eBOTarget_AllyRnd, [](const Search& s) { return GetRandomTarget(s, Allies(s), nullptr, eDraw::Even); } },
	{ eBOTarget_Enemy, [](const Search& s) { return DrawEnemies(s, s.pickUnit); } },
	{ eBOTarget_EnemyRnd, [](const Search& s) { return DrawEnemies(s, nullptr); } },
	{ eBOTarget_HpLessAlly, Best<LeastHp, Allies> },
	{ eBOTarget_HpLessAllyOther, BestOtherAlly<LeastHp> },
	{ eBOTarget_HpLessEnemy, Best<LeastHp, Enemies> },
	{ eBOTarget_HpLessAllUnit, Best<LeastHp, Everybody> },
	{ eBOTarget_HpMoreAlly, Best<MostHp, Allies> },
	{ eBOTarget_HpMoreAllyOther, BestOtherAlly<MostHp> },
	{ eBOTarget_HpMoreEnemy, Best<MostHp, Enemies> },
	{ eBOTarget_AtkMoreAlly, Best<MostAtk, Allies> },
	{ eBOTarget_AtkMoreAllyOther, BestOtherAlly<MostAtk> },
	{ eBOTarget_AtkMoreEnemy, Best<MostAtk, Enemies> },
	{ eBOTarget_AtkMoreAllUnit, Best<MostAtk, Everybody> },
	{ eBOTarget_DefMoreAlly, Best<MostDef, Allies> },
	{ eBOTarget_DefMoreAllyOther, BestOtherAlly<MostDef> },
	{ eBOTarget_DefMoreEnemy, Best<MostDef, Enemies> },
	{ eBOTarget_DefMoreAllUnit, Best<MostDef, Everybody> },
	{ eBOTarget_SpdMoreAlly, Best<MostSpd, Allies> },
	{ eBOTarget_SpdMoreAllyOther, BestOtherAlly<MostSpd> },
	{ eBOTarget_SpdMoreEnemy, Best<MostSpd, Enemies> },
	{ eBOTarget_SpdMoreAllUnit, Best<MostSpd, Everybody> },
	{ eBOTarget_TurnGaugeMoreAlly, Best<MostGauge, Allies> },
	{ eBOTarget_TurnGaugeMoreEnemy, Best<MostGauge, Enemies> },
	{ eBOTarget_HitTargetList, PreviousTargets },
	{ eBOTarget_HitTarget, [](const Search& s) { return s.pickUnit ? FighterList{ s.pickUnit } : FighterList{}; } },
	{ eBOTarget_Attacker, Attacker },
	{ eBOTarget_TurnOwnerUnit, TurnOwner },
	{ eBOTarget_UnitTID, PlayerByTableId },
	{ eBOTarget_AllyDeadRnd, DrawDeadAllies },
};
constexpr TargetLookup kTargets(kTargetRows);
} // namespace

FighterList GetBOTarget(BOContext& context, const BattleOptionData& option, Fighter& sender, const BOAim& aim)
{
	eBOTargetType type = option.BOTargetType;
	// Confusion turns the option on the sender's own allies, except for fixed target types.
	if (!IsFixTargetType(type) && context.buffs.HasBuff(sender, eBuffType::Confuse))
		type = eBOTarget_AllyOther;
	// Uses the type after confusion. Stealth helps only against options with a target value of 1;
	// those with 2 or more can reach hidden units, as can a sender whose target is forced.
	const bool heedsStealth = option.BOTargetValue == 1 && IsEnemyTargetType(type) && !IsForcedTargetChange(sender.BuffMgr);
	const Search search{ aim, context, sender, option.BOTargetValue, heedsStealth };
	const auto rule = kTargets[type];
	// A type without a row draws evenly among the enemies, with the picked unit first.
	return rule ? rule(search) : GetRandomTarget(search, Enemies(search), aim.pickUnit, eDraw::Even);
}
