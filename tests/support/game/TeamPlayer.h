/// A Player on the way into a battle and back.
#pragma once

#include "game/base/Application.h"
#include "game/base/FSaveData.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/screens/Screen.h"
#include "game/ui/result/UIBattleResultPopup.h"
#include "game/ui/team/UIBattleDetailPopup.h"
#include "tests/support/game/Player.h"

// Starts a Player whose battles run by themselves and takes him from the preparation of a stage to
// the result popup. Prepare only opens the popup; a test has to ask for the battle itself before
// it calls WaitForResult or Decide.
class TeamPlayer : public Player
{
public:
	/// Battles play themselves, fast.
	explicit TeamPlayer(PlayerSetup setup = { .account = Account::Seasoned() }) : Player(std::move(setup))
	{
		FSaveData& saved = FSaveData::Instance();
		saved.SetValue(eSAVETYPE::BATTLE_AUTO, static_cast<int>(eBattleAutoType::FULL));
		saved.SetValue(eSAVETYPE::ARENA_BATTLE_AUTO, static_cast<int>(eBattleAutoType::FULL));
		saved.SetValue(eSAVETYPE::BATTLE_SPEED, 1);
		saved.SetValue(eSAVETYPE::BATTLE_CUT_SCENE_SKIP, true);
	}

	const BattlePlan& Prepare(int stageId)
	{
		// The stage is set while the popup opens, so the plan read afterwards belongs to it.
		return Open<UIBattleDetailPopup>([stageId](auto& screen) { screen.SetStageData(stageId); }).Plan();
	}

	int64_t Tickets(eTICKETTYPE type) { return CountTickets(Info(), type); }
	UnitRef Unit(int tableId) { return FindBestCopy(Info().UnitList.Items(), tableId); }

	void WaitForBattle()
	{
		WaitUntil(
			[] {
				// A manager whose battle has ended does not count, nor does one whose scene is
				// still loading.
				return BattleManager::Find() && !BattleManager::Find()->IsGameEnded() &&
					!Application::Instance().IsLoadingScene();
			},
			"a battle");
	}

	/// Through the battle that has been asked for.
	UIBattleResultPopup& WaitForResult()
	{
		WaitForBattle();
		// A whole battle may outlast the usual patience, so only the wait for its result gets 600
		// stepped seconds.
		const float usual = std::exchange(patience, 600.0f);
		UIBattleResultPopup& result = WaitFor<UIBattleResultPopup>();
		patience = usual;
		return result;
	}

	/// Ends the battle that has been asked for without fighting it.
	UIBattleResultPopup& Decide(bool isWon)
	{
		WaitForBattle();
		// The outcome is forced only once a unit has its turn. The lambda relies on the manager
		// that WaitForBattle has found.
		WaitUntil([] { return BattleManager::Find()->CurrentUnit() != nullptr; }, "the first turn");
		BattleManager::Find()->WinLoseCheck(isWon);
		return WaitFor<UIBattleResultPopup>();
	}
};
