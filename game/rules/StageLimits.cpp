/*
 * Checks units and decks against a stage's entry limits and words these for the player. Each limit
 * is a type with a value, and kLimitKinds tells how to read the pair. A limit on the unit has the
 * wanted trait as its value, while one on the deck has the trait in its type and the number of
 * units as its value. The checks and the texts all look the type up through KindOf, so a new limit
 * needs a row in that table. Types without a row are ignored by the checks and get an empty text.
 */
#include "game/rules/StageLimits.h"

#include "game/base/FLocalizeString.h"
#include "game/ports/ScreenPort.h"
#include "game/rules/Decks.h"
#include "game/state/GameInfo.h"

namespace
{

enum class eTrait
{
	Disposition,
	Attribute,
	Rarity,
	Class,
	Grade
};

/// A run of limit types about one trait. In those on the deck, the first type stands for the trait's value 1, and so on.
struct LimitKind
{
	eStageLimitType first;
	eStageLimitType last;
	eTrait trait;
	std::string_view failKey;
	bool isAtMost = false;

	// A kind with a single type is taken for a limit on each unit. A deck kind therefore needs a
	// run of at least two types.
	bool IsOnDeck() const { return first != last; }
	// The third type of a run gives 3. This needs the types of a run to be consecutive and in the
	// same order as the trait's own values.
	int TraitValue(int type) const { return type - static_cast<int>(first) + 1; }
};

using enum eStageLimitType;
// The first matching row wins, so the runs must not overlap.
constexpr LimitKind kLimitKinds[] = {
	{ Disposition, Disposition, eTrait::Disposition, "LimitType_Disposition_Msg" },
	{ Attribute, Attribute, eTrait::Attribute, "LimitType_Attribute_Msg" },
	{ Rarity, Rarity, eTrait::Rarity, "LimitType_Rarity_Msg" },
	{ Grade, Grade, eTrait::Grade, "LimitType_Grade_Msg" },
	{ Deck_Attr_Destruction, Deck_Attr_Balance, eTrait::Attribute, "Deck_Attr_Msg" },
	{ Deck_Rarity_Common, Deck_Rarity_Legend, eTrait::Rarity, "Deck_Rarity_Msg" },
	{ Deck_Class_ATK, Deck_Class_SPT, eTrait::Class, "Deck_Class_Msg" },
	{ Deck_Grade_1, Deck_Grade_6, eTrait::Grade, "Deck_Grade_Msg" },
	{ Deck_Rarity_Less_Common, Deck_Rarity_Less_Legend, eTrait::Rarity, "Deck_Rarity_Less_Msg", true },
	{ Deck_Grade_Less_1, Deck_Grade_Less_6, eTrait::Grade, "Deck_Grade_Less_Msg", true },
};

const LimitKind* KindOf(int type)
{
	// The result points into the constant table and can be kept without owning it.
	for (const LimitKind& kind : kLimitKinds)
		if (type >= static_cast<int>(kind.first) && type <= static_cast<int>(kind.last))
			return &kind;
	return nullptr;
}

int TraitOf(const UnitData& unit, const UnitRow& row, eTrait trait)
{
	switch (trait)
	{
	case eTrait::Disposition:
		return static_cast<int>(row.Disposition);
	case eTrait::Attribute:
		return static_cast<int>(row.AttributeType);
	case eTrait::Rarity:
		return static_cast<int>(row.Rarity);
	case eTrait::Class:
		return static_cast<int>(row.ClassType);
	case eTrait::Grade:
		// Grade is the only trait that belongs to the player's unit and not to its table row, so
		// it is read after the switch.
		break;
	}
	return unit.Grade;
}

bool Fits(const UnitData& unit, const LimitKind& kind, int wanted)
{
	// A unit without its table row fits nothing: it breaks each limit on units and does not count
	// for those on the deck.
	if (!unit.TableData)
		return false;
	const int value = TraitOf(unit, *unit.TableData, kind.trait);
	// With a wanted value of 3, an "at most" kind takes 1, 2 and 3, the others just 3.
	return kind.isAtMost ? value <= wanted : value == wanted;
}

/// Of the kind that a limit on the deck counts.
int CountFitting(const std::vector<const UnitData*>& units, const LimitKind& kind, int type)
{
	return static_cast<int>(
		std::ranges::count_if(units, [&](const UnitData* unit) { return Fits(*unit, kind, kind.TraitValue(type)); }));
}

std::string TraitName(const GameInfo& info, eTrait trait, int value)
{
	// The names of enum values serve as text keys. A grade has no such name and is shown as its
	// number.
	switch (trait)
	{
	case eTrait::Disposition:
		return info.Texts.GetText(EnumName(static_cast<eUnitDispositionType>(value)));
	case eTrait::Attribute:
		return info.Texts.GetText(EnumName(static_cast<eUnitAttributeType>(value)));
	case eTrait::Rarity:
		return info.Texts.GetText(EnumName(static_cast<eRarityType>(value)));
	case eTrait::Class:
		return info.Texts.GetText(EnumName(static_cast<eClassType>(value)));
	case eTrait::Grade:
		break;
	}
	return std::to_string(value);
}

// The result is false in every case, so that a check can show the toast and fail in one statement.
bool Refuse(const GameInfo& info, int type, int value, bool showFail)
{
	if (showFail)
		Screens().ShowToast(GetStageLimitString(info, static_cast<eStageLimitType>(type), value));
	return false;
}

} // namespace

bool IsCheckStageLimitSelect(const GameInfo& info, const UnitData& unit, const StageLimits& limits, bool showFail)
{
	// Limits on the deck are passed over here, since a single unit cannot decide them.
	for (const auto& [type, value] : limits)
		if (const LimitKind* kind = KindOf(type); kind && !kind->IsOnDeck() && !Fits(unit, *kind, value))
			return Refuse(info, type, value, showFail);
	return true;
}

bool IsCheckStageLimitStartDeck(const GameInfo& info, const DeckData& deck, const StageLimits& limits, bool showFail)
{
	const auto units = GetDeckUnits(info, deck);
	// Units come before the composition, and the first failure ends the check. So the player gets
	// one toast at most, and the inner check has already shown it.
	for (const UnitData* unit : units)
		if (!IsCheckStageLimitSelect(info, *unit, limits, showFail))
			return false;
	for (const auto& [type, needed] : limits)
	{
		const LimitKind* kind = KindOf(type);
		if (!kind || !kind->IsOnDeck())
			continue;
		// An empty deck passes the loop over units but fails here as soon as one unit is needed.
		if (CountFitting(units, *kind, type) < needed)
			return Refuse(info, type, needed, showFail);
	}
	return true;
}

// Each limit is judged alone and may count on all free places. With 2 fitting units and 1 free
// place, 3 can be reached and 4 cannot. False rules the team out, but true does not promise that
// one choice of units meets all limits together. Limits on single units are not looked at.
bool CanMeetStageLimits(const std::vector<const UnitData*>& team, size_t freePlaces, const StageLimits& limits)
{
	return std::ranges::all_of(limits, [&](const auto& limit) {
		const auto& [type, needed] = limit;
		const LimitKind* kind = KindOf(type);
		return !kind || !kind->IsOnDeck() || CountFitting(team, *kind, type) + static_cast<int>(freePlaces) >= needed;
	});
}

std::string GetStageLimitString(const GameInfo& info, eStageLimitType type, int value)
{
	const LimitKind* kind = KindOf(static_cast<int>(type));
	if (!kind)
		return {};
	if (!kind->IsOnDeck())
		return info.Texts.GetText(kind->failKey, TraitName(info, kind->trait, value));
	// Here the trait comes from the type, and the value is the number of units needed.
	return info.Texts.GetText(kind->failKey, TraitName(info, kind->trait, kind->TraitValue(static_cast<int>(type))), value);
}

std::string GetStageLimitUnitString(const GameInfo& info, eStageLimitType type)
{
	const LimitKind* kind = KindOf(static_cast<int>(type));
	if (!kind || !kind->IsOnDeck())
		return {};
	std::string name = TraitName(info, kind->trait, kind->TraitValue(static_cast<int>(type)));
	// A bare number would not tell that a grade is meant; the other traits have names of their
	// own.
	if (kind->trait == eTrait::Grade)
		name += info.Texts.GetText("Common_Word_Grade");
	return kind->isAtMost ? info.Texts.GetText("GradeBatch_Below", name) : name;
}
