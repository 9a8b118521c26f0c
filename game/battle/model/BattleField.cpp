/*
 * Answers what model and engine ask about one battle's shared state. The searches run over the
 * lists of fighter pointers and hand back null or an empty list when nothing fits. The dead stay
 * in those lists, so a caller that needs a living unit must test for that itself, as the relation
 * skill check does for its partners.
 */
#include "game/battle/model/BattleField.h"

#include "game/rules/BattleRules.h"
#include "game/tables/GameTable.h"

#include <algorithm>

eBattleType BattleField::GetStageType() const
{
	// An arena battle keeps its own type even when a stage row is set.
	return BattleType == eBattleType::QUEST_ARENA_BATTLE || !Stage ? BattleType : Stage->Type;
}

int BattleField::MaxNum() const { return Stage ? Stage->MaxNum : 0; }

int BattleField::MaxTurn() const { return Stage ? Stage->MaxTurn : 0; }

int BattleField::AddTacticsRaidLevel() { return TacticsRaidLevel = std::min(TacticsRaidLevel + 1, TacticsRaidMaxLevel); }

Fighter* BattleField::GetActiveUnit(int64_t battleUnitId) const
{
	for (Fighter* unit : ActiveUnitList)
		if (unit->BattleUnitID == battleUnitId)
			return unit;
	return nullptr;
}

Fighter* BattleField::GetActiveUnit(eBattleUnitType type, int posIndex) const
{
	for (Fighter* unit : ActiveUnitList)
		if (unit->UnitType == type && unit->PosIndex == posIndex)
			return unit;
	return nullptr;
}

FighterList BattleField::GetBattleUnitList(eBattleUnitType type) const
{
	// Filters a copy, so the active list keeps its units and its order.
	FighterList units = ActiveUnitList;
	std::erase_if(units, [&](const Fighter* unit) { return unit->UnitType != type; });
	return units;
}

Fighter* BattleField::FindPartner(const Fighter& unit, int tableId) const
{
	const FighterList& side = SideOf(unit);
	const auto found = std::ranges::find(side, tableId, &Fighter::TableId);
	return found == side.end() ? nullptr : *found;
}

bool BattleField::CheckActiveRelationSkill(const Fighter& sender) const
{
	// An empty member list passes all_of, so the table id of at least 1 is what rules out units
	// without a relation skill.
	return sender.RelationTableID >= 1 && std::ranges::all_of(sender.RelationUnitIDList, [&](int tableId) {
		const Fighter* partner = FindPartner(sender, tableId);
		return partner && partner->IsActive() && !partner->IsDead && !IsUnitNotControl(partner->BuffMgr) &&
			!IsForcedTargetChange(partner->BuffMgr);
	});
}

bool BattleField::AllDeadCheck(eBattleUnitType side) const
{
	// Allies are judged by the whole deck. Opponents are judged by the active list below, because
	// the enemy list also holds the waves of later rounds, whose living members would keep a
	// finished round open.
	if (side != eBattleUnitType::Player)
		return std::ranges::all_of(AllyUnitList, &Fighter::IsDead);
	return std::ranges::all_of(ActiveUnitList, [](const Fighter* unit) { return unit->IsPlayer() || unit->IsDead; });
}
