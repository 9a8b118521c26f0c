/*
 * Fills the table of a battle with each fighter's share of damage dealt, damage taken and healing.
 * InitComponent picks the one-team or the two-team layout and calls SetResultStats for each team
 * shown. That method sums the replay data, fills one row per fighter and has ShowColumns arrange
 * the columns. The fighter it returns supplies the large picture, which is filled only in the
 * one-team layout.
 */
#include "game/ui/result/UIBattleStatisticsPopup.h"

#include "game/base/Formats.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/rules/Pictures.h"
#include "game/screens/PupilPictures.h"
#include "game/ui/common/widgets/Fill.h"

void UIBattleStatisticsUnit::ShowShares(const BattleResultStats& stats, bool isBest)
{
	// A total below 1 gives an empty gauge instead of a division by zero. With 300 of 1200 the
	// gauge is a quarter full and its label counts 300.
	const auto show = [](UIGaugeUnit& gauge, int value, int total) {
		gauge.InitGaugeUnit(total < 1 ? 0 : static_cast<float>(value) / static_cast<float>(total), ToCount(value));
	};
	show(*kAtkGaugeUnit, stats.Attack, stats.TotalAttack);
	show(*kDefGaugeUnit, stats.Defence, stats.TotalDefence);
	show(*kHealGaugeUnit, stats.Recovery, stats.TotalRecovery);
	// Decided by the total, so a unit that healed nothing still shows an empty gauge if the total
	// is above zero.
	kHealGaugeUnit->SetActive(stats.TotalRecovery > 0);
	kBestSpr->SetActive(isBest);
}

void UIBattleStatisticsUnit::UpdateSlot(
	int unitTableId, int level, int grade, int evol, const BattleResultStats& stats, bool isBest)
{
	const GameTable& tables = *GameInfo::Instance().GameTable;
	ShowShares(stats, isBest);
	if (!stats.IsBoss)
	{
		kUnitSlot->SetActive(true);
		kUnitSlot->UpdateSlot_TID(0, unitTableId, level, grade, evol);
		// Read after the slot has been filled, since the name comes from the row that the slot
		// holds.
		return ShowText(kNameLabel, kUnitSlot->TableData ? Text(kUnitSlot->TableData->Name) : "");
	}
	const BossRow* boss = tables.FindBoss(unitTableId);
	kUnitSlot->SetActive(boss != nullptr);
	ShowText(kNameLabel, boss ? Text(boss->Name) : "");
	kUnitSlot->UpdateSlot_Boss(0, boss);
	kUnitSlot->SetGradeUnit(grade, evol);
	kUnitSlot->SetLevel(level);
}

void UIBattleStatisticsUnit::UpdateSlot(const UnitRef& unit, const BattleResultStats& stats, bool isBest)
{
	UpdateSlot(unit->TableID, unit->Level, unit->Grade, unit->Evolution, stats, isBest);
	// Must follow the call above, which fills the same slot from the table; the owned unit has the
	// last word.
	kUnitSlot->UpdateSlot_UnitData(0, unit);
}

void UIBattleStatisticsUnit::PlaceTaken(float x) const
{
	Object& gauge = kDefGaugeUnit->Owner();
	gauge.SetLocalPosition(Vec3(x, gauge.LocalPosition().y, 0));
}

void UIBattleStatisticsPopup::InitComponent()
{
	const BattleManager* battle = BattleManager::Find();
	// Checked before the layout is touched, because SetResultStats uses the model without asking
	// again.
	if (!battle || !battle->HasModel())
		throw std::runtime_error("There is no battle whose statistics could be shown.");
	const BattleSetup& setup = battle->Model().Setup();
	const eBattleType type = GameInfo::Instance().BattleOrder.BattleType;
	const bool showsBoth = type == eBattleType::QUEST_ARENA_BATTLE || type == eBattleType::QUEST_ARENA_TOWER;
	kPVERootObj->SetActive(!showsBoth);
	kArenaRootObj->SetActive(showsBoth);
	// The number selects the column labels: 0 for the single team, 1 for the arena allies, 2 for
	// the arena enemies.
	const Fighter* best = SetResultStats(showsBoth ? kArenaAllyUnitList : kPVEUnitList, showsBoth ? 1 : 0, setup.allies, false);
	if (showsBoth)
		SetResultStats(kArenaEnemyUnitList, 2, setup.enemies, true);
	else
		ShowTexture(kMvpTex, best && best->UnitTableData ? GetPupilPicture(best->UnitTableData->Icon, ePupilPose::Cheer) : "");
}

const Fighter* UIBattleStatisticsPopup::SetResultStats(
	const std::vector<UIBattleStatisticsUnit*>& rows, size_t list, const std::vector<Fighter>& team, bool isEnemy)
{
	const BattleModel& model = BattleManager::Instance().Model();
	std::vector<const Fighter*> units;
	for (const Fighter& unit : team)
		units.push_back(&unit);
	// Pointers are sorted, so the team itself keeps its order. Units with the same PosIndex stay
	// as they stood in the team.
	std::ranges::stable_sort(units, {}, &Fighter::PosIndex);
	// Runs parallel to `units`: the same index means the same fighter in both, so whatever is
	// removed from one must go from the other.
	std::vector<BattleResultStats> stats;
	for (const Fighter* unit : units)
		stats.push_back({ unit->BattleUnitID, unit->BossTableData ? unit->BossTableData->ID : unit->TableId, unit->IsBoss });
	SumResultStats(stats, model.BattleReplayData());
	// Of equal values the first wins, so a tie goes to the unit with the lower PosIndex.
	const auto best = std::ranges::max_element(stats, {}, &BattleResultStats::Attack);
	// Kept as a pointer to the fighter, not as an index, because the removal below shifts the
	// indices.
	const Fighter* strongest = stats.empty() ? nullptr : units[static_cast<size_t>(best - stats.begin())];
	// For allies the count starts at 0 and the loop ends at once, so they keep their idle units.
	// It runs backwards so that erasing an entry does not move those still to be checked.
	for (size_t i = isEnemy ? stats.size() : 0; i-- > 0;) // some never had a part in the battle
		if (stats[i].Attack + stats[i].Defence + stats[i].Recovery == 0)
		{
			stats.erase(stats.begin() + static_cast<std::ptrdiff_t>(i));
			units.erase(units.begin() + static_cast<std::ptrdiff_t>(i));
		}

	FillRows(rows, units.size(), [&](UIBattleStatisticsUnit& row, size_t i) {
		const Fighter& unit = *units[i];
		// Nobody wears the crown if even the strongest dealt no damage.
		const bool isBest = &unit == strongest && stats[i].Attack > 0;
		// Only allies outside of a replay are looked up among the player's own units. If none is
		// found, the row takes the values that the fighter had in battle.
		if (const UnitRef owned = isEnemy || model.IsRePlay() ? nullptr : GameInfo::Instance().GetUnitData(unit.BattleUnitID))
			row.UpdateSlot(owned, stats[i], isBest);
		else
			row.UpdateSlot(stats[i].TableID, unit.Level, unit.Grade, unit.Evol, stats[i], isBest);
	});
	ShowColumns(rows, list, std::ranges::any_of(stats, [](const BattleResultStats& each) { return each.Recovery > 0; }));
	return strongest;
}

void UIBattleStatisticsPopup::ShowColumns(const std::vector<UIBattleStatisticsUnit*>& rows, size_t list, bool hasHealed) const
{
	// The label and the gauges below it get the same x, so the column stays aligned.
	const float takenX = hasHealed ? 44 : 118;
	Object& taken = kTakenLabelList[list]->Owner();
	taken.SetLocalPosition(Vec3(takenX, taken.LocalPosition().y, 0));
	for (const UIBattleStatisticsUnit* row : rows)
		row->PlaceTaken(takenX);
	kHealedLabelList[list]->Owner().SetActive(hasHealed);
}
