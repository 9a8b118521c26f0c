/*
 * Tells what holds a unit or core back, from its lock flags, its levels and the settings. The two
 * lock checks return true at once for no flags; otherwise they show a toast with the reasons that
 * ReasonsFor collects, and return false. The other functions only answer and show nothing, so they
 * can be asked for whole lists.
 */
#include "game/rules/Locks.h"

#include "game/base/FLocalizeString.h"
#include "game/ports/ScreenPort.h"
#include "game/state/GameInfo.h"

/// All reasons that the player can do something about, in the order given.
template <class Flag, size_t N>
static std::string ReasonsFor(const GameInfo& info, Flag flags, const Flag (&known)[N])
{
	std::string reasons;
	// The flags are bits, and several can be set at once. The order of the text follows `known`,
	// not the values of the bits.
	for (const Flag flag : known)
		if (static_cast<int>(flags) & static_cast<int>(flag))
			reasons.append(reasons.empty() ? "" : ", ").append(info.Texts.GetText("Sales_Unavailable_Reason_" + EnumText(flag)));
	return reasons;
}

bool IsCheckUnitLockState(const GameInfo& info, eUnitLockFlag flags, std::string_view messageKey)
{
	static constexpr eUnitLockFlag kKnown[] = { eUnitLockFlag::UserLock, eUnitLockFlag::EquipArtifact, eUnitLockFlag::ArenaDeck,
		eUnitLockFlag::DepartmentDeck, eUnitLockFlag::DepartmentDone };
	if (flags == eUnitLockFlag::None)
		return true;
	// A flag that kKnown does not list still refuses the unit, but adds no reason to the text.
	Screens().ShowToast(info.Texts.GetText(messageKey, ReasonsFor(info, flags, kKnown)));
	return false;
}

bool IsCheckArtifactSellLockState(const GameInfo& info, eArtifactLockFlag flags)
{
	static constexpr eArtifactLockFlag kKnown[] = { eArtifactLockFlag::UserLock, eArtifactLockFlag::UsingArtifact };
	if (flags == eArtifactLockFlag::None)
		return true;
	Screens().ShowToast(info.Texts.GetText("Sales_Unavailable_Msg", ReasonsFor(info, flags, kKnown)));
	return false;
}

int IsCheckArtifactSlotLock(const GameInfo& info, int evolution, eArtifactType part)
{
	int needed = 0;
	if (part == eArtifactType::Ring)
		needed = info.GameConfig.UnitRingSlotEvoLevel;
	else if (part == eArtifactType::Pendant)
		needed = info.GameConfig.UnitPendantSlotEvoLevel;
	else
		return -1;
	// If the settings ask for evolution 3, a unit at 2 gets 3 and one at 3 gets -1. Parts other
	// than ring and pendant are open from the start.
	return evolution < needed ? needed : -1;
}

bool IsCheckValuableUnit(const UnitData& unit) { return unit.Grade > 3 || unit.Evolution > 0; }

// Grade and rarity must both be high: grade 5 with rarity 2 counts only once it has a level.
bool IsCheckValuableArtifact(const ArtifactData& core) { return (core.Grade > 4 && core.Rarity > 2) || core.Level > 0; }

bool IsCheckTrainedUnit(const UnitData& unit)
{
	// Level 1 is the untrained state of the unit and of its skills alike, so a single skill at 2
	// is enough.
	return unit.Level > 1 || unit.Evolution > 0 ||
		std::any_of(unit.SKillList.begin(), unit.SKillList.end(), [](const UnitSkillData& skill) { return skill.Level >= 2; });
}
