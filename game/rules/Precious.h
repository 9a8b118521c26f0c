/// Which units and artifacts no button may choose to give away, and about whom a question is asked when the player chooses them.
#pragma once

#include "game/state/ArtifactData.h"
#include "game/state/UnitData.h"

#include <span>
#include <vector>

class GameInfo;

/// What units leave the account for.
enum class eUnitUse
{
	Sale,
	Level,
	Grade, // needs units of just that grade, so none is too valuable for it
	Skill, // the same for copies
};

/// Whether anybody is precious among units that leave together: a member of a saved team, a trained unit, or the last of a kind;
/// for a sale or a level also a valuable one.
bool HasPrecious(const GameInfo& info, std::span<const UnitRef> leaving, eUnitUse use);
/// The candidates, in their order, whom a button may add to those who leave already: none of them is locked or precious, even if
/// all go.
std::vector<UnitRef> ListSpare(
	const GameInfo& info, std::span<const UnitRef> candidates, std::span<const UnitRef> leaving, eUnitUse use);

/// Worn or valuable.
bool IsPrecious(const ArtifactData& core);
