/// The units of the tutorial's two battles, and what their steps wait for.
#pragma once

#include "game/ui/tutorial/TutorialScript.h"

class BattleManager;
class BattleUnit;

BattleManager& TutorialBattle();

/// Of the first battle's team. Throws TutorialLost if it is not there.
BattleUnit& PartyUnit(size_t place);
/// Null without one.
BattleUnit* FindBoss();
/// The turn has begun in which the boss ends the first battle.
bool IsBossSkillDue();

/// The unit stands ready a moment before its buttons come, and until then a press would be lost.
StepScript::Wait UntilChoiceOf(size_t place);
Task UntilChoice(const TutorialRow&);
Task UntilTurnStart(const TutorialRow&);
Task UntilBossTurn(const TutorialRow&);
Task UntilResult(const TutorialRow&);
/// After a defeat the advice lies above the result, and is read first.
Task UntilResultFinished(const TutorialRow&);
