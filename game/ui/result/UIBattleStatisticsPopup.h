/// Damage dealt, damage taken and healing of each unit in the battle that has just ended, as shares of its team. Arena and tower
/// show both teams.
#pragma once

#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/result/BattleOutcome.h"
#include "game/ui/slots/UICharListSlot.h"

class Fighter;

class UIBattleStatisticsUnit : public FUnit
{
	FIELDS(UIBattleStatisticsUnit, kUnitSlot, kNameLabel, kBestSpr, kAtkGaugeUnit, kDefGaugeUnit, kHealGaugeUnit)

public:
	/// A unit or a boss, by its row. Whoever dealt the most damage wears a crown.
	void UpdateSlot(int unitTableId, int level, int grade, int evol, const BattleResultStats& stats, bool isBest);
	/// An owned unit, as it is now.
	void UpdateSlot(const UnitRef& unit, const BattleResultStats& stats, bool isBest);
	void PlaceTaken(float x) const;

private:
	void ShowShares(const BattleResultStats& stats, bool isBest);

	UICharListSlot* kUnitSlot = nullptr;
	Label* kNameLabel = nullptr;
	Object* kBestSpr = nullptr;
	UIGaugeUnit *kAtkGaugeUnit = nullptr, *kDefGaugeUnit = nullptr, *kHealGaugeUnit = nullptr;
};

class UIBattleStatisticsPopup : public FComponent
{
	FIELDS(UIBattleStatisticsPopup, kPVERootObj, kPVEUnitList, kMvpTex, kArenaRootObj, kArenaAllyUnitList, kArenaEnemyUnitList,
		kTakenLabelList, kHealedLabelList)

public:
	/// Throws, which closes it, outside of a battle.
	void InitComponent() override;

private:
	/// Gives the unit that dealt the most damage; null for an empty team.
	const Fighter* SetResultStats(
		const std::vector<UIBattleStatisticsUnit*>& rows, size_t list, const std::vector<Fighter>& team, bool isEnemy);
	/// Where nobody was healed, the other two columns share the room.
	void ShowColumns(const std::vector<UIBattleStatisticsUnit*>& rows, size_t list, bool hasHealed) const;

	Object *kPVERootObj = nullptr, *kArenaRootObj = nullptr;
	Picture* kMvpTex = nullptr;
	std::vector<UIBattleStatisticsUnit*> kPVEUnitList, kArenaAllyUnitList, kArenaEnemyUnitList;
	std::vector<Label*> kTakenLabelList, kHealedLabelList; // of the lists in this order
};
