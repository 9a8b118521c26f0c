// The short tutorials of contents that open later. Most go from the lobby through a menu to the content's screen by themselves,
// so that the player sees where it lies, and point at the first thing to do there.
#include "game/ui/tutorial/TutorialScript.h"

#include "engine/widget/Button.h"
#include "game/screens/UITutorialUnit.h"
#include "game/ui/arena/UIArenaPopup.h"
#include "game/ui/research/UIResearchPopup.h"

using enum eTutorialStep;
using enum eScreen;
using Row = const TutorialRow&;

static StepScript FromLobby(eTutorialStep step, eScreen screen)
{
	return { .step = step, .complete = PressMenu(screen), .after = UntilShown(screen) };
}

static StepScript FromModes(eTutorialStep step, eBattleModeType mode, eScreen screen, StepScript::Work enter = {})
{
	return { .step = step, .enter = std::move(enter), .complete = PressMode(mode), .after = UntilShown(screen) };
}

static StepScript FromResearch(eTutorialStep step, eScreen screen)
{
	const auto press = [screen](Row) { TutorialScreen<UIResearchPopup>().OnClick_Entry(screen); };
	return { .step = step, .complete = press, .after = UntilShown(screen) };
}

static Button* PointedButton(Row row)
{
	const Object* part = UITutorialUnit::FindPart(row);
	Button* button = part ? part->FindInTree<Button>() : nullptr;
	if (part && !button)
		button = part->FindAbove<Button>();
	return button && button->IsEnabled() ? button : nullptr;
}

/// Ends with a press of what the guide points at, unless it is switched off.
static StepScript TryIt(eTutorialStep step)
{
	const auto press = [](Row row) {
		if (Button* button = PointedButton(row))
			button->click.Run(*button);
	};
	return { .step = step, .complete = press, .startsNext = false };
}

/// For what costs something: a tap elsewhere does not press it.
static StepScript TryItIfTapped(eTutorialStep step)
{
	return { .step = step, .complete = [](Row) { PressTapped(); }, .startsNext = false };
}

static StepScript Last(eTutorialStep step) { return { .step = step, .startsNext = false }; }

/// The story then opens at its challenges.
static void FocusFirstChallenge(Row)
{
	const auto isChallenge = [](const StageRow& stage) { return stage.Type == eBattleType::QUEST_CHAL_CAM; };
	if (const StageRow* first = GameInfo::Instance().GameTable->FindStage(isChallenge))
		GameInfo::Notes().LastCampaignStageTableID = first->ID;
}

std::span<const StepScript> ContentScripts()
{
	using enum eBattleModeType;
	static const StepScript kScripts[] = {
		FromLobby(Contents_50001, BattleModePopup),
		FromModes(Contents_50002, DUNGEON, DungeonChapterPopup),
		TryIt(Contents_50003),

		FromLobby(Contents_50101, BattleModePopup),
		FromModes(Contents_50102, CAMPAIGN, CampaignStageListPopup, FocusFirstChallenge),
		TryIt(Contents_50103),

		FromLobby(Contents_50201, BattleModePopup),
		FromModes(Contents_50202, DISPOSITION, DispositionDungeonPopup),
		TryIt(Contents_50203),

		FromLobby(Contents_50301, BattleModePopup),
		FromModes(Contents_50302, TACTICS_ANALYSIS, TacticsAnalysisPopup),
		TryIt(Contents_50303),

		FromLobby(Contents_50401, ResearchPopup),
		FromResearch(Contents_50402, ForgePopup),
		TryItIfTapped(Contents_50403),

		FromLobby(Contents_50501, ResearchPopup),
		FromResearch(Contents_50502, AttributeLevelUpPopup),
		TryIt(Contents_50503),

		FromLobby(Contents_50601, ResearchPopup),
		FromResearch(Contents_50602, DispositionLevelUpPopup),
		TryIt(Contents_50603),

		TryIt(Contents_50701),

		FromLobby(Contents_50801, ResearchPopup),
		FromResearch(Contents_50802, WeaponForgePopup),
		Last(Contents_50803),

		FromLobby(Contents_50901, SchoolPopup),
		Last(Contents_50902),

		{ .step = Contents_51004,
			.complete = [](Row) { TutorialScreen<UIArenaPopup>().OnClick_DefenceTeam(); },
			.after = UntilShown(BattleDetailPopup) },
		Last(Contents_51007),

		FromLobby(Contents_51101, BattleModePopup),
		{ .step = Contents_51102, .complete = PressMode(TOWER), .startsNext = false },

		Last(Contents_51201),
	};
	return kScripts;
}
