// The first tutorial's chapters in the lobby: to the first stage, a level-up, the first summon, and arranging the lobby. Each
// ends on the main screen, whose entry sequence starts the next.
#include "game/ui/tutorial/TutorialScript.h"

#include "game/requests/ProgressRequests.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/lobby/edit/UILobbyEditPopup.h"
#include "game/ui/lobby/main/LobbyEntrySequence.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "game/ui/stages/CampaignPopups.h"
#include "game/ui/summon/UIPortalPopup.h"
#include "game/ui/team/UIBattleDetailPopup.h"
#include "game/ui/unit/UIUnitPopup.h"

using enum eTutorialStep;
using enum eAnalyticsLogEvent;
using Row = const TutorialRow&;

static constexpr int kFirstPortalId = 2;
static constexpr float kPanelSeconds = 0.5f; // for a part of the unit screen to slide in

static void OpenPortal(Row)
{
	FManager::Instance().ShowUI<UIPortalPopup>([](UIPortalPopup& popup) { popup.SetData(kFirstPortalId); });
}

template <class T, class... Parameters, class... Arguments>
static StepScript::Work Press(void (T::*handler)(Parameters...), Arguments... arguments)
{
	return [=](Row) { (TutorialScreen<T>().*handler)(arguments...); };
}

/// The main screen finds the next chapter in TutorialStep.
template <class T>
static void GoHome(Row row)
{
	T& screen = TutorialScreen<T>();
	SetTutorialStep(row.NextID);
	screen.OnClick_TutorialHomeBtn();
}

static Task UntilPanelIsIn(Row) { return WaitTutorial_Delay(kPanelSeconds); }

static void StartStage(Row)
{
	UIBattleDetailPopup& screen = TutorialScreen<UIBattleDetailPopup>();
	SetTutorialStep(Battle_12001);
	screen.OnClick_StartBtn();
}

/// The next chapter is stored first: after a restart the material may be gone, and this one could not be played again.
static Task LevelUp(Row)
{
	std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock();
	co_await Send_ReqSetTutorialVal(Lobby_14001);
	block.reset();
	TutorialScreen<UIUnitPopup>().OnClick_IcreaseBtn();
	co_await WaitTutorial_ShowUI(eScreen::UnitLevelUpResultPopup);
}

/// The lobby is the player's now: he may also tap something other than what is pointed at.
static void GoOnFreely(Row)
{
	if (!PressTapped())
		TutorialScreen<UIMainPopup>().CheckLobbyEntry(false);
}

std::span<const StepScript> LobbyScripts()
{
	static const StepScript kScripts[] = {
		{ .step = Lobby_11001,
			.entryEvent = TUTORIAL_STORY_01_NPC,
			.enter = [](Row) { ClearDecks(); },
			.complete = PressMenu(eScreen::BattleModePopup),
			.event = TUTORIAL_STORY_02_MODE_SELECT,
			.after = UntilShown(eScreen::BattleModePopup) },
		{ .step = Lobby_11002,
			.complete = PressMode(eBattleModeType::CAMPAIGN),
			.event = TUTORIAL_STORY_03_STAGE_SELECT,
			.after = UntilShown(eScreen::CampaignStageListPopup) },
		{ .step = Lobby_11003,
			.complete = Press(&UICampaignStageListPopup::OnClick_TutorialFirstStage, 0),
			.event = TUTORIAL_STORY_04_BATTLE_READY,
			.after = UntilShown(eScreen::BattleDetailPopup) },
		{ .step = Lobby_11004,
			.complete = Press(&UIBattleDetailPopup::OnClick_TutorialFirstUnitSlot, 0),
			.event = TUTORIAL_STORY_05_CHAR_SELECT1 },
		{ .step = Lobby_11005, .complete = Press(&UIBattleDetailPopup::OnClick_TutorialFirstUnitSelect, 0) },
		{ .step = Lobby_11006,
			.complete = Press(&UIBattleDetailPopup::OnClick_TutorialFirstUnitSelect, 1),
			.event = TUTORIAL_STORY_06_CHAR_SELECT2 },
		{ .step = Lobby_11007, .event = TUTORIAL_STORY_07_TRAIT_BONUS },
		{ .step = Lobby_11008,
			.entryEvent = TUTORIAL_STORY_08_BATTLE_START,
			.complete = StartStage,
			.event = TUTORIAL_STORY_09_PROLOGUE,
			.startsNext = false },

		{ .step = Lobby_13001,
			.complete = [](Row) { FManager::Instance().ShowUI<UIUnitPopup>(); },
			.event = TUTORIAL_GROWTH_01_NPC,
			.after = UntilShown(eScreen::UnitPopup) },
		{ .step = Lobby_13002,
			.complete = Press(&UIUnitPopup::OnClick_TutorialTraining),
			.event = TUTORIAL_GROWTH_02_TRAINING,
			.after = UntilPanelIsIn },
		{ .step = Lobby_13003,
			.complete = Press(&UIUnitPopup::OnClick_TutorialUnitMatSlot),
			.event = TUTORIAL_GROWTH_03_LEVELUP,
			.after = UntilPanelIsIn },
		{ .step = Lobby_13004, .complete = Press(&UIUnitPopup::OnClick_TutorialSelectMatSlot), .event = TUTORIAL_GROWTH_04_PICK },
		{ .step = Lobby_13005, .event = TUTORIAL_GROWTH_05_LEVELUP_DO, .after = LevelUp },
		{ .step = Lobby_13006,
			.entryEvent = TUTORIAL_GROWTH_06_LEVELUP_DONE,
			.showsGuide = false,
			.after = [](Row) { return WaitTutorial_HideUI(eScreen::UnitLevelUpResultPopup); } },
		{ .step = Lobby_13007, .complete = GoHome<UIUnitPopup>, .event = LOBBY_01_ENTER, .startsNext = false },

		{ .step = Lobby_14001,
			.entryEvent = TUTORIAL_GACHA_01_NPC,
			.complete = OpenPortal,
			.event = TUTORIAL_GACHA_02_ENTER,
			.after = UntilShown(eScreen::PortalPopup) },
		// The summon's result screen plays the next step, once the player likes what he has drawn.
		{ .step = Lobby_14003,
			.complete = Press(&UIPortalPopup::OnClick_TutorialSummon),
			.event = TUTORIAL_GACHA_03_PULL,
			.startsNext = false },
		{ .step = Lobby_14004, .after = [](Row) { return BuyTutorialGacha(); } },
		{ .step = Lobby_14005, .complete = GoHome<UIPortalPopup>, .startsNext = false },

		{ .step = Lobby_15001, .complete = Press(&UIMainPopup::OnClick_BGChange), .after = UntilShown(eScreen::LobbyEditPopup) },
		{ .step = Lobby_15003, .complete = Press(&UILobbyEditPopup::OnClick_TutorialCharTab) },
		// Somebody stands there already, so that nobody's lobby is empty. Then the player chooses for himself.
		{ .step = Lobby_15004,
			.enter = Press(&UILobbyEditPopup::OnClick_TutorialCharSelect),
			.after = [](Row) { return WaitTutorial_HideUI(eScreen::LobbyEditPopup); } },
		{ .step = Lobby_15006, .before = [](Row) { return GreetNewcomer(); } },
		{ .step = Lobby_15007, .complete = GoOnFreely, .startsNext = false },
	};
	return kScripts;
}
