/*
 * Finds units in the running battle and turns battle states into waits for tutorial steps. The
 * turn and choice waits go through WaitInBattle, which blocks the input and gives up after a time
 * limit. The boss and result waits let the player play on for as long as he needs.
 */
#include "game/ui/tutorial/BattleWaits.h"

#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/ui/result/UIBattleResultPopup.h"
#include "game/ui/tutorial/Tutorial.h"

static constexpr float kTurnPatience = 60; // several enemies may act first, with cut scenes

BattleManager& TutorialBattle() { return BattleManager::Instance(); }

// `place` indexes the configured team, not the ally list, and the unit is found by its TableId. An
// index past the team's end matches nothing and ends in the throw.
BattleUnit& PartyUnit(size_t place)
{
	const std::vector<int>& party = GetTutorialBattleUnitTID(GameInfo::Instance());
	for (BattleUnit* unit : TutorialBattle().Units().AllyUnitList())
		if (place < party.size() && unit->GetFighter().TableId == party[place])
			return *unit;
	throw TutorialLost("the team has no unit in place " + std::to_string(place));
}

BattleUnit* FindBoss()
{
	for (BattleUnit* unit : TutorialBattle().Units().ActiveUnitList())
		if (unit->UnitType == eBattleUnitType::Boss)
			return unit;
	return nullptr;
}

bool IsBossSkillDue()
{
	const BattleUnit* boss = FindBoss();
	return boss && boss->shown.Turn >= GameInfo::Instance().GameConfig.Tutorial_Boss_Skill_Turn;
}

// The battle's end also counts as done, so a return doesn't prove that the condition held. It is
// tested first, so `isDone` no longer looks for units by then.
static Task WaitInBattle(std::function<bool()> isDone, std::string what)
{
	return WaitTutorial_Predicate(
		[isDone] { return TutorialBattle().IsGameEnded() || isDone(); }, kTurnPatience, std::move(what));
}

StepScript::Wait UntilChoiceOf(size_t place)
{
	const auto hasChoice = [place] {
		return TutorialBattle().IsWaitingForChoice() && TutorialBattle().CurrentUnit() == &PartyUnit(place);
	};
	return [hasChoice](const TutorialRow&) { return WaitInBattle(hasChoice, "a unit's turn"); };
}

Task UntilChoice(const TutorialRow&)
{
	return WaitInBattle([] { return TutorialBattle().IsWaitingForChoice(); }, "the player's turn");
}

Task UntilTurnStart(const TutorialRow&)
{
	return WaitInBattle([] { return TutorialBattle().GetQuestState() == eBattleState::TurnStart; }, "the next turn");
}

Task UntilBossTurn(const TutorialRow&)
{
	// Without a boss IsBossSkillDue stays false, so his absence must end the wait by itself.
	return WaitTutorial_Unblocked([] { return !FindBoss() || IsBossSkillDue(); });
}

Task UntilResult(const TutorialRow&)
{
	return WaitTutorial_Unblocked([] { return FManager::Instance().IsActiveUI<UIBattleResultPopup>(); });
}

Task UntilResultFinished(const TutorialRow&)
{
	// A missing popup counts as finished, so this belongs after UntilResult; before the popup
	// opens it would end at once.
	return WaitTutorial_Unblocked([] {
		const auto* result = FManager::Instance().GetActiveUI<UIBattleResultPopup>();
		return result == nullptr || (result->IsResultFinished() && FManager::Instance().GetLastActiveUI() == result);
	});
}
