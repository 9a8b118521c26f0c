/*
 * Lists visits to the battle popups. Those made through InBattle first bring the player to a
 * moment when the battle waits for a choice; the boss detail popup needs just a table row.
 */
#include "Sweep.h"

#include "game/base/Application.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/ui/battle/hud/UIDravixPlayPopup.h"
#include "game/ui/battle/info/BattleInfoPopups.h"
#include "game/ui/battle/info/UIDravixPlayGuidePopup.h"
#include "game/ui/battle/pause/UIGamePausePopup.h"
#include "game/ui/battle/qa/UIQABattleLogPopup.h"
#include "game/ui/battle/qa/UIQATestPopup.h"

static void WaitForTheTurn(Player& player)
{
	// A battle that is already there is reused instead of loaded again.
	if (BattleManager::Find() == nullptr)
		Application::Instance().LoadScene(eSceneType::Lobby, "DravixTest");
	// The manager can still be null while the scene loads, so the check for it comes first.
	player.WaitUntil([] { return BattleManager::Find() && BattleManager::Find()->IsWaitingForChoice(); }, "a pupil's turn");
}

template <class T>
static ScreenVisit InBattle()
{
	return Visit<T>().Given(WaitForTheTurn);
}

static const Visits visits = {
	InBattle<UIDravixPlayPopup>(),
	InBattle<UIDravixPlayGuidePopup>(),
	InBattle<UIGamePausePopup>(),
	InBattle<UIGamePausePopup>().As("Enemies").Then([](Player& player) {
		player.Tap("EnemyTab");
		player.Tap("BuffTab");
		player.Wait(0.5f); // the page slides in
	}),
	InBattle<UIQATestPopup>(),
	InBattle<UIQABattleLogPopup>(),
	Visit<UIBossDetailPopup>([](auto& popup) { popup.SetData(GameInfo::Instance().GameTable->Bosss[0].ID); }),
	Visit<UIBossWarningPopup>([](auto& banner) {
		banner.SetBossName(Text(GameInfo::Instance().GameTable->Bosss[0].Name));
	}).Given(WaitForTheTurn),
};
