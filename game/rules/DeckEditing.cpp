/*
 * Edits the team of a BattlePlan and derives what the team screen shows from it. Picker lists and
 * relation choices are built from the account's units, and MayField decides who may fight, by
 * arena bans or by stage limits. Changes go into plan.deck, where a slot holds a unit's key and 0
 * means empty. Bonuses, leader skill and relation partners are worked out afresh from the slots on
 * each call, so they must be asked for again after an edit.
 */
#include "game/rules/DeckEditing.h"

#include "engine/core/Format.h"
#include "game/base/FLocalizeString.h"
#include "game/ports/ScreenPort.h"
#include "game/rules/Arena.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Decks.h"
#include "game/rules/UnitLists.h"
#include "game/rules/UnitSkills.h"

static constexpr int kTutorialUnits[] = { 49, 54 }; // the lesson taps the first two of the list

bool MayField(const GameInfo& info, const BattlePlan& plan, const UnitData& unit, bool showFail)
{
	if (!plan.IsArena())
		return IsCheckStageLimitSelect(info, unit, plan.Limits(), showFail);
	// A ban counts only while the arena's ban flag is on. The toast is optional, so that lists can
	// test many units silently.
	if (!IsArenaBanFlag(info) || !IsArenaBanUnit(info, unit.TableID))
		return true;
	if (showFail)
		Screens().ShowToast(info.Texts.GetText("Deck_Error_BanCharacter_Select"));
	return false;
}

std::vector<int> GetRecommendedIds(const std::vector<const StageCharRecRow*>& advice, eRecType kind)
{
	const auto row = std::ranges::find(advice, kind, &StageCharRecRow::Type);
	return row == advice.end() ? std::vector<int>() : ParseUnitIds((*row)->Char);
}

std::string GetAdviceKey(const BattlePlan& plan, eRecType kind, size_t place)
{
	// Reads the first advice row, and at() throws if there is none, so ask only for a plan with
	// advice. A StringID of 12, a kind of 1 and place 0 give "StageCharRec_12_1_0".
	return Format("StageCharRec_{0}_{1}_{2}", plan.recommended.at(0)->StringID, static_cast<int>(kind), place);
}

PickerList ListPickerUnits(const GameInfo& info, const BattlePlan& plan, const FilterData& filter, bool isDescending)
{
	std::vector<UnitRef> sorted = FilterUnitList(info.UnitList.Items(), filter);
	SortUnitList(info, static_cast<eUnitSortType>(filter.SortType), sorted, !isDescending);

	PickerList list;
	// The best copy of each recommended character goes to the front and leaves the sorted list, so
	// it can't appear twice. Its other copies stay in their usual order. The search runs on the
	// filtered list, so a recommended unit that the filter hides is not brought back.
	for (const int id : GetRecommendedIds(plan.recommended, eRecType::Unit))
		if (const UnitRef best = FindBestCopy(sorted, id))
		{
			list.eligible.push_back(best);
			std::erase(sorted, best);
		}
	for (const UnitRef& unit : sorted)
		(MayField(info, plan, *unit) ? list.eligible : list.barred).push_back(unit);

	list.shown = list.eligible;
	list.shown.insert(list.shown.end(), list.barred.begin(), list.barred.end());
	if (info.UserData.TutorialStep <= eTutorialStep::Lobby_11003)
	{
		// Each rotation moves one unit to the front and shifts those before it back by one: 12,
		// 54, 49 becomes 49, 12, 54 and then 49, 54, 12. If 49 is absent, front doesn't advance
		// and 54 comes first. Only the shown order changes, not the eligible list.
		auto front = list.shown.begin();
		for (const int id : kTutorialUnits)
			if (const auto found =
					std::find_if(front, list.shown.end(), [id](const UnitRef& unit) { return unit->TableID == id; });
				found != list.shown.end())
				std::rotate(front++, found, found + 1);
	}
	return list;
}

/// The first slot that holds this character, or kNoSlot.
static int FindCharacter(const GameInfo& info, const BattlePlan& plan, int tableId)
{
	// Compares table ids, not keys, so another copy of the same character is found too.
	for (int slot = 0; slot < DeckData::kPlaces; slot++)
		if (const UnitRef unit = plan.UnitAt(info, slot); unit && unit->TableID == tableId)
			return slot;
	return kNoSlot;
}

static int FindFreeSlot(const BattlePlan& plan)
{
	// An empty slot at or past maxCount is no free slot: with a maxCount of 3, slot 3 may not be
	// filled.
	const int slot = plan.SlotOf(0);
	return slot < plan.maxCount ? slot : kNoSlot;
}

std::optional<int> ToggleDeckUnit(const GameInfo& info, BattlePlan& plan, const UnitData& unit)
{
	// Removal comes before the MayField test, so a unit that is barred by now can still be taken
	// out. The result is kNoSlot after a removal, the slot after an addition, and nullopt after a
	// refusal that left the deck as it was.
	if (const int held = plan.SlotOf(plan.KeyOf(unit)); held != kNoSlot)
	{
		plan.deck.ChangeUnit(held, 0);
		return kNoSlot;
	}
	if (!MayField(info, plan, unit, true))
		return std::nullopt;
	const int slot = FindFreeSlot(plan);
	// A full team is reported ahead of a duplicate character.
	if (slot == kNoSlot || FindCharacter(info, plan, unit.TableID) != kNoSlot)
	{
		Screens().ShowToast(info.Texts.GetText(slot == kNoSlot ? "OnAck_TeamSetNotice" : "OnAck_DuplicateCharSet"));
		return std::nullopt;
	}
	plan.deck.ChangeUnit(slot, plan.KeyOf(unit));
	return slot;
}

void SwapDeckUnits(DeckData& deck, int slot, int other)
{
	const auto a = static_cast<size_t>(slot), b = static_cast<size_t>(other);
	// The auto-skill setting moves along with its unit; swapping the keys alone would leave each
	// unit with the other's setting.
	std::swap(deck.UnitUIDList.at(a), deck.UnitUIDList.at(b));
	std::swap(deck.DeckAutoSkill.UnitAutoSkillList.at(a), deck.DeckAutoSkill.UnitAutoSkillList.at(b));
}

void AddDeckUnits(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& units)
{
	// The free slot is looked up again for each unit, as the one before may have filled it. Units
	// without room or with a character already present are skipped silently. MayField is not asked
	// here, so callers must have sorted out barred units.
	for (const UnitRef& unit : units)
		if (const int slot = FindFreeSlot(plan); slot != kNoSlot && FindCharacter(info, plan, unit->TableID) == kNoSlot)
			plan.deck.ChangeUnit(slot, plan.KeyOf(*unit));
	if (!IsDeckEquipCheck(&plan.deck))
		Screens().ShowToast(info.Texts.GetText("UnitSell_FilterSetEmpty"));
}

/// Adds the first candidates with which the whole team meets the limits. Gives false, and no more units, if there are none.
static bool Complete(
	std::vector<const UnitData*>& team, size_t size, std::span<const UnitRef> candidates, const StageLimits& limits)
{
	// Cuts off a branch as soon as the open places can no longer meet the limits. For a full team
	// no places are open, so this is also the final test and must come before the size check. The
	// team must not exceed size, or the unsigned subtraction wraps round.
	if (!CanMeetStageLimits(team, size - team.size(), limits))
		return false;
	if (team.size() == size)
		return true;
	for (size_t next = 0; next < candidates.size(); next++)
	{
		team.push_back(candidates[next].get());
		// Passing only later candidates tries each combination once: for two places and A, B, C
		// these are AB, AC and BC. Earlier candidates are preferred, so their order matters.
		if (Complete(team, size, candidates.subspan(next + 1), limits))
			return true;
		// Undone on failure, so the caller gets its team back unchanged.
		team.pop_back();
	}
	return false;
}

void AutoFillDeck(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates)
{
	if (FindFreeSlot(plan) == kNoSlot)
		return Screens().ShowToast(info.Texts.GetText("OnAck_TeamSetNotice"));
	std::vector<const UnitData*> team;
	for (int slot = 0; slot < plan.maxCount; slot++)
		if (const UnitRef unit = plan.UnitAt(info, slot))
			team.push_back(unit.get());
	std::vector<const UnitData*> everybody = team;
	std::vector<UnitRef> fitting;
	// One copy per character, and the first in the list wins. Characters already in the team are
	// left out.
	for (const UnitRef& unit : candidates)
		// A recommended unit is a candidate even where it may not fight.
		if (MayField(info, plan, *unit) && std::ranges::count(everybody, unit->TableID, &UnitData::TableID) == 0)
		{
			everybody.push_back(unit.get());
			fitting.push_back(unit);
		}
	// If not even all of them together meet the limits, a search through every team would only take long.
	const size_t size = std::min(static_cast<size_t>(plan.maxCount), everybody.size());
	// On success only the chosen units stay in the list. If no team meets the limits, the list
	// stays whole and the free slots are filled in its order.
	if (CanMeetStageLimits(everybody, 0, plan.Limits()) && Complete(team, size, fitting, plan.Limits()))
		std::erase_if(fitting, [&team](const UnitRef& unit) { return std::ranges::count(team, unit.get()) == 0; });
	AddDeckUnits(info, plan, fitting);
}

void SetDeckUnits(BattlePlan& plan, const std::vector<UnitRef>& units)
{
	const int count = std::min(plan.maxCount, static_cast<int>(units.size()));
	// Runs over all places, so old members past the new ones are cleared: 3 units with a maxCount
	// of 5 fill slots 0 to 2 and empty the rest.
	for (int slot = 0; slot < DeckData::kPlaces; slot++)
		plan.deck.ChangeUnit(slot, slot < count ? plan.KeyOf(*units[static_cast<size_t>(slot)]) : 0);
}

// Bonuses -----------------------------------------------------------------------------------------------------------------

TypeBonus GetTypeBonus(const GameInfo& info, const BattlePlan& plan)
{
	std::map<eUnitAttributeType, int> counts;
	int members = 0;
	for (int slot = 0; slot < DeckData::kPlaces; slot++)
		if (const UnitRef unit = plan.UnitAt(info, slot); unit && unit->TableData)
		{
			counts[unit->TableData->AttributeType]++;
			members++;
		}
	// A full team in which no type repeats: with a maxCount of 5, five members of five types.
	if (members > 0 && members >= plan.maxCount && std::ssize(counts) == members)
		return { "UnitType_5_All", 4 };
	TypeBonus bonus;
	for (const auto& [type, count] : counts)
	{
		// One type other than Balance must fill the whole team, while Balance counts from two
		// members on and stops rising at three: 4 Balance units give "UnitType_4_3" with 3.
		if (type != eUnitAttributeType::Balance && count >= plan.maxCount)
			bonus = { Format("UnitType_{0}_All", static_cast<int>(type)), 4, type };
		else if (type == eUnitAttributeType::Balance && count >= 2)
			bonus = { count >= 3 ? "UnitType_4_3" : "UnitType_4_2", std::min(count, 3), type };
	}
	return bonus;
}

const UnitSkillRow* GetLeaderSkill(const GameInfo& info, const BattlePlan& plan)
{
	// Slot 0 holds the leader, so swapping units can change the skill. Roguelite plans have none.
	const UnitRef leader = plan.IsRoguelite() ? nullptr : plan.UnitAt(info, 0);
	if (!leader || !leader->TableData || !GetAuraSkillActive(info, leader->TableData->SkillAuraID, plan.battleType))
		return nullptr;
	return leader->GetAuraSkill(info);
}

std::array<std::vector<int>, DeckData::kPlaces> GetRelationPartners(const GameInfo& info, const BattlePlan& plan)
{
	std::array<std::vector<int>, DeckData::kPlaces> partners;
	for (const UnitRelationRow& relation : info.GameTable->UnitRelations)
	{
		const std::vector<int> members = ParseUnitIds(relation.UnitList);
		const auto isMissing = [&](int id) { return FindCharacter(info, plan, id) == kNoSlot; };
		if (plan.IsRoguelite() || !info.IsEnableBookIndex(relation.Order) || std::ranges::any_of(members, isMissing))
			continue;
		for (const int id : members)
		{
			// A relation counts only if its whole list is in the team, so the slot is known to
			// exist here. With 11, 12 and 13 in slots 0, 2 and 3, slot 2 gets 11 and 13. A later
			// relation replaces an earlier one for the same slot.
			std::vector<int>& others = partners[static_cast<size_t>(FindCharacter(info, plan, id))] = members;
			std::erase(others, id);
		}
	}
	return partners;
}

// Relations to choose from --------------------------------------------------------------------------------------------------

bool RelationChoice::IsUsable() const
{
	return std::ranges::all_of(unitActiveTypeList, [](eRelationActiveType type) { return type == eRelationActiveType::Actve; });
}

std::vector<RelationChoice> ListRelationChoices(const GameInfo& info, const BattlePlan& plan)
{
	std::vector<UnitRef> usable = info.UnitList.Items();
	std::erase_if(usable, [&](const UnitRef& unit) { return !MayField(info, plan, *unit); });
	// The strongest come first, so the search by table id below finds the best copy that may
	// fight.
	SortUnitList(info, eUnitSortType::BattlePower, usable, false);

	std::vector<RelationChoice> choices;
	for (const UnitRelationRow& row : info.GameTable->UnitRelations)
	{
		if (!info.IsEnableBookIndex(row.Order))
			continue;
		RelationChoice& choice = choices.emplace_back();
		choice.tableID = row.ID;
		choice.skillID = row.RelationSkill;
		for (const int id : ParseUnitIds(row.UnitList))
		{
			using enum eRelationActiveType;
			const auto copy = std::ranges::find(usable, id, &UnitData::TableID);
			const bool isUsable = copy != usable.end();
			const UnitRef held = isUsable ? *copy : FindBestCopy(info.UnitList.Items(), id);
			// Both lists grow together, so an index means the same member in each. A character the
			// player lacks gets a UnitData made from its id, which keeps null out of unitList.
			choice.unitList.push_back(held ? held : std::make_shared<UnitData>(info, id));
			choice.unitActiveTypeList.push_back(isUsable ? Actve : held ? DeActive : NotHeld);
		}
	}
	return choices;
}

bool CheckEnableSelectBtn(const GameInfo& info, const BattlePlan& plan, const RelationChoice& relation)
{
	// Nothing is left to add if the whole relation is in the team. With a maxCount of 5, two
	// missing members fit beside 3 units but not beside 4.
	const auto missing = std::ranges::count_if(
		relation.unitList, [&](const UnitRef& member) { return FindCharacter(info, plan, member->TableID) == kNoSlot; });
	return missing > 0 && missing + GetDeckUnitCnt(plan.deck) <= plan.maxCount;
}
