// The short tutorials of contents that open later. Most lead from the lobby through a menu to the content's screen, say a word
// there, and end on its page of the guide.
#include "game/ui/tutorial/TutorialScript.h"

#include "game/ui/arena/UIArenaPopup.h"
#include "game/ui/lobby/guide/UIGuidePopup.h"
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

static StepScript EndOnGuide(eTutorialStep step, eScreen screen)
{
	const auto open = [screen](Row) {
		FManager::Instance().ShowUI<UIGuidePopup>([screen](UIGuidePopup& popup) { popup.SetData(EnumText(screen)); });
	};
	return { .step = step, .complete = open, .startsNext = false };
}

static StepScript Last(eTutorialStep step) { return { .step = step, .startsNext = false }; }

static void FocusFirstStage(Row)
{
	const GameInfo& info = GameInfo::Instance();
	if (const StageRow* first = FindFirstCampaignStage(info))
		GameInfo::Notes().LastCampaignStageTableID = first->ID;
}

std::span<const StepScript> ContentScripts()
{
	using enum eBattleModeType;
	static const StepScript kScripts[] = {
		FromLobby(Contents_50001, BattleModePopup),
		FromModes(Contents_50002, DUNGEON, DungeonChapterPopup),
		EndOnGuide(Contents_50004, DungeonChapterPopup),

		FromLobby(Contents_50101, BattleModePopup),
		FromModes(Contents_50102, CAMPAIGN, CampaignStageListPopup, FocusFirstStage),
		EndOnGuide(Contents_50104, CampaignStageListPopup),

		FromLobby(Contents_50201, BattleModePopup),
		FromModes(Contents_50202, DISPOSITION, DispositionDungeonPopup),
		EndOnGuide(Contents_50204, DispositionDungeonPopup),

		FromLobby(Contents_50301, BattleModePopup),
		FromModes(Contents_50302, TACTICS_ANALYSIS, TacticsAnalysisPopup),
		EndOnGuide(Contents_50304, TacticsAnalysisPopup),

		FromLobby(Contents_50401, ResearchPopup),
		FromResearch(Contents_50402, ForgePopup),
		EndOnGuide(Contents_50404, ForgePopup),

		FromLobby(Contents_50501, ResearchPopup),
		FromResearch(Contents_50502, AttributeLevelUpPopup),
		EndOnGuide(Contents_50504, AttributeLevelUpPopup),

		FromLobby(Contents_50601, ResearchPopup),
		FromResearch(Contents_50602, DispositionLevelUpPopup),
		EndOnGuide(Contents_50604, DispositionLevelUpPopup),

		Last(Contents_50703),

		FromLobby(Contents_50801, ResearchPopup),
		FromResearch(Contents_50802, WeaponForgePopup),
		EndOnGuide(Contents_50804, WeaponForgePopup),

		FromLobby(Contents_50901, SchoolPopup),
		EndOnGuide(Contents_50903, SchoolPopup),

		{ .step = Contents_51004,
			.complete = [](Row) { TutorialScreen<UIArenaPopup>().OnClick_DefenceTeam(); },
			.after = UntilShown(BattleDetailPopup) },
		Last(Contents_51007),

		FromLobby(Contents_51101, BattleModePopup),
		Last(Contents_51103),

		EndOnGuide(Contents_51202, TowerPopup),

		{ .step = Contents_Open_GoToLobby, .complete = [](Row) { GameInfo::Notes().MoveToLobby(); }, .startsNext = false },
	};
	return kScripts;
}
