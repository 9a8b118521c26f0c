/*
 * Lists the visits for the screens around a battle: preparing a team, auto battle, results and
 * statistics. While static objects are initialised, the list at the end hands its entries to the
 * shared list that AllVisits reads. An entry's Given function runs before its screen opens and
 * puts a deck, a remembered battle or a running one in place. Its Then function runs on the open
 * screen and taps a tab or waits. The helpers between them build on one another, from Plan up to
 * WinAndClear and Lose.
 */
#include "Sweep.h"
#include "game/requests/ArenaRequests.h"
#include "game/requests/StageRequests.h"
#include "game/ui/autobattle/AutoSkillPopups.h"
#include "game/ui/autobattle/UIAutoBattleDetailPopup.h"
#include "game/ui/autobattle/UIAutoBattleResultPopup.h"
#include "game/ui/autobattle/UIAutoBattleUnitSelectPopup.h"
#include "game/ui/result/UIBattleSkipResultPopup.h"
#include "game/ui/result/UIBattleStatisticsPopup.h"
#include "game/ui/result/UIGuideStageFailedPopup.h"
#include "game/ui/team/BattleLaunch.h"
#include "game/ui/team/LinkSkillPopup.h"
#include "game/ui/team/UIBattleRecommendPopup.h"
#include "tests/support/game/TeamPlayer.h"

static constexpr int kGuardian = 101006;

/// With a team that has a bond and an aura.
static PlanRef Plan(int stageId = kGuardian)
{
	// The units are put in before the plan is handed out, because callers send its deck to the
	// server straight away.
	const GameInfo& info = GameInfo::Instance();
	const auto plan = std::make_shared<BattlePlan>(MakeStagePlan(info, stageId));
	std::vector<UnitRef> team;
	for (const int id : { 7, 21, 3, 54 })
		team.push_back(FindBestCopy(info.UnitList.Items(), id));
	SetDeckUnits(*plan, team);
	return plan;
}

// Given runs before the screen opens, so the deck for this stage has been sent by the time
// SetStageData runs. Both lambdas copy stageId, as they are called long after this function has
// returned.
static ScreenVisit Preparation(int stageId)
{
	return Visit<UIBattleDetailPopup>([stageId](auto& screen) {
		screen.SetStageData(stageId, { 1, 3 });
	}).Given([stageId](Player&) { Send_ReqSetUnitDeck(Plan(stageId)->deck); });
}

// Attack and defence share the same two requests and differ just in the setting handed to the
// screen. The requests go out before the screen opens.
static ScreenVisit Arena(eBattleSettingType setting)
{
	return Visit<UIBattleDetailPopup>([setting](auto& screen) { screen.SetArenaData(setting); }).Given([](Player&) {
		Send_ReqGetArenaUserInfo();
		Send_ReqArenaEnemySearch(nullptr, false);
	});
}

static void WaitForButtons(Player& player)
{
	// The condition also acts: with each check it hides the two popups that may lie above the
	// result, so one that opens late is removed as well. Hiding them once before the wait would
	// miss it.
	player.WaitUntil(
		[&] {
			for (const eScreen above : { eScreen::UserRankUpPopup, eScreen::GuideStageFailedPopup })
				FManager::Instance().HideUI(above, false);
			return player.CanTap("BattleResultPopup/StatisticsBtn");
		},
		"the buttons");
}

/// Leaves the winners or losers in the picture.
static void EndABattle(Player& player, bool isWon)
{
	// Given runs again for each setting of a test, so a battle that still stands is kept instead
	// of being started anew. Without pictures there is nothing to show behind the popup, and the
	// scene is never loaded.
	if (!Player::Draws() || BattleManager::Find() != nullptr)
		return;
	const PlanRef plan = Plan();
	Send_ReqStageStart(kGuardian, 1, plan->deck, false);
	RememberBattle(player.Info(), *plan);
	Application::Instance().LoadScene(eSceneType::Stage);
	// The manager can exist before a turn has begun, so the wait asks for a current unit too. The
	// first half of the condition guards the second against null.
	player.WaitUntil([] { return BattleManager::Find() && BattleManager::Find()->CurrentUnit(); }, "the first turn");
	// Decides the battle at once instead of fighting it out. The result popup then opens by itself
	// and has to be ready before it can be hidden.
	BattleManager::Instance().WinLoseCheck(isWon);
	player.WaitFor<UIBattleResultPopup>();
	WaitForButtons(player);
	// Hidden again so that the visit opens the popup itself, with the decided battle still behind
	// it.
	FManager::Instance().HideUI(eScreen::BattleResultPopup, false);
}

void WinABattle(Player& player) { EndABattle(player, true); }

static void Clear(Player& player)
{
	// Filled before the start request is sent, and again for each setting, so that earlier starts
	// leave no shortage.
	player.Info().UserData.Ticket.fill(58);
	const PlanRef plan = Plan();
	// The plan and the start request below both say 3. The other stage starts here pass 1 and
	// leave the plan's multiple as it was made.
	plan->multiple = 3;
	Send_ReqStageStart(kGuardian, 3, plan->deck, false);
	RememberBattle(player.Info(), *plan);
	Send_ReqStageEnd(kGuardian, true, 0, 2);
}

// Clear comes second, so the battle that is remembered last is its threefold one. Where nothing is
// drawn, WinABattle returns at once and Clear alone supplies the result.
static void WinAndClear(Player& player)
{
	WinABattle(player);
	Clear(player);
}

// The counterpart of WinAndClear: the scene behind comes from EndABattle, the result from the
// start and end requests that follow it. Both are told of a defeat, so picture and figures agree.
static void Lose(Player& player)
{
	EndABattle(player, false);
	const PlanRef plan = Plan();
	Send_ReqStageStart(kGuardian, 1, plan->deck, false);
	RememberBattle(player.Info(), *plan);
	Send_ReqStageEnd(kGuardian, false, 0, 2);
}

/// Long enough for everybody to have something to count.
static void Fight(Player& player)
{
	// A later setting finds the battle of the first one still standing and keeps its figures,
	// which spares it the long wait below.
	if (BattleManager::Find() != nullptr)
		return;
	Application::Instance().LoadScene(eSceneType::Lobby, "DravixTest");
	const auto isWaiting = [] { return BattleManager::Find() && BattleManager::Find()->IsWaitingForChoice(); };
	player.WaitUntil(isWaiting, "a pupil's turn");
	player.Tap("kAutoBtn");
	player.Wait(40);
	// SetAuto takes no mode, so it is called until AutoType reports NONE. The wait after it needs
	// a turn in which the choice is left to the player.
	while (BattleManager::Instance().AutoType() != eBattleAutoType::NONE)
		BattleManager::Instance().SetAuto();
	player.WaitUntil(isWaiting, "the next pupil's turn");
}

// Entries for the same class need different names in As, because NameOf also names the tests and
// GoogleTest refuses duplicates. One entry of a class may go without, as the first Preparation
// does.
static const Visits visits = {
	Preparation(kGuardian),
	Preparation(kGuardian).As("Rewards").Then([](Player& player) { player.Tap("RewardTab"); }),
	Preparation(701001).As("Challenge").Then([](Player& player) { player.Tap("RewardTab"); }),
	Preparation(501005).As("Tower"),
	Preparation(900001).As("Raid"),
	Preparation(900001).As("RaidRewards").Then([](Player& player) { player.Tap("RewardTab"); }),
	Arena(eBattleSettingType::ARENA_ATTACK).As("Arena"),
	Arena(eBattleSettingType::ARENA_DEFENCE).As("Defence"),
	Visit<UIUnitLinkSkillSelectPopup>([](auto& popup) { popup.SetData(Plan(), {}); }),
	Visit<UIBattleRecommendPopup>([](auto& popup) { popup.SetData(Plan(), {}); }),
	Visit<UIBattleRecommendPopup>([](auto& popup) { popup.SetData(Plan(), {}); }).As("Team").Then([](Player& player) {
		player.Tap("TeamTab");
	}),
	Visit<UIAutoBattleSetupPopup>([](auto& popup) { popup.SetData(Plan()); }),
	Visit<UIAutoBattleTargetPopup>(
		[](auto& popup) { popup.SetData(eAutoBattleTargetType::BossFirst, eAutoBattleTargetType::AdvantageElement, {}); }),
	Visit<UIAutoBattleDetailPopup>([](auto& popup) { popup.SetData(Plan()); }),
	Visit<UIAutoBattleUnitSelectPopup>([](auto& popup) { popup.SetData(Plan(), {}); }),
	Visit<UIAutoBattleResultPopup>().Given([](Player& player) {
		// The lobby has to finish loading before another scene is asked for. Clear comes last,
		// when the blank scene is open.
		player.WaitUntil([] { return !Application::Instance().IsLoadingScene(); }, "the lobby");
		player.OpenScene("Blank");
		Clear(player);
	}),
	Visit<UIBattleResultPopup>().Given(WinAndClear).Then(WaitForButtons),
	Visit<UIBattleResultPopup>().As("Defeat").Given(Lose).Then(WaitForButtons),
	Visit<UIBattleSkipResultPopup>().Given(Clear).Then([](Player& player) { player.Wait(1); }),
	Visit<UIGuideStageFailedPopup>([](auto& popup) { popup.SetData("StageFail"); }),
	Visit<UIBattleStatisticsPopup>().Given(Fight),
	Visit<UIBattleStatisticsPopup>().As("BothTeams").Given([](Player& player) {
		Fight(player);
		// Set after Fight, so the battle itself runs under its own type and just the statistics
		// see this one. It is set again for each setting, even when Fight returns early.
		player.Info().BattleOrder.BattleType = eBattleType::QUEST_ARENA_TOWER;
	}),
};
