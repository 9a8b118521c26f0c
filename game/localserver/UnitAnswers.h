/// Offline unit growth, weapons and research. The screens check what is allowed and work out the gold.
#pragma once

#include "game/localserver/Answers.h"
#include "game/state/SelectionData.h"

// Carries out unit requests on the state reached through a copy of the shared `Answers`, and
// returns `LocalResult::kMissing` when something needed is not there, or else the result of
// `Commit`.
class UnitAnswers : protected Answers
{
public:
	explicit UnitAnswers(const Answers& shared) : Answers(shared) {}

	/// Flips the lock of each.
	int Proc_ReqUnitSetState(std::span<const UnitRef> units);
	int Proc_ReqUnitGrowExpLv(int64_t unitUID, std::span<const MaterialSlotData> materials, int64_t gold);
	// Raises all units by one grade, or none.
	int Proc_ReqUnitGradeUp(std::span<const int64_t> unitUIDs, std::span<const MaterialSlotData> materials, int64_t gold);
	// `skillIndex` counts from 0 in the unit's own skill list.
	int Proc_ReqUnitSkillUp(int64_t unitUID, int skillIndex, std::span<const MaterialSlotData> materials, int64_t gold);
	int Proc_ReqUnitEvoUp(int64_t unitUID, std::span<const MaterialSlotData> materials, int64_t gold);
	// Skips units that are no longer owned and sells the rest.
	int Proc_ReqUnitSell(std::span<const UnitRef> units);

	int Proc_ReqUnitWeaponEquip(int64_t unitUID, int weaponId);
	// Id 0 means no weapon, and the skills are worked out anew for it too.
	int Proc_ReqUnitWeaponUnEquip(int64_t unitUID) { return Proc_ReqUnitWeaponEquip(unitUID, 0); }
	int Proc_ReqUnitWeaponCreate(int weaponId);

	int Proc_ReqUnitAttrStatLv(eUnitAttributeType type, eAttributeOptSlot slot);
	int Proc_ReqUnitDispoStatLv(eUnitDispositionType type, eDispositionOptSlot slot);
	int Proc_GetRelationReward(int relationId);
	int Proc_ReqUnitMaxLvRwd(std::span<const int64_t> unitUIDs);

private:
	int Pay(std::span<const MaterialSlotData> materials, int64_t gold);
};
