/// Which units and artifacts the player would miss if they were sold or used up as material.
///
/// One rule for every button that chooses for him, and for every step that takes something from the account: buttons take what
/// nobody would miss, the weakest first, and whoever would be missed goes only after a question that shows him.
#pragma once

#include "engine/core/EnumNames.h"
#include "game/rules/Precious.h"
#include "game/state/ArtifactData.h"
#include "game/state/RewardData.h"
#include "game/state/UnitData.h"

#include <span>
#include <vector>

class GameInfo;

/// The least first. The text "Missed_Trained" says it on a card.
enum class eMissed
{
	None,
	RaisesGrades, // somebody in a team could use it up for the next grade, so it is too good for a sale
	RaisesSkills, // a copy, too good for a sale; one of somebody in a team also for a level, and a rare one for a grade
	Precious,
	Improved,   // an artifact with a level
	Wearable,   // an artifact for an empty slot of a trained unit
	BestOfKind, // none of the artifacts that stay is as good for that part
	Trained,
	BestCopy, // those of its kind that stay have a lower grade
	LastCopy, // none of its kind stays
	InTeam,   // in any saved deck
};
ENUM_NAMES(
	eMissed, None, RaisesGrades, RaisesSkills, Precious, Improved, Wearable, BestOfKind, Trained, BestCopy, LastCopy, InTeam)

struct MissedThing
{
	RewardData thing; // as slots show it
	eMissed reason;
};

/// Of those that leave together, whom the player would miss. Of the last copies, only the
/// strongest counts as such.
std::vector<MissedThing> FindMissedUnits(const GameInfo& info, std::span<const UnitRef> leaving, eUnitUse use);
std::vector<MissedThing> FindMissedArtifacts(const GameInfo& info, std::span<const ArtifactRef> leaving);

/// Whether nobody of that name would stay without this one.
bool IsLastOfKind(const GameInfo& info, const UnitData& unit);
/// Whether copies of that kind would help anybody: one of them has been trained or stands in a team, or they are legends.
bool IsPlayed(const GameInfo& info, int tableId);
/// Whether its copies, which are spare now, will be wanted for its skills as soon as it is trained.
bool ClaimsCopiesOnceTrained(const GameInfo& info, const UnitData& unit);

/// What a button may choose from. Locked ones are in neither list.
template <class Thing>
struct OfferOf
{
	std::vector<Thing> spare;  // all of them can go and nobody is missed; the weakest first, of these the team's copies last
	std::vector<Thing> missed; // the others: those that would be missed least first
};
using UnitOffer = OfferOf<UnitRef>;
using ArtifactOffer = OfferOf<ArtifactRef>;

/// `leaving` have been chosen already.
UnitOffer OfferUnits(const GameInfo& info, std::span<const UnitRef> candidates, std::span<const UnitRef> leaving, eUnitUse use);
ArtifactOffer OfferArtifacts(const GameInfo& info, std::span<const ArtifactRef> candidates, std::span<const ArtifactRef> leaving);
