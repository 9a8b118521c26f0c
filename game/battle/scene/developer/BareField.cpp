/*
 * Sets up a small field for showing fighters without a real battle: two marks that face each other
 * and an inactive camera rig. Spawn builds a fighter from the game tables, creates its unit with
 * this field as the host, and keeps the unit for the lookups below.
 */
#include "game/battle/scene/developer/BareField.h"

#include "game/battle/model/FighterFactory.h"
#include "game/battle/scene/units/UnitSpawn.h"
#include "game/characters/camera/DravixCamera.h"

static Object& AddMark(Object& root, const char* name, const Vec3& position, const Vec3& opponents)
{
	// The position must be set before LookAt, which turns the mark from where it stands.
	Object& mark = root.AddChild(name);
	mark.SetPosition(position);
	mark.LookAt(opponents);
	return mark;
}

static DravixCamera& AddIdleRig(Object& root)
{
	Object& rig = root.AddChild("Rig");
	rig.SetActive(false);
	return rig.Add<DravixCamera>();
}

BareField::BareField(Object& root, const Vec3& allies, const Vec3& enemies)
	: _allyMark(AddMark(root, "Allies", allies, enemies)), _enemyMark(AddMark(root, "Enemies", enemies, allies)),
	  _rig(AddIdleRig(root))
{
}

TaskOf<BattleUnit*> BareField::Spawn(int tableId, bool isBoss, eBattleUnitType side, int battleUnitId)
{
	const GameInfo& info = GameInfo::Instance();
	TestEnemyInfo& record = _records.emplace_back();
	record.TableID = tableId;
	record.IsBoss = isBoss;
	const StageMonsterRow& monster = record.CreateStageMonsterParam(battleUnitId);
	// `isBoss` decides which table is searched. A boss gets the Boss type whatever `side` says,
	// and an unknown ID yields null without adding a fighter.
	if (const BossRow* boss = isBoss ? info.GameTable->FindBoss(tableId) : nullptr)
		_fighters.push_back(MakeBoss(info, monster, *boss, eBattleUnitType::Boss, 0));
	else if (const UnitRow* row = isBoss ? nullptr : info.GameTable->FindUnit(tableId))
		_fighters.emplace_back(MakeMonster(info, monster, *row)).UnitType = side;
	else
		co_return nullptr;
	for (BattleUnitSkillParameter& skill : _fighters.back().SkillParList)
		skill.Skill_CutScene = false; // a cut-scene needs the real battle
	BattleUnit* unit = co_await CreateBattleUnitAsync(_fighters.back(), *this);
	_units.emplace_back(unit);
	co_return unit;
}

std::vector<BattleUnit*> BareField::GetActiveUnits() const
{
	std::vector<BattleUnit*> units;
	// A reference whose unit is gone tests false and is skipped, so callers get only units that
	// still exist.
	for (const Ref<BattleUnit>& unit : _units)
		if (unit)
			units.push_back(unit.Get());
	return units;
}

BattleUnit* BareField::GetActiveUnit(int64_t battleUnitId) const
{
	for (BattleUnit* unit : GetActiveUnits())
		if (unit->BattleUnitID == battleUnitId)
			return unit;
	return nullptr;
}

const Object& BareField::GetRoundCenterPos(eBattleUnitType side) const
{
	// Every type but Player, Boss included, gets the enemies' mark.
	return side == eBattleUnitType::Player ? _allyMark : _enemyMark;
}
