/*
 * Builds units and their skills from a table id, a server message or a save. The first two go
 * through SetUnitTable for the row and FillSkills for the skills; a save brings ids and levels,
 * from which the rows are looked up again. A skill may be exchanged by the equipped weapon, so the
 * weapon has to be known before the skills are made. What a skill gains by level is parsed from a
 * table text, and skills with the same text share one parsed result.
 */
#include "game/state/UnitData.h"

#include "engine/core/Text.h"
#include "game/protocol/PktMsgType.h"
#include "game/protocol/UnitRecords.h"
#include "game/state/Cells.h"
#include "game/state/GameInfo.h"
#include "game/state/SaveForm.h"

#include <deque>
#include <unordered_map>

// Skills --------------------------------------------------------------------------------------------------------------

UnitSkillData::UnitSkillData(const GameInfo& info, int tableId, int weaponTableId, int level)
	: OriginTableID(tableId), TableID(tableId), Level(std::max(level, 1))
{
	// A weapon exchanges just the skill that its SkillSlot names. With SkillSlot 101 and SkillID
	// 201, skill 101 gets TableID 201 and keeps 101 as OriginTableID; other skills stay as they
	// are.
	const UnitWeaponRow* weapon = weaponTableId > 0 ? info.GameTable->FindUnitWeapon(weaponTableId) : nullptr;
	if (weapon && weapon->SkillSlot == tableId)
		TableID = weapon->SkillID;
	TableData = info.GameTable->FindUnitSkill(TableID);
	SetSkillLevelUpInfo();
}

/// A thousand units have few different skills, so each text is read only once in a run.
static const std::vector<SkillLevelUpData>& StepsOf(std::string_view text)
{
	// The keys are views and need text that stays in place. A deque does not move its strings when
	// it grows at the end, as a vector would. References to the map's values also survive later
	// insertions.
	static std::unordered_map<std::string_view, std::vector<SkillLevelUpData>> read;
	static std::deque<std::string> texts;
	if (const auto known = read.find(text); known != read.end())
		return known->second;
	// The key has to view the stored copy, as the caller's text may not last as long.
	std::vector<SkillLevelUpData>& steps = read[texts.emplace_back(text)];
	int level = 1;
	ForEachPiece(text, '/', [&](std::string_view piece) {
		level++; // the first step is what level 2 brings
		SkillLevelUpData step;
		// A refused piece adds no step but has already raised the level, so the steps after it
		// keep their proper levels.
		if (UnitSkillData::ParserSkillLevelUpData(piece, level, step))
			steps.push_back(step);
	});
	return steps;
}

void UnitSkillData::SetSkillLevelUpInfo()
{
	// Emptied first, so that a skill without a row does not keep the steps of an earlier one.
	// MaxLevel is left alone in that case.
	SkillLevelInfoList = {};
	if (!TableData)
		return;
	SkillLevelInfoList = StepsOf(TableData->SkillLevel);
	// Three steps belong to levels 2, 3 and 4, so the highest level is 4. Without steps a skill
	// stays at 1.
	MaxLevel = SkillLevelInfoList.empty() ? 1 : SkillLevelInfoList.back().Level;
}

static eSkillLevelUpType KindOfStep(std::string_view letter)
{
	if (letter.size() != 1)
		return eSkillLevelUpType::NONE;
	switch (letter[0])
	{
	case 'd':
	case 'D':
		return eSkillLevelUpType::Damage;
	case 'p':
	case 'P':
		return eSkillLevelUpType::Per;
	case 'b':
	case 'B':
		return eSkillLevelUpType::Buff;
	case 'h':
	case 'H':
		return eSkillLevelUpType::Heal;
	case 't':
	case 'T':
		return eSkillLevelUpType::Turn;
	default:
		return eSkillLevelUpType::NONE;
	}
}

// "[D:5]" becomes Damage with value 5; the brackets may be missing. An unknown letter still makes
// a step, of type NONE, so it counts towards MaxLevel. Only blank text is refused.
bool UnitSkillData::ParserSkillLevelUpData(std::string_view text, int level, SkillLevelUpData& out)
{
	text = Trim(text);
	if (text.empty())
		return false;
	if (text.front() == '[')
		text.remove_prefix(1);
	if (text.ends_with(']'))
		text.remove_suffix(1);
	const size_t colon = text.find(':');
	out.Level = level;
	out.SkillLevelType = KindOfStep(Trim(text.substr(0, colon)));
	// Without a colon the whole text was taken as the letter. The check is needed because npos + 1
	// wraps to 0 and would parse the text from its start.
	out.Value = colon == std::string_view::npos ? 0 : ParseFloat(text.substr(colon + 1));
	return true;
}

float UnitSkillData::GetSkillLevelValue(eSkillLevelUpType type) const
{
	float sum = 0;
	// Steps add up to the current level. With Damage 5 at level 2 and 10 at level 4, level 3 gives
	// 5 and level 4 gives 15.
	for (const SkillLevelUpData& step : SkillLevelInfoList)
		if (step.SkillLevelType == type && step.Level <= Level)
			sum += step.Value;
	return sum;
}

bool UnitSkillData::IsUnlocked(int evolution) const
{
	// A skill without a table row counts as locked. A NeedEvolLv below 1 asks for nothing.
	return TableData && (TableData->NeedEvolLv < 1 || TableData->NeedEvolLv <= evolution);
}

bool UnitSkillData::IsEnableAutoSkill(int evolution) const
{
	// IsUnlocked must come before the last test, since it makes sure that TableData is not null.
	return TableID != 0 && IsUnlocked(evolution) && TableData->SkillBtnType != eActionBtnType::Passive;
}

std::string_view UnitSkillData::GetDmgBase() const { return TableData ? TableData->DmgBase.View() : std::string_view(); }

std::vector<int> UnitSkillData::GetBattleOptionIDList() const
{
	std::vector<int> ids;
	if (TableData)
		ForEachNumber(TableData->BOList, [&](int id) { ids.push_back(id); });
	return ids;
}

void UnitSkillData::Keep(SaveForm& form, int64_t unitUid, int index)
{
	form.Number(Format("UnitSkillData_OriginTableID_{0}_{1}", unitUid, index), OriginTableID);
	// Saved as the weapon left it, so loading needs no look at the weapon.
	form.Number(Format("UnitSkillData_TableID_{0}_{1}", unitUid, index), TableID);
	form.Number(Format("UnitSkillData_Level_{0}_{1}", unitUid, index), Level);
	if (form.IsLoading())
	{
		TableData = form.Info.GameTable->FindUnitSkill(TableID);
		// Must follow the lookup, because the steps are read from the row.
		SetSkillLevelUpInfo();
	}
}

// Units ---------------------------------------------------------------------------------------------------------------

static void FillSkills(const GameInfo& info, UnitData& unit, const auto& levelOf)
{
	const UnitRow* row = unit.TableData;
	// A unit without a row gets four skills with id 0, so the list has four places in either case.
	const std::array<int, 4> ids =
		row ? std::array<int, 4>{ row->SkillID1, row->SkillID2, row->SkillID3, row->SkillID4 } : std::array<int, 4>{};
	unit.SKillList.clear();
	unit.SKillList.reserve(ids.size());
	// Reads EquipWeaponTID from the unit, which must be set by now. The level comes from the
	// caller: 1 for a new unit, the message's value otherwise.
	for (size_t slot = 0; slot < ids.size(); slot++)
		unit.SKillList.emplace_back(info, ids[slot], unit.EquipWeaponTID, levelOf(slot));
}

UnitData::UnitData(const GameInfo& info, int tableId)
{
	SetUnitTable(info, 0, tableId);
	// A new unit starts with its rarity as grade. In SetPktData the grade comes from the message,
	// while the rarity is still the table's.
	Rarity = Grade = TableData ? static_cast<int>(TableData->Rarity) : 0;
	FillSkills(info, *this, [](size_t) { return 1; });
}

void UnitData::SetUnitTable(const GameInfo& info, int64_t uid, int tableId)
{
	UnitUID = uid;
	TableID = tableId;
	TableData = info.GameTable->FindUnit(tableId);
}

void UnitData::SetPktData(const GameInfo& info, const PktMsgUnit::Piece& piece)
{
	SetUnitTable(info, static_cast<int64_t>(piece.uid_), static_cast<int>(piece.tid_));
	EquipWeaponTID = static_cast<int>(piece.wpn_);
	Evolution = piece.evol_;
	Grade = piece.grade_;
	Level = piece.expLv_.lv_;
	Exp = static_cast<int>(piece.expLv_.exp_);
	Rarity = TableData ? static_cast<int>(TableData->Rarity) : 0;
	FillSkills(info, *this, [&](size_t slot) { return piece.GetSkillLv(slot); });
	IsLock = PktMsgType::IsOnBitIdx_Func(piece.state_, PktMsgUnit::Piece::LOCK);
	// Who wears which core follows once all cores are known.
	EquipArtifacts = {};
	ActiveArtifactSetList.clear();
}

const UnitSkillRow* UnitData::GetAuraSkill(const GameInfo& info) const
{
	if (!TableData || TableData->SkillAuraID <= 0)
		return nullptr;
	const UnitSkillRow* aura = info.GameTable->FindUnitSkill(TableData->SkillAuraID);
	// Null means either no aura or one that the unit's evolution does not reach yet.
	return aura && aura->NeedEvolLv <= Evolution ? aura : nullptr;
}

int UnitData::GetSkillLevelSum() const
{
	int sum = 0;
	// Places without a skill row have a level of at least 1 too, but count as locked and add
	// nothing.
	for (const UnitSkillData& skill : SKillList)
		if (skill.IsUnlocked(Evolution))
			sum += skill.Level;
	return sum;
}

void UnitData::Keep(SaveForm& form, int index)
{
	// Read first, because the keys of the skills below contain it.
	form.Number(Format("UnitData_UnitUID_{0}", index), UnitUID);
	form.Number(Format("UnitData_TableID_{0}", index), TableID);
	form.Number(Format("UnitData_Level_{0}", index), Level);
	form.Number(Format("UnitData_Exp_{0}", index), Exp);
	form.Number(Format("UnitData_Grade_{0}", index), Grade);
	form.Number(Format("UnitData_Evolution_{0}", index), Evolution);
	form.Number(Format("UnitData_Rarity_{0}", index), Rarity);
	form.Number(Format("UnitData_EquipWeaponTID_{0}", index), EquipWeaponTID);
	form.Flag(Format("UnitData_IsLock_{0}", index), IsLock);
	if (form.IsLoading())
		TableData = form.Info.GameTable->FindUnit(TableID);

	// On loading, the loop below depends on the size that this leaves.
	form.Count(Format("UnitData_SkillList_Count_{0}", index), SKillList);
	// The cut to 32 bits keeps the keys alike on both ways: 4294967301 is written under 5.
	for (size_t i = 0; i < SKillList.size(); i++) // under the id as it will be loaded
		SKillList[i].Keep(form, static_cast<int32_t>(UnitUID), static_cast<int>(i));

	// No count is saved here; the number of parts is that of EquipArtifacts itself.
	for (size_t part = 0; part < EquipArtifacts.size(); part++)
		form.Number(Format("UnitData_EquipUnitUID_{0}_{1}", index, part), EquipArtifacts[part]);

	form.Count(Format("UnitData_ActiveArtifactSetList_Count_{0}", index), ActiveArtifactSetList);
	for (size_t i = 0; i < ActiveArtifactSetList.size(); i++)
		form.Number(Format("UnitData_ActiveArtifactSetList_{0}_{1}", index, i), ActiveArtifactSetList[i]);
}
