/// The battle engine: answers the seven step requests of a battle with records of what the battle options do.
///
/// It changes little itself: current actions, cool-times, action counts, turn gauges, the round, the tactics level, and the
/// provocations of the dead. HP and buffs reach a fighter only when the model applies the records.
///
/// An answer is the engine's own and is valid until the next request. From ActionBefore to TurnEnd it grows: each answer holds
/// all records of the turn so far, those of TurnStart only if the turn ended there.
#pragma once

#include "game/state/BattleActionData.h"

#include <memory>

class BattleField;
class BOContext;
class Fighter;

class BOExecuteManager
{
public:
	explicit BOExecuteManager(BattleField& field);
	~BOExecuteManager();

	const BattleActionData& Proc_ReqBattleStart();
	const BattleActionData& Proc_ReqRoundStart();
	const BattleActionData& Proc_ReqTurnStart(Fighter& sender);
	/// `action` is NONE when the unit does not act; `pickUnit` may be null.
	const BattleActionData& Proc_ReqUnitActionBefore(eBattleAction action, Fighter& curUnit, Fighter* pickUnit);
	/// Without groups for the action NONE.
	const BattleActionData& Proc_ReqUnitAction(eBattleAction action, Fighter& curUnit, Fighter* pickUnit);
	const BattleActionData& Proc_ReqUnitActionAfter(eBattleAction action, Fighter& curUnit, Fighter* pickUnit);
	/// The last record of group 0 carries the end flag.
	const BattleActionData& Proc_ReqTurnEnd(Fighter& curUnit);

	// QA buttons, for use while a player's turn waits for a choice. The answer's records have no timing: apply them all.

	const BattleActionData& QATestAddBuff(int64_t targetID, int64_t casterID, eBuffType type, float value, int turn);
	const BattleActionData& QATestClearBuff(int64_t targetID, bool isDeBuff);

	/// The working state: the answer and the buff store.
	BOContext& Context() { return *_context; }

private:
	std::unique_ptr<BOContext> _context;
};
