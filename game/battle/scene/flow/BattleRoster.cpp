/*
 * Ties the model's fighters to their figures in the scene. The side and round lists start from a
 * list of the model's field and pass through Of, which turns fighters into figures; fighters
 * without one are dropped. Callers get fresh vectors, so GetBattleUnitList and TurnOrder can
 * filter and sort them freely. All reads the entries directly and so works before there is a
 * model.
 */
#include "game/battle/scene/flow/BattleRoster.h"

#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BossUnit.h"
#include "game/battle/scene/units/UnitWidgets.h"

void SortByPlace(UnitList& units)
{
	// False sorts before true, so the flag is negated: a boss at place 3 gives (false, 3) and
	// precedes (true, 0).
	std::ranges::sort(units, {}, [](const BattleUnit* unit) { return std::pair(!unit->GetFighter().IsBoss, unit->PosIndex); });
}

// The fighter's address is the key, so the fighter must not move in memory afterwards.
void BattleRoster::Add(const Fighter& fighter, BattleUnit& figure) { _entries.push_back({ &fighter, figure }); }

BattleUnit* BattleRoster::Of(const Fighter* fighter) const
{
	// Null matches no entry, since Add takes a reference.
	const auto entry = std::ranges::find(_entries, fighter, &Entry::fighter);
	return entry != _entries.end() ? static_cast<BattleUnit*>(entry->figure.Get()) : nullptr;
}

UnitList BattleRoster::FiguresOf(FighterList BattleField::*list) const
{
	UnitList figures;
	if (_battle.HasModel())
		for (const Fighter* fighter : _battle.Model().Field().*list)
			if (BattleUnit* figure = Of(fighter))
				figures.push_back(figure);
	return figures;
}

UnitList BattleRoster::AllyUnitList() const { return FiguresOf(&BattleField::AllyUnitList); }

UnitList BattleRoster::EnemyUnitList() const { return FiguresOf(&BattleField::EnemyUnitList); }

UnitList BattleRoster::ActiveUnitList() const { return FiguresOf(&BattleField::ActiveUnitList); }

UnitList BattleRoster::GetBattleUnitList(eBattleUnitType type) const
{
	UnitList units = ActiveUnitList();
	// An exact match: asking for Monster leaves out the Boss.
	std::erase_if(units, [type](const BattleUnit* unit) { return unit->UnitType != type; });
	return units;
}

UnitList BattleRoster::All() const
{
	UnitList figures;
	for (const Entry& entry : _entries)
		if (entry.figure)
			figures.push_back(static_cast<BattleUnit*>(entry.figure.Get()));
	return figures;
}

BattleUnit* BattleRoster::GetActiveUnit(int64_t battleUnitId) const
{
	return _battle.HasModel() ? Of(_battle.Model().Field().GetActiveUnit(battleUnitId)) : nullptr;
}

BattleUnit* BattleRoster::GetActiveUnit(eBattleUnitType type, int posIndex) const
{
	return _battle.HasModel() ? Of(_battle.Model().Field().GetActiveUnit(type, posIndex)) : nullptr;
}

BossUnit* BattleRoster::FindBoss() const
{
	// The enemy list also holds later rounds, so the row's Round must equal Layout(): round index
	// 0 looks for Round 1. The active list would not do, as it is empty while a round opens.
	for (BattleUnit* enemy : EnemyUnitList())
		if (enemy->UnitType == eBattleUnitType::Boss && enemy->GetFighter().MonsterTableData->Round == _battle.Layout())
			return static_cast<BossUnit*>(enemy);
	return nullptr;
}

bool BattleRoster::AllDeadCheck(eBattleUnitType side) const
{
	const bool isPlayer = side == eBattleUnitType::Player;
	// An empty list counts as all dead, so this is also true while a round opens.
	return std::ranges::all_of(
		ActiveUnitList(), [isPlayer](const BattleUnit* unit) { return unit->IsPlayer() == isPlayer || unit->IsDead(); });
}

void BattleRoster::SyncAll() const
{
	for (BattleUnit* unit : ActiveUnitList())
		unit->SyncStatus();
}

UnitList BattleRoster::TurnOrder() const
{
	UnitList units = ActiveUnitList();
	std::erase_if(units, [](const BattleUnit* unit) { return unit->IsDead(); });
	// A replay's gauge may be no number, which std::sort must not be given.
	const auto place = [](const BattleUnit* unit) {
		const float gauge = std::isnan(unit->shown.CurrentSpd) ? 0 : unit->shown.CurrentSpd;
		// Negated, the fullest gauge comes first: 80 and 50 sort as -80 and -50. On a tie the
		// higher UnitType value goes first, then the lower PosIndex.
		return std::tuple(-gauge, -static_cast<int>(unit->UnitType), unit->PosIndex);
	};
	std::ranges::sort(units, {}, place);
	return units;
}

void BattleRoster::SetTurnOrder(bool active) const
{
	const UnitList units = ActiveUnitList();
	const UnitList order = TurnOrder();
	// With `now` null, `next` is null too, and the loop clears the badges.
	const BattleUnit* now = active && units.size() > 1 ? _battle.CurrentUnit() : nullptr;
	const BattleUnit* next = now && order.size() > 1 && !_battle.IsRePlay() ? order.front() : nullptr;
	for (const BattleUnit* unit : units)
		unit->Widgets().VisibleTurnRoot(unit == now ? std::optional(eBattleTurnOrder::NOW)
				: unit == next                      ? std::optional(eBattleTurnOrder::NEXT)
													: std::nullopt);
}

void BattleRoster::UpdateTurnOrder() const
{
	if (_battle.CurrentUnit() && !_battle.IsRePlay())
		BattleHud::Tell(&BattleHud::UpdateTurnOrder, true);
}
