/// The figures of a battle: one for each fighter of the model, of all rounds. They live as long as the scene.
#pragma once

#include "engine/task/Ref.h"
#include "schema/BattleEnums.h"
#include "schema/UnitEnums.h"

#include <cstdint>
#include <vector>

class BattleField;
class BattleManager;
class BattleUnit;
class BossUnit;
class Component;
class Fighter;

using UnitList = std::vector<BattleUnit*>;
/// As lists of one side show it: bosses first, then by where the units stand.
void SortByPlace(UnitList& units);

class BattleRoster
{
public:
	explicit BattleRoster(BattleManager& battle) : _battle(battle) {}

	void Add(const Fighter& fighter, BattleUnit& figure);
	/// Null for null, and while the figure is still loading.
	BattleUnit* Of(const Fighter* fighter) const;

	// The model's lists as figures. They are copies: the model re-sorts its active list with every step.
	UnitList AllyUnitList() const;
	/// Of this and later rounds.
	UnitList EnemyUnitList() const;
	/// Of this round, dead ones too. Empty while a round opens.
	UnitList ActiveUnitList() const;
	UnitList GetBattleUnitList(eBattleUnitType type) const;
	UnitList All() const;
	/// The living, by their shown gauges: who acts next comes first.
	UnitList TurnOrder() const;

	/// Null if it is not in this round.
	BattleUnit* GetActiveUnit(int64_t battleUnitId) const;
	BattleUnit* GetActiveUnit(eBattleUnitType type, int posIndex) const;
	/// The stage boss of the round on screen, dead or alive; null without one. Raid and tactics bosses do not count.
	BossUnit* FindBoss() const;
	/// Whether all opponents of that side are shown as dead.
	bool AllDeadCheck(eBattleUnitType side) const;

	/// Brings every figure's `shown` level with the model.
	void SyncAll() const;
	/// The turn badges on the HP bars: NOW and NEXT, or none. A replay only knows NOW.
	void SetTurnOrder(bool active) const;
	/// Redraws the HUD's turn bar after a gauge has changed.
	void UpdateTurnOrder() const;

private:
	struct Entry
	{
		const Fighter* fighter;
		Ref<Component> figure;
	};

	UnitList FiguresOf(std::vector<Fighter*> BattleField::*list) const;

	BattleManager& _battle;
	std::vector<Entry> _entries;
};
