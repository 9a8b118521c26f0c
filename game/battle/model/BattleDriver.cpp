/*
 * Runs a battle from the first round until a turn's end flag decides it or the turns run out.
 * FightBattle opens rounds, FightTurn plays one turn, and Report hands every step to the optional
 * listener and passes its end flag back.
 */
#include "game/battle/model/BattleDriver.h"

using enum eBOCheckTimingType;

// The step is an argument, so the model has already advanced when this runs, with or without a
// listener.
static eBattleEndFlag Report(const FightOptions& options, eBOCheckTimingType timing, const BattleStep& step)
{
	if (options.onStep)
		options.onStep(timing, step);
	return step.endFlag;
}

static eBattleEndFlag FightTurn(BattleModel& model, const FightOptions& options)
{
	// A flag at the turn's start skips the choice and the action, but the closing steps still run.
	if (Report(options, eBOTiming_TurnStart, model.TurnStart()) != eBattleEndFlag::NONE)
		Report(options, eBOTiming_ActionAfter, model.UnitActionAfter());
	else
	{
		TurnChoice choice = model.Choose(options.autoType);
		// Without an ask callback the choice stays Ask, and the turn ends with no action.
		if (choice.kind == eTurnChoice::Ask && options.ask)
			choice = options.ask(model);
		if (choice.kind == eTurnChoice::Won)
			return eBattleEndFlag::BattleWin;
		if (choice.kind == eTurnChoice::Act)
		{
			Report(options, eBOTiming_ActionBefore, model.UnitActionBefore(choice.action, choice.pickId));
			Report(options, eBOTiming_Action, model.UnitAction());
			Report(options, eBOTiming_ActionAfter, model.UnitActionAfter());
		}
	}
	return Report(options, eBOTiming_TurnEnded, model.TurnEnd());
}

eBattleEndFlag FightBattle(BattleModel& model, const FightOptions& options)
{
	// Starting with NextRound makes the first pass open a round.
	eBattleEndFlag next = eBattleEndFlag::NextRound;
	for (int turn = 0; turn < options.maxTurns; turn++)
	{
		if (next == eBattleEndFlag::NextRound)
		{
			model.NextRound();
			model.AddActiveUnit();
			if (turn == 0)
				Report(options, eBOTiming_CalcStat, model.BattleStart());
			Report(options, eBOTiming_RoundStart, model.RoundStart());
		}
		next = FightTurn(model, options);
		if (next != eBattleEndFlag::NextTurn && next != eBattleEndFlag::NextRound)
			return next;
	}
	// Reached when maxTurns is used up without a decision.
	return eBattleEndFlag::NONE;
}
