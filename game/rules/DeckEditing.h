/// Building a team: the picker's order, adding and removing units, auto-fill, and the bonuses that a deck earns. Refusals are
/// toasts, and leave the deck as it was.
#pragma once

#include "game/rules/BattlePlan.h"

/// Neither banned from the arena nor against the stage's limits. `showFail` toasts the reason.
bool MayField(const GameInfo& info, const BattlePlan& plan, const UnitData& unit, bool showFail = false);
/// The Unit rows that the stage's advice of that kind names.
std::vector<int> GetRecommendedIds(const std::vector<const StageCharRecRow*>& advice, eRecType kind);
/// The text about whom it names there, from 1 on. At 0 stands the one about all.
std::string GetAdviceKey(const BattlePlan& plan, eRecType kind, size_t place);

struct PickerList
{
	std::vector<UnitRef> eligible; // the recommended first
	std::vector<UnitRef> barred;
	std::vector<UnitRef> shown;

	bool IsBarred(const UnitRef& unit) const { return std::ranges::find(barred, unit) != barred.end(); }
};
PickerList ListPickerUnits(const GameInfo& info, const BattlePlan& plan, const FilterData& filter, bool isDescending);

inline constexpr int kNoSlot = -1;
/// A tap on a unit. Gives the slot that it went to, kNoSlot if it left the deck, and nothing if it was refused.
std::optional<int> ToggleDeckUnit(const GameInfo& info, BattlePlan& plan, const UnitData& unit);
/// With their settings for automatic play. Either place may be empty.
void SwapDeckUnits(DeckData& deck, int slot, int other);
/// Puts the units into the empty usable slots, in order, skipping characters that the deck holds.
void AddDeckUnits(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& units);
/// The same with the first candidates with whom the whole team may enter the stage.
void AutoFillDeck(const GameInfo& info, BattlePlan& plan, const std::vector<UnitRef>& candidates);
/// Replaces the whole team; units beyond the usable slots are left out.
void SetDeckUnits(BattlePlan& plan, const std::vector<UnitRef>& units);

// Bonuses -----------------------------------------------------------------------------------------------------------------

struct TypeBonus
{
	std::string sprite = "UnitType_None";
	int count = 0;                                      // of icons; 0 without a bonus
	eUnitAttributeType type = eUnitAttributeType::NONE; // NONE with a count: one of each
};
TypeBonus GetTypeBonus(const GameInfo& info, const BattlePlan& plan);
/// Null unless the leader has an aura that works in this mode.
const UnitSkillRow* GetLeaderSkill(const GameInfo& info, const BattlePlan& plan);
/// For each slot: the Unit rows of its partners in a relation that the deck holds completely.
std::array<std::vector<int>, DeckData::kPlaces> GetRelationPartners(const GameInfo& info, const BattlePlan& plan);

// Relations to choose from --------------------------------------------------------------------------------------------------

struct RelationChoice
{
	int tableID = 0;
	int skillID = 0;
	std::vector<UnitRef> unitList; // the strongest usable copy, or else an untrained stand-in
	std::vector<eRelationActiveType> unitActiveTypeList;

	bool IsUsable() const;
};
/// All that are released, in table order.
std::vector<RelationChoice> ListRelationChoices(const GameInfo& info, const BattlePlan& plan);
/// Whether some member is missing from the deck, and all that are missing fit in.
bool CheckEnableSelectBtn(const GameInfo& info, const BattlePlan& plan, const RelationChoice& relation);
