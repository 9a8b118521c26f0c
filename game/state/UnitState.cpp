// What a unit is worth and whether it is free, which depends on the rest of the account.
#include "game/rules/Artifacts.h"
#include "game/rules/School.h"
#include "game/rules/UnitStats.h"
#include "game/state/DepartmentData.h"
#include "game/state/GameInfo.h"
#include "game/state/UnitStatSheet.h"

#include <algorithm>

// Statistics ----------------------------------------------------------------------------------------------------------

int UnitData::GetStats(const GameInfo& info, eBattleStats stat, int level, int grade, int evolution) const
{
	// Needs no sheet, because it covers only what the unit has by itself.
	return TableData ? StatOf(GetStatsAt(info, *TableData, level, grade, evolution), stat) : 0;
}

// Each call makes a sheet and so looks through the account again. This holds for the total and the
// power below too, so code that handles many units should make one sheet and ask that.
int UnitData::GetAddStats(const GameInfo& info, eBattleStats stat) const
{
	return StatOf(UnitStatSheet(info).Of(*this).Added(), stat);
}

// Works out all nine to return one. A caller that needs several should take GetAllTotalStats once
// and pick from it.
int UnitData::GetTotalStats(const GameInfo& info, eBattleStats stat) const { return StatOf(GetAllTotalStats(info), stat); }

BattleStats UnitData::GetAllTotalStats(const GameInfo& info) const { return UnitStatSheet(info).Of(*this).Total(); }

int UnitData::GetUnitPower(const GameInfo& info) const { return UnitStatSheet(info).PowerOf(*this); }

// Whether it is free --------------------------------------------------------------------------------------------------

eUnitLockFlag UnitData::LockState(const GameInfo& info) const
{
	// Several reasons can hold at once, so each adds its own flag to the result.
	int flags = 0;
	const auto add = [&flags](bool isLocked, eUnitLockFlag flag) { flags |= isLocked ? static_cast<int>(flag) : 0; };
	add(IsLock, eUnitLockFlag::UserLock);
	add(IsEquipArtifact(info), eUnitLockFlag::EquipArtifact);
	add(IsArenaDeckEquipUnit(info), eUnitLockFlag::ArenaDeck);
	// Department work gives one of two flags, never both: done when the work only waits to be
	// collected, otherwise the deck flag, which also stands for a unit that cheers.
	add(IsDepartmentEquipUnit(info), IsDepartmentDoneUnit(info) ? eUnitLockFlag::DepartmentDone : eUnitLockFlag::DepartmentDeck);
	return static_cast<eUnitLockFlag>(flags);
}

bool UnitData::IsEquipArtifact(const GameInfo& info) const
{
	// Looks from both sides. The unit's own list leaves out cores that PutOn refuses, such as
	// those without a table row, but such a core still names its unit and keeps it locked.
	return std::any_of(EquipArtifacts.begin(), EquipArtifacts.end(), [](int64_t uid) { return uid > 0; }) ||
		std::any_of(info.ArtifactList.begin(), info.ArtifactList.end(),
			[this](const ArtifactRef& core) { return core->EquipUnitUID == UnitUID; });
}

static bool IsInDeck(const GameInfo& info, int deckId, int64_t unitUid)
{
	const DeckData* deck = info.DeckDataList.Look(deckId);
	return deck && deck->IsEquipUnitCheck(unitUid);
}

bool UnitData::IsArenaDeckEquipUnit(const GameInfo& info) const
{
	return IsInDeck(info, info.GameConfig.ArenaDefDeckID, UnitUID);
}

// A slot counts only while its end time is set; units that are still listed in a slot without one
// are free. Returns nullptr for a unit without work.
static const DepartmentSlotData* FindWork(const GameInfo& info, int64_t unitUid)
{
	for (const DepartmentSlotRef& slot : info.DepartmentSlotList)
		if (slot->EndTime.IsSet() && std::ranges::count(slot->UIDList, unitUid) > 0)
			return slot.get();
	return nullptr;
}

bool UnitData::IsDepartmentDoneUnit(const GameInfo& info) const
{
	const DepartmentSlotData* work = FindWork(info, UnitUID);
	return work && GetDepartmentState(info, work) == eDepartmentState::Complete;
}

bool UnitData::IsDepartmentEquipUnit(const GameInfo& info) const
{
	static constexpr int kCheeringSlots = 6;
	if (FindWork(info, UnitUID))
		return true;
	// Cheering units stand in ordinary decks, one for each slot from 0 to 5. A slot without a row,
	// or whose deck the account does not have, holds nobody.
	for (int slot = 0; slot < kCheeringSlots; slot++)
	{
		const auto* row = info.GameTable->FindSchoolCheeringSlot(
			[slot](const SchoolCheeringSlotRow& cheering) { return cheering.OptSlot == slot; });
		if (row && IsInDeck(info, row->DeckID, UnitUID))
			return true;
	}
	return false;
}

// Asks only the tables and the book, so the player need not own the weapon.
bool UnitData::IsHaveUnitWeapon(const GameInfo& info) const
{
	return info.GameTable->FindUnitWeapon(
		[&](const UnitWeaponRow& weapon) { return weapon.UnitID == TableID && info.IsEnableBookIndex(weapon.BookIdx); });
}

bool UnitData::IsDepartmentCondiCheck(const DepartmentConditionData& condition) const
{
	if (!TableData)
		return false;
	// Disposition and attribute must match exactly, but rarity is a minimum: a condition of 3 also
	// accepts 4. A condition of any other type is met by nobody.
	switch (condition.Type)
	{
	case eDepartmentCondiType::Use_Disposition:
		return static_cast<int>(TableData->Disposition) == condition.Value;
	case eDepartmentCondiType::Use_Attribute:
		return static_cast<int>(TableData->AttributeType) == condition.Value;
	case eDepartmentCondiType::Use_Rare:
		return static_cast<int>(TableData->Rarity) >= condition.Value;
	default:
		return false;
	}
}

void UnitData::UpdateEquipArtifact(const GameInfo& info)
{
	// Emptied first, so that cores taken off disappear. If two cores name this unit for the same
	// part, the later one in the list stays. The sets are renewed last, when all parts are filled.
	EquipArtifacts = {};
	for (const ArtifactRef& core : info.ArtifactList)
		if (core->EquipUnitUID == UnitUID)
			PutOn(*core);
	SetUnitActiveArtifactSet(info, *this);
}

// Changes only the part itself. The caller has to renew the active sets afterwards, as
// UpdateEquipArtifact does.
void UnitData::PutOn(const ArtifactData& core)
{
	// A core of a row that the tables do not have, or of a part that no unit has, is not worn.
	const size_t part = core.TableData ? GetArtifactSlot(core.TableData->Parts) : EquipArtifacts.size();
	if (part < EquipArtifacts.size())
		EquipArtifacts[part] = core.ArtifactUID;
}
