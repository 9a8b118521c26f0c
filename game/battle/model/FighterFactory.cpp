/*
 * Builds fighters from table rows and saved records along one path: common fields and stats, then
 * skill slots, then battle options. The order matters, as slots are filtered by the unit's
 * evolution and depend on its weapon, and the skills' options are read from the finished slots.
 * The makers differ in where the stats come from and which extra options they add. Relation skills
 * and raid levels are laid over a unit that is already built.
 */
#include "game/battle/model/FighterFactory.h"

#include "engine/core/Log.h"
#include "engine/core/Math.h"
#include "engine/core/Text.h"
#include "game/rules/UnitStats.h"
#include "game/state/ArenaData.h"
#include "game/state/Cells.h"
#include "game/state/GameInfo.h"

std::vector<int> ReadIdList(std::string_view cell)
{
	std::vector<int> ids = NumbersIn(cell);
	// Numbers below 1 name no row, so a cell that holds only 0 gives an empty list.
	std::erase_if(ids, [](int id) { return id < 1; });
	return ids;
}

// Options -------------------------------------------------------------------------------------------------------------

static void AddOptions(const GameInfo& info, Fighter& unit, std::span<const int> ids, int skillId = 0)
{
	for (const int id : ids)
		unit.BattleOption.AddBattleOption(*info.GameTable, id, skillId);
}

static void AddOptions(const GameInfo& info, Fighter& unit, std::string_view cell, int skillId = 0)
{
	AddOptions(info, unit, ReadIdList(cell), skillId);
}

static void BO_Add_Aura(const GameInfo& info, Fighter& unit)
{
	// Reads UnitTableData, which is null for a boss, so only makers that go through MakeUnit may
	// call this.
	const UnitSkillRow* aura = info.GameTable->FindUnitSkill(unit.UnitTableData->SkillAuraID);
	if (!aura || unit.Evol < aura->NeedEvolLv)
		return;
	unit.AuraSkillID = aura->ID;
	AddOptions(info, unit, aura->BOList.View(), aura->ID);
}

static void BO_Add_Unit(const GameInfo& info, Fighter& unit)
{
	// Must run once the slots are final: a skill swapped later would leave the old one's options
	// on the unit. The options carry the skill's ID, by which GetActionCursorType finds them.
	for (const BattleUnitSkillParameter& slot : unit.SkillParList)
	{
		AddOptions(info, unit, slot.Skill_TableData->BOCondiCheck.View(), slot.Skill_ID);
		AddOptions(info, unit, slot.Skill_TableData->BOList.View(), slot.Skill_ID);
	}
}

static void BO_Add_Artifact_Set(const GameInfo& info, Fighter& unit, std::span<const eArtifactSetType> sets)
{
	for (const eArtifactSetType set : sets)
		if (const ArtifactsSetRow* row = info.GameTable->FindArtifactsSet(static_cast<int>(set)))
			AddOptions(info, unit, row->SetBOList.View());
}

static void BO_Add_Challenge(const GameInfo& info, Fighter& unit, Challenges challenges)
{
	for (const ChallengeMissionRow* challenge : challenges)
		AddOptions(info, unit, (unit.IsPlayer() ? challenge->AddBOListAlly : challenge->AddBOListEnemy).View());
}

// Skills --------------------------------------------------------------------------------------------------------------

/// The unit's evolution and weapon must be set.
static void AddSkillPar(const GameInfo& info, Fighter& unit, int skillId, eBattleAction action, int level = 1)
{
	// An ID of 0 is an empty slot, not an error, so nothing is logged.
	if (skillId <= 0)
		return;
	const UnitSkillData skill(info, skillId, unit.WeaponTID, level);
	if (!skill.TableData)
		Log::Error("Battle: there is no UnitSkill row " + std::to_string(skillId));
	else if (unit.Evol >= skill.TableData->NeedEvolLv)
		unit.SkillParList.emplace_back(action, skill);
}

static void UpdateSkillPar(const GameInfo& info, Fighter& unit, int oldId, int newId)
{
	const auto old = std::ranges::find(unit.SkillParList, oldId, &BattleUnitSkillParameter::Skill_ID);
	if (old == unit.SkillParList.end())
		return;
	// Copied out first, since erase invalidates the iterator.
	const eBattleAction action = old->ActionType;
	unit.SkillParList.erase(old);
	// The new skill starts at level 1 and must pass the same evolution check. It lands at the end
	// of the list, so the sort has to restore the action order.
	AddSkillPar(info, unit, newId, action);
	std::ranges::sort(unit.SkillParList, {}, &BattleUnitSkillParameter::ActionType);
}

/// Slots without an entry in `levels` are at level 1.
static void AddSkills(const GameInfo& info, Fighter& unit, std::initializer_list<int> skillIds, std::span<const int> levels = {})
{
	// An empty or locked skill still uses up its number, which keeps actions and levels aligned:
	// for the IDs 101, 0, 103 the last gets action 2 and levels[2].
	for (size_t slot = 0; const int id : skillIds)
	{
		AddSkillPar(info, unit, id, static_cast<eBattleAction>(slot), slot < levels.size() ? levels[slot] : 1);
		slot++;
	}
}

void AddRelationSkill(const GameInfo& info, Fighter& unit, std::span<const int> members, const UnitRelationRow& relation)
{
	// Looked up before anything is written, so a missing row leaves the unit as it was. The skill
	// is built without a weapon and at level 1, whoever the members are.
	const UnitSkillData skill(info, relation.RelationSkill, 0, 1);
	if (!skill.TableData)
		return Log::Error("Battle: there is no UnitSkill row " + std::to_string(relation.RelationSkill));
	unit.RelationTableID = relation.ID;
	unit.RelationUnitIDList.assign(members.begin(), members.end());
	unit.RelationGauge = 0;
	unit.RelationChargeSPD = relation.ChargeSPD;
	unit.RelationSkillPar.emplace(eBattleAction::Skill_Relation, skill);
	AddOptions(info, unit, skill.TableData->BOList.View(), skill.TableID);
	AddOptions(info, unit, info.BattleConfig.RelationGaugeBOList);
}

// Fighters ------------------------------------------------------------------------------------------------------------

namespace
{
struct Growth
{
	int level;
	int grade;
	int evolution;
	int weapon;
};
} // namespace

/// `Row` is a UnitRow or a BossRow.
template <class Row>
static Fighter MakeFighter(
	const GameInfo& info, const Row& row, eBattleUnitType type, int64_t id, Growth growth, const BattleStats& stats)
{
	Fighter unit(info.BattleConfig);
	unit.BattleUnitID = id;
	unit.UnitType = type;
	unit.TableId = row.ID;
	unit.Level = growth.level;
	unit.Grade = growth.grade;
	unit.Evol = growth.evolution;
	unit.WeaponTID = growth.weapon;
	unit.UnitAttributeType = row.AttributeType;
	unit.UnitClassType = row.ClassType;
	unit.UnitDispositionType = row.Disposition;
	// A class without an entry in the config keeps an aggro of 0.
	if (const auto index = static_cast<size_t>(row.ClassType); index < info.BattleConfig.AggroValueByClass.size())
		unit.Aggro = info.BattleConfig.AggroValueByClass[index];
	unit.OriginStats = stats;
	// GetHP reads OriginStats, so the stats must be in place first. The new fighter thus starts at
	// full HP.
	unit.MaxHp = unit.GetHP();
	return unit;
}

static Fighter MakeUnit(const GameInfo& info, const UnitRow& row, eBattleUnitType type, int64_t id, Growth growth,
	const BattleStats& stats, std::span<const int> skillLevels = {})
{
	Fighter unit = MakeFighter(info, row, type, id, growth, stats);
	unit.UnitTableData = &row;
	AddSkills(info, unit, { row.SkillID1, row.SkillID2, row.SkillID3, row.SkillID4 }, skillLevels);
	return unit;
}

static Growth GrowthOf(const ArenaUnitInfoData& record)
{
	return { record.Level, record.Grade, record.Evol, record.EquipWeaponTID };
}

static Growth GrowthOf(const StageMonsterRow& monster) { return { monster.Level, monster.Grade, monster.Evol, 0 }; }

Fighter MakeAlly(const GameInfo& info, const UnitData& owned, Challenges challenges)
{
	const Growth growth{ owned.Level, owned.Grade, owned.Evolution, owned.EquipWeaponTID };
	std::vector<int> skillLevels;
	// Levels are matched by position, so SKillList has to follow the order of SkillID1 to
	// SkillID4.
	for (const UnitSkillData& skill : owned.SKillList)
		skillLevels.push_back(skill.Level);
	Fighter unit = MakeUnit(
		info, *owned.TableData, eBattleUnitType::Player, owned.UnitUID, growth, owned.GetAllTotalStats(info), skillLevels);
	BO_Add_Aura(info, unit);
	BO_Add_Unit(info, unit);
	BO_Add_Artifact_Set(info, unit, owned.ActiveArtifactSetList);
	BO_Add_Challenge(info, unit, challenges);
	return unit;
}

Fighter MakeRecordedAlly(const GameInfo& info, const ArenaUnitInfoData& record, const UnitRow& row)
{
	Fighter unit =
		MakeUnit(info, row, eBattleUnitType::Player, record.UnitUID, GrowthOf(record), record.BattleStats, record.SkillLevelList);
	// Aura and artifact sets are not worked out here; the extra options come as ready IDs in the
	// record.
	BO_Add_Unit(info, unit);
	AddOptions(info, unit, record.AddBOIDs);
	return unit;
}

Fighter MakeArenaEnemy(const GameInfo& info, const ArenaUnitInfoData& record, const UnitRow& row)
{
	// The position serves as the battle ID here, while MakeRecordedAlly uses UnitUID.
	Fighter unit = MakeUnit(info, row, eBattleUnitType::Monster, record.Pos, GrowthOf(record), record.BattleStats);
	// Only the unit at position 1 brings its aura.
	if (record.Pos == 1)
		BO_Add_Aura(info, unit);
	BO_Add_Unit(info, unit);
	AddOptions(info, unit, record.AddBOIDs);
	return unit;
}

Fighter MakeMonster(const GameInfo& info, const StageMonsterRow& monster, const UnitRow& row, Challenges challenges)
{
	Fighter unit =
		MakeUnit(info, row, eBattleUnitType::Monster, monster.MonKeyID, GrowthOf(monster), GetMonsterStat(info, row, monster));
	unit.MonsterTableData = &monster;
	BO_Add_Unit(info, unit);
	BO_Add_Challenge(info, unit, challenges);
	return unit;
}

/// Effects and cut-scenes know a boss by the number in its icon, "boss_301", which variants may share.
static int GetBossTableId(const BossRow& row)
{
	// The piece after the first underscore counts: "boss_301" gives 301. Without an underscore, or
	// a number behind it, the result is 0.
	const auto pieces = Split(row.Icon.View(), '_');
	int id = 0;
	return pieces.size() > 1 && TryParseInt(pieces[1], id) ? id : 0;
}

Fighter MakeBoss(const GameInfo& info, const StageMonsterRow& monster, const BossRow& row, eBattleUnitType type, int raidHp,
	Challenges challenges)
{
	const bool isRaid = type == eBattleUnitType::RaidBoss || type == eBattleUnitType::TacticsRaidBoss;
	// For raid bosses the HP comes from the caller, and MakeFighter makes it the maximum too.
	const BattleStats stats{ isRaid ? raidHp : row.HP, row.ATK, row.DEF, row.SPD, row.CRATE, row.CDMG, row.CRES, row.ACC,
		row.EVD };
	Fighter boss = MakeFighter(info, row, type, monster.MonKeyID, GrowthOf(monster), stats);
	boss.IsBoss = true;
	boss.TableId = GetBossTableId(row);
	boss.BossTableData = &row;
	boss.MonsterTableData = &monster;
	boss.RaidLevel = isRaid ? 1 : 0;
	boss.WeakBuffList = GetBossWeakDebuffList(row);
	AddSkills(info, boss,
		{ row.SkillID1, row.SkillID2, row.SkillID3, row.SkillID4, row.SkillID5, row.SkillID6, row.SkillID7, row.SkillID8 });
	BO_Add_Challenge(info, boss, challenges);
	// SkillSlot is compared with the slots' Skill_ID, not with their position. The swap has to
	// come before BO_Add_Unit, which reads the options of whatever skills it finds.
	for (const ChallengeMissionRow* challenge : challenges)
		if (challenge->SkillSlot > 0 && challenge->SkillID > 0)
			UpdateSkillPar(info, boss, challenge->SkillSlot, challenge->SkillID);
	BO_Add_Unit(info, boss);
	// Tactics bosses keep RaidLevel 1 without the level's bonus.
	if (type == eBattleUnitType::RaidBoss)
		SetRaidLevelData(info, boss);
	return boss;
}

void SetRaidLevelData(const GameInfo& info, Fighter& boss)
{
	const auto& levels = info.GameClientTable->SchoolRaidBossLvs;
	if (levels.empty())
		return Log::Error("Battle: there are no SchoolRaidBossLv rows");
	const SchoolRaidBossLvRow* found = levels.Find(boss.RaidLevel);
	// A level without a row takes the last one; the check for an empty table keeps that index
	// valid.
	const SchoolRaidBossLvRow& level = found ? *found : levels[levels.size() - 1];
	// Worked out from OriginStats, so setting another level replaces the bonus instead of stacking
	// it. A factor of 0.25 on 1001 attack gives 250.25, rounded up to 251.
	for (const auto& [stat, factor] :
		{ std::pair(eBattleStats::ATK, level.BossAtk), std::pair(eBattleStats::DEF, level.BossDef) })
		boss.AddStats[static_cast<size_t>(stat)] = CeilToInt(factor * static_cast<float>(StatOf(boss.OriginStats, stat)));
	AddOptions(info, boss, level.BOList.View());
}
