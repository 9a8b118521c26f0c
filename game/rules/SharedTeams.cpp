/*
 * Carries a team that the player changed in one deck over to other decks, without touching the
 * saved decks. Notes in the settings pair a deck's saved team with the team that should follow it,
 * and a note counts only while the deck still holds that saved team. GetNewestTeam applies a note,
 * TakeSharedTeam offers the result to a battle plan, and ShareTeam works out the new notes after a
 * choice and returns them as text. Reading and writing must agree on the order of the numbers.
 */
#include "game/rules/SharedTeams.h"

#include "game/base/FSaveData.h"
#include "game/rules/DeckEditing.h"
#include "game/rules/Decks.h"
#include "game/rules/StageLimits.h"
#include "game/state/GameInfo.h"

#include <map>
#include <sstream>

using Team = std::array<int64_t, DeckData::kPlaces>;

namespace
{

struct Successor
{
	Team saved; // a deck that holds another team by now has no use for it
	Team next;
};

} // namespace

using Successors = std::map<int, Successor>; // by deck

static Successors ReadNotes(const GameInfo& info)
{
	Successors notes;
	std::istringstream text(info.Settings.Store().GetText(kSharedTeams));
	// A record is the deck's id, then all places of the saved team, then those of the next. If the
	// text ends inside a record, the stream fails, that record is dropped and the loop ends; empty
	// text gives no notes.
	for (int deckId = 0; text >> deckId;)
	{
		Successor note{};
		for (Team* team : { &note.saved, &note.next })
			for (int64_t& unit : *team)
				text >> unit;
		if (text)
			notes[deckId] = note;
	}
	return notes;
}

static std::string WriteNotes(const Successors& notes)
{
	std::ostringstream text;
	for (const auto& [deckId, note] : notes)
	{
		text << deckId << ' ';
		for (const Team* team : { &note.saved, &note.next })
			for (const int64_t unit : *team)
				text << unit << ' ';
	}
	return text.str();
}

/// In any order.
static bool AreSamePupils(const Team& team, const Team& other) { return std::ranges::is_permutation(team, other); }

DeckData GetNewestTeam(const GameInfo& info, int deckId)
{
	DeckData deck = GetDeckListByMaxCnt(info, deckId, DeckData::kPlaces);
	const Successors notes = ReadNotes(info);
	if (const auto note = notes.find(deckId); note != notes.end() && AreSamePupils(note->second.saved, deck.UnitUIDList))
		ReplaceTeam(deck, note->second.next);
	return deck;
}

void TakeSharedTeam(const GameInfo& info, BattlePlan& plan, bool winsStarLater)
{
	if (info.AutoBattleData.RunAutoBattle) // which has its own ways to change the team
		return;
	BattlePlan other = plan;
	other.deck = GetNewestTeam(info, plan.deck.DeckID);
	CheckEnableAllyUnit(info, other);
	if (AreSamePupils(other.deck.UnitUIDList, plan.deck.UnitUIDList))
		return;
	// The team is taken whole or not at all: one unit beyond the plan's places, or one that may
	// not fight here, keeps the present team.
	for (int slot = 0; slot < DeckData::kPlaces; slot++)
		if (const UnitRef unit = other.UnitAt(info, slot); unit && (slot >= plan.maxCount || !MayField(info, plan, *unit)))
			return;
	// A team small enough for a star that is still open isn't replaced by one that is too big for
	// it: with a limit of 3, a team of 3 stays and 5 don't come in. With winsStarLater this is not
	// asked.
	const int most = winsStarLater ? 0 : GetOpenStarLimit(info, plan.Row());
	if (most > 0 && GetDeckUnitCnt(plan.deck) <= most && GetDeckUnitCnt(other.deck) > most)
		return;
	if (MayField(info, other) && IsBetterTeam(info, plan, other))
		plan.deck = other.deck;
}

/// The whole team again, and whoever came into the small one for a star stays in it, in the place of the weakest. A new leader
/// goes on leading, unless the usual one was at home.
static Team TakeBack(const GameInfo& info, const DeckData& whole, const DeckData& small)
{
	Team team = whole.UnitUIDList;
	for (const int64_t uid : small.UnitUIDList)
	{
		const UnitRef newcomer = info.GetUnitData(uid);
		if (!newcomer || std::ranges::count(team, uid) > 0)
			continue;
		// The lowest pair gives up its place, compared by rank and then by power. Empty places and
		// units with the newcomer's TableID rank 0, others 1, and those in the small team 2. So
		// with 900 and 700 at rank 1 and 500 at rank 2, the 700 leaves.
		const auto worth = [&](int64_t other) {
			const UnitRef unit = info.GetUnitData(other);
			const bool stays = std::ranges::count(small.UnitUIDList, other) > 0;
			return !unit ? std::pair(0, 0) : std::pair(stays ? 2 : unit->TableID != newcomer->TableID, unit->GetUnitPower(info));
		};
		*std::ranges::min_element(team, {}, worth) = uid;
	}
	// The swap happens only if the usual leader fought in the small team too, but not in front.
	// Everybody else keeps his place.
	if (const auto leader = std::ranges::find(team, small.UnitUIDList[0]);
		small.UnitUIDList[0] > 0 && leader != team.end() && std::ranges::count(small.UnitUIDList, team[0]) > 0)
		std::swap(team[0], *leader);
	return team;
}

std::string ShareTeam(const GameInfo& info, const BattlePlan& plan)
{
	Successors notes = ReadNotes(info);
	const DeckData newest = GetNewestTeam(info, plan.deck.DeckID);
	// Leaves before any note is erased or passed on: a team chosen only because the newest is
	// barred here must not spread to other decks.
	if (IsDeckEquipCheck(&newest) && !IsCheckStageLimitStartDeck(info, newest, plan.Limits(), false))
	{
		notes[plan.deck.DeckID] = { plan.deck.UnitUIDList, newest.UnitUIDList }; // which a floor's rules bar, and which returns
		return WriteNotes(notes);
	}
	// The team that a fresh plan starts with. If the same units fought, the player changed nothing
	// and the notes stay as they are.
	const DeckData greeting = (plan.Row() ? MakeStagePlan(info, plan.Row()->ID) : MakeArenaPlan(info, plan.setting)).deck;
	if (AreSamePupils(greeting.UnitUIDList, plan.deck.UnitUIDList))
		return WriteNotes(notes);
	const int size = GetDeckUnitCnt(plan.deck);
	const DeckData& before = GetDeckUnitCnt(greeting) < GetDeckUnitCnt(newest) ? newest : greeting;
	notes.erase(plan.deck.DeckID); // the player has chosen here himself
	DeckData whole = plan.deck;
	// Fewer units than before, within the star limit, count as a team for this battle only. After
	// 5 units, 3 for a limit of 3 get a note that brings back 5.
	if (size < GetDeckUnitCnt(before) && size <= GetOpenStarLimit(info, plan.Row()))
	{
		ReplaceTeam(whole, TakeBack(info, before, plan.deck));
		notes[plan.deck.DeckID] = { plan.deck.UnitUIDList, whole.UnitUIDList };
	}
	// Other decks follow only if the team is as large as before and stronger, and only those whose
	// newest team was the old one. GetNewestTeam still reads the stored notes, not the ones
	// changed here, so the order of the decks doesn't matter.
	if (GetDeckUnitCnt(whole) == GetDeckUnitCnt(before) && GetDeckPower(info, &whole) > GetDeckPower(info, &before))
		for (const DeckRef& deck : info.DeckDataList)
			if (deck->DeckID != plan.deck.DeckID &&
				AreSamePupils(GetNewestTeam(info, deck->DeckID).UnitUIDList, before.UnitUIDList))
				notes[deck->DeckID] = { deck->UnitUIDList, whole.UnitUIDList };
	return WriteNotes(notes);
}
