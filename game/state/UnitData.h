/// A unit that the player owns: how far it has grown, its skills, and the cores and the weapon that it wears.
///
/// Its statistics depend on nearly everything that the account has reached, so nothing of them is kept here. Ask for one
/// with `GetTotalStats`, and for those of a whole list with a UnitStatSheet, which looks at the account only once.
#pragma once

#include "game/tables/UnitRows.h"
#include "schema/SchoolEnums.h"
#include "schema/UnitEnums.h"

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class ArtifactData;
class GameInfo;
class SaveForm;
struct DepartmentConditionData;
struct PktMsgUnit_Piece;

/// In the order of eBattleStats.
using BattleStats = std::array<int, 9>;

/// What a skill gains from one of its levels on.
struct SkillLevelUpData
{
	int Level = 0;
	eSkillLevelUpType SkillLevelType = eSkillLevelUpType::NONE;
	float Value = 0;
};

/// A statistic that a weapon adds to.
struct UnitWeaponOptData
{
	int OptType = 0; // eArtifactsOptType
	int OptValue = 0;
};

class UnitSkillData
{
public:
	UnitSkillData() = default;
	/// A weapon that replaces this skill puts its own in place.
	UnitSkillData(const GameInfo& info, int tableId, int weaponTableId, int level);

	int OriginTableID = 0; // what the unit has by itself
	int TableID = 0;       // what it uses
	int Level = 0;
	int MaxLevel = 0;
	const UnitSkillRow* TableData = nullptr;
	std::span<const SkillLevelUpData> SkillLevelInfoList; // the same for all skills with such a row

	/// Takes the steps from the row.
	void SetSkillLevelUpInfo();
	/// One step such as "[d:0.1]". False for an empty one.
	static bool ParserSkillLevelUpData(std::string_view text, int level, SkillLevelUpData& out);
	/// The sum of all steps of this kind that the skill has reached.
	float GetSkillLevelValue(eSkillLevelUpType type) const;
	/// Whether a unit so far evolved has it.
	bool IsUnlocked(int evolution) const;
	/// Whether an automatic battle may use it.
	bool IsEnableAutoSkill(int evolution) const;
	std::string_view GetDmgBase() const;
	std::vector<int> GetBattleOptionIDList() const;

	void Keep(SaveForm& form, int64_t unitUid, int index);
};

class UnitData
{
public:
	UnitData() = default;
	/// As it is when nobody has trained it.
	UnitData(const GameInfo& info, int tableId);

	mutable float TempSortPower = 0; // only for the sorting of lists
	int64_t UnitUID = 0;
	int TableID = 0;
	int Level = 1;
	int Exp = 0;
	int Grade = 0;
	int Evolution = 0;
	int Rarity = 0;
	int EquipWeaponTID = 0;
	bool IsLock = false;
	const UnitRow* TableData = nullptr;                  // none when the tables are older than the server
	std::vector<UnitSkillData> SKillList;                // four, in the order of the row
	std::array<int64_t, 8> EquipArtifacts{};             // by the part of the core, counted from 0
	std::vector<eArtifactSetType> ActiveArtifactSetList; // a set that is complete twice stands here twice

	int64_t Key() const { return UnitUID; }
	void SetUnitTable(const GameInfo& info, int64_t uid, int tableId);
	void SetPktData(const GameInfo& info, const PktMsgUnit_Piece& piece);
	void Keep(SaveForm& form, int index);
	/// None when it has none or is not evolved enough.
	const UnitSkillRow* GetAuraSkill(const GameInfo& info) const;

	// Statistics. What the unit has by itself, what everything else adds, and both. 0 for anything that is no statistic.

	int GetStats(const GameInfo& info, eBattleStats stat) const { return GetStats(info, stat, Level, Grade, Evolution); }
	/// As if it had grown so far.
	int GetStats(const GameInfo& info, eBattleStats stat, int level, int grade, int evolution) const;
	int GetAddStats(const GameInfo& info, eBattleStats stat) const;
	int GetTotalStats(const GameInfo& info, eBattleStats stat) const;
	/// All nine; see UnitStatSheet for where they come from.
	BattleStats GetAllTotalStats(const GameInfo& info) const;
	int GetUnitPower(const GameInfo& info) const;
	/// The levels of the skills that it has at its evolution, summed.
	int GetSkillLevelSum() const;

	// Why it may not be sold or used up

	eUnitLockFlag LockState(const GameInfo& info) const;
	bool IsEquipArtifact(const GameInfo& info) const;
	bool IsArenaDeckEquipUnit(const GameInfo& info) const;
	bool IsDepartmentEquipUnit(const GameInfo& info) const;
	/// Its work is done, and it is free as soon as the player collects what it brings.
	bool IsDepartmentDoneUnit(const GameInfo& info) const;

	/// Whether a weapon is made for it, among those that were released.
	bool IsHaveUnitWeapon(const GameInfo& info) const;
	bool IsDepartmentCondiCheck(const DepartmentConditionData& condition) const;
	/// After cores were put on, taken off or sold. GameInfo does it for all units at once.
	void UpdateEquipArtifact(const GameInfo& info);
	void PutOn(const ArtifactData& core);
};

using UnitRef = std::shared_ptr<const UnitData>;
